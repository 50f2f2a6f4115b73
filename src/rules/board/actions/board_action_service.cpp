#include "rules/board/actions/board_action_service.h"

#include "engine/base/random.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/facets/ftue_sequences.h"
#include "rules/account/game_account.h"
#include "rules/board/backend/board_backend.h"
#include "rules/board/cards/card_services.h"
#include "rules/board/data/biasing_settings.h"
#include "rules/board/rewards/free_parking_service.h"
#include "rules/board/runtime/board_service.h"

namespace board {

namespace {

template <class T>
std::optional<T> NextInTutorial(account::GameAccount& account, tutorial::GameAccountFixedSequence<T> account::FTUESequences::* sequence) {
    const auto sequences = account.FixedFTUESequences();
    return sequences ? ((*sequences).*sequence).TryGetNext() : std::nullopt;
}

template <class Card>
engine::Maybe<const Card> TryGetCardById(const engine::List<const Card*>& cards, const std::optional<std::string>& cardId) {
    const auto found = std::ranges::find(cards, cardId, &Card::CardId);
    return found == cards.end() ? nullptr : *found;
}

std::optional<std::string> SelectedIdOf(const std::optional<CardBiasingResult>& result) {
    return result ? std::optional(result->SelectedCardId) : std::nullopt;
}

}  // namespace

BoardActionService::BoardActionService(account::GameAccountProvider& gameAccountService,
                                       std::shared_ptr<const BoardGameBiasingInitialisationSettings> initialisationSettings,
                                       const config::GameConfigurationService& gameConfigurationService,
                                       const IGlobalBoardSettings& globalBoardSettings, BoardBackendService& boardBackend,
                                       CardSelectionTrackers trackers, engine::Random& random)
    : m_gameAccountService(gameAccountService),
      m_initialisationSettings(std::move(initialisationSettings)),
      m_gameConfigurationService(gameConfigurationService),
      m_globalBoardSettings(globalBoardSettings),
      m_boardBackend(boardBackend),
      m_trackers(trackers),
      m_random(random),
      m_tileTypeInteractionLog(BoardActionHistoryLogIds::TileInteractions, gameAccountService) {
    m_gameAccountService.ActiveGameAccountChanged.Add(this, &BoardActionService::OnGameAccountChanged);
    if (const auto& account = m_gameAccountService.ActiveAccount()) OnGameAccountChanged(*account);
}

void BoardActionService::SetBoardService(engine::Maybe<const BoardService> boardService) { m_boardService = boardService.Get(); }

void BoardActionService::SetFreeParkingService(engine::Maybe<const FreeParkingService> service) { m_freeParkingService = service.Get(); }

void BoardActionService::InitialiseTileInteraction(TileInteractionListenerService& listener) {
    ReleaseTileInteraction();
    m_tileInteractionListenerService = listener;
    listener.TileInteractionEvent.Add(this, &BoardActionService::OnTileInteracted);
}

void BoardActionService::ReleaseTileInteraction() {
    const auto listener = std::exchange(m_tileInteractionListenerService, nullptr);
    if (listener) listener->TileInteractionEvent.Remove(this, &BoardActionService::OnTileInteracted);
}

void BoardActionService::OnTileInteracted(const ITileInfo& tileInfo, const std::string& behaviourType) {
    if (behaviourType == Behaviours::Stopped) m_tileTypeInteractionLog.LogActivity(engine::EnumName(tileInfo.Type()));
}

void BoardActionService::OnGameAccountChanged(account::GameAccount& account) {
    account.Board().OnBoardIndexChangedEvent.Remove(this, &BoardActionService::OnBoardIndexChanged);
    account.Board().OnBoardIndexChangedEvent.Add(this, &BoardActionService::OnBoardIndexChanged);
}

void BoardActionService::OnBoardIndexChanged(int) {
    try {
        m_tileTypeInteractionLog.ResetAllActivities();
        m_trackers.chance.Reset();
        m_trackers.treasureCrate.Reset();
        m_trackers.railway.Reset();
    } catch (const std::exception& error) {
        foundation::LogUtils::ErrorLog(std::string("Failed to reset biasing logs on board change: ") + error.what(), true);
    }
}

BoardSnapshotProvider BoardActionService::SnapshotProvider() const {
    return {m_gameAccountService.Account(), *m_boardService, m_gameConfigurationService, m_opponents, m_socialTileRewards,
            ExclusivePropertyMode};
}

CardCandidateBuilder BoardActionService::CandidateBuilder() const { return {Decks, *m_boardService->CurrentBoardInfo()}; }

DiceRollBoardSnapshot BoardActionService::CreateDiceRollSnapshot() const {
    const int pot = m_freeParkingService ? m_freeParkingService->GetFreeParkingRewardAmount() : 0;
    return SnapshotProvider().CreateDiceRollSnapshot(*m_initialisationSettings, CandidateBuilder(), pot);
}

CardBiasingBoardSnapshot BoardActionService::CreateCardBiasingSnapshot() const {
    CardBiasingBoardSnapshot snapshot{.DiceRollSnapshot = CreateDiceRollSnapshot()};
    for (const auto category : engine::EnumValues<BiasingScoreCategory>()) snapshot.TileTypeSelectionCounts.Set(category, 0);
    return snapshot;
}

engine::Task<engine::List<int>> BoardActionService::RollDice(BiasableDiceRoller& roller) {
    const DieModel& die = *roller.InitialDiceSet()[0].Model;
    if (const auto total = NextInTutorial(m_gameAccountService.Account(), &account::FTUESequences::DiceRoll)) {
        co_return GenerateRandomDiceFacesForTotal(*total, die.Min(), die.Max());
    }
    std::optional<DiceRollBoardSnapshot> snapshot;
    if (BiasingLevel() == BiasingLevelEnum::Full) snapshot = CreateDiceRollSnapshot();
    const DiceConfig config{.MinValuePerDie = die.Min(), .MaxValuePerDie = die.Max()};
    engine::List<int> faces = (co_await m_boardBackend.RequestDiceRoll(std::move(snapshot), config)).Roll;
    if (roller.DiceSet().Count() > faces.Count()) faces.Add(ChooseExtraFace(die, faces[0] + faces[1]));
    co_return faces;
}

// Chooses the face of the third die, which an opponent gives to the player who meets him. Faces that lead to the next opponent are
// avoided, unless all of them do.
int BoardActionService::ChooseExtraFace(const DieModel& die, int rolled) const {
    engine::List<int> faces;
    for (int face = die.Min(); face <= die.Max(); ++face) faces.Add(face);
    if (!m_opponents || !m_opponents->IsActive() || m_opponents->CanPlayerOvertakeOpponent()) return m_random.Choose(faces);
    const engine::List<int> opponents = m_opponents->OpponentTileIndices();
    const int tile = m_boardService->GetPlayerTokenPositionOnCurrentBoard() + rolled;
    const int tileCount = m_boardService->CurrentBoardInfo()->TileCount();
    const auto met = std::ranges::find_if(faces, [&](int face) { return opponents.Contains((tile + face) % tileCount); });
    if (met != faces.begin()) faces.erase(met, faces.end());
    return m_random.Choose(faces);
}

engine::List<int> BoardActionService::GenerateRandomDiceFacesForTotal(int targetSum, int minValue, int maxValue) const {
    engine::List<int> faces{minValue, minValue};
    while (faces[0] + faces[1] < std::min(targetSum, 2 * maxValue)) {
        int& face = m_random.Choose(faces);
        if (face < maxValue) ++face;
    }
    if (faces[0] == faces[1] && faces[0] > minValue && faces[1] < maxValue) return {faces[0] - 1, faces[1] + 1};
    return faces;
}

engine::Task<engine::Maybe<const IChanceCard>> BoardActionService::SelectChanceCard(ChanceTileColourEnum colour) {
    if (BiasingLevel() != BiasingLevelEnum::Full || !Decks.chance) co_return nullptr;
    const auto deck = Decks.chance->TryGetDeck(colour);
    if (!deck) co_return nullptr;
    const auto cards = deck->Cards();
    const auto fixedId = NextInTutorial(m_gameAccountService.Account(), &account::FTUESequences::ChanceCard);
    if (const auto card = TryGetCardById(cards, fixedId)) co_return card;

    auto candidates = CandidateBuilder().ConvertChanceCardDeckToCandidates(*deck, m_boardService->GetPlayerTokenPositionOnCurrentBoard());
    co_return TryGetCardById(cards,
                             SelectedIdOf(co_await m_boardBackend.RequestChanceCard(std::move(candidates), CreateCardBiasingSnapshot())));
}

engine::Task<engine::Maybe<const ITreasureCrateCard>> BoardActionService::SelectTreasureCrateCard() {
    if (BiasingLevel() != BiasingLevelEnum::Full || !Decks.treasureCrate) co_return nullptr;
    const auto deck = Decks.treasureCrate->ResolveNonWeightedDeck();
    if (!deck) co_return nullptr;
    const auto cards = deck->Cards();
    const auto fixedId = NextInTutorial(m_gameAccountService.Account(), &account::FTUESequences::TreasureCrateCard);
    if (const auto card = TryGetCardById(cards, fixedId)) co_return card;

    auto candidates = CandidateBuilder().BuildTreasureCrateCardCandidates();
    co_return TryGetCardById(
        cards, SelectedIdOf(co_await m_boardBackend.RequestTreasureCrateCard(std::move(candidates), CreateCardBiasingSnapshot())));
}

engine::Task<engine::Maybe<const ICard>> BoardActionService::SelectRailwayCard(int stationIndex) {
    if (BiasingLevel() != BiasingLevelEnum::Full || !Decks.railway) co_return nullptr;
    const auto provider = Decks.railway->GetBiasableRailwayCardsProvider(stationIndex);
    if (!provider) co_return nullptr;
    const auto cards = provider->Deck().Cards();
    const auto fixedId = NextInTutorial(m_gameAccountService.Account(), &account::FTUESequences::RailroadCard);
    if (const auto card = TryGetCardById(cards, fixedId)) co_return card;

    auto candidates =
        CandidateBuilder().ConvertRailwayCardDeckToCandidates(provider->Deck(), m_boardService->GetPlayerTokenPositionOnCurrentBoard());
    co_return TryGetCardById(cards,
                             SelectedIdOf(co_await m_boardBackend.RequestRailwayCard(std::move(candidates), CreateCardBiasingSnapshot())));
}

AsyncBoardAction<engine::Maybe<const IPropertyInfo>> BoardActionService::BeginSelectSpinnerProperty() {
    const IBoardInfo& board = *m_boardService->CurrentBoardInfo();
    if (const auto tile = NextInTutorial(m_gameAccountService.Account(), &account::FTUESequences::GoSpinner)) {
        if (const auto property = board.TryGetPropertyInfo(*tile)) co_return property;
    }
    const auto result =
        co_await m_boardBackend.RequestSpinnerSelection(BuildSpinnerCandidates(board), SnapshotProvider().CreateSpinnerBiasingSnapshot());
    co_return result ? board.TryGetPropertyInfo(result->PropertyId) : nullptr;
}

// The candidates for the Go spinner. The property to which the token is on its way is left out.
engine::List<SpinnerCandidate> BoardActionService::BuildSpinnerCandidates(const IBoardInfo& board) const {
    const int destination = m_boardService->AvatarModel().DestinationTileId;
    const auto& segments = m_globalBoardSettings.GoSpinnerSettings().PropertyGroupSettings;
    engine::List<SpinnerCandidate> candidates;
    for (int i = 0; i < std::min(board.PropertyGroupCount(), segments.Count()); ++i) {
        SpinnerCandidate& candidate = candidates.emplace_back(SpinnerCandidate{.NewCardChance = segments[i].NewCardChance});
        const auto group = board.TryGetPropertyGroupInfo(segments[i].PropertyGroup);
        if (!group) continue;
        for (const IPropertyInfo* property : group->Properties()) {
            if (property->IndexOnBoard() != destination) candidate.Properties.Add({.PropertyId = property->Key()});
        }
    }
    return candidates;
}

}  // namespace board
