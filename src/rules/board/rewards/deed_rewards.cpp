#include "rules/board/rewards/deed_rewards.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/rewards/deed_items.h"
#include "rules/board/current_board_info_provider.h"

namespace board {

static const engine::Registered<DeedCardCollectionRewardsSO> s_deedCardCollectionRewards;

inventory::ItemPtr IDeedCardCollectionRewardsProvider::TryGetRewardsForProperty(PropertyGroupColorEnum colour, int propertyGroupLevel,
                                                                                int numPropertiesCollected) const {
    const auto rewards = RewardsOfGroup(colour, propertyGroupLevel);
    if (numPropertiesCollected >= 1 && numPropertiesCollected <= rewards.Count()) return rewards[numPropertiesCollected - 1];
    foundation::LogUtils::ErrorLog(
        fmt::format("DeedCardRewards not configured for property group colour `{}` and property group level of value `{}`",
                    engine::EnumName(colour), propertyGroupLevel),
        true);
    return nullptr;
}

engine::List<inventory::ItemPtr> IDeedCardCollectionRewardsProvider::TryGetRewardsIncludingProperty(const IPropertyInfo& property,
                                                                                                    int propertyGroupLevel,
                                                                                                    int numPropertiesCollected) const {
    engine::List<inventory::ItemPtr> rewards{std::make_shared<account::PropertyDeedCardItem>(property)};
    const IPropertyGroupInfo& group = property.Group();
    const int held = std::min(numPropertiesCollected + 1, group.Count());
    if (auto gift = TryGetRewardsForProperty(group.GroupColor(), propertyGroupLevel, held)) rewards.Add(std::move(gift));
    return rewards;
}

void DeedCardCollectionRewardsSO::Describe(engine::Fields& f) { f("PropertyLevelRewards", PropertyLevelRewards); }

engine::List<inventory::ItemPtr> DeedCardCollectionRewardsSO::RewardsOfGroup(PropertyGroupColorEnum colour, int level) const {
    const auto* const levels = PropertyLevelRewards.Find(colour);
    if (!levels || level < 0 || level >= levels->Count()) return {};
    return (*levels)[level];
}

void DeedCardCollectionRewardsDataModel::JsonPropertyGroupLevelRewards::Describe(engine::Fields& f) {
    f("RewardForNumPropertiesCompleted", RewardForNumPropertiesCompleted);
}

void DeedCardCollectionRewardsDataModel::JsonPropertyGroupLevelRewardsArray::Describe(engine::Fields& f) {
    f("JsonPropertyGroupLevelRewards", Levels);
}

void DeedCardCollectionRewardsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("PropertyGroupLevelRewards", PropertyGroupLevelRewards);
}

engine::List<inventory::ItemPtr> DeedCardCollectionRewardsDataModel::RewardsOfGroup(PropertyGroupColorEnum colour, int level) const {
    engine::List<inventory::ItemPtr> rewards;
    const auto* const group = PropertyGroupLevelRewards.Find(colour);
    if (!group || level < 0 || level >= group->Levels.Count()) return rewards;
    for (const account::JsonInventoryItem& item : group->Levels[level].RewardForNumPropertiesCompleted) rewards.Add(item.ToItem());
    return rewards;
}

const IDeedCardCollectionRewardsProvider& DeedCardCollectionRewardsProviderService::GetSettings() const {
    return m_currentBoard.IsEndOfContentBoardInPlay() ? *m_endOfContentRewardsSO : *m_standardSettings;
}

}  // namespace board
