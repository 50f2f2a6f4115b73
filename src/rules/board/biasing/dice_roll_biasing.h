#pragma once

#include "rules/board/biasing/tile_scoring.h"

namespace board {

// A total's score in the two ways in which it may come up; none for a way that is impossible or not offered.
struct DiceRollScore {
    std::optional<BiasingScore> NonDoubleScore;
    std::optional<BiasingScore> DoubleScore;
};

// The scores of all totals, ascending by total.
using DiceRollScores = engine::OrderedMap<int, DiceRollScore>;

// Scores every total by the tile that it leads to, by Go on the way, and by opponents in the way.
class DiceRollScoring {
public:
    DiceRollScoring(const DiceRollBoardSnapshot& snapshot, IRandomProvider& randomProvider, const BiasingScoreSelector& scoreSelector)
        : m_snapshot(snapshot), m_randomProvider(randomProvider), m_tileScoring(snapshot, scoreSelector) {}

    // Whether more deeds are missing than the player can expect dice. Only then are doubles offered, which give one.
    static bool CalculateDiceNeeded(const BiasingScoringParameters& progress);
    DiceRollScores GetScoresForDiceRolls(const DiceConfig& config);

private:
    std::optional<BiasingScore> ScoreTotal(int total);
    bool IsOpponentInTheWay(int total) const;
    BiasingScore CombineWithGo(const BiasingScore& score) const;
    float GetDeltaFromScore(const BiasingScore& propertyScore) const;

    const DiceRollBoardSnapshot& m_snapshot;
    IRandomProvider& m_randomProvider;
    TileScoring m_tileScoring;
};

// Picks a total, and whether it is a double.
class DiceRollSelector {
public:
    DiceRollSelector(IRandomProvider& randomProvider, const BiasingScoreSelector& scoreSelector)
        : m_randomProvider(randomProvider), m_scoreSelector(scoreSelector) {}

    // The best total, still without faces; none when nothing has a score.
    std::optional<DiceRollResult> TryGetRandomHighestDiceRollScore(const DiceRollScores& scores) const;

private:
    bool PrefersDouble(const BiasingScore& nonDoubleScore, const BiasingScore& doubleScore) const;

    IRandomProvider& m_randomProvider;
    const BiasingScoreSelector& m_scoreSelector;
};

// Decides a roll: the total that serves the goal that the player lags furthest behind, and faces that make it up.
class DiceRollBiasingHandler {
public:
    DiceRollBiasingHandler(IRandomProvider& randomProvider, const BiasingScoreSelector& scoreSelector)
        : m_randomProvider(randomProvider), m_scoreSelector(scoreSelector) {}

    // Decides a roll; without a snapshot it is a fair one.
    DiceRollResult ResolveDiceRoll(const std::optional<DiceRollBoardSnapshot>& snapshot, const DiceConfig& config) const;

private:
    DiceRollResult RollUnbiased(const DiceConfig& config) const;
    engine::List<int> DecomposeDiceRoll(int total, bool isDouble, const DiceConfig& config) const;

    IRandomProvider& m_randomProvider;
    const BiasingScoreSelector& m_scoreSelector;
};

}  // namespace board
