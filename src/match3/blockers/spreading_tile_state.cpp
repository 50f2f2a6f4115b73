#include "match3/blockers/spreading_tile_state.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/blockers/spreading_tile.h"
#include "match3/core/basics/containers.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/dynamics/movement/dynamics_module.h"
#include "match3/dynamics/movement/flow.h"
#include "match3/dynamics/moves/swapping.h"
#include "match3/dynamics/spawning/spawn_travel.h"
#include "match3/specials/bombs/damage_pattern.h"
#include "match3/specials/pieces/special_module.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<SpreadingTileSharedStateExtraProxySO> s_spreadingTileSharedState;

namespace {

constexpr GridActivityFlags k_activityFlags =
    GridActivityFlags::Swap | GridActivityFlags::Match | GridActivityFlags::ExecutiveMatch | GridActivityFlags::Special;

Maybe<IEntitySwappable> SwappableOf(Maybe<IEntity> entity) {
    return entity && entity->Swapping() ? entity->Swapping()->Main() : Maybe<IEntitySwappable>();
}

EntityDamageBase& RootOf(EntityDamageBase& damage) {
    auto* const child = dynamic_cast<EntityDamageWithParent*>(&damage);
    return child ? RootOf(child->DamageParent()) : damage;
}

int SignOf(int number) { return (number > 0) - (number < 0); }

// The one of the eight directions in which an offset lies: diagonal unless it lies in the same row or column.
std::optional<Direction> DirectionTowards(const IGridFormat& format, GridCoordinates offset) {
    return format.TryGetOffsetDirection({SignOf(offset.x), SignOf(offset.y)});
}

}  // namespace

void SpreadingTileSharedStateExtraProxySO::Describe(engine::Fields& f) {
    f("SpreadTileEntityType", spreadTileEntityType)("BlockSpreadTileCreationModifier", blockSpreadTileCreationModifier);
    f("TravellingSpreadingEntityTypes", travellingSpreadingEntityTypes);
    f("SoloSpreadTileSpawningEntityTypes", soloSpreadTileSpawningEntityTypes);
    f("AreaDamageSpreadingEntityTypes", areaDamageSpreadingEntityTypes);
}

SpreadingTileSharedState::SpreadingTileSharedState(IGrid& grid, const SpreadingTileSharedStateExtraProxySO& settings)
    : SignalMonitoringSharedState(settings.spreadTileEntityType, {grid, k_activityFlags, k_activityFlags, true}, true, false),
      m_grid(grid),
      m_settings(settings) {
    grid.ForEachLocation(
        [this](IGridLocation& location) { location.OnDamageAttempted.Add(this, &SpreadingTileSharedState::OnLocationDamageAttempted); });
}

bool SpreadingTileSharedState::Update(Number dt) {
    if (!m_pendingSpreadingTiles.empty()) TryVisuallySpreadToNeighbours();
    if (SignalValue()) TrySpread();
    return SignalMonitoringSharedState::Update(dt);
}

void SpreadingTileSharedState::OnSignalValueChanged(bool value) {
    if (value) TrySpread();
}

void SpreadingTileSharedState::TrySpread() {
    TrySpreadFromSwapping();
    TrySpreadFromSpecialsDamage();
    TrySpreadFromMatching();
}

void SpreadingTileSharedState::TrySpreadFromSwapping() {
    for (IEntity* entity : m_grid.AssociatedEntities()) {
        if (!entity->Special()) {
            if (const auto swappable = SwappableOf(*entity)) TrySpreadFromSwap(*swappable);
            continue;
        }
        const auto passive = SwappableOf(entity->Special()->MergedEntityPassive());
        const auto active = SwappableOf(entity->Special()->MergedEntityActive());
        if (!passive || !active) continue;
        TrySpreadFromSwap(*passive);
        TrySpreadFromSwap(*active);
    }
}

// When a piece is swapped from a tile onto a bare cell, the tile spreads to that cell.
void SpreadingTileSharedState::TrySpreadFromSwap(const IEntitySwappable& swappable) {
    const IEntity& entity = swappable.Entity();
    const bool isRefused = swappable.Swap() && swappable.Swap()->Result() != EntitySwapResultEnum::Accepted;
    if (isRefused || swappable.SwapRole() == EntitySwapRoleEnum::Invalid || !m_processedEntities.Add(&entity)) return;
    const GridCoordinates source = swappable.SwapSource();
    const GridCoordinates destination = swappable.SwapDestination();
    const bool isInvolved = IsTile(source) || IsTile(destination) || IsPending(source) || IsPending(destination);
    if (IsTile(source) && !IsTile(destination)) {
        m_pendingSpreadingTiles.Add(destination);
    } else if (IsTile(destination) && !IsTile(source)) {
        m_pendingSpreadingTiles.Add(source);
    }
    if (isInvolved && entity.Special()) m_trackedSpecials.Add(&entity);
}

