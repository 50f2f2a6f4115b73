/*
 * Changes scenes behind an animated cover and names the scene to go to next. LoadBehindCover picks
 * the cover by the target scene and hands the load one step that plays "Show", if wanted, and one
 * that plays "Hide". Performance tracking is off from the start of a load until OnLoadEnded, which
 * also lets go of the cover.
 */
#include "game/framework/game_transition_service.h"

#include "engine/scene/scene_object.h"
#include "kit/foundation/account/base_data.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/profiling/performance_tracker.h"

namespace framework {

using foundation::StepExecutionMode;
using presentation::AnimationFSMMono;

SceneEnum SceneNames::FromString(std::string_view sceneName) {
    if (sceneName == k_world) return SceneEnum::WorldScene;
    if (sceneName == k_matchGame) return SceneEnum::MatchGameScene;
    if (sceneName == k_startup) return SceneEnum::StartupScene;
    if (sceneName == k_dataDeletion) return SceneEnum::DataDeletionScene;
    // A name that is not listed gives None instead of an error, so a new scene needs a line here
    // before its cover can be found.
    return SceneEnum::None;
}

AnimationSequenceStep::AnimationSequenceStep(std::string name, engine::Ref<AnimationFSMMono> animator, std::string animationName)
    : BaseSequenceStep(std::move(name), StepExecutionMode::Blocking),
      m_sceneTransitionUIAnimator(std::move(animator)),
      m_animationName(std::move(animationName)) {}

engine::Routine AnimationSequenceStep::Run() {
    Start();
    const auto& animator = m_sceneTransitionUIAnimator;
    if (animator) animator->GoToState(m_animationName);
    while (animator && animator->IsPlayingToEnd()) co_yield engine::k_nextFrame;
    Complete();
}

void OneShotAnimationSequenceStep::Complete() {
    // Done before the base completes the step, so the animation's object is already given up when
    // the step counts as complete.
    if (m_sceneTransitionUIAnimator) m_sceneTransitionUIAnimator->Object().Destroy();
    AnimationSequenceStep::Complete();
}

GameTransitionService::GameTransitionService(engine::Stage& stage, profiling::IPerformanceTracker& performanceTracker,
                                             const SceneTransitionDictionary& transitions)
    : TransitionService(stage), m_performanceTracker(performanceTracker), m_transitions(transitions) {}

void GameTransitionService::LoadSceneWithTransition(const std::string& sceneName) { LoadBehindCover(sceneName, true); }

void GameTransitionService::LoadNewSceneWithTransitionWithoutPreLoadStep(const std::string& sceneName) {
    LoadBehindCover(sceneName, false);
}

void GameTransitionService::LoadBehindCover(const std::string& sceneName, bool showsCover) {
    const auto* cover = m_transitions.Find(SceneNames::FromString(sceneName));
    if (!cover || !*cover) foundation::LogUtils::ErrorLog("Transition animator not found for scene " + sceneName);
    // During a running load, m_cover has to stay the cover of that load, because OnLoadEnded still
    // needs it.
    if (!IsLoading()) {
        m_cover = *cover;
        m_cover->Object().SetActive(true);
        m_performanceTracker.SetPerformanceTrackerEnabled(false);
    }
    // Without a "Show" step the cover is still active from the start, and "Hide" is played in both
    // cases.
    Step show = showsCover ? std::make_unique<AnimationSequenceStep>("PreTransitionStep", *cover, "Show") : nullptr;
    LoadScene(sceneName, std::move(show), std::make_unique<AnimationSequenceStep>("PostTransitionStep", *cover, "Hide"));
}

void GameTransitionService::OnLoadEnded(bool hasFailed) {
    m_performanceTracker.SetPerformanceTrackerEnabled(true);
    // After a failed load the cover is put straight to the end of "Hide", so that it does not stay
    // over the scene.
    if (hasFailed && m_cover) m_cover->SkipToStateEnd("Hide");
    m_cover = nullptr;
}

std::string NextSceneProvider::GetSceneNameUsingMatchThreeDiversions() const {
    const auto account = m_activeAccount();
    // A count of 2 leads to the match game, while 0, a missing value or no active account leads to
    // the world. AccountPreparation::SettleBeginning sets the first count under this same key.
    const bool hasLevelsFirst = account && account->Ints().GetValueOrDefault(k_diversionsKey) > 0;
    return hasLevelsFirst ? SceneNames::k_matchGame : SceneNames::k_world;
}

}  // namespace framework
