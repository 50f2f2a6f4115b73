#include "rules/board/cards/card_decks.h"

#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/assets/asset_reader.h"
#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "rules/board/board_info_service.h"
#include "rules/board/cards/card_handler.h"
#include "rules/board/data/board_records.h"

namespace board {

namespace {

const engine::Registered<ChanceCardDeck> s_chanceCardDeck;
const engine::Registered<TreasureCrateCardDeck> s_treasureCrateCardDeck;
const engine::Registered<WeightedCardDeck> s_weightedCardDeck;
const engine::Registered<BoardCardSettings> s_boardCardSettings;

template <class Kind, class Card>
engine::List<const Kind*> PointersTo(const engine::List<std::shared_ptr<Card>>& cards) {
    engine::List<const Kind*> pointers;
    for (const auto& card : cards) pointers.Add(card.get());
    return pointers;
}

template <class Card>
void CheckDeck(const engine::List<const Card*>& cards, engine::AssetReader& reader) {
    engine::OrderedSet<std::string> ids;
    for (const ICard* card : cards) {
        const std::string& id = card->CardId();
        if (id.empty() || !ids.Add(id)) reader.AddProblem(fmt::format("the id \"{}\" doesn't tell its card from the others", id));
        const auto move = card->As<MoveByTilesChanceCardSO>();
        if (move && move->MoveAmount() < 1) reader.AddProblem(id + " must walk forward; only a teleport goes back");
        if (move && move->MoveAmount() > BoardUtils::k_tileCount) reader.AddProblem(id + " walks more than once round the board");
        const auto gift = card->As<IRewardCard>();
        if (gift && (gift->Rewards().empty() || gift->Rewards().Contains(nullptr))) reader.AddProblem(id + " lacks a reward");
    }
}

// Follows the cards of one board's tiles, to find cards that lead nowhere or in a circle.
class CardRoutes {
public:
    CardRoutes(const BoardCardSettings& decks, const IBoardInfo& board) : m_decks(decks), m_board(board) {}

    // An error for a card that leads nowhere, or back to a tile of the route.
    void Follow(int tileIndex) {
        if (m_route.Contains(tileIndex)) throw engine::Error(fmt::format("cards lead back to tile {}", tileIndex));
        m_route.Add(tileIndex);
        for (const ICard* card : CardsOf(*m_board.GetTileInfo(tileIndex))) {
            if (card->As<GoToJailChanceCardSO>()) m_board.GetIndexOfNearestTileType(TileTypeEnum::Jail, tileIndex);
            const auto destination = DestinationOfCard(*card, m_board, tileIndex);
            if (!destination) continue;
            if (!m_board.GetTileInfo(*destination)) throw engine::Error(card->CardId() + " leads off the board");
            Follow(*destination);
        }
        m_route.pop_back();
    }

private:
    engine::List<const ICard*> CardsOf(const ITileInfo& tile) const {
        if (const auto chance = tile.As<IChanceTileInfo>()) {
            const auto colour = m_board.IsContextEndOfContent() ? EndOfContentColour(chance->ChanceColour()) : chance->ChanceColour();
            const auto* const deck = m_decks.Chance.ChanceCardDecks.Find(colour);
            if (!deck || !*deck) throw engine::Error("there is no deck " + engine::EnumName(colour));
            return PointersTo<ICard>((*deck)->ChanceCards);
        }
        if (tile.Type() != TileTypeEnum::Railway) return {};
        const int station = BoardUtils::GetStationIndexFromTileIndex(tile.IndexOnBoard());
        if (station >= m_decks.RailwayCardDecks.Count() || !m_decks.RailwayCardDecks[station]) {
            throw engine::Error(fmt::format("station {} has no deck", station));
        }
        return m_decks.RailwayCardDecks[station]->Cards();
    }

    const BoardCardSettings& m_decks;
    const IBoardInfo& m_board;
    engine::List<int> m_route;
};

}  // namespace

ChanceTileColourEnum EndOfContentColour(ChanceTileColourEnum colour) {
    constexpr int k_first = static_cast<int>(ChanceTileColourEnum::Pink_EOC);
    return static_cast<ChanceTileColourEnum>(static_cast<int>(colour) % k_first + k_first);
}

engine::List<const IChanceCard*> ChanceCardDeck::Cards() const { return PointersTo<IChanceCard>(ChanceCards); }

void ChanceCardDeck::Describe(engine::Fields& f) { f("ChanceCards", ChanceCards); }

void ChanceCardDeck::Read(const engine::Value& data, engine::AssetReader& reader) {
    Asset::Read(data, reader);
    std::erase(ChanceCards, nullptr);
    CheckDeck(Cards(), reader);
}

engine::List<const ITreasureCrateCard*> TreasureCrateCardDeck::Cards() const { return PointersTo<ITreasureCrateCard>(TreasureCrateCards); }

void TreasureCrateCardDeck::Describe(engine::Fields& f) { f("TreasureCrateCards", TreasureCrateCards); }

void TreasureCrateCardDeck::Read(const engine::Value& data, engine::AssetReader& reader) {
    Asset::Read(data, reader);
    std::erase(TreasureCrateCards, nullptr);
    CheckDeck(Cards(), reader);
}

engine::List<const ICard*> WeightedCardDeck::Cards() const {
    engine::List<const ICard*> cards;
    for (const auto& entry : WeightedItemCollection.Items()) {
        if (entry.Item()) cards.Add(entry.Item().get());
    }
    return cards;
}

void WeightedCardDeck::Describe(engine::Fields& f) { f("WeightedItemCollection", WeightedItemCollection); }

void WeightedCardDeck::Read(const engine::Value& data, engine::AssetReader& reader) {
    Asset::Read(data, reader);
    CheckDeck(Cards(), reader);
}

void ChanceCardServiceSettings::Describe(engine::Fields& f) { f("ChanceCardDecks", ChanceCardDecks); }

void TreasureCrateCardServiceSettings::Describe(engine::Fields& f) { f("Deck", Deck)("EndOfContentDeck", EndOfContentDeck); }

void BoardCardSettings::Describe(engine::Fields& f) {
    f("Chance", Chance)("TreasureCrate", TreasureCrate)("RailwayCardDecks", RailwayCardDecks);
}

void BoardCardSettings::Read(const engine::Value& data, engine::AssetReader& reader) {
    Asset::Read(data, reader);
    engine::Assets& assets = reader.GetEngine().GetAssets();
    for (const std::string& path : assets.List(BoardInfoService::k_worldDataPrefix)) {
        const auto board = path.ends_with("/BoardInfo") ? assets.Load<BoardInfo>(path) : nullptr;
        if (!board) continue;
        for (const std::string& problem : Check(*board)) reader.AddProblem("on " + board->ID() + ", " + problem);
    }
}

std::vector<std::string> BoardCardSettings::Check(const IBoardInfo& board) const {
    std::vector<std::string> problems;
    for (int tile = 0; tile < board.TileCount(); ++tile) {
        try {
            CardRoutes(*this, board).Follow(tile);
        } catch (const engine::Error& error) {
            problems.push_back(fmt::format("from tile {}: {}", tile, error.what()));
        }
    }
    return problems;
}

}  // namespace board
