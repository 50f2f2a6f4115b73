#include "game/match_scene/popups/more_lives_popup.h"

#include "engine/data/type_registry.h"
#include "game/hud/notification_permission_popup.h"
#include "game/rewards/ceremonies/reward_flow_state_builder.h"
#include "game/shop/shop.h"

namespace match_scene {

using framework::IFlowMessage;
using framework::WorldHUDTypes;

static const engine::Registered<FMMoreLivesPopup> s_moreLivesPopup;
static const engine::Registered<FMNoMoreLivesPopupWorld> s_noMoreLivesPopupWorld;

namespace {

using WorldLivesView = FVNoMoreLivesPopupBase<world::WorldSceneServices, WorldHUDTypes>;
using HUDManager = framework::EnumArbitrationManager<WorldHUDTypes, int, bool>;

class FVMoreLivesPopup : public WorldLivesView {
public:
    using FVNoMoreLivesPopupBase::FVNoMoreLivesPopupBase;

protected:
    PreferencesList SharedUIPrefs() const override {
        return HUDManager::All(1, false, {{WorldHUDTypes::BackgroundFade, 2, true}, {WorldHUDTypes::Currency, 5, true}});
    }
};

class FVNoMoreLivesPopupWorld : public WorldLivesView {
public:
    using FVNoMoreLivesPopupBase::FVNoMoreLivesPopupBase;

protected:
    PreferencesList SharedUIPrefs() const override { return HUDManager::All(1, false, {{WorldHUDTypes::BackgroundFade, 3, true}}); }
};

}  // namespace

void FSMoreLivesPopup::StateUpdate_Active() {
    if (!m_services.playerLivesService->CanUseMoreLives()) {
        Stack()->Pop();
        return;
    }
    FSWorldBase::StateUpdate_Active();
}

IFlowMessage::ProcessResult FSMoreLivesPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_dismissPopupButtonID) {
        Dismiss();
    } else if (message.AsString() == k_freeLivesButtonID) {
        Close("free_lives");
    } else if (message.AsString() == k_refillLivesButtonID) {
        Refill();
    } else if (message.AsString() == k_addMoneyButtonMessage) {
        PushShop();
    } else {
        return FSWorldBase::ProcessMessage(message);
    }
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

void FSMoreLivesPopup::Close(const char* outcome) {
    AnalyticsBuilder().SetOutcome(outcome);
    Stack()->Pop();
}

// Closes the popup, or first asks whether the game may send notifications: a player who waits for lives has a reason to say yes.
void FSMoreLivesPopup::Dismiss() {
    if (!m_services.gameLocalNotificationService->MayAskPlayerForPermission()) return Close("close");
    AnalyticsBuilder().SetOutcome("close");
    Stack()->Swap(NewState<hud::FSNotificationPermissionPopup>(notifications::NotificationPermissionPopupContext::OutOfLives));
}

// The price and the lives are saved together, so that nobody pays for lives that never come; the ceremony only shows them.
void FSMoreLivesPopup::Refill() {
    account::GameAccount& account = m_services.accountService->Account();
    account::PlayerLivesService& lives = *m_services.playerLivesService;
    if (!lives.CanUseMoreLives()) return;  // the lives have come back by themselves
    if (!TryPayForRefill(account, lives)) return PushShop();
    AnalyticsBuilder().SetOutcome("refill_lives");

    const auto& context = account::RewardHandlingContext::PurchaseContext;
    const rewards::RewardItems refill{
        std::make_shared<account::InventoryItem>(account::InventoryTypeEnum::Lives, lives.GetNumberOfLivesToRefill())};
    rewards::GrantRewards(m_services, refill, context);
    lives.LogLastTimeLivesChanged(m_services.timeProvider->UtcNow());
    account.SaveOnDevice();
    Stack()->Swap(rewards::RewardFlowStateBuilder::Create(m_services, context, refill)
                      .OverrideTitleText("Header[Purchase_Succeeded]")
                      .HandlesInventoryRewarding(false)
                      .RequireTapToOpen(false)
                      .Build());
}

void FSMoreLivesPopup::PushShop() { Stack()->Push(NewState<shop::FSWorldShop>("MetaMoreLives_NotEnoughCurrency")); }

std::unique_ptr<framework::FlowView> FMMoreLivesPopup::CreateFlowView() { return std::make_unique<FVMoreLivesPopup>(*this); }
std::unique_ptr<framework::FlowView> FMNoMoreLivesPopupWorld::CreateFlowView() { return std::make_unique<FVNoMoreLivesPopupWorld>(*this); }

void FSNoMoreLivesPopupWorld::PushShop() { Stack()->Push(NewState<shop::FSWorldShop>("MetaNoMoreLives_NotEnoughCurrency")); }

}  // namespace match_scene
