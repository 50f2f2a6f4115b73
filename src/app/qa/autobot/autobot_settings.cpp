/*
 * Ties the fields of the bot's settings asset to the names under which the engine's field visitor
 * knows them. AutobotSettings::Describe hands over the nested groups, and each group describes its
 * own fields in turn. A field that is left out of its Describe is unknown to the visitor.
 */
#include "app/qa/autobot/autobot_settings.h"

#include "engine/data/fields.h"

namespace qa {

// Exists for the effect of its construction; nothing else here uses it.
static const engine::Registered<AutobotSettings> s_autobotSettings;

void ScoreWeights::Describe(engine::Fields& f) {
    f("SpecialActivation", SpecialActivation)("SpecialCombination", SpecialCombination)("ObjectiveProgress", ObjectiveProgress);
    f("SpecialCreation", SpecialCreation)("RegularTokenMatch", RegularTokenMatch);
    f("DistanceToObjectiveModifer", DistanceToObjectiveModifer);
}

void SpecialTokenIDs::Describe(engine::Fields& f) {
    f("HorizontalLineBomb", HorizontalLineBomb)("VerticalLineBomb", VerticalLineBomb)("AreaBomb", AreaBomb)("ColourBomb", ColourBomb);
    // A list of its own, not built from the four IDs above: IsSpecialToken looks only here, so a
    // special piece must be in it even if it is named above.
    f("AllSpecialTokens", AllSpecialTokens);
}

void ObjectiveEntityAssociation::Describe(engine::Fields& f) { f("ObjectiveContext", ObjectiveContext)("Entities", Entities); }

void AutobotSettings::ProgressionModelSettings::Describe(engine::Fields& f) { f("Name", Name)("Description", Description); }

void AutobotSettings::LauncherSceneInputIDs::Describe(engine::Fields& f) {
    f("LandingScreenPermissionsAccept", LandingScreenPermissionsAccept);
}

void AutobotSettings::WorldSceneInputIDs::Describe(engine::Fields& f) {
    f("BoardIntroductionFTUEButton", BoardIntroductionFTUEButton)("PropertyIntroductionFTUEButton", PropertyIntroductionFTUEButton);
    f("MainHudPlayButton", MainHudPlayButton)("LevelEntryPopupPlayButton", LevelEntryPopupPlayButton);
}

void AutobotSettings::GameSceneInputIDs::Describe(engine::Fields& f) {
    f("LevelWonPopupDismissButton", LevelWonPopupDismissButton)("PlayOnPopupDismissButton", PlayOnPopupDismissButton);
    f("LevelLostPopupDismissButton", LevelLostPopupDismissButton);
}

void AutobotSettings::Describe(engine::Fields& f) {
    // The button groups go by the names of their types, not of their members: the key is
    // LauncherSceneInputIDs, the member LauncherSceneInputs.
    f("RegularProgression", RegularProgression)("LauncherSceneInputIDs", LauncherSceneInputs);
    f("WorldSceneInputIDs", WorldSceneInputs)("GameSceneInputIDs", GameSceneInputs);
    // Both limits are handed to the board's move evaluation. At 100 ns a tick, a value of 50000
    // allows 5 ms.
    f("MaxMovesToEvaluate", MaxMovesToEvaluate)("MaxMillisecondsForEvaluation", MaxMillisecondsForEvaluation);
    f("ScoreWeights", ScoreWeights)("SpecialTokenIDs", SpecialTokenIDs)("ColourTokenIDS", ColourTokenIDS);
    f("ObjectiveAssociations", ObjectiveAssociations);
}

}  // namespace qa
