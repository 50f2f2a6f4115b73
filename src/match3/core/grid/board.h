#pragma once

#include <vector>

#include "match3/core/basics/containers.h"
#include "match3/core/basics/shared_states.h"
#include "match3/core/entities/entity_module.h"
#include "match3/core/grid/grid_command.h"
#include "match3/core/grid/grid_factory.h"
#include "match3/dynamics/movement/support.h"

namespace match3 {

// The one kind of board. Its factory makes it; everybody else knows it as an IGrid.
class Grid : public IGrid {
public:
    Grid(MatchLife& match, GridFactory& factory, GridSettings settings);
    void OnCreated();

    std::string ProfilableName() const override { return "Grid"; }
    MatchLife& Match() const override { return m_match; }
    Maybe<IMatchGameSession> Session() const override { return m_session; }
    void SetSession(IMatchGameSession& session) override { m_session = session; }
    IEntityFactory& EntityFactory() const override { return m_factory.EntityFactory(); }
    ObjectivesProgress& Objectives() const override { return m_settings.objectives; }

    GridCoordinates Size() const override { return m_settings.size; }
    const IGridFormat& Format() const override { return m_settings.format; }
    const std::vector<IGridLocation*>& Locations() const override { return m_locations; }
    Maybe<IGridLocation> TryGetLocation(GridCoordinates coordinates) const override;
    Maybe<IGridLocation> TryCreateLocation(GridCoordinates coordinates, bool invisible) override;
    void BuildNaturalConnections() override;
    void BuildTracks() override;
    void NotifyPopulated() override;
    const std::vector<GridTrack*>& Tracks() const override { return m_tracks; }
    IEntitySupportRedirect& GridEdge() override { return m_gridEdge; }

    const engine::OrderedSet<IEntity*>& AssociatedEntities() const override { return m_associatedEntities.ReadOnlyCollection(); }
    const engine::OrderedSet<IEntity*>& AttachedEntities() const override { return m_attachedEntities.ReadOnlyCollection(); }
    bool TryAssociateEntity(IEntity& entity) override;
    bool TryDisassociateEntity(IEntity& entity) override { return m_associatedEntities.TryRemove(&entity); }
    bool TryAttachEntity(IEntity& entity, EntityAttachmentModeEnum mode) override;
    bool TryDetachEntity(IEntity& entity) override;

    std::uint64_t Frame() const override { return m_frame; }
    void StartNewFrame() override;
    void ResetActivityLevel() override;
    void Update(Number dt) override;
    GridActivityLevelEnum ActivityLevel() const override { return m_activityLevel; }
    GridActivityFlags ActivityFlags() const override { return m_activityFlags; }
    void ReportActivity(GridActivityLevelEnum level, GridActivityFlags flags) override;

    EntityModuleUpdater& ModuleUpdater() override { return m_moduleUpdater; }
    GridSharedStates& SharedStates() override { return m_sharedStates; }
    GridCommandProcessor& CommandProcessor() override { return m_commandProcessor; }
    IGridMatchGroups& MatchGroups() override { return *m_systems.matchGroups; }
    const IEntityMatchEvaluator& MatchEvaluator() const override { return m_settings.matchEvaluator; }
    Maybe<IGridMoveOptions> MoveOptions() override { return m_systems.moveOptions; }
    Maybe<IAdjacentMatchDamageApplicator> AdjacentMatchDamageApplicator() override { return m_systems.adjacentMatchDamageApplicator; }
    ILinkedEntityGroupManager& LinkedEntityGroupManager() override { return *m_systems.linkedEntityGroupManager; }
    const ILookAheadPatterns& LookAheadPatterns() const override { return m_settings.lookAheadPatterns; }
    const std::vector<DistributionSet>& DistributionSets() const override { return m_settings.distributionSets; }
    const std::string& GridDistributionSet() const override { return m_settings.gridDistributionSet; }
    const std::string& SpawnerDistributionSet() const override { return m_settings.spawnerDistributionSet; }

    ShuffleStatusEnum ShuffleStatus() const override { return m_shuffleStatus; }
    bool ReadyToShuffle() const override;
    void OnPurchaseShuffleBoost() override;
    bool TryRequestShuffle() override;
    bool TryShuffle(bool includeSpecials) override;

    Maybe<PendingPlaceable> Placeable() const override { return m_placeable; }
    bool TrySetPendingPlaceable(Maybe<PendingPlaceable> placeable) override;
    bool ShuffleBoostSelected() const override { return m_shuffleBoostSelected; }
    void SetShuffleBoostSelected(bool selected) override { m_shuffleBoostSelected = selected; }

    Maybe<IGridView> GridView() const override { return m_gridView; }
    void SetGridView(Maybe<IGridView> view) override { m_gridView = view; }
    void DebugDraw(IDebugDrawer& drawer) override;

private:
    bool TryPlaceUnits(IEntity& entity, bool checkCollision);
    IGridLocation& FindTrackHead(IGridLocation& start) const;
    void BuildTrackFrom(IGridLocation& head);
    void OnEntityShuffled(IEntity& entity);

    MatchLife& m_match;
    GridFactory& m_factory;
    GridSettings m_settings;
    GridSystems m_systems;
    Maybe<IMatchGameSession> m_session;

    std::vector<IGridLocation*> m_locations;
    std::vector<GridTrack*> m_tracks;
    EntitySupportBase m_gridEdge;
    GroupHashSetBase<IEntity*> m_associatedEntities;
    GroupHashSetBase<IEntity*> m_attachedEntities;

    std::uint64_t m_frame = 0;
    GridActivityLevelEnum m_activityLevel = GridActivityLevelEnum::None;
    GridActivityFlags m_activityFlags = GridActivityFlags::None;
    EntityModuleUpdater m_moduleUpdater{*this};
    GridSharedStates m_sharedStates;
    bool m_sharedStatesNeedUpdate = false;
    GridCommandProcessor m_commandProcessor{*this};

    ShuffleStatusEnum m_shuffleStatus = ShuffleStatusEnum::Ready;
    engine::OrderedMap<GridCoordinates, IEntity*> m_shuffledEntities;  // the pieces by the cells where the shuffle takes them
    int m_numEntitiesShuffled = 0;                                     // how many pieces are still on their way
    HighPrecisionNumber m_nextShuffleAttempt = 0;                      // the session time from which a shuffle may be tried again
    bool m_hasReportedFailedShuffle = false;

    Maybe<PendingPlaceable> m_placeable;
    bool m_shuffleBoostSelected = false;
    Maybe<IGridView> m_gridView;
};

}  // namespace match3
