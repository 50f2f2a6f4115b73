#pragma once

#include "game/account/rewards/match_game_rewards.h"
#include "game/account/rewards/weighted_rewards.h"
#include "game/match_scene/levels/level_parameters.h"
#include "kit/framework/conditions/prerequisite.h"

namespace social {

// What a tile pays: as it is, robbed, and boosted.
struct WeightedPosOrNegSocialFeatureRewardsJson {
    account::WeightedJsonInventoryItemCollection UnaffectedRewards, NegativeRewards, PositiveRewards;

    void Describe(engine::Fields& f);
};

struct PosOrNegSocialFeatureRewardsJson {
    engine::OrderedMap<int, WeightedPosOrNegSocialFeatureRewardsJson> RewardsDict;  // by tile

    void Describe(engine::Fields& f);
};

struct PosOrNegSocialFeatureLocalNotificationSettings {
    int NotificationDelayInSeconds = 0;
    engine::OrderedMap<int, std::string> NotificationMessages;

    void Describe(engine::Fields& f);
};

// The cards with which players rob or boost each other's tiles.
class PosOrNegSocialFeatureGameSettings : public settings::GameSettingsDataModel {
public:
    int BotAttackCooldownSessions = 0;
    int AttackPlayerCooldownSeconds = 0;
    int MaximumActiveActionsOnBoard = 0;
    framework::PrerequisiteCollection Prerequisites;
    int NegativeSuccessPercentageChance = 0;
    PosOrNegSocialFeatureRewardsJson Rewards;
    engine::OrderedMap<match_scene::LevelDifficultyEnum, account::JsonRewardsSettings> MatchLevelRewardsMap;
    PosOrNegSocialFeatureLocalNotificationSettings LocalNotificationSettings;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.posornegsocialfeature-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace social
