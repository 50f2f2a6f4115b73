#pragma once

#include "engine/base/routine.h"
#include "game/world/property/deed_card.h"

namespace rewards {
class RewardCollectedMono;
}

namespace board {
class BoardLocalisationHelper;
}

namespace world {

// Fills a deed card for one property, and ticks off the reward that its deed has earned.
class PropertyDeedCardUI {
public:
    PropertyDeedCardUI(ConfigurableDeedCardMono& mono, rewards::RewardCollectedMono& rewardCollectedMono,
                       const DeedCardConfigurationSO& configuration, const board::IDeedCardCollectionRewardsProvider& rewardsProvider,
                       const board::BoardLocalisationHelper& names);

    // Fills the card. The slots before that of the newest deed are ticked.
    void Init(const board::IPropertyInfo& property, int numPropertiesOwnedInGroup, int propertyGroupLevel);
    // Shows or hides the highlight behind the slot of so many deeds.
    void SetRewardHighlight(int numPropertiesOwned, bool isVisible);

    // Moves the highlight on to the new deed's slot, whose reward leaps out and leaves a tick.
    engine::Routine PresentSequence();

private:
    engine::Maybe<DeedCardRewardMono> SlotOf(int numPropertiesOwned) const;
    void PlayRewardCollectedCeremony(const DeedCardRewardMono& slot);

    ConfigurableDeedCardMono& m_mono;
    rewards::RewardCollectedMono& m_rewardCollectedMono;
    const DeedCardConfigurationSO& m_deedCardConfigurationSo;
    const board::IDeedCardCollectionRewardsProvider& m_deedCardCollectionRewardsProvider;
    const board::BoardLocalisationHelper& m_names;

    board::PropertyGroupColorEnum m_colour{};
    int m_numPropertiesOwnedInGroup = 0;
    int m_propertyGroupLevel = 0;
};

// Fills the card's upper half: the title of the board's level, the name, the colour and the picture.
void ShowPropertyOnDeedCard(ConfigurableDeedCardMono& card, const DeedCardConfigurationSO& configuration,
                            const board::IPropertyInfo& property, int propertyGroupLevel, const board::BoardLocalisationHelper& names);

}  // namespace world
