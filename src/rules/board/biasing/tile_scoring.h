#pragma once

#include "rules/board/biasing/score_selector.h"
#include "rules/board/biasing/targets.h"

namespace board {

// Scores the tiles and cards of one snapshot by what the player would get there.
class TileScoring {
public:
    static constexpr int k_defaultJailMoneyReward = 20;

    TileScoring(const DiceRollBoardSnapshot& snapshot, const BiasingScoreSelector& scoreSelector)
        : m_snapshot(snapshot), m_rewards(snapshot.ScoringParameters), m_scoreSelector(scoreSelector) {}

    const DiceRollBoardSnapshot& Snapshot() const { return m_snapshot; }
    const RewardScoring& Rewards() const { return m_rewards; }

    BiasingScore CalculateTileScore(const BoardTileSnapshot& tile);
    BiasingScore EvaluateCardCandidate(const CardCandidate& candidate, int currentTileIndex);
    BiasingScore CalculateGoTileScore() const;
    // The deeds that a turn of the Go spinner brings on average.
    static float CalculateAveragePropertyDelta(const BiasingScoringParameters& progress);

private:
    BiasingScore EvaluateTileIndex(int tileIndex);
    BiasingScore CalculateCardTileScore(const BoardTileSnapshot& tile);
    BiasingScore CalculateJailScore() const;
    BiasingScore CalculateFreeParkingScore(const BoardTileSnapshot& tile) const;
    BiasingScore CalculateTaxScore(const BoardTileSnapshot& tile) const;
    BiasingScore CalculateSocialTileScore(const BoardTileSnapshot& tile) const;

    const DiceRollBoardSnapshot& m_snapshot;
    const RewardScoring m_rewards;
    const BiasingScoreSelector& m_scoreSelector;
    engine::List<int> m_cardTilesBeingScored;  // the tiles that are being scored, as their cards may lead in a circle
};

}  // namespace board
