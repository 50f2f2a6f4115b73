#include "rules/board/biasing/dice_roll_biasing.h"

#include "engine/base/numbers.h"

namespace board {

static_assert(DiceConfig::NumberOfDice == 2, "Doubles and faces are worked out for two dice");

bool DiceRollScoring::CalculateDiceNeeded(const BiasingScoringParameters& progress) {
    const int levelsLeft = std::max(0, progress.TargetNumLevelsForBoard - progress.NumLevelsPlayed);
    const double expectedDice = engine::RoundHalfEven(levelsLeft * k_expectedDicePerLevel + progress.CurrentDiceInventory);
    return progress.TotalPropertiesOnBoard - progress.CurrentPropertyCount > expectedDice;
}

DiceRollScores DiceRollScoring::GetScoresForDiceRolls(const DiceConfig& config) {
    const bool diceNeeded = CalculateDiceNeeded(m_snapshot.ScoringParameters);
    const int minRoll = 2 * config.MinValuePerDie, maxRoll = 2 * config.MaxValuePerDie;
    DiceRollScores scores;
    for (int total = minRoll; total <= maxRoll; ++total) {
        const auto score = ScoreTotal(total);
        if (!score) continue;
        DiceRollScore& entry = scores[total];
        if (total != minRoll && total != maxRoll) entry.NonDoubleScore = score;
        if (diceNeeded && total % 2 == 0) entry.DoubleScore = score;
    }
    return scores;
}

std::optional<BiasingScore> DiceRollScoring::ScoreTotal(int total) {
    const int landing = m_snapshot.OffsetTile(m_snapshot.CurrentTileIndex, total);
    const auto tile = std::ranges::find(m_snapshot.Tiles, landing, &BoardTileSnapshot::TileIndex);
    if (tile == m_snapshot.Tiles.end()) return std::nullopt;
    const BiasingScore score = m_tileScoring.CalculateTileScore(*tile);
    if (IsOpponentInTheWay(total)) return BiasingScore{BiasingScoreCategory::None, BiasingScore::k_avoid};
    const bool passesGo = landing > 0 && landing < m_snapshot.CurrentTileIndex;
    return passesGo ? CombineWithGo(score) : score;
}

bool DiceRollScoring::IsOpponentInTheWay(int total) const {
    if (m_snapshot.Configuration.CanPlayerOvertakeOpponent) return false;
    for (int step = 1; step <= total; ++step) {
        if (m_snapshot.HasOpponentAt(m_snapshot.OffsetTile(m_snapshot.CurrentTileIndex, step))) return true;
    }
    return false;
}

// Go always counts towards deeds: with another deed the gains add up, with anything else the more urgent goal counts.
BiasingScore DiceRollScoring::CombineWithGo(const BiasingScore& score) const {
    const BiasingScore go = m_tileScoring.CalculateGoTileScore();
    if (score.Category == go.Category) {
        return m_tileScoring.Rewards().CalculateBoardCompletionScore(GetDeltaFromScore(score) + GetDeltaFromScore(go));
    }
    if (score.Value > go.Value) return score;
    if (go.Value > score.Value) return go;
    return m_randomProvider.Range(0, 2) == 1 ? go : score;
}

float DiceRollScoring::GetDeltaFromScore(const BiasingScore& propertyScore) const {
    const float target = m_tileScoring.Rewards().Targets().PropertyTarget;
    return target - target * propertyScore.Value - static_cast<float>(m_snapshot.ScoringParameters.CurrentPropertyCount);
}

std::optional<DiceRollResult> DiceRollSelector::TryGetRandomHighestDiceRollScore(const DiceRollScores& scores) const {
    Scores<int> nonDoubles, doubles;
    for (const auto& [total, score] : scores) {
        if (score.NonDoubleScore) nonDoubles.Set(total, *score.NonDoubleScore);
        if (score.DoubleScore) doubles.Set(total, *score.DoubleScore);
    }
    const auto bestNonDouble = m_scoreSelector.SelectBestScore(nonDoubles);
    const auto bestDouble = m_scoreSelector.SelectBestScore(doubles);
    if (!bestNonDouble && !bestDouble) return std::nullopt;
    const bool isDouble = !bestNonDouble || (bestDouble && PrefersDouble(bestNonDouble->second, bestDouble->second));
    return DiceRollResult{.Total = (isDouble ? bestDouble : bestNonDouble)->first, .IsMeantAsDouble = isDouble};
}

bool DiceRollSelector::PrefersDouble(const BiasingScore& nonDoubleScore, const BiasingScore& doubleScore) const {
    constexpr int k_chanceOfDouble = 50;
    const float plain = nonDoubleScore.Value, doubled = doubleScore.Value;
    if (plain == doubled) return m_randomProvider.Range(1, 101) <= k_chanceOfDouble;
    const bool bothFallShortOfOneGoal = nonDoubleScore.Category == doubleScore.Category && plain >= 0 && doubled >= 0;
    return bothFallShortOfOneGoal ? doubled < plain : doubled > plain;
}

DiceRollResult DiceRollBiasingHandler::ResolveDiceRoll(const std::optional<DiceRollBoardSnapshot>& snapshot,
                                                       const DiceConfig& config) const {
    if (!snapshot) return RollUnbiased(config);
    const DiceRollScores scores = DiceRollScoring(*snapshot, m_randomProvider, m_scoreSelector).GetScoresForDiceRolls(config);
    auto result = DiceRollSelector(m_randomProvider, m_scoreSelector).TryGetRandomHighestDiceRollScore(scores);
    if (!result) return RollUnbiased(config);
    result->Roll = DecomposeDiceRoll(result->Total, result->IsMeantAsDouble, config);
    return *result;
}

DiceRollResult DiceRollBiasingHandler::RollUnbiased(const DiceConfig& config) const {
    DiceRollResult result;
    for (int die = 0; die < DiceConfig::NumberOfDice; ++die) {
        result.Total += result.Roll.emplace_back(m_randomProvider.Range(config.MinValuePerDie, config.MaxValuePerDie + 1));
    }
    return result;
}

engine::List<int> DiceRollBiasingHandler::DecomposeDiceRoll(int total, bool isDouble, const DiceConfig& config) const {
    if (isDouble) return {total / 2, total / 2};
    engine::List<int> firstFaces;
    for (int first = config.MinValuePerDie; first <= config.MaxValuePerDie; ++first) {
        const int second = total - first;
        if (second != first && second >= config.MinValuePerDie && second <= config.MaxValuePerDie) firstFaces.Add(first);
    }
    const int first = m_randomProvider.Choose(firstFaces);
    return {first, total - first};
}

}  // namespace board
