#pragma once

#include <optional>

#include "match3/core/basics/callback_list.h"
#include "match3/core/basics/debug_draw.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/dynamics/moves/move_options.h"

namespace match3 {

class IEntityPressableModule;
class IEntitySwappable;

// What all moves share: the last answer holds until something changes that it depended on.
class MoveOptionBase : public engine::Living, public IMoveOption, public IDebugDrawable {
public:
    MoveOptionStatusEnum Status() const override { return m_status; }
    bool TryEvaluateMove() override;
    Maybe<IGridMoveOptions> GridMoveOptions() const override { return m_gridMoveOptions; }
    void SetGridMoveOptions(Maybe<IGridMoveOptions> options) override { m_gridMoveOptions = options; }

    virtual GridCoordinates Coordinates() const = 0;
    // Marks what is possible in white when the drawer's filter asks for "MoveOptions".
    void DebugDraw(IDebugDrawer& drawer) override;

protected:
    // Whether the move is possible. Listens to everything that could change the answer.
    virtual bool Evaluate() = 0;
    virtual void ForgetDependencies() {}
    virtual void DrawShape(IDebugDrawer& drawer, engine::Colour colour) const = 0;

    void RevokeEvaluation();
    void OnConditionChanged(bool) { RevokeEvaluation(); }

private:
    MoveOptionStatusEnum m_status = MoveOptionStatusEnum::PendingEvaluation;
    Maybe<IGridMoveOptions> m_gridMoveOptions;
};

class PressMoveOption : public MoveOptionBase {
public:
    explicit PressMoveOption(IEntityPressableModule& pressable);

    IEntityPressableModule& Pressable() const { return m_pressable; }
    GridCoordinates Coordinates() const override;
    std::unique_ptr<IGridCommand> CreateCommand() const override;

protected:
    bool Evaluate() override;
    void DrawShape(IDebugDrawer& drawer, engine::Colour colour) const override;

private:
    IEntityPressableModule& m_pressable;
};

// A swap of one piece in one direction.
class SwapMoveOption : public MoveOptionBase, public ICallbackListener<IGridLocation&> {
public:
    SwapMoveOption(IEntitySwappable& swappable, match3::Direction direction);

    IEntitySwappable& Swappable() const { return m_swappable; }
    // The piece found in the other cell; none for an empty one.
    Maybe<IEntitySwappable> OtherSwappable() const { return m_otherSwappable; }
    GridCoordinates Coordinates() const override;
    match3::Direction Direction() const { return m_direction; }
    std::unique_ptr<IGridCommand> CreateCommand() const override;

    void ReceiveCallback(IGridLocation&) override { RevokeEvaluation(); }

protected:
    // Whether a swap of these pieces makes a move; asked only when they could change places.
    virtual bool DerivedTryEvaluateMove(IGridLocation& destination) = 0;

    bool Evaluate() override;
    void ForgetDependencies() override;
    void DrawShape(IDebugDrawer& drawer, engine::Colour colour) const override;

private:
    IEntitySwappable& m_swappable;
    match3::Direction m_direction;
    Maybe<IGridLocation> m_otherLocation;
    Maybe<IEntitySwappable> m_otherSwappable;
};

// The swap of a coloured piece. It is a move when the piece makes a match with the groups next to its new cell.
class ColorMatchSwapMoveOption : public SwapMoveOption, public IMoveOptionMatchResult {
public:
    using SwapMoveOption::SwapMoveOption;

    const EntityMatchResult* MatchResult() const override { return m_speculativeMatchResult ? &*m_speculativeMatchResult : nullptr; }
    // Adds the cells of the groups that the piece would join.
    void GetSpeculativeMatchEntityCoordinates(std::vector<GridCoordinates>& cells) const;

protected:
    bool Evaluate() override;
    bool DerivedTryEvaluateMove(IGridLocation& destination) override;
    void ForgetDependencies() override;

private:
    void OnMatchGroupChanged(IEntityMatchGroup&) { RevokeEvaluation(); }
    void OnMatchGroupReplaced(Maybe<IEntityMatchGroup>) { RevokeEvaluation(); }

    MatchNeighbours m_dependencies;  // what lies next to the destination: the answer depends on it
    std::optional<EntityMatchResult> m_speculativeMatchResult;
};

}  // namespace match3
