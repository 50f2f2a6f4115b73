#pragma once

#include "engine/base/ref.h"
#include "rules/board/biasing/snapshots.h"
#include "services/inventory/items.h"

namespace board {

class ChanceCardDeck;
class ChanceCardProvider;
class IBoardInfo;
class IChanceCard;
class ITileInfo;
class ITreasureCrateCard;
class RailwayCardsService;
class TreasureCrateCardProvider;
class WeightedCardDeck;

// The decks of the board's scene.
struct BoardDecks {
    engine::Ref<const ChanceCardProvider> chance;
    engine::Ref<const TreasureCrateCardProvider> treasureCrate;
    engine::Ref<RailwayCardsService> railway;
};

// Says of each card of a deck where it sends the token or what it gives, in the terms of the biasing.
class CardCandidateBuilder {
public:
    CardCandidateBuilder(const BoardDecks& decks, const IBoardInfo& board) : m_decks(decks), m_board(board) {}

    // The cards that the tile may draw; empty for a tile that draws none.
    CardCandidates BuildCardCandidatesForTile(const ITileInfo& tile) const;
    CardCandidates ConvertChanceCardDeckToCandidates(const ChanceCardDeck& deck, int sourceTileIndex) const;
    // Leaves out cards whose prerequisites aren't met.
    CardCandidates BuildTreasureCrateCardCandidates() const;
    // Takes only the deck's chance cards.
    CardCandidates ConvertRailwayCardDeckToCandidates(const WeightedCardDeck& deck, int sourceTileIndex) const;

    // What a card's rewards mean to the biasing; only a single reward counts.
    static std::optional<CardRewardData> ConvertRewardToCardRewardData(const engine::List<inventory::ItemPtr>& rewards);

private:
    CardCandidate ConvertChanceCardToCandidate(const IChanceCard& card, int sourceTileIndex) const;
    static CardCandidate ConvertTreasureCrateCardToCandidate(const ITreasureCrateCard& card, int weight);

    const BoardDecks& m_decks;
    const IBoardInfo& m_board;
};

}  // namespace board
