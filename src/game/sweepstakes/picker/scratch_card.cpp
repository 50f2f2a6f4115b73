#include "game/sweepstakes/picker/scratch_card.h"

#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/analytics/promo_play/promo_play_analytics_manager.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/sweepstakes/play_rewards.h"
#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/utils/list_utils.h"
#include "kit/presentation/animation/animation_utils.h"

namespace sweepstakes {

using presentation::CardPickerEntryView;

static const engine::Registered<SweepStakeCardPickerMono> s_cardPickerMono;

void SweepStakeCardPickerMono::Describe(engine::Fields& f) {
    using Self = SweepStakeCardPickerMono;
    CardPickerMono::Describe(f);
    f("InventoryAtlas", InventoryAtlas)("TappingFinger", TappingFinger)("BusyMarker", BusyMarker);
    f("DelayBetweenTappingFingerAppearance", DelayBetweenTappingFingerAppearance)("ChestCloseStagger", ChestCloseStagger);
    f("PlayHideAnimationForEntriesWithException", &Self::PlayHideAnimationForEntriesWithException);
    f("PlayHideRewardsAnimationOnAllEntries", &Self::PlayHideRewardsAnimationOnAllEntries);
}

SweepStakeCardPickerView::SweepStakeCardPickerView(SweepStakeCardPickerMono& mono, SweepStakeService& sweepstakes)
    : CardPickerView(mono), m_pickerMono(mono), m_sweepStakeService(sweepstakes) {
    RevealTimes().clear();
    EntryList entries;
    for (const auto& entry : mono.Entries()) {
        entry->SetPackage(std::make_shared<SweepStakeCardPickerEntryPackage>(entries.Count() + 1));
        entries.Add(entry.get());
    }
    SetEntries(entries);
    mono.PlayAnimationForEntriesWithExceptionEvent.Clear();
    mono.PlayAnimationForEntriesWithExceptionEvent.Add(this, &SweepStakeCardPickerView::OnPlayAnimationForEntries);
}

std::vector<float>& SweepStakeCardPickerView::RevealTimes() const {
    return m_sweepStakeService.PromoPlayAnalyticsManager().SweepStakesMetricsRecorder.ElapsedCardRevealTimes;
}

SpritePtr SweepStakeCardPickerView::SpriteOf(const promo_play::PlayReward& symbol) const {
    const std::string identifier = PlayRewardUtils::ToClientRewardIdentifier(symbol);
    const auto theme = ThemeOf(m_sweepStakeService.SweepStakesEventProvider().TryGetActiveCachedCompositeEvent());
    const SpritePtr token = theme && identifier == "SweepStakeCurrency" ? theme->TryGetTokenImage() : nullptr;
    return token ? token : m_pickerMono.InventoryAtlas->TryGetSprite(identifier);
}

void SweepStakeCardPickerView::ShowSymbol(CardPickerEntryView& entry, const promo_play::PlayReward& symbol) const {
    if (const SpritePtr sprite = SpriteOf(symbol)) {
        entry.Mono().SetFrontImageSprite(sprite);
    } else {
        entry.Mono().HideFrontImageSprite();
    }
}

void SweepStakeCardPickerView::Init(const promo_play::EventCardState& card) {
    m_staggeredAnimations = {};
    m_lastRequestResult = promo_play::RequestResult::None;
    m_pickerMono.SetInteractability(true);

    engine::Engine& engine = m_pickerMono.GetEngine();
    const auto decoys = SweepStakeEventPossibleRewardsProvider::PossibleRewards(
        card, Entries().Count(), foundation::EngineResourceLoader(engine.GetAssets()), engine.Random());
    for (int i = 0; CardPickerEntryView * entry : Entries()) {
        entry->Mono().ResetAnimation(SweepStakeCardPickerMono::k_fadeOutClip);
        if (const promo_play::PlayReward* const revealed = card.RevealedSlots.Find(i + 1)) {
            Log(m_sweepStakeService.Logger(), "initialising card picker slot <color=green>{} as already revealed</color>", i);
            entry->RevealImmediate();
            ShowSymbol(*entry, *revealed);
        } else {
            Log(m_sweepStakeService.Logger(), "initialising card picker slot <color=red>{} as not yet revealed</color>", i);
            if (const auto decoy = foundation::ListUtils::TryGetElement(decoys, i)) ShowSymbol(*entry, *decoy);
            entry->Mono().ResetAnimation(entry->Mono().RevealAnimationName());  // hides the symbol, as only clips may show a decoy
        }
        ++i;
    }

    m_totalTapAnimationsDuration =
        presentation::AnimationUtils::GetTotalDurationOfClips(*m_pickerMono.TappingFinger, {"Tap", "TapsExit", "TapsEnter"});
    m_currentTapAnimationTime = m_totalTapAnimationsDuration;
    m_pickerMono.TappingFinger->ResetAllTriggers();
    m_isTapAnimationRunning = true;
}

void SweepStakeCardPickerView::Update(float seconds) {
    m_staggeredAnimations.Step();
    if (m_isTapAnimationRunning) UpdateTapHint(seconds);
}

void SweepStakeCardPickerView::UpdateTapHint(float seconds) {
    engine::Animator& finger = *m_pickerMono.TappingFinger;
    const float before = std::exchange(m_currentTapAnimationTime, m_currentTapAnimationTime + seconds);
    if (before <= m_totalTapAnimationsDuration && m_currentTapAnimationTime > m_totalTapAnimationsDuration) finger.SetTrigger("Hidden");

    const float period = m_totalTapAnimationsDuration + m_pickerMono.DelayBetweenTappingFingerAppearance;
    if (m_currentTapAnimationTime <= period) return;
    m_currentTapAnimationTime -= period;
    const auto isCovered = [](const CardPickerEntryView* entry) { return entry->CurrentState() == CardPickerEntryView::StateEnum::Normal; };
    if (const auto entry = foundation::ListUtils::PickRandomWithPredicate(Entries(), isCovered, m_pickerMono.GetEngine().Random())) {
        finger.Object().SetPosition((*entry)->Mono().Object().Position());
        finger.SetTrigger("Tap");
    }
}

void SweepStakeCardPickerView::OnPlayAnimationForEntries(const char* clip, int exceptedIndex, float stagger) {
    m_staggeredAnimations = PlayAnimationOnEntriesStaggered(clip, exceptedIndex, stagger);
    m_staggeredAnimations.Step();
}

// Plays a clip on one slot after the other. Slots that are open stay as they are.
engine::Routine SweepStakeCardPickerView::PlayAnimationOnEntriesStaggered(const char* clip, int exceptedIndex, float stagger) {
    float wait = 0;
    for (int i = 0; CardPickerEntryView * entry : Entries()) {
        if (i++ == exceptedIndex) continue;
        for (; wait > 0; wait -= m_pickerMono.GetEngine().Time().Delta()) co_yield engine::k_nextFrame;
        if (entry->CurrentState() == CardPickerEntryView::StateEnum::Normal) entry->Mono().Animation()->Play(clip);
        wait += stagger;
    }
}

engine::Task<> SweepStakeCardPickerView::PerformScratch(CardPickerEntryView* entry) {
    const engine::FrameTime& time = m_pickerMono.GetEngine().Time();
    const double startTime = time.RealNow();
    m_pickerMono.TappingFinger->SetTrigger("Hidden");
    m_isTapAnimationRunning = false;

    const int slot = entry->TryGetPackage<SweepStakeCardPickerEntryPackage>()->Index;
    m_pickerMono.SetInteractability(false);
    const auto answer = m_sweepStakeService.PromotionalPlayService().TryScratch(slot);
    co_await engine::WhenAny(answer, engine::GameSeconds(0.3f));
    m_pickerMono.BusyMarker->SetPosition(entry->Mono().Object().Position());
    m_pickerMono.BusyMarker->SetActive(!answer.IsCompleted());
    const auto [result, scratch] = co_await answer;
    m_pickerMono.BusyMarker->SetActive(false);
    m_pickerMono.SetInteractability(true);
    m_lastRequestResult = result;
    if (result != promo_play::RequestResult::Success || !scratch || !ShowScratch(*entry, slot, *scratch)) {
        ChangeState(StateEnum::Lost);
        co_return;
    }

    if (scratch->Result != promo_play::ScratchResultType::Success) {
        RewardReceived.Raise(scratch->Result == promo_play::ScratchResultType::Reward ? scratch->Reward : std::nullopt);
        ChangeState(StateEnum::Winning);
        ChangeState(StateEnum::Win);
    }
    while (entry->Mono().IsAnimationPlaying()) co_await engine::NextFrame();
    if (entry->CurrentState() != CardPickerEntryView::StateEnum::Normal) entry->RevealImmediate();
    RevealTimes().push_back(static_cast<float>(time.RealNow() - startTime));
}

bool SweepStakeCardPickerView::ShowScratch(CardPickerEntryView& entry, int slot, const promo_play::ScratchResult& scratch) {
    using enum promo_play::ScratchResultType;
    const auto type = engine::EnumName(scratch.Result);
    if (scratch.Result != Success && scratch.Result != Reward && scratch.Result != NoReward) {
        foundation::LogUtils::ErrorLog(
            fmt::format("PerformScratch - Failed to get valid scratch result. scratchResult = {}, attempted to scratch slot {}", type,
                        slot),
            /*withoutException*/ true);
        return false;
    }
    const promo_play::PlayReward* const symbol = scratch.EventCardState ? scratch.EventCardState->RevealedSlots.Find(slot) : nullptr;
    if (!symbol) {
        foundation::LogUtils::ErrorLog(fmt::format("PerformScratch - Scratch result {} but invalid slot index {}", type, slot),
                                       /*withoutException*/ true);
        return scratch.Result == Reward;  // the prize is the player's all the same
    }

    using Converter = SweepStakeRewardIdentifierConverter;
    if (!Converter::TryConvertBackendIdentifierToClientIdentifier(symbol->rewardType) ||
        !Converter::TryConvertBackendIdentifierToClientIdentifier(symbol->id)) {
        LogWarning(m_sweepStakeService.Logger(),
                   "PerformScratch - Scratch result {} with a valid slot index {} but the client doesn't recognise the card content {}.",
                   type, slot, symbol->rewardType);
    }
    if (!SpriteOf(*symbol)) {
        foundation::LogUtils::ErrorLog("PerformScratch - could not find sprite matching scratched item " +
                                           PlayRewardUtils::ToClientRewardIdentifier(*symbol) + " in atlas",
                                       /*withoutException*/ true);
    }
    ShowSymbol(entry, *symbol);
    if (!entry.Mono().IsAnimationPlaying()) entry.Mono().PlayRevealAnimation();
    CardPickerEntryStateChanged.Raise(entry, *scratch.EventCardState);
    return true;
}

}  // namespace sweepstakes