void SpreadingTileSharedState::TrySpreadFromMatching() {
    for (const IEntityMatchGroup* group : m_grid.MatchGroups().MatchGroups()) {
        if (group->Matched() && !m_processedMatches.Contains(group)) TrySpreadFromMatch(*group);
    }
}

void SpreadingTileSharedState::TrySpreadFromMatch(const IEntityMatchGroup& group) {
    std::vector<GridCoordinates> bare;
    for (const IEntityMatchable* matchable : group.Matchables()) {
        const GridCoordinates cell = matchable->Entity().Position().Coordinates();
        if (!IsTile(cell)) bare.push_back(cell);
    }
    if (bare.empty() || bare.size() == group.Matchables().size()) return;
    for (const GridCoordinates cell : bare) m_pendingSpreadingTiles.Add(cell);
    m_processedMatches.Add(&group);
}

bool SpreadingTileSharedState::IsInhibited(const IGridLocation& location) const {
    return std::ranges::any_of(location.AllUnits(), [this](const IEntityUnit* unit) {
        const Maybe<IEntityModifierModule> modifier = unit->Entity().Modifier();
        if (!modifier || !modifier->HasReceivers()) return false;
        const auto isApplied = modifier->TryGetObservableBoolForModifierType(m_settings.blockSpreadTileCreationModifier);
        return isApplied && isApplied->Value();
    });
}

void SpreadingTileSharedState::OnLocationDamageAttempted(IGridLocation& location, EntityDamageBase& damage) {
    const bool isByPlayer = damage.Reason() == DamageReasonEnum::Special || damage.Reason() == DamageReasonEnum::InGameBoost;
    if (!isByPlayer || damage.Scope() != DamageScopeEnum::Location || IsInhibited(location)) return;
    m_pendingDamageAttemptAtLocations[&location].push_back(&damage);
}

void SpreadingTileSharedState::TrySpreadFromSpecialsDamage() {
    const auto attempts = std::exchange(m_pendingDamageAttemptAtLocations, {});
    for (const auto& [location, damages] : attempts) {
        for (EntityDamageBase* damage : damages) TrySpreadFromDamage(*location, RootOf(*damage));
    }
}

void SpreadingTileSharedState::TrySpreadFromDamage(IGridLocation& location, EntityDamageBase& damage) {
    IEntity& source = damage.Source().Entity();
    const GridCoordinates from = source.Position().Coordinates();
    const GridCoordinates hit = location.Coordinates();
    TrySpreadViaTrackedSpecials(location, source);
    if (IsTile(from) && !IsPending(hit)) {
        if (damage.Reason() == DamageReasonEnum::InGameBoost) {
            m_trackedSpecials.Add(&source);
        } else {
            m_pendingSpreadingTiles.Add(hit);
        }
    } else if (!IsTile(from) && IsTile(hit)) {
        CarryTileOn(location, damage);
    }
    if (Contains(m_settings.soloSpreadTileSpawningEntityTypes, source.EntityType()) && !IsTile(from)) m_pendingSpreadingTiles.Add(from);
}

void SpreadingTileSharedState::CarryTileOn(IGridLocation& location, EntityDamageBase& damage) {
    const IEntity& source = damage.Source().Entity();
    const std::vector<std::string>& travelling = m_settings.travellingSpreadingEntityTypes;
    if (Contains(travelling, source.EntityType()) && m_trackedSpecials.Add(&source)) return;
    if (Contains(m_settings.areaDamageSpreadingEntityTypes, source.EntityType())) {
        EntityDamageBase* const* const earlier = m_indirectSpreadingTileContext.Find(location.Coordinates());
        if (!earlier || *earlier != &damage) TrySpreadViaIndirectAreaDamage(damage, location.Coordinates());
        return;
    }
    for (const IEntityUnit* unit : location.AllUnits()) {
        const IEntity& entity = unit->Entity();
        if (!Contains(travelling, entity.EntityType()) || !m_trackedSpecials.Add(&entity)) continue;
        if (!entity.Dynamics() || !entity.Dynamics()->Flow()) continue;
        entity.Dynamics()->Flow()->BeganTravelToGridCoordinatesEvent.Add(
            this, &SpreadingTileSharedState::OnTrackedProjectileReachedNewCoordinates);
    }
}

bool SpreadingTileSharedState::TrySpreadViaTrackedSpecials(const IGridLocation& location, const IEntity& source) {
    const auto isTracked = [this](const IEntityUnit* unit) { return m_trackedSpecials.Contains(&unit->Entity()); };
    if (!m_trackedSpecials.Contains(&source) && std::ranges::none_of(location.AllUnits(), isTracked)) return false;
    m_pendingSpreadingTiles.Add(location.Coordinates());
    return true;
}

