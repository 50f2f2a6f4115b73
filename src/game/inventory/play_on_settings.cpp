#include "game/inventory/play_on_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace inventory {

static const engine::Registered<PlayOnServiceSettingsSO> s_playOnSettings;

void PlayOnItemViewData::Describe(engine::Fields& f) {
    f("DiscountPercentage", DiscountPercentage)("VisibleInCuratedShop", VisibleInCuratedShop)("OrderInCuratedShop", OrderInCuratedShop);
    f("VisibleInFullShop", VisibleInFullShop)("OrderInFullShop", OrderInFullShop);
}

void PlayOnItem::Describe(engine::Fields& f) {
    f("PlayOnBundle", PlayOnBundle)("Prerequisites", Prerequisites)("PlayOnItemViewData", PlayOnItemViewData);
}

void PlayOnServiceSettings::DescribeSettings(engine::Fields& f) {
    f("PlayOnWithAdPrerequisites", PlayOnWithAdPrerequisites)("LevelEasingLevelAttemptsTrigger", LevelEasingLevelAttemptsTrigger);
    f("LevelEasingNumBaseMoves", LevelEasingNumBaseMoves)("LevelEasingNumMovesPerLevelAttempt", LevelEasingNumMovesPerLevelAttempt);
    f("MaxNumMoves", MaxNumMoves)("PlayOnItems", PlayOnItems);
}

void PlayOnServiceSettingsSO::Describe(engine::Fields& f) {
    f("TransactionSettings", TransactionSettings);
    f("PlayOnWithAdRewards", PlayOnWithAdRewards)("PlayOnWithAdV2Rewards", PlayOnWithAdV2Rewards);
    DescribeSettings(f);
}

static engine::List<engine::List<ItemPtr>> ToRewardSets(const engine::List<engine::List<JsonItemAmount>>& sets) {
    engine::List<engine::List<ItemPtr>> rewardSets;
    for (const auto& set : sets) {
        auto& rewards = rewardSets.emplace_back();
        for (const JsonItemAmount& item : set) rewards.Add(item.Type.empty() ? item.JsonInventoryItem::ToItem() : item.ToItem());
    }
    return rewardSets;
}

void PlayOnSettingsDataModel::OnPostDeserialisation() {
    TransactionSettings.clear();
    for (const auto& transaction : JsonTransactionSettings) TransactionSettings.Add(transaction.ToTransactionSettings());
    PlayOnWithAdRewards = ToRewardSets(JsonPlayOnWithAdRewards);
    PlayOnWithAdV2Rewards = ToRewardSets(JsonPlayOnWithAdV2Rewards);
}

void PlayOnSettingsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("JsonTransactionSettings", JsonTransactionSettings);
    f("JsonPlayOnWithAdRewards", JsonPlayOnWithAdRewards)("JsonPlayOnWithAdV2Rewards", JsonPlayOnWithAdV2Rewards);
    DescribeSettings(f);
}

}  // namespace inventory
