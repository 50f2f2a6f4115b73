#include "game/shop/adverts/ad_lottery_popups.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/rewards/ceremonies/reward_flow_state_builder.h"
#include "game/shop/adverts/ad_lottery_service.h"
#include "game/shop/adverts/show_ad_flow.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/account/rewards/unseen_rewards.h"

namespace shop {

namespace {

const engine::Registered<FMAdLotteryPopup> s_adLotteryPopup;
const engine::Registered<FMAdLotteryCooldownPopup> s_adLotteryCooldownPopup;

constexpr const auto& k_lotteryContext = account::RewardHandlingContext::AdLotteryRewardContext;

class FVAdLotteryCooldownPopup : public world::FVWorldBase {
public:
    explicit FVAdLotteryCooldownPopup(FMAdLotteryCooldownPopup& mono) : FVWorldBase(mono), m_popup(mono) {}

protected:
    PreferencesList SharedUIPrefs() const override { return world::HideWorldHUDBehindFade(1, 2); }
    void StateEntry_Presenting() override {
        FVWorldBase::StateEntry_Presenting();
        ShowTimeLeft();
    }
    void StateUpdate_Interactive() override { ShowTimeLeft(); }

private:
    void ShowTimeLeft() {
        const engine::TimeSpan left = m_services->adLotteryService->NextAdReadyTime() - m_services->timeProvider->UtcNow();
        using Format = presentation::GameLocalisationService::GameTimeFormatType;
        m_popup.TimerText->SetText(m_services->localisationService->LocaliseTimeSpan(left, Format::ShortVariable));
    }

    FMAdLotteryCooldownPopup& m_popup;
};

}  // namespace

void FMAdLotteryPopup::Describe(engine::Fields& f) {
    FMPrizeWheel::Describe(f);
    f("WatchAdButton", WatchAdButton)("CloseButton", CloseButton);
}

std::unique_ptr<framework::FlowView> FMAdLotteryPopup::CreateFlowView() { return std::make_unique<FVAdLotteryPopup>(*this); }

FVAdLotteryPopup::FVAdLotteryPopup(FMAdLotteryPopup& mono) : FVPrizeWheel(mono), m_lottery(mono) { m_remainActiveInBackground = true; }

void FVAdLotteryPopup::SetState(FSAdLotteryPopup::StateEnum state) {
    using enum FSAdLotteryPopup::StateEnum;
    m_lottery.WatchAdButton->SetActive(state == WaitingForAdWatch);
    m_lottery.CloseButton->SetActive(state == WaitingForAdWatch);
    m_lottery.SpinButton->SetActive(state == WaitingForSpin);
}

FSAdLotteryPopup::FSAdLotteryPopup(world::WorldSceneServices& services)
    : Screen(services), m_settings(services.adLotteryService->Settings()) {}

void FSAdLotteryPopup::OnViewProvided() {
    FSWorldBase::OnViewProvided();
    world::TileRewards prizes;
    for (const auto& bundle : m_settings.Rewards.Items()) prizes.Add(bundle.Items().empty() ? nullptr : bundle.Items()[0]);
    View()->ShowPrizes(prizes);
    m_requestWatchAd = m_settings.AdWatchMode == AdWatchModeEnum::Automatic;
    SetState(m_requestWatchAd ? StateEnum::WatchingAd : StateEnum::WaitingForAdWatch);
}

void FSAdLotteryPopup::SetState(StateEnum state) {
    m_state = state;
    View()->SetState(state);
}

void FSAdLotteryPopup::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    // An advert that began by itself has come to nothing: the player may try again, or leave.
    if (m_state == StateEnum::WatchingAd && !m_requestWatchAd) SetState(StateEnum::WaitingForAdWatch);
}

void FSAdLotteryPopup::StateUpdate_Active() {
    if (std::exchange(m_requestWatchAd, false)) return WatchAd();
    if (m_state != StateEnum::Spun) return FSWorldBase::StateUpdate_Active();
    auto ceremony = rewards::RewardFlowStateBuilder::Create(m_services, k_lotteryContext, m_rewards);
    Stack()->Swap(ceremony.RequireTapToOpen(true).HandlesInventoryRewarding(false).Build());
}

auto FSAdLotteryPopup::ProcessMessage(const IFlowMessage& message) -> ProcessResult {
    const std::string text = message.AsString();
    if (m_state == StateEnum::WaitingForAdWatch && text == "WatchAd") {
        WatchAd();
    } else if (m_state == StateEnum::WaitingForAdWatch && text == "Close") {
        SetState(StateEnum::None);
        Stack()->Pop();
    } else if (m_state == StateEnum::WaitingForSpin && text == FMAdLotteryPopup::k_spinMessage) {
        Spin();
    } else {
        return FSWorldBase::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSAdLotteryPopup::WatchAd() {
    const auto onAdCompleted = [self = engine::Ref(this)](const std::string&, bool success) {
        if (success && self && self->m_state != StateEnum::None) self->Win();
    };
    Stack()->Push(NewState<FSShowAdFlowWorld>(AdPlacements::k_adLottery, onAdCompleted, AdWatchContexts::k_adLottery));
}

void FSAdLotteryPopup::Win() {
    SetState(StateEnum::WaitingForSpin);
    const auto drawn = m_settings.Rewards.TryGetRandomItem(m_services.stage->GetEngine().Random());
    if (!drawn) return;
    m_prize = m_settings.Rewards.IndexOf(*drawn);
    m_rewards = drawn->Items();
    m_services.rewardHandler->HandleRewards(m_rewards, k_lotteryContext);
    account::GameAccount& account = m_services.accountService->Account();
    // notes the prize as unseen: the board shows it if the game ends before the wheel has stopped
    account.Saved<account::UnseenRewards>().Note(k_lotteryContext.DeferredInventoryContext, m_rewards);
    account.SaveOnDevice();
}

void FSAdLotteryPopup::Spin() {
    SetState(StateEnum::Spinning);
    if (m_prize) {
        View()->Spin(*m_prize, {this, &FSAdLotteryPopup::OnSpinCompleted});
    } else {
        Stack()->Pop();
    }
}

void FMAdLotteryCooldownPopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("TimerText", TimerText);
}

std::unique_ptr<framework::FlowView> FMAdLotteryCooldownPopup::CreateFlowView() {
    return std::make_unique<FVAdLotteryCooldownPopup>(*this);
}

auto FSAdLotteryCooldownPopup::ProcessMessage(const IFlowMessage& message) -> ProcessResult {
    if (message.AsString() != "OK" && message.AsString() != "Close") return FSWorldBase::ProcessMessage(message);
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

}  // namespace shop
