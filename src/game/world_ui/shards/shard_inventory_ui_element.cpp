/*
 * Switches the parts of one tile on and off: icon, background, bar, buttons, tick, effects. It
 * holds no shard and decides nothing about one; callers choose what to show through the setters.
 * ShowIcon and ShowBackground keep their pictures exclusive by hiding the rivals of the one they
 * are given. A part that the template leaves out is skipped, so the setters work on a partly
 * filled tile.
 */
#include "game/world_ui/shards/shard_inventory_ui_element.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/image.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "engine/ui/touch_receiver.h"
#include "game/rewards/ceremonies/reward_collected_mono.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace world_ui {
namespace {

const engine::Registered<ShardInventoryUIElement> s_shardInventoryUIElement;

constexpr int k_aboveAllScreens = 25001;
constexpr float k_lastSecondsOfParticles = 0.05f;

void ShowTilePart(const engine::Ref<engine::SceneObject>& part, bool isShown) {
    if (part) part->SetActive(isShown);
}

// Takes a component but switches the scene object that holds it, so its children go with it.
template <class T>
void ShowTilePart(const engine::Ref<T>& part, bool isShown) {
    if (part) part->Object().SetActive(isShown);
}

}  // namespace

void ShardInventoryUIElement::Describe(engine::Fields& f) {
    f("RewardUIElement", RewardUIElement)("RewardCollectedCeremony", RewardCollectedCeremony);
    f("ClaimButton", ClaimButton)("ClaimButtonText", m_claimButtonText)("InfoButton", InfoButton);
    f("Animator", m_animator)("TickAnimationName", m_tickAnimationName)("CanvasGroup", m_canvasGroup);
    f("ImageInventory", m_imageInventory)("ImageConsumable", m_imageConsumable)("TickImage", m_tickImage);
    f("BlueprintBackgroundImage", m_blueprintBackgroundImage)("CommonBackgroundImage", m_commonBackgroundImage);
    f("SeasonBackgroundImage", m_seasonBackgroundImage);
    f("Slider", m_slider)("SliderText", m_sliderText)("MinimumSliderPercentage", m_minimumSliderPercentage);
    f("LockedVisualsRoot", m_lockedVisualsRoot)("NotificationObject", m_notificationObject);
    f("ClaimableEffect", m_claimableEffect)("SeasonalEffect", m_seasonalEffect)("Lesson", m_lesson);
}

// Passing an empty reference hides both images, and a null sprite hides even the chosen one. The
// image inside RewardUIElement is the third rival, so it goes dark here too.
void ShardInventoryUIElement::ShowIcon(const engine::Ref<engine::Image>& shown, std::shared_ptr<engine::Sprite> sprite) {
    for (const auto& image : {m_imageInventory, m_imageConsumable}) ShowTilePart(image, image == shown && sprite);
    if (shown) shown->SetSprite(std::move(sprite));
    if (RewardUIElement) RewardUIElement->SetImageVisibility(false);
}

// ShowIcon has to run first, because it also hides the image that the next lines turn on again.
// The sprite is tested before it is moved away.
void ShardInventoryUIElement::SetTimedInventoryIconImage(std::shared_ptr<engine::Sprite> sprite) {
    ShowIcon({}, nullptr);
    if (!RewardUIElement) return;
    RewardUIElement->SetImageVisibility(sprite != nullptr);
    RewardUIElement->SetImageSprite(std::move(sprite));
}

void ShardInventoryUIElement::ShowBackground(const engine::Ref<engine::Image>& shown) {
    for (const auto& image : {m_blueprintBackgroundImage, m_commonBackgroundImage, m_seasonBackgroundImage})
        ShowTilePart(image, image == shown);
    ShowTilePart(m_seasonalEffect, shown == m_seasonBackgroundImage);
}

// The info button gets the opposite of isVisible. A caller that wants both buttons off must
// disable the info button after this call, not before it.
void ShardInventoryUIElement::SetClaimButtonVisibility(bool isVisible) {
    ShowTilePart(m_claimableEffect, isVisible);
    ShowTilePart(ClaimButton, isVisible);
    SetNotificationVisibility(isVisible);
    SetInfoButtonInteractibility(!isVisible);
}

