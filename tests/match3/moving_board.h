/*
 * Builds a board with real gravity and reads it back as text, so that a test can draw a position,
 * let it run and compare pictures. The constructor prepares the entity types and the function that
 * gives each new entity its modules; Draw and PlaceSpawner then create entities through that
 * factory. Settle runs frames until nothing has been active for a while, and Picture turns the
 * cells into rows like those of Draw. Gravity, speed settings and the spawners' dispenser are
 * shared by the whole board, so a test changes them before it places the pieces concerned.
 */
#pragma once

#include "match3/core/grid/grid_tunnel.h"
#include "match3/dynamics/movement/gravity_module.h"
#include "match3/dynamics/spawning/colour_distribution.h"
#include "match3/dynamics/spawning/entity_spawner.h"
#include "match3/test_board.h"

namespace match3::test {

inline constexpr Number k_frame = 1.0f / 60;

// A board whose pieces fall as in play, at the usual speed.
class MovingBoard : public TestBoard {
public:
    // The types and addModules have to be ready before the tunnels are created, because their
    // entrances are entities that need modules too. The tracks are built last, when the tunnels
    // exist. The function captures this, so a board must stay where it was constructed.
    explicit MovingBoard(const std::vector<std::string>& rows, bool withTunnels = false) : TestBoard(rows, GridSystems(), false) {
        for (const char* type : {"Piece", "Wide", "Stone", "Roof", "Spawner", "TunnelEntrance", "TokenRed"})
            factory.types[type].entityType = type;
        factory.types["Wide"].width = 2;
        auto settings = std::make_shared<EntitySpeedSettings>();
        speed = settings.get();
        gravity.entitySpeedSettings = settings;
        factory.addModules = [this](IEntity& entity) { AddModules(entity); };
        if (withTunnels) TunnelUtils::TryCreateTunnelsInEveryPossibleLocation(grid);
        grid.BuildTracks();
    }

    // Feeds a column through a cell.
    IEntity& PlaceSpawner(GridCoordinates cell) {
        // Associated with the grid but not attached to it: the spawner only takes the coordinates
        // of a cell and leaves it free for pieces.
        auto& spawner = *factory.TryCreateEntity("Spawner");
        spawner.TryAssociateToGrid(grid);
        spawner.Position().TrySetUnattachedCoordinates(cell);
        return spawner;
    }
    // 'o' is a piece, '#' a stone, '^' a blocker under which others may slide in; the top row first.
    void Draw(const std::vector<std::string>& rows) {
        for (int y = 0; y < grid.Height(); ++y) {
            for (int x = 0; x < grid.Width(); ++x) {
                // Turns the drawing upside down: with five rows, y 4 reads rows[0] and y 0 reads
                // rows[4]. Rows must match the grid in number and width. Other characters, such as
                // '.', place nothing.
                const char what = rows[rows.size() - 1 - y][x];
                if (what == 'o') Place("Piece", {x, y});
                if (what == '#') Place("Stone", {x, y});
                if (what == '^') Place("Roof", {x, y});
            }
        }
    }
    // The board as in its drawing, with '*' for a piece that is under way.
    std::vector<std::string> Picture() const {
        std::vector<std::string> rows;
        for (int y = grid.Height() - 1; y >= 0; --y) {
            std::string row;
            for (int x = 0; x < grid.Width(); ++x) {
                const Maybe<IGridLocation> cell = grid.TryGetLocation({x, y});
                // A hole in the board and an empty cell look the same.
                if (!cell || cell->AllUnits().empty()) {
                    row += '.';
                } else if (cell->ContainedUnits().size() != 1 || cell->AllUnits().size() != 1) {
                    row += '*';
                } else {
                    const std::string& type = cell->ContainedUnits().front()->Entity().EntityType();
                    row += type == "Stone" ? '#' : type == "Roof" ? '^' : type == "TunnelEntrance" ? '-' : 'o';
                }
            }
            rows.push_back(row);
        }
        return rows;
    }
    bool Settle(int frames = 600) {
        for (int quiet = 0, frame = 0; frame < frames; ++frame) {
            grid.ResetActivityLevel();
            Frame(k_frame);
            // Activity is reset before each frame, so this sees the last frame alone. One active
            // frame starts the count again, and three quiet ones in a row count as rest. The
            // default limit of 600 frames is ten seconds.
            quiet = grid.ActivityLevel() == GridActivityLevelEnum::None ? quiet + 1 : 0;
            if (quiet == 3) return true;
        }
        return false;
    }

    GravityDynamicsSpecification gravity;
    // Points into the settings that gravity owns, so that tests can change them.
    EntitySpeedSettings* speed;
    EntityTestDistribution distribution{1};
    EntityDistributionRandomSelector selector{random};
    AdjustableDistributionEntityTypeDispenser dispenser{distribution, selector};

private:
    void AddModules(IEntity& entity) {
        const std::string& type = entity.EntityType();
        if (type == "Stone") {
            entity.SetDynamics(match.New<EntityStaticDynamicsModule>(entity, GridLocationCascadePolicyEnum::DenyCascades));
        } else if (type == "TunnelEntrance") {
            entity.SetDynamics(match.New<EntityStaticDynamicsModule>(entity, GridLocationCascadePolicyEnum::NoPolicy));
        } else if (type == "Roof") {
            entity.SetDynamics(match.New<EntityStaticDynamicsModule>(entity, GridLocationCascadePolicyEnum::PermitCascades));
        } else if (type == "Spawner") {
            entity.SetDynamics(match.New<EntitySensorDynamicsModule>(entity));
            auto& spawner = match.New<EntityInitialGravitySpawner>(entity, Direction::Down, dispenser, nullptr);
            entity.SetSpawning(match.New<EntitySpawningModule>(entity, spawner));
        } else {
            entity.SetDynamics(match.New<EntityGravityDynamicsModule>(entity, gravity));
        }
        if (type == "TunnelEntrance") entity.SetBehaviour(match.New<EntityTunnelEntranceBehaviourModule>(entity));
        // Comes last, when the modules are in place. Functions put around this one add theirs
        // first.
        entity.Initialise();
    }
};

}  // namespace match3::test
