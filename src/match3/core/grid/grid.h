#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/entities/entity.h"
#include "match3/core/grid/grid_activity.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/core/grid/grid_format.h"

namespace match3 {

class EntityModuleUpdater;
class GridCommandProcessor;
class GridSharedStates;
class GridTrack;
class IAdjacentMatchDamageApplicator;
class IDebugDrawer;
class IEntityFactory;
class IEntityMatchEvaluator;
class IEntitySupportRedirect;
class IGridLocation;
class IGridMatchGroups;
class IGridMoveOptions;
class IGridView;
class ILinkedEntityGroupManager;
class ILookAheadPatterns;
class IMatchGameSession;
class ObjectivesProgress;
class PendingPlaceable;
struct DistributionSet;

// A shuffle is asked for when no move is left or when one was bought.
enum class ShuffleStatusEnum { Ready, Requested, Shuffling, RequestPending };

// The board of one match: a rectangle of cells, each empty or a location, the entities on it, and everything that works
// on the board as a whole.
class IGrid : public engine::Living, public IProfilable {
public:
    virtual MatchLife& Match() const = 0;
    // The session that the board belongs to; none until it has taken the board.
    virtual Maybe<IMatchGameSession> Session() const = 0;
    virtual void SetSession(IMatchGameSession& session) = 0;
    // The session's clock; 0 without a session.
    HighPrecisionNumber SessionTime() const;
    virtual IEntityFactory& EntityFactory() const = 0;
    virtual ObjectivesProgress& Objectives() const = 0;

    virtual GridCoordinates Size() const = 0;
    int Width() const { return Size().x; }
    int Height() const { return Size().y; }
    int LocationCount() const { return Size().AreaFromOrigin(); }  // holes included
    virtual const IGridFormat& Format() const = 0;
    // The format of an entity's grid, also for entities that may not be on one yet.
    static const IGridFormat& FormatOf(const Maybe<IGrid>& grid);

    // The board's cells, row by row from the bottom; none where the level has a hole.
    virtual const std::vector<IGridLocation*>& Locations() const = 0;
    // The cell at that place; none for a hole and beyond the edges.
    virtual Maybe<IGridLocation> TryGetLocation(GridCoordinates coordinates) const = 0;
    virtual Maybe<IGridLocation> TryCreateLocation(GridCoordinates coordinates, bool invisible) = 0;
    void ForEachCell(const std::function<void(GridCoordinates)>& consumer) const;
    void ForEachLocation(const std::function<void(IGridLocation&)>& consumer) const;
    // Visits those of the eight cells around that exist, row by row from the bottom.
    void ForEachNeighbourLocation(GridCoordinates centre, const std::function<void(IGridLocation&)>& consumer) const;

    // A level builds the board in this order: locations, natural connections, tunnels, tracks, entities, and at last
    // NotifyPopulated.
    virtual void BuildNaturalConnections() = 0;
    virtual void BuildTracks() = 0;
    virtual void NotifyPopulated() = 0;

    virtual const std::vector<GridTrack*>& Tracks() const = 0;
    // The board's edge, on which pieces in the last cell rest.
    virtual IEntitySupportRedirect& GridEdge() = 0;

    // AssociatedEntities are all that belong to the board, AttachedEntities those that stand in its cells. Copy them before
    // changing the board.
    virtual const engine::OrderedSet<IEntity*>& AssociatedEntities() const = 0;
    virtual const engine::OrderedSet<IEntity*>& AttachedEntities() const = 0;
    // Only entities call these: they ask the grid when they are told to come or go.
    virtual bool TryAssociateEntity(IEntity& entity) = 0;
    virtual bool TryDisassociateEntity(IEntity& entity) = 0;
    virtual bool TryAttachEntity(IEntity& entity, EntityAttachmentModeEnum mode) = 0;
    virtual bool TryDetachEntity(IEntity& entity) = 0;

    Listeners<IEntity&> OnEntityAssociated;
    Listeners<IEntity&> OnEntityAttachedEvent;
    Listeners<IEntity&> OnEntityDetachedEvent;

    // The steps of one frame: a new frame, a clean activity level, and updates until nothing is left to do.
    virtual std::uint64_t Frame() const = 0;
    virtual void StartNewFrame() = 0;
    virtual void ResetActivityLevel() = 0;
    virtual void Update(Number dt) = 0;
    // How busy the board has been in this frame so far.
    virtual GridActivityLevelEnum ActivityLevel() const = 0;
    virtual GridActivityFlags ActivityFlags() const = 0;
    virtual void ReportActivity(GridActivityLevelEnum level, GridActivityFlags flags) = 0;

    virtual EntityModuleUpdater& ModuleUpdater() = 0;
    virtual GridSharedStates& SharedStates() = 0;
    virtual GridCommandProcessor& CommandProcessor() = 0;
    virtual IGridMatchGroups& MatchGroups() = 0;
    virtual const IEntityMatchEvaluator& MatchEvaluator() const = 0;
    virtual Maybe<IGridMoveOptions> MoveOptions() = 0;
    virtual Maybe<IAdjacentMatchDamageApplicator> AdjacentMatchDamageApplicator() = 0;
    virtual ILinkedEntityGroupManager& LinkedEntityGroupManager() = 0;
    virtual const ILookAheadPatterns& LookAheadPatterns() const = 0;

    virtual const std::vector<DistributionSet>& DistributionSets() const = 0;
    virtual const std::string& GridDistributionSet() const = 0;
    virtual const std::string& SpawnerDistributionSet() const = 0;

    virtual ShuffleStatusEnum ShuffleStatus() const = 0;
    virtual bool ReadyToShuffle() const = 0;
    virtual void OnPurchaseShuffleBoost() = 0;
    virtual bool TryRequestShuffle() = 0;
    // Shuffles the board; true only when the pieces have begun to move.
    virtual bool TryShuffle(bool includeSpecials) = 0;

    // The boost that waits to be placed; a second one is refused, none clears it.
    virtual Maybe<PendingPlaceable> Placeable() const = 0;
    virtual bool TrySetPendingPlaceable(Maybe<PendingPlaceable> placeable) = 0;
    virtual bool ShuffleBoostSelected() const = 0;
    virtual void SetShuffleBoostSelected(bool selected) = 0;

    // Set by the game while boosts wait that the player brought along, or that came with more moves; its modes place them.
    bool requestPlacePreGameBoosts = false;
    bool requestPlacePlayOnBoosts = false;
    bool requestPlaceWinStreakBoosts = false;

    virtual Maybe<IGridView> GridView() const = 0;
    virtual void SetGridView(Maybe<IGridView> view) = 0;
    virtual void DebugDraw(IDebugDrawer& drawer) = 0;
};

}  // namespace match3
