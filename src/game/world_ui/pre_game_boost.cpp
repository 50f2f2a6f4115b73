/*
 * Keeps the player's choice of a boost and draws the boost's button from it. The button polls the
 * boost on every update instead of being told of changes, so a change made through TryToggle shows
 * at the next update. Taps go the other way, as messages that carry the boost type. A boost that
 * is unlimited for a time counts as selected and unlocked, whatever its own flags say.
 */
#include "game/world_ui/pre_game_boost.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/time/monitored_timer.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "kit/presentation/widgets/passing_bubble.h"
#include "rules/match_scene/boosts/boost_unlocks.h"

namespace world_ui {

using presentation::GameLocalisationService;

// Constructing these objects during static initialisation is what registers the types; no code
// here reads them.
static const engine::Registered<PreGameBoostButtonMono> s_preGameBoostButtonMono;
static const engine::Registered<FIPreGameBoostBtn> s_preGameBoostBtn;

// The lock is read once, here; a boost object made before its unlock keeps the old answer.
PreGameBoost::PreGameBoost(const account::GameAccountInventory& inventory, account::PreGameBoostType type,
                           match_scene::MatchGameBoostUnlockService& unlocks, bool isForSale)
    : m_inventory(inventory), m_type(type), m_unlocks(unlocks), m_isForSale(isForSale), m_locked(!unlocks.IsPreGameBoostUnlocked(type)) {}

// The timer is looked up and dereferenced only while the boost is unlimited; otherwise the
// remaining time is zero.
engine::TimeSpan PreGameBoost::GetUnlimitedTimeRemaining() const {
    return TimedUnlimited() ? m_inventory.TryGetTimer(InventoryType())->TimeRemaining() : engine::TimeSpan{};
}

int PreGameBoost::GetBoostUnlockLevel() const { return m_unlocks.GetPreGameBoostUnlockLevel(m_type); }

// Also answers NotEnough for a boost that is already selected or unlimited, because Selected()
// covers both. Selecting only sets the flag and takes nothing from the inventory.
PreGameBoost::ReturnEnum PreGameBoost::TrySelect() {
    if (Selected() || Quantity() < 1) return ReturnEnum::NotEnough;
    m_selected = true;
    return ReturnEnum::Ok;
}

PreGameBoost::ReturnEnum PreGameBoost::TryToggle() {
    if (m_locked) return ReturnEnum::Locked;
    // Must come before the flag is touched: Selected() stays true while the time runs, so a toggle
    // would change nothing that the player can see.
    if (TimedUnlimited()) return ReturnEnum::InfiniteCannotBeToggled;
    if (!m_selected) return TrySelect();
    Unselect();
    return ReturnEnum::Ok;
}

void PreGameBoostButtonMono::Describe(engine::Fields& f) {
    f("PreGameBoostType", m_preGameBoostType)("ButtonTopUnselected", m_buttonTopUnselected)("ButtonTopSelected", m_buttonTopSelected);
    f("ButtonTopLocked", m_buttonTopLocked)("Notification", m_notification)("QuantityText", m_quantityText)("PlusButton", m_plusButton);
    f("CheckNotification", m_checkNotification)("InfiniteNotificationTimer", m_infiniteNotificationTimer)("TimerText", m_timerText);
    f("LockedTooltipAnimation", m_lockedTooltipAnimation)("LockedTooltipText", m_lockedTooltipText);
    f("LockedTooltipLocKey", m_lockedTooltipLocKey)("LockedTooltipAnimationState", m_lockedTooltipAnimationState);
}

void PreGameBoostButtonMono::OnUpdate() {
    if (!m_preGameBoost) return;
    PreGameBoost& boost = *m_preGameBoost;
    // The chosen boost may have been spent elsewhere meanwhile.
    if (boost.Selected() && !boost.TimedUnlimited() && boost.Quantity() == 0) boost.Unselect();
    // Drawn after the choice has been corrected, so that a spent boost does not show as selected
    // for another update.
    ShowState(boost);
    // Taking the request also clears it, so one tap opens the tooltip once and not on every
    // update.
    if (boost.TakeLockedTooltip()) ShowLockedTooltip(boost);
}

// Exactly one of the three button tops is active. An unselected boost with quantity 3 shows the
// number 3; with quantity 0 it shows the plus button if it is for sale. An unlimited boost shows
// the selected top with the timer in place of the check mark.
void PreGameBoostButtonMono::ShowState(const PreGameBoost& boost) {
    const bool isOpen = !boost.Locked();
    const bool isUnlimited = boost.TimedUnlimited();
    const bool isForChoice = isOpen && !boost.Selected();
    m_buttonTopLocked->SetActive(!isOpen);
    m_buttonTopSelected->SetActive(isOpen && boost.Selected());
    m_buttonTopUnselected->SetActive(isForChoice);
    m_checkNotification->SetActive(isOpen && boost.Selected() && !isUnlimited);
    m_notification->SetActive(isForChoice && boost.Quantity() > 0);
    m_plusButton->SetActive(isForChoice && boost.CanBeBought());
    m_infiniteNotificationTimer->SetActive(isUnlimited);
    if (isForChoice) m_quantityText->SetText(std::to_string(boost.Quantity()));
    // The time text is refreshed on each update while the boost is unlimited, and is left alone
    // otherwise.
    if (!isUnlimited) return;
    m_timerText->SetText(
        m_texts->LocaliseTimeSpan(boost.GetUnlimitedTimeRemaining(), GameLocalisationService::GameTimeFormatType::ShortVariable));
}

void PreGameBoostButtonMono::ShowLockedTooltip(const PreGameBoost& boost) {
    // Searching from the parent also ends bubbles opened by neighbouring buttons before this one
    // starts.
    presentation::PassingBubble::EndAllIn(*Object().Parent());
    m_lockedTooltipText->LocaliseWithKey(m_lockedTooltipLocKey, {boost.GetBoostUnlockLevel()});
    m_lockedTooltipAnimation->GoToState(m_lockedTooltipAnimationState);
}

void FIPreGameBoostBtn::OnPressed() { SendMessage(std::make_shared<FIPreGameBoostButtonMessage>(*this)); }

void FIPreGameBoostBtn::Describe(engine::Fields& f) {
    FIButton::Describe(f);
    f("PreGameBoostType", m_preGameBoostType);
}

}  // namespace world_ui