void ShardInventoryUIElement::SetClaimButtonInteractivity(bool isInteractive) {
    if (ClaimButton) ClaimButton->SetEnabled(isInteractive);
}

void ShardInventoryUIElement::SetClaimButtonText(const std::string& text) {
    if (m_claimButtonText) m_claimButtonText->SetText(text);
}

void ShardInventoryUIElement::SetInfoButtonInteractibility(bool isEnabled) {
    if (InfoButton) InfoButton->SetInteractable(isEnabled);
}

void ShardInventoryUIElement::SetNotificationVisibility(bool isVisible) { ShowTilePart(m_notificationObject, isVisible); }

void ShardInventoryUIElement::SetTickVisibility(bool isVisible) { ShowTilePart(m_tickImage, isVisible); }

void ShardInventoryUIElement::SetLockedView(bool isLocked) { ShowTilePart(m_lockedVisualsRoot, isLocked); }

void ShardInventoryUIElement::SetSliderVisibility(bool isVisible) { ShowTilePart(m_slider, isVisible); }

// The text shows the true count while the bar has a lower limit. With a minimum of 0.29, a count
// of 1 out of 10 reads "1/10" but fills the bar to 2.9.
void ShardInventoryUIElement::SetSlider(int value, int max) {
    if (m_sliderText) m_sliderText->SetText(fmt::format("{}/{}", value, max));
    if (!m_slider) return;
    m_slider->SetRange(0, static_cast<float>(max));
    m_slider->SetValue(std::max(static_cast<float>(value), m_minimumSliderPercentage * static_cast<float>(max)));
}

// Only the alpha changes, so the object stays active and keeps its place in the grid while it
// can't be seen.
void ShardInventoryUIElement::SetVisibility(bool isVisible) {
    if (m_canvasGroup) m_canvasGroup->SetAlpha(isVisible ? 1 : 0);
}

void ShardInventoryUIElement::Play(const std::string& state) {
    if (m_animator) m_animator->GoToState(state);
}

// Without an animator this is false, so a loop that waits for the animation ends at once.
bool ShardInventoryUIElement::IsAnimationPlaying() const { return m_animator && m_animator->IsPlayingToEnd(); }

// The effect starts when its object is switched on, so one that is already on has to go off first
// to play again.
void ShardInventoryUIElement::PlayClaimEffect() {
    ShowTilePart(m_claimableEffect, false);
    ShowTilePart(m_claimableEffect, true);
}

// Gives the living particles a short rest of life, so that they die out almost at once instead of
// lingering after the tile.
void ShardInventoryUIElement::StopParticleEffects() {
    for (engine::ParticleSystem* effect : Object().FindAllInChildren<engine::ParticleSystem>()) {
        for (engine::Particle& particle : effect->Particles()) particle.remainingLifetime = k_lastSecondsOfParticles;
    }
}

// The canvas and its touch receiver are added as a pair on the first call. Later calls find the
// canvas and just set the sorting again.
void ShardInventoryUIElement::ShowAboveAllUI() {
    if (!Object().Find<engine::Canvas>()) {
        Object().Add<engine::Canvas>();
        Object().Add<engine::TouchReceiver>();
    }
    engine::Canvas& canvas = *Object().Find<engine::Canvas>();
    canvas.SetOverridesSorting(true);
    canvas.SetSortOrder(k_aboveAllScreens);
    if (m_lesson) m_lesson->SetActive(true);
}

// The canvas stays on the tile with its override off, ready for another ShowAboveAllUI. On a tile
// that was never lifted there is no canvas, and that step is skipped.
void ShardInventoryUIElement::RemoveSortingOverride() {
    if (const auto canvas = Object().Find<engine::Canvas>()) canvas->SetOverridesSorting(false);
    if (m_lesson) m_lesson->SetActive(false);
}

}  // namespace world_ui
