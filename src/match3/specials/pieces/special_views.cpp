#include "match3/specials/pieces/special_views.h"

#include <glm/geometric.hpp>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "match3/core/entities/entity.h"
#include "match3/views/bridge/mono_based_entity_view.h"

namespace match3 {

using engine::SceneObject;

static const engine::Registered<AttachingSpecialComboHandlerViewMono> s_comboHandler;
static const engine::Registered<ColourBombTargetBeamMono> s_beam;
static const engine::Registered<ColourBombTargetHandlerViewMono> s_targetHandler;

namespace {

// None for an entity without a picture in the scene.
Maybe<SceneObject> ObjectOf(const IEntity& entity) {
    const auto* const view = dynamic_cast<const MonoBasedEntityView*>(TryGetMainView(entity).Get());
    return view ? view->GameObject() : Maybe<SceneObject>();
}

}  // namespace

void AttachingSpecialComboHandlerViewMono::Describe(engine::Fields& f) {
    f("MergingActiveEntityParent", m_active.mergingEntityParent)("MergingPassiveEntityParent", m_passive.mergingEntityParent);
}

void AttachingSpecialComboHandlerViewMono::Place::Attach(IEntity& entity) {
    const Maybe<SceneObject> object = ObjectOf(entity);
    if (!object || !mergingEntityParent) return;
    originalParent = object->Parent().Get();
    isOriginalParentKnown = true;
    object->SetParent(mergingEntityParent.Get());
    object->SetLocalPosition({0, 0, 0});
}

void AttachingSpecialComboHandlerViewMono::Place::Detach(IEntity& entity) {
    if (!isOriginalParentKnown) {
        if (!mergingEntityParent) return;
        while (!mergingEntityParent->Children().empty()) mergingEntityParent->Children().front()->SetParent(nullptr);
    } else if (const Maybe<SceneObject> object = ObjectOf(entity)) {
        object->SetParent(originalParent.Get());
    }
}

void ColourBombTargetBeamMono::Init(float speed, std::function<void()> onBeamReachedTarget, const glm::vec3& targetPosition) {
    m_speed = speed;
    m_onBeamReachedTarget = std::move(onBeamReachedTarget);
    m_targetPosition = targetPosition;
    const glm::vec3 way = targetPosition - Object().Position();
    if (glm::length(way) > 1e-5f) Object().LookAlong({0, 0, -1}, glm::normalize(way));
}

void ColourBombTargetBeamMono::OnUpdate() {
    if (!m_onBeamReachedTarget) return;
    const glm::vec3 way = m_targetPosition - Object().Position();
    const float distance = glm::length(way);
    const float step = m_speed * GetEngine().Time().Delta();
    if (step < distance) {
        Object().SetPosition(Object().Position() + way * (step / distance));
        return;
    }
    Object().SetPosition(m_targetPosition);
    std::exchange(m_onBeamReachedTarget, nullptr)();
}

void ColourBeamPair::Describe(engine::Fields& f) { f("MatchColour", matchColour)("BeamPrefab", beamPrefab); }

void ColourBombTargetHandlerViewMono::Describe(engine::Fields& f) {
    f("VfxFallback", m_vfxFallback)("VfxSourceLocator", m_vfxSourceLocator)("Speed", m_speed)("ColourBeamPairs", m_colourBeamPairs);
}

std::shared_ptr<engine::Template> ColourBombTargetHandlerViewMono::GetBeamPrefab(MatchColorEnum colour) const {
    const auto found = std::ranges::find(m_colourBeamPairs, colour, &ColourBeamPair::matchColour);
    return found == m_colourBeamPairs.end() ? m_vfxFallback : found->beamPrefab;
}

void ColourBombTargetHandlerViewMono::HandleTargetEntity(IEntity& target, std::function<void()> onEntityTargeted) {
    const glm::vec3 source = m_vfxSourceLocator->Position();
    SceneObject& beam = Object().GetStage().Create(*m_beamVFX);
    beam.SetPosition(source);
    m_beamObjects.emplace_back(beam);
    const Maybe<IEntityView> view = TryGetMainView(target);
    const glm::vec3 end = view && view->Position() ? view->Position()->CurrentValue() : source;
    beam.Find<ColourBombTargetBeamMono>()->Init(m_speed, std::move(onEntityTargeted), {end.x, end.y, source.z});
}

void ColourBombTargetHandlerViewMono::KillTargets() {
    for (const engine::Ref<SceneObject>& beam : std::exchange(m_beamObjects, {})) {
        if (beam) beam->Destroy();
    }
}

}  // namespace match3
