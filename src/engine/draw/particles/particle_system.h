#pragma once

#include <deque>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>
#include <optional>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/random.h"
#include "engine/draw/particles/particle_settings.h"
#include "engine/draw/pictures/shape.h"
#include "engine/draw/renderer.h"

namespace engine {

struct Particle {
    glm::vec3 position{0};  // in the simulation's space
    glm::vec3 velocity{0};
    glm::vec3 animatedVelocity{0};  // what the modules add in this frame
    glm::vec3 startSize{1};
    glm::vec3 size{1};
    glm::vec3 rotation{0};  // radians
    Colour startColour;
    Colour colour;
    float startLifetime = 1;
    float remainingLifetime = 1;
    std::uint32_t randomSeed = 0;  // decides all that is random about the particle
    int trail = -1;

    // Whether the particle is one of the share that is mirrored in x or y: the same all its life.
    glm::bvec2 IsFlipped(glm::vec2 shares) const;
    // How much of its life the particle has lived, from 0 at its birth to 1.
    float Age() const { return startLifetime > 0 ? 1 - remainingLifetime / startLifetime : 1; }
};

enum class ParticleStop { StopEmitting, StopEmittingAndClear };

// The eye that sees the particles, and the height of the view in units of the world, at a distance of 1 where it has a perspective.
struct ParticleView {
    glm::vec3 eye{0};
    glm::quat rotation{1, 0, 0, 0};
    bool isOrthographic = true;
    float height = 10;
    float pixelsPerUnit = 1;
};

// A burst of sparks, falling leaves, smoke: emits particles and moves them until they fade. Below a UIParticle it is
// part of the canvas.
class ParticleSystem : public Renderer, public ILateUpdated {
public:
    ParticleSettings& Settings() { return m_settings; }
    const ParticleSettings& Settings() const { return m_settings; }
    // Begins another effect: old particles are gone.
    void SetSettings(ParticleSettings settings);

    // The next four functions act on the particle systems below the object, too, unless told otherwise.
    void Play(bool withChildren = true);
    void Stop(bool withChildren = true, ParticleStop stop = ParticleStop::StopEmitting);
    void Pause(bool withChildren = true);
    void Clear(bool withChildren = true);
    // Lets so many seconds pass at once.
    void Simulate(float seconds);
    void Emit(int count);

    // Whether the effect is under way: from Play on, also during the start delay, until the last particle is gone.
    bool IsAlive(bool withChildren = true) const;
    bool IsPlaying() const { return m_state == State::Playing && IsAlive(false); }
    bool IsEmitting() const { return m_state == State::Playing && m_isEmitting; }
    // Seconds since the emission began.
    float Time() const { return m_time; }

    // The living particles; they may be changed.
    List<Particle>& Particles() { return m_particles; }
    int ParticleCount() const { return m_particles.Count(); }

    // Raised when the effect has come to its end and its stop action says so.
    Listeners<ParticleSystem&> Stopped;

    Bounds WorldBounds() const override;
    void Draw(DrawList& list, const Camera& camera) override;
    void Draw(DrawList& list, const ParticleView& view);
    void OnLateUpdate() override;

    void Check(AssetReader& reader) override { m_settings.Check(reader); }
    void Describe(Fields& f) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    enum class State { Stopped, Playing, Paused };
    struct TrailPoint {
        glm::vec3 position;
        float age;
    };
    struct Trail {
        std::deque<TrailPoint> points;  // the oldest first
        float lifetime = 1;
        float width = 1;
        Colour colour;
        bool isUsed = false;
        bool hasParticle = false;
    };

    List<ParticleSystem*> Systems(bool withChildren) const;
    void Start();
    void Finish();
    void Advance(float seconds);
    void Emit(float from, float to);
    void Emit(int count, float cycle);
    // Emits a particle. `share` is its place among those that are emitted together, from 0 to 1.
    void EmitOne(const glm::mat4& toSpace, float cycle, float share);
    void Move(Particle& particle, float seconds);
    void SlowDown(Particle& particle, float seconds) const;
    void Turn(Particle& particle, float seconds) const;
    glm::vec3 VelocityOverLifetime(const Particle& particle, const glm::mat3& fromWorld) const;
    void HoldInRingBuffer(Particle& particle) const;
    void Animate(Particle& particle);
    glm::vec3 Noise(const Particle& particle, float share) const;
    void AdvanceTrails(float seconds);

    // The way from the simulation's space, and from the emitter's own, to the world.
    glm::mat4 SpaceToWorld() const;
    glm::mat4 EmitterToWorld() const;
    // How much larger everything is by the object's scale.
    float Scale() const;

    void DrawTrails(DrawList& list, const ParticleView& view);
    void DrawRibbons(DrawList& list, const ParticleView& view);
    void DrawMesh(DrawList& list, const Particle& particle, const glm::mat4& space);
    void DrawQuad(Shape& shape, const Particle& particle, const glm::mat4& space, const ParticleView& view,
                  const AtlasPicture& picture) const;
    Rect SheetFrame(const Particle& particle) const;

    ParticleSettings m_settings;
    State m_state = State::Stopped;
    bool m_isEmitting = false;
    bool m_isInCanvas = false;
    float m_delay = 0;  // seconds until the emission starts
    float m_time = 0;
    float m_toEmit = 0;  // the fraction of a particle that is left over for later frames
    std::optional<glm::vec3> m_lastPosition;
    glm::vec3 m_emitterVelocity{0};
    Random m_random{0};
    List<Particle> m_particles;
    std::vector<Trail> m_trails;
    ShapeScale m_pictureScale;
    Shape m_shape;
};

}  // namespace engine
