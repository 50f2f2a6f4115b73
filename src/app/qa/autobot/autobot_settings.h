#pragma once

#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "match3/dynamics/matching/match_color.h"

namespace qa {

// How much each thing adds to a move's worth. The move with the highest sum is played.
struct ScoreWeights {
    int SpecialActivation = 0;
    int SpecialCombination = 0;
    int ObjectiveProgress = 0;  // for each cell of an objective that the move hits
    int SpecialCreation = 0;
    int RegularTokenMatch = 0;           // for each matched piece
    int DistanceToObjectiveModifer = 0;  // taken off for each cell between the move and the nearest objective

    void Describe(engine::Fields& f);
};

// The types of the special pieces whose effects the bot knows, and of all special pieces.
struct SpecialTokenIDs {
    std::string HorizontalLineBomb, VerticalLineBomb, AreaBomb, ColourBomb;
    engine::List<std::string> AllSpecialTokens;

    bool IsSpecialToken(const std::string& entityType) const { return AllSpecialTokens.Contains(entityType); }

    void Describe(engine::Fields& f);
};

// The pieces that are to be hit for an objective.
struct ObjectiveEntityAssociation {
    std::string ObjectiveContext;
    engine::List<std::string> Entities;

    void Describe(engine::Fields& f);
};

// How the level bot is called on its page, which buttons it presses on the way from level to level, and how it chooses a move.
class AutobotSettings : public engine::Asset {
public:
    static constexpr const char* k_path = "AutobotSettings";

    struct ProgressionModelSettings {
        std::string Name;
        std::string Description;

        void Describe(engine::Fields& f);
    } RegularProgression;

    struct LauncherSceneInputIDs {
        std::string LandingScreenPermissionsAccept;

        void Describe(engine::Fields& f);
    } LauncherSceneInputs;

    struct WorldSceneInputIDs {
        std::string BoardIntroductionFTUEButton, PropertyIntroductionFTUEButton;
        std::string MainHudPlayButton, LevelEntryPopupPlayButton;

        void Describe(engine::Fields& f);
    } WorldSceneInputs;

    struct GameSceneInputIDs {
        std::string LevelWonPopupDismissButton, PlayOnPopupDismissButton, LevelLostPopupDismissButton;

        void Describe(engine::Fields& f);
    } GameSceneInputs;

    int MaxMovesToEvaluate = 0;
    int MaxMillisecondsForEvaluation = 0;  // in fact ticks of 100 ns, as the engine counts
    qa::ScoreWeights ScoreWeights;
    qa::SpecialTokenIDs SpecialTokenIDs;
    engine::OrderedMap<match3::MatchColorEnum, std::string> ColourTokenIDS;  // the piece of each colour
    engine::List<ObjectiveEntityAssociation> ObjectiveAssociations;

    void Describe(engine::Fields& f) override;
};

}  // namespace qa
