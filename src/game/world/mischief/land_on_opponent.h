#pragma once

#include "game/framework/world_flow_bases.h"

namespace board {
class OpponentAvatarPresenter;
}

namespace world {

class FVMischiefSocialFeatureLandOnOpponent;
class MischiefSocialFeatureCardPickerEntryMono;

// Lets the player's token meet an opponent's. The player does one of three things: plays the card, takes the trade, or leaves.
class FSMischiefSocialFeatureLandOnOpponent
    : public framework::Screen<FSWorldBase, class FMMischiefSocialFeatureLandOnOpponent, FVMischiefSocialFeatureLandOnOpponent> {
public:
    static constexpr const char* k_playMischiefContext = "PlayMischief";
    static constexpr const char* k_playMischiefCardContext = "PlayMischiefCard";
    static constexpr const char* k_didNotPlayMischiefCardContext = "NoMischiefCardPlayed";

    FSMischiefSocialFeatureLandOnOpponent(WorldSceneServices& services, board::OpponentAvatarPresenter& opponent);

protected:
    bool SendAnalytics() const override { return true; }
    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void SetupBotTrade();
    void SetupMatchmakingTrade();
    engine::Task<> Trade();

    void OnCardSelected(const std::string& mischiefCardID, MischiefSocialFeatureCardPickerEntryMono& cardPickerEntryMono);
    void PlayCard(MischiefSocialFeatureCardPickerEntryMono& cardPickerEntryMono);
    void ReportInteraction(const char* outcome, const std::string& mischiefCardID);
    void OnCompleted() { m_requestExit = true; }

    board::OpponentAvatarPresenter& m_opponentAvatarPresenter;
    int m_matchmakingOpponentIndex = -1;  // the opponent's index in matchmaking when the trade was offered
    bool m_hasChosen = false;
    std::string m_mischiefCardID;
    engine::Ref<MischiefSocialFeatureCardPickerEntryMono> m_cardPickerEntryMono;  // the touched card, until it is played
    bool m_requestExit = false;
};

}  // namespace world
