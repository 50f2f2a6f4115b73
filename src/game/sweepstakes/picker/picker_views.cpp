#include "game/sweepstakes/picker/picker_views.h"

#include <cmath>

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"
#include "game/analytics/promo_play/promo_play_analytics_manager.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "game/rewards/streams/inventory_stream_service.h"
#include "game/sweepstakes/play_rewards.h"
#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/screens/sticker_board.h"
#include "game/sweepstakes/screens/sweep_stakes_messages.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/foundation/utils/list_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"

namespace sweepstakes {

static const engine::Registered<FMSweepStakesCardPicker> s_cardPicker;
static const engine::Registered<FMSweepStakesChestPicker> s_chestPicker;

static constexpr float k_secondsToSeeThatNothingIsWon = 2;  // as long as a lost card stays, since no ceremony follows

void FMSweepStakesPickerMiniGame::Describe(engine::Fields& f) {
    FMShopScreen::Describe(f);
    f("Picker", Picker)("SuccessDismissDelaySeconds", SuccessDismissDelaySeconds)("EnterDismissingState", EnterDismissingState);
}

BaseFVSweepStakesCardPicker::BaseFVSweepStakesCardPicker(FMSweepStakesPickerMiniGame& mono)
    : FVAnimatedArbitratedUI(mono), m_pickerMono(mono) {
    m_remainActiveInBackground = true;
    SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnEntry);
}

float BaseFVSweepStakesCardPicker::Delta() const { return m_pickerMono.GetEngine().Time().Delta(); }

void BaseFVSweepStakesCardPicker::StateFirstEntry_Presenting() {
    m_cardPickerView.emplace(*m_pickerMono.Picker, *m_services->sweepStakeService);
    m_cardPickerView->RewardReceived.Add(this, &BaseFVSweepStakesCardPicker::HandleRewardReceived);
    m_cardPickerView->StateChanged().Add(this, &BaseFVSweepStakesCardPicker::OnCardPickerStateChanged);
    m_cardPickerView->CardPickerEntryStateChanged.Add(this, &BaseFVSweepStakesCardPicker::OnCardPickerEntryStateChanged);
}

void BaseFVSweepStakesCardPicker::StateEntry_Presenting() {
    FVAnimatedArbitratedUI::StateEntry_Presenting();
    m_pendingFlowStateMessage = nullptr;
    m_isCardFinished = false;
    m_dismissDelaySeconds = 0;
    SetObjectActive(true);
    m_cardPickerView->Reset();
    m_cardPickerView->Init(m_eventCardState);
}

void BaseFVSweepStakesCardPicker::StateUpdate_Interactive() {
    // Only a finished card is waited for: a slot whose request has failed never finishes opening.
    const bool isStillShowing = m_isCardFinished && (IsCelebrating() || m_cardPickerView->IsRevealing());
    if (m_pendingFlowStateMessage && !isStillShowing) SendMessageToParentFlowState(std::exchange(m_pendingFlowStateMessage, nullptr));
}

void BaseFVSweepStakesCardPicker::HandleRewardReceived(const std::optional<promo_play::PlayReward>& reward) {
    const inventory::ItemPtr item = reward ? PlayRewardConverter::Convert(*reward) : nullptr;
    if (dynamic_cast<const account::IInventoryItem*>(item.get())) {
        m_services->rewardHandler->TryHandleReward(item, account::RewardHandlingContext::SweepStakeEventContext);
        m_services->accountService->Account().SaveEverywhere();
    }
    m_pendingFlowStateMessage = std::make_shared<FISweepStakePickerRewardMessage>(item);
    m_isCardFinished = true;
    m_dismissDelaySeconds = reward ? m_pickerMono.SuccessDismissDelaySeconds : k_secondsToSeeThatNothingIsWon;
}

void BaseFVSweepStakesCardPicker::OnCardPickerStateChanged(presentation::ICardPickerView::StateEnum state) {
    if (state != presentation::ICardPickerView::StateEnum::Lost) return;
    // A successful request whose answer was of no use counts as a failure, too.
    const promo_play::RequestResult result = m_cardPickerView->LastRequestResult();
    m_pendingFlowStateMessage = std::make_shared<FISweepStakeEndPointFailMessage>(
        result == promo_play::RequestResult::Success ? promo_play::RequestResult::FailedInvalidState : result);
}

void BaseFVSweepStakesCardPicker::StateEntry_Dismissing() {
    const SweepStakeService& sweepstakes = *m_services->sweepStakeService;
    Log(sweepstakes.Logger(), "Elapsed reveal times (seconds): {}",
        sweepstakes.PromoPlayAnalyticsManager().SweepStakesMetricsRecorder.ElapsedCardRevealTimesToString());
    m_pickerMono.Picker->SetInteractability(false);
    m_pickerMono.EnterDismissingState.Raise();
    TryDismissSharedUI(framework::SharedUIDismissType::DismissOnEntry);
    m_sequence = DismissSequence();
}

// A finished card stays for a moment.
engine::Routine BaseFVSweepStakesCardPicker::DismissSequence() {
    for (float wait = m_dismissDelaySeconds; wait > 0; wait -= Delta()) co_yield engine::k_nextFrame;
    GoToAnimation(DismissAnimName());
    while (IsAnimating() || SharedUIAnimator().IsPlaying()) co_yield engine::k_nextFrame;
}

void FMSweepStakesCardPicker::Describe(engine::Fields& f) {
    FMSweepStakesPickerMiniGame::Describe(f);
    f("Prompt", Prompt)("CollectibleTemplate", CollectibleTemplate)("CollectibleViewLayout", CollectibleViewLayout);
    f("IdleAnimationGapSeconds", IdleAnimationGapSeconds);
}

