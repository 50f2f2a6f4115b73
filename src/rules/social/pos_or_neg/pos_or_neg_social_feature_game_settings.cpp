#include "rules/social/pos_or_neg/pos_or_neg_social_feature_game_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"
#include "rules/board/rewards/corner_rewards.h"

namespace social {

static const engine::Registered<PosOrNegSocialFeatureSettings> s_posOrNegSettings;

void PosOrNegSocialFeatureLocalNotificationSettings::Describe(engine::Fields& f) {
    f("NotificationDelayInSeconds", NotificationDelayInSeconds)("NotificationMessages", NotificationMessages);
}

void PosOrNegSocialFeatureLevelLossInformation::Describe(engine::Fields& f) {
    f("TextualLossMessage", TextualLossMessage)("Visual", Visual);
}

void IPosOrNegSocialFeatureSettings::DescribeNumbers(engine::Fields& f) {
    f("BotAttackCooldownSessions", BotAttackCooldownSessions)("AttackPlayerCooldownSeconds", AttackPlayerCooldownSeconds);
    f("MaximumActiveActionsOnBoard", MaximumActiveActionsOnBoard)("NegativeSuccessPercentageChance", NegativeSuccessPercentageChance);
}

engine::List<inventory::ItemPtr> PosOrNegSocialFeatureSettings::MatchLevelRewards(match_scene::LevelDifficultyEnum difficulty) const {
    const auto* const entry = m_matchLevelRewardsMap.Find(difficulty);
    return entry && *entry ? (*entry)->Rewards : engine::List<inventory::ItemPtr>();
}

void PosOrNegSocialFeatureSettings::Describe(engine::Fields& f) {
    DescribeNumbers(f);
    f("Prerequisites", Prerequisites)("Rewards", m_rewards)("MatchLevelRewardsMap", m_matchLevelRewardsMap);
    f("LevelLossInformation", LevelLossInformation)("LocalNotificationSettings", LocalNotificationSettings);
}

engine::List<inventory::ItemPtr> PosOrNegSocialFeatureGameSettings::MatchLevelRewards(match_scene::LevelDifficultyEnum difficulty) const {
    const auto* const entry = m_matchLevelRewardsMap.Find(difficulty);
    return entry ? entry->Rewards() : engine::List<inventory::ItemPtr>();
}

void PosOrNegSocialFeatureGameSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    DescribeNumbers(f);
    f("PrerequisitesJson", Prerequisites)("RewardsJson", m_rewardsJson)("MatchLevelRewardsMap", m_matchLevelRewardsMap);
    f("LocalNotificationSettings", LocalNotificationSettings);
}

}  // namespace social
