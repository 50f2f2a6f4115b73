#pragma once

#include "game/match_scene/match_flow_bases.h"
#include "game/match_scene/popups/level_loss_summary.h"
#include "game/presentation/counters/currency_views.h"

namespace engine {
class Template;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace inventory {
class ItemBase;
}

namespace presentation {
class InventoryItemSpriteAtlas;
class RewardUIElementView;
}  // namespace presentation

namespace match_scene {

enum class PlayOnFlowStateResultEnum;
struct PlayOnFlowStateResult;

// Where the popup shows what the player gets, and for how much.
struct PlayOnPopupRewardsConfig {
    engine::Ref<engine::SceneObject> CentreRewardsContainer, LeftRewardsContainer, RightRewardsContainer;
    engine::Ref<engine::SceneObject> WithBoostText;  // where there is room for it
    engine::Ref<foundation::LocalisedTextLabel> AddMovesText, PurchaseCostText;

    void Describe(engine::Fields& f);
};

// The template of the popup that offers more moves, for coins or, in a second panel, for an advert.
class FMPlayOnPopup : public FMMatchBase {
public:
    using Rewards = engine::List<std::shared_ptr<inventory::ItemBase>>;

    FMPlayOnPopup();
    ~FMPlayOnPopup() override;

    void ShowOffer(const Rewards& rewards, int price);
    void ShowOffers(const Rewards& rewards, int price, const Rewards& rewardsForAd);
    // In place of the offers.
    void ShowLossSummary();
    engine::Maybe<LevelLossSummaryMono> LevelLossSummary() const;
    presentation::InventoryObserverViewMono& CoinCounter() const { return *m_coinCounter; }
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    void ShowPanels(bool isDouble);
    // At most three rewards: the first in the middle, the others beside it.
    void ShowRewards(const Rewards& rewards, int price, const PlayOnPopupRewardsConfig& config);

    std::shared_ptr<engine::Template> m_genericRewardPrefab, m_plusMovesRewardPrefab;
    std::shared_ptr<presentation::InventoryItemSpriteAtlas> m_inventoryItemSpriteAtlas;
    engine::Ref<engine::SceneObject> m_panelSingle, m_panelDouble, m_levelLossSummaryContainer;
    engine::Ref<engine::SceneObject> m_purchaseButton, m_buttonContainer;  // below the one panel, below the two
    PlayOnPopupRewardsConfig m_singlePanelRewardsContainerConfig;
    PlayOnPopupRewardsConfig m_doublePanelLeftRewardsContainerConfig, m_doublePanelRightRewardsContainerConfig;
    engine::Ref<LevelLossSummaryMono> m_levelLossSummaryMono;
    engine::Ref<presentation::InventoryObserverViewMono> m_coinCounter;
    engine::List<std::unique_ptr<presentation::RewardUIElementView>> m_rewards;
};

class FVPlayOnPopup : public FVMatchBase {
public:
    explicit FVPlayOnPopup(FMPlayOnPopup& mono);
    ~FVPlayOnPopup() override;

    // False when the player has seen all that is at stake.
    bool TryShowNextLossSummary();

protected:
    PreferencesList SharedUIPrefs() const override;
    void StateEntry_Presenting() override;

private:
    FMPlayOnPopup& m_mono;
    presentation::InventoryViewController m_coins;
    LevelLossSummaryView m_levelLossSummaryView;
};

// The moves are used up. The player gets more of them and goes on, or gives up. The board waits.
class FSPlayOnPopup : public FSHoldingTheBoard<> {
public:
    static constexpr const char* k_closeButtonPressedMessage = "CloseButtonPressed";
    static constexpr const char* k_purchaseButtonPressedMessage = "PurchasedButtonPressed";
    static constexpr const char* k_addMoneyButtonMessage = "AddMoneyButtonPressed";
    static constexpr const char* k_adButtonPressedMessage = "AdButtonPressed";

    // The answer goes to whoever owns the result.
    FSPlayOnPopup(MatchGameSceneServices& services, PlayOnFlowStateResult& flowStateResult);

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "PlayOnPopup"; }
    std::string AnalyticsFlowStateName() const override { return "PlayOnPopup"; }
    void StateUpdate_Active() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    void Purchase();
    void ShowAd();
    void OnAdWatched();
    void Close();
    void OpenShop();
    void Answer(PlayOnFlowStateResultEnum result, const char* outcome);

    PlayOnFlowStateResult& m_flowStateResult;
    bool m_requestPopup = false;
};

}  // namespace match_scene
