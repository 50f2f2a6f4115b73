/*
 * Ties the fields of every settings group to the names they go by in data, and checks a few
 * numbers. ParticleSettings::Describe hands over the groups, and each group's own Describe lists
 * its fields, so a new setting has to be added to its struct and to the matching Describe. Check
 * is separate: it reports numbers out of range to the reader and changes nothing.
 */
#include "engine/draw/particles/particle_settings.h"

#include <fmt/core.h>

#include "engine/assets/asset_reader.h"
#include "engine/data/fields.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Goes with each enum field below; a new enum field needs it too if it is to be treated like the
// others.
constexpr FieldStyle k_byName = FieldStyle::ByName;

// The strings are separate from the members' names: a member can be renamed freely, while a
// changed string changes the name that data has to use.
void ParticleMain::Describe(Fields& f) {
    f("Duration", duration)("Loop", loop)("Prewarm", prewarm)("StartDelay", startDelay)("StartLifetime", startLifetime);
    f("StartSpeed", startSpeed)("StartSize3D", startSize3D)("StartSize", startSize)("StartSizeY", startSizeY)("StartSizeZ", startSizeZ);
    f("StartRotation3D", startRotation3D)("StartRotation", startRotation)("StartRotationX", startRotationX)("StartRotationY",
                                                                                                            startRotationY);
    f("FlipRotation", flipRotation)("StartColour", startColour)("GravityModifier", gravityModifier);
    f("SimulationSpace", simulationSpace, k_byName)("CustomSimulationSpace", customSimulationSpace)("SimulationSpeed", simulationSpeed);
    f("UseUnscaledTime", useUnscaledTime)("ScalingMode", scalingMode, k_byName)("PlayOnAwake", playOnAwake)("MaxParticles", maxParticles);
    f("StopAction", stopAction, k_byName)("RingBufferMode", ringBufferMode, k_byName)("RingBufferLoopRange", ringBufferLoopRange);
}

// Probability, CycleCount and RepeatInterval are the burst's numbers that ParticleSettings::Check
// looks at.
void ParticleBurst::Describe(Fields& f) {
    f("Time", time)("Count", count)("CycleCount", cycleCount)("RepeatInterval", repeatInterval)("Probability", probability);
}

void ParticleEmission::Describe(Fields& f) {
    f("Enabled", enabled)("RateOverTime", rateOverTime)("RateOverDistance", rateOverDistance)("Bursts", bursts);
}

// Which fields count depends on the shape type. The Arc group serves cones, circles and donuts,
// RadiusMode, RadiusSpread and RadiusSpeed serve edges alone, and Length matters only to cones
// that emit from their volume.
void ParticleShape::Describe(Fields& f) {
    f("Enabled", enabled)("ShapeType", shapeType, k_byName)("Radius", radius)("RadiusThickness", radiusThickness)("Angle", angle);
    f("Length", length)("EmitsFromVolume", emitsFromVolume)("DonutRadius", donutRadius)("Arc", arc)("ArcMode", arcMode, k_byName);
    f("ArcSpread", arcSpread)("ArcSpeed", arcSpeed)("BoxThickness", boxThickness)("Mesh", mesh)("NormalOffset", normalOffset);
    f("Position", position)("Rotation", rotation)("Scale", scale)("AlignToDirection", alignToDirection);
    f("RandomDirectionAmount", randomDirectionAmount)("SphericalDirectionAmount", sphericalDirectionAmount);
    f("RandomPositionAmount", randomPositionAmount);
    f("RadiusMode", radiusMode, k_byName)("RadiusSpread", radiusSpread)("RadiusSpeed", radiusSpeed);
}

// The curve is a factor on the emitter's velocity, taken once at the start with Initial and again
// in each step with Current. Neither has an effect in local space.
void ParticleInheritVelocity::Describe(Fields& f) { f("Enabled", enabled)("Mode", mode, k_byName)("Curve", curve); }
void ParticleColourOverLifetime::Describe(Fields& f) { f("Enabled", enabled)("Colour", colour); }
// The curves multiply the start size; Y and Z are read only with SeparateAxes.
void ParticleSizeOverLifetime::Describe(Fields& f) { f("Enabled", enabled)("SeparateAxes", separateAxes)("Size", size)("Y", y)("Z", z); }
// Here Z is the axis that counts without SeparateAxes, unlike the size, where the first curve
// serves all axes.
void ParticleRotationOverLifetime::Describe(Fields& f) { f("Enabled", enabled)("SeparateAxes", separateAxes)("X", x)("Y", y)("Z", z); }

// Check sets no bounds on these, so the tile counts, Fps and SpeedRange reach their users as they
// were given.
void ParticleTextureSheet::Describe(Fields& f) {
    f("Enabled", enabled)("NumTilesX", numTilesX)("NumTilesY", numTilesY)("Animation", animation, k_byName)("RowMode", rowMode, k_byName);
    f("RowIndex", rowIndex)("FrameOverTime", frameOverTime)("StartFrame", startFrame)("CycleCount", cycleCount);
    f("TimeMode", timeMode, k_byName)("Fps", fps)("SpeedRange", speedRange);
}

// Both streams use these same names and are told apart only by the name of the stream around them.
void ParticleCustomData::Stream::Describe(Fields& f) { f("Mode", mode, k_byName)("Colour", colour)("X", x)("Y", y)("Z", z)("W", w); }
void ParticleCustomData::Describe(Fields& f) { f("Enabled", enabled)("Stream1", stream1)("Stream2", stream2); }

