#include "rules/board/biasing/tile_scoring.h"

#include "engine/base/numbers.h"

namespace board {

BiasingScore TileScoring::CalculateTileScore(const BoardTileSnapshot& tile) {
    if (!m_snapshot.Configuration.CanPlayerOvertakeOpponent && m_snapshot.HasOpponentAt(tile.TileIndex)) {
        return {BiasingScoreCategory::None, BiasingScore::k_avoid};
    }
    if (!tile.IsLandable) return {BiasingScoreCategory::Dice, BiasingScore::k_avoid};
    switch (tile.TileType) {
        case TileTypeEnum::Property: return m_rewards.CalculatePropertyScore(tile.IsOwned);
        case TileTypeEnum::Chance:
        case TileTypeEnum::TreasureCrate:
        case TileTypeEnum::Railway: return CalculateCardTileScore(tile);
        case TileTypeEnum::Go: return CalculateGoTileScore();
        case TileTypeEnum::Jail: return CalculateJailScore();
        case TileTypeEnum::Utility: return CalculateSocialTileScore(tile);
        case TileTypeEnum::FreeParking: return CalculateFreeParkingScore(tile);
        case TileTypeEnum::Tax: return CalculateTaxScore(tile);
        default: return {};
    }
}

BiasingScore TileScoring::EvaluateTileIndex(int tileIndex) {
    return tileIndex >= 0 && tileIndex < m_snapshot.Tiles.Count() ? CalculateTileScore(m_snapshot.Tiles[tileIndex]) : BiasingScore();
}

BiasingScore TileScoring::EvaluateCardCandidate(const CardCandidate& candidate, int currentTileIndex) {
    switch (candidate.Conveyance) {
        case ConveyanceType::None: return m_rewards.CalculateRewardScore(candidate.RewardData);
        case ConveyanceType::DeltaTiles: return EvaluateTileIndex(m_snapshot.OffsetTile(currentTileIndex, candidate.DeltaTiles));
        case ConveyanceType::NearestTileType:
        case ConveyanceType::TileIndex:
        case ConveyanceType::Jail: return EvaluateTileIndex(candidate.TargetTileIndex);
    }
    return {BiasingScoreCategory::None, BiasingScore::k_avoid};
}

BiasingScore TileScoring::CalculateCardTileScore(const BoardTileSnapshot& tile) {
    constexpr BiasingScore k_noCard{BiasingScoreCategory::Property, BiasingScore::k_avoid};
    if (tile.CardCandidates.empty()) return k_noCard;
    if (m_cardTilesBeingScored.Contains(tile.TileIndex)) return {};

    m_cardTilesBeingScored.Add(tile.TileIndex);
    std::vector<BiasingScore> scores;
    for (const CardCandidate& candidate : tile.CardCandidates) scores.push_back(EvaluateCardCandidate(candidate, tile.TileIndex));
    m_cardTilesBeingScored.pop_back();

    if (tile.TileType == TileTypeEnum::TreasureCrate) return std::ranges::max(scores, {}, &BiasingScore::Value);
    const auto best = m_scoreSelector.SelectBestScore(scores);
    return best ? scores[*best] : k_noCard;
}

BiasingScore TileScoring::CalculateGoTileScore() const {
    if (m_snapshot.Configuration.UseNewGoTileBehavior) return {BiasingScoreCategory::Property, 0};
    return m_rewards.CalculateBoardCompletionScore(CalculateAveragePropertyDelta(m_snapshot.ScoringParameters));
}

float TileScoring::CalculateAveragePropertyDelta(const BiasingScoringParameters& progress) {
    const int groups = std::min(progress.PropertyGroupNewCardChances.Count(), progress.PropertyGroupsOwned.Count());
    if (groups == 0) return 0;
    const float duplicate = 1 / static_cast<float>(progress.DuplicatesRequiredForDeed);
    float sum = 0;
    for (int i = 0; i < groups; ++i) {
        const float chance = progress.PropertyGroupNewCardChances[i];
        sum += progress.PropertyGroupsOwned[i] ? duplicate * (1 - chance) : chance;
    }
    return sum / static_cast<float>(groups);
}

BiasingScore TileScoring::CalculateJailScore() const {
    if (m_snapshot.Configuration.UseNewJailTileBehavior) return m_rewards.CalculateTileTypeInteractionScore(TileTypeEnum::Jail);
    return m_rewards.CalculateMoneyRewardScore(
        engine::ToInt(m_snapshot.ScoringParameters.JailTileOverrideValue.value_or(k_defaultJailMoneyReward)));
}

BiasingScore TileScoring::CalculateFreeParkingScore(const BoardTileSnapshot& tile) const {
    if (!m_snapshot.Configuration.UseNewFreeParkingBehavior) return CalculateSocialTileScore(tile);
    if (tile.FreeParkingRewardAmount > 0) return m_rewards.CalculateTileTypeInteractionScore(tile.TileType);
    return {BiasingScoreCategory::TileTypeInteraction, BiasingScore::k_avoid};
}

BiasingScore TileScoring::CalculateTaxScore(const BoardTileSnapshot& tile) const {
    return m_snapshot.Configuration.UseNewTaxTileBehavior ? m_rewards.CalculateTileTypeInteractionScore(tile.TileType)
                                                          : CalculateSocialTileScore(tile);
}

BiasingScore TileScoring::CalculateSocialTileScore(const BoardTileSnapshot& tile) const {
    if (tile.SocialTileRewardIsShard) return m_rewards.CalculateShardRewardScore();
    if (tile.SocialTileRewardValue > 0.f) return m_rewards.CalculateMoneyRewardScore(engine::ToInt(*tile.SocialTileRewardValue));
    return {BiasingScoreCategory::Money, BiasingScore::k_avoid};
}

}  // namespace board
