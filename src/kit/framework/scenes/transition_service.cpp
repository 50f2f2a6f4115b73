/*
 * Swaps the running scene for another through one sequence of steps, which Update advances.
 * LoadScene queues the optional step before, the request to the stage, the wait for the lock and
 * the optional step after. While the step before runs, Update also loads the scene's parts. When
 * the sequence ends or fails, Update clears it away so that another load can start.
 */
#include "kit/framework/scenes/transition_service.h"

#include "engine/app/engine.h"
#include "engine/app/frame_time.h"
#include "engine/assets/gradual_load.h"
#include "engine/scene/stage.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/routine_utils.h"

namespace framework {

using foundation::StepExecutionMode;

namespace {

// Waits until nobody holds the lock of the new scene any more. It is started when the scene has changed.
engine::Routine WaitForRelease(std::weak_ptr<TransitionLock> lock, const engine::Stage& stage, std::string sceneID) {
    if (stage.SceneName() != sceneID) throw engine::Error("The scene " + sceneID + " could not be loaded");
    while (!lock.expired()) co_yield engine::k_nextFrame;
}

}  // namespace

TransitionDelay::TransitionDelay(const engine::FrameTime& time, float seconds, std::string name)
    : SequenceStep(std::move(name), StepExecutionMode::Blocking, foundation::RoutineUtils::WaitUsingDeltaTime(time, seconds)) {}

TransitionService::TransitionService(engine::Stage& stage) : m_stage(stage) {}

// Stands here because destroying m_sceneParts needs the complete GradualLoad, which the header
// only declares.
TransitionService::~TransitionService() = default;

void TransitionService::LoadScene(const std::string& sceneID, Step preLoad, Step postLoad) {
    if (IsLoading()) {
        foundation::LogUtils::WarningLog("TransitionService::LoadScene - Scene Transition already in progress. " + sceneID + " failed.");
        return;
    }
    m_transitionLock = std::make_shared<TransitionLock>();
    m_sceneToLoad = sceneID;

    m_loadingSequence = std::make_unique<foundation::routines::Sequence>("TransitionSequence", StepExecutionMode::Blocking);
    m_loadingSequence->MeasureWith(m_stage.GetEngine().Clock());
    m_loadingSequence->SequenceStepStarted = SequenceStepStarted;
    m_loadingSequence->SequenceStepEnded = SequenceStepEnded;
    m_loadingSequence->SequenceEnded = SequenceEnded;
    // Only a step before gives time to load the parts gradually; without one m_sceneParts stays
    // null and RequestScene goes straight to the stage.
    if (preLoad) {
        m_sceneParts = std::make_unique<engine::GradualLoad>(m_stage.GetEngine().GetAssets(), "Scenes/" + sceneID);
        m_sceneParts->LeaveWhole();
        m_loadingSequence->Add(std::move(preLoad));
    }
    m_loadingSequence->Add("SceneLoad", StepExecutionMode::Blocking, RequestScene(sceneID));
    // The wait gets a weak pointer, but m_transitionLock still holds the lock: it ends only after
    // somebody has taken the lock and let go of it.
    m_loadingSequence->Add("TransitionLock", StepExecutionMode::Blocking, WaitForRelease(m_transitionLock, m_stage, sceneID));
    if (postLoad) m_loadingSequence->Add(std::move(postLoad));
    m_loadingRoutine = m_loadingSequence->Run();
}

engine::Routine TransitionService::RequestScene(std::string sceneID) {
    // the cover over the screen stands still now, so nobody sees that a frame takes longer
    if (m_sceneParts) m_sceneParts->Hurry();
    while (m_sceneParts && !m_sceneParts->IsComplete()) co_yield engine::k_nextFrame;
    // Cleared before the request, so that a failure from here on doesn't make Update ask the stage
    // again.
    m_sceneToLoad.clear();
    m_stage.LoadScene(std::move(sceneID));
    co_return;
}

void TransitionService::Update() {
    if (!IsLoading()) return;
    bool isRunning = false;
    const bool isWell = engine::Guarded("Loading a scene", [&] {
        const bool isAskedFor = m_sceneToLoad.empty() && m_sceneParts && m_sceneParts->IsComplete();
        if (isAskedFor) m_sceneParts->ReleaseNext();
        if (m_sceneParts && !isAskedFor) m_sceneParts->LoadNext();
        isRunning = m_loadingRoutine.Step();
    });
    if (isRunning) return;

    m_loadingRoutine = {};
    m_loadingSequence = nullptr;
    m_sceneParts.reset();
    if (!isWell) {
        m_transitionLock = nullptr;
        // A name still here means the stage was not asked, for instance because the step before
        // threw, so the scene is loaded now without the remaining steps.
        if (!m_sceneToLoad.empty()) m_stage.LoadScene(m_sceneToLoad);
    }
    // Comes last, when IsLoading is already false, so an override can start the next load.
    OnLoadEnded(!isWell);
}

void TransitionService::OnLoadEnded(bool) {}

}  // namespace framework
