#pragma once

#include "engine/base/routine.h"
#include "engine/base/task.h"
#include "game/sweepstakes/theme/sweep_stake_view_theme_painter.h"
#include "kit/presentation/card_picker/card_picker_mono.h"
#include "kit/presentation/card_picker/card_picker_view.h"
#include "services/promo_play/event_card.h"
#include "services/promo_play/request_result.h"

namespace rewards {
class InventoryItemSpriteAtlas;
}

namespace engine {
class Animator;
}

namespace sweepstakes {

class SweepStakeService;

// The slots of a card, in their order.
class SweepStakeCardPickerMono : public presentation::CardPickerMono {
public:
    static constexpr const char* k_fadeOutClip = "FadeOut";
    static constexpr const char* k_hideRewardClip = "SweepstakesChestPickerHideReward";

    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Ref<engine::Animator> TappingFinger;
    engine::Ref<engine::SceneObject> BusyMarker;                           // shown on the slot whose answer takes long
    float DelayBetweenTappingFingerAppearance = 0, ChestCloseStagger = 0;  // seconds

    // The following Play functions are called by animation clips.
    void PlayHideAnimationForEntriesWithException(int index) { PlayAnimationForEntriesWithExceptionEvent.Raise(k_fadeOutClip, index, 0); }
    void PlayHideRewardsAnimationOnAllEntries() {
        PlayAnimationForEntriesWithExceptionEvent.Raise(k_hideRewardClip, -1, ChestCloseStagger);
    }
    // Listeners hear the clip, the slot that is left out, and the seconds from one slot to the next.
    engine::Listeners<const char*, int, float> PlayAnimationForEntriesWithExceptionEvent;

    void Describe(engine::Fields& f) override;
};

struct SweepStakeCardPickerEntryPackage : presentation::ICardPickerEntryPackage {
    explicit SweepStakeCardPickerEntryPackage(int index) : Index(index) {}

    const int Index;  // from 1, as the partner counts
};

// A card that the partner deals. A slot begins to open when it is touched and gets its symbol with the answer; only the partner
// says whether the card is won. Lost means that a request has failed.
class SweepStakeCardPickerView : public presentation::CardPickerView {
public:
    SweepStakeCardPickerView(SweepStakeCardPickerMono& mono, SweepStakeService& sweepstakes);

    // Shows a card. Call it after a reset.
    void Init(const promo_play::EventCardState& card);
    // Moves the hint and the slots' clips on.
    void Update(float seconds);

    // Raised when a slot has got its symbol.
    engine::Listeners<presentation::CardPickerEntryView&, const promo_play::EventCardState&> CardPickerEntryStateChanged;
    // Raised when the card is finished; the reward is none when it has won nothing.
    engine::Listeners<const std::optional<promo_play::PlayReward>&> RewardReceived;
    promo_play::RequestResult LastRequestResult() const { return m_lastRequestResult; }

    // The picture of a symbol. Tickets look as the event has them. None for what the game doesn't know.
    SpritePtr SpriteOf(const promo_play::PlayReward& symbol) const;
    using CardPickerView::Entries;

protected:
    void OnCardEnteredRevealingState(presentation::CardPickerEntryView& entry) override { PerformScratch(&entry); }
    void OnEnterLostState() override { m_pickerMono.SetInteractability(false); }

private:
    engine::Task<> PerformScratch(presentation::CardPickerEntryView* entry);
    // Shows a slot's symbol; false when the answer has none for the slot.
    bool ShowScratch(presentation::CardPickerEntryView& entry, int slot, const promo_play::ScratchResult& scratch);
    void ShowSymbol(presentation::CardPickerEntryView& entry, const promo_play::PlayReward& symbol) const;
    void UpdateTapHint(float seconds);
    void OnPlayAnimationForEntries(const char* clip, int exceptedIndex, float stagger);
    engine::Routine PlayAnimationOnEntriesStaggered(const char* clip, int exceptedIndex, float stagger);
    std::vector<float>& RevealTimes() const;

    SweepStakeCardPickerMono& m_pickerMono;
    SweepStakeService& m_sweepStakeService;
    promo_play::RequestResult m_lastRequestResult{};
    engine::Routine m_staggeredAnimations;
    bool m_isTapAnimationRunning = false;
    float m_currentTapAnimationTime = 0, m_totalTapAnimationsDuration = 0;
};

}  // namespace sweepstakes
