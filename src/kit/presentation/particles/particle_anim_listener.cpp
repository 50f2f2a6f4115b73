/*
 * Plays trees of effects on request and hands their particle systems back when they are over. Both
 * spawn methods wrap a call to the scene's particle service in a lambda, and Spawn walks the
 * records with it, noting each borrowed item in m_activeItems. OnLateUpdate returns the finished
 * ones, ClearAll returns the rest at once.
 */
#include "kit/presentation/particles/particle_anim_listener.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/scene_object.h"
#include "kit/presentation/particles/particle_service.h"

namespace presentation {

static const engine::Registered<ParticleAnimEvent> s_event;
static const engine::Registered<ParticleAnimListener> s_listener;

void ParticleAnimEventData::Describe(engine::Fields& f) { f("ParticleData", particleData)("SubData", subData); }

void ParticleAnimEventData::Check(engine::AssetReader& reader) const {
    particleData.Check(reader);
    for (const ParticleAnimEventData& sub : subData) sub.Check(reader);
}

void ParticleAnimEvent::Read(const engine::Value& file, engine::AssetReader& reader) {
    Asset::Read(file, reader);
    // The check needs the fields that Asset::Read has filled, and goes down through all
    // sub-records.
    data.Check(reader);
}

void ParticleAnimListener::Describe(engine::Fields& f) {
    f("ParentOverride", m_parentOverride)("SpawnAttached", &ParticleAnimListener::SpawnAttached);
    f("SpawnUnattached", &ParticleAnimListener::SpawnUnattached)("ClearAll", &ParticleAnimListener::ClearAll);
}

const engine::SceneObject& ParticleAnimListener::Reference() const { return m_parentOverride ? *m_parentOverride : Object(); }

template <class Request>
void ParticleAnimListener::Spawn(const ParticleAnimEventData& data, const Request& request) {
    const engine::Maybe<ParticlesPoolItem> item = request(data.particleData);
    if (!item) return;
    // The item is noted before the listeners are told, so a ClearAll called by one of them returns
    // this item too.
    m_activeItems.emplace_back(*item);
    OnParticlesSpawned(item->System());
    for (const ParticleAnimEventData& sub : data.subData) Spawn(sub, request);
}

void ParticleAnimListener::SpawnAttached(std::shared_ptr<ParticleAnimEvent> animationEvent) {
    const auto service = IParticleService::OfScene();
    // Without a scene service or an event the request is silently dropped.
    if (!service || !animationEvent) return;
    Spawn(animationEvent->data, [&](const CustomParticleData& data) {
        return service->TryRequestParticleEffect(IParticleService::k_channelDefault, Reference(), data);
    });
}

void ParticleAnimListener::SpawnUnattached(std::shared_ptr<ParticleAnimEvent> animationEvent) {
    const auto service = IParticleService::OfScene();
    if (!service || !animationEvent) return;
    // Position and rotation are copied once, before the first record, so sub-records share them
    // even if a listener to OnParticlesSpawned moves the object. SpawnAttached asks for the
    // reference object anew for each record.
    Spawn(animationEvent->data, [&, position = Reference().Position(), rotation = Reference().Rotation()](const CustomParticleData& data) {
        return service->TryRequestParticleEffect(IParticleService::k_channelDefault, position, rotation, data);
    });
}

void ParticleAnimListener::ClearAll() {
    for (const auto& item : m_activeItems) {
        if (item) item->ReturnToPool();
    }
    m_activeItems.clear();
}

void ParticleAnimListener::OnLateUpdate() {
    // Living effects stay. Finished ones go back to the pool before their entry is erased, since
    // afterwards nothing here would remember to return them. Entries whose reference has become
    // empty are just dropped.
    std::erase_if(m_activeItems, [](const auto& item) {
        if (item && item->System().IsAlive()) return false;
        if (item) item->ReturnToPool();
        return true;
    });
}

}  // namespace presentation
