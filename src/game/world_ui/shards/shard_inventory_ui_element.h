#pragma once

#include <memory>
#include <string>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace rewards {
class RewardCollectedMono;
class RewardUIElementMono;
}  // namespace rewards

namespace engine {
class Button;
class CanvasGroup;
class Image;
class Label;
class Slider;
class Sprite;
}  // namespace engine
namespace presentation {
class AnimationFSMMono;
}

namespace world_ui {

// The tile of one kind of shard. Each part may be missing from the template.
class ShardInventoryUIElement : public engine::Component {
public:
    static constexpr const char* k_presentAnimationName = "Present";
    static constexpr const char* k_jumpAnimationName = "TabIn";
    static constexpr const char* k_dismissAnimationName = "TabOut";
    static constexpr const char* k_idleAnimationName = "Idle";

    engine::Ref<rewards::RewardUIElementMono> RewardUIElement;  // shows an item that lasts for a while, with its time
    engine::Ref<rewards::RewardCollectedMono> RewardCollectedCeremony;
    engine::Ref<engine::Button> ClaimButton, InfoButton;

    // Each of the next functions shows one picture or one background, in place of the others.
    void SetInventoryIconImage(std::shared_ptr<engine::Sprite> sprite) { ShowIcon(m_imageInventory, std::move(sprite)); }
    void SetConsumableIconImage(std::shared_ptr<engine::Sprite> sprite) { ShowIcon(m_imageConsumable, std::move(sprite)); }
    void SetTimedInventoryIconImage(std::shared_ptr<engine::Sprite> sprite);
    void SetBlueprintBackgroundImageVisible() { ShowBackground(m_blueprintBackgroundImage); }
    void SetCommonBackgroundImageVisible() { ShowBackground(m_commonBackgroundImage); }
    void SetSeasonalBackgroundImageVisible() { ShowBackground(m_seasonBackgroundImage); }

    // Shows or hides the button with its glitter and its badge. The info button works while it is hidden.
    void SetClaimButtonVisibility(bool isVisible);
    void SetClaimButtonInteractivity(bool isInteractive);
    void SetClaimButtonText(const std::string& text);
    void SetInfoButtonInteractibility(bool isEnabled);
    void SetNotificationVisibility(bool isVisible);
    void SetTickVisibility(bool isVisible);
    void SetLockedView(bool isLocked);
    void SetSliderVisibility(bool isVisible);
    // Fills the bar. A nearly empty one still shows a little.
    void SetSlider(int value, int max);
    void SetVisibility(bool isVisible);

    void PlayTickAnimation() { Play(m_tickAnimationName); }
    void PlayPresentAnimation() { Play(k_presentAnimationName); }
    void PlayJumpAnimation() { Play(k_jumpAnimationName); }
    void PlayDismissAnimation() { Play(k_dismissAnimationName); }
    void PlayIdleAnimation() { Play(k_idleAnimationName); }
    bool IsAnimationPlaying() const;
    void PlayClaimEffect();
    void StopParticleEffects();

    // Lifts the tile over every screen, for the tutorial: there it is seen and touched, all else is dark, and an arrow points at it.
    void ShowAboveAllUI();
    void RemoveSortingOverride();

    void Describe(engine::Fields& f) override;

private:
    void ShowIcon(const engine::Ref<engine::Image>& shown, std::shared_ptr<engine::Sprite> sprite);
    void ShowBackground(const engine::Ref<engine::Image>& shown);
    void Play(const std::string& state);

    engine::Ref<presentation::AnimationFSMMono> m_animator;
    std::string m_tickAnimationName;
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::Image> m_imageInventory, m_imageConsumable, m_tickImage;
    engine::Ref<engine::Image> m_blueprintBackgroundImage, m_commonBackgroundImage, m_seasonBackgroundImage;
    engine::Ref<engine::Label> m_claimButtonText, m_sliderText;
    engine::Ref<engine::Slider> m_slider;
    float m_minimumSliderPercentage = 0.29f;
    engine::Ref<engine::SceneObject> m_lockedVisualsRoot, m_notificationObject;
    engine::Ref<engine::SceneObject> m_claimableEffect, m_seasonalEffect;  // they play when they are switched on
    // the darkness and the arrow with which the tutorial shows this tile
    engine::Ref<engine::SceneObject> m_lesson;
};

}  // namespace world_ui
