#pragma once

#include "engine/base/task.h"
#include "kit/framework/services/service.h"
#include "rules/board/backend/board_state_processor.h"
#include "rules/board/biasing/card_biasing.h"
#include "rules/board/biasing/dice_roll_biasing.h"

namespace board {

// Who decides the board's outcomes: on the device today, but nothing in the requests ties it there.
class BoardBackendService : public framework::IService {
public:
    using CardTask = engine::Task<std::optional<CardBiasingResult>>;

    virtual engine::Task<BoardStatus> GetBoardStatus() = 0;
    // Decides a roll; without a snapshot it is a fair one.
    virtual engine::Task<DiceRollResult> RequestDiceRoll(std::optional<DiceRollBoardSnapshot> snapshot, DiceConfig config) = 0;
    // The choices below are none only when there is nothing to choose from.
    virtual engine::Task<std::optional<SpinnerBiasingResult>> RequestSpinnerSelection(engine::List<SpinnerCandidate> candidates,
                                                                                      SpinnerBiasingSnapshot snapshot) = 0;
    virtual CardTask RequestChanceCard(CardCandidates candidates, CardBiasingBoardSnapshot boardSnapshot) = 0;
    virtual CardTask RequestTreasureCrateCard(CardCandidates candidates, CardBiasingBoardSnapshot boardSnapshot) = 0;
    virtual CardTask RequestRailwayCard(CardCandidates candidates, CardBiasingBoardSnapshot boardSnapshot) = 0;
};

// How often each card of the three kinds has been drawn on this board.
struct CardSelectionTrackers {
    ICardSelectionTracker& chance;
    ICardSelectionTracker& treasureCrate;
    ICardSelectionTracker& railway;
};

// A handler for each kind of outcome, all over one source of chance.
class BoardActionResolver {
    const BiasingScoreSelector m_scoreSelector;

public:
    BoardActionResolver(CardSelectionTrackers trackers, IRandomProvider& random)
        : m_scoreSelector(random),
          DiceRoll(random, m_scoreSelector),
          Spinner(random, m_scoreSelector),
          ChanceCard(trackers.chance, random, m_scoreSelector),
          TreasureCrateCard(trackers.treasureCrate, random, m_scoreSelector),
          RailwayCard(trackers.railway, random, m_scoreSelector) {}
    BoardActionResolver(const BoardActionResolver&) = delete;

    DiceRollBiasingHandler DiceRoll;
    SpinnerBiasingHandler Spinner;
    ChanceCardBiasingHandler ChanceCard;
    TreasureCrateCardBiasingHandler TreasureCrateCard;
    RailwayCardBiasingHandler RailwayCard;
};

// Adds to a snapshot what the backend takes nobody's word for: what the player owns, and where the token stands.
class BoardSnapshotCompleter {
public:
    explicit BoardSnapshotCompleter(const BoardStateProcessor& processor) : m_processor(processor) {}

    void Complete(DiceRollBoardSnapshot& snapshot) const;
    void Complete(engine::List<SpinnerCandidate>& candidates, SpinnerBiasingSnapshot& snapshot) const;

private:
    void CompleteScoring(BiasingScoringParameters& scoring) const;

    const BoardStateProcessor& m_processor;
};

// The backend on the device. Its tasks are done when the call returns.
class BoardBackendMock : public engine::Living, public BoardBackendService {
public:
    BoardBackendMock(BoardActionResolver& resolver, const BoardStateProcessor& processor)
        : m_resolver(resolver), m_processor(processor), m_snapshotCompleter(processor) {}

    engine::Task<BoardStatus> GetBoardStatus() override;
    engine::Task<DiceRollResult> RequestDiceRoll(std::optional<DiceRollBoardSnapshot> snapshot, DiceConfig config) override;
    engine::Task<std::optional<SpinnerBiasingResult>> RequestSpinnerSelection(engine::List<SpinnerCandidate> candidates,
                                                                              SpinnerBiasingSnapshot snapshot) override;
    CardTask RequestChanceCard(CardCandidates candidates, CardBiasingBoardSnapshot boardSnapshot) override;
    CardTask RequestTreasureCrateCard(CardCandidates candidates, CardBiasingBoardSnapshot boardSnapshot) override;
    CardTask RequestRailwayCard(CardCandidates candidates, CardBiasingBoardSnapshot boardSnapshot) override;

private:
    std::optional<CardBiasingResult> Draw(CardBiasingHandlerBase& handler, const CardCandidates& candidates,
                                          CardBiasingBoardSnapshot& boardSnapshot) const;

    BoardActionResolver& m_resolver;
    const BoardStateProcessor& m_processor;
    const BoardSnapshotCompleter m_snapshotCompleter;
};

}  // namespace board
