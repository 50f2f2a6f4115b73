/*
 * Runs one particle effect from start to finish. Each frame OnLateUpdate passes the elapsed time
 * to Simulate, which cuts it into short steps for Advance; a step moves the old particles, emits
 * new ones, refreshes sizes and colours, removes the dead and brings the trails up to date.
 * Particles live in the simulation space, and SpaceToWorld leads from there to the world. They
 * refer to their trails by index into m_trails, so the two lists must be cleared together. Once
 * nothing is emitted and nothing is left to see, Finish carries out the stop action.
 */
#include "engine/draw/particles/particle_system.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/noise.hpp>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "engine/draw/particles/particle_emitter.h"
#include "engine/draw/particles/ui_particle.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<ParticleSystem> s_particleSystem;

namespace {

constexpr float k_gravity = 9.81f;
// The longest step of the simulation, in seconds. A longer frame is cut into steps of this length.
constexpr float k_longestStep = 1.f / 20;

// A random number from 0 to 1 for one of the particle's values. It follows from the particle's seed, so it stays the same all its
// life.
float Share(const Particle& particle, std::uint32_t value) {
    // The value's number is mixed into the seed, then the bits are stirred so that neighbouring
    // numbers give unrelated results. Unsigned overflow simply wraps.
    std::uint32_t bits = particle.randomSeed + value * 0x9E3779B9u;
    bits = (bits ^ bits >> 16) * 0x85EBCA6Bu;
    bits = (bits ^ bits >> 13) * 0xC2B2AE35u;
    // Keeps the upper 24 bits, as many as a float holds exactly, and divides by the largest such
    // number, so both 0 and 1 can come out.
    return static_cast<float>((bits ^ bits >> 16) >> 8) / 16777215.f;
}

// Separate numbers keep a particle's values independent, so a fast one need not also be large.
// Gravity, velocity over lifetime and its speed modifier share k_speed on purpose of reading
// alike. Reordering these changes how every seed looks.
enum ShareOf : std::uint32_t { k_speed, k_limit, k_colour, k_size, k_rotation, k_noise, k_inherited, k_trail };

}  // namespace

// Leaves the system stopped and empty, so the new effect begins only with the next start. Stopped
// also replaces Paused here; otherwise the next start would merely resume.
void ParticleSystem::SetSettings(ParticleSettings settings) {
    m_settings = std::move(settings);
    Clear(false);
    m_state = State::Stopped;
    m_isEmitting = false;
    m_toEmit = 0;
    m_time = 0;
}

// The cast lets IsAlive, which is const, use the same list as the methods that change systems.
List<ParticleSystem*> ParticleSystem::Systems(bool withChildren) const {
    if (withChildren) return Object().FindAllInChildren<ParticleSystem>();
    return {const_cast<ParticleSystem*>(this)};
}

void ParticleSystem::Play(bool withChildren) {
    for (ParticleSystem* system : Systems(withChildren)) system->Start();
}

// Resumes a paused system and leaves one that is emitting alone, so repeated calls do no harm to a
// running effect. Particles left from an earlier run stay and live on beside the new ones.
void ParticleSystem::Start() {
    if (m_state == State::Paused) {
        m_state = State::Playing;
        return;
    }
    if (IsEmitting()) return;
    m_random.Seed(GetDrawing().EffectsRandom().Bits());
    m_state = State::Playing;
    m_isEmitting = true;
    m_time = 0;
    m_toEmit = 0;
    // Without a last position the first step counts no movement. Otherwise an object moved since
    // the last run would emit particles over the whole jump.
    m_lastPosition = {};
    m_delay = m_settings.main.prewarm ? 0 : m_settings.main.startDelay.Evaluate(0, m_random.Float());
    // Lives through one whole cycle at once, so a duration of 5 seconds costs about 100 steps in
    // this call.
    if (m_settings.main.prewarm && m_settings.main.loop) Simulate(m_settings.main.duration);
}

