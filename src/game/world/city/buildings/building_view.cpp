#include "game/world/city/buildings/building_view.h"

#include <fmt/format.h>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/world/city/buildings/building_state_events.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace world {

static const engine::Registered<BuildingViewMono> s_buildingViewMono;
static const engine::Registered<BuildingMarkerMono> s_buildingMarkerMono;

void BuildingViewMono::SetVisibility(bool isVisible) { Object().SetActive(isVisible); }

void BuildingViewMono::PlayAnimation(const std::string& name, float normalisedStartTime) {
    for (const auto& animator : m_animators) animator->TryGoToState(name, 1, normalisedStartTime);
}

engine::Routine BuildingViewMono::PlayAnimationStaggered(std::string name, float stagger, float normalisedStartTime) {
    for (std::size_t i = 0; i < m_animators.size(); ++i) {
        for (float delay = stagger * static_cast<float>(i); delay > 0; delay -= GetEngine().Time().Delta()) co_yield engine::k_nextFrame;
        m_animators[i]->TryGoToState(name, 1, normalisedStartTime);
    }
}

void BuildingViewMono::SkipToStateEnd(const std::string& name) {
    for (const auto& animator : m_animators) animator->SkipToStateEnd(name);
}

bool BuildingViewMono::IsAnimatorPlaying() const {
    return std::ranges::any_of(m_animators, [](const auto& animator) { return animator->IsPlaying(); });
}

glm::vec3 BuildingViewMono::CalculateApproximateCentralPosition() const {
    glm::vec3 mean(0);
    for (const auto& animator : m_animators) mean += animator->Object().Position() / static_cast<float>(m_animators.size());
    return mean;
}

void BuildingViewMono::Describe(engine::Fields& f) { f("Animators", m_animators); }

BuildingMarkerMono::BuildingMarkerMono() = default;
BuildingMarkerMono::~BuildingMarkerMono() = default;

std::shared_ptr<engine::Template> BuildingMarkerMono::LoadTemplate(const std::string& viewPath, content::ContentAbstractionSystem& cas) {
    const auto asset = cas.LoadAsset<engine::Template>(viewPath);
    return asset && asset->Original() && asset->Original()->Find<BuildingViewMono>() ? asset : nullptr;
}

BuildingViewMono& BuildingMarkerMono::Instantiate(const engine::Template& asset) {
    engine::SceneObject& view = Object().GetStage().Create(asset, &Object());
    view.SetName(asset.Name());
    return *view.Find<BuildingViewMono>();
}

void BuildingMarkerMono::Describe(engine::Fields& f) {
    f("ViewTemplates", ViewTemplates)("MapViewIDToSceneObject", MapViewIDToSceneObject)("CameraFocusNode", CameraFocusNode);
    f("OverrideTweenSpec", OverrideTweenSpec)("TweenSpecification", TweenSpecification);
    f("AnimationStaggerDuration", AnimationStaggerDuration)("StateChangeEvents", StateChangeEvents);
}

BuildingView::BuildingView(BuildingMarkerMono& mono, content::ContentAbstractionSystem& cas)
    : m_mono(mono), m_cas(cas), m_mapViewIDToSceneObject(mono.MapViewIDToSceneObject) {}

engine::Maybe<BuildingViewMono> BuildingView::Find(int viewIndex) const {
    const auto* view = m_mapViewIDToSceneObject.Find(viewIndex);
    return view ? view->Get() : nullptr;
}

bool BuildingView::TryCreateView(int viewIndex) {
    if (Find(viewIndex)) return true;
    if (viewIndex < 0 || viewIndex >= m_mono.NumberViewTemplates()) return false;
    const std::string& path = m_mono.ViewTemplates[static_cast<std::size_t>(viewIndex)];
    const auto asset = path.empty() ? nullptr : BuildingMarkerMono::LoadTemplate(path, m_cas);
    if (!asset) return false;
    m_loadedAssets.Set(viewIndex, asset);
    m_mapViewIDToSceneObject.Set(viewIndex, m_mono.Instantiate(*asset));
    return true;
}

