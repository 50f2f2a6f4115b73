#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/scene/component.h"
#include "game/world/camera/tween_specification.h"

namespace content {
class ContentAbstractionSystem;
}

namespace engine {
class Template;
}

namespace presentation {
class AnimationFSMMono;
}

namespace world {

class IBuildingStateEvent;

// One stage of a building site: the houses that a level of its colour group adds.
class BuildingViewMono : public engine::Component {
public:
    void SetVisibility(bool isVisible);
    void PlayAnimation(const std::string& name, float normalisedStartTime);
    // Plays a clip on the view's animators one after the other. Each waits one `stagger` longer after the one before it than that one did.
    // Stepped once a frame.
    engine::Routine PlayAnimationStaggered(std::string name, float stagger, float normalisedStartTime);
    void SkipToStateEnd(const std::string& name);
    bool IsAnimatorPlaying() const;

    glm::vec3 CalculateApproximateCentralPosition() const;

    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<presentation::AnimationFSMMono>> m_animators;
};

using MapViewIDToBuildingView = engine::OrderedMap<int, engine::Ref<BuildingViewMono>>;

// A building site in the city: that of a colour group, or the landmark's.
class BuildingMarkerMono : public engine::Component {
public:
    BuildingMarkerMono();
    ~BuildingMarkerMono() override;

    // One entry for each view: its path in the content, or nothing for one that the site has already.
    engine::List<std::string> ViewTemplates;
    MapViewIDToBuildingView MapViewIDToSceneObject;
    engine::Ref<engine::SceneObject> CameraFocusNode;
    bool OverrideTweenSpec = false;
    world::TweenSpecification TweenSpecification;  // the yaw counts from the direction in which the focus node faces
    float AnimationStaggerDuration = 0.01f;
    engine::List<std::unique_ptr<IBuildingStateEvent>> StateChangeEvents;

    int NumberViewTemplates() const { return ViewTemplates.Count(); }
    // Loads a view; none when there is no view at that path.
    static std::shared_ptr<engine::Template> LoadTemplate(const std::string& viewPath, content::ContentAbstractionSystem& cas);
    BuildingViewMono& Instantiate(const engine::Template& asset);

    void Describe(engine::Fields& f) override;
};

// Which views of a site exist, which stand, and which are rising or sinking.
class BuildingView {
public:
    static constexpr const char* k_idleAnimationName = "Idle";
    static constexpr const char* k_showAnimationName = "Show";
    static constexpr const char* k_hideAnimationName = "Hide";
    static constexpr const char* k_restyleAnimationName = "Restyle";
    static constexpr const char* k_restyleIdleAnimationName = "RestyleIdle";

    BuildingView(BuildingMarkerMono& mono, content::ContentAbstractionSystem& cas);

    // Lets a view stand at once, without the clip in which it rises. A view that can't be made counts as standing, too.
    void AddViewImmediately(int viewIndex);
    bool HasActiveView(int viewIndex) const { return m_activeViews.Contains(viewIndex); }
    int NumberViewSceneObjects() const { return m_mapViewIDToSceneObject.Count(); }

    // How views rise: the first function puts one in line, hidden; the routine lets those in line rise one after the other; those that have
    // come to rest are then consumed, and stand.
    void PresentView(int viewIndex);
    engine::Routine PresentPendingViews(float animationStaggerDelay);
    void ConsumePresentedViews();
    bool HasPresentingView() const { return !m_presentingViews.empty(); }

    // How views go: those in line sink; when they have come to rest they are hidden, and dead; the dead are destroyed.
    void DismissView(int viewIndex);
    void DeactivateDismissingViews();
    void ConsumeDismissingViews();
    void DestroyDeadViews();
    bool HasDismissingView() const { return !m_dismissingViews.empty(); }

    // The next two functions also make the view visible. Without a view at that index they do nothing.
    void PlayAnimationOnView(int viewIndex, const std::string& animation, float normalisedStartTime);
    void SkipToStateEnd(int viewIndex, const std::string& animation);
    bool IsViewPlayingAnyAnimation(int viewIndex) const;

private:
    engine::Maybe<BuildingViewMono> Find(int viewIndex) const;
    bool TryCreateView(int viewIndex);
    void SetViewVisibility(int viewIndex, bool isVisible);
    engine::Routine PlayAnimationStaggeredOnView(int viewIndex, const std::string& animation, float stagger, float normalisedStartTime);

    BuildingMarkerMono& m_mono;
    content::ContentAbstractionSystem& m_cas;
    MapViewIDToBuildingView m_mapViewIDToSceneObject;
    engine::OrderedSet<int> m_activeViews;
    engine::List<int> m_presentingViews, m_dismissingViews, m_deadViews;
    engine::OrderedMap<int, std::shared_ptr<engine::Template>> m_loadedAssets;
};

}  // namespace world
