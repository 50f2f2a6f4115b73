#include "game/match_scene/levels/distribution_disposition.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/levels/level_data.h"
#include "match3/core/session/session.h"
#include "rules/analytics/sessions/session_model.h"

namespace match_scene {

using match3::Number;

static const engine::Registered<MatchGameDistributionDispositionSpecificationSO> s_specification;

engine::TimeSpan WinFrequencyEntry::TimePeriod() const { return engine::TimeSpan::Minutes((Days * 24 + Hours) * 60 + Minutes); }

void WinFrequencyEntry::Describe(engine::Fields& f) {
    f("MinimumLevel", MinimumLevel)("Days", Days)("Hours", Hours)("Minutes", Minutes)("MaxWins", MaxWins)("StrengthDelta", StrengthDelta);
}

void MatchGameDistributionDispositionSpecification::Describe(engine::Fields& f) {
    f("GlobalBaseStrength", GlobalBaseStrength)("GlobalMinStrength", GlobalMinStrength)("GlobalMaxStrength", GlobalMaxStrength);
    f("UseLevelStrengthOffset", UseLevelStrengthOffset)("UseDistributionSizeStrengthOffset", UseDistributionSizeStrengthOffset);
    f("DistributionSizeStrengthDeltas", DistributionSizeStrengthDeltas)("UseDynamicStrengthOffset", UseDynamicStrengthOffset);
    f("DynamicStrengthGraph", DynamicStrengthGraph)("UseFailedAttemptsStrengthOffset", UseFailedAttemptsStrengthOffset);
    f("FailedAttemptsEffectStartFromIndex", FailedAttemptsEffectStartFromIndex);
    f("FailedAttemptsStrengthDeltaPerAffectedIndex", FailedAttemptsStrengthDeltaPerAffectedIndex);
    f("FailedAttemptsStrengthMinDelta", FailedAttemptsStrengthMinDelta)("FailedAttemptsStrengthMaxDelta", FailedAttemptsStrengthMaxDelta);
    f("UseWinFrequencyStrengthOffset", UseWinFrequencyStrengthOffset)("WinFrequencyEntries", WinFrequencyEntries);
}

void MatchGameDistributionDispositionSpecificationSO::Describe(engine::Fields& f) {
    f("ValidForDifficulties", ValidForDifficulties)("Specification", Specification);
}

MGRIFailedAttempts::MGRIFailedAttempts(account::GameAccount& account, const MatchGameDistributionDispositionSpecification& specification)
    : MGRIDifficultyBreakerBase("FailedAttempts", 0, specification.FailedAttemptsStrengthMinDelta,
                                specification.FailedAttemptsStrengthMaxDelta, specification.FailedAttemptsStrengthDeltaPerAffectedIndex,
                                specification.FailedAttemptsEffectStartFromIndex),
      m_attempts(account.CurrentMatchLevelStatsCounter().GetStat(account::CurrentMatchGameLevelStatsEnum::NumLevelAttempts)) {
    Recalculate();
}

MGRIWinFrequency::MGRIWinFrequency(account::GameAccount& account, const engine::List<WinFrequencyEntry>& entries)
    : MGRICacheableBase("WinFrequency") {
    const engine::TimeSpan age = account.TimeProvider().UtcNow() - account.Facet<analytics::GameAccountSessionModel>().FirstStart();
    for (const WinFrequencyEntry& entry : entries) {
        // A player who began within the entry's period has few wins in it for that reason alone, so the entry doesn't apply.
        if (age < entry.TimePeriod() || account.MatchGameProgress().GetLevelIndex() < entry.MinimumLevel) continue;
        m_winsInTimeWindow = account.MatchGameLog().WinDates.CountDatesWithinTimeSpanFromNow(entry.TimePeriod());
        if (m_winsInTimeWindow > entry.MaxWins) continue;
        m_activeEntry = entry;
        break;
    }
    Recalculate();
}

std::string MGRIWinFrequency::ToText() const {
    const std::string condition = m_activeEntry ? fmt::format("{} wins in last {} <= {}", m_winsInTimeWindow,
                                                              m_activeEntry->TimePeriod().ToText(), m_activeEntry->MaxWins)
                                                : "none";
    return "Active Condition: " + condition + " " + MGRICacheableBase::ToText();
}

match3::IMatchGameRegulator& MatchGameDistributionDispositionUtils::CreateOne(match3::MatchLife& match, match3::IMatchGameSession& session,
                                                                              const match3::LevelData& level,
                                                                              engine::Maybe<account::GameAccount> account,
                                                                              const MatchGameDistributionDispositionSpecification& s) {
    auto& regulator = match.New<match3::MGRAdditive>(s.GlobalBaseStrength, s.GlobalMinStrength, s.GlobalMaxStrength);

    const auto wish =
        level.TryGetNumberParameter(MatchGameDistributionDispositionUtils::k_levelDataParameter_DistributionDispositionStrength);
    if (s.UseLevelStrengthOffset && wish) regulator.AddInput(match.New<match3::MGRIConstant>("Level", *wish));

    const bool hasColours = !level.grids.empty() && !level.grids.front().distributionSets.empty();
    const int colours = hasColours ? level.grids.front().distributionSets.front().numberOfColours : -1;
    if (s.UseDistributionSizeStrengthOffset && colours >= 0 && colours < s.DistributionSizeStrengthDeltas.Count()) {
        const Number delta = s.DistributionSizeStrengthDeltas[static_cast<std::size_t>(colours)];
        if (delta != 0) regulator.AddInput(match.New<match3::MGRIConstant>("DistributionSize", delta));
    }

    std::vector<match3::IMatchGameRegulatorInput*> breakers;
    if (account && s.UseFailedAttemptsStrengthOffset) breakers.push_back(&match.New<MGRIFailedAttempts>(*account, s));
    if (account && s.UseWinFrequencyStrengthOffset) breakers.push_back(&match.New<MGRIWinFrequency>(*account, s.WinFrequencyEntries));
    if (!breakers.empty()) regulator.AddInput(match.New<match3::MGRIMin>("DifficultyBreakerMin", std::move(breakers), false));

    if (s.UseDynamicStrengthOffset) {
        auto& progress =
            match.New<match3::MGRIProgressAgainstRemainingMoves>("ProgressAgainstRemaining", session.Objectives(), session.MoveTracker());
        std::vector<match3::NumberVector2> points(s.DynamicStrengthGraph.begin(), s.DynamicStrengthGraph.end());
        regulator.AddInput(match.New<match3::MGRGraphBase>("Dynamic", progress, match3::NumberGraph(std::move(points))));
    }
    return regulator;
}

match3::MGRSwitchable& MatchGameDistributionDispositionUtils::CreateRegulator(
    match3::MatchLife& match, match3::IMatchGameSession& session, const match3::LevelData& level, account::GameAccount& account,
    const MatchGameDistributionDispositionSpecification& inGame, const MatchGameDistributionDispositionSpecification& heroMode) {
    auto& regulator = match.New<match3::MGRSwitchable>();
    regulator.AddRegulator(k_switchableRegulatorKey_OpenPlay, CreateOne(match, session, level, account, inGame));
    regulator.AddRegulator(k_switchableRegulatorKey_HeroMode, CreateOne(match, session, level, account, heroMode));
    regulator.TrySetRegulatorWithKey(k_switchableRegulatorKey_OpenPlay);
    return regulator;
}

}  // namespace match_scene