void SpreadingTileSharedState::OnTrackedProjectileReachedNewCoordinates(GridCoordinates cell) {
    if (m_grid.TryGetLocation(cell)) m_pendingSpreadingTiles.Add(cell);
}

// A blast that hits a tile spreads it away from the blast's centre, within the blast's shape: straight on and an eighth turn to
// either side.
void SpreadingTileSharedState::TrySpreadViaIndirectAreaDamage(EntityDamageBase& damage, GridCoordinates hit) {
    const IEntity& source = damage.Source().Entity();
    const GridCoordinates centre = damage.Source().Entity().Position().Coordinates();
    const IGridFormat& format = m_grid.Format();
    const std::optional<Direction> direction = DirectionTowards(format, hit - centre);
    if (!direction || !source.Special()) return;
    engine::OrderedSet<GridCoordinates> pattern;
    for (const BlastRing* ring : source.Special()->DamagePattern().Offsets()) {
        for (const GridCoordinates offset : *ring) pattern.Add(offset);
    }
    const std::span<const Direction> directions = format.MovementDirections();
    const int count = static_cast<int>(directions.size());
    const int forward = static_cast<int>(*direction);
    engine::OrderedSet<GridCoordinates> taken;
    std::vector<GridCoordinates> frontier{hit};
    while (!frontier.empty()) {
        std::vector<GridCoordinates> next;
        for (const GridCoordinates cell : frontier) {
            for (int turn = -1; turn <= 1; ++turn) {
                const Direction step = directions[static_cast<std::size_t>((forward + turn + count) % count)];
                const GridCoordinates reached = cell + format.GetDirectionOffset(step);
                if (pattern.Contains(reached - centre) && taken.Add(reached)) next.push_back(reached);
            }
        }
        frontier = std::move(next);
    }
    for (const GridCoordinates cell : taken) {
        const Maybe<IGridLocation> location = m_grid.TryGetLocation(cell);
        if (!location || IsInhibited(*location) || IsPending(cell) || !m_indirectSpreadingTileContext.TryAdd(cell, &damage)) continue;
        m_pendingSpreadingTiles.Add(cell);
    }
}

void SpreadingTileSharedState::TryVisuallySpreadToNeighbours() {
    const engine::OrderedSet<GridCoordinates> targets = m_pendingSpreadingTiles;
    std::vector<GridCoordinates> done;
    for (const GridCoordinates target : targets) {
        if (TrySpreadTo(target)) done.push_back(target);
    }
    for (const GridCoordinates cell : done) m_pendingSpreadingTiles.Remove(cell);
}

// Lets a tile slide into the cell from one of its neighbours. False while it has to wait for a tile that may still come near
// enough.
bool SpreadingTileSharedState::TrySpreadTo(GridCoordinates target) {
    std::vector<GridCoordinates> edgeNeighbours;
    std::vector<GridCoordinates> cornerNeighbours;
    bool shouldWait = false;
    const IGridFormat& format = m_grid.Format();
    IterateOwners([&](const ISpreadingTileSharedStateOwner& tile) {
        if (!tile.SettledOnGrid()) {
            shouldWait = true;
            return;
        }
        const GridCoordinates cell = tile.Cell();
        for (const Direction direction : format.MovementDirections()) {
            const GridCoordinates neighbour = format.GetNeighbourCoordinates(cell, direction);
            shouldWait |= neighbour == target || IsPending(neighbour);
            if (neighbour == target) (format.IsCardinalDirection(direction) ? edgeNeighbours : cornerNeighbours).push_back(cell);
        }
    });
    std::vector<GridCoordinates>& sources = edgeNeighbours.empty() ? cornerNeighbours : edgeNeighbours;
    if (sources.empty() && shouldWait) return false;
    TrySpawnSpreadingTileAtCoordinates(target, sources.empty() ? target : m_grid.Match().Random().Choose(sources));
    return true;
}

void SpreadingTileSharedState::TrySpawnSpreadingTileAtCoordinates(GridCoordinates target, GridCoordinates source) {
    const Maybe<IGridLocation> location = m_grid.TryGetLocation(target);
    if (!location || IsInhibited(*location) || location->Tunnel() || IsTile(target)) return;
    const Maybe<IEntity> entity = m_grid.EntityFactory().TryCreateEntity(m_settings.spreadTileEntityType);
    if (!entity) return;
    entity->TryAssociateToGrid(m_grid);
    PlaceForTravel(*entity, source, target);
    entity->TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
    const auto tile = TryGetBehaviourModule<SpreadingTileBehaviourModule>(*entity);
    if (tile) tile->TryCreateTravelDelegate(source - target);
}

}  // namespace match3
