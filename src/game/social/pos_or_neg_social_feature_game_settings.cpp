#include "game/social/pos_or_neg_social_feature_game_settings.h"

#include "engine/data/fields.h"

namespace social {

void WeightedPosOrNegSocialFeatureRewardsJson::Describe(engine::Fields& f) {
    f("UnaffectedRewards", UnaffectedRewards)("NegativeRewards", NegativeRewards)("PositiveRewards", PositiveRewards);
}

void PosOrNegSocialFeatureRewardsJson::Describe(engine::Fields& f) { f("RewardsDict", RewardsDict); }

void PosOrNegSocialFeatureLocalNotificationSettings::Describe(engine::Fields& f) {
    f("NotificationDelayInSeconds", NotificationDelayInSeconds)("NotificationMessages", NotificationMessages);
}

void PosOrNegSocialFeatureGameSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("BotAttackCooldownSessions", BotAttackCooldownSessions)("AttackPlayerCooldownSeconds", AttackPlayerCooldownSeconds);
    f("MaximumActiveActionsOnBoard", MaximumActiveActionsOnBoard)("PrerequisitesJson", Prerequisites);
    f("NegativeSuccessPercentageChance", NegativeSuccessPercentageChance)("RewardsJson", Rewards);
    f("MatchLevelRewardsMap", MatchLevelRewardsMap)("LocalNotificationSettings", LocalNotificationSettings);
}

}  // namespace social
