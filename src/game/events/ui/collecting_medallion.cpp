#include "game/events/ui/collecting_medallion.h"

#include <glm/geometric.hpp>

#include "engine/data/fields.h"
#include "engine/scene/scene_object.h"
#include "game/framework/world_scene_services.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace events {

void CollectingMedallionMono::Describe(engine::Fields& f) {
    TimedMedallionMono::Describe(f);
    f("CollectionTarget", CollectionTarget)("AnimationFsmMono", AnimationFsmMono);
    f("CurrencyTweenSpawnCircleCenter", CurrencyTweenSpawnCircleCenter);
    f("CurrencyTweenSpawnCircleBoundary", CurrencyTweenSpawnCircleBoundary);
}

void CollectingMedallionMono::GoToState(std::string_view state) {
    if (AnimationFsmMono) AnimationFsmMono->GoToState(state);
}

CollectingMedallionView::CollectingMedallionView(CollectingMedallionMono& mono, IEvent& event, const world::WorldSceneServices& services)
    : EventMedallionView(mono, event, *services.timeProvider, *services.localisationService), m_collectingMono(mono) {}

void CollectingMedallionView::Update() {
    if (IsMarkedForDestruction()) return;
    if (!m_event || !m_collectingMono) return DestroyMedallion();
    EventMedallionView::Update();
    UpdateBadges();
}

void CollectingMedallionView::Release() {
    if (!IsAlive()) return;
    MarkDead();
    if (m_collectingMono) m_collectingMono->GoToState("Out");
}

void CollectingMedallionView::DestroyMedallion() {
    Release();
    if (m_collectingMono) m_collectingMono->Object().Destroy();
    EventMedallionView::DestroyMedallion();
}

float CollectingMedallionView::StreamSpawnRadius() const {
    return glm::distance(m_collectingMono->CurrencyTweenSpawnCircleCenter->Position(),
                         m_collectingMono->CurrencyTweenSpawnCircleBoundary->Position());
}

void CollectingMedallionView::PlayArrivalAnimation() {
    if (m_collectingMono) m_collectingMono->GoToState("Collected");
}

}  // namespace events
