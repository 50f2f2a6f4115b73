#pragma once

#include "account/inventory_items.h"
#include "match_scene/match_flow_bases.h"

namespace account {
class GameAccount;
class RewardHandler;
}  // namespace account

namespace engine {
class Image;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace inventory {
struct PurchasePopupSettings;
}

namespace presentation {
class InventoryItemSpriteAtlas;
class RewardUIElementView;
}  // namespace presentation

namespace world_ui {
class RewardUIElementMono;
}

namespace match_scene {

// Told when a boost has been bought; whoever offered it then uses it.
using BoostPurchasedDelegate = engine::Callback<account::InventoryTypeEnum>;

// Offers a boost to a player who has none left.
class FMPurchasePopupBase : public framework::FMAnimated {
public:
    FMPurchasePopupBase();
    ~FMPurchasePopupBase() override;

    void ShowOffer(const inventory::PurchasePopupSettings& offer);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_titleText, m_messageText, m_purchaseCurrencyText;
    engine::Ref<world_ui::RewardUIElementMono> m_rewardUIElementMono;
    std::shared_ptr<presentation::InventoryItemSpriteAtlas> m_inventoryAtlas;
    engine::Ref<engine::Image> m_purchaseCurrencyImage;
    std::unique_ptr<presentation::RewardUIElementView> m_reward;
};

// Spends the price and grants the items. False, and the player has his money, when he can't pay or nothing was granted.
bool TryPurchaseBoost(account::GameAccount& account, account::RewardHandler& rewardHandler, const inventory::PurchasePopupSettings& offer,
                      account::InventoryTypeEnum type);

// In a level. The board waits.
class FMMatchGameBoostPurchasePopup : public FMPurchasePopupBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSMatchGameBoostPurchasePopup : public FSMatchBase {
public:
    static constexpr const char* k_purchaseButtonPressed = "InGameBoostPurchasePopupPurchaseButtonPressed";
    static constexpr const char* k_closeButtonPressed = "InGameBoostPurchasePopupCloseButtonPressed";
    static constexpr const char* k_addMoneyButtonPressed = "AddMoneyButtonPressed";

    FSMatchGameBoostPurchasePopup(MatchGameSceneServices& services, account::InventoryTypeEnum inventoryType,
                                  BoostPurchasedDelegate onBoostPurchased);

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice"; }
    void OnViewProvided() override;
    void StateEntry_Attaching() override;
    void StateExit_Detaching() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    bool TryPurchase();

    const account::InventoryTypeEnum m_inventoryType;
    const BoostPurchasedDelegate m_onBoostPurchasedDelegate;
    engine::Maybe<const inventory::PurchasePopupSettings> m_purchasePopupSettings;
};

}  // namespace match_scene