// StrengthY, StrengthZ, RemapY and RemapZ are read only with SeparateAxes. ParticleSystem::Noise
// holds OctaveCount between 1 and 4, whatever is given here.
void ParticleNoise::Describe(Fields& f) {
    f("Enabled", enabled)("SeparateAxes", separateAxes)("Strength", strength)("StrengthY", strengthY)("StrengthZ", strengthZ);
    f("Frequency", frequency)("Damping", damping)("OctaveCount", octaveCount)("OctaveMultiplier", octaveMultiplier);
    f("OctaveScale", octaveScale)("ScrollSpeed", scrollSpeed)("PositionAmount", positionAmount)("RotationAmount", rotationAmount);
    f("SizeAmount", sizeAmount)("RemapEnabled", remapEnabled)("Remap", remap)("RemapY", remapY)("RemapZ", remapZ);
}

// Ratio is read when a particle is emitted, and only in PerParticle mode. WorldSpace decides in
// which space a trail's points are stored.
void ParticleTrails::Describe(Fields& f) {
    f("Enabled", enabled)("Ratio", ratio)("Lifetime", lifetime)("MinVertexDistance", minVertexDistance)("WorldSpace", worldSpace);
    f("DieWithParticles", dieWithParticles)("SizeAffectsWidth", sizeAffectsWidth)("SizeAffectsLifetime", sizeAffectsLifetime);
    f("InheritParticleColour", inheritParticleColour)("ColourOverLifetime", colourOverLifetime)("WidthOverTrail", widthOverTrail);
    f("ColourOverTrail", colourOverTrail)("Mode", mode, k_byName)("RibbonCount", ribbonCount)("TextureMode", textureMode, k_byName);
}

// The orbital values are turning speeds about the axes, and Radial is a speed away from the
// centre.
void ParticleVelocity::Describe(Fields& f) {
    f("Enabled", enabled)("X", x)("Y", y)("Z", z)("OrbitalX", orbitalX)("OrbitalY", orbitalY)("OrbitalZ", orbitalZ);
    f("OrbitalOffsetX", orbitalOffsetX)("OrbitalOffsetY", orbitalOffsetY)("OrbitalOffsetZ", orbitalOffsetZ)("Radial", radial);
    f("SpeedModifier", speedModifier)("Space", space, k_byName);
}

// Dampen is the share of the speed above the limit that is lost in a thirtieth of a second.
void ParticleLimitVelocity::Describe(Fields& f) {
    f("Enabled", enabled)("SeparateAxes", separateAxes)("Limit", limit)("LimitY", limitY)("LimitZ", limitZ)("Dampen", dampen);
    f("Space", space, k_byName)("Drag", drag)("MultiplyDragByParticleSize", multiplyDragByParticleSize);
    f("MultiplyDragByParticleVelocity", multiplyDragByParticleVelocity);
}

void ParticleRendering::Describe(Fields& f) {
    f("Enabled", enabled)("RenderMode", renderMode, k_byName)("Sprite", sprite)("Mesh", mesh);
    f("TrailMaterial", trailMaterial)("SortMode", sortMode, k_byName)("Alignment", alignment, k_byName)("LengthScale", lengthScale);
    f("VelocityScale", velocityScale)("MinParticleSize", minParticleSize)("MaxParticleSize", maxParticleSize)("Flip", flip)("Pivot", pivot);
}

// One call can report several problems, as a failed check does not end it.
void ParticleSettings::Check(AssetReader& reader) const {
    const auto check = [&reader](bool isFine, const char* rule, auto value) {
        // The rules end in a colon and a space, so a cycle count of -1 reads "cycleCount must be
        // at least 0: -1". The value's type is left open because both int and float come here.
        if (!isFine) reader.AddProblem(rule + fmt::format("{}", value));
    };
    // The highest allowed values themselves still pass.
    constexpr int k_mostParticles = 100000, k_highestSpeed = 1000;
    check(main.maxParticles <= k_mostParticles, "no effect has so many particles: ", main.maxParticles);
    check(main.simulationSpeed <= k_highestSpeed, "no effect runs so fast: ", main.simulationSpeed);
    for (const ParticleBurst& burst : emission.bursts) {
        // Both ends are allowed. Written as what must hold, so NaN, which fails every comparison,
        // is reported as well.
        check(burst.probability >= 0 && burst.probability <= 1, "probability must be between 0.0f and 1.0f: ", burst.probability);
        // 0 is fine, as ParticleSystem::Emit takes it for a burst without end.
        check(burst.cycleCount >= 0, "cycleCount must be at least 0: ", burst.cycleCount);
        // Shorter intervals than 0.01 pass here, but ParticleSystem::Emit stretches them to 0.01.
        check(burst.repeatInterval > 0, "repeatInterval must be greater than 0.0f: ", burst.repeatInterval);
    }
}

// ParticleSystem::Describe calls this directly, so these groups stand beside the renderer's own
// fields and not under a name of their own.
void ParticleSettings::Describe(Fields& f) {
    f("Main", main)("Emission", emission)("Shape", shape)("InheritVelocity", inheritVelocity)("ColourOverLifetime", colourOverLifetime);
    f("SizeOverLifetime", sizeOverLifetime)("RotationOverLifetime", rotationOverLifetime)("TextureSheet", textureSheet);
    f("CustomData", customData)("Noise", noise)("Trails", trails)("VelocityOverLifetime", velocityOverLifetime);
    f("LimitVelocityOverLifetime", limitVelocityOverLifetime)("Renderer", renderer);
}

}  // namespace engine
