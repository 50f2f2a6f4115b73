/*
 * Hangs the views of two merging specials under a combined special's view, and sends beams from a
 * colour bomb to its target pieces. The bomb's handler makes one beam per target from the template
 * that SetTargetColour chose, so the colour has to be set before HandleTargetEntity uses that
 * template. From then on a beam steers itself frame by frame and reports its arrival through the
 * callback, while the handler keeps references for KillTargets.
 */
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

// The scene object that shows an entity; none for an entity without a picture in the scene.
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
    // The old parent has to be read before SetParent replaces it, since Detach puts the view back
    // there.
    originalParent = object->Parent().Get();
    isOriginalParentKnown = true;
    object->SetParent(mergingEntityParent.Get());
    object->SetLocalPosition({0, 0, 0});
}

void AttachingSpecialComboHandlerViewMono::Place::Detach(IEntity& entity) {
    // Without a noted parent, whatever hangs from the merging parent goes to the scene's root,
    // whichever entity was given. A child leaves the list as it is moved, so the loop takes the
    // front one anew instead of iterating.
    if (!isOriginalParentKnown) {
        if (!mergingEntityParent) return;
        while (!mergingEntityParent->Children().empty()) mergingEntityParent->Children().front()->SetParent(nullptr);
    } else if (const Maybe<SceneObject> object = ObjectOf(entity)) {
        object->SetParent(originalParent.Get());
    }
}

void ColourBombTargetBeamMono::Init(float speed, std::function<void()> onBeamReachedTarget, IEntity& target) {
    m_speed = speed;
    m_onBeamReachedTarget = std::move(onBeamReachedTarget);
    m_target = target;
    // Starting from the beam's own place covers a target whose view has no position: Aim then
    // changes nothing, the distance is 0 and the next update counts as the arrival.
    m_targetPosition = Object().Position();
    Aim();
}

void ColourBombTargetBeamMono::Aim() {
    const Maybe<IEntityView> view = TryGetMainView(*m_target);
    if (!view || !view->Position()) return;
    const glm::vec3 place = view->Position()->CurrentValue();
    m_targetPosition = {place.x, place.y, Object().Position().z};
    const glm::vec3 way = m_targetPosition - Object().Position();
    // A way of almost no length has no direction, and normalising it would divide by zero.
    if (!HasArrived() && glm::length(way) > 1e-5f) Object().LookAlong({0, 0, -1}, glm::normalize(way));
}

// If the piece leaves the board during the flight, the beam still flies to the last known place
// and reports there, and a later update destroys it. At speed 10 and 0.016 seconds a frame the
// step is 0.16, so a distance of 0.5 shrinks to 0.34, 0.18 and 0.02, and the fourth frame snaps to
// the target.
void ColourBombTargetBeamMono::OnUpdate() {
    const bool isTargetOnBoard = m_target && m_target->AttachedToGrid();
    if (isTargetOnBoard) {
        Aim();
    } else if (HasArrived()) {
        Object().Destroy();
        return;
    }
    const glm::vec3 way = m_targetPosition - Object().Position();
    const float distance = glm::length(way);
    const float step = m_speed * GetEngine().Time().Delta();
    if (!HasArrived() && step < distance) {
        Object().SetPosition(Object().Position() + way * (step / distance));
        return;
    }
    Object().SetPosition(m_targetPosition);
    // The member is emptied before the call, so HasArrived is already true inside the callback and
    // a later update can't call it again.
    if (!HasArrived()) std::exchange(m_onBeamReachedTarget, nullptr)();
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
    SceneObject& beam = Object().GetStage().Create(*m_beamVFX);
    // The place must be set before Init, which measures the beam's direction from it.
    beam.SetPosition(m_vfxSourceLocator->Position());
    m_beamObjects.emplace_back(beam);
    beam.Find<ColourBombTargetBeamMono>()->Init(m_speed, std::move(onEntityTargeted), target);
}

void ColourBombTargetHandlerViewMono::KillTargets() {
    // The list is emptied first, so a repeated call, such as the one from OnDestroyed, finds
    // nothing left. Beams that ended by themselves show up as empty references.
    for (const engine::Ref<SceneObject>& beam : std::exchange(m_beamObjects, {})) {
        if (beam) beam->Destroy();
    }
}

}  // namespace match3
