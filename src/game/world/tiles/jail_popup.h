#pragma once

#include "game/framework/world_flow_bases.h"
#include "game/world/prizes/tile_rewards.h"
#include "game/world/tiles/jail_picker.h"

namespace engine {
class Label;
}
namespace framework {
class NamedEventAnimationTrigger;
}

namespace world {

class FMGoToJailTilePopup : public FMWorldBase {
public:
    engine::Ref<world::JailPickerMono> JailPickerMono;
    float DismissDelaySeconds = 0;  // how long the popup stays after a win
    engine::Shared<rewards::CurrencyStreamSettingsProvider> RewardStreamSettings;
    engine::List<engine::Ref<engine::SceneObject>> RewardUITransforms;
    engine::Ref<engine::SceneObject> PositiveParticleEffect;  // plays when it is switched on
    engine::Ref<presentation::AnimationFSMMono> CardOutcomeReactionAnimator;
    engine::Ref<framework::NamedEventAnimationTrigger> AnimationEventTrigger;

    void SetRewardAmountLabel(std::string text);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<engine::Label> m_rewardAmountLabel;
};

class FVGoToJailTilePopup : public FVWorldBase {
public:
    explicit FVGoToJailTilePopup(FMGoToJailTilePopup& mono);

    JailPickerView& CardPicker() { return m_cardPicker; }

    void Init(TileRewards rewards);
    // Says what the player has won, which flies to the HUD while the popup goes.
    void SetWonRewards(TileRewards rewards) { m_wonRewards = std::move(rewards); }

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUDBehindFade(2, 3); }
    void StateEntry_Interactive() override;
    void StateExit_Interactive() override;
    void StateEntry_Dismissing() override { m_sequence = DismissSequence(); }
    engine::Routine DismissSequence() override;
    void StateExit_Dismissing() override;

private:
    void OnPickedBadCard();
    void OnPickerStateChanged(JailPickerView::StateEnum state);
    void UpdateLockedRewardVisibility();
    engine::Routine DismissPopup();

    FMGoToJailTilePopup& m_popup;
    JailPickerView m_cardPicker;
    JailRewardViews m_jailRewardViews;
    TileRewards m_pendingRewards;
    TileRewards m_wonRewards;
};

// Plays the game for getting out of jail. Each wrong card costs a reward; the right one wins those that are left. The jail opens either
// way.
class FSGoToJailTilePopup : public framework::Screen<FSWorldBase, FMGoToJailTilePopup, FVGoToJailTilePopup> {
public:
    static constexpr const char* k_wonMessage = "Won";
    static constexpr const char* k_lostMessage = "Lost";

    using Screen::Screen;

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "automatic"; }

    void StateEntry_Attaching() override;
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void OnPickedBadCard();
    void GrantPendingRewards();

    TileRewards m_pendingRewards;
};

}  // namespace world
