#include "game/world/property/deed_card.h"

#include <utility>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/board/rewards/deed_rewards.h"

namespace world {

using board::PropertyGroupColorEnum;

namespace {
const engine::Registered<DeedCardConfigurationSO> s_deedCardConfiguration;
const engine::Registered<MiniDeedCardConfigurationSO> s_miniDeedCardConfiguration;
const engine::Registered<MiniDeedCardMono> s_miniDeedCard;
const engine::Registered<DeedCardRewardStatusMono> s_deedCardRewardStatus;
const engine::Registered<DeedCardRewardMono> s_deedCardReward;
const engine::Registered<DeedCardRewardBackingMono> s_deedCardRewardBacking;
const engine::Registered<ConfigurableDeedCardMono> s_configurableDeedCard;
}  // namespace

void DeedCardConfigurationSO::Describe(engine::Fields& f) {
    f("TitleBackingImages", TitleBackingImages)("TitleBackingColours", TitleBackingColours)("TitleDeedTextColours", TitleDeedTextColours);
    f("PropertyNameMaterials", PropertyNameMaterials)("RewardsTextColours", RewardsTextColours)("TitleDeedKeys", TitleDeedKeys);
    f("GroupPictograms", GroupPictograms);
}

void MiniDeedCardConfigurationSO::Describe(engine::Fields& f) {
    f("CardImages", CardImages)("CardColours", CardColours)("PropertyIconSprites", PropertyIconSprites);
}

void MiniDeedCardMono::Describe(engine::Fields& f) {
    f("CardImage", m_cardImage)("PropertyIconImage", m_propertyIconImage)("MiniDeedCardConfiguration", m_miniDeedCardConfiguration);
}

void MiniDeedCardMono::Init(int numDeedCardsIndex, PropertyGroupColorEnum colour, int propertyGroupLevel) {
    m_cardImage->SetSprite(OfGroupColour(m_miniDeedCardConfiguration->CardImages, colour)[static_cast<std::size_t>(numDeedCardsIndex)]);
    m_cardImage->SetColour(OfGroupColour(m_miniDeedCardConfiguration->CardColours, colour));
    SetPropertyIconImage(propertyGroupLevel);
}

void MiniDeedCardMono::SetPropertyIconImage(int propertyGroupLevel) {
    const auto& icons = m_miniDeedCardConfiguration->PropertyIconSprites;
    m_propertyIconImage->SetSprite(icons[static_cast<std::size_t>(std::min(propertyGroupLevel, icons.Count() - 1))]);
}

DeedCardRewardStatusMono::DeedCardRewardStatusMono() = default;
DeedCardRewardStatusMono::~DeedCardRewardStatusMono() = default;

void DeedCardRewardStatusMono::Describe(engine::Fields& f) {
    f("TickObject", m_tickObject)("CenterPoint", m_centerPoint)("AnimationFSMMono", m_animationFSMMono);
    f("RewardUIElementMono", m_rewardUIElementMono)("InventoryAtlas", m_inventoryAtlas);
}

void DeedCardRewardStatusMono::Init(std::shared_ptr<const inventory::ItemBase> reward) {
    m_rewardUIElementMono->SetVisibility(false);
    m_reward.reset();
    if (reward)
        m_reward = rewards::RewardUIElementFactory::CreateView(reward, *m_rewardUIElementMono, m_inventoryAtlas->GetSpriteForItem(*reward));
}

void DeedCardRewardStatusMono::SetTickVisibility(bool isVisible) {
    m_animationFSMMono->Stop();
    m_tickObject->SetActive(isVisible);
    m_tickObject->SetLocalScale(glm::vec3(1));
}

void DeedCardRewardStatusMono::SetRewardVisibility(bool isVisible) {
    if (m_reward) m_rewardUIElementMono->SetVisibility(isVisible);
}

void DeedCardRewardStatusMono::PlayTickAppearAnimation() { m_animationFSMMono->GoToState("TickAppear"); }

bool DeedCardRewardStatusMono::IsAnimationPlaying() const { return m_animationFSMMono->IsPlaying(); }

glm::vec3 DeedCardRewardStatusMono::CenterPoint() const { return m_centerPoint->Position(); }

void DeedCardRewardMono::Describe(engine::Fields& f) {
    f("MiniDeedCardMono", m_miniDeedCardMono)("DeedCardRewardStatusMono", m_deedCardRewardStatusMono)("SeparatorText", m_separatorText);
}

void DeedCardRewardMono::Init(int deedCardIndex, const board::IDeedCardCollectionRewardsProvider& provider, PropertyGroupColorEnum colour,
                              int propertyGroupLevel, const engine::List<engine::Colour>& textColours, bool isRewardClaimed) {
    m_deedCardRewardStatusMono->Init(provider.TryGetRewardsForProperty(colour, propertyGroupLevel, deedCardIndex + 1));
    m_miniDeedCardMono->Init(deedCardIndex, colour, propertyGroupLevel);
    m_deedCardRewardStatusMono->SetTickVisibility(isRewardClaimed);
    m_deedCardRewardStatusMono->SetRewardVisibility(!isRewardClaimed);
    m_separatorText->SetColour(OfGroupColour(textColours, colour));
}

void DeedCardRewardMono::MarkRewardAsCollected() {
    m_deedCardRewardStatusMono->PlayTickAppearAnimation();
    m_deedCardRewardStatusMono->SetRewardVisibility(false);
}

void DeedCardRewardBackingMono::Describe(engine::Fields& f) {
    f("RewardCardPanelSprites", m_rewardCardPanelSprites)("BackingPanelImage", m_backingPanelImage)("AnimationFSMMono", m_animationFSMMono);
}

void DeedCardRewardBackingMono::SetBackingSprite(PropertyGroupColorEnum colour) {
    if (m_backingPanelImage) m_backingPanelImage->SetSprite(OfGroupColour(m_rewardCardPanelSprites, colour));
}

void DeedCardRewardBackingMono::SetPosition(const glm::vec3& position) { Object().SetLocalPosition(position); }

void DeedCardRewardBackingMono::ResetAnimationProperties() {
    m_animationFSMMono->Stop();
    if (!m_backingPanelImage) return;
    engine::SceneObject& panel = m_backingPanelImage->Object();
    engine::RectPlacement placement = panel.Placement();
    placement.pivot = glm::vec2(0.5f);
    panel.SetPlacement(placement);
    panel.SetLocalScale(glm::vec3(1));
    m_backingPanelImage->SetColour({1, 1, 1, 1});
}

void DeedCardRewardBackingMono::SetHighlightVisibility(bool isVisible) {
    if (m_backingPanelImage) m_backingPanelImage->Object().SetActive(isVisible);
}

void DeedCardRewardBackingMono::Play(const char* state) {
    SetHighlightVisibility(true);
    m_animationFSMMono->GoToState(state);
}

bool DeedCardRewardBackingMono::IsAnimationPlaying() const { return m_animationFSMMono->IsPlaying(); }

void ConfigurableDeedCardMono::Describe(engine::Fields& f) {
    f("TitleDeedText", m_titleDeedText)("PropertyNameText", m_propertyNameText)("RewardsText", m_rewardsText);
    f("TitleBackingImage", m_titleBackingImage)("HouseImages", m_houseImages)("DeedCardRewardMonos", DeedCardRewardMonos);
    f("GroupPictogram", m_groupPictogram)("DeedCardRewardBackingMono", DeedCardRewardBackingMono)("RewardCollectedCeremonyStart",
                                                                                                  RewardCollectedCeremonyStart);
}

void ConfigurableDeedCardMono::SetPropertyNameLabel(std::string name) { m_propertyNameText->SetText(std::move(name)); }

void ConfigurableDeedCardMono::SetTitleDeedTextKey(const std::string& key) { m_titleDeedText->LocaliseWithKey(key); }

void ConfigurableDeedCardMono::SetGroupColour(const DeedCardConfigurationSO& configuration, PropertyGroupColorEnum colour) {
    m_titleBackingImage->SetSprite(OfGroupColour(configuration.TitleBackingImages, colour));
    m_titleBackingImage->SetColour(OfGroupColour(configuration.TitleBackingColours, colour));
    m_groupPictogram->SetSprite(OfGroupColour(configuration.GroupPictograms, colour));
    m_groupPictogram->SetColour(OfGroupColour(configuration.TitleBackingColours, colour));
    m_titleDeedText->SetColour(OfGroupColour(configuration.TitleDeedTextColours, colour));
    m_propertyNameText->SetMaterial(OfGroupColour(configuration.PropertyNameMaterials, colour));
    m_rewardsText->SetColour(OfGroupColour(configuration.RewardsTextColours, colour));
    DeedCardRewardBackingMono->SetBackingSprite(colour);
}

void ConfigurableDeedCardMono::SetEnabledHouseImage(int index) {
    int level = 0;
    for (const auto& image : m_houseImages) image->SetEnabled(level++ == index);
}

void ConfigurableDeedCardMono::ShowRewardSlots(int count) {
    int index = 0;
    for (const auto& slot : DeedCardRewardMonos) {
        engine::SceneObject& object = slot->Object();
        object.SetActive(index < count);
        engine::RectPlacement placement = object.Placement();
        placement.anchoredPosition.x = (static_cast<float>(index++) - static_cast<float>(count - 1) / 2) * placement.sizeDelta.x;
        object.SetPlacement(placement);
    }
}

}  // namespace world
