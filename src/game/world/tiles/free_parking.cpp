#include "game/world/tiles/free_parking.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/draw/text/text_renderer.h"
#include "game/framework/world_scene_services.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "game/world/prizes/tile_rewards.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/board/rewards/free_parking_service.h"
#include "rules/board/runtime/board_service.h"

namespace world {
namespace {

const engine::Registered<FreeParkingUIPinMono> s_freeParkingPin;
const engine::Registered<FreeParkingCollectionMono> s_freeParkingCollection;
const engine::Registered<FMFreeParkingPopup> s_freeParkingPopup;

}  // namespace

void FreeParkingUIPinMono::Describe(engine::Fields& f) { f("BalanceText", m_balanceText); }

void FreeParkingUIPinMono::SetPot(board::FreeParkingService& pot) {
    pot.OnBalanceChangedEvent.Add(this, &FreeParkingUIPinMono::ShowBalance);
    ShowBalance(pot.GetFreeParkingRewardAmount());
}

void FreeParkingUIPinMono::ShowBalance(int amount) { m_balanceText->SetText(std::to_string(amount)); }

void FreeParkingCollectionMono::Describe(engine::Fields& f) { f("AnimationFSMMono", m_animationFSMMono)("BalanceText", m_balanceText); }

void FreeParkingCollectionMono::SetBalance(int balance) {
    m_balance = balance;
    m_balanceText->SetText(fmt::format("<sprite name=MoneyGlyph> {}", balance));
}

void FreeParkingCollectionMono::PlayAnim(const char* state) {
    if (m_animationFSMMono->GetCurrentState() != state) m_animationFSMMono->GoToState(state);
}

void FreeParkingCollectionMono::StopAllAnims() {
    m_animationFSMMono->SkipCurrentState();
    m_animationFSMMono->Stop();
}

void FMFreeParkingPopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("Pot", Pot)("CurrencyStreamSettingsProvider", CurrencyStreamSettingsProvider)("FreeParkingCollectionMono", FreeParkingCollectionMono);
}

std::unique_ptr<framework::FlowView> FMFreeParkingPopup::CreateFlowView() { return std::make_unique<FVFreeParkingPopup>(*this); }

FVPotPopupBase::PreferencesList FVPotPopupBase::SharedUIPrefs() const {
    using enum framework::WorldHUDTypes;
    return presentation::SharedUIService<framework::WorldHUDTypes>::Manager::All(1, false,
                                                                                 {{BackgroundFade, 2, true}, {Currency, 2, true}});
}

void FVFreeParkingPopup::Init(engine::Listener<> onCeremonyCompleted) {
    m_popup.FreeParkingCollectionMono->SetBalance(m_services->freeParkingService->GetFreeParkingRewardAmount());
    m_ceremony = PayOut(onCeremonyCompleted);
}

engine::Routine FVFreeParkingPopup::PayOut(engine::Listener<> onCeremonyCompleted) {
    const account::RewardContextProvider& context = account::RewardHandlingContext::FreeParkingContext;
    board::FreeParkingService& pot = *m_services->freeParkingService;
    m_popup.FreeParkingCollectionMono->PlayCollectingAnim();

    const TileRewards money{std::make_shared<account::InventoryItem>(account::InventoryTypeEnum::Money, pot.GetFreeParkingRewardAmount())};
    if (m_services->rewardHandler->HandleRewards(money, context).empty()) {
        pot.SetFreeParkingRewardAmount(0);
        m_services->accountService->Account().SaveOnDevice();
        m_services->boardService->BoardPresenter()
            .GetTile(board::BoardUtils::k_freeParkingTileIndex)
            ->Trigger(board::Behaviours::CollectFreeParking);

        const engine::Listener<account::InventoryTypeEnum, int> onLanded{this, &FVFreeParkingPopup::OnCoinLanded};
        const TileRewardFlight flight{
            money, context.DeferredInventoryContext, {m_popup.Pot}, m_popup.CurrencyStreamSettingsProvider, onLanded};
        co_yield FlyTileRewards(*m_services, flight);
    }

    m_popup.FreeParkingCollectionMono->StopAllAnims();
    co_yield foundation::RoutineUtils::Wait(m_popup, k_pauseSeconds);
    onCeremonyCompleted();
}

engine::Routine FVFreeParkingPopup::DismissSequence() {
    co_yield std::move(m_ceremony);
    GoToAnimation(DismissAnimName());
    co_yield FVPotPopupBase::DismissSequence();
}

void FSFreeParkingPopup::OnViewProvided() {
    FSWorldBase::OnViewProvided();
    View()->Init({this, &FSFreeParkingPopup::OnCeremonyCompleted});
}

void FSFreeParkingPopup::StateUpdate_Active() {
    if (m_requestClose) {
        Stack()->Pop();
    } else {
        FSWorldBase::StateUpdate_Active();
    }
}

}  // namespace world
