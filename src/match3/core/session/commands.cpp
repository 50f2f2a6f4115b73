/*
 * Carries out the player's commands on the grid: swaps, presses, and the choosing and placing of
 * boosts. Each Process returns two flags, whether the command took effect and whether it costs a
 * move. The boost commands work together through two pieces of grid state, the pending placeable
 * and the shuffle selection: a select command sets one, after its constructor has cleared the
 * other, and a later command uses it up. Presses share one walk over the cell, and subclasses
 * change only what is done to each entity.
 */
#include "match3/core/session/commands.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pending_placeable.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/moves/swapping.h"

namespace match3 {

namespace {

// Returns the first ready swappable in the order of the cell's units, or none. Entities without a
// swapping module, or whose module has no main swappable, are skipped.
Maybe<IEntitySwappable> FindReadySwappable(const IGridLocation& location) {
    for (const IEntityUnit* unit : location.ContainedUnits()) {
        const Maybe<IEntitySwappingModule> swapping = unit->Entity().Swapping();
        if (swapping && swapping->Main() && swapping->Main()->Ready()) return swapping->Main();
    }
    return {};
}

// A tap with a boost that can't be placed here. It is answered like one that can't press, and never sets off a bomb.
class RefusedPlacement : public PressCommand {
public:
    using PressCommand::PressCommand;

protected:
    PressResult Press(IEntityPressableModule& pressable) const override {
        pressable.GiveFeedback();
        return {};
    }
};

}  // namespace

ProcessGridCommandResult SwapCommand::Process(IGrid& grid) {
    const Maybe<IGridLocation> location = grid.TryGetLocation(m_coordinates);
    const Maybe<IEntitySwappable> active = location ? FindReadySwappable(*location) : Maybe<IEntitySwappable>();
    if (!active) return {};

    IEntitySwappable::Found found = active->TryFindValidSwapInDirection(m_direction);
    // A neighbour that exists but is not ready turns the result into a rejection. It is still
    // handed to the swap below, which is processed even when rejected.
    if (found.passive && !found.passive->Ready()) found.result = EntitySwapResultEnum::Rejected_NoSwappable;
    // The swap belongs to the match: the pieces go on showing it after the command has ended.
    EntitySwap& swap = grid.Match().New<EntitySwap>(*active, found.passive, m_direction, found.result);
    active->ProcessSwap(swap);
    // Read from the swap after ProcessSwap has run, not from the result found earlier. The same
    // answer fills both flags, so a swap that costs no move is also reported as not accepted.
    const bool isAccepted = EntitySwapUtils::ShouldDeductMoveForSwapResult(swap.Result());
    return {isAccepted, isAccepted};
}

std::string SwapCommand::ToText() const { return fmt::format("Swap {} {}", m_coordinates.ToText(), engine::EnumName(m_direction)); }

ProcessGridCommandResult PressCommand::Process(IGrid& grid) {
    const Maybe<IGridLocation> location = grid.TryGetLocation(m_coordinates);
    if (!location) return {};
    OneOrMore<IEntity*> entities;  // an entity with several units in this cell is pressed once
    // Gathering the entities first means that the presses run over a separate list, not over the
    // cell's units, which a press might change.
    for (const IEntityUnit* unit : location->ContainedUnits()) entities.TryAddUnique(&unit->Entity());
    PressResult result;
    for (const IEntity* entity : entities) {
        // The flags are merged with "or": if one entity responds without costing a move and
        // another responds and costs one, the command reports both, and still a single move.
        if (entity->Pressable()) result.Combine(Press(*entity->Pressable()));
    }
    return {result.responded, result.shouldConsumeMove};
}

PressResult PressCommand::Press(IEntityPressableModule& pressable) const { return pressable.TryPress(); }
PressResult PressDownCommand::Press(IEntityPressableModule& pressable) const { return pressable.TryPressDown(); }

std::string PressCommand::ToText() const { return "Press " + m_coordinates.ToText(); }

// Ends the pending placement whether or not it succeeded, so a refused tap also gives up the
// boost.
ProcessGridCommandResult PlacePlaceableCommand::Process(IGrid& grid) {
    const bool isPlaced = TryPlace(grid);
    if (isPlaced) {
        // Must come before the pending placeable is cleared below, as it is reached through the
        // grid.
        grid.Placeable()->OnPlaceablePlaced();
    } else {
        // Runs a press on the same cell with the refusing override; its result is dropped, so the
        // command still reports that nothing was placed.
        if (grid.Placeable()) RefusedPlacement(m_coordinates).Process(grid);
        grid.SetShuffleBoostSelected(false);
    }
    grid.TrySetPendingPlaceable(nullptr);
    return {isPlaced, false};
}

bool PlacePlaceableCommand::TryPlace(IGrid& grid) const {
    const Maybe<PendingPlaceable> placeable = grid.Placeable();
    // The null test has to come first, since the last test dereferences the placeable. A selected
    // shuffle blocks placement even while a placeable is pending.
    if (!placeable || grid.ShuffleBoostSelected() || !placeable->CanPlaceAtCoordinates(m_coordinates)) return false;
    const Maybe<IEntity> entity = grid.EntityFactory().TryCreateEntity(placeable->Type());
    if (!entity) {
        foundation::LogUtils::WarningLog("failed to create placeable entity " + placeable->Type());
        return false;
    }
    if (!TryPlaceOverGrid(*entity, grid, m_coordinates)) {
        foundation::LogUtils::WarningLog("failed to add placeable entity " + placeable->Type() + " to grid");
        return false;
    }
    return true;
}

std::string PlacePlaceableCommand::ToText() const { return "Place pending placeable at " + m_coordinates.ToText(); }

SelectPlaceableCommand::SelectPlaceableCommand(std::string placeableType, engine::Listener<const std::string&> onPlaceablePlaced,
                                               IGrid& grid)
    : m_placeableType(std::move(placeableType)), m_onPlaceablePlaced(std::move(onPlaceablePlaced)) {
    grid.SetShuffleBoostSelected(false);
}

ProcessGridCommandResult SelectPlaceableCommand::Process(IGrid& grid) {
    // The match creates the placeable, since it has to outlast this command until a later tap
    // places it or gives it up.
    PendingPlaceable& placeable = grid.Match().New<PendingPlaceable>(grid, m_placeableType);
    placeable.OnPlaced.Add(m_onPlaceablePlaced);
    grid.TrySetPendingPlaceable(placeable);
    return {};
}

SelectShuffleCommand::SelectShuffleCommand(IGrid& grid) { grid.TrySetPendingPlaceable(nullptr); }

ProcessGridCommandResult SelectShuffleCommand::Process(IGrid& grid) {
    grid.SetShuffleBoostSelected(true);
    return {};
}

ProcessGridCommandResult ShuffleCommand::Process(IGrid& grid) {
    // Cleared before the entity is created, so the selection ends even if creation fails; in that
    // case the purchase is not reported to the grid.
    grid.SetShuffleBoostSelected(false);
    const Maybe<IEntity> entity = grid.EntityFactory().TryCreateEntity(m_placeableID);
    if (!entity) return {};
    // Integer division picks the middle cell, or the one just past the middle for even sizes: 9 by
    // 8 gives (4,4).
    TryPlaceOverGrid(*entity, grid, GridCoordinates{grid.Width() / 2, grid.Height() / 2});
    grid.OnPurchaseShuffleBoost();
    return {true, false};
}

}  // namespace match3