// Only emission ends here. The state stays as it is, so a playing system goes on moving its
// particles until OnLateUpdate finds none left and calls Finish.
void ParticleSystem::Stop(bool withChildren, ParticleStop stop) {
    for (ParticleSystem* system : Systems(withChildren)) {
        system->m_isEmitting = false;
        system->m_delay = 0;
        if (stop == ParticleStop::StopEmittingAndClear) system->Clear(false);
    }
}

void ParticleSystem::Pause(bool withChildren) {
    for (ParticleSystem* system : Systems(withChildren)) {
        // A stopped system must not become paused, or Start would resume it instead of beginning
        // anew.
        if (system->m_state == State::Playing) system->m_state = State::Paused;
    }
}

// Does not end emission: a playing system fills up again.
void ParticleSystem::Clear(bool withChildren) {
    for (ParticleSystem* system : Systems(withChildren)) {
        system->m_particles.clear();
        system->m_trails.clear();
    }
}

// A system still waiting for its start delay counts as alive, since it is already set to emit.
// Trails count too, because they can outlast their particles.
bool ParticleSystem::IsAlive(bool withChildren) const {
    const auto isAlive = [](const ParticleSystem* system) {
        const bool isGoingOn = system->m_state != State::Stopped && system->m_isEmitting;
        const auto isUsed = [](const Trail& trail) { return trail.isUsed; };
        return isGoingOn || !system->m_particles.empty() || std::any_of(system->m_trails.begin(), system->m_trails.end(), isUsed);
    };
    const List<ParticleSystem*> systems = Systems(withChildren);
    return std::any_of(systems.begin(), systems.end(), isAlive);
}

void ParticleSystem::OnEnabled() {
    Renderer::OnEnabled();
    // Has to be known before Start, as prewarming already uses Scale.
    m_isInCanvas = bool(Object().FindInParents<UIParticle>());
    if (m_settings.main.playOnAwake) Start();
}

// Ends the effect without Finish, so the stop action is not carried out.
void ParticleSystem::OnDisabled() {
    Renderer::OnDisabled();
    Clear(false);
    m_state = State::Stopped;
    m_isEmitting = false;
}

void ParticleSystem::OnLateUpdate() {
    if (m_state != State::Playing) return;
    FrameTime& time = GetEngine().Time();
    Simulate((m_settings.main.useUnscaledTime ? time.UnscaledDelta() : time.Delta()) * m_settings.main.simulationSpeed);
    // Asks about this system alone, so children that still have particles do not hold back its
    // stop action.
    if (!IsAlive(false)) Finish();
}

void ParticleSystem::Finish() {
    // Set before the action, so a callback that plays the effect again does not have its new state
    // overwritten.
    m_state = State::Stopped;
    switch (m_settings.main.stopAction) {
        case ParticleStopAction::None: break;
        case ParticleStopAction::Disable: Object().SetActive(false); break;
        case ParticleStopAction::Destroy: Object().Destroy(); break;
        case ParticleStopAction::Callback: Stopped(*this); break;
    }
}

// For 0.12 seconds this takes steps of 0.05, 0.05 and 0.02. A time of 0 or less takes none, which
// Advance needs because it divides by its step.
void ParticleSystem::Simulate(float seconds) {
    while (seconds > 0) {
        const float step = std::min(seconds, k_longestStep);
        Advance(step);
        seconds -= step;
    }
}

