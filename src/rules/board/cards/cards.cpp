#include "rules/board/cards/cards.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"

namespace board {

static const engine::Registered<GoToJailChanceCardSO> s_goToJailChanceCard;
static const engine::Registered<MoveByTilesChanceCardSO> s_moveByTilesChanceCard;
static const engine::Registered<MoveToTileTypeChanceCardSO> s_moveToTileTypeChanceCard;
static const engine::Registered<RewardChanceCardSO> s_rewardChanceCard;
static const engine::Registered<TeleportByTilesChanceCardSO> s_teleportByTilesChanceCard;
static const engine::Registered<TeleportToTileChanceCardSO> s_teleportToTileChanceCard;
static const engine::Registered<TeleportToTileTypeChanceCardSO> s_teleportToTileTypeChanceCard;
static const engine::Registered<RewardTreasureCrateCardSO> s_rewardTreasureCrateCard;
static const engine::Registered<BoardDeckDrawCard> s_boardDeckDrawCard;

void CardSO::Describe(engine::Fields& f) {
    f("CardId", m_cardId)("DescriptionLocaKey", m_descriptionLocaKey)("ActionLocaKey", m_actionLocaKey)("LayoutType", m_layoutType);
    f("ImageSprite", m_imageSprite)("SecondaryImageSprite", m_secondaryImageSprite);
}

void ITreasureCrateCard::Describe(engine::Fields& f) {
    CardSO::Describe(f);
    f("Prerequisites", m_prerequisites);
}

void WeightedChanceCardSO::Describe(engine::Fields& f) {
    IChanceCard::Describe(f);
    f("SelectionWeight", m_selectionWeight);
}

void WeightedTreasureCrateCardSO::Describe(engine::Fields& f) {
    ITreasureCrateCard::Describe(f);
    f("SelectionWeight", m_selectionWeight);
}

void MoveByTilesChanceCardSO::Describe(engine::Fields& f) {
    WeightedChanceCardSO::Describe(f);
    f("MoveAmount", m_moveAmount, engine::FieldStyle::Required);
}

void MoveToTileTypeChanceCardSO::Describe(engine::Fields& f) {
    WeightedChanceCardSO::Describe(f);
    f("TileType", m_tileType, engine::FieldStyle::Required);
}

void RewardChanceCardSO::Describe(engine::Fields& f) {
    WeightedChanceCardSO::Describe(f);
    f("Rewards", m_rewards, engine::FieldStyle::Required);
}

void TeleportByTilesChanceCardSO::Describe(engine::Fields& f) {
    WeightedChanceCardSO::Describe(f);
    f("MoveAmount", m_moveAmount, engine::FieldStyle::Required);
}

void TeleportToTileChanceCardSO::Describe(engine::Fields& f) {
    WeightedChanceCardSO::Describe(f);
    f("DestinationTileId", m_destinationTileId, engine::FieldStyle::Required);
}

void TeleportToTileTypeChanceCardSO::Describe(engine::Fields& f) {
    WeightedChanceCardSO::Describe(f);
    f("TileType", m_tileType, engine::FieldStyle::Required);
}

void RewardTreasureCrateCardSO::Describe(engine::Fields& f) {
    WeightedTreasureCrateCardSO::Describe(f);
    f("Rewards", m_rewards, engine::FieldStyle::Required);
}

void BoardDeckDrawCard::Describe(engine::Fields& f) {
    WeightedTreasureCrateCardSO::Describe(f);
    f("DrawCount", DrawCount);
}

}  // namespace board
