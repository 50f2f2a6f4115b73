/*
 * Draws a tile as joined to its equals in the neighbouring cells, with a separate set of edges for
 * each point of health. The module keeps the neighbouring cells by direction and listens to them;
 * what happens there only sets a dirty flag, which Update turns into a redraw. A redraw looks in
 * each of these cells for a joinable tile, gathers the directions into a bit mask and hands that
 * to the view layer by layer. Joins can be found only once the cells have been looked up, when the
 * grid is populated or when the view reports a generated tile.
 */
#include "match3/blockers/tileable.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/linked_groups.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/damage/health.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<TileableBehaviourExtraProxySO> s_tileableBehaviour;

namespace {

// An entity without health, or with an empty list of healths, counts as 1 and so still gets one
// layer. Of several healths only the first matters.
int GetRemainingHealthOfEntity(const IEntity& entity) {
    const std::vector<int> remaining = entity.Health() ? entity.Health()->GetRemainingHealths() : std::vector<int>();
    return remaining.empty() ? 1 : remaining.front();
}

}  // namespace

void TileableBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("TileSameGroupEntitiesOnly", tileSameGroupEntitiesOnly);
    f("SetDirtyOnUnitChangesInNeighbouringLocations", setDirtyOnUnitChangesInNeighbouringLocations);
}

TileableDirection TileableBehaviourModule::OffsetToDirection(GridCoordinates offset) {
    const auto direction = OrthogonalGridFormat().TryGetOffsetDirection(offset);
    if (!direction) foundation::LogUtils::ErrorLog("Offset of " + offset.ToText() + " is not a valid neighbour.");
    // Each direction gets a bit of its own, so that several fit into one mask: value 0 becomes 1,
    // value 2 becomes 1 << 2 = 4, and both together give 5.
    return static_cast<TileableDirection>(1 << static_cast<int>(*direction));  // both enumerations go clockwise from up
}

void TileableBehaviourModule::Initialise() {
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    m_view = (view ? view->TryGet<ITileView>() : Maybe<ITileView>()).Get();
    if (!m_view) return;
    m_view->Initialise();
    m_view->OnTileEntityGenerated.Add(this, &TileableBehaviourModule::OnCalculatePositionsInvoked);
    RefreshViewState();  // until the tile has arrived, its picture has edges on all sides
}

void TileableBehaviourModule::CalculateOwnAndNeighbourPositions() {
    // This can run more than once for a tile, so the old listeners and cells go first; otherwise
    // one hit could be reported twice.
    StopListening();
    IGrid& grid = *Entity().Grid();
    const GridCoordinates cell = Entity().Position().Coordinates();
    m_ownLocation = grid.TryGetLocation(cell);
    if (m_ownLocation) m_ownLocation->OnDamaged.Add(this, &TileableBehaviourModule::SetDirty);
    grid.ForEachNeighbourLocation(cell, [&](IGridLocation& location) {
        location.OnDamaged.Add(this, &TileableBehaviourModule::SetDirty);
        if (m_settings.setDirtyOnUnitChangesInNeighbouringLocations) location.UnitsChangedCallbackList.AddListener(*this);
        m_neighboursByDirection.Set(OffsetToDirection(location.Coordinates() - cell), &location);
    });
    RefreshViewState();
}

void TileableBehaviourModule::StopListening() {
    for (const auto& [direction, location] : m_neighboursByDirection) {
        location->OnDamaged.Remove(this, &TileableBehaviourModule::SetDirty);
        location->UnitsChangedCallbackList.RemoveListener(*this);
    }
    m_neighboursByDirection.Clear();
    if (m_ownLocation) m_ownLocation->OnDamaged.Remove(this, &TileableBehaviourModule::SetDirty);
    m_ownLocation = nullptr;
}

void TileableBehaviourModule::ClearEntityRelationships() { StopListening(); }

void TileableBehaviourModule::OnCalculatePositionsInvoked() {
    m_newlyGeneratedEntitiesPresent = true;
    CalculateOwnAndNeighbourPositions();
}