// The order matters: particles are moved before new ones are emitted, so a new particle is not
// moved in the step of its birth, and the dead are removed only after their trails have been told.
void ParticleSystem::Advance(float seconds) {
    // A delay that ends within the step uses up only part of it: with 0.03 left and a step of
    // 0.05, emission gets the remaining 0.02.
    const float waited = std::min(m_delay, seconds);
    m_delay -= waited;
    const glm::vec3 position = Object().Position();
    const glm::vec3 moved = m_lastPosition ? position - *m_lastPosition : glm::vec3(0);
    m_emitterVelocity = moved / seconds;
    m_lastPosition = position;

    for (Particle& particle : m_particles) Move(particle, seconds);
    if (m_isEmitting && m_delay <= 0) {
        // Measured in the effect's own units, so a larger effect does not emit more for the same
        // relative movement. The lower bound avoids dividing by a scale of 0.
        const float distance = glm::length(moved) / std::max(Scale(), 1e-6f);
        m_toEmit += distance * m_settings.emission.rateOverDistance.Evaluate(m_time / m_settings.main.duration, 0.5f);
        const float end = m_time + seconds - waited;
        // The next step begins exactly where this one ends, so no burst falls between the two or
        // is emitted twice.
        Emit(m_time, end);
        m_time = end;
        m_isEmitting = m_settings.main.loop || m_time < m_settings.main.duration;
    }
    for (Particle& particle : m_particles) {
        Animate(particle);
        // The trail has to be released before the particle is erased, since afterwards nothing
        // would lead to it.
        if (particle.remainingLifetime <= 0 && particle.trail >= 0) m_trails[static_cast<std::size_t>(particle.trail)].hasParticle = false;
    }
    // Keeps the order of the rest, so the oldest particle stays in front, where the ring buffer
    // looks for it.
    std::erase_if(m_particles, [](const Particle& particle) { return particle.remainingLifetime <= 0; });
    if (m_settings.trails.enabled || !m_trails.empty()) AdvanceTrails(seconds);
}

// What the rate and the bursts give between two moments since the start.
void ParticleSystem::Emit(float from, float to) {
    const ParticleMain& main = m_settings.main;
    const ParticleEmission& emission = m_settings.emission;
    if (!emission.enabled) return;
    // The lower bound keeps the divisions and the loop over the rounds below finite.
    const float duration = std::max(main.duration, 0.01f);
    // The step in which a single run ends may reach past the duration; nothing is emitted for that
    // part.
    if (!main.loop) to = std::min(to, duration);
    const float cycle = std::fmod(from, duration) / duration;
    // Fractions are carried over: a rate of 10 with steps of 0.05 adds 0.5 each time, so every
    // second step emits one particle. What Advance added for the distance is paid out here too.
    m_toEmit += emission.rateOverTime.Evaluate(cycle, m_random.Float()) * std::max(to - from, 0.f);
    const float whole = std::floor(m_toEmit);
    m_toEmit -= whole;
    Emit(static_cast<int>(whole), cycle);

    // A step can touch two cycles. From 4.98 to 5.03 with a duration of 5, round 0 covers the end
    // of the first and round 1 the bursts at the start of the second.
    for (int round = static_cast<int>(from / duration); static_cast<float>(round) * duration < to; ++round) {
        const float start = static_cast<float>(round) * duration;
        for (const ParticleBurst& burst : emission.bursts) {
            const float interval = std::max(burst.repeatInterval, 0.01f);
            for (int i = 0; burst.cycleCount <= 0 || i < burst.cycleCount; ++i) {
                const float time = burst.time + static_cast<float>(i) * interval;
                // The end is excluded and the start included, so a burst on the border of two
                // steps fires once. Repeats past the duration are dropped and do not run into the
                // next cycle. This is also what ends a burst with no cycle limit.
                if (time >= duration || start + time >= to) break;
                // Goes on rather than stops, as later repeats may still fall into this step.
                // Chance is drawn afresh for each repeat, and only for those in the step.
                if (start + time < from || (burst.probability < 1 && m_random.Float() >= burst.probability)) continue;
                Emit(static_cast<int>(std::lround(burst.count.Evaluate(time / duration, m_random.Float()))), time / duration);
            }
        }
    }
}

// Emits at once, without regard to the rate, the delay or whether the system is emitting. At 7
// seconds with a duration of 5 the particles get the cycle share 0.4.
void ParticleSystem::Emit(int count) { Emit(count, std::fmod(m_time / std::max(m_settings.main.duration, 0.01f), 1.f)); }

