#pragma once

#include "kit/framework/services/service.h"
#include "rules/board/actions/biasable_dice_roller.h"
#include "rules/board/cards/card_decks.h"
#include "rules/board/cards/card_handler.h"

// The three kinds of tiles that draw cards. A biasable provider asks BoardActionService first, and draws by weight when that
// chooses nothing. A draw from nothing gives no card; it is no error.
namespace board {

class CurrentBoardInfoProvider;

class ChanceCardProvider : public engine::Living {
public:
    using Draw = AsyncBoardAction<engine::Maybe<const IChanceCard>>;

    ChanceCardProvider(ChanceCardServiceSettings settings, const CurrentBoardInfoProvider& currentBoard, engine::Random& random)
        : m_settings(std::move(settings)), m_currentBoard(currentBoard), m_random(random) {}

    // The deck of a colour. On the end-of-content board each colour has another one.
    engine::Maybe<const ChanceCardDeck> TryGetDeck(ChanceTileColourEnum colour) const;
    engine::OrderedSet<const ICard*> GetAllCards() const;
    engine::Maybe<const IChanceCard> TryGetRandomChanceCard(ChanceTileColourEnum colour) const;

private:
    const ChanceCardServiceSettings m_settings;
    const CurrentBoardInfoProvider& m_currentBoard;
    engine::Random& m_random;
};

class BiasableChanceCardProvider : public ChanceCardProvider {
public:
    BiasableChanceCardProvider(ChanceCardServiceSettings settings, const CurrentBoardInfoProvider& currentBoard, engine::Random& random,
                               BoardActionService& boardActionService);

    Draw BeginDrawCard(ChanceTileColourEnum colour);

private:
    BoardActionService& m_boardActionService;
};

class ChanceCardService : public framework::IService {
public:
    ChanceCardService(ChanceCardServiceSettings settings, const CardStrategyServices& services, engine::Random& random);

    BiasableChanceCardProvider& ChanceCardProvider() { return m_chanceCardProvider; }
    const CardHandler& ChanceCardHandler() const { return m_chanceCardHandler; }

private:
    BiasableChanceCardProvider m_chanceCardProvider;
    CardHandler m_chanceCardHandler;
};

class TreasureCrateCardProvider : public engine::Living {
public:
    using Draw = AsyncBoardAction<engine::Maybe<const ITreasureCrateCard>>;

    TreasureCrateCardProvider(TreasureCrateCardServiceSettings settings, account::GameAccountProvider& gameAccountService,
                              const CurrentBoardInfoProvider& currentBoard, engine::Random& random)
        : m_settings(std::move(settings)), m_gameAccountService(gameAccountService), m_currentBoard(currentBoard), m_random(random) {}

    // The whole deck of the board in play.
    engine::Maybe<const TreasureCrateCardDeck> ResolveNonWeightedDeck() const;
    // The cards of the board's deck whose prerequisites the player's level meets.
    WeightedCards<ITreasureCrateCard> ResolveWeightedDeck() const;
    engine::OrderedSet<const ICard*> GetAllCards() const;
    engine::Maybe<const ITreasureCrateCard> TryGetRandomCard() const { return DrawByWeight(ResolveWeightedDeck(), m_random); }

private:
    const TreasureCrateCardServiceSettings m_settings;
    account::GameAccountProvider& m_gameAccountService;
    const CurrentBoardInfoProvider& m_currentBoard;
    engine::Random& m_random;
};

class BiasableTreasureCrateCardProvider : public TreasureCrateCardProvider {
public:
    BiasableTreasureCrateCardProvider(TreasureCrateCardServiceSettings settings, account::GameAccountProvider& gameAccountService,
                                      const CurrentBoardInfoProvider& currentBoard, engine::Random& random,
                                      BoardActionService& boardActionService);

    Draw BeginDrawCard();

private:
    BoardActionService& m_boardActionService;
};

class TreasureCrateCardService : public framework::IService {
public:
    TreasureCrateCardService(TreasureCrateCardServiceSettings settings, const CardStrategyServices& services, engine::Random& random);

    BiasableTreasureCrateCardProvider& TreasureCrateCardProvider() { return m_treasureCrateCardProvider; }
    const CardHandler& TreasureCrateCardHandler() const { return m_treasureCrateCardHandler; }

private:
    BiasableTreasureCrateCardProvider m_treasureCrateCardProvider;
    CardHandler m_treasureCrateCardHandler;
};

class WeightedCardProvider : public engine::Living {
public:
    WeightedCardProvider(std::shared_ptr<const WeightedCardDeck> deck, engine::Random& random)
        : m_deck(std::move(deck)), m_random(random) {}

    const WeightedCardDeck& Deck() const { return *engine::Maybe<const WeightedCardDeck>(m_deck.get()); }
    virtual engine::Task<engine::Maybe<const ICard>> TryGetRandomCard();

private:
    const std::shared_ptr<const WeightedCardDeck> m_deck;
    engine::Random& m_random;
};

class BiasableRailwayCardsProvider : public WeightedCardProvider {
public:
    BiasableRailwayCardsProvider(std::shared_ptr<const WeightedCardDeck> deck, int stationIndex, engine::Random& random,
                                 BoardActionService& boardActionService)
        : WeightedCardProvider(std::move(deck), random), m_stationIndex(stationIndex), m_boardActionService(boardActionService) {}

    engine::Task<engine::Maybe<const ICard>> TryGetRandomCard() override;
    // Draws the cards one after the other, so that each draw knows of those before it.
    AsyncBoardAction<engine::List<engine::Maybe<const ICard>>> BeginDrawCards(int count);

private:
    const int m_stationIndex;
    BoardActionService& m_boardActionService;
};

class RailwayCardsService : public engine::Living, public framework::IService {
public:
    RailwayCardsService(const engine::List<std::shared_ptr<WeightedCardDeck>>& stationDecks, const CardStrategyServices& services,
                        engine::Random& random);

    // The cards of a station; none when it has no deck.
    engine::Maybe<BiasableRailwayCardsProvider> GetBiasableRailwayCardsProvider(int stationIndex) const;
    engine::Task<engine::Maybe<const ICard>> TryGetRandomCard(int deckIndex);
    const board::CardHandler& CardHandler() const { return m_cardHandler; }

private:
    engine::List<std::unique_ptr<BiasableRailwayCardsProvider>> m_cardProviders;
    board::CardHandler m_cardHandler;
};

}  // namespace board
