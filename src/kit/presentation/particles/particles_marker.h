#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/presentation/particles/custom_particle_data.h"

namespace engine {
class SceneObject;
}

namespace presentation {

class ParticlesPoolItem;

// A place in a scene where an effect plays, and further markers whose effects start with it. It borrows a particle system
// from the scene's particle service and keeps it until the marker is stopped, released or switched off; the effect is
// gone then.
class BaseParticlesMarker : public engine::Component {
public:
    // Shows the effect here, or where another object is.
    void Spawn();
    void Spawn(const engine::SceneObject& parent);
    void Stop();
    void Release();

    void Check(engine::AssetReader& reader) override { m_particleData.Check(reader); }
    void Describe(engine::Fields& f) override;

protected:
    enum class State { Inactive, Spawn, Play, Stop };

    virtual engine::Maybe<ParticlesPoolItem> TryGetParticlesItem(const engine::SceneObject& parent);

    const CustomParticleData& ParticleData() const { return m_particleData; }
    State CurrentState() const { return m_currentState; }
    void ChangeState(State state);
    void OnCreated() override;

private:
    void OnParticleSystemStopped(engine::ParticleSystem&) { Release(); }

    CustomParticleData m_particleData;
    engine::List<engine::Ref<BaseParticlesMarker>> m_childParticleMarkers;
    State m_currentState = State::Inactive;
    engine::Ref<ParticlesPoolItem> m_poolItem;
};

// A marker that starts with its object where the effect says so.
class ParticlesMarker : public BaseParticlesMarker {
public:
    void Play();

    void Describe(engine::Fields& f) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override { Release(); }
};

// A marker whose effect may belong to the canvas.
class ExtendedParticlesMarker : public ParticlesMarker {
public:
    void Describe(engine::Fields& f) override;

protected:
    engine::Maybe<ParticlesPoolItem> TryGetParticlesItem(const engine::SceneObject& parent) override;

private:
    bool m_isUI = false;
};

}  // namespace presentation