void ParticleSystem::Emit(int count, float cycle) {
    const ParticleMain& main = m_settings.main;
    // In the ring buffer modes the oldest particles give way to new ones. If more are asked for
    // than fit at all, the list is emptied and the count cut below.
    while (main.ringBufferMode != ParticleRingBufferMode::Disabled && !m_particles.empty() &&
           m_particles.Count() + count > main.maxParticles) {
        if (const int trail = m_particles.front().trail; trail >= 0) m_trails[static_cast<std::size_t>(trail)].hasParticle = false;
        m_particles.erase(m_particles.begin());
    }
    // Without a ring buffer a full system emits nothing more until particles die.
    count = std::min(count, main.maxParticles - m_particles.Count());
    if (count <= 0) return;
    // Leads from the emitter to the simulation space. It is the same for the whole batch, so the
    // inverse is computed once.
    const glm::mat4 toSpace = glm::inverse(SpaceToWorld()) * EmitterToWorld();
    // Four particles get the shares 0, 0.25, 0.5 and 0.75. As 1 is left out, the first and last do
    // not meet on a full circle.
    for (int i = 0; i < count; ++i) EmitOne(toSpace, cycle, static_cast<float>(i) / static_cast<float>(count));
}

void ParticleSystem::EmitOne(const glm::mat4& toSpace, float cycle, float share) {
    const ParticleMain& main = m_settings.main;
    // Each value draws its own random number, so the order of these calls affects what a seed
    // produces.
    const auto take = [&](const MinMaxCurve& curve) { return curve.Evaluate(cycle, m_random.Float()); };
    Particle particle;
    particle.randomSeed = static_cast<std::uint32_t>(m_random.Bits());
    const ParticleStart start = StartParticle(m_settings.shape, m_random, cycle, share);
    particle.position = glm::vec3(toSpace * glm::vec4(start.position, 1));
    // The 3 by 3 part leaves out the translation, which must not affect a velocity, but keeps
    // rotation and scale.
    particle.velocity = glm::mat3(toSpace) * start.direction * take(main.startSpeed);
    // Kept above 0, since Advance removes particles with no lifetime left.
    particle.startLifetime = particle.remainingLifetime = std::max(take(main.startLifetime), 0.0001f);
    particle.startSize = glm::vec3(take(main.startSize));
    if (main.startSize3D) particle.startSize = {particle.startSize.x, take(main.startSizeY), take(main.startSizeZ)};
    particle.rotation.z = take(main.startRotation);
    if (main.startRotation3D) particle.rotation = {take(main.startRotationX), take(main.startRotationY), particle.rotation.z};
    if (m_random.Float() < main.flipRotation) particle.rotation = -particle.rotation;
    if (m_settings.shape.enabled && m_settings.shape.alignToDirection) {
        // The angle from the y axis towards x, subtracted because positive rotation goes the other
        // way: a particle flying along x is turned by -90 degrees, so its top points along x. The
        // inherited velocity is added later and does not count here.
        particle.rotation.z -= std::atan2(particle.velocity.x, particle.velocity.y);
    }
    particle.startColour = main.startColour.Evaluate(cycle, m_random.Float());
    const ParticleInheritVelocity& inherit = m_settings.inheritVelocity;
    // In local space particles already move along with their emitter and would otherwise get its
    // movement twice.
    if (inherit.enabled && inherit.mode == ParticleInheritMode::Initial && main.simulationSpace != ParticleSpace::Local) {
        particle.velocity += m_emitterVelocity * take(inherit.curve);
    }
    const ParticleTrails& trails = m_settings.trails;
    if (trails.enabled && trails.mode == ParticleTrailMode::PerParticle && m_random.Float() < trails.ratio) {
        const auto isFree = [](const Trail& trail) { return !trail.isUsed; };
        const auto place = std::find_if(m_trails.begin(), m_trails.end(), isFree);
        // Slots of finished trails are used again. If none is free, this is the index of the one
        // added next; it is taken first because growing the list can invalidate the iterator.
        particle.trail = static_cast<int>(place - m_trails.begin());
        if (place == m_trails.end()) m_trails.emplace_back();
        // Marked as used right away, so the next particle of the batch does not take the same
        // slot.
        m_trails[static_cast<std::size_t>(particle.trail)] = {{}, 1, 1, {}, true, true};
    }
    // Gives the particle its size and colour at once, as Emit can also be called outside a step.
    Animate(particle);
    m_particles.push_back(particle);
}

