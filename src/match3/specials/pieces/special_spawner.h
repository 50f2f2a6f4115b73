#pragma once

#include <optional>
#include <string>

#include "engine/base/living.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/specials/pieces/special_spawn_data.h"

namespace engine {
class Assets;
}

namespace match3 {

class EntityMatchResult;
class IEntityMatchGroup;
class IGrid;

// Reads which specials the patterns make from a text among the game's resources.
class JsonEntitySpecialSpawnerConfigProvider {
public:
    JsonEntitySpecialSpawnerConfigProvider(const engine::Assets& resources, std::string path);

    // Reads the specials; none when there is no such text.
    std::optional<EntitySpecialSpawnData> Provide() const;

private:
    const engine::Assets& m_resources;
    std::string m_path;
};

// Makes the specials of a match in the cell that its pieces then draw into.
class EntitySpecialSpawner : public engine::Living {
public:
    explicit EntitySpecialSpawner(IGrid& grid) : m_grid(grid) {}

    void OnEntityMatchGroupMatched(IEntityMatchGroup& group, EntityMatchResult& result);

private:
    GridCoordinates GetEntitySpecialSpawnCoordinatesFromEntityMatchGroup(const IEntityMatchGroup& group) const;

    IGrid& m_grid;
};

}  // namespace match3
