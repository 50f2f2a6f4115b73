#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/data/value.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class IObjectiveData;

// Flags that the engine gives to entities; the game adds its own above them.
enum class EntityFlags { None = 0, PreSpawned = 1 };

// What the level says about one entity.
class EntityData {
public:
    EntityData(std::string entityType, std::vector<GridCoordinates> coordinates, engine::Value::Object properties, int flags)
        : m_entityType(std::move(entityType)), m_coordinates(std::move(coordinates)), m_properties(std::move(properties)), m_flags(flags) {}

    const std::string& EntityType() const { return m_entityType; }
    // The cells that the entity covers; the first one is its origin.
    const std::vector<GridCoordinates>& Coordinates() const { return m_coordinates; }
    int Flags() const { return m_flags; }

    // The property of that name; of several the last one counts. None when there is none.
    const engine::Value* TryGetPropertyValue(std::string_view name) const;
    // A whole number, from a number, a flag or a text; anything else is an error that names entity and property.
    std::optional<int> TryGetIntProperty(std::string_view name) const;
    // A whole number that the level may give; entities made during play have no data.
    static int PropertyOr(const EntityData* data, std::string_view name, int otherwise);
    const engine::Value::Object& Properties() const { return m_properties; }

private:
    std::string m_entityType;
    std::vector<GridCoordinates> m_coordinates;
    engine::Value::Object m_properties;
    int m_flags;
};

// How many of the five piece colours are in play.
struct DistributionSet {
    std::string id;
    int numberOfColours = 0;
};

// One board of a level.
struct GridData {
    int width = 0;
    int height = 0;
    std::vector<GridCoordinates> locations;  // the cells that exist, row by row from the bottom
    std::vector<EntityData> entities;
    std::vector<DistributionSet> distributionSets;
    std::string gridDistributionSet;     // the set for pieces that are placed at the start
    std::string spawnerDistributionSet;  // the set for pieces that fall in

    // The board's distribution set of that name; none when it has no such set.
    engine::Maybe<const DistributionSet> FindDistributionSet(std::string_view id) const;
};

// A level as the match plays it.
class LevelData {
public:
    std::vector<GridData> grids;  // the first one is played
    std::vector<std::shared_ptr<IObjectiveData>> objectives;
    std::vector<std::string> tags;
    engine::OrderedMap<std::string, std::string> parameters;
    int numMoves = 0;  // 0 for no limit

    // An id for this version of the level.
    const std::string& UID() const { return m_uid; }
    void AppendToUID(std::string_view text) { m_uid += text; }

    bool HasTag(std::string_view tag) const;
    std::optional<std::string> TryGetStringParameter(std::string_view key) const;
    std::optional<int> TryGetIntParameter(std::string_view key) const;
    std::optional<Number> TryGetNumberParameter(std::string_view key) const;

private:
    std::string m_uid;
};

}  // namespace match3
