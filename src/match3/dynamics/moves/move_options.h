#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "match3/core/basics/profilable.h"
#include "match3/core/grid/grid_command.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/matching/match_groups.h"

namespace match3 {

class IGridMoveOptions;

enum class MoveOptionStatusEnum { PendingEvaluation, EvaluatedValid, EvaluatedInvalid };

// A move that a piece might allow. Whether it does is worked out while the board rests, and forgotten when something
// changes that it depends on.
class IMoveOption {
public:
    virtual ~IMoveOption() = default;
    virtual MoveOptionStatusEnum Status() const = 0;
    // Settles the status; false when it is settled already.
    virtual bool TryEvaluateMove() = 0;
    // The command that makes the move.
    virtual std::unique_ptr<IGridCommand> CreateCommand() const = 0;

    virtual Maybe<IGridMoveOptions> GridMoveOptions() const = 0;
    virtual void SetGridMoveOptions(Maybe<IGridMoveOptions> options) = 0;
};

// What a move would match, for those that make a match.
class IMoveOptionMatchResult {
public:
    virtual ~IMoveOptionMatchResult() = default;
    virtual const EntityMatchResult* MatchResult() const = 0;  // none before the first evaluation
};

// All moves of the board. The session lets it evaluate them in slices of time.
class IGridMoveOptions : public IProfilable {
public:
    virtual bool TryAddMoveOption(IMoveOption& option) = 0;
    virtual bool TryRemoveMoveOption(IMoveOption& option) = 0;
    // Called when an option's answer no longer holds, just before the option forgets that answer.
    virtual void TryReevaluateMoveOption(IMoveOption& option) = 0;

    // Evaluates one move at least. The budget is in ticks of 100 ns, negative for no limit.
    virtual void EvaluateMoves(int maxMovesToEvaluate, std::int64_t tickBudget) = 0;
    virtual bool EvaluationsPending() const = 0;
    virtual bool ValidMovesReported() const = 0;
    // Whether the player is stuck: everything is evaluated and nothing is valid.
    virtual bool NoMovesAvailable() const = 0;
    virtual std::vector<IMoveOption*> ListValidMoveOptions() const = 0;
};

}  // namespace match3
