#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/linked_groups.h"
#include "match3/core/grid/grid_factory.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/session_adapter.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/movement/dynamics_module.h"
#include "match3/dynamics/moves/look_ahead_patterns.h"
#include "match3/dynamics/moves/move_options.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3::test {

// A clock that a test moves on by itself.
class TestClock : public engine::IDeviceClock {
public:
    engine::DateTime UtcNow() const override { return {}; }
    engine::TimeSpan UtcOffsetAt(engine::DateTime) const override { return {}; }
    std::int64_t MonotonicTicks() const override { return ticks; }
    engine::TimeSpan Uptime() const override { return {}; }

    std::int64_t ticks = 0;
};

// Makes plain entities of the types that a test adds. They have no modules unless the test gives them some.
class TestEntityFactory : public IEntityFactory {
public:
    explicit TestEntityFactory(MatchLife& match) : m_match(match) {}

    using IEntityFactory::TryCreateEntity;
    Maybe<IEntity> TryCreateEntity(std::string_view entityType, const EntityData*, Maybe<IDistributionSetController>,
                                   Maybe<IDistributionSetController>) override {
        const EntitySpecification* specification = TryGetEntitySpecification(entityType);
        if (!specification) return {};
        IEntity& entity = m_match.New<IEntity>(m_match, *specification);
        entity.TryCreateUnitsOverArea(specification->width, specification->height, specification->unitMap);
        if (addModules) addModules(entity);
        return entity;
    }
    const EntitySpecification* TryGetEntitySpecification(std::string_view entityType) const override {
        const auto found = types.find(std::string(entityType));
        return found == types.end() ? nullptr : &found->second;
    }
    match3::EntityBehaviourRegistry& EntityBehaviourRegistry() override { return m_behaviours; }

    std::map<std::string, EntitySpecification> types;
    std::function<void(IEntity&)> addModules;

private:
    MatchLife& m_match;
    match3::EntityBehaviourRegistry m_behaviours;
};

class NoObjectives : public IObjectiveListener, public IObjectiveTypeRegister {
public:
    void ObjectiveChanged(std::string_view, int, bool) override {}
    void ObjectiveCompletenessChanged(std::string_view, bool) override {}
    void AllObjectivesCompleted() override {}
    void ObjectiveCollected(std::string_view) override {}
    NumberVector2 GetPositionFor(const IObjectiveData&) override { return {}; }
    std::optional<ObjectiveTypeEnum> TryGetByContext(std::string_view) const override { return {}; }
};

// Settings for target bombs: all entities are aimed at directly, and none is worth more than another.
struct Targeting {
    ObjectiveTargetingPriorities priorities;
    TargetingBehavioursDictionary behaviours;
    ObjectiveSpawnerTargetingBehaviour spawners;

    TargetingSettings Settings() const { return {priorities, behaviours, spawners}; }
};

// A dynamics module that holds pieces up as in play. Its policy for cascades is set by the test.
class TestDynamics : public IEntityDynamicsModule {
public:
    using IEntityDynamicsModule::IEntityDynamicsModule;

    Maybe<IEntitySupport> Support() override { return m_support; }
    Maybe<IEntitySupportable> Supportable() override { return {}; }
    Maybe<IEntityCascadable> Cascadable() override { return {}; }
    Maybe<IEntitySpeed> Speed() override { return {}; }
    Maybe<IEntityFlow> Flow() override { return {}; }
    GridLocationCascadePolicyEnum CascadePolicy() const override { return policy; }
    void EstablishSupport() override {}
    void RemoveSupport() override {}

    GridLocationCascadePolicyEnum policy = GridLocationCascadePolicyEnum::NoPolicy;

private:
    EntitySupportBase m_support;
};

// A board without a session, drawn as text with the top row first: '1' is a cell. It has the systems that it is given,
// or those of the game when it gets none.
class TestBoard : public GridFactory {
public:
    // GridFactory gets references to members that don't exist yet; it only keeps them. With `isComplete` false, the board's tracks
    // are still to be made.
    explicit TestBoard(const std::vector<std::string>& rows, std::optional<GridSystems> systems = GridSystems(), bool isComplete = true)
        : GridFactory(match, factory),
          m_systems(systems),
          grid(CreateGrid({format,
                           {static_cast<int>(rows.front().size()), static_cast<int>(rows.size())},
                           evaluator,
                           objectives,
                           {},
                           "",
                           "",
                           patterns})) {
        factory.types["Piece"].entityType = "Piece";
        for (int y = 0; y < grid.Height(); ++y) {
            for (int x = 0; x < grid.Width(); ++x) {
                if (rows[rows.size() - 1 - y][x] == '1') grid.TryCreateLocation({x, y}, false);
            }
        }
        grid.BuildNaturalConnections();
        if (isComplete) grid.BuildTracks();
    }

    Maybe<IGridView> CreateGridView(IGrid&) override { return {}; }
    GridSystems CreateSystems(IGrid& board) override {
        if (!m_systems) return GridFactory::CreateSystems(board);
        m_systems->linkedEntityGroupManager = match.New<ILinkedEntityGroupManager>(match);
        return *m_systems;
    }

    // Makes an entity and puts it on the board, with its origin in that cell.
    IEntity& Place(const std::string& type, GridCoordinates cell) {
        auto& entity = *factory.TryCreateEntity(type);
        entity.TryAssociateToGrid(grid);
        entity.Position().TrySetUnattachedCoordinates(cell);
        entity.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
        return entity;
    }
    IGridLocation& At(int x, int y) { return *grid.TryGetLocation({x, y}); }
    void Frame(Number dt = 0.1f) {
        grid.StartNewFrame();
        grid.Update(dt);
    }

    engine::Random random{1};
    engine::FrameTime time;
    TestClock clock;
    MatchLife match{random, time, clock};
    TestEntityFactory factory{match};
    NoObjectives noObjectives;
    MatchGameObjectivesData objectivesData{{}, noObjectives};
    Targeting targeting;
    ObjectivesProgress objectives{match, noObjectives, objectivesData, targeting.Settings()};
    OrthogonalGridFormat format;
    EntityMatchEvaluator evaluator{{}, {}};  // an evaluator without patterns, so nothing matches
    LookAheadPatternsSO patterns;

private:
    std::optional<GridSystems> m_systems;

public:
    IGrid& grid;
};

}  // namespace match3::test
