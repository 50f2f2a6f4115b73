#include "rules/board/rewards/corner_rewards.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/config/game_configuration_service.h"

namespace board {

static const engine::Registered<RewardsSO> s_rewardsSO;
static const engine::Registered<PassedGoRewardsDictionarySO> s_passedGoRewardsDictionary;

void RewardsSO::Describe(engine::Fields& f) { f("Rewards", Rewards); }

void JailRewardsSettingsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("JsonRewardsSettings", JsonRewardsSettings);
}

engine::Maybe<const RewardsSO> PassedGoRewardsDictionarySO::TryGetPassedGoRewards(std::string_view key) const {
    const auto* const rewards = m_passedGoRewardsDictionary.Find(key);
    return rewards ? rewards->get() : nullptr;
}

void PassedGoRewardsDictionarySO::Describe(engine::Fields& f) { f("Rewards", m_passedGoRewardsDictionary); }

engine::Maybe<const RewardsSO> PassedGoRewardsProviderService::GetSettings() const {
    const auto variant = m_gameConfigurationService.TryGetValue(config::GameConfigurationStringEnum::MetaGameType);
    const auto rewards = variant ? m_passedGoRewardsDictionarySO->TryGetPassedGoRewards(*variant) : nullptr;
    return rewards ? rewards : m_passedGoRewardsDictionarySO->TryGetPassedGoRewards("Default");
}

void SegmentedRewardSettings::Describe(engine::Fields& f) { f("SegmentId", SegmentId)("Prerequisites", Prerequisites)("Rewards", Rewards); }

void GoSpinnerRewardsSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("SegmentedRewardsSettings", SegmentedRewardsSettings);
}

std::optional<account::WeightedJsonInventoryItemCollection> GoSpinnerRewardsProviderService::TryGetRewards() const {
    const auto model = m_remoteSettingsService.TryGetDataModelCopy<GoSpinnerRewardsSettingsModel>();
    if (!model) return std::nullopt;
    const framework::PrerequisitePackage& package = m_prerequisitePackageProviderService.DefaultPackage();
    for (const SegmentedRewardSettings& segment : model->SegmentedRewardsSettings) {
        if (segment.Prerequisites.CheckPrerequisites(package)) return segment.Rewards;
    }
    return std::nullopt;
}

}  // namespace board
