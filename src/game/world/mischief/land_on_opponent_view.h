#pragma once

#include "game/framework/world_flow_bases.h"
#include "game/world/camera/camera_control_modules.h"
#include "game/world/mischief/mischief_card_picker.h"
#include "game/world/mischief/trade_panel.h"
#include "rules/social/mischief/mischief_cards.h"

namespace board {
class OpponentAvatarPresenter;
}

namespace world {

class FMMischiefSocialFeatureLandOnOpponent : public FMWorldBase {
public:
    float PresentCameraYawDelta = 90;  // degrees from the direction in which the player's token looks
    glm::vec3 PresentCameraFocusOffset{0, 4, 0};
    TweenSpecification PresentCameraTween;

    // The times are in seconds.
    float DelayBeforeIntroAnim = 1;
    float AvatarAnimTriggerDelay = 0.2f;
    float DelayUntilSquareOffAnim = 2;
    float LaneChangeDuration = 0.2f;

    std::string SubtitleTextKey;  // of the line that names the opponent
    engine::Ref<foundation::LocalisedTextLabel> SubtitleText;
    engine::Ref<presentation::AnimationFSMMono> ContentParentAnimationFSMMono;
    engine::Ref<MischiefSocialFeatureCardPickerMono> CardPickerMono;
    engine::Ref<TradePanelMono> TradePanel;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// The camera closes in on two tokens that face each other; above them lies a card, below them an offer.
class FVMischiefSocialFeatureLandOnOpponent : public FVWorldBase {
public:
    explicit FVMischiefSocialFeatureLandOnOpponent(FMMischiefSocialFeatureLandOnOpponent& mono);

    // Prepares each encounter anew. The panel is empty then.
    void Init(board::OpponentAvatarPresenter& opponent);
    // Writes the opponent's name. It is another player's word, and never read as markup.
    void SetupSubtitle(const std::string& opponentName);
    TradePanelView& TradePanel() { return *m_tradePanel; }

    // Listeners hear the card's id, and the card.
    engine::Listeners<const std::string&, MischiefSocialFeatureCardPickerEntryMono&> CardSelected;
    engine::Task<> PlayTradeCeremony();

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(3); }
    void StateEntry_Presenting() override;
    engine::Routine PresentSequence() override;
    void StateExit_Presenting() override;
    void StateEntry_Interactive() override;
    void StateEntry_Dismissing() override;
    engine::Routine DismissSequence() override;

private:
    board::GameAvatarPresenter& Player() const;
    void SetupCardPicker();
    void OnPickerStateChanged(presentation::ICardPickerView::StateEnum state);
    engine::Task<> PlayIntro();
    // Shows or hides the other opponents' pins and the tiles' ornaments, which would stand in the picture.
    void SetSurroundingsVisible(bool areVisible);
    void TriggerFreeNeighbours(const char* behaviour);

    FMMischiefSocialFeatureLandOnOpponent& m_derivedMono;
    WorldCameraTweenControlModule m_cameraTweenModule;
    const WorldCameraContestant m_presentCameraTweenContestant = BidForCamera(m_cameraTweenModule, 3);
    const WorldCameraContestant m_dismissCameraTweenContestant = BidForCamera(m_cameraTweenModule, 4);
    MischiefSocialFeatureCardPickerView m_cardPickerView;
    std::unique_ptr<TradePanelView> m_tradePanel;
    engine::Maybe<board::OpponentAvatarPresenter> m_opponentAvatarPresenter;
    social::MischiefCards m_availableCards;
};

}  // namespace world
