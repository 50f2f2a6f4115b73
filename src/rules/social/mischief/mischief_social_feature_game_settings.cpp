#include "rules/social/mischief/mischief_social_feature_game_settings.h"

#include "engine/data/fields.h"

namespace social {

void MischiefSocialFeatureGameSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("Prerequisites", Prerequisites)("NumOpponents", NumOpponents)("NumRollsUntilOvertakingAllowed", NumRollsUntilOvertakingAllowed);
    f("MaxNumberOfOvertakeInteractionsPerRoll", MaxNumberOfOvertakeInteractionsPerRoll);
}

}  // namespace social
