#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/draw/particles/min_max.h"
#include "engine/draw/particles/ribbon.h"

namespace engine {

class AssetReader;
class Material;
class Mesh;
class SceneObject;
class Sprite;

// Where particles live: with their emitter, in the world, or with another object.
enum class ParticleSpace { Local, World, Custom };
enum class ParticleStopAction { None, Disable, Destroy, Callback };
// Which scale enlarges the particles: that of all parents, the emitter's own, or only the shape that emits.
enum class ParticleScaling { Hierarchy, Local, Shape };

// How particles stay until new ones need their room: at the end of their life, or going through a part of it again and again.
enum class ParticleRingBufferMode { Disabled, PauseUntilReplaced, LoopUntilReplaced };

struct ParticleMain {
    float duration = 5;
    bool loop = true;
    bool prewarm = false;  // starts as if one whole cycle had already passed
    MinMaxCurve startDelay = 0.f;
    MinMaxCurve startLifetime = 5.f;
    MinMaxCurve startSpeed = 5.f;
    bool startSize3D = false;
    MinMaxCurve startSize = 1.f;  // for the x axis where startSize3D is set
    MinMaxCurve startSizeY = 1.f;
    MinMaxCurve startSizeZ = 1.f;
    bool startRotation3D = false;
    MinMaxCurve startRotation = 0.f;  // radians; for the z axis where startRotation3D is set
    MinMaxCurve startRotationX = 0.f;
    MinMaxCurve startRotationY = 0.f;
    float flipRotation = 0;  // the share of the particles that start with the opposite rotation
    MinMaxGradient startColour;
    MinMaxCurve gravityModifier = 0.f;
    ParticleSpace simulationSpace = ParticleSpace::Local;
    Ref<SceneObject> customSimulationSpace;
    float simulationSpeed = 1;
    bool useUnscaledTime = false;
    ParticleScaling scalingMode = ParticleScaling::Local;
    bool playOnAwake = true;
    int maxParticles = 1000;
    ParticleStopAction stopAction = ParticleStopAction::None;
    ParticleRingBufferMode ringBufferMode = ParticleRingBufferMode::Disabled;
    glm::vec2 ringBufferLoopRange{0, 1};  // the part of its life that a particle repeats, in shares

    void Describe(Fields& f);
};

struct ParticleBurst {
    float time = 0;
    MinMaxCurve count = 30.f;
    int cycleCount = 1;  // 0 repeats for ever
    float repeatInterval = 0.01f;
    float probability = 1;

    void Describe(Fields& f);
};

struct ParticleEmission {
    bool enabled = true;
    MinMaxCurve rateOverTime = 10.f;
    MinMaxCurve rateOverDistance = 0.f;
    List<ParticleBurst> bursts;

    void Describe(Fields& f);
};

enum class ParticleShapeType { Cone, Sphere, Hemisphere, Box, Circle, Edge, Rectangle, Donut, Mesh };
// How emission goes round a circle, or along an edge.
enum class ParticleArcMode { Random, Loop, PingPong, BurstSpread };

struct ParticleShape {
    bool enabled = true;
    ParticleShapeType shapeType = ParticleShapeType::Cone;
    float radius = 1;
    float radiusThickness = 1;  // 0 emits from the surface, 1 from everywhere inside
    ParticleArcMode radiusMode = ParticleArcMode::Random;
    float radiusSpread = 0;
    MinMaxCurve radiusSpeed = 1.f;
    float angle = 25;  // degrees
    float length = 5;
    bool emitsFromVolume = false;  // whether cones emit along their whole length instead of at their base
    float donutRadius = 0.2f;
    float arc = 360;
    ParticleArcMode arcMode = ParticleArcMode::Random;
    float arcSpread = 0;
    MinMaxCurve arcSpeed = 1.f;
    glm::vec3 boxThickness{0};
    Shared<Mesh> mesh;
    float normalOffset = 0;
    glm::vec3 position{0};
    glm::vec3 rotation{0};
    glm::vec3 scale{1};
    bool alignToDirection = false;
    float randomDirectionAmount = 0;
    float sphericalDirectionAmount = 0;
    float randomPositionAmount = 0;

    void Describe(Fields& f);
};

enum class ParticleInheritMode { Initial, Current };

struct ParticleInheritVelocity {
    bool enabled = false;
    ParticleInheritMode mode = ParticleInheritMode::Initial;
    MinMaxCurve curve = 0.f;

    void Describe(Fields& f);
};

struct ParticleColourOverLifetime {
    bool enabled = false;
    MinMaxGradient colour;

    void Describe(Fields& f);
};

struct ParticleSizeOverLifetime {
    bool enabled = false;
    bool separateAxes = false;
    MinMaxCurve size = 1.f;  // for the x axis where separateAxes is set
    MinMaxCurve y = 1.f;
    MinMaxCurve z = 1.f;

    void Describe(Fields& f);
};

struct ParticleRotationOverLifetime {
    bool enabled = false;
    bool separateAxes = false;
    MinMaxCurve x = 0.f;  // radians a second
    MinMaxCurve y = 0.f;
    MinMaxCurve z = 0.7853982f;

    void Describe(Fields& f);
};

enum class ParticleSheetAnimation { WholeSheet, SingleRow };
enum class ParticleSheetRow { Custom, Random, MeshIndex };

enum class ParticleSheetTime { Lifetime, Speed, FPS };

struct ParticleTextureSheet {
    bool enabled = false;
    ParticleSheetTime timeMode = ParticleSheetTime::Lifetime;
    float fps = 30;
    glm::vec2 speedRange{0, 1};
    int numTilesX = 1;
    int numTilesY = 1;
    ParticleSheetAnimation animation = ParticleSheetAnimation::WholeSheet;
    ParticleSheetRow rowMode = ParticleSheetRow::Random;
    int rowIndex = 0;
    MinMaxCurve frameOverTime = {1, Curve::Linear(0, 0, 1, 1)};
    MinMaxCurve startFrame = 0.f;
    int cycleCount = 1;

