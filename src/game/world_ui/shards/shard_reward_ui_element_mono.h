#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "game/rewards/elements/reward_style.h"

namespace engine {
class CanvasGroup;
class Image;
class Label;
class Slider;
class Sprite;
}  // namespace engine
namespace presentation {
class AnimationFSMMono;
class ProgressBarMono;
}  // namespace presentation

namespace world_ui {

class ShardInventoryUIElement;

// Turns a reward's icon into one for shards: it shows what they make, how many were won, and how many the player has of those he needs.
class ShardRewardUIElementMono : public engine::Component {
public:
    engine::Ref<presentation::ProgressBarMono> ProgressBarMono;
    engine::Ref<world_ui::ShardInventoryUIElement> ShardInventoryUIElement;
    engine::Listeners<> EnabledEvent;

    void SetInteractability(bool isInteractable);
    void SetNameLabel(const std::string& text);
    void SetAmountLabel(int amount);

    // Each of the next functions shows one picture or one background, in place of the others.
    void SetInventoryIconImage(std::shared_ptr<engine::Sprite> sprite) {
        ShowIcon(*m_imageInventory, *m_imageConsumable, std::move(sprite));
    }
    void SetConsumableIconImage(std::shared_ptr<engine::Sprite> sprite) {
        ShowIcon(*m_imageConsumable, *m_imageInventory, std::move(sprite));
    }
    void SetCommonBackgroundImageVisible() { ShowBackground(0); }
    void SetRareBackgroundImageVisible() { ShowBackground(1); }
    void SetSeasonalBackgroundImageVisible() { ShowBackground(2); }

    void SetSlider(int value, int max);
    void PlayTutorialClaimAnimation();

    void Describe(engine::Fields& f) override;

protected:
    void OnEnabled() override { EnabledEvent.Raise(); }

private:
    static void ShowIcon(engine::Image& shown, engine::Image& hidden, std::shared_ptr<engine::Sprite> sprite);
    void ShowBackground(std::size_t index);

    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::Label> m_nameLabel, m_amountLabel, m_unlockedLabel;  // these may be missing
    engine::Ref<engine::Image> m_imageInventory, m_imageConsumable;
    engine::List<engine::Ref<engine::Image>> m_backgroundImages;
    engine::Ref<engine::Slider> m_slider;
    engine::Ref<presentation::AnimationFSMMono> m_animationMono;
};

// The look of an icon for shards.
class ShardRewardStyle : public rewards::RewardStyle {
public:
    std::string AlternativeTemplateName;

    void Apply(rewards::RewardUIElementMono& element, const account::IInventoryItem& item) const override;
    void Describe(engine::Fields& f) override;

private:
    bool m_progressBarEnabled = true;
    bool m_buttonInteractable = false;
    std::optional<float> m_customScale;
};

}  // namespace world_ui