glm::vec3 ParticleSystem::Noise(const Particle& particle, float share) const {
    const ParticleNoise& noise = m_settings.noise;
    const float age = particle.Age();
    // Scrolling moves the place of reading along z as time passes, so the noise changes even for a
    // particle at rest.
    const float scroll = noise.scrollSpeed.Evaluate(age, share) * m_time;
    glm::vec3 sum(0);
    float strength = 1, frequency = noise.frequency;
    for (int octave = 0; octave < std::clamp(noise.octaveCount, 1, 4); ++octave) {
        const glm::vec3 place = particle.position * frequency + glm::vec3(0, 0, scroll);
        // Each axis reads the same field at a different offset; without it all three would get
        // equal values and push along one diagonal.
        for (int axis = 0; axis < 3; ++axis) sum[axis] += strength * glm::perlin(place + 31.7f * static_cast<float>(axis + 1));
        // With the default frequency, multiplier and scale, the octaves have strengths 1, 0.5,
        // 0.25 and frequencies 0.5, 1, 2.
        strength *= noise.octaveMultiplier;
        frequency *= noise.octaveScale;
    }
    for (int axis = 0; axis < 3 && noise.remapEnabled; ++axis) {
        const MinMaxCurve& remap = !noise.separateAxes || axis == 0 ? noise.remap : axis == 1 ? noise.remapY : noise.remapZ;
        // Brings -1 to 1 into the curve's range of 0 to 1, so no noise reads the curve at 0.5.
        // Several octaves together can exceed 1, hence the clamp.
        sum[axis] = remap.Evaluate(std::clamp(sum[axis] * 0.5f + 0.5f, 0.f, 1.f), share);
    }
    const float x = noise.strength.Evaluate(age, share);
    const glm::vec3 amount =
        noise.separateAxes ? glm::vec3(x, noise.strengthY.Evaluate(age, share), noise.strengthZ.Evaluate(age, share)) : glm::vec3(x);
    return sum * amount * (noise.damping ? noise.frequency : 1.f);
}

// Gravity, limit and drag change the particle's lasting velocity. What the other settings add is
// computed afresh in each step and kept apart, so it does not pile up.
void ParticleSystem::Move(Particle& particle, float seconds) {
    const float age = particle.Age();
    const glm::mat3 fromWorld = glm::inverse(glm::mat3(SpaceToWorld()));
    const float gravity = m_settings.main.gravityModifier.Evaluate(age, Share(particle, k_speed));
    // Gravity points down in the world and is turned into the simulation space. In a local space
    // scaled by 2 the factor of Scale and the inverse cancel out, so the effect looks the same at
    // any size.
    if (gravity != 0) particle.velocity += fromWorld * glm::vec3(0, -k_gravity * gravity * Scale() * seconds, 0);
    // Comes before the added velocities, so the limit and drag do not touch those.
    if (m_settings.limitVelocityOverLifetime.enabled) SlowDown(particle, seconds);

    glm::vec3 added(0);
    float speedModifier = 1;
    const ParticleVelocity& over = m_settings.velocityOverLifetime;
    if (over.enabled) {
        added = VelocityOverLifetime(particle, fromWorld);
        speedModifier = over.speedModifier.Evaluate(age, Share(particle, k_speed));
    }
    const ParticleInheritVelocity& inherit = m_settings.inheritVelocity;
    if (inherit.enabled && inherit.mode == ParticleInheritMode::Current && m_settings.main.simulationSpace != ParticleSpace::Local) {
        added += m_emitterVelocity * inherit.curve.Evaluate(age, Share(particle, k_inherited));
    }
    if (m_settings.noise.enabled) {
        const float share = Share(particle, k_noise);
        const glm::vec3 noise = Noise(particle, share);
        added += noise * m_settings.noise.positionAmount.Evaluate(age, share);
        particle.rotation.z += noise.x * m_settings.noise.rotationAmount.Evaluate(age, share) * seconds;
    }
    particle.animatedVelocity = added;
    particle.position += (particle.velocity + added) * speedModifier * seconds;
    if (m_settings.rotationOverLifetime.enabled) Turn(particle, seconds);
    particle.remainingLifetime -= seconds;
    // Must follow the loss of lifetime and come before Advance removes the dead.
    HoldInRingBuffer(particle);
}

