#pragma once

#include <memory>
#include <string>

#include "engine/base/listeners.h"
#include "engine/base/routine.h"
#include "kit/foundation/sequences/routine_sequence.h"
#include "kit/framework/services/service.h"

namespace engine {
class FrameTime;
class GradualLoad;
class Stage;
}  // namespace engine

namespace framework {

// Keeps a new scene covered until it is ready: the state that makes the scene ready takes the lock, and lets go of it when it is
// done.
class TransitionLock {};

// A timed wait between two steps, in scaled game time.
class TransitionDelay : public foundation::routines::SequenceStep {
public:
    TransitionDelay(const engine::FrameTime& time, float seconds, std::string name);
};

// Replaces the running scene by another: a step before, such as covering the screen; the load; then, when the new scene says
// that it is ready, a step after. One load at a time.
//
// A step that fails is logged, and the new scene is loaded all the same. Whatever happens, the next load is free.
class TransitionService : public engine::Living, public IService, public IUpdateSubscriber {
public:
    using Step = std::unique_ptr<foundation::routines::BaseSequenceStep>;

    explicit TransitionService(engine::Stage& stage);
    ~TransitionService() override;

    // Loads a scene. Refused and logged while another load runs. Either step may be none.
    void LoadScene(const std::string& sceneID, Step preLoad = nullptr, Step postLoad = nullptr);
    bool IsLoading() const { return m_loadingSequence != nullptr; }

    // The lock of the running load, for the state that makes the new scene ready. None when no load has one, or somebody took it.
    std::shared_ptr<TransitionLock> TryTearOffTransitionLock() { return std::move(m_transitionLock); }

    // Raised for a load's steps and for its whole sequence; heard by those who listened when it began.
    engine::Listeners<foundation::SequencePart&> SequenceStepStarted;
    engine::Listeners<foundation::SequencePart&, engine::TimeSpan> SequenceStepEnded;
    engine::Listeners<foundation::SequencePart&, engine::TimeSpan> SequenceEnded;

    void Update() override;

protected:
    // Called when a load has ended, well or badly.
    virtual void OnLoadEnded(bool hasFailed);

private:
    engine::Routine RequestScene(std::string sceneID);

    engine::Stage& m_stage;
    std::shared_ptr<TransitionLock> m_transitionLock;
    std::unique_ptr<foundation::routines::Sequence> m_loadingSequence;
    engine::Routine m_loadingRoutine;
    std::unique_ptr<engine::GradualLoad> m_sceneParts;  // what the scene is made of, loaded while the step before runs
    std::string m_sceneToLoad;                          // empty as soon as the stage has been asked to load it
};

}  // namespace framework
