#pragma once

#include "engine/base/task.h"
#include "game/framework/shop_scene_services.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/framework/scenes/screen.h"
#include "kit/framework/scenes/shared_ui_views.h"
#include "rules/shop/buying/purchase_result.h"
#include "rules/shop/shop_service.h"

namespace shop {

// Base of the templates of all screens of the shop.
class FMShopScreen : public framework::FMAnimated, public presentation::IArbitrationPreferencesProvider {
public:
    const presentation::ArbitrationPreferencesList& ArbitrationPreferences() const override { return m_arbitrationPreferences; }
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    presentation::ArbitrationPreferencesList m_arbitrationPreferences;
};

using FVShopScreen = framework::FVAnimatedArbitratedUI<FMShopScreen, IShopSceneServices>;

class FMBaseShopPurchaseInProgressPopup : public FMShopScreen {
public:
    engine::Ref<presentation::AnimationFSMMono> Spinner;
    engine::Ref<engine::SceneObject> LeaveButton;  // appears when the store keeps the player waiting

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FMWorldShopPurchaseInProgressPopup : public FMBaseShopPurchaseInProgressPopup {};
class FMMatchGameShopPurchaseInProgressPopup : public FMBaseShopPurchaseInProgressPopup {};

class FVBaseShopPurchaseInProgressPopup : public FVShopScreen {
public:
    static constexpr float k_secondsOfPatience = 20;

    explicit FVBaseShopPurchaseInProgressPopup(FMBaseShopPurchaseInProgressPopup& mono) : FVShopScreen(mono), m_mono(mono) {}

    void PlayBusyAnimation();

protected:
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override;

private:
    FMBaseShopPurchaseInProgressPopup& m_mono;
    std::optional<engine::Task<>> m_patience;
};

// Every purchase for money goes through here. It begins the purchase, waits for the store, leaves, and tells the screen below.
class FSShopPurchaseInProgressPopup : public framework::FSServicedBase<IShopSceneServices>, public IPurchaseObserver {
public:
    static constexpr const char* k_purchaseFailedMessage = "OnPurchaseFailed";
    static constexpr const char* k_purchaseSucceededMessage = "OnPurchaseSucceeded";
    static constexpr const char* k_purchaseOfflineMessage = "OnPurchaseOffline";
    static constexpr const char* k_purchaseDeferredMessage = "OnPurchaseDeferred";

    FSShopPurchaseInProgressPopup(IShopSceneServices& services, ShopItemPtr shopItem, account::RewardContextProvider purchaseContext,
                                  IGameIapDelegateHandler& handler, std::unique_ptr<framework::IFlowViewProvider> viewProvider);

    void OnPurchaseSucceeded(const ShopItemPtr& credited) override;
    void OnPurchaseFailed(inventory::PurchaseFailureReason reason) override;
    void OnPurchaseDeferred() override { m_outcome = k_purchaseDeferredMessage; }

protected:
    void StateUpdate_Active() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
    // Called once, in the first active frame.
    virtual void BeginPurchase();
    virtual void OnFailedMessageReceived() { Leave(PurchaseResultTypeEnum::Failed); }
    void Leave(PurchaseResultTypeEnum result);
    void PlayBusyAnimation();
    bool IsOnline() const;

    const ShopItemPtr m_shopItem;
    std::string m_outcome;  // a message; kept here because messages are dropped at the end of a frame

private:
    const account::RewardContextProvider m_purchaseContext;
    IGameIapDelegateHandler& m_gameIapDelegateHandler;
    bool m_sent = false;
};

class FMBaseShopPurchaseFailedPopup : public FMShopScreen {};

// Tells that a purchase has failed, or that it may yet succeed.
class FSBaseShopPurchaseFailedPopup
    : public framework::Screen<framework::FSServicedBase<IShopSceneServices>, FMBaseShopPurchaseFailedPopup> {
public:
    using Screen::Screen;

protected:
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;
};

class FMBaseShopPurchaseSucceededPopup : public FMShopScreen {};
class FMWorldShopPurchaseSucceededPopup : public FMBaseShopPurchaseSucceededPopup {};
class FMMatchGameShopPurchaseSucceededPopup : public FMBaseShopPurchaseSucceededPopup {};
class FMMatchGameFreeEntryClaimedPopup : public FMBaseShopPurchaseSucceededPopup {};

class FSBaseShopPurchaseSucceededPopup : public framework::FSServicedBase<IShopSceneServices> {
public:
    // The callback comes when the popup has asked to be popped.
    FSBaseShopPurchaseSucceededPopup(IShopSceneServices& services, engine::Callback<> onCompleted,
                                     std::unique_ptr<framework::IFlowViewProvider> viewProvider);

protected:
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    const engine::Callback<> m_onCompletedDelegate;
};

// Finds one of several looks of a popup in the scene, for states that choose between them.
template <class Mono>
std::unique_ptr<framework::IFlowViewProvider> ViewInScene(const IShopSceneServices& services) {
    return std::make_unique<framework::FindMonoInSceneViewProvider<Mono>>(*services.stage);
}

}  // namespace shop