void ParticleSystem::SlowDown(Particle& particle, float seconds) const {
    const ParticleLimitVelocity& limit = m_settings.limitVelocityOverLifetime;
    const float age = particle.Age(), share = Share(particle, k_limit);
    const auto slow = [&](float speed, const MinMaxCurve& curve) {
        const float most = std::abs(curve.Evaluate(age, share));
        if (std::abs(speed) <= most) return speed;
        // The power makes the result independent of the step. With dampen 0.5 and limit 4, a speed
        // of 10 falls to 7 in a thirtieth of a second, whether in one step or in two halves.
        const float kept = std::pow(1 - std::clamp(limit.dampen, 0.f, 1.f), seconds * 30);
        return std::copysign(most + (std::abs(speed) - most) * kept, speed);
    };
    glm::vec3& velocity = particle.velocity;
    if (limit.separateAxes) {
        velocity = {slow(velocity.x, limit.limit), slow(velocity.y, limit.limitY), slow(velocity.z, limit.limitZ)};
    } else if (const float speed = glm::length(velocity); speed > 0) {
        // Changes the length and keeps the direction; a particle at rest is left out because of
        // the division.
        velocity *= slow(speed, limit.limit) / speed;
    }
    float drag = limit.drag.Evaluate(age, share);
    if (limit.multiplyDragByParticleSize) drag *= particle.size.x;
    if (limit.multiplyDragByParticleVelocity) drag *= glm::length(velocity);
    // Strong drag stops the particle but does not turn it back: drag 25 in a step of 0.05 would
    // otherwise give -0.25.
    velocity *= std::max(1 - drag * seconds, 0.f);
}

glm::vec3 ParticleSystem::VelocityOverLifetime(const Particle& particle, const glm::mat3& fromWorld) const {
    const ParticleVelocity& over = m_settings.velocityOverLifetime;
    const float age = particle.Age(), share = Share(particle, k_speed);
    const auto vector = [&](const MinMaxCurve& x, const MinMaxCurve& y, const MinMaxCurve& z) {
        return glm::vec3(x.Evaluate(age, share), y.Evaluate(age, share), z.Evaluate(age, share));
    };
    glm::vec3 velocity = vector(over.x, over.y, over.z);
    const bool isWorld = m_settings.main.simulationSpace != ParticleSpace::Local;
    // Converts only where the setting's space differs from the one the particles live in. Local
    // values in a world or custom simulation first go through the emitter's rotation and scale.
    if (over.space == ParticleSpace::World && !isWorld) velocity = fromWorld * velocity;
    if (over.space == ParticleSpace::Local && isWorld) velocity = fromWorld * (glm::mat3(EmitterToWorld()) * velocity);
    // In local space the emitter itself is the origin.
    const glm::vec3 centre = isWorld ? glm::vec3(glm::inverse(SpaceToWorld()) * glm::vec4(Object().Position(), 1)) : glm::vec3(0);
    const glm::vec3 outwards = particle.position - centre - vector(over.orbitalOffsetX, over.orbitalOffsetY, over.orbitalOffsetZ);
    // Turning speed crossed with the distance from the centre: 1 about z at (2, 0, 0) gives (0, 2,
    // 0), a circle that is faster further out.
    velocity += glm::cross(vector(over.orbitalX, over.orbitalY, over.orbitalZ), outwards);
    if (glm::length(outwards) > 1e-5f) velocity += glm::normalize(outwards) * over.radial.Evaluate(age, share);
    return velocity;
}

