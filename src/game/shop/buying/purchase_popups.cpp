#include "game/shop/buying/purchase_popups.h"

#include <fmt/format.h>

#include "engine/base/enum_names.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "services/settings/connectivity_service.h"

namespace shop {

using framework::IFlowMessage;

static const engine::Registered<FMWorldShopPurchaseInProgressPopup> s_worldInProgress;
static const engine::Registered<FMMatchGameShopPurchaseInProgressPopup> s_matchGameInProgress;
static const engine::Registered<FMBaseShopPurchaseFailedPopup> s_failed;
static const engine::Registered<FMWorldShopPurchaseSucceededPopup> s_worldSucceeded;
static const engine::Registered<FMMatchGameShopPurchaseSucceededPopup> s_matchGameSucceeded;
static const engine::Registered<FMMatchGameFreeEntryClaimedPopup> s_matchGameFreeEntryClaimed;

void FMShopScreen::Describe(engine::Fields& f) {
    FMAnimated::Describe(f);
    f("ArbitrationPreferences", m_arbitrationPreferences);
}

std::unique_ptr<framework::FlowView> FMShopScreen::CreateFlowView() { return std::make_unique<FVShopScreen>(*this); }

void FMBaseShopPurchaseInProgressPopup::Describe(engine::Fields& f) {
    FMShopScreen::Describe(f);
    f("Spinner", Spinner)("LeaveButton", LeaveButton);
}

std::unique_ptr<framework::FlowView> FMBaseShopPurchaseInProgressPopup::CreateFlowView() {
    auto view = std::make_unique<FVBaseShopPurchaseInProgressPopup>(*this);
    // The popup with the outcome darkens the shop while this one's darkening lifts.
    view->SetDismissMode(framework::FlowViewDismissMode::FireAndForget);
    return view;
}

void FVBaseShopPurchaseInProgressPopup::StateEntry_Presenting() {
    m_patience.reset();
    m_mono.LeaveButton->SetActive(false);
    FVShopScreen::StateEntry_Presenting();
    // Starts the spinner anew: the last purchase may have left its coin edge-on, where nobody sees it.
    m_mono.Spinner->GoToState("LoadingSpin");
}

void FVBaseShopPurchaseInProgressPopup::PlayBusyAnimation() {
    m_mono.Spinner->GoToState("LoadingSpin");
    m_patience = engine::GameSeconds(k_secondsOfPatience);
}

void FVBaseShopPurchaseInProgressPopup::StateUpdate_Interactive() {
    if (m_patience && m_patience->IsCompleted()) m_mono.LeaveButton->SetActive(true);
}

FSShopPurchaseInProgressPopup::FSShopPurchaseInProgressPopup(IShopSceneServices& services, ShopItemPtr shopItem,
                                                             account::RewardContextProvider purchaseContext,
                                                             IGameIapDelegateHandler& handler,
                                                             std::unique_ptr<framework::IFlowViewProvider> viewProvider)
    : FSServicedBase(services),
      m_shopItem(std::move(shopItem)),
      m_purchaseContext(std::move(purchaseContext)),
      m_gameIapDelegateHandler(handler) {
    m_viewProvider = std::move(viewProvider);
}

void FSShopPurchaseInProgressPopup::StateUpdate_Active() {
    if (!std::exchange(m_sent, true)) BeginPurchase();
    if (!m_outcome.empty()) {
        ClearMessages();  // the store's answer counts for more than a tap in the same frame
        ReceiveMessage(std::make_shared<framework::StringFlowMessage>(std::exchange(m_outcome, {})));
    }
    FSServicedBase::StateUpdate_Active();
}

bool FSShopPurchaseInProgressPopup::IsOnline() const { return m_services.connectivityService->ConnectivityService().ConnectionStatus(); }

void FSShopPurchaseInProgressPopup::PlayBusyAnimation() {
    if (const auto view = ViewAs<FVBaseShopPurchaseInProgressPopup>()) view->PlayBusyAnimation();
}

void FSShopPurchaseInProgressPopup::BeginPurchase() {
    if (!IsOnline()) {
        m_outcome = k_purchaseOfflineMessage;
        return;
    }
    PlayBusyAnimation();

    ShopService& shop = *m_services.shopService;
    if (const std::string& productId = shop.ProductID(*m_shopItem); !shop.DoesProductExist(productId)) {
        foundation::LogUtils::WarningLog("ProductID " + productId + " does not exist!");
    } else if (shop.PurchaseProduct(m_shopItem, m_purchaseContext, *this, m_gameIapDelegateHandler.Offer())) {
        return;
    }
    foundation::LogUtils::WarningLog("Failing purchase of " + m_shopItem->packID + " because purchaseSuccessful == false");
    m_outcome = k_purchaseFailedMessage;
}

void FSShopPurchaseInProgressPopup::OnPurchaseSucceeded(const ShopItemPtr& credited) {
    m_gameIapDelegateHandler.OnItemCredited(credited);
    m_outcome = k_purchaseSucceededMessage;
}

void FSShopPurchaseInProgressPopup::OnPurchaseFailed(inventory::PurchaseFailureReason reason) {
    foundation::LogUtils::WarningLog(fmt::format("OnPurchaseFailed product: {} ({}) reason: {}", m_shopItem->packID,
                                                 m_services.shopService->ProductID(*m_shopItem), engine::EnumName(reason)));
    m_outcome = k_purchaseFailedMessage;
}

IFlowMessage::ProcessResult FSShopPurchaseInProgressPopup::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text == k_purchaseSucceededMessage) {
        Leave(PurchaseResultTypeEnum::Succeeded);
    } else if (text == k_purchaseFailedMessage) {
        OnFailedMessageReceived();
    } else if (text == k_purchaseOfflineMessage) {
        Leave(PurchaseResultTypeEnum::Offline);
    } else if (text == k_purchaseDeferredMessage) {
        m_services.shopService->StopObservingPurchase();
        Leave(PurchaseResultTypeEnum::Deferred);
    } else {
        return FSServicedBase::ProcessMessage(message);
    }
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

void FSShopPurchaseInProgressPopup::Leave(PurchaseResultTypeEnum result) {
    Stack()->Pop();
    m_gameIapDelegateHandler.OnPurchaseResult(result);
}

IFlowMessage::ProcessResult FSBaseShopPurchaseFailedPopup::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text != "OnCloseButtonPressed" && text != "OnContinueButtonPressed") return FSServicedBase::ProcessMessage(message);
    Stack()->Pop();
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

FSBaseShopPurchaseSucceededPopup::FSBaseShopPurchaseSucceededPopup(IShopSceneServices& services, engine::Callback<> onCompleted,
                                                                   std::unique_ptr<framework::IFlowViewProvider> viewProvider)
    : FSServicedBase(services), m_onCompletedDelegate(std::move(onCompleted)) {
    m_viewProvider = std::move(viewProvider);
}

IFlowMessage::ProcessResult FSBaseShopPurchaseSucceededPopup::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text != "Close" && text != "OK") return FSServicedBase::ProcessMessage(message);
    Stack()->Pop();
    m_onCompletedDelegate();
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

}  // namespace shop