void TileableBehaviourModule::ReceiveCallback(IGridLocation& location) {
    // Compares with the list that the last redraw left. A tile of the same type that has too
    // little health for the top layer isn't in that list, so it counts as new too, which costs no
    // more than a redraw. Units that leave set nothing here.
    const auto isNewTile = [this](const IEntityUnit* unit) {
        return unit->Entity().EntityType() == Entity().EntityType() && std::ranges::count(m_cachedNeighbourTiles, &unit->Entity()) == 0;
    };
    if (std::ranges::any_of(location.AllUnits(), isNewTile)) m_dirty = true;
}

void TileableBehaviourModule::Update() {
    ScheduleUpdateNextFrame();
    if (m_newlyGeneratedEntitiesPresent) {
        // Neighbours may still arrive, so the tile is redrawn in each update until both counts
        // agree. The flag is set before they are compared, so the update in which they first agree
        // still redraws.
        m_dirty = true;
        const IGrid& grid = *Entity().Grid();
        m_newlyGeneratedEntitiesPresent = grid.AssociatedEntities().Count() != grid.AttachedEntities().Count();
    }
    UpdateViewIfDirty();
}

void TileableBehaviourModule::UpdateViewIfDirty() {
    if (m_dirty) RefreshViewState();
}

void TileableBehaviourModule::RefreshViewState() {
    const int health = GetRemainingHealthOfEntity(Entity());
    for (int layer = 1; layer <= health; ++layer) RefreshTileLayer(layer);
    m_dirty = false;
}

// Finds the neighbours that the tile joins at one level of health. Only those with as much health join there.
void TileableBehaviourModule::RefreshTileLayer(int layer) {
    // The tile itself is in the list so that its own units never pass for a new tile. As each
    // layer starts the list afresh, it ends up with the neighbours joined at the highest layer.
    m_cachedNeighbourTiles = {&Entity()};
    int directions = 0;
    for (const auto& [direction, location] : m_neighboursByDirection) {
        const Maybe<IEntity> neighbour = TryGetTileNeighbourFromLocation(*location);
        const auto tile = neighbour ? TryGetBehaviourModule<TileableBehaviourModule>(*neighbour) : Maybe<TileableBehaviourModule>();
        // A tile with health 3 beside one with health 1 joins it in layer 1 only; layers 2 and 3
        // keep their edge on that side.
        if (!tile || !tile->CanTile || GetRemainingHealthOfEntity(*neighbour) < layer) continue;
        directions |= static_cast<int>(direction);
        m_cachedNeighbourTiles.push_back(neighbour.Get());
    }
    if (m_view) m_view->UpdateConfiguration(directions, layer);
}

Maybe<IEntity> TileableBehaviourModule::TryGetTileNeighbourFromLocation(const IGridLocation& location) const {
    // The first joinable unit decides for the whole cell, even if RefreshTileLayer then turns it
    // down.
    for (const IEntityUnit* unit : location.AllUnits()) {
        if (IsJoinable(unit->Entity())) return unit->Entity();
    }
    return {};
}

bool TileableBehaviourModule::IsJoinable(const IEntity& other) const {
    if (other.EntityType() != Entity().EntityType()) return false;
    // Groups keep two tiles apart only if the setting is on and both have one; a tile without a
    // group joins any of its type.
    if (!m_settings.tileSameGroupEntitiesOnly || !other.Group() || !Entity().Group()) return true;
    return other.Group()->Id() == Entity().Group()->Id();
}

// Draws nothing itself: each marked tile redraws when it next checks its flag. Neighbouring tiles
// of other types are marked as well.
void TileableBehaviourModule::RefreshSelfAndNeighbours() {
    m_dirty = true;
    for (const auto& [direction, location] : m_neighboursByDirection) {
        for (const IEntityUnit* unit : location->AllUnits()) {
            if (const auto tile = TryGetBehaviourModule<TileableBehaviourModule>(unit->Entity())) tile->m_dirty = true;
        }
    }
}

}  // namespace match3