void ParticleSystem::Turn(Particle& particle, float seconds) const {
    const ParticleRotationOverLifetime& turning = m_settings.rotationOverLifetime;
    const float age = particle.Age(), share = Share(particle, k_rotation);
    // One share serves all axes, so they lie equally far between their curves' bounds.
    particle.rotation.z += turning.z.Evaluate(age, share) * seconds;
    if (!turning.separateAxes) return;
    particle.rotation.x += turning.x.Evaluate(age, share) * seconds;
    particle.rotation.y += turning.y.Evaluate(age, share) * seconds;
}

void ParticleSystem::HoldInRingBuffer(Particle& particle) const {
    constexpr float k_lastMoment = 1e-4f;
    const ParticleMain& main = m_settings.main;
    if (main.ringBufferMode == ParticleRingBufferMode::Disabled) return;
    if (main.ringBufferMode == ParticleRingBufferMode::LoopUntilReplaced && particle.Age() >= main.ringBufferLoopRange.y) {
        // Sends the particle back to the start of the range: with 0.2 to 0.8 and a lifetime of 5
        // it gains 3 seconds.
        particle.remainingLifetime += (main.ringBufferLoopRange.y - main.ringBufferLoopRange.x) * particle.startLifetime;
    }
    // The tiny rest keeps the particle from being removed, so it stays until Emit needs its place.
    particle.remainingLifetime = std::max(particle.remainingLifetime, k_lastMoment);
}

// Sets the particle's values that depend on its age alone.
void ParticleSystem::Animate(Particle& particle) {
    // A particle whose life ends in this step still comes by here before it is removed, with an
    // age that can exceed 1.
    const float age = std::min(particle.Age(), 1.f);
    // Colour and size begin from their start values each time; multiplying the last result would
    // compound from step to step.
    particle.colour = particle.startColour;
    if (m_settings.colourOverLifetime.enabled) {
        particle.colour = particle.colour * m_settings.colourOverLifetime.colour.Evaluate(age, Share(particle, k_colour));
    }
    particle.size = particle.startSize;
    const ParticleSizeOverLifetime& sizes = m_settings.sizeOverLifetime;
    if (sizes.enabled) {
        const float share = Share(particle, k_size);
        const float x = sizes.size.Evaluate(age, share);
        particle.size *= sizes.separateAxes ? glm::vec3(x, sizes.y.Evaluate(age, share), sizes.z.Evaluate(age, share)) : glm::vec3(x);
    }
    if (m_settings.noise.enabled) {
        const float share = Share(particle, k_noise);
        const float amount = m_settings.noise.sizeAmount.Evaluate(age, share);
        if (amount != 0) particle.size *= 1 + Noise(particle, share).x * amount;
    }
}

