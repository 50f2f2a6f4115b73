#include "game/world/property/property_deed_card_ui.h"

#include <algorithm>

#include "engine/scene/scene_object.h"
#include "game/rewards/ceremonies/reward_collected_mono.h"
#include "rules/board/board_localisation_helper.h"
#include "rules/board/rewards/deed_rewards.h"

namespace world {

void ShowPropertyOnDeedCard(ConfigurableDeedCardMono& card, const DeedCardConfigurationSO& configuration,
                            const board::IPropertyInfo& property, int propertyGroupLevel, const board::BoardLocalisationHelper& names) {
    // There is no further look above the hotel.
    const int look = std::min(propertyGroupLevel, configuration.TitleDeedKeys.Count() - 1);
    card.SetTitleDeedTextKey(configuration.TitleDeedKeys[static_cast<std::size_t>(look)]);
    card.SetPropertyNameLabel(names.GetPropertyName(property));
    card.SetGroupColour(configuration, property.Group().GroupColor());
    card.SetEnabledHouseImage(look);
}

PropertyDeedCardUI::PropertyDeedCardUI(ConfigurableDeedCardMono& mono, rewards::RewardCollectedMono& rewardCollectedMono,
                                       const DeedCardConfigurationSO& configuration,
                                       const board::IDeedCardCollectionRewardsProvider& rewardsProvider,
                                       const board::BoardLocalisationHelper& names)
    : m_mono(mono),
      m_rewardCollectedMono(rewardCollectedMono),
      m_deedCardConfigurationSo(configuration),
      m_deedCardCollectionRewardsProvider(rewardsProvider),
      m_names(names) {}

void PropertyDeedCardUI::Init(const board::IPropertyInfo& property, int numPropertiesOwnedInGroup, int propertyGroupLevel) {
    m_colour = property.Group().GroupColor();
    m_numPropertiesOwnedInGroup = numPropertiesOwnedInGroup;
    m_propertyGroupLevel = propertyGroupLevel;

    m_rewardCollectedMono.ResetCollectedAnimation();
    ShowPropertyOnDeedCard(m_mono, m_deedCardConfigurationSo, property, propertyGroupLevel, m_names);
    const int slots = std::min(property.Group().Count(), m_mono.DeedCardRewardMonos.Count());
    m_mono.ShowRewardSlots(slots);
    for (int i = 0; i < slots; ++i) {
        SlotOf(i + 1)->Init(i, m_deedCardCollectionRewardsProvider, m_colour, propertyGroupLevel,
                            m_deedCardConfigurationSo.RewardsTextColours, i < numPropertiesOwnedInGroup - 1);
    }
}

engine::Maybe<DeedCardRewardMono> PropertyDeedCardUI::SlotOf(int numPropertiesOwned) const {
    const auto index = static_cast<std::size_t>(std::max(numPropertiesOwned - 1, 0));
    return index < m_mono.DeedCardRewardMonos.size() ? m_mono.DeedCardRewardMonos[index].Get() : nullptr;
}

void PropertyDeedCardUI::SetRewardHighlight(int numPropertiesOwned, bool isVisible) {
    DeedCardRewardBackingMono& highlight = *m_mono.DeedCardRewardBackingMono;
    highlight.ResetAnimationProperties();
    highlight.SetHighlightVisibility(isVisible);
    if (const auto slot = SlotOf(numPropertiesOwned)) highlight.SetPosition(slot->Object().LocalPosition());
}

engine::Routine PropertyDeedCardUI::PresentSequence() {
    DeedCardRewardBackingMono& highlight = *m_mono.DeedCardRewardBackingMono;
    m_numPropertiesOwnedInGroup == 1 ? highlight.PresentHighlight() : highlight.AdvanceHighlight();
    while (highlight.IsAnimationPlaying()) co_yield engine::k_nextFrame;

    const auto slot = SlotOf(m_numPropertiesOwnedInGroup);
    if (!slot) co_return;
    PlayRewardCollectedCeremony(*slot);
    slot->MarkRewardAsCollected();
    while (slot->IsRewardCollectedAnimationPlaying()) co_yield engine::k_nextFrame;
}

void PropertyDeedCardUI::PlayRewardCollectedCeremony(const DeedCardRewardMono& slot) {
    const auto reward =
        m_deedCardCollectionRewardsProvider.TryGetRewardsForProperty(m_colour, m_propertyGroupLevel, m_numPropertiesOwnedInGroup);
    if (!reward) return;
    m_mono.RewardCollectedCeremonyStart.Raise();
    m_rewardCollectedMono.Init(reward);
    m_rewardCollectedMono.PlayCollectedAnimation();
    m_rewardCollectedMono.Object().SetPosition(slot.GetRewardPosition());
}

}  // namespace world
