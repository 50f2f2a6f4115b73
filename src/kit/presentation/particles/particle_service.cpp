/*
 * Lends out particle systems from pools, one pool for each channel. The scene's mono component
 * supplies sizes, containers and templates, from which the service's constructor builds its
 * channels through AddChannel. A request takes an item from the channel's pool, places it, fills
 * it with the effect's data and plays it. When the item is returned, its reset switches the object
 * off and puts it back into its container.
 */
#include "kit/presentation/particles/particle_service.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/framework/roots/scene_mono.h"
#include "kit/presentation/particles/custom_particle_data.h"

namespace presentation {

using engine::Maybe;
using engine::SceneObject;

static const engine::Registered<ParticleServiceMono> s_mono;
static const engine::Registered<ExtendedParticleServiceMono> s_extendedMono;

Maybe<IParticleService> IParticleService::OfScene() {
    // There may be no scene yet, in which case callers get none.
    const auto scene = framework::SceneMono::Instance();
    return scene ? scene->GetServiceManager().GetServiceImplementing<IParticleService>() : nullptr;
}

void ParticlesPoolItem::Setup(SceneObject& object, SceneObject& container) {
    m_object = object;
    m_defaultContainer = container;
    // The object must already have a particle system, as the result of Find is dereferenced
    // unchecked. AddChannel therefore adds one before calling Setup when there is no template; a
    // template has to bring its own.
    m_particleSystem = *object.Find<engine::ParticleSystem>();
}

void ParticlesPoolItem::Place(const SceneObject& at) { foundation::TransformUtils::CopyTransform(*m_object, at); }

void ParticlesPoolItem::Place(const glm::vec3& position, const glm::quat& rotation) {
    m_object->SetPosition(position);
    m_object->SetRotation(rotation);
}

void ParticlesPoolItem::Play(const CustomParticleData& data) {
    // A resting item is inactive, so the data is in place before the object is switched on, and
    // nothing of the previous effect is shown.
    data.Apply(*m_particleSystem);
    m_object->SetActive(true);
    m_particleSystem->Play();
}

void ParticlesPoolItem::DerivedOnPooledItemReset() {
    // Either reference may be empty, for instance after its object is gone; then the steps that
    // need it are left out.
    if (!m_object) return;
    m_object->SetActive(false);
    if (!m_defaultContainer) return;
    // A borrower may have moved the object below another parent. It goes back first, so that the
    // transform is reset under its own container.
    if (m_object->Parent() != m_defaultContainer.Get()) m_object->SetParent(m_defaultContainer.Get());
    foundation::TransformUtils::ResetTransform(*m_object);
}

ParticleServiceMono& ParticleServiceMono::Create(SceneObject& parent, int poolSize) {
    SceneObject& object = parent.GetStage().Create("Particles Service Mono");
    object.SetParent(&parent);
    auto& mono = object.Add<ParticleServiceMono>();
    // The new object is itself the container. No template is set, so a service built from this
    // component gets plain particle systems.
    mono.m_container = object;
    mono.m_poolSize = poolSize;
    return mono;
}

void ParticleServiceMono::Describe(engine::Fields& f) { f("Template", m_template)("Container", m_container)("PoolSize", m_poolSize); }

void ExtendedParticleServiceMono::Describe(engine::Fields& f) {
    ParticleServiceMono::Describe(f);
    f("CanvasParticleTemplate", m_canvasParticleTemplate)("CanvasParticleContainer", m_canvasParticleContainer);
}

ParticleService::ParticleService(const ParticleServiceMono& mono) {
    AddChannel(k_channelDefault, mono.ParticleTemplate(), mono.PoolSize(), mono.Container());
}

void ParticleService::AddChannel(std::string_view channelID, const std::shared_ptr<engine::Template>& original, int poolSize,
                                 SceneObject& container) {
    // Refused before anything is made, so a repeated ID leaves the existing pool and its lent
    // items alone.
    if (m_channels.Find(channelID)) throw engine::Error("There is a particle channel \"" + std::string(channelID) + "\" already");
    // Captures by reference, so this may only be called while AddChannel runs. Index 3 in a
    // container named "Fx" gives "ParticleSystem_3_Fx".
    const auto make = [&](ParticlesPoolItem& item, int index) {
        engine::Stage& stage = container.GetStage();
        SceneObject& object = original ? stage.Create(*original, &container) : stage.Create("", &container);
        // Switched off at once, so that idle items neither show nor play until Play activates
        // them.
        object.SetActive(false);
        object.SetName("ParticleSystem_" + std::to_string(index) + "_" + container.Name());
        if (!original) object.Add<engine::ParticleSystem>();
        item.Setup(object, container);
    };
    m_channels.Set(channelID, std::make_unique<Pool>(poolSize, make));
}

Maybe<ParticlesPoolItem> ParticleService::Take(std::string_view channelID) {
    // Find gives null for an unknown channel, which ends in the same empty result as a pool with
    // nothing left to lend.
    const auto* pool = m_channels.Find(channelID);
    return pool ? (*pool)->GetItem() : nullptr;
}

Maybe<ParticlesPoolItem> ParticleService::TryRequestParticleEffect(std::string_view channelID, Maybe<const SceneObject> at,
                                                                   const CustomParticleData& data) {
    const Maybe<ParticlesPoolItem> item = Take(channelID);
    if (!item) return {};
    // Without an object the item stays where its last reset left it. Placing comes before Play, so
    // that the first particles already start at the right spot.
    if (at) item->Place(*at);
    item->Play(data);
    return item;
}

Maybe<ParticlesPoolItem> ParticleService::TryRequestParticleEffect(std::string_view channelID, const glm::vec3& position,
                                                                   const glm::quat& rotation, const CustomParticleData& data) {
    const Maybe<ParticlesPoolItem> item = Take(channelID);
    if (!item) return {};
    item->Place(position, rotation);
    item->Play(data);
    return item;
}

Maybe<ParticlesPoolItem> ParticleService::RequestParticleEffect(std::string_view channelID, const SceneObject& at) {
    const Maybe<ParticlesPoolItem> item = Take(channelID);
    // Unlike the Try variants this doesn't call Play, so the object is still inactive when the
    // caller gets it.
    if (item) item->Place(at);
    return item;
}

void ParticleService::Release() {
    // Lent items are called back while their pools still exist; emptying the map then destroys the
    // pools. Later requests find no channel and get none, and the IDs are free for AddChannel
    // again.
    for (const auto& [id, pool] : m_channels) pool->ReturnAllToPool();
    m_channels = {};
}

ExtendedParticleService::ExtendedParticleService(const ExtendedParticleServiceMono& mono) : ParticleService(mono) {
    // The base constructor has already made the default channel. Both use the same pool size: with
    // 20, each channel has its own 20 items, and one running out doesn't touch the other.
    AddChannel(k_channelCanvas, mono.CanvasParticleTemplate(), mono.PoolSize(), mono.CanvasParticleContainer());
}

}  // namespace presentation
