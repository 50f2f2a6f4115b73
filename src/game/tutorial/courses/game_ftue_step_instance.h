#pragma once

#include "engine/base/date_time.h"
#include "engine/base/listeners.h"
#include "game/tutorial/courses/ftue_machine.h"

namespace tutorial {

class GameFTUEBlockInstance;

enum class FTUEStepStateEnum { Dormant, AwaitingActivation, Active, Complete, Expired, Postponed, Abandoned };

// One thing that the player is shown or told to do. Its augmentations are gone by the time it tells of its end, so the next step
// can use the same hand, hole and filter.
class GameFTUEStepInstance : public FTUEMachine {
public:
    GameFTUEStepInstance(const FTUEStepInfo& info, GameFTUEBlockInstance& parentBlock, int stepIndex, const GameFTUEServices& services);

    const FTUEStepInfo& Info() const { return m_info; }
    const GameFTUEBlockInstance& ParentBlock() const { return m_parentBlock; }
    int StepIndex() const { return m_stepIndex; }
    // The step's number among all steps of its course.
    int GlobalStepIndex() const;

    void EnterAwaitingActivationState();
    FTUEStepStateEnum State() const { return m_state; }
    engine::Listeners<GameFTUEStepInstance&, FTUEStepStateEnum> OnStateChangedEvent;

    // How long the player took for the step; none before the timing begins. A block's first step is timed from its activation, the
    // others from the end of the step before.
    std::optional<engine::TimeSpan> TimeTaken() const;
    std::optional<engine::DateTime> TimeStopped() const { return m_timeStopped; }

    // The name for logs: "Main[0] (Intro)[2]"
    std::string GetStructuredName() const;
    std::string GetDebugString() const;

    void RemoveAugmentations(bool includePersistent);
    void Destroy();

private:
    const FTUEInfoBase& Definition() const override { return m_info; }
    void OnMet(FTUEListKind kind) override;

    void EnterActiveState();
    void EnterCompletedState();
    void GiveUp(FTUEStepStateEnum state);
    void OnNothingFound();
    void SetState(FTUEStepStateEnum state);
    void ApplyAugmentations();

    const FTUEStepInfo& m_info;
    GameFTUEBlockInstance& m_parentBlock;
    const int m_stepIndex;
    const std::string m_augmentationKeyPrefix, m_persistentAugmentationKeyPrefix;
    FTUEStepStateEnum m_state = FTUEStepStateEnum::Dormant;
    std::optional<engine::DateTime> m_timeStarted, m_timeStopped;
};

}  // namespace tutorial
