#pragma once

#include <memory>
#include <optional>

#include "engine/assets/asset.h"
#include "game/framework/level_variants.h"
#include "match3/dynamics/spawning/regulator.h"
#include "rules/account/game_account.h"

namespace match3 {
class IMatchGameSession;
class LevelData;
class MatchLife;
}  // namespace match3

namespace match_scene {

// One step of help for players who have won little lately: the strength counts as long as there were no more wins in the last so many days,
// hours and minutes.
struct WinFrequencyEntry {
    int MinimumLevel = 0;
    int Days = 0, Hours = 0, Minutes = 0;
    int MaxWins = 0;
    float StrengthDelta = 0;

    engine::TimeSpan TimePeriod() const;
    void Describe(engine::Fields& f);
};

// How the designers want the colours of new pieces to lean: below 0 towards matches, above 0 away from them. Each thing that is
// taken into account has a switch.
class MatchGameDistributionDispositionSpecification {
public:
    float GlobalBaseStrength = 0;
    float GlobalMinStrength = 0;
    float GlobalMaxStrength = 0;
    bool UseLevelStrengthOffset = false;  // whether the strength that the level's data asks for is added
    bool UseDistributionSizeStrengthOffset = false;
    engine::List<float> DistributionSizeStrengthDeltas;  // what is added for the level's number of colours, which is the index
    bool UseDynamicStrengthOffset = false;
    engine::List<glm::vec2> DynamicStrengthGraph;  // what is added, by how far the player is behind, from -1 to 1
    bool UseFailedAttemptsStrengthOffset = false;
    int FailedAttemptsEffectStartFromIndex = 0;
    float FailedAttemptsStrengthDeltaPerAffectedIndex = 0;
    float FailedAttemptsStrengthMinDelta = 0;
    float FailedAttemptsStrengthMaxDelta = 0;
    bool UseWinFrequencyStrengthOffset = false;
    engine::List<WinFrequencyEntry> WinFrequencyEntries;

    void Describe(engine::Fields& f);
};

// The designers' wish for levels of certain difficulties.
class MatchGameDistributionDispositionSpecificationSO : public engine::Asset {
public:
    LevelDifficultyFlagsEnum ValidForDifficulties{};
    MatchGameDistributionDispositionSpecification Specification;

    void Describe(engine::Fields& f) override;
};

// Makes a level easier the more often the player has tried it.
class MGRIFailedAttempts : public match3::MGRIDifficultyBreakerBase {
public:
    MGRIFailedAttempts(account::GameAccount& account, const MatchGameDistributionDispositionSpecification& specification);

private:
    bool ShouldRecalculate() const override { return false; }
    int SequenceIndex() const override { return m_attempts; }

    const int m_attempts;
};

// Helps players who have won little lately: the first entry that fits decides.
class MGRIWinFrequency : public match3::MGRICacheableBase {
public:
    MGRIWinFrequency(account::GameAccount& account, const engine::List<WinFrequencyEntry>& entries);
    std::string ToText() const override;

private:
    bool ShouldRecalculate() const override { return false; }
    match3::Number Calculate() override { return m_activeEntry ? m_activeEntry->StrengthDelta : 0; }

    std::optional<WinFrequencyEntry> m_activeEntry;
    int m_winsInTimeWindow = 0;
};

class MatchGameDistributionDispositionUtils {
public:
    static constexpr const char* k_levelDataParameter_DistributionDispositionStrength = "DistributionDispositionStrength";
    static constexpr const char* k_switchableRegulatorKey_OpenPlay = "OpenPlay";
    static constexpr const char* k_switchableRegulatorKey_HeroMode = "HeroMode";

    // Makes a regulator. Without an account it is that of a player who tries the level for the first time and wins often.
    static match3::IMatchGameRegulator& CreateOne(match3::MatchLife& match, match3::IMatchGameSession& session,
                                                  const match3::LevelData& level, engine::Maybe<account::GameAccount> account,
                                                  const MatchGameDistributionDispositionSpecification& specification);
    // Makes one regulator for the play and one for the finale; the play's is active.
    static match3::MGRSwitchable& CreateRegulator(match3::MatchLife& match, match3::IMatchGameSession& session,
                                                  const match3::LevelData& level, account::GameAccount& account,
                                                  const MatchGameDistributionDispositionSpecification& inGame,
                                                  const MatchGameDistributionDispositionSpecification& heroMode);
};

}  // namespace match_scene
