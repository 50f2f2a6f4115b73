#pragma once

#include "game/match_scene/boosts/in_game_boosts.h"
#include "game/match_scene/match_flow_bases.h"
#include "kit/framework/flow/flow_input.h"

namespace match_scene {

// Sets the level up and gives way to the play.
class FSMatchGameInitialise : public FSMatchBase {
public:
    using FSMatchBase::FSMatchBase;

protected:
    void StateFirstEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Backgrounding() override;
    void StateEntry_Detaching() override;

private:
    bool m_isPlayable = false;
    bool m_wasRefillOffered = false;
};

// Leads back to the world from a level that can't be loaded or set up. It costs the player nothing.
class FSLeaveUnplayableLevel : public FSMatchBase {
public:
    using FSMatchBase::FSMatchBase;

protected:
    void StateFirstEntry_Active() override;
    void StateUpdate_Active() override;
};

// What became of the offer to play on when the moves were used up.
enum class PlayOnFlowStateResultEnum { NoResult, Accepted, Rejected, AcceptedWithAd };
struct PlayOnFlowStateResult {
    PlayOnFlowStateResultEnum Result = PlayOnFlowStateResultEnum::NoResult;
};

// The level is played. This state lies below all others, and sees when the level is won or lost.
class FSMatchGameSession : public framework::Screen<FSMatchBase, class FMMatchGameSession, class FVMatchGameSession> {
public:
    static constexpr const char* k_debugLevelQuitButtonPressed = "DebugQuitButtonPressed";
    static constexpr const char* k_debugLevelRestartButtonPressed = "DebugRestartButtonPressed";
    static constexpr const char* k_settingsMessage = "Settings";

    using Screen::Screen;

    PlayOnFlowStateResult PlayOnResult;

protected:
    void StateEntry_Attaching() override;
    void StateFirstEntry_Active() override;
    void StateUpdate_Active() override;
    void StateExit_Detaching() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
    void OnViewProvided() override;
    void BindBoostButtons();

private:
    bool TryHandleButton(const std::string& name);
    bool TryHandlePlacement(const framework::IFlowMessage& message);
    // Whether the board takes no boosts any more, though pieces may still fall.
    bool IsBoardOver() const;
    bool TryUseBoost(const FIInGameBoostBtn::FIInGameBoostButtonMessage& message);
    void ActivateInGameBoost(account::InGameBoostType type, const std::string& entityType);
    void OnBoostPurchased(account::InventoryTypeEnum type);
    void ActivatePurchasedBoost();
    void OnInGameBoostPlaced(const std::string& entityType);

    void OnAllObjectivesComplete() { m_allObjectivesCompleteNotified = true; }
    void OnNoMovesRemaining() { m_noMovesRemainingNotified = true; }
    void ActOnPlayOnResult();
    void HandleAcceptedPlayOn();
    void EndMatch(MatchOutcome outcome);

    bool m_beginsLevel = false;  // this is the first state that plays the level
    bool m_allObjectivesCompleteNotified = false;
    bool m_noMovesRemainingNotified = false;
    bool m_levelOutcomeDetermined = false;
    bool m_areBoostsResting = false;
    InGameBoosts m_inGameBoostButtons;
    account::InGameBoostType m_selectedInGameBoost{};
    std::optional<account::InGameBoostType> m_purchasedInGameBoost;
};

// The buttons that the player has while playing; they stand in the HUD.
class FMMatchGameSession : public framework::FlowViewMono {
public:
    engine::List<framework::IFlowInput*> GetEmbeddedInputs() const override;
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::List<framework::VariantField<framework::FlowInput>> m_sharedButtonVariants;
};

class FVMatchGameSession : public framework::FVSharedUI<MatchGameSceneServices, framework::MatchHUDTypes> {
public:
    explicit FVMatchGameSession(FMMatchGameSession& mono) : m_mono(mono) {}

    // Gives each boost's button what it shows.
    void InitInGameBoosts(const InGameBoosts& boosts, const MatchGameBoostUnlockService& boostUnlockService);
    // Greys the boosts while the board takes none.
    void RestInGameBoosts(bool areResting);

protected:
    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override { return m_mono.GetEmbeddedInputs(); }
    PreferencesList SharedUIPrefs() const override;

private:
    FMMatchGameSession& m_mono;
};

}  // namespace match_scene
