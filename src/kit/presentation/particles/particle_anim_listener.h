#pragma once

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/presentation/particles/custom_particle_data.h"

namespace engine {
class SceneObject;
}

namespace presentation {

class ParticlesPoolItem;

// An effect and those that start together with it.
struct ParticleAnimEventData {
    CustomParticleData particleData;
    engine::List<ParticleAnimEventData> subData;

    void Check(engine::AssetReader& reader) const;
    void Describe(engine::Fields& f);
};

// The effect that a clip asks for at one of its moments.
class ParticleAnimEvent : public engine::Asset {
public:
    ParticleAnimEventData data;

    void Read(const engine::Value& file, engine::AssetReader& reader) override;
    void Describe(engine::Fields& f) override { data.Describe(f); }
};

// Lets clips, buttons and the game's code play effects at an object's place. The effects don't follow it, and they end when the listener is
// switched off.
class ParticleAnimListener : public engine::Component, public engine::ILateUpdated {
public:
    // This component is updated after those that place its object in the late phase, and before the frame is drawn.
    int OrderNumber() const override { return 1000; }

    // Plays the effect: attached in the object's size, unattached in the effect's own.
    void SpawnAttached(std::shared_ptr<ParticleAnimEvent> animationEvent);
    void SpawnUnattached(std::shared_ptr<ParticleAnimEvent> animationEvent);
    void ClearAll();

    engine::Listeners<engine::ParticleSystem&> OnParticlesSpawned;

    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnDisabled() override { ClearAll(); }

private:
    const engine::SceneObject& Reference() const;
    // `request` borrows a particle system for one record. Where it gets none, the sub-records don't start either.
    template <class Request>
    void Spawn(const ParticleAnimEventData& data, const Request& request);

    engine::Ref<engine::SceneObject> m_parentOverride;  // effects play at this object's place instead of the listener's own
    engine::List<engine::Ref<ParticlesPoolItem>> m_activeItems;
};

}  // namespace presentation
