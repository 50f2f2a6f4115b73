#include "rules/board/cards/card_services.h"

#include "rules/account/game_account.h"
#include "rules/board/actions/board_action_service.h"
#include "rules/board/runtime/board_service.h"

namespace board {

engine::Maybe<const ChanceCardDeck> ChanceCardProvider::TryGetDeck(ChanceTileColourEnum colour) const {
    const auto* const deck =
        m_settings.ChanceCardDecks.Find(m_currentBoard.IsEndOfContentBoardInPlay() ? EndOfContentColour(colour) : colour);
    return deck ? deck->get() : nullptr;
}

engine::OrderedSet<const ICard*> ChanceCardProvider::GetAllCards() const {
    engine::OrderedSet<const ICard*> all;
    for (const auto& [colour, deck] : m_settings.ChanceCardDecks) {
        if (!deck) continue;
        for (const ICard* card : deck->Cards()) all.Add(card);
    }
    return all;
}

engine::Maybe<const IChanceCard> ChanceCardProvider::TryGetRandomChanceCard(ChanceTileColourEnum colour) const {
    const auto deck = TryGetDeck(colour);
    if (!deck) return {};
    WeightedCards<IChanceCard> cards;
    for (const auto& card : deck->ChanceCards) cards.AddItem({card, card->SelectionWeight()});
    return DrawByWeight(cards, m_random);
}

BiasableChanceCardProvider::BiasableChanceCardProvider(ChanceCardServiceSettings settings, const CurrentBoardInfoProvider& currentBoard,
                                                       engine::Random& random, BoardActionService& boardActionService)
    : ChanceCardProvider(std::move(settings), currentBoard, random), m_boardActionService(boardActionService) {
    m_boardActionService.Decks.chance = this;
}

ChanceCardProvider::Draw BiasableChanceCardProvider::BeginDrawCard(ChanceTileColourEnum colour) {
    const auto chosen = co_await m_boardActionService.SelectChanceCard(colour);
    co_return chosen ? chosen : TryGetRandomChanceCard(colour);
}

ChanceCardService::ChanceCardService(ChanceCardServiceSettings settings, const CardStrategyServices& services, engine::Random& random)
    : m_chanceCardProvider(std::move(settings), services.boardService.CurrentBoardInfoProvider(), random,
                           services.boardService.BoardActionService()) {
    m_chanceCardHandler.AddStrategy(std::make_unique<ActionCardMoveStrategy>(services.boardService));
    m_chanceCardHandler.AddStrategy(std::make_unique<RewardCardStrategy>());
}

engine::Maybe<const TreasureCrateCardDeck> TreasureCrateCardProvider::ResolveNonWeightedDeck() const {
    return (m_currentBoard.IsEndOfContentBoardInPlay() ? m_settings.EndOfContentDeck : m_settings.Deck).get();
}

WeightedCards<ITreasureCrateCard> TreasureCrateCardProvider::ResolveWeightedDeck() const {
    WeightedCards<ITreasureCrateCard> cards;
    const auto deck = ResolveNonWeightedDeck();
    if (!deck) return cards;
    framework::PrerequisitePackage package;
    package.Set("MatchGameLevel", m_gameAccountService.Account().MatchGameProgress().GetLevelIndex());
    for (const auto& card : deck->TreasureCrateCards) {
        if (card->PrerequisiteCollection().CheckPrerequisites(package)) cards.AddItem({card, card->SelectionWeight()});
    }
    return cards;
}

engine::OrderedSet<const ICard*> TreasureCrateCardProvider::GetAllCards() const {
    engine::OrderedSet<const ICard*> all;
    if (const auto deck = ResolveNonWeightedDeck()) {
        for (const ICard* card : deck->Cards()) all.Add(card);
    }
    return all;
}

BiasableTreasureCrateCardProvider::BiasableTreasureCrateCardProvider(TreasureCrateCardServiceSettings settings,
                                                                     account::GameAccountProvider& gameAccountService,
                                                                     const CurrentBoardInfoProvider& currentBoard, engine::Random& random,
                                                                     BoardActionService& boardActionService)
    : TreasureCrateCardProvider(std::move(settings), gameAccountService, currentBoard, random), m_boardActionService(boardActionService) {
    m_boardActionService.Decks.treasureCrate = this;
}

TreasureCrateCardProvider::Draw BiasableTreasureCrateCardProvider::BeginDrawCard() {
    const auto chosen = co_await m_boardActionService.SelectTreasureCrateCard();
    co_return chosen ? chosen : TryGetRandomCard();
}

TreasureCrateCardService::TreasureCrateCardService(TreasureCrateCardServiceSettings settings, const CardStrategyServices& services,
                                                   engine::Random& random)
    : m_treasureCrateCardProvider(std::move(settings), services.gameAccountService, services.boardService.CurrentBoardInfoProvider(),
                                  random, services.boardService.BoardActionService()) {
    m_treasureCrateCardHandler.AddStrategy(std::make_unique<BoardDeckDrawCardCardStrategy>(services));
    m_treasureCrateCardHandler.AddStrategy(std::make_unique<RewardCardStrategy>());
}

engine::Task<engine::Maybe<const ICard>> WeightedCardProvider::TryGetRandomCard() {
    co_return DrawByWeight(Deck().WeightedItemCollection, m_random);
}

engine::Task<engine::Maybe<const ICard>> BiasableRailwayCardsProvider::TryGetRandomCard() {
    if (const auto chosen = co_await m_boardActionService.SelectRailwayCard(m_stationIndex)) co_return chosen;
    co_return co_await WeightedCardProvider::TryGetRandomCard();
}

AsyncBoardAction<engine::List<engine::Maybe<const ICard>>> BiasableRailwayCardsProvider::BeginDrawCards(int count) {
    engine::List<engine::Maybe<const ICard>> cards;
    while (cards.Count() < count) cards.Add(co_await TryGetRandomCard());
    co_return cards;
}

RailwayCardsService::RailwayCardsService(const engine::List<std::shared_ptr<WeightedCardDeck>>& stationDecks,
                                         const CardStrategyServices& services, engine::Random& random) {
    BoardActionService& actions = services.boardService.BoardActionService();
    for (int station = 0; station < stationDecks.Count(); ++station) {
        m_cardProviders.Add(std::make_unique<BiasableRailwayCardsProvider>(stationDecks[station], station, random, actions));
    }
    m_cardHandler.AddStrategy(std::make_unique<RewardCardStrategy>());
    m_cardHandler.AddStrategy(std::make_unique<ActionCardMoveStrategy>(services.boardService));
    actions.Decks.railway = this;
}

engine::Maybe<BiasableRailwayCardsProvider> RailwayCardsService::GetBiasableRailwayCardsProvider(int stationIndex) const {
    return stationIndex >= 0 && stationIndex < m_cardProviders.Count() ? m_cardProviders[stationIndex].get() : nullptr;
}

engine::Task<engine::Maybe<const ICard>> RailwayCardsService::TryGetRandomCard(int deckIndex) {
    const auto provider = GetBiasableRailwayCardsProvider(deckIndex);
    if (!provider) co_return nullptr;
    co_return co_await provider->TryGetRandomCard();
}

}  // namespace board
