#pragma once

#include "game/match_scene/boosts/in_game_boosts.h"
#include "game/match_scene/match_flow_bases.h"

namespace match3 {
class IGridCommand;
}

namespace match_scene {

// Enters a used boost in the player's account.
struct InGameBoostUse {
    // Takes one boost from the player's stock, and notes its price among what the level has cost.
    static void Spend(const MatchGameSceneServices& services, account::InGameBoostType type, const std::string& purchasedItem);
    // Counts the boost among those used in the level.
    static void Count(const MatchGameSceneServices& services, account::InGameBoostType type);
    static account::CurrentMatchGameLevelStatsEnum GetStatTypeForBoostInventoryType(account::InGameBoostType type);
};

// Says what to do while a boost waits for its place, and lets the player think again.
class FMInGameBoostPlacement : public framework::FMAnimated {
public:
    // The clips with which the tip for the placed boost comes and goes.
    struct TooltipAnimations {
        std::string In, Out;
    };
    const TooltipAnimations& AnimationsFor(std::string_view entityType) const;
    const engine::List<engine::Ref<InGameBoostButtonMono>>& InGameBoostButtons() const { return m_inGameBoostButtons; }

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::List<engine::Ref<InGameBoostButtonMono>> m_inGameBoostButtons;
    TooltipAnimations m_singleHit, m_row, m_column, m_shuffle;
};

class FVInGameBoostPlacement : public FVMatchBase {
public:
    static constexpr const char* k_inGameBoostSingleHitID = "EntityInGameBoostSingleHit";
    static constexpr const char* k_inGameBoostColumnID = "EntityInGameBoostColumnHit";
    static constexpr const char* k_inGameBoostRowID = "EntityInGameBoostRowHit";

    explicit FVInGameBoostPlacement(FMInGameBoostPlacement& mono) : FVMatchBase(mono), m_mono(mono) {}

protected:
    std::string PresentAnimName() const override { return m_presentAnimName; }
    std::string DismissAnimName() const override { return m_dismissAnimName; }
    PreferencesList SharedUIPrefs() const override;
    void StateEntry_Presenting() override;
    void StateEntry_Dismissing() override;

private:
    FMInGameBoostPlacement& m_mono;
    std::string m_presentAnimName, m_dismissAnimName;
};

// Lets the player place a boost, or give it up. Then the game goes on.
class FSMatchGameBoostPlacement : public framework::Screen<FSMatchBase, FMInGameBoostPlacement> {
public:
    static constexpr const char* k_inGameBoostShuffle = "EntityInGameBoostShuffle";
    static constexpr const char* k_cancel = "Cancel";

    FSMatchGameBoostPlacement(MatchGameSceneServices& services, bool isFree) : Screen(services), m_isFree(isFree) {}

protected:
    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    void StateExit_Detaching() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    match3::IGrid& Grid() const;
    void OnCommandProcessed(const match3::IGridCommand& command);

    const bool m_isFree;
};

}  // namespace match_scene
