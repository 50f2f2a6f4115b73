#include "rules/board/actions/board_snapshot_provider.h"

#include "rules/account/game_account.h"
#include "rules/board/data/biasing_settings.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/events/shard.h"

namespace board {

namespace {

using account::CurrentActiveBoardStatsEnum;
using account::InventoryTypeEnum;

std::optional<int> AmountOfMoney(const inventory::ItemPtr& reward) {
    const auto* const item = dynamic_cast<const account::InventoryItem*>(reward.get());
    return item && item->InventoryType() == InventoryTypeEnum::Money ? std::optional(item->Amount()) : std::nullopt;
}

AmountsByType ByTypeNumber(const InventoryTypeIntDictionary& amounts) {
    AmountsByType byNumber;
    for (const auto& [type, amount] : amounts) byNumber.Set(static_cast<int>(type), amount);
    return byNumber;
}

AmountsByType ByTypeNumber(const account::InventoryStatRecord& record) {
    AmountsByType byNumber;
    for (const auto type : engine::EnumValues<InventoryTypeEnum>()) byNumber.Set(static_cast<int>(type), record.GetRecord(type));
    return byNumber;
}

// Whether the tile does no more than hand out a gift.
bool IsSocialTile(TileTypeEnum type, const GameConfiguration& configuration) {
    return type == TileTypeEnum::Utility || (type == TileTypeEnum::Tax && !configuration.UseNewTaxTileBehavior) ||
           (type == TileTypeEnum::FreeParking && !configuration.UseNewFreeParkingBehavior);
}

}  // namespace

BoardSnapshotProvider::BoardSnapshotProvider(account::GameAccount& account, const BoardService& boardService,
                                             const config::GameConfigurationService& configuration,
                                             engine::Maybe<const IBoardOpponents> opponents,
                                             engine::Maybe<const ISocialTileRewards> socialTileRewards, bool exclusivePropertyMode)
    : m_account(account),
      m_boardService(boardService),
      m_board(*boardService.CurrentBoardInfo()),
      m_configuration(configuration),
      m_opponents(opponents),
      m_socialTileRewards(socialTileRewards),
      m_exclusivePropertyMode(exclusivePropertyMode) {}

DiceRollBoardSnapshot BoardSnapshotProvider::CreateDiceRollSnapshot(const BoardGameBiasingInitialisationSettings& initialisationSettings,
                                                                    const CardCandidateBuilder& cards, int freeParkingReward) const {
    DiceRollBoardSnapshot snapshot{
        .BoardTileCount = m_board.TileCount(), .ScoringParameters = BuildProgress(), .Configuration = BuildGameConfiguration()};
    AddYields(snapshot.ScoringParameters);
    snapshot.ScoringParameters.PropertyGroupNewCardChances = BuildPropertyGroupNewCardChances(initialisationSettings);
    if (m_opponents && m_opponents->IsActive()) snapshot.OpponentTileIndices = m_opponents->OpponentTileIndices();

    for (int index = 0; index < m_board.TileCount(); ++index) {
        const ITileInfo& info = *m_board.GetTileInfo(index);
        BoardTileSnapshot& tile = snapshot.Tiles.emplace_back(BuildTileSnapshot(info, snapshot.Configuration));
        tile.CardCandidates = cards.BuildCardCandidatesForTile(info);
        if (tile.TileType == TileTypeEnum::FreeParking) tile.FreeParkingRewardAmount = freeParkingReward;
    }
    return snapshot;
}

BiasingScoringParameters BoardSnapshotProvider::BuildProgress() const {
    const BoardGameBiasingSettings& settings = m_board.BoardGameBiasingSettings();
    account::GameAccountBoard& progress = m_account.Board();
    const int levelsPlayed = m_account.MatchGameProgress().GetLevelIndex() - progress.GetLevelIndexAtStartOfBoard();
    return {.CurrentMoney = progress.InventoryAccruedCurrentBoard.GetRecord(InventoryTypeEnum::Money),
            .DuplicatesRequiredForDeed = m_boardService.PropertyEstateAgent().DuplicatesRequiredForDeed(),
            .NumLevelsPlayed = std::min(levelsPlayed, settings.TargetNumLevelsForBoard),
            .TargetNumLevelsForBoard = settings.TargetNumLevelsForBoard,
            .CurrentDiceInventory = m_account.Inventory().GetQuantity(InventoryTypeEnum::Dice),
            .DiceRolledSinceStartOfBoard = progress.Stats.GetStat(CurrentActiveBoardStatsEnum::DiceRolled),
            .TotalPropertiesOnBoard = m_board.GetTotalPropertiesCountForAllLevels(),
            .RollsUntilBoardComplete = settings.RollsUntilBoardComplete,
            .ExclusivePropertyMode = m_exclusivePropertyMode};
}

void BoardSnapshotProvider::AddYields(BiasingScoringParameters& scoring) const {
    const BoardGameBiasingSettings& settings = m_board.BoardGameBiasingSettings();
    const account::GameAccountBoard& progress = m_account.Board();
    scoring.InventoryAccruedAmounts = ByTypeNumber(progress.InventoryAccruedCurrentBoard);
    scoring.TimedInventoryAccruedSeconds = ByTypeNumber(progress.TimedInventoryAccruedCurrentBoard);
    scoring.TargetInventoryAcquisitions = ByTypeNumber(settings.TargetInventoryTypeAcquisitionForBoard);
    scoring.TargetTimedInventoryAcquisitions = ByTypeNumber(settings.TargetTimedInventoryTypeAcquisitionForBoard);
    scoring.ShardRewardsGranted = progress.Stats.GetStat(CurrentActiveBoardStatsEnum::ActionCardShardsRewarded);
    scoring.ShardSystemEnabled = m_configuration.TryGetValue(config::GameConfigurationBoolEnum::ShardSystemEnabled).value_or(false);
    scoring.TileTypeInteractionTargets = settings.TargetNumInteractionsWithTiles;
    scoring.JailTileOverrideValue = CalculateJailOverrideValue();
}

std::optional<float> BoardSnapshotProvider::CalculateJailOverrideValue() const {
    const auto money = AmountOfMoney(m_board.BoardGameBiasingSettings().JailBiasingOverrideValue);
    return money ? std::optional(static_cast<float>(*money)) : std::nullopt;
}

engine::List<float> BoardSnapshotProvider::BuildPropertyGroupNewCardChances(const BoardGameBiasingInitialisationSettings& settings) const {
    engine::List<float> chances;
    for (const auto& segment : settings.PropertyGroupSpinnerSettings()) chances.Add(segment.NewCardChance * 0.01f);
    chances.resize(m_board.PropertyGroupCount());
    return chances;
}

GameConfiguration BoardSnapshotProvider::BuildGameConfiguration() const {
    using enum config::GameConfigurationStringEnum;
    const auto isNew = [this](config::GameConfigurationStringEnum key) { return m_configuration.TryGetValue(key) == "NewVariation"; };
    return {.UseNewGoTileBehavior = isNew(GoTileBehaviourVariation),
            .UseNewFreeParkingBehavior = isNew(FreeParkingTileBehaviourVariation),
            .UseNewTaxTileBehavior = isNew(TaxTilesBehaviourVariation),
            .CanPlayerOvertakeOpponent = !m_opponents || m_opponents->CanPlayerOvertakeOpponent(),
            .UseNewJailTileBehavior = isNew(JailTileBehaviourVariation)};
}

BoardTileSnapshot BoardSnapshotProvider::BuildTileSnapshot(const ITileInfo& tile, const GameConfiguration& configuration) const {
    BoardTileSnapshot snapshot{.TileIndex = tile.IndexOnBoard(), .TileType = tile.Type(), .IsLandable = CanTileTypeBeLandedOn(tile.Type())};
    if (!IsSocialTile(tile.Type(), configuration)) return snapshot;
    const auto rewards = ResolveSocialTileRewards(tile.IndexOnBoard());
    snapshot.SocialTileRewardValue = CalculateSocialTileRewardValue(rewards);
    snapshot.SocialTileRewardIsShard = rewards.size() == 1 && dynamic_cast<const events::Shard*>(rewards[0].get());
    return snapshot;
}

bool BoardSnapshotProvider::CanTileTypeBeLandedOn(TileTypeEnum type) const {
    if (m_exclusivePropertyMode) return type == TileTypeEnum::Property;
    const int* const target = m_board.BoardGameBiasingSettings().TargetNumInteractionsWithTiles.Find(type);
    return target && *target != 0;
}

engine::List<inventory::ItemPtr> BoardSnapshotProvider::ResolveSocialTileRewards(int tileIndex) const {
    const auto left = m_socialTileRewards ? m_socialTileRewards->TryGetRewards(tileIndex) : std::nullopt;
    return left.value_or(m_board.BoardGameBiasingSettings().DefaultSocialTileRewards);
}

std::optional<float> BoardSnapshotProvider::CalculateSocialTileRewardValue(const engine::List<inventory::ItemPtr>& rewards) {
    if (rewards.empty()) return std::nullopt;
    float sum = 0, count = 0;
    for (const inventory::ItemPtr& reward : rewards) {
        const auto money = AmountOfMoney(reward);
        if (!money) continue;
        sum += static_cast<float>(*money);
        ++count;
    }
    return count > 0 ? sum / count : 0;
}

}  // namespace board
