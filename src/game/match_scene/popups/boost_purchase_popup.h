#pragma once

#include "game/framework/world_flow_bases.h"
#include "game/match_scene/match_flow_bases.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/inventory/purchase_settings.h"

namespace rewards {
class InventoryItemSpriteAtlas;
class RewardUIElementView;
class RewardUIElementMono;
}  // namespace rewards

namespace engine {
class Image;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace match_scene {

// Called when the player has got the boost that he was offered, so that whoever offered it can use it.
using BoostPurchasedDelegate = engine::Callback<account::InventoryTypeEnum>;

// Offers a boost to a player who has none left.
class FMPurchasePopupBase : public FMWithSharedButtons {
public:
    FMPurchasePopupBase();
    ~FMPurchasePopupBase() override;

    void ShowOffer(const inventory::PurchasePopupSettings& offer);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_titleText, m_messageText, m_purchaseCurrencyText;
    engine::Ref<rewards::RewardUIElementMono> m_rewardUIElementMono;
    engine::Shared<rewards::InventoryItemSpriteAtlas> m_inventoryAtlas;
    engine::Ref<engine::Image> m_purchaseCurrencyImage;
    std::unique_ptr<rewards::RewardUIElementView> m_reward;
};

// Spends the price and grants the items. When the player can't pay or nothing was granted, it returns false, and he keeps his
// money.
bool TryPurchaseBoost(account::GameAccount& account, account::RewardHandler& rewardHandler, const inventory::PurchasePopupSettings& offer,
                      account::InventoryTypeEnum type);

// Shows the offer that its state hands over.
template <class SceneServicesType, class SharedUITypes>
class FVPurchasePopupBase : public framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes> {
public:
    explicit FVPurchasePopupBase(FMPurchasePopupBase& mono)
        : framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes>(mono), m_mono(mono) {}

    void Init(const inventory::PurchasePopupSettings& offer) { m_offer = offer; }

protected:
    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override { return m_mono.GetEmbeddedInputs(); }

    void StateEntry_Presenting() override {
        if (m_offer) m_mono.ShowOffer(*m_offer);
        framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes>::StateEntry_Presenting();
    }

private:
    FMPurchasePopupBase& m_mono;
    engine::Maybe<const inventory::PurchasePopupSettings> m_offer;
};

// The offer of a boost. It closes when the player has got the boost, here or in the shop: who can't pay is sent there, and finds
// the offer again if he has bought something else. OfferBoost opens it.
template <class SceneServicesType, class SharedUITypes>
class FSPurchasePopupBase : public framework::FSCommonServicedBase<SceneServicesType> {
public:
    static constexpr const char* k_purchaseButtonPressed = "InGameBoostPurchasePopupPurchaseButtonPressed";
    static constexpr const char* k_closeButtonPressed = "InGameBoostPurchasePopupCloseButtonPressed";
    static constexpr const char* k_addMoneyButtonPressed = "AddMoneyButtonPressed";

    FSPurchasePopupBase(SceneServicesType& services, inventory::PurchasePopupSettings offer, account::InventoryTypeEnum inventoryType,
                        BoostPurchasedDelegate onBoostPurchased)
        : framework::FSCommonServicedBase<SceneServicesType>(services),
          m_purchasePopupSettings(std::move(offer)),
          m_inventoryType(inventoryType),
          m_onBoostPurchasedDelegate(onBoostPurchased),
          m_wasWithoutEnd(Inventory().IsWithoutEnd(inventoryType)) {}

protected:
    using Base = FSPurchasePopupBase;

    virtual void PushShop() = 0;

    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice"; }

    void OnViewProvided() override {
        framework::FSCommonServicedBase<SceneServicesType>::OnViewProvided();
        const auto view = this->template ViewAs<FVPurchasePopupBase<SceneServicesType, SharedUITypes>>();
        if (view) view->Init(m_purchasePopupSettings);
    }

    // A player who has got the boost in the shop doesn't see the offer again.
    void StateEntry_Foregrounding() override {
        framework::FSCommonServicedBase<SceneServicesType>::StateEntry_Foregrounding();
        if (HasBoost()) this->template ViewAs<FVPurchasePopupBase<SceneServicesType, SharedUITypes>>()->Hide();
    }
    void StateUpdate_Active() override {
        if (HasBoost()) {
            LeaveWithBoost();
        } else {
            framework::FSCommonServicedBase<SceneServicesType>::StateUpdate_Active();
        }
    }

    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override {
        const std::string text = message.AsString();
        if (text == k_closeButtonPressed) {
            this->Stack()->Pop();
        } else if (text == k_purchaseButtonPressed && TryPurchase()) {
            LeaveWithBoost();
        } else if (text == k_purchaseButtonPressed || text == k_addMoneyButtonPressed) {
            PushShop();
        } else {
            return framework::FSCommonServicedBase<SceneServicesType>::ProcessMessage(message);
        }
        return framework::IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }

private:
    bool TryPurchase() {
        account::GameAccount& account = this->m_services.accountService->Account();
        if (!TryPurchaseBoost(account, *this->m_services.rewardHandler, m_purchasePopupSettings, m_inventoryType)) return false;
        account.SaveOnDevice();
        return true;
    }

    void LeaveWithBoost() {
        m_onBoostPurchasedDelegate(m_inventoryType);
        this->Stack()->Pop();
    }

    bool HasBoost() const {
        return Inventory().GetQuantity(m_inventoryType) > 0 || (Inventory().IsWithoutEnd(m_inventoryType) && !m_wasWithoutEnd);
    }
    const account::GameAccountInventory& Inventory() const { return this->m_services.accountService->Account().Inventory(); }

    const inventory::PurchasePopupSettings m_purchasePopupSettings;
    const account::InventoryTypeEnum m_inventoryType;
    const BoostPurchasedDelegate m_onBoostPurchasedDelegate;
    // The player had the boost without limit before, and was offered it all the same: in a level it still costs.
    const bool m_wasWithoutEnd;
};

// The popup as it comes up in a level. The board waits.
class FMMatchGameBoostPurchasePopup : public FMPurchasePopupBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSMatchGameBoostPurchasePopup
    : public framework::Screen<FSHoldingTheBoard<FSPurchasePopupBase<MatchGameSceneServices, framework::MatchHUDTypes>>,
                               FMMatchGameBoostPurchasePopup> {
public:
    using Screen::Screen;

protected:
    void PushShop() override;
};

// The popup as it comes up in the world, for boosts that are taken along into the next level.
class FMWorldBoostPurchasePopup : public FMPurchasePopupBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSWorldBoostPurchasePopup
    : public framework::Screen<FSPurchasePopupBase<world::WorldSceneServices, framework::WorldHUDTypes>, FMWorldBoostPurchasePopup> {
public:
    using Screen::Screen;

protected:
    void PushShop() override;
};

// Opens the popup that offers a boost, unless the boost isn't for sale.
template <class Popup, class SceneServicesType>
void OfferBoost(framework::FlowStack& stack, SceneServicesType& services, account::InventoryTypeEnum type,
                BoostPurchasedDelegate onBoostPurchased) {
    const auto offer = services.boostPurchaseSettingsProviderService->GetSettings().TryGetPurchasePopupSettingsForInventoryType(type);
    if (offer) stack.Push(services.life->template New<Popup>(services, *offer, type, onBoostPurchased));
}

}  // namespace match_scene
