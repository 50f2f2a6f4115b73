#pragma once

#include "game/match_scene/match_flow_bases.h"
#include "game/match_scene/popups/level_loss_summary.h"
#include "game/shop/screens/shop_state.h"
#include "rules/inventory/play_on_settings.h"

namespace rewards {
class RewardUIElementView;
}

namespace events {
class RewardTooltipPreview;
}

namespace engine {
class Template;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace presentation {
class HorizontalPageScroller;
}

namespace match_scene {

enum class PlayOnFlowStateResultEnum;
struct PlayOnFlowStateResult;

// Where the popup shows what the player gets, and for how much.
struct PlayOnPopupRewardsConfig {
    engine::Ref<engine::SceneObject> CentreRewardsContainer, LeftRewardsContainer, RightRewardsContainer;
    engine::Ref<engine::SceneObject> WithBoostText;  // shown when there is more than one reward; may be absent
    engine::Ref<foundation::LocalisedTextLabel> AddMovesText, PurchaseCostText;

    void Describe(engine::Fields& f);
};

// The template of the popup that offers more moves, for coins or, in a second panel, for an advert. Below it stand
// bundles for money, one to a page.
class FMPlayOnPopup : public shop::FMShopBase, public MatchGameLevelVariant {
public:
    using Rewards = engine::List<inventory::ItemPtr>;

    FMPlayOnPopup();
    ~FMPlayOnPopup() override;

    void ShowOffer(const Rewards& rewards, int price);
    void ShowOffers(const Rewards& rewards, int price, const Rewards& rewardsForAd);
    // Shows the player's losses in place of the offers.
    void ShowLossSummary();
    engine::Maybe<LevelLossSummaryMono> LevelLossSummary() const;

    engine::Ref<engine::SceneObject> PlayOnContentParent;
    engine::Ref<presentation::HorizontalPageScroller> HorizontalPageScroller;
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    void ShowPanels(bool isDouble);
    // At most three rewards: the first in the middle, the others beside it.
    void ShowRewards(const Rewards& rewards, int price, const PlayOnPopupRewardsConfig& config);

    engine::Shared<engine::Template> m_genericRewardPrefab, m_plusMovesRewardPrefab;
    engine::Ref<events::RewardTooltipPreview> m_doublePanelLeftRewardsTooltip, m_doublePanelRightRewardsTooltip;
    engine::Ref<engine::SceneObject> m_playOnRewardsContainer;  // icons that are hidden while a panel shows the rewards
    engine::Ref<engine::SceneObject> m_panelSingle, m_panelDouble, m_levelLossSummaryContainer;
    engine::Ref<engine::SceneObject> m_purchaseButton, m_buttonContainer;  // shown with the single panel, shown with the two panels
    PlayOnPopupRewardsConfig m_singlePanelRewardsContainerConfig;
    PlayOnPopupRewardsConfig m_doublePanelLeftRewardsContainerConfig, m_doublePanelRightRewardsContainerConfig;
    engine::Ref<LevelLossSummaryMono> m_levelLossSummaryMono;
    engine::List<std::unique_ptr<rewards::RewardUIElementView>> m_rewards;
};

class FVPlayOnPopup : public shop::FVShopBase {
public:
    explicit FVPlayOnPopup(FMPlayOnPopup& mono);
    ~FVPlayOnPopup() override;

    // Fills the popup, and fills it anew after a bundle has been bought.
    void InitialiseView(const MatchGameSceneServices& services, const engine::List<inventory::PlayOnItem>& playOnItems);
    // The price and the rewards as the popup shows them. The player pays and gets just these, though new settings may arrive while
    // he thinks about it or watches the advert.
    int ShownPrice() const { return m_shownPrice; }
    const engine::List<inventory::ItemPtr>& ShownRewards() const { return m_shownRewards; }
    const engine::List<inventory::ItemPtr>& ShownAdRewards() const { return m_shownAdRewards; }
    // Goes on to the next loss; false when the player has seen all that is at stake.
    bool TryShowNextLossSummary();

protected:
    void StateEntry_Presenting() override;

private:
    FMPlayOnPopup& m_mono;
    bool m_adAvailableAndReady = false;
    int m_shownPrice = 0;
    engine::List<inventory::ItemPtr> m_shownRewards, m_shownAdRewards;
    LevelLossSummaryView m_levelLossSummaryView;
};

// Asks, when the moves are used up, whether the player gets more of them and goes on, or gives up. The board waits.
class FSPlayOnPopup : public framework::Screen<FSUntilLevelIsWon<shop::FSShopBase>,
                                               FindMatchGameLevelVariantMonoInSceneViewProvider<class FMPlayOnPopup>, class FVPlayOnPopup> {
public:
    static constexpr const char* k_closeButtonPressedMessage = "CloseButtonPressed";
    static constexpr const char* k_purchaseButtonPressedMessage = "PurchasedButtonPressed";
    static constexpr const char* k_addMoneyButtonMessage = "AddMoneyButtonPressed";
    static constexpr const char* k_adButtonPressedMessage = "AdButtonPressed";

    // `flowStateResult` receives the player's answer.
    FSPlayOnPopup(MatchGameSceneServices& services, PlayOnFlowStateResult& flowStateResult);

protected:
    std::string AnalyticsFlowStateName() const override { return "PlayOnPopup"; }
    void OnViewProvided() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Foregrounding() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
    void OnPurchaseSucceededPopupCompleted() override;

private:
    void ShowOffers();
    engine::Task<> LetTheOffersBeSeen();
    void FireOfferPopupShownAnalytics(const char* outcome) const;
    void Purchase();
    void ShowAd();
    void OnAdWatched();
    void Close();
    void OpenShop(const char* offerOutcome);
    void Answer(PlayOnFlowStateResultEnum result, const char* outcome);

    PlayOnFlowStateResult& m_flowStateResult;
    engine::List<inventory::PlayOnItem> m_playOnItems;
    engine::DateTime m_popupStartTime;
    bool m_requestPopup = false;
    bool m_hasAnswered = false;
};

}  // namespace match_scene
