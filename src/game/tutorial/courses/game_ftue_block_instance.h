#pragma once

#include "game/tutorial/courses/game_ftue_step_instance.h"

namespace tutorial {

class GameFTUECourseProgress;

enum class FTUEBlockStateEnum { Dormant, AwaitingActivation, Active, Complete, Expired, Postponed, Abandoned };

// Steps that belong together. A block that is retried, or that the game's end has interrupted, begins with its first step again.
class GameFTUEBlockInstance : public FTUEMachine {
public:
    GameFTUEBlockInstance(FTUEFullBlockInfo info, GameFTUECourseProgress& parentCourse, int blockIndex, const GameFTUEServices& services,
                          int globalStepBaseIndex);

    const FTUEFullBlockInfo& Info() const { return m_info; }
    // How many steps the course has before this block.
    int GlobalStepBaseIndex() const { return m_globalStepBaseIndex; }
    engine::Maybe<const GameFTUEStepInstance> CurrentStep() const { return m_stepInstance.get(); }

    void EnterAwaitingActivationState();
    FTUEBlockStateEnum State() const { return m_state; }
    engine::Listeners<GameFTUEBlockInstance&, FTUEBlockStateEnum> OnStateChangedEvent;

    // The name for logs: "Main[0] (Intro)"
    const std::string& GetStructuredName() const { return m_structuredName; }
    std::string GetDebugString() const;

    // Removes what all steps of the block have changed.
    void RemoveAugmentations(bool includePersistent);
    void Destroy();

private:
    const FTUEInfoBase& Definition() const override { return m_info; }
    void OnMet(FTUEListKind kind) override;
    void OnStepStateChanged(GameFTUEStepInstance& step, FTUEStepStateEnum state);

    void EnterActiveState();
    void EnterPostponedState();
    void End(FTUEBlockStateEnum state);
    void SetState(FTUEBlockStateEnum state);
    // Starts a step; behind the last one the block is complete.
    void StartStep(int index);

    const FTUEFullBlockInfo m_info;
    GameFTUECourseProgress& m_parentCourse;
    const std::string m_structuredName;
    const int m_globalStepBaseIndex;
    FTUEBlockStateEnum m_state = FTUEBlockStateEnum::Dormant;
    std::shared_ptr<GameFTUEStepInstance> m_stepInstance;
};

}  // namespace tutorial
