/*
 * Decides whether a press or a swap is possible and keeps the answer until something it rested on
 * changes. TryEvaluateMove settles a pending option through Evaluate, which for swaps also
 * subscribes to the cells, pieces and groups it looked at. A signal from one of them leads to
 * RevokeEvaluation, which drops those subscriptions and makes the option pending again. Evaluate
 * must therefore not run twice without ForgetDependencies in between, and a dependency added in
 * one needs its removal in the other.
 */
#include "match3/dynamics/moves/move_option.h"

#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/session/commands.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/dynamics/moves/swapping.h"

namespace match3 {

bool MoveOptionBase::TryEvaluateMove() {
    if (m_status != MoveOptionStatusEnum::PendingEvaluation) return false;
    m_status = Evaluate() ? MoveOptionStatusEnum::EvaluatedValid : MoveOptionStatusEnum::EvaluatedInvalid;
    return true;
}

void MoveOptionBase::RevokeEvaluation() {
    if (m_status == MoveOptionStatusEnum::PendingEvaluation) return;
    ForgetDependencies();
    // Comes before the status is reset, so the receiver can still read the old answer from
    // Status(). TryEvaluateMove would return false if called from in there.
    if (m_gridMoveOptions) m_gridMoveOptions->TryReevaluateMoveOption(*this);
    m_status = MoveOptionStatusEnum::PendingEvaluation;
}

void MoveOptionBase::DebugDraw(IDebugDrawer& drawer) {
    const bool* const isAsked = drawer.Filter() ? drawer.Filter()->BoolProperties().Find("MoveOptions") : nullptr;
    if (!isAsked || !*isAsked || m_status == MoveOptionStatusEnum::PendingEvaluation) return;
    const bool isValid = m_status == MoveOptionStatusEnum::EvaluatedValid;
    DrawShape(drawer, isValid ? engine::Colour{1, 1, 1, 1} : engine::Colour{0, 0, 0, 0.05f});
}

PressMoveOption::PressMoveOption(IEntityPressableModule& pressable) : m_pressable(pressable) {
    // Subscribed once here and not in Evaluate: Ready() is all that the answer rests on, so a
    // press has nothing to undo in ForgetDependencies.
    pressable.PressableCondition().ConditionChanged.Add(this, &PressMoveOption::OnConditionChanged);
}

GridCoordinates PressMoveOption::Coordinates() const { return m_pressable.Entity().Position().Coordinates(); }
std::unique_ptr<IGridCommand> PressMoveOption::CreateCommand() const { return std::make_unique<PressCommand>(Coordinates()); }
bool PressMoveOption::Evaluate() { return m_pressable.Ready(); }

void PressMoveOption::DrawShape(IDebugDrawer& drawer, engine::Colour colour) const {
    drawer.DrawWireShape(DebugDrawShapeEnum::Box, NumberVector3(NumberVector2(Coordinates()), 0), {1, 1}, 0, colour, 0.8f);
}

SwapMoveOption::SwapMoveOption(IEntitySwappable& swappable, match3::Direction direction) : m_swappable(swappable), m_direction(direction) {
    swappable.ReadyCondition().ConditionChanged.Add(this, &SwapMoveOption::OnConditionChanged);
}

GridCoordinates SwapMoveOption::Coordinates() const { return m_swappable.Entity().Position().Coordinates(); }
std::unique_ptr<IGridCommand> SwapMoveOption::CreateCommand() const { return std::make_unique<SwapCommand>(Coordinates(), m_direction); }

void SwapMoveOption::DrawShape(IDebugDrawer& drawer, engine::Colour colour) const {
    drawer.DrawWireShape(DebugDrawShapeEnum::Delta, m_direction, NumberVector3(NumberVector2(Coordinates()), 0), {1, 1}, colour, 0.5f);
}

// Asks what the swap itself would ask, so that no move is offered which the board then refuses.
bool SwapMoveOption::Evaluate() {
    if (!m_swappable.Ready()) return false;
    const auto [result, other] = m_swappable.TryFindValidSwapInDirection(m_direction);
    // The connection is dereferenced below without a check, so this result has to be ruled out
    // first.
    if (result == EntitySwapResultEnum::Rejected_NoLocation) return false;

    m_otherLocation = m_swappable.Entity().PrimaryUnit()->Location()->TryGetConnection(m_direction)->Destination();
    // Subscribes before the remaining refusals, since a refused swap may become possible when the
    // other cell gets a different piece or the piece there becomes ready.
    m_otherLocation->UnitsChangedCallbackList.AddListener(*this);
    m_otherSwappable = other;
    if (other) other->ReadyCondition().ConditionChanged.Add(this, &SwapMoveOption::OnConditionChanged);
    if (result != EntitySwapResultEnum::Undetermined || (other && !other->Ready())) return false;

    const EntitySwapValidationEnum answer = other ? other->ValidatePreSwap(m_swappable) : EntitySwapValidationEnum::DoNotValidate;
    // When the pieces accept the swap by themselves, the right side of || is skipped, so a
    // ColorMatchSwapMoveOption then has neither a match result nor group dependencies.
    return EntitySwapUtils::Accepts(m_swappable.ValidatePreSwap(other), answer) || DerivedTryEvaluateMove(*m_otherLocation);
}

void SwapMoveOption::ForgetDependencies() {
    if (m_otherLocation) m_otherLocation->UnitsChangedCallbackList.RemoveListener(*this);
    // Leaves the constructor's subscription to the option's own piece in place. That one must
    // outlast each evaluation, as it revokes the answer of an option refused because its piece was
    // not ready.
    if (m_otherSwappable) m_otherSwappable->ReadyCondition().ConditionChanged.Remove(this, &SwapMoveOption::OnConditionChanged);
    m_otherLocation = nullptr;
    m_otherSwappable = nullptr;
}

// Forgets the match that the last evaluation found: a swap with a special is a valid move without a match, and would seem to make
// the old one.
bool ColorMatchSwapMoveOption::Evaluate() {
    m_speculativeMatchResult.reset();
    return SwapMoveOption::Evaluate();
}

bool ColorMatchSwapMoveOption::DerivedTryEvaluateMove(IGridLocation& destination) {
    IGrid& grid = destination.Grid();
    IEntityMatchable& matchable = *EntityMatchingUtils::TryGetMatchableFromEntity(Swappable().Entity());
    std::optional<FixedLongGridPatternMask> mask =
        matchable.TryCreateSpeculativeMatchGroupMask(destination, grid.Format().GetInverseDirection(Direction()), m_dependencies);
    // Subscribes before the mask is tested, because a change next to the destination can also make
    // a match possible where there was none. Grouped pieces are followed through their group,
    // ungrouped ones through the group they may get, and the remaining cells through their units.
    for (IEntityMatchGroup* group : m_dependencies.groups) {
        group->MatchGroupChangedEvent.Add(this, &ColorMatchSwapMoveOption::OnMatchGroupChanged);
    }
    for (IEntityMatchable* ungrouped : m_dependencies.ungrouped) {
        ungrouped->MatchGroup().ValueChanged.Add(this, &ColorMatchSwapMoveOption::OnMatchGroupReplaced);
    }
    for (IGridLocation* location : m_dependencies.grouplessLocations) location->UnitsChangedCallbackList.AddListener(*this);
    if (!mask) return false;

    mask->ShiftDetailToOrigin();
    // Has to be read before the next statement moves the mask away.
    const GridBounds bounds = mask->DetailBounds() + mask->GridOffset();
    m_speculativeMatchResult = grid.MatchEvaluator().EvaluatePattern(GridPatternSpecification(*std::move(mask)), bounds);
    // The result is kept even when nothing matches, so a MatchResult() that is not null does not
    // yet mean a match.
    return m_speculativeMatchResult->HasMatch();
}

void ColorMatchSwapMoveOption::ForgetDependencies() {
    SwapMoveOption::ForgetDependencies();
    for (IEntityMatchGroup* group : m_dependencies.groups) {
        group->MatchGroupChangedEvent.Remove(this, &ColorMatchSwapMoveOption::OnMatchGroupChanged);
    }
    for (IEntityMatchable* ungrouped : m_dependencies.ungrouped) {
        ungrouped->MatchGroup().ValueChanged.Remove(this, &ColorMatchSwapMoveOption::OnMatchGroupReplaced);
    }
    for (IGridLocation* location : m_dependencies.grouplessLocations) location->UnitsChangedCallbackList.RemoveListener(*this);
    // Emptied so that no listener is removed twice. The match result is left alone and stays
    // readable until the next evaluation.
    m_dependencies = {};
}

void ColorMatchSwapMoveOption::GetSpeculativeMatchEntityCoordinates(std::vector<GridCoordinates>& cells) const {
    // Appends without clearing the list, and leaves out ungrouped neighbours. Adds nothing while
    // the option is pending or when the swap was accepted without looking for a match.
    for (const IEntityMatchGroup* group : m_dependencies.groups) {
        for (const IEntityMatchable* matchable : group->Matchables()) cells.push_back(matchable->Entity().Position().Coordinates());
    }
}

}  // namespace match3
