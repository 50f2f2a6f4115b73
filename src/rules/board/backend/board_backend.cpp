#include "rules/board/backend/board_backend.h"

#include "engine/base/enum_names.h"

namespace board {

void BoardSnapshotCompleter::Complete(DiceRollBoardSnapshot& snapshot) const {
    for (BoardTileSnapshot& tile : snapshot.Tiles) tile.IsOwned = m_processor.IsPropertyOwnedAtTile(tile.TileIndex);
    CompleteScoring(snapshot.ScoringParameters);
    snapshot.CurrentTileIndex = m_processor.GetCurrentTileIndex();
}

void BoardSnapshotCompleter::Complete(engine::List<SpinnerCandidate>& candidates, SpinnerBiasingSnapshot& snapshot) const {
    for (SpinnerCandidate& candidate : candidates) {
        for (SpinnerPropertyData& property : candidate.Properties) property.IsOwned = m_processor.IsPropertyOwned(property.PropertyId);
    }
    CompleteScoring(snapshot.ScoringParameters);
}

void BoardSnapshotCompleter::CompleteScoring(BiasingScoringParameters& scoring) const {
    scoring.CurrentPropertyCount = m_processor.GetCurrentPropertyCount();
    scoring.PropertyGroupsOwned.clear();
    for (int colour = 1; colour <= scoring.PropertyGroupNewCardChances.Count(); ++colour) {
        scoring.PropertyGroupsOwned.Add(m_processor.IsGroupOwned(colour));
    }
    ActivityCounts stops = m_processor.TileInteractions();
    scoring.TileTypeInteractionCounts.Clear();
    for (const auto& [type, target] : scoring.TileTypeInteractionTargets)
        scoring.TileTypeInteractionCounts.Set(type, stops[engine::EnumName(type)]);
}

engine::Task<BoardStatus> BoardBackendMock::GetBoardStatus() { co_return m_processor.GetBoardStatus(); }

engine::Task<DiceRollResult> BoardBackendMock::RequestDiceRoll(std::optional<DiceRollBoardSnapshot> snapshot, DiceConfig config) {
    if (snapshot) m_snapshotCompleter.Complete(*snapshot);
    co_return m_resolver.DiceRoll.ResolveDiceRoll(snapshot, config);
}

engine::Task<std::optional<SpinnerBiasingResult>> BoardBackendMock::RequestSpinnerSelection(engine::List<SpinnerCandidate> candidates,
                                                                                            SpinnerBiasingSnapshot snapshot) {
    m_snapshotCompleter.Complete(candidates, snapshot);
    co_return m_resolver.Spinner.ResolveSpinner(candidates, snapshot);
}

std::optional<CardBiasingResult> BoardBackendMock::Draw(CardBiasingHandlerBase& handler, const CardCandidates& candidates,
                                                        CardBiasingBoardSnapshot& boardSnapshot) const {
    m_snapshotCompleter.Complete(boardSnapshot.DiceRollSnapshot);
    return handler.ResolveCard(candidates, boardSnapshot.DiceRollSnapshot.CurrentTileIndex, boardSnapshot);
}

BoardBackendMock::CardTask BoardBackendMock::RequestChanceCard(CardCandidates candidates, CardBiasingBoardSnapshot boardSnapshot) {
    co_return Draw(m_resolver.ChanceCard, candidates, boardSnapshot);
}

BoardBackendMock::CardTask BoardBackendMock::RequestTreasureCrateCard(CardCandidates candidates, CardBiasingBoardSnapshot boardSnapshot) {
    co_return Draw(m_resolver.TreasureCrateCard, candidates, boardSnapshot);
}

BoardBackendMock::CardTask BoardBackendMock::RequestRailwayCard(CardCandidates candidates, CardBiasingBoardSnapshot boardSnapshot) {
    co_return Draw(m_resolver.RailwayCard, candidates, boardSnapshot);
}

}  // namespace board
