#pragma once

#include "game/tutorial/courses/game_ftue_block_instance.h"
#include "rules/tutorial/game_account_ftue_progress.h"

namespace tutorial {

// Leads the player through the blocks of one course. The account keeps the block's name and the number of steps before it.
class GameFTUECourseProgress : public FTUEMachine, public IFTUECourseProgress {
public:
    // The course goes on where the account has left it, and runs when this returns.
    GameFTUECourseProgress(std::string courseKey, FTUECourseInfo info, const GameFTUEServices& services);

    const FTUECourseInfo& Info() const { return m_info; }
    int CurrentBlockIndex() const override { return m_blockIndex; }
    engine::Maybe<const GameFTUEBlockInstance> CurrentBlock() const { return m_blockInstance.get(); }
    std::optional<int> TryGetBlockIndexFromName(std::string_view name) const override { return m_info.TryGetBlockIndexFromName(name); }
    engine::Listeners<GameFTUECourseProgress&, FTUECourseStateEnum> OnStateChangedEvent;

    void TryComplete() override;
    void Destroy() override;

    const std::string& GetDebugName() const { return m_info.Name; }
    std::string GetDebugString() const;

private:
    const FTUEInfoBase& Definition() const override { return m_info; }
    void OnMet(FTUEListKind kind) override;
    void OnBlockStateChanged(GameFTUEBlockInstance&, FTUEBlockStateEnum state);

    void Initialize();
    void EnterActiveState();
    void EnterPostponedState();
    void End(FTUECourseStateEnum state);
    void SetState(FTUECourseStateEnum state);

    void IncrementBlockIndex();
    // Starts the next block; behind the last one the course is complete.
    void StartBlock();
    std::optional<FTUEFullBlockInfo> TryLoadBlock(const std::string& name) const;

    const std::string m_courseKey;
    const FTUECourseInfo m_info;
    const std::string m_blockAccountKey, m_globalStepAccountKey;
    int m_blockIndex = -1;
    std::shared_ptr<GameFTUEBlockInstance> m_blockInstance;
};

}  // namespace tutorial