std::unique_ptr<framework::FlowView> FMSweepStakesCardPicker::CreateFlowView() { return std::make_unique<FVSweepStakesCardPicker>(*this); }

void FVSweepStakesCardPicker::StateEntry_Presenting() {
    BaseFVSweepStakesCardPicker::StateEntry_Presenting();
    m_mono.Prompt->LocaliseWithKey("Info[Sweepstake_Scratch]");
    engine::List<promo_play::PlayReward> symbols = m_eventCardState.EventCardConfig.PossibleRevealables;
    foundation::ListUtils::Shuffle(symbols, m_mono.GetEngine().Random());
    for (const promo_play::PlayReward& symbol : symbols) {
        engine::SceneObject& target = m_services->stage->Create(*m_mono.CollectibleTemplate, m_mono.CollectibleViewLayout.Get());
        m_collectibleViews.push_back(std::make_unique<SweepStakeCollectibleView>(*target.Find<SweepStakeCollectibleMono>(), symbol,
                                                                                 m_eventCardState, m_cardPickerView->SpriteOf(symbol)));
    }
}

void FVSweepStakesCardPicker::OnCardPickerEntryStateChanged(presentation::CardPickerEntryView&, const promo_play::EventCardState& card) {
    for (const auto& view : m_collectibleViews) view->Refresh(card);
    if (!IsCelebrating()) return;
    for (const auto& view : m_collectibleViews) {
        if (view->CurrentState() != SweepStakeCollectibleView::StateEnum::Rewarding) view->Darken();
    }
}

void FVSweepStakesCardPicker::HandleRewardReceived(const std::optional<promo_play::PlayReward>& reward) {
    BaseFVSweepStakesCardPicker::HandleRewardReceived(reward);
    if (!reward) m_mono.Prompt->LocaliseWithKey("Info[Sweepstake_NothingWon]");
}

bool FVSweepStakesCardPicker::IsCelebrating() const {
    return std::ranges::any_of(m_collectibleViews,
                               [](const auto& view) { return view->CurrentState() == SweepStakeCollectibleView::StateEnum::Rewarding; });
}

void FVSweepStakesCardPicker::StateUpdate_Interactive() {
    const double wholeSeconds = std::floor(m_mono.GetEngine().Time().Now());
    if (std::fmod(wholeSeconds, m_mono.IdleAnimationGapSeconds) == 0 && !IsAnimating()) GoToAnimation("Idle");
    m_cardPickerView->Update(Delta());
    for (const auto& view : m_collectibleViews) view->Update(Delta());
    BaseFVSweepStakesCardPicker::StateUpdate_Interactive();
}

void FVSweepStakesCardPicker::StateExit_Dismissing() {
    for (const auto& view : std::exchange(m_collectibleViews, {})) view->Destroy();
    BaseFVSweepStakesCardPicker::StateExit_Dismissing();
}

void FMSweepStakesChestPicker::Describe(engine::Fields& f) {
    FMSweepStakesPickerMiniGame::Describe(f);
    f("SweepStakeBoardTileProvider", SweepStakeBoardTileProvider)("RewardStreamSettings", RewardStreamSettings);
}

std::unique_ptr<framework::FlowView> FMSweepStakesChestPicker::CreateFlowView() {
    return std::make_unique<FVSweepStakesChestPicker>(*this);
}

void FVSweepStakesChestPicker::StateEntry_Presenting() {
    m_selectedEntryView = nullptr;
    m_sticker = nullptr;
    BaseFVSweepStakesCardPicker::StateEntry_Presenting();
    for (int i = 0; presentation::CardPickerEntryView * chest : m_cardPickerView->Entries()) {
        chest->Mono().Object().SetSiblingIndex(i++);
        if (chest->CurrentState() == presentation::CardPickerEntryView::StateEnum::Normal)
            chest->Mono().Animation()->Sample(SweepStakeCardPickerMono::k_hideRewardClip, 0);
    }
}

void FVSweepStakesChestPicker::StateUpdate_Presenting() {
    m_cardPickerView->Update(Delta());
    BaseFVSweepStakesCardPicker::StateUpdate_Presenting();
}

void FVSweepStakesChestPicker::OnCardPickerEntryStateChanged(presentation::CardPickerEntryView& entry,
                                                             const promo_play::EventCardState& card) {
    if (card.EventCardConfig.PossibleRevealables.empty()) return;
    m_selectedEntryView = entry;
    if (const SpritePtr sprite = m_cardPickerView->SpriteOf(card.EventCardConfig.PossibleRevealables.front()))
        entry.Mono().SetFrontImageSprite(sprite);
}

engine::Routine FVSweepStakesChestPicker::DismissSequence() {
    rewards::InventoryStreamService& streams = *m_services->inventoryStreamService;
    engine::Routine dismissal = BaseFVSweepStakesCardPicker::DismissSequence();
    while (dismissal.Step() && m_mono.GetAnimationFSMMono()->GetCurrentState() != DismissAnimName()) co_yield engine::k_nextFrame;
    if (m_sticker && m_selectedEntryView) {
        streams.TryAddInventoryStream(m_selectedEntryView->Mono().FrontImagePosition(), *m_sticker, *m_mono.SweepStakeBoardTileProvider,
                                      *m_mono.RewardStreamSettings, {this, &FVSweepStakesChestPicker::OnStickerLanded});
    }
    while (dismissal.Step() || streams.NumberActiveStreamSequences() > 0) co_yield engine::k_nextFrame;
}

}  // namespace sweepstakes
