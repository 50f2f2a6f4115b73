/*
 * Fills and refreshes the popup that shows one picture with its covers and reward. The scene part
 * holds the labels, reward displays and animations, and the flow view decides from the event's
 * modules what they show. Presenting sets the texts, resets the animations and selects the picture
 * in progress; later paging goes through ShowSelectedPicture, which refreshes the number, the
 * picture and the reward together. Spending tokens and claiming rewards is left to the flow state,
 * which tells the view what to hide or play.
 */
#include "game/events/picture_reveal/picture_reveal_main_popup_view.h"

#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "game/events/picture_reveal/picture_reveal_covers.h"
#include "game/events/ui/multi_reward_display.h"
#include "game/hud/medallions/medallion_input.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/events/reward_items.h"

namespace events {

static const engine::Registered<FMPictureRevealMainPopup> s_pictureRevealMainPopup;

// Played for a picture that is still locked. The state below it serves both the picture in
// progress and the completed ones.
static constexpr const char* k_pictureUpdatedAnimation = "Bounce";
static constexpr const char* k_unlockedPictureUpdatedAnimation = "BounceUnlocked";
static constexpr const char* k_rewardIdleAnimation = "Idle";
static constexpr const char* k_rewardClaimAnimation = "Activate";

void FMPictureRevealMainPopup::Describe(engine::Fields& f) {
    FMTitledEventPopup::Describe(f);
    f("PictureRevealElement", PictureRevealElement)("MessageDisplayer", MessageDisplayer);
    f("UnlockLabel", UnlockLabel)("CompleteLabel", CompleteLabel)("PictureCompleteLabel", PictureCompleteLabel);
    f("EventCurrencyLabel", m_eventCurrencyLabel)("PictureIndexLabel", m_pictureIndexLabel);
    f("GrandPrizeReward", GrandPrizeReward)("GrandPrizeClaimedTick", GrandPrizeClaimedTick);
    f("GrandPrizeClaimedChestReward", GrandPrizeClaimedChestReward)("GrandPrizeClaimedPouchReward", GrandPrizeClaimedPouchReward);
    f("PictureReward", PictureReward)("PictureRewardClaimedTick", PictureRewardClaimedTick)("PictureRewardPadlock", PictureRewardPadlock);
    f("RewardRoot", m_rewardRoot)("CompletedRoot", m_completedRoot)("CurrencyRoot", m_currencyRoot);
    f("PictureRevealRootAnimation", PictureRevealRootAnimation)("PictureRewardAnimation", PictureRewardAnimation);
    f("PictureRewardTooltipAnimation", PictureRewardTooltipAnimation)("RewardCeremonyLockTime", RewardCeremonyLockTime);
}

std::unique_ptr<framework::FlowView> FMPictureRevealMainPopup::CreateFlowView() {
    return std::make_unique<FVPictureRevealMainPopup>(*this);
}

void FMPictureRevealMainPopup::SetEventCurrency(int tokens) { m_eventCurrencyLabel->SetText(std::to_string(tokens)); }

void FMPictureRevealMainPopup::SetPictureIndexLabel(const std::string& text) { m_pictureIndexLabel->SetText(text); }

// The reward and token parts are visible exactly when the completed part isn't, so the three are
// switched together here and nowhere else in the view.
void FMPictureRevealMainPopup::SetCompletedState(bool isCompleted) {
    m_rewardRoot->SetActive(!isCompleted);
    m_currencyRoot->SetActive(!isCompleted);
    m_completedRoot->SetActive(isCompleted);
}

void FVPictureRevealMainPopup::StateEntry_Presenting() {
    FVTitledEventPopup::StateEntry_Presenting();
    const PictureRevealEventComponentProxy& texts = m_event->ComponentProxyEvent();
    m_popupMono.CompleteLabel->SetText(texts.EventCompleteLabel());
    m_popupMono.UnlockLabel->SetText(texts.UnlockLabel());
    m_popupMono.PictureCompleteLabel->SetText(texts.PicCompleteLabel());
    UpdateEventCurrencyLabel();
    // Marks the new tokens as seen: the popup shows them, also to a player who hasn't waited until they flew to the medallion.
    m_event->TryConsumeProgressChangeMessage();
    // Has to be paired with the removal in StateEntry_Dismissing, which names the same object and
    // method. The direct call above fills the label for the first time, as the subscription
    // reports only later changes.
    m_event->OnEventCurrencyChanged.Add(this, &FVPictureRevealMainPopup::UpdateEventCurrencyLabel);

    // Resets the animations, which may still be as the last visit has left them.
    m_popupMono.PictureRewardAnimation->SkipToStateEnd(k_rewardIdleAnimation);
    // The unlocked state fits in each case, because the picture selected below is never beyond the
    // one in progress.
    m_popupMono.PictureRevealRootAnimation->SkipToStateEnd(k_unlockedPictureUpdatedAnimation);
    m_popupMono.PictureRewardTooltipAnimation->Object().SetActive(false);
    m_popupMono.PictureRevealElement->HideParticleEffect();

    // With 5 pictures and 2 of them complete this selects picture 3. With all 5 complete
    // InProgressIndex is 6, and the minimum brings it back to picture 5.
    m_currentPictureIndex = std::min(InProgressIndex(), Rules().MaxPictureIndex());
    UpdateGrandPrizeDisplay();
    ShowSelectedPicture();
    m_popupMono.SetCompletedState(Rules().AreAllPicturesRevealed());
}

void FVPictureRevealMainPopup::StateUpdate_Interactive() {
    FVTitledEventPopup::StateUpdate_Interactive();
    // Reads and clears the flag in one step. This update runs again and again, so without the
    // clearing the message would be displayed anew each time.
    if (std::exchange(m_shouldShowLastChanceMessage, false)) {
        m_popupMono.MessageDisplayer->DisplayMessage(m_event->ComponentProxyEvent().LastChanceLabel());
    }
}

void FVPictureRevealMainPopup::StateEntry_Backgrounded() {
    FVTitledEventPopup::StateEntry_Backgrounded();
    m_popupMono.PictureRevealElement->HideParticleEffect();
}

void FVPictureRevealMainPopup::StateEntry_Dismissing() {
    FVTitledEventPopup::StateEntry_Dismissing();
    m_event->OnEventCurrencyChanged.Remove(this, &FVPictureRevealMainPopup::UpdateEventCurrencyLabel);
}

void FVPictureRevealMainPopup::StateExit_Dismissing() {
    FVTitledEventPopup::StateExit_Dismissing();
    // The element gives up its sprite before the cache drops its shared pointers, so the popup
    // holds on to no picture once it is dismissed. The next visit fetches the sprites anew.
    m_popupMono.PictureRevealElement->SetHiddenPictureSprite(nullptr);
    m_hiddenImageCache.Clear();
}

// Without a prize everything here is hidden. An unclaimed prize shows only the reward display; a
// claimed one shows the tick and either the open pouch, for a single card deck, or the chest.
void FVPictureRevealMainPopup::UpdateGrandPrizeDisplay() {
    const RewardPtr prize = m_event->PictureRevealRewardsModule().GetGrandPrize();
    const bool isClaimed = prize && prize->IsClaimed();
    const bool isPouch = prize && RewardUtils::IsSingleRewardCardDeck(*prize);
    m_popupMono.GrandPrizeClaimedTick->SetActive(isClaimed);
    m_popupMono.GrandPrizeClaimedPouchReward->SetActive(isClaimed && isPouch);
    m_popupMono.GrandPrizeClaimedChestReward->SetActive(isClaimed && !isPouch);
    m_popupMono.GrandPrizeReward->SetVisibility(prize && !isClaimed);
    if (prize && !isClaimed) m_popupMono.GrandPrizeReward->SetRewardToDisplay(*prize, /*rank*/ 1);
}

// Meant for steps of one in either direction. With 5 pictures, 5 + 1 gives 6 and wraps to 1, while
// 1 - 1 gives 0 and wraps to 5. A larger step past either end also lands on the first or last
// picture, as no remainder is carried over.
void FVPictureRevealMainPopup::UpdateSelectedPictureIndex(int delta) {
    m_currentPictureIndex += delta;
    if (m_currentPictureIndex > Rules().MaxPictureIndex()) m_currentPictureIndex = 1;
    if (m_currentPictureIndex <= 0) m_currentPictureIndex = Rules().MaxPictureIndex();
    ShowSelectedPicture();
    UpdateEventCurrencyLabel();  // the number of tokens may have risen, as a picture's reward may hold some
    const bool isLocked = m_currentPictureIndex > InProgressIndex();
    // When all pictures are complete, InProgressIndex is one behind the last, so none counts as
    // locked and the unlocked animation is played throughout.
    m_popupMono.PictureRevealRootAnimation->GoToState(isLocked ? k_pictureUpdatedAnimation : k_unlockedPictureUpdatedAnimation);
    // Ends the claim animation, which may still be in place from the picture just completed.
    m_popupMono.PictureRewardAnimation->GoToState(k_rewardIdleAnimation);
}

void FVPictureRevealMainPopup::ShowSelectedPicture() {
    m_popupMono.SetPictureIndexLabel(fmt::format("{}/{}", m_currentPictureIndex, Rules().MaxPictureIndex()));
    UpdateHiddenPictureElement();
    UpdatePictureRewardForSelectedIndex();
    // Comes last, when the picture and reward elements already have their state for the newly
    // selected picture.
    InitializeInputs();
}

void FVPictureRevealMainPopup::UpdateHiddenPictureElement() {
    PictureRevealElement& element = *m_popupMono.PictureRevealElement;
    // A locked picture leaves here before its image is asked for, so no sprite is fetched for a
    // picture that the player can't see yet.
    if (m_currentPictureIndex > InProgressIndex()) return element.SetNotUnlockedState();

    // A reference to the cache slot, so that the next line stores the fetched sprite for later
    // visits to this picture. A slot that is still empty is simply tried again the next time.
    std::shared_ptr<engine::Sprite>& sprite = m_hiddenImageCache[m_currentPictureIndex];
    if (!sprite) sprite = m_event->ComponentProxyEvent().GetSpriteForHiddenImage(m_currentPictureIndex);
    element.SetHiddenPictureSprite(sprite);
    // Only this state needs the rules: the save lists removed covers for the picture in progress
    // alone, while a completed picture has none left.
    if (m_currentPictureIndex == InProgressIndex()) {
        element.SetInProgressState(Rules());
    } else {
        element.SetCompleteState();
    }
}

// Rewards are looked up by the number of completed pictures, which equals the picture's number
// counted from 1. Picture 3 therefore asks for step 3 without conversion. Without a reward the
// tick, the padlock and the display are all hidden.
void FVPictureRevealMainPopup::UpdatePictureRewardForSelectedIndex() {
    const RewardPtr reward = m_event->PictureRevealRewardsModule().TryGetRewardForPictureIndex(m_currentPictureIndex);
    const bool isOpen = reward && !reward->IsClaimed();
    m_popupMono.PictureRewardClaimedTick->SetActive(reward && !isOpen);
    m_popupMono.PictureRewardPadlock->SetActive(isOpen);
    m_popupMono.PictureReward->SetVisibility(isOpen);
    const int rank = m_currentPictureIndex == Rules().MaxPictureIndex() ? 2 : 1;
    if (isOpen) m_popupMono.PictureReward->SetRewardToDisplay(*reward, rank, {MultiRewardDisplay::DisplayType::Pouch});
}

void FVPictureRevealMainPopup::HideCoverAtIndex(int index) { m_popupMono.PictureRevealElement->HideCoverAtIndex(index); }

// During the last chance a cover may be too dear while another is still affordable. The player is
// then reminded of the last chance instead of being told to win more tokens.
void FVPictureRevealMainPopup::ShowNotEnoughCurrencyMessage() {
    const PictureRevealEventComponentProxy& texts = m_event->ComponentProxyEvent();
    const bool isLastChance = m_event->IsLastChanceInProgress && Rules().CanAnyCoverBeRevealedForCurrentPicture();
    m_popupMono.MessageDisplayer->DisplayMessage(isLastChance ? texts.LastChanceLabel() : CallToWin(texts.MoreCurrencyLabel()));
}

void FVPictureRevealMainPopup::PlayRewardClaimAnimations(bool currentPictureIsLast) {
    m_popupMono.PictureRewardAnimation->GoToState(k_rewardClaimAnimation);
    m_popupMono.PictureRevealRootAnimation->GoToState(k_rewardClaimAnimation);
    if (currentPictureIsLast) return;
    // Presenting has switched this object off, so it has to be active before its animation is
    // started. The last picture returns earlier and doesn't start the tooltip.
    m_popupMono.PictureRewardTooltipAnimation->Object().SetActive(true);
    m_popupMono.PictureRewardTooltipAnimation->GoToState(k_rewardClaimAnimation);
}

}  // namespace events
