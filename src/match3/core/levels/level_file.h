#pragma once

#include <optional>
#include <string>
#include <vector>

#include "match3/core/levels/level_data.h"

// The records of a level file, member by member as they stand there. What a level cannot do without is optional here, so
// that its absence can be told from an empty list.
namespace match3 {

struct EntityPropertySerializationProxy {
    std::string name;
    engine::Value value;

    void Describe(engine::Fields& f);
};

struct EntityDataSerializationProxy {
    std::string entityType;
    std::vector<GridCoordinates> coordinates;
    std::vector<EntityPropertySerializationProxy> properties;

    EntityData GetRealObject() const;
    void Describe(engine::Fields& f);
};

struct DistributionSetSerializationProxy {
    std::string id;
    int numberOfColours = 0;

    DistributionSet GetRealObject() const { return {id, numberOfColours}; }
    void Describe(engine::Fields& f);
};

struct GridDataSerializationProxy {
    int width = 0;
    int height = 0;
    std::vector<std::string> locations;  // a row each, the bottom one first; '1' is a cell
    std::optional<std::vector<EntityDataSerializationProxy>> entities;
    std::optional<std::vector<DistributionSetSerializationProxy>> distributionSets;
    std::string gridDistributionSet;
    std::string spawnerDistributionSet;

    GridData GetRealObject(const std::string& place) const;
    void Describe(engine::Fields& f);
};

struct ObjectiveDataSerializationProxy {
    std::string context;
    int quantity = 0;

    void Describe(engine::Fields& f);
};

struct ModeDataSerializationProxy {
    int numMoves = 0;

    void Describe(engine::Fields& f);
};

struct LevelDataSerializationProxy {
    std::optional<std::vector<GridDataSerializationProxy>> grids;
    std::optional<std::vector<ObjectiveDataSerializationProxy>> objectives;
    std::vector<std::string> tags;
    engine::OrderedMap<std::string, std::string> parameters;
    std::optional<ModeDataSerializationProxy> mode;

    // Makes the level. When it cannot be played this throws an engine::DataError that names the place.
    LevelData GetRealObject() const;
    void Describe(engine::Fields& f);
};

// Reads a level from the text of its file.
LevelData ReadLevel(std::string_view text);

}  // namespace match3
