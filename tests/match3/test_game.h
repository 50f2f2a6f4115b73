/*
 * Runs a real MatchGameSession on a test board, with this one object as the session's adapter, its
 * regulator and its objective type register. The session calls back for what it needs and gets the
 * board's ready grid, the autoplay input and the objectives kept here, while most notifications
 * are dropped. Those about moves are collected in `movesHeard` for the test to compare. Call Start
 * once before Frames, since it sets the number of moves and initialises the session.
 */
#pragma once

#include "match3/core/session/match_game_session.h"
#include "match3/dynamics/spawning/regulator.h"
#include "match3/test_board.h"

namespace match3::test {

// A running level on the board that a test wants, with two red pieces to destroy.
template <class Board>
class TestGame : public IMatchGameSessionAdapter, public IMatchGameRegulator, public IObjectiveTypeRegister {
public:
    // All arguments go to the board, and the other members build themselves from their
    // initialisers in the order of declaration. That is why `board` stands before `session`, which
    // takes `board.match`; the session is also destroyed before the board that it plays on.
    template <class... Args>
    explicit TestGame(Args&&... args) : board(std::forward<Args>(args)...) {}

    // The number of moves is stored first, so that StartingMoves answers with it if the session
    // asks while it initialises. Before that it would answer 0.
    void Start(int moves) {
        m_startingMoves = moves;
        session.Initialise();
        session.OnUIReady();
    }
    // Steps have a fixed length of 0.1, so Frames(10) plays one second. A count of zero or less
    // plays nothing.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) session.Update(0.1f);
    }

    void ObjectiveChanged(std::string_view, int, bool) override {}
    void ObjectiveCompletenessChanged(std::string_view, bool) override {}
    void AllObjectivesCompleted() override {}
    void ObjectiveCollected(std::string_view) override {}
    NumberVector2 GetPositionFor(const IObjectiveData&) override { return {}; }
    int StartingMoves() const override { return m_startingMoves; }
    // Three notifications share one list, which keeps their order: a plain count is stored as it
    // is, -100 marks that no moves remain, and -1 marks infinite moves.
    void MovesChanged(int moves) override { movesHeard.push_back(moves); }
    void NotifyNoMovesRemaining() override { movesHeard.push_back(-100); }
    void NotifyInfiniteMoves() override { movesHeard.push_back(-1); }
    const std::string& ActiveInGameBoost() const override { return m_noBoost; }
    void SetActiveInGameBoost(std::string) override {}
    void SelectInGameBoost(std::string_view) override {}
    void DisableInGameBoostOverlay() override {}
    MatchGameObjectivesData& Objectives() override { return m_objectives; }
    const ObjectiveTargetingPriorities& TargetingPriorities() override { return m_targeting.priorities; }
    const TargetingBehavioursDictionary& TargetingBehaviours() override { return m_targeting.behaviours; }
    const match3::ObjectiveSpawnerTargetingBehaviour& ObjectiveSpawnerTargetingBehaviour() override { return m_targeting.spawners; }
    void SetSession(IMatchGameSession&) override {}
    const ILookAheadPatterns& LookAheadPatterns() override { return board.patterns; }
    // The board made its grid in its own constructor, so the arguments are ignored here. The grid
    // keeps the setup that the board gave it.
    IGrid& CreateGrid(ObjectivesProgress&, int, const ILookAheadPatterns&) override { return board.grid; }
    std::unique_ptr<IMatchGameSessionTime> CreateTime() override { return std::make_unique<MGSTRealtime>(); }
    IMatchGameSessionInput& CreateInput() override { return input; }
    void InitialiseEntityBehaviourRegistry() override {}
    void InitialiseEntityRulesRegistry() override {}
    // The session gets this object back as its regulator, whose Evaluate gives 0.
    IMatchGameRegulator& CreateDistributionDispositionRegulator(IMatchGameSession&) override { return *this; }
    void SetInitialGridState(IGrid&, int) override {}
    Number Evaluate() override { return 0; }
    // Whatever the context, the type is Destroy, so the "Red" objective below counts as one of
    // destroying.
    std::optional<ObjectiveTypeEnum> TryGetByContext(std::string_view) const override { return ObjectiveTypeEnum::Destroy; }

    Board board;
    MGSIHighestPriorityMoveAutoplay input;
    std::vector<int> movesHeard;
    MatchGameSession session{board.match, *this, nullptr, RNG(1)};

private:
    int m_startingMoves = 0;
    std::string m_noBoost;
    Targeting m_targeting;
    MatchGameObjectivesData m_objectives{{std::make_shared<ObjectiveData>("Red", 2)}, *this};
};

}  // namespace match3::test
