#pragma once

#include "engine/base/date_time.h"
#include "rules/conditions/types/logic_prerequisites.h"

namespace conditions {

// Compares the level that the player has reached, or another one that is asked about, with a fixed one.
class MatchLevelPrerequisite : public GameComparisonPrerequisite<int> {
public:
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.MatchLevelPrerequisite";

    int MatchLevel() const { return m_matchLevel; }
    std::optional<int> FirstValue(const framework::PrerequisitePackage& parameters) const override;
    std::optional<int> SecondValue(const framework::PrerequisitePackage&) const override { return m_matchLevel; }
    void Describe(engine::Fields& f) override;

private:
    int m_matchLevel = 0;
};

// The level that such conditions wait for; none when they name no level.
std::optional<int> MatchLevelOf(const framework::PrerequisiteCollection& prerequisites);

// The value "MinimumTime" of a package. It is set by whoever asks, after a level, whether the player likes the game.
struct MinimumTimeData {
    engine::DateTime CurrentTime;
    engine::DateTime EndTime;  // when the pause since the last question is over
};

}  // namespace conditions
