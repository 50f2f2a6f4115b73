/*
 * Turns the JSON text of a level into LevelData in two passes. Deserialising fills the proxies
 * through their Describe methods, which tie each key to a member; GetRealObject then checks the
 * values and builds the real objects from the level down to its boards and entities. Each step
 * hands down a place such as "Grids[0].Entities[2]", so an error can name the exact spot in the
 * file. The first problem throws, so no half-read level gets out.
 */
#include "match3/core/levels/level_file.h"

#include "engine/data/fields.h"
#include "kit/foundation/json.h"
#include "match3/core/objectives/objectives.h"

namespace match3 {

namespace {

// Only absence throws: a list that is there but empty passes. The reference points into the
// optional, so the proxy must outlive its use.
template <class T>
const T& Required(const std::optional<T>& member, const std::string& place) {
    if (!member) throw engine::DataError(place, "a level cannot do without it");
    return *member;
}

// Indices count from zero: "Grids" and 1 give "Grids[1]".
std::string Item(const std::string& list, std::size_t index) { return list + "[" + std::to_string(index) + "]"; }

// The error text for NumberOfColours spells this limit out in words, so both must change together.
constexpr int k_coloursOfPieces = 5;

// A side that is not given counts as 1 and passes; a Width of 0 throws at place + ".Width".
void CheckSize(const EntityData& entity, const std::string& place) {
    for (const char* side : {"Width", "Height"}) {
        if (entity.TryGetIntProperty(side).value_or(1) < 1)
            throw engine::DataError(place + "." + side, "an entity covers at least one cell");
    }
}

}  // namespace

void EntityPropertySerializationProxy::Describe(engine::Fields& f) { f("Name", name)("Value", value); }

void EntityDataSerializationProxy::Describe(engine::Fields& f) {
    f("EntityType", entityType)("Coordinates", coordinates)("Properties", properties);
}

void DistributionSetSerializationProxy::Describe(engine::Fields& f) { f("Id", id)("NumberOfColours", numberOfColours); }

void GridDataSerializationProxy::Describe(engine::Fields& f) {
    f("Width", width)("Height", height)("Locations", locations)("Entities", entities)("DistributionSets", distributionSets);
    f("GridDistributionSet", gridDistributionSet)("SpawnerDistributionSet", spawnerDistributionSet);
}

void ObjectiveDataSerializationProxy::Describe(engine::Fields& f) { f("Context", context)("Quantity", quantity); }

void ModeDataSerializationProxy::Describe(engine::Fields& f) { f("NumMoves", numMoves); }

void LevelDataSerializationProxy::Describe(engine::Fields& f) {
    f("Grids", grids)("Objectives", objectives)("Tags", tags)("Parameters", parameters)("Mode", mode);
}

// Properties keep the order of the file, and a name that occurs twice is handed on twice.
EntityData EntityDataSerializationProxy::GetRealObject() const {
    engine::Value::Object values;
    for (const EntityPropertySerializationProxy& property : properties) values.push_back({property.name, property.value});
    return {entityType, coordinates, std::move(values), static_cast<int>(EntityFlags::PreSpawned)};
}

GridData GridDataSerializationProxy::GetRealObject(const std::string& place) const {
    GridData grid{
        .width = width, .height = height, .gridDistributionSet = gridDistributionSet, .spawnerDistributionSet = spawnerDistributionSet};
    // Without these two checks the loops below would not run, and a board without cells would pass
    // unnoticed.
    if (width < 1) throw engine::DataError(place + ".Width", "a board has at least one column");
    if (height < 1) throw engine::DataError(place + ".Height", "a board has at least one row");
    for (int y = 0; y < height; ++y) {
        const auto row = static_cast<std::size_t>(y);
        const std::string rowPlace = Item(place + ".Locations", row);
        if (row >= locations.size()) throw engine::DataError(rowPlace, "the row is missing");
        // This has to come before the characters are read by index. Surplus characters, like
        // surplus rows, are ignored.
        if (locations[row].size() < static_cast<std::size_t>(width)) throw engine::DataError(rowPlace, "the row is too short");
        for (int x = 0; x < width; ++x) {
            // Any other character leaves a hole. With a width of 3, "101" as row 0 gives the cells
            // {0, 0} and {2, 0}.
            if (locations[row][static_cast<std::size_t>(x)] == '1') grid.locations.push_back({x, y});
        }
    }
    const auto& entityRecords = Required(entities, place + ".Entities");
    for (std::size_t i = 0; i < entityRecords.size(); ++i) {
        // The session adapter places an entity at its first coordinates without asking whether
        // there are any, so an empty list must stop here.
        if (entityRecords[i].coordinates.empty()) throw engine::DataError(Item(place + ".Entities", i), "there are no coordinates");
        grid.entities.push_back(entityRecords[i].GetRealObject());
        CheckSize(grid.entities.back(), Item(place + ".Entities", i));
    }
    for (const auto& set : Required(distributionSets, place + ".DistributionSets")) {
        if (set.numberOfColours < 1 || set.numberOfColours > k_coloursOfPieces) {
            // A bad set throws before it is added, so the number of sets taken so far is the index
            // of this one: after two good sets the place is DistributionSets[2].
            const std::string setPlace = Item(place + ".DistributionSets", grid.distributionSets.size());
            throw engine::DataError(setPlace + ".NumberOfColours", "there are one to five colours");
        }
        grid.distributionSets.push_back(set.GetRealObject());
    }
    return grid;
}

// Boards, objectives and mode must be present, but only the list of boards must also have an
// entry. Tags and parameters may be left out of that check.
LevelData LevelDataSerializationProxy::GetRealObject() const {
    LevelData level;
    const auto& gridRecords = Required(grids, "Grids");
    if (gridRecords.empty()) throw engine::DataError("Grids", "a level has at least one board");
    for (std::size_t i = 0; i < gridRecords.size(); ++i) level.grids.push_back(gridRecords[i].GetRealObject(Item("Grids", i)));
    for (const ObjectiveDataSerializationProxy& objective : Required(objectives, "Objectives")) {
        level.objectives.push_back(std::make_shared<ObjectiveData>(objective.context, objective.quantity));
    }
    level.tags = tags;
    level.parameters = parameters;
    level.numMoves = Required(mode, "Mode").numMoves;
    return level;
}

// The proxy is a temporary that ends with this statement, so nothing in the level may refer back
// to it.
LevelData ReadLevel(std::string_view text) { return foundation::Json::Deserialize<LevelDataSerializationProxy>(text).GetRealObject(); }

}  // namespace match3
