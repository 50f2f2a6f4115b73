#include "game/world_ui/shards/shard_reward_ui_element_mono.h"

#include "engine/data/type_registry.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/slider.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/world_ui/shards/shard_inventory_ui_element.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/hud_widgets/progress_bar_mono.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace world_ui {

static const engine::Registered<ShardRewardUIElementMono> s_shardRewardUIElementMono;
static const engine::Registered<ShardRewardStyle> s_shardRewardStyle;

void ShardRewardUIElementMono::Describe(engine::Fields& f) {
    f("ProgressBarMono", ProgressBarMono)("ShardInventoryUIElement", ShardInventoryUIElement)("CanvasGroup", m_canvasGroup);
    f("NameLabel", m_nameLabel)("AmountLabel", m_amountLabel)("UnlockedLabel", m_unlockedLabel);
    f("ImageInventory", m_imageInventory)("ImageConsumable", m_imageConsumable)("BackgroundImages", m_backgroundImages);
    f("Slider", m_slider)("AnimationMono", m_animationMono);
}

void ShardRewardUIElementMono::SetInteractability(bool isInteractable) {
    m_canvasGroup->SetInteractable(isInteractable);
    m_canvasGroup->SetBlocksRaycasts(isInteractable);
}

void ShardRewardUIElementMono::SetNameLabel(const std::string& text) {
    if (m_nameLabel) m_nameLabel->SetText(text);
}

void ShardRewardUIElementMono::SetAmountLabel(int amount) {
    if (m_amountLabel) m_amountLabel->SetText(presentation::GameLocalisationService::LocaliseWithAmountPrefix(amount));
}

void ShardRewardUIElementMono::ShowIcon(engine::Image& shown, engine::Image& hidden, std::shared_ptr<engine::Sprite> sprite) {
    shown.Object().SetActive(sprite != nullptr);
    shown.SetSprite(std::move(sprite));
    hidden.Object().SetActive(false);
}

void ShardRewardUIElementMono::ShowBackground(std::size_t index) {
    for (std::size_t i = 0; i < m_backgroundImages.size(); ++i) m_backgroundImages[i]->Object().SetActive(i == index);
}

void ShardRewardUIElementMono::SetSlider(int value, int max) {
    m_slider->SetRange(0, static_cast<float>(max));
    m_slider->SetValue(static_cast<float>(value));
    if (m_unlockedLabel) m_unlockedLabel->Object().SetActive(value >= max);
}

void ShardRewardUIElementMono::PlayTutorialClaimAnimation() { m_animationMono->GoToState("TutorialClaim"); }

void ShardRewardStyle::Describe(engine::Fields& f) {
    rewards::RewardStyle::Describe(f);
    f("ProgressBarEnabled", m_progressBarEnabled)("ButtonInteractable", m_buttonInteractable)("CustomScale", m_customScale);
    f("AlternativeTemplateName", AlternativeTemplateName);
}

void ShardRewardStyle::Apply(rewards::RewardUIElementMono& element, const account::IInventoryItem& item) const {
    rewards::RewardStyle::Apply(element, item);
    const auto shard = element.Object().FindInChildren<ShardRewardUIElementMono>();
    if (!shard || item.InventoryType() != account::InventoryTypeEnum::Shard) return;
    shard->ProgressBarMono->Object().SetActive(m_progressBarEnabled);
    shard->SetInteractability(m_buttonInteractable);
    if (m_customScale) shard->Object().SetLocalScale(glm::vec3(*m_customScale));
}

}  // namespace world_ui
