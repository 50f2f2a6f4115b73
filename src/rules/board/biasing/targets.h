#pragma once

#include "rules/board/biasing/results.h"

namespace board {

// Where the player should be by now: deeds go by the rolls made, everything else by the levels played.
struct BiasingTargets {
    float PropertyTarget = 0;  // the deeds that the player should have after the coming roll
    int MoneyTarget = 0;
    AmountsByType InventoryTargets;  // for everything but money
    AmountsByType TimedInventoryTargets;
    CountsByTileType TileTypeInteractionTargets;
};

struct BiasingTargetCalculator {
    static constexpr int k_MoneyInventoryTypeEnum = static_cast<int>(BiasingScoreCategory::Money);

    static BiasingTargets CalculateAllTargets(const BiasingScoringParameters& progress);
    static float CalculatePropertyTargetForNextDiceRoll(int totalPropertiesOnBoard, int rollsUntilBoardComplete, int currentDiceRollCount);
};

// What the biasing reckons that a level is worth.
constexpr double k_expectedDicePerLevel = 1.3;

// Scores what the player may be given against the targets of this moment.
class RewardScoring {
public:
    explicit RewardScoring(const BiasingScoringParameters& progress)
        : m_progress(progress), m_targets(BiasingTargetCalculator::CalculateAllTargets(progress)) {}

    const BiasingTargets& Targets() const { return m_targets; }

    BiasingScore CalculateRewardScore(const std::optional<CardRewardData>& reward) const;
    BiasingScore CalculateMoneyRewardScore(int deltaMoney) const;
    BiasingScore CalculateDiceRewardScore(int deltaDice) const;
    BiasingScore CalculateTimedRewardScore(CardRewardType rewardType, int durationSeconds) const;
    BiasingScore CalculateBoostRewardScore(CardRewardType rewardType, int deltaQuantity) const;
    BiasingScore CalculateShardRewardScore() const;

    // A deed's score. One that the player holds already counts for a share of a new one.
    BiasingScore CalculatePropertyScore(bool isOwned) const;
    // The score that so many additional deeds would bring; deeds beyond those of the board don't count.
    BiasingScore CalculateBoardCompletionScore(float deltaProperties) const;
    BiasingScore CalculateTileTypeInteractionScore(TileTypeEnum type) const;

    static BiasingScoreCategory MapRewardTypeToCategory(CardRewardType rewardType);

private:
    const BiasingScoringParameters& m_progress;
    const BiasingTargets m_targets;
};

}  // namespace board