void BuildingView::SetViewVisibility(int viewIndex, bool isVisible) {
    if (const auto view = Find(viewIndex)) return view->SetVisibility(isVisible);
    foundation::LogUtils::WarningLog(
        fmt::format("BuildingView::SetViewVisibility - Unable to set visibility view for index {}", viewIndex));
}

void BuildingView::AddViewImmediately(int viewIndex) {
    if (!TryCreateView(viewIndex)) {
        foundation::LogUtils::WarningLog(fmt::format("BuildingView::AddViewImmediately - Unable to create view for index {}", viewIndex));
    }
    SetViewVisibility(viewIndex, true);
    m_activeViews.Add(viewIndex);
}

void BuildingView::PresentView(int viewIndex) {
    if (HasActiveView(viewIndex)) return;
    m_presentingViews.Add(viewIndex);
    TryCreateView(viewIndex);
    SetViewVisibility(viewIndex, true);
    SkipToStateEnd(viewIndex, k_hideAnimationName);
}

engine::Routine BuildingView::PresentPendingViews(float animationStaggerDelay) {
    const engine::List<int> pending = m_presentingViews;
    for (const int viewIndex : pending) {
        SkipToStateEnd(viewIndex, k_hideAnimationName);
        co_yield PlayAnimationStaggeredOnView(viewIndex, k_showAnimationName, animationStaggerDelay, 0);
    }
}

void BuildingView::ConsumePresentedViews() {
    std::erase_if(m_presentingViews, [this](int viewIndex) {
        if (IsViewPlayingAnyAnimation(viewIndex)) return false;
        SetViewVisibility(viewIndex, true);
        m_activeViews.Add(viewIndex);
        return true;
    });
}

void BuildingView::DismissView(int viewIndex) {
    if (m_activeViews.Remove(viewIndex)) m_dismissingViews.Add(viewIndex);
}

void BuildingView::DeactivateDismissingViews() {
    for (const int viewIndex : m_dismissingViews) PlayAnimationOnView(viewIndex, k_hideAnimationName, 0);
}

void BuildingView::ConsumeDismissingViews() {
    std::erase_if(m_dismissingViews, [this](int viewIndex) {
        if (IsViewPlayingAnyAnimation(viewIndex)) return false;
        SetViewVisibility(viewIndex, false);
        m_deadViews.Add(viewIndex);
        return true;
    });
}

void BuildingView::DestroyDeadViews() {
    for (const int viewIndex : std::exchange(m_deadViews, {})) {
        if (const auto view = Find(viewIndex)) view->Object().Destroy();
        if (const auto* asset = m_loadedAssets.Find(viewIndex)) m_cas.ReleaseAsset(*asset);
        m_mapViewIDToSceneObject.Remove(viewIndex);
        m_loadedAssets.Remove(viewIndex);
    }
}

void BuildingView::PlayAnimationOnView(int viewIndex, const std::string& animation, float normalisedStartTime) {
    const auto view = Find(viewIndex);
    if (!view) return;
    view->SetVisibility(true);
    view->PlayAnimation(animation, normalisedStartTime);
}

engine::Routine BuildingView::PlayAnimationStaggeredOnView(int viewIndex, const std::string& animation, float stagger,
                                                           float normalisedStartTime) {
    const auto view = Find(viewIndex);
    if (!view) return {};
    view->SetVisibility(true);
    return view->PlayAnimationStaggered(animation, stagger, normalisedStartTime);
}

void BuildingView::SkipToStateEnd(int viewIndex, const std::string& animation) {
    const auto view = Find(viewIndex);
    if (!view) return;
    view->SetVisibility(true);
    view->SkipToStateEnd(animation);
}

bool BuildingView::IsViewPlayingAnyAnimation(int viewIndex) const {
    const auto view = Find(viewIndex);
    return view && view->IsAnimatorPlaying();
}

}  // namespace world
