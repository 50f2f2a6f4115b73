// Conditions on the levels: how far the player has come, and how the last one went.
#include "rules/conditions/types/level_prerequisites.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "rules/account/game_account.h"
#include "rules/account/progress/end_of_content_state_provider.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/conditions/game_prerequisite_package.h"

namespace conditions {

using framework::PrerequisitePackage;

// The level comes from the package if it carries an override, and otherwise from the account. With
// an override no account is needed; with neither there is no value to compare.
std::optional<int> MatchLevelPrerequisite::FirstValue(const PrerequisitePackage& parameters) const {
    if (const auto level = parameters.GetInt(GamePrerequisiteParamTypes::k_overrideLevelIndex)) return level;
    const auto account = AccountIn(parameters);
    return account ? std::optional(account->MatchGameProgress().GetLevelIndex()) : std::nullopt;
}

void MatchLevelPrerequisite::Describe(engine::Fields& f) {
    GameComparisonPrerequisite::Describe(f);
    f("MatchLevel", m_matchLevel);
}

// Returns the level of the first such condition in list order and ignores its comparison. It does
// not look inside nested conditions: for an ANDPrerequisite holding level 5, then level 10, then
// level 20, the result is 10.
std::optional<int> MatchLevelOf(const framework::PrerequisiteCollection& prerequisites) {
    for (const auto& prerequisite : prerequisites.prerequisites) {
        if (const auto* const level = dynamic_cast<const MatchLevelPrerequisite*>(prerequisite.get())) return level->MatchLevel();
    }
    return {};
}

namespace {

struct MinimumLevelPrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.MinimumLevelPrerequisite";
    int MinimumLevel = 0;

    // Reads the level from the package alone and never falls back to the account, unlike
    // MatchLevelPrerequisite. A package without a level fails even when MinimumLevel is 0.
    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto level = parameters.GetInt(GamePrerequisiteParamTypes::k_matchGameLevelPackageKey);
        return level && *level >= MinimumLevel;
    }
    void Describe(engine::Fields& f) override { f("MinimumLevel", MinimumLevel); }
};

// Whether the level lies in the range, its ends included.
struct MatchLevelWithinRangePrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.MatchLevelWithinRangePrerequisite";
    int MinimumLevel = 0, MaximumLevel = 0;

    // With 5 and 9 as limits, levels 5 and 9 are met and 10 is not. If MinimumLevel is above
    // MaximumLevel, no level is met. The starting values of 0 and 0 admit level 0 alone.
    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto level = parameters.GetInt(GamePrerequisiteParamTypes::k_matchGameLevelPackageKey);
        return level && *level >= MinimumLevel && *level <= MaximumLevel;
    }
    void Describe(engine::Fields& f) override { f("MinimumLevel", MinimumLevel)("MaximumLevel", MaximumLevel); }
};

// Tests for membership, not for progress: a list of 10 and 20 is met by level 10 but not by 11. An
// empty list is met by no level.
struct LevelIndexCompletedPrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.LevelIndexCompletedPrerequisite";
    engine::List<int> LevelIndices;

    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto level = parameters.GetInt("LevelIndex");
        return level && LevelIndices.Contains(*level);
    }
    void Describe(engine::Fields& f) override { f("LevelIndices", LevelIndices); }
};

// Met when the difficulty in the package is one of those listed. If the package names no
// difficulty, or the list is empty, it is not met.
struct LastLevelDifficultyPrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.LastLevelDifficultyPrerequisite";
    engine::List<match_scene::LevelDifficultyEnum> LastLevelDifficulties;

    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto difficulty = parameters.GetEnum<match_scene::LevelDifficultyEnum>("LastLevelDifficulty");
        return difficulty && LastLevelDifficulties.Contains(*difficulty);
    }
    void Describe(engine::Fields& f) override { f("LastLevelDifficulties", LastLevelDifficulties); }
};

struct LastLevelWonPrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.LastLevelWonPrerequisite";

    bool IsMet(const PrerequisitePackage& parameters) const override {
        // A package without an outcome is not equal to Won, so the condition fails before there is
        // a result to judge.
        return parameters.GetEnum<match_scene::MatchOutcome>("LastMatchOutcome") == match_scene::MatchOutcome::Won;
    }
};

// Has no data of its own: both moments come from the package, so whoever builds the package
// decides how long the pause lasts. It is met from the exact EndTime on.
struct MinimumTimePrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.MinimumTimePrerequisite";

    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto times = parameters.Get<MinimumTimeData>("MinimumTime");
        return times && times->CurrentTime >= times->EndTime;
    }
};

// Asks a question about the end of content, such as whether the player has reached it. Met when the answer is `Target`.
template <bool (account::IEndOfContentStateProvider::*Question)() const>
struct EndOfContentPrerequisiteBase : framework::IPrerequisite {
    // Target false is not the plain opposite of true: if the service is missing, neither is met.
    bool Target = false;

    bool IsMet(const PrerequisitePackage& parameters) const override {
        // The service is reached through GamePrerequisitePackage and not through the base class,
        // so a package of another kind fails the cast and the condition is not met. The member
        // function given as the template's argument is then called on the service.
        const auto* const package = dynamic_cast<const GamePrerequisitePackage*>(&parameters);
        return package && package->EndOfContentService() && (*package->EndOfContentService().*Question)() == Target;
    }
    void Describe(engine::Fields& f) override { f("Target", Target); }
};

// Asks about the content itself, while the next one asks whether the player takes part in what
// comes after it. The two answers are read independently.
struct EndOfLevelContentPrerequisite : EndOfContentPrerequisiteBase<&account::IEndOfContentStateProvider::IsInEndOfContent> {
    static constexpr const char* k_typeName = "Game.Scripts.Services.Prerequisites.EndOfLevelContentPrerequisite";
};

struct EndOfContentParticipationPrerequisite
    : EndOfContentPrerequisiteBase<&account::IEndOfContentStateProvider::IsPlayerParticipatingInEndOfContent> {
    static constexpr const char* k_typeName = "Game.Scripts.Services.Prerequisites.EndOfContentParticipationPrerequisite";
};

// Apart from MatchLevelPrerequisite, these types are in an unnamed namespace, so this file has to
// register them. A new condition needs a line here.
const engine::Registered<MatchLevelPrerequisite> s_matchLevel;
const engine::Registered<MinimumLevelPrerequisite> s_minimumLevel;
const engine::Registered<MatchLevelWithinRangePrerequisite> s_matchLevelWithinRange;
const engine::Registered<LevelIndexCompletedPrerequisite> s_levelIndexCompleted;
const engine::Registered<LastLevelDifficultyPrerequisite> s_lastLevelDifficulty;
const engine::Registered<LastLevelWonPrerequisite> s_lastLevelWon;
const engine::Registered<MinimumTimePrerequisite> s_minimumTime;
const engine::Registered<EndOfLevelContentPrerequisite> s_endOfLevelContent;
const engine::Registered<EndOfContentParticipationPrerequisite> s_endOfContentParticipation;

}  // namespace

}  // namespace conditions
