#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "kit/framework/scenes/transition_service.h"
#include "rules/account/progress/levels_before_board.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace presentation {
class AnimationFSMMono;
}

namespace profiling {
class IPerformanceTracker;
}

namespace framework {

enum class SceneEnum { None, WorldScene, MatchGameScene, StartupScene, DataDeletionScene };

// The scenes' names as their templates have them.
class SceneNames {
public:
    static constexpr const char* k_world = "World_Portrait";
    static constexpr const char* k_matchGame = "MatchGame_Portrait";
    static constexpr const char* k_startup = "StartupScene";
    static constexpr const char* k_dataDeletion = "DataDeletionScene";

    // The scene of that name; none for any other text.
    static SceneEnum FromString(std::string_view sceneName);
};

// The cover that is shown on the way to each scene; it belongs to the app's root.
using SceneTransitionDictionary = engine::OrderedMap<SceneEnum, engine::Ref<presentation::AnimationFSMMono>>;

// A step of a sequence that sends an animation to a state, and lasts until the animation has ended.
class AnimationSequenceStep : public foundation::routines::BaseSequenceStep {
public:
    AnimationSequenceStep(std::string name, engine::Ref<presentation::AnimationFSMMono> animator, std::string animationName);
    engine::Routine Run() override;

protected:
    const engine::Ref<presentation::AnimationFSMMono> m_sceneTransitionUIAnimator;

private:
    const std::string m_animationName;
};

// An animation that serves one change of scenes only: its object is destroyed at the end.
class OneShotAnimationSequenceStep : public AnimationSequenceStep {
public:
    using AnimationSequenceStep::AnimationSequenceStep;

protected:
    void Complete() override;
};

// Changes scenes behind a cover: its "Show" animation before the load, "Hide" when the new scene is ready.
class GameTransitionService : public TransitionService {
public:
    GameTransitionService(engine::Stage& stage, profiling::IPerformanceTracker& performanceTracker,
                          const SceneTransitionDictionary& transitions);

    // A scene without a cover is an error; nothing is loaded then.
    void LoadSceneWithTransition(const std::string& sceneName);
    // Loads the scene at once, for callers who have covered the screen already.
    void LoadNewSceneWithTransitionWithoutPreLoadStep(const std::string& sceneName);

protected:
    void OnLoadEnded(bool hasFailed) override;

private:
    void LoadBehindCover(const std::string& sceneName, bool showsCover);

    profiling::IPerformanceTracker& m_performanceTracker;
    const SceneTransitionDictionary& m_transitions;
    engine::Ref<presentation::AnimationFSMMono> m_cover;
};

// Where the player goes after the start and after a level: new players play some levels before they see the board.
class NextSceneProvider : public IService {
public:
    // How many levels are still to be won before the board.
    static constexpr const char* k_diversionsKey = account::k_levelsBeforeBoardKey;

    using ActiveAccount = std::function<engine::Maybe<foundation::IBufferedDataProvider>()>;

    explicit NextSceneProvider(ActiveAccount activeAccount) : m_activeAccount(std::move(activeAccount)) {}

    std::string GetFirstSceneName() const { return GetSceneNameUsingMatchThreeDiversions(); }
    std::string GetPostMatchSceneName() const { return GetSceneNameUsingMatchThreeDiversions(); }

private:
    std::string GetSceneNameUsingMatchThreeDiversions() const;

    const ActiveAccount m_activeAccount;
};

}  // namespace framework
