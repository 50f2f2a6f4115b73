/*
 * Declares the scene part and the flow view of the popup in which the player pages through the
 * pictures. The view keeps just the selected number, the fetched images and a pending message;
 * progress and costs are read from the event's module whenever they are needed. The flow state
 * drives it through the public methods. The module counts pictures from 0 and the view from 1, so
 * InProgressIndex adds one to convert.
 */
#pragma once

#include "game/events/picture_reveal/picture_reveal_event.h"
#include "game/events/ui/titled_event_popup.h"

namespace hud {
class MessageDisplayer;
}

namespace presentation {
class AnimationFSMMono;
}

namespace events {

class MultiRewardDisplay;
class PictureRevealElement;

// The view works directly on the public references. The private ones are reached through the three
// setters, which keep objects that belong together in step.
class FMPictureRevealMainPopup : public FMTitledEventPopup {
public:
    static constexpr const char* k_casPath = "EVENTS/PICTUREREVEALEVENT/PictureRevealEventMainScreen.prefab";

    engine::Ref<events::PictureRevealElement> PictureRevealElement;
    engine::Ref<hud::MessageDisplayer> MessageDisplayer;
    engine::Ref<engine::Label> UnlockLabel, CompleteLabel, PictureCompleteLabel;

    engine::Ref<MultiRewardDisplay> GrandPrizeReward;
    engine::Ref<engine::SceneObject> GrandPrizeClaimedTick, GrandPrizeClaimedChestReward, GrandPrizeClaimedPouchReward;
    engine::Ref<MultiRewardDisplay> PictureReward;
    engine::Ref<engine::SceneObject> PictureRewardClaimedTick, PictureRewardPadlock;

    engine::Ref<presentation::AnimationFSMMono> PictureRevealRootAnimation, PictureRewardAnimation, PictureRewardTooltipAnimation;
    float RewardCeremonyLockTime = 0;  // how many seconds a completed picture is shown

    void SetEventCurrency(int tokens);
    void SetPictureIndexLabel(const std::string& text);
    void SetCompletedState(bool isCompleted);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<engine::Label> m_eventCurrencyLabel, m_pictureIndexLabel;
    engine::Ref<engine::SceneObject> m_rewardRoot, m_completedRoot, m_currencyRoot;
};

// Shows one picture at a time with its reward. Here pictures count from 1.
class FVPictureRevealMainPopup : public FVTitledEventPopup<PictureRevealEvent> {
public:
    explicit FVPictureRevealMainPopup(FMPictureRevealMainPopup& mono) : FVTitledEventPopup(mono), m_popupMono(mono) {
        // Keeps the popup active while another, such as the info popup, lies on top of it.
        // StateEntry_Backgrounded therefore hides the particle effect explicitly.
        m_remainActiveInBackground = true;
    }

    // Counts from 1, unlike the module's method of the same name. It is the picture on display,
    // which needn't be the one in progress.
    int CurrentPictureIndex() const { return m_currentPictureIndex; }
    // Goes to another picture; behind the last comes the first.
    void UpdateSelectedPictureIndex(int delta);

    void HideCoverAtIndex(int index);
    // The text depends on whether the last chance is running and some other cover is still
    // affordable.
    void ShowNotEnoughCurrencyMessage();
    // Shows the message about the last chance as soon as the popup is interactive.
    void ScheduleLastChanceMessage() { m_shouldShowLastChanceMessage = true; }

    void PlayRewardClaimAnimations(bool currentPictureIsLast);
    float RewardCeremonyLockTime() const { return m_popupMono.RewardCeremonyLockTime; }

protected:
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override;
    void StateEntry_Backgrounded() override;
    void StateEntry_Dismissing() override;
    void StateExit_Dismissing() override;

private:
    // Fetched from the event at each call, so the view holds no progress of its own that could
    // become outdated.
    PictureRevealModule& Rules() const { return m_event->PictureRevealModule(); }
    // The picture whose covers are being bought; one behind the last when all are complete.
    int InProgressIndex() const { return Rules().CurrentPictureIndex() + 1; }

    void UpdateEventCurrencyLabel() { m_popupMono.SetEventCurrency(m_event->GetEventCurrency()); }
    void UpdateGrandPrizeDisplay();
    void ShowSelectedPicture();
    void UpdateHiddenPictureElement();
    void UpdatePictureRewardForSelectedIndex();

    FMPictureRevealMainPopup& m_popupMono;
    // A start value until presenting selects the picture. From then on it stays between 1 and the
    // number of pictures, provided there is at least one.
    int m_currentPictureIndex = 1;
    // Set by ScheduleLastChanceMessage and cleared by the first interactive update that displays
    // the message.
    bool m_shouldShowLastChanceMessage = false;
    // Keyed by the picture's number from 1. Filled when an unlocked picture is first shown and
    // emptied when the dismissal ends.
    engine::OrderedMap<int, std::shared_ptr<engine::Sprite>> m_hiddenImageCache;
};

}  // namespace events
