#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec4.hpp>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/random.h"
#include "engine/draw/particle_settings.h"
#include "engine/draw/renderer.h"

namespace engine {

struct Particle {
    glm::vec3 position{0};  // in the simulation's space
    glm::vec3 velocity{0};
    glm::vec3 animatedVelocity{0};  // what the modules add in this frame
    glm::vec3 startSize{1};
    glm::vec3 size{1};
    glm::vec3 rotation{0};  // radians
    glm::vec3 angularVelocity{0};
    Colour startColour;
    Colour colour;
    float startLifetime = 1;
    float remainingLifetime = 1;
    std::uint32_t randomSeed = 0;  // its own chance: the same all its life
    std::array<glm::vec4, 2> customData{};
    int trail = -1;

    float Age() const { return startLifetime > 0 ? 1 - remainingLifetime / startLifetime : 1; }
};

enum class ParticleStop { StopEmitting, StopEmittingAndClear };

// A burst of sparks, falling leaves, smoke: emits particles and moves them until they fade.
class ParticleSystem : public Renderer, public ILateUpdated {
public:
    ParticleSystem();
    ~ParticleSystem() override;

    ParticleSettings& Settings() { return m_settings; }
    const ParticleSettings& Settings() const { return m_settings; }
    // Another effect, from its beginning: old particles are gone.
    void SetSettings(ParticleSettings settings);
    // What its chance starts from; another one each time when none is set.
    void SetSeed(std::optional<std::uint32_t> seed) { m_fixedSeed = seed; }

    // Each may take in the systems below the object.
    void Play(bool withChildren = true);
    void Stop(bool withChildren = true, ParticleStop stop = ParticleStop::StopEmitting);
    void Pause(bool withChildren = true);
    void Clear(bool withChildren = true);
    // Lets so many seconds pass at once.
    void Simulate(float seconds);
    void Emit(int count);

    // True from Play on, also during the start delay, until the last particle is gone.
    bool IsAlive(bool withChildren = true) const;
    bool IsPlaying() const { return m_state == State::Playing; }
    bool IsEmitting() const { return m_state == State::Playing && m_isEmitting; }
    float Time() const { return m_time; }

    // The living ones; they may be changed.
    List<Particle>& Particles() { return m_particles; }
    int ParticleCount() const { return m_particles.Count(); }

    // When it has come to its end and its stop action says so.
    Listeners<ParticleSystem&> Stopped;

    Bounds WorldBounds() const override;
    void Draw(DrawList& list, const Camera& camera) override;
    // The same for a canvas: by the axes of the screen.
    void Draw(DrawList& list, const glm::vec3& right, const glm::vec3& up, const glm::vec3& eye, float viewHeight);
    void OnLateUpdate() override;

    void Describe(Fields& f) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    enum class State { Stopped, Playing, Paused };
    struct Trail;
    class Simulation;

    void Advance(float seconds);
    void Finish();

    ParticleSettings m_settings;
    State m_state = State::Stopped;
    bool m_isEmitting = false;
    float m_delay = 0;   // seconds until the emission starts
    float m_time = 0;    // since then
    float m_toEmit = 0;  // what is left of a whole particle
    float m_distance = 0;
    glm::vec3 m_lastPosition{0};
    glm::vec3 m_emitterVelocity{0};
    bool m_hasLastPosition = false;
    std::optional<std::uint32_t> m_fixedSeed;
    Random m_random{0};
    List<Particle> m_particles;
    std::vector<Trail> m_trails;
};

}  // namespace engine
