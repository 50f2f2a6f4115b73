#include "match3/core/grid/board.h"

#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "match3/core/basics/debug_draw.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/grid/grid_track.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/session.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/moves/shuffling.h"

namespace match3 {

namespace {

// Far beyond what any board needs to settle; only a rule that keeps itself busy gets there.
constexpr int k_maxUpdatePasses = 1000;
constexpr HighPrecisionNumber k_secondsBetweenShuffleAttempts = 1;

Maybe<IGridLocation> Follow(const IGridLocation& from, Direction direction) {
    const Maybe<IGridConnection> connection = from.TryGetConnection(direction);
    return connection ? connection->Destination() : Maybe<IGridLocation>();
}

}  // namespace

Grid::Grid(MatchLife& match, GridFactory& factory, GridSettings settings)
    : m_match(match), m_factory(factory), m_settings(std::move(settings)), m_locations(static_cast<std::size_t>(LocationCount())) {}

void Grid::OnCreated() { m_systems = m_factory.CreateSystems(*this); }

Maybe<IGridLocation> Grid::TryGetLocation(GridCoordinates coordinates) const {
    return coordinates.InBounds(Size()) ? m_locations[coordinates.x + Width() * coordinates.y] : nullptr;
}

Maybe<IGridLocation> Grid::TryCreateLocation(GridCoordinates coordinates, bool invisible) {
    if (!coordinates.InBounds(Size())) return {};
    IGridLocation& location = m_match.New<IGridLocation>(*this, coordinates, invisible);
    m_locations[coordinates.x + Width() * coordinates.y] = &location;
    return location;
}

void Grid::BuildNaturalConnections() {
    ForEachLocation([](IGridLocation& location) { location.BuildNaturalConnections(); });
}

void Grid::BuildTracks() {
    m_tracks.clear();
    ForEachLocation([this](IGridLocation& location) {
        if (!location.Track()) BuildTrackFrom(FindTrackHead(location));
    });
}

IGridLocation& Grid::FindTrackHead(IGridLocation& start) const {
    IGridLocation* location = &start;
    for (int step = 0; step < LocationCount(); ++step) {
        const Maybe<IGridLocation> upstream = Follow(*location, Format().GetInverseDirection(location->Flow()));
        if (!upstream) return *location;
        location = upstream.Get();
    }
    foundation::LogUtils::ErrorLog(
        fmt::format("Couldn't find start of track for {} after {} iterations - no track created", start.ToText(), LocationCount()));
}

void Grid::BuildTrackFrom(IGridLocation& head) {
    GridTrack& track = m_match.New<GridTrack>();
    Maybe<IGridLocation> location = head;
    while (location) {
        if (location->Track()) {
            track.JoinToTrack(*location->Track(), location->TrackIndex());
            break;
        }
        track.AddLocation(*location);
        location = Follow(*location, location->Flow());
    }
    if (track.Length() > 0) m_tracks.push_back(&track);
}

void Grid::NotifyPopulated() {
    Objectives().UpdateSubObjectivesData(*this);
    ForEachLocation([](IGridLocation& location) {
        const std::vector<IEntityUnit*> units = location.AllUnits();
        for (IEntityUnit* unit : units) unit->Entity().NotifyGridPopulated();
    });
}

bool Grid::TryAssociateEntity(IEntity& entity) {
    if (!m_associatedEntities.TryAdd(&entity)) return false;
    OnEntityAssociated.Raise(entity);
    return true;
}

bool Grid::TryAttachEntity(IEntity& entity, EntityAttachmentModeEnum mode) {
    if (mode != EntityAttachmentModeEnum::DontAddToGridLocation &&
        !TryPlaceUnits(entity, mode == EntityAttachmentModeEnum::CheckCollision)) {
        return false;
    }
    m_attachedEntities.TryAdd(&entity);
    OnEntityAttachedEvent.Raise(entity);
    return true;
}

// Places all units that have no cell yet; if one of them finds no place, none is placed.
bool Grid::TryPlaceUnits(IEntity& entity, bool checkCollision) {
    bool isPlaced = true;
    for (IEntityUnit* unit : entity.Units()) {
        if (unit->Location()) continue;
        const std::optional<GridCoordinates> coordinates = unit->TryGetCoordinates();
        const Maybe<IGridLocation> location = coordinates ? TryGetLocation(*coordinates) : Maybe<IGridLocation>();
        OneOrMore<IEntitySupportRedirect*> obstructions;
        if (!location || (checkCollision && location->GetEntityUnitEntryObstructions(*unit, obstructions))) {
            isPlaced = false;
        } else {
            unit->TrySetLocation(location, true);
        }
    }
    for (IEntityUnit* unit : entity.Units()) {
        if (!unit->LocationPending()) continue;
        isPlaced ? unit->TryConfirmPendingLocation() : unit->TryCancelPendingLocation();
    }
    return isPlaced;
}

bool Grid::TryDetachEntity(IEntity& entity) {
    bool isDetached = true;
    for (IEntityUnit* unit : entity.Units()) isDetached &= unit->TryRemoveFromLocationAndDestination();
    isDetached &= m_attachedEntities.TryRemove(&entity);
    if (isDetached) OnEntityDetachedEvent.Raise(entity);
    return isDetached;
}

void Grid::StartNewFrame() {
    ++m_frame;
    m_moduleUpdater.StartNewFrame();
    m_sharedStatesNeedUpdate = true;
}

void Grid::ResetActivityLevel() {
    m_activityLevel = GridActivityLevelEnum::None;
    m_activityFlags = GridActivityFlags::None;
}

void Grid::ReportActivity(GridActivityLevelEnum level, GridActivityFlags flags) {
    m_activityLevel = std::max(m_activityLevel, level);
    m_activityFlags |= flags;
}

// The shared states run once, after the first pass over the modules; what they set off runs in the same frame.
void Grid::Update(Number dt) {
    for (int pass = 0; m_moduleUpdater.HasUpdatesThisFrame() || m_sharedStatesNeedUpdate; ++pass) {
        if (pass == k_maxUpdatePasses) foundation::LogUtils::ErrorLog("The board does not settle: its modules keep asking for this frame");
        if (m_moduleUpdater.HasUpdatesThisFrame()) m_moduleUpdater.UpdateModules(dt);
        if (!m_sharedStatesNeedUpdate) continue;
        m_sharedStatesNeedUpdate = false;
        m_sharedStates.UpdateStates(dt);
    }
}

bool Grid::ReadyToShuffle() const { return m_session && m_session->GridHasSettled() && m_session->Time() >= m_nextShuffleAttempt; }

void Grid::OnPurchaseShuffleBoost() {
    if (m_shuffleStatus == ShuffleStatusEnum::Ready) m_shuffleStatus = ShuffleStatusEnum::RequestPending;
}

bool Grid::TryRequestShuffle() {
    if (m_shuffleStatus != ShuffleStatusEnum::Ready && m_shuffleStatus != ShuffleStatusEnum::RequestPending) return false;
    m_shuffleStatus = ShuffleStatusEnum::Requested;
    return true;
}

bool Grid::TryShuffle(bool includeSpecials) {
    if (!ReadyToShuffle()) return false;
    // Searching for an arrangement takes long, so after a failure the next attempt waits a while: the board may have changed by then.
    m_nextShuffleAttempt = m_session->Time() + k_secondsBetweenShuffleAttempts;
    ShuffleArrangement arrangement = m_systems.shuffleSolver->TryGetShuffledEntityPositions(includeSpecials);
    m_shuffledEntities = std::move(arrangement.places);
    if (m_shuffledEntities.empty()) {
        if (!m_hasReportedFailedShuffle) foundation::LogUtils::ErrorLog(arrangement.problem, true);
        m_hasReportedFailedShuffle = true;
        return false;
    }
    m_hasReportedFailedShuffle = false;
    m_nextShuffleAttempt = 0;
    m_commandProcessor.Lock();
    m_shuffleStatus = ShuffleStatusEnum::Shuffling;
    m_numEntitiesShuffled = m_shuffledEntities.Count();
    for (const auto& [destination, entity] : m_shuffledEntities) {
        entity->Shuffling()->ShuffleTo(destination, {this, &Grid::OnEntityShuffled});
    }
    return true;
}

void Grid::OnEntityShuffled(IEntity&) {
    if (--m_numEntitiesShuffled > 0) return;
    for (const auto& [destination, entity] : m_shuffledEntities) {
        engine::Guarded(typeid(*entity), [&] {
            entity->TryDetachFromGrid();
            entity->Position().TrySetUnattachedCoordinates(destination);
            entity->TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
        });
    }
    m_shuffleStatus = ShuffleStatusEnum::Ready;
    m_commandProcessor.Release();
}

bool Grid::TrySetPendingPlaceable(Maybe<PendingPlaceable> placeable) {
    if (placeable && m_placeable) return false;
    m_placeable = placeable;
    return true;
}

void Grid::DebugDraw(IDebugDrawer& drawer) {
    ForEachLocation([&drawer](IGridLocation& location) { location.DebugDraw(drawer); });
    for (IEntity* entity : AssociatedEntities()) entity->DebugDraw(drawer);
    MatchGroups().DebugDraw(drawer);

    const NumberVector3 position(Width() - 1, Height() + 1, 0);
    if (m_activityLevel != GridActivityLevelEnum::None) drawer.DrawWireShape(DebugDrawShapeEnum::Box, position, {1, 1}, 0, {}, 1);
    if (m_activityLevel == GridActivityLevelEnum::Positive) drawer.DrawWireShape(DebugDrawShapeEnum::Tick, position, {1, 1}, 0, {}, 1);
}

}  // namespace match3