    void Describe(Fields& f);
};

enum class ParticleDataMode { Disabled, Vector, Colour };

// What each particle carries along for its material: two streams of four numbers. An effect's file may have them, but no
// material of the game reads any, so nothing computes them.
struct ParticleCustomData {
    struct Stream {
        ParticleDataMode mode = ParticleDataMode::Disabled;
        MinMaxGradient colour;
        MinMaxCurve x, y, z, w;

        void Describe(Fields& f);
    };

    bool enabled = false;
    Stream stream1;
    Stream stream2;

    void Describe(Fields& f);
};

struct ParticleNoise {
    bool enabled = false;
    bool separateAxes = false;
    MinMaxCurve strength = 1.f;  // for the x axis where separateAxes is set
    MinMaxCurve strengthY = 1.f;
    MinMaxCurve strengthZ = 1.f;
    float frequency = 0.5f;
    bool damping = true;
    int octaveCount = 1;
    float octaveMultiplier = 0.5f;
    float octaveScale = 2;
    MinMaxCurve scrollSpeed = 0.f;
    MinMaxCurve positionAmount = 1.f;
    MinMaxCurve rotationAmount = 0.f;
    MinMaxCurve sizeAmount = 0.f;
    bool remapEnabled = false;
    // Turns the noise, read from 0 (its lowest value) to 1, into another value; for the x axis where the axes differ.
    MinMaxCurve remap = {1, Curve::Linear(0, -1, 1, 1)};
    MinMaxCurve remapY = remap;
    MinMaxCurve remapZ = remap;

    void Describe(Fields& f);
};

// What the trails are: one behind each particle, or bands that run from one particle to the next.
enum class ParticleTrailMode { PerParticle, Ribbon };

struct ParticleTrails {
    bool enabled = false;
    ParticleTrailMode mode = ParticleTrailMode::PerParticle;
    int ribbonCount = 1;
    RibbonTextureMode textureMode = RibbonTextureMode::DistributePerSegment;
    float ratio = 1;             // the share of the particles that leave a trail
    MinMaxCurve lifetime = 1.f;  // a share of the particle's
    float minVertexDistance = 0.2f;
    bool worldSpace = false;
    bool dieWithParticles = true;
    bool sizeAffectsWidth = true;
    bool sizeAffectsLifetime = false;
    bool inheritParticleColour = true;
    MinMaxGradient colourOverLifetime;
    MinMaxCurve widthOverTrail = 1.f;
    MinMaxGradient colourOverTrail;

    void Describe(Fields& f);
};

struct ParticleVelocity {
    bool enabled = false;
    MinMaxCurve x, y, z;
    MinMaxCurve orbitalX, orbitalY, orbitalZ;
    MinMaxCurve orbitalOffsetX, orbitalOffsetY, orbitalOffsetZ;
    MinMaxCurve radial;
    MinMaxCurve speedModifier = 1.f;
    ParticleSpace space = ParticleSpace::Local;

    void Describe(Fields& f);
};

struct ParticleLimitVelocity {
    bool enabled = false;
    bool separateAxes = false;
    MinMaxCurve limit = 1.f;  // for the x axis where separateAxes is set
    MinMaxCurve limitY = 1.f;
    MinMaxCurve limitZ = 1.f;
    float dampen = 0;
    ParticleSpace space = ParticleSpace::Local;
    MinMaxCurve drag = 0.f;
    bool multiplyDragByParticleSize = true;
    bool multiplyDragByParticleVelocity = true;

    void Describe(Fields& f);
};

enum class ParticleRenderMode { Billboard, Stretch, HorizontalBillboard, VerticalBillboard, Mesh, None };
enum class ParticleSortMode { None, Distance, OldestInFront, YoungestInFront };
enum class ParticleAlignment { View, World, Local, Facing, Velocity };

// How the particles look, beside what every renderer has: material, sorting layer and order.
struct ParticleRendering {
    bool enabled = true;
    ParticleRenderMode renderMode = ParticleRenderMode::Billboard;
    Shared<Sprite> sprite;  // without it the particles show the material's picture, or else a soft round spot
    Shared<Mesh> mesh;
    Shared<Material> trailMaterial;
    ParticleSortMode sortMode = ParticleSortMode::None;
    ParticleAlignment alignment = ParticleAlignment::View;
    float lengthScale = 2;  // the length of stretched particles, as a multiple of their size
    float velocityScale = 0;
    float minParticleSize = 0;  // in shares of the view's height
    float maxParticleSize = 0.5f;
    glm::vec3 flip{0};   // the shares of the particles that are mirrored, by axis
    glm::vec3 pivot{0};  // in shares of the size

    void Describe(Fields& f);
};

// Everything that makes one effect. A system can be given another one at any time.
struct ParticleSettings {
    ParticleMain main;
    ParticleEmission emission;
    ParticleShape shape;
    ParticleInheritVelocity inheritVelocity;
    ParticleColourOverLifetime colourOverLifetime;
    ParticleSizeOverLifetime sizeOverLifetime;
    ParticleRotationOverLifetime rotationOverLifetime;
    ParticleTextureSheet textureSheet;
    ParticleCustomData customData;
    ParticleNoise noise;
    ParticleTrails trails;
    ParticleVelocity velocityOverLifetime;
    ParticleLimitVelocity limitVelocityOverLifetime;
    ParticleRendering renderer;

    // Reports numbers that no effect can have.
    void Check(AssetReader& reader) const;
    void Describe(Fields& f);
};

}  // namespace engine
