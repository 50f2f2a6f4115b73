#include "game/match_scene/hud/objectives_ui.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/particles/ui_particle.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/views/bridge/scene_effects.h"

namespace match_scene {

namespace {

const engine::Registered<ObjectiveUIElementMono> s_element;
const engine::Registered<ObjectiveViewSettings> s_viewSettings;
const engine::Registered<ObjectivesUIMono> s_objectives;

}  // namespace

void ObjectiveUIElementMono::Describe(engine::Fields& f) {
    f("Quantity", m_quantity)("Image", m_image)("CompletedObject", m_completedObject)("FailedObject", m_failedObject);
    f("CollectFxPrefab", m_collectFxPrefab)("ObjectiveCompletedVFX", m_objectiveCompletedVFX)("CollectFxLocator", m_collectFxLocator);
    f("AnimationFSMMono", m_animationFSMMono)("ObjectiveUpdatedAnimationState", m_objectiveUpdatedAnimationState);
    f("ObjectiveCompletedAnimationState", m_objectiveCompletedAnimationState);
    f("PlayObjectiveCompletedPFX", &ObjectiveUIElementMono::PlayObjectiveCompletedPFX);
}

void ObjectiveUIElementMono::SetQuantity(int quantity) { m_quantity->SetText(std::to_string(quantity)); }

void ObjectiveUIElementMono::HideQuantity() { m_quantity->Object().SetActive(false); }

void ObjectiveUIElementMono::UpdateQuantity(int quantity, bool initialising) {
    if (m_quantity->Text() == std::to_string(quantity)) return;
    SetQuantity(quantity);
    if (initialising || m_completed || !m_animationFSMMono) return;
    m_animationFSMMono->SkipCurrentState();
    m_animationFSMMono->GoToState(m_objectiveUpdatedAnimationState);
}

void ObjectiveUIElementMono::SetComplete(bool complete) {
    m_quantity->Object().SetActive(!complete);
    if (!complete) return;
    if (m_failedObject) m_failedObject->SetActive(false);
    if (std::exchange(m_completed, true)) return;
    if (m_completedObject) m_completedObject->SetActive(true);
    if (m_animationFSMMono) m_animationFSMMono->GoToState(m_objectiveCompletedAnimationState);
}

void ObjectiveUIElementMono::SetFailed(bool failed) {
    m_quantity->Object().SetActive(!failed);
    if (m_failedObject) m_failedObject->SetActive(failed);
}

void ObjectiveUIElementMono::Collect() {
    if (m_pfxManager && m_collectFxPrefab) m_pfxManager->CreateParticleFX(m_collectFxPrefab, m_collectFxLocator->Position());
}

glm::vec2 ObjectiveUIElementMono::WorldPosition() const { return glm::vec2(Object().Position()); }

void ObjectiveUIElementMono::PlayObjectiveCompletedPFX() {
    if (m_objectiveCompletedVFX) m_objectiveCompletedVFX->Play();
}

void ObjectiveViewSettings::Describe(engine::Fields& f) { f("ObjectiveViews", m_objectiveViews); }

std::shared_ptr<engine::Template> ObjectiveViewSettings::TryGetTemplate(std::string_view context) const {
    const auto* const found = m_objectiveViews.Find(context);
    return found ? *found : nullptr;
}

void ObjectivesUIMono::Describe(engine::Fields& f) {
    f("Prefab", m_prefab)("TopLayout", m_topLayout)("BottomLayout", m_bottomLayout)("UseStaggeredLayout", m_useStaggeredLayout);
    f("MaxObjectivesPerStaggeredLayoutGroup", m_maxObjectivesPerStaggeredLayoutGroup);
    f("ObjectiveScaleMultiplier", m_objectiveScaleMultiplier)("ObjectiveViewSettings", m_objectiveViewSettings);
}

engine::SceneObject& ObjectivesUIMono::RowOf(int index, int count) const {
    const bool isStaggered = m_useStaggeredLayout && count > m_maxObjectivesPerStaggeredLayoutGroup;
    if (m_bottomLayout) m_bottomLayout->SetActive(isStaggered);
    return isStaggered && index >= m_maxObjectivesPerStaggeredLayoutGroup ? *m_bottomLayout : *m_topLayout;
}

ObjectiveUIElementMono& ObjectivesUIMono::CreateElement(const match3::IObjectiveData& objective, int index, int count) {
    const auto own = m_objectiveViewSettings ? m_objectiveViewSettings->TryGetTemplate(objective.Context()) : nullptr;
    engine::SceneObject& icon = Object().GetStage().Create(own ? *own : *m_prefab, &RowOf(index, count));
    icon.SetLocalScale(icon.LocalScale() * m_objectiveScaleMultiplier);
    auto& element = *icon.Find<ObjectiveUIElementMono>();
    element.SetQuantity(objective.Quantity());
    return element;
}

void ObjectivesUIMono::Clear() {
    for (engine::SceneObject* row : {m_topLayout.Get(), m_bottomLayout.Get()}) {
        while (row && !row->Children().empty()) row->Children().front()->DestroyNow();
    }
}

ObjectivesUIView::ObjectivesUIView(ObjectivesUIMono& mono, MatchGameSessionAdapter& adapter, match3::PFXManager& pfxManager)
    : m_mono(mono) {
    adapter.OnObjectiveChanged.Add(this, &ObjectivesUIView::ObjectiveChanged);
    adapter.OnObjectiveCompletenessChanged.Add(this, &ObjectivesUIView::ObjectiveCompletenessChanged);
    adapter.OnAllObjectivesComplete.Add(this, &ObjectivesUIView::AllObjectivesCompleted);
    adapter.OnObjectiveCollected.Add(this, &ObjectivesUIView::ObjectiveCollected);
    CreateObjectives(adapter.Objectives(), pfxManager);
}

ObjectivesUIView::ObjectivesUIView(ObjectivesUIMono& mono, const match3::MatchGameObjectivesData& objectivesData) : m_mono(mono) {
    CreateObjectives(objectivesData, {});
}

void ObjectivesUIView::CreateObjectives(const match3::MatchGameObjectivesData& objectivesData,
                                        engine::Maybe<match3::PFXManager> pfxManager) {
    m_mono->Clear();
    const auto& objectives = objectivesData.LevelObjectives();
    for (std::size_t i = 0; i < objectives.size(); ++i) {
        auto& element = m_mono->CreateElement(*objectives[i], static_cast<int>(i), static_cast<int>(objectives.size()));
        element.SetPFXManager(pfxManager);
        m_objectiveViews.Set(objectives[i]->Context(), element);
    }
    engine::RebuildLayout(m_mono->Object());
}

engine::Maybe<ObjectiveUIElementMono> ObjectivesUIView::Find(std::string_view context) const {
    const auto* const found = m_objectiveViews.Find(context);
    return found ? found->Get() : nullptr;
}

void ObjectivesUIView::ObjectiveChanged(std::string_view context, int quantity, bool initialising) {
    if (const auto element = Find(context)) element->UpdateQuantity(quantity, initialising);
}

void ObjectivesUIView::ObjectiveCompletenessChanged(std::string_view context, bool complete) {
    if (const auto element = Find(context)) element->SetComplete(complete);
}

void ObjectivesUIView::AllObjectivesCompleted() {
    for (const auto& [context, element] : m_objectiveViews) {
        if (element) element->SetComplete(true);
    }
}

void ObjectivesUIView::ObjectiveCollected(std::string_view context) {
    if (const auto element = Find(context)) element->Collect();
}

MovesUIView::MovesUIView(foundation::LocalisedTextLabel& movesLabel, MatchGameSessionAdapter& adapter) : m_movesLabel(movesLabel) {
    adapter.OnMovesChanged.Add(this, &MovesUIView::OnMovesChanged);
    adapter.OnNotifyInfiniteMoves.Add(this, &MovesUIView::OnNotifyInfiniteMoves);
}

void MovesUIView::OnMovesChanged(int moves) {
    if (m_movesLabel) m_movesLabel->SetText(std::to_string(moves));
}

void MovesUIView::OnNotifyInfiniteMoves() {
    if (m_movesLabel) m_movesLabel->SetText("-");
}

}  // namespace match_scene