// Works in two passes: first all trails age and lose old points, judged by the lifetime set in the
// previous step, then living particles update their trails and extend them.
void ParticleSystem::AdvanceTrails(float seconds) {
    const ParticleTrails& settings = m_settings.trails;
    const glm::mat4 toWorld = SpaceToWorld();
    for (Trail& trail : m_trails) {
        for (TrailPoint& point : trail.points) point.age += seconds;
        while (!trail.points.empty() && trail.points.front().age > trail.lifetime) trail.points.pop_front();
        // Emptying the trail frees its slot for EmitOne. Without dieWithParticles it first fades
        // until its last point is too old.
        if (!trail.hasParticle && (settings.dieWithParticles || trail.points.empty())) trail = {};
    }
    for (const Particle& particle : m_particles) {
        if (particle.trail < 0) continue;
        Trail& trail = m_trails[static_cast<std::size_t>(particle.trail)];
        const float share = Share(particle, k_trail);
        // For a share of 0.5 and a particle that lives 4 seconds, each point stays for 2.
        trail.lifetime = settings.lifetime.Evaluate(particle.Age(), share) * particle.startLifetime;
        if (settings.sizeAffectsLifetime) trail.lifetime *= particle.size.x;
        trail.width = settings.sizeAffectsWidth ? particle.size.x : 1;
        trail.colour = settings.colourOverLifetime.Evaluate(particle.Age(), share);
        if (settings.inheritParticleColour) trail.colour = trail.colour * particle.colour;
        const glm::vec3 position = settings.worldSpace ? glm::vec3(toWorld * glm::vec4(particle.position, 1)) : particle.position;
        // Points are set only after enough movement, which bounds their number for slow particles.
        // The distance is measured in the space the points are stored in.
        if (trail.points.empty() || glm::distance(trail.points.back().position, position) >= settings.minVertexDistance) {
            trail.points.push_back({position, 0});
        }
    }
}

float ParticleSystem::Scale() const {
    // Effects are made in units of the world, and a hundred units of the canvas stand for one of these.
    if (m_isInCanvas) return glm::length(glm::vec3(Object().WorldMatrix()[0])) * UIParticle::k_unitsPerWorldUnit;
    // The x axis stands for all three, so effects are scaled evenly. In Shape mode this is 1, and
    // EmitterToWorld alone applies the object's scale.
    switch (m_settings.main.scalingMode) {
        case ParticleScaling::Hierarchy: return glm::length(glm::vec3(Object().WorldMatrix()[0]));
        case ParticleScaling::Local: return std::abs(Object().LocalScale().x);
        case ParticleScaling::Shape: break;
    }
    return 1;
}

// Built from position and rotation instead of the object's matrix, so that the scaling mode
// decides the scale.
glm::mat4 ParticleSystem::EmitterToWorld() const {
    const glm::mat4 turned = glm::translate(glm::mat4(1), Object().Position()) * glm::mat4_cast(Object().Rotation());
    const bool isShape = !m_isInCanvas && m_settings.main.scalingMode == ParticleScaling::Shape;
    return glm::scale(turned, glm::vec3(isShape ? std::abs(Object().LocalScale().x) : Scale()));
}

glm::mat4 ParticleSystem::SpaceToWorld() const {
    switch (m_settings.main.simulationSpace) {
        case ParticleSpace::Local: return EmitterToWorld();
        case ParticleSpace::World: break;
        case ParticleSpace::Custom:
            // Without an object the custom space falls back to the world.
            if (m_settings.main.customSimulationSpace) return m_settings.main.customSimulationSpace->WorldMatrix();
    }
    return glm::mat4(1);
}

Bounds ParticleSystem::WorldBounds() const {
    const glm::mat4 toWorld = SpaceToWorld();
    const glm::vec3 centre = Object().Position();
    // Starts from the emitter's place, so an empty system has bounds of no size there.
    Bounds bounds{centre, centre};
    float largest = 0;
    for (const Particle& particle : m_particles) {
        bounds.Add(glm::vec3(toWorld * glm::vec4(particle.position, 1)));
        largest = std::max({largest, particle.size.x, particle.size.y});
    }
    for (const Trail& trail : m_trails) {
        for (const TrailPoint& point : trail.points) {
            // Has to follow the same setting as AdvanceTrails, or world points would be
            // transformed a second time.
            bounds.Add(m_settings.trails.worldSpace ? point.position : glm::vec3(toWorld * glm::vec4(point.position, 1)));
        }
    }
    // A turned square reaches about 0.71 of its size from its centre, so the full size leaves room
    // for that.
    const glm::vec3 margin(largest * Scale());
    return {bounds.min - margin, bounds.max + margin};
}

void ParticleSystem::Describe(Fields& f) {
    Renderer::Describe(f);
    m_settings.Describe(f);
    f("Play", &ParticleSystem::Play);
}

}  // namespace engine
