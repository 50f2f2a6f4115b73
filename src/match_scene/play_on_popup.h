#pragma once

#include "match_scene/match_flow_bases.h"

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

struct PlayOnFlowStateResult;

// Where the popup shows what the player gets, and for how much.
struct PlayOnPopupRewardsConfig {
    engine::Ref<engine::SceneObject> CentreRewardsContainer, LeftRewardsContainer, RightRewardsContainer;
    engine::Ref<foundation::LocalisedTextLabel> AddMovesText, PurchaseCostText;

    void Describe(engine::Fields& f);
};

// The template of the popup that offers more moves.
class FMPlayOnPopup : public FMMatchBase {
public:
    FMPlayOnPopup();
    ~FMPlayOnPopup() override;

    // At most three rewards: the first in the middle, the others beside it.
    void ShowOffer(const engine::List<std::shared_ptr<inventory::ItemBase>>& rewards, int price);
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    std::shared_ptr<engine::Template> m_genericRewardPrefab, m_plusMovesRewardPrefab;
    std::shared_ptr<presentation::InventoryItemSpriteAtlas> m_inventoryItemSpriteAtlas;
    PlayOnPopupRewardsConfig m_singlePanelRewardsContainerConfig;
    engine::List<std::unique_ptr<presentation::RewardUIElementView>> m_rewards;
};

// The moves are used up. The player buys more of them and goes on, or gives up. The board waits.
class FSPlayOnPopup : public FSMatchBase {
public:
    static constexpr const char* k_closeButtonPressedMessage = "CloseButtonPressed";
    static constexpr const char* k_purchaseButtonPressedMessage = "PurchasedButtonPressed";
    static constexpr const char* k_addMoneyButtonMessage = "AddMoneyButtonPressed";

    // The answer goes to whoever owns the result.
    FSPlayOnPopup(MatchGameSceneServices& services, PlayOnFlowStateResult& flowStateResult);

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "PlayOnPopup"; }
    std::string AnalyticsFlowStateName() const override { return "PlayOnPopup"; }
    void StateEntry_Attaching() override;
    void StateExit_Detaching() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    void Purchase();
    void GiveUp();
    void OpenShop();

    PlayOnFlowStateResult& m_flowStateResult;
};

}  // namespace match_scene
