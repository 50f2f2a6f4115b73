/*
 * Reads from a JSON asset which specials each match pattern makes, and puts new specials on the
 * grid when a group has matched. The two halves meet only in the type names: the provider delivers
 * them by pattern, while the spawner takes those already listed in the match result and adds the
 * created entities to that same result.
 */
#include "match3/specials/pieces/special_spawner.h"

#include <fmt/core.h>

#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "kit/foundation/json_utils.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

struct SerialisedEntitySpecialSpawnData {
    engine::OrderedMap<std::string, std::vector<std::string>> patternIDToEntitySpecialIDs;
    void Describe(engine::Fields& f) { f("PatternIDToEntitySpecialIDsDictionary", patternIDToEntitySpecialIDs); }
};

// The section is marked as required, unlike the dictionary inside it.
struct SerialisedEntitySpecialSpawnerConfig {
    SerialisedEntitySpecialSpawnData entitySpecialSpawnData;
    void Describe(engine::Fields& f) { f("EntitySpecialSpawnData", entitySpecialSpawnData, engine::FieldStyle::Required); }
};

}  // namespace

JsonEntitySpecialSpawnerConfigProvider::JsonEntitySpecialSpawnerConfigProvider(const engine::Assets& resources, std::string path)
    : m_resources(resources), m_path(std::move(path)) {
    if (m_path.empty()) {
        foundation::LogUtils::ErrorLog(
            "JsonEntitySpecialSpawnerConfigProvider needs a non-null and non-empty path specified for its config file.");
    }
}

// Gives nullopt when no text was read or the text is empty. A config with an empty dictionary
// still gives data, just without patterns.
std::optional<EntitySpecialSpawnData> JsonEntitySpecialSpawnerConfigProvider::Provide() const {
    std::optional<SerialisedEntitySpecialSpawnerConfig> read;
    // The result is checked right after this call, so the callback has to run before ReadText
    // returns.
    m_resources.ReadText(m_path, [&](const std::string& text) {
        if (!text.empty()) read = foundation::JsonUtils::Deserialise<SerialisedEntitySpecialSpawnerConfig>(text);
    });
    if (!read) return std::nullopt;
    const SerialisedEntitySpecialSpawnerConfig& config = *read;
    EntitySpecialSpawnData data;
    for (const auto& [pattern, specials] : config.entitySpecialSpawnData.patternIDToEntitySpecialIDs) {
        data.TryAddEntitySpecialIDsForPattern(pattern, specials);
    }
    return data;
}

void EntitySpecialSpawner::OnEntityMatchGroupMatched(IEntityMatchGroup& group, EntityMatchResult& result) {
    for (const std::string& type : result.Specials()) {
        // Asked for inside the loop: with a lead piece, each special gets that piece's cell, but
        // without one, a new random member is drawn for each, so two specials of one group may get
        // different cells.
        const GridCoordinates cell = GetEntitySpecialSpawnCoordinatesFromEntityMatchGroup(group);
        const Maybe<IEntity> special = m_grid.EntityFactory().TryCreateEntity(type);
        // A type that can't be created is passed over, and the remaining ones are still made.
        if (!special) continue;
        if (!TryPlaceOnGrid(*special, m_grid, cell)) {
            foundation::LogUtils::ErrorLog(fmt::format("new special {} failed to attach at {}", special->ToText(), cell.ToText()));
        }
        result.AddSpawnedEntity(*special);
        // Comes after the placement, so that the view is updated when the special already has its
        // cell.
        if (special->View()) special->View()->Update();
    }
}

// The lead piece's cell comes first, which is also where the merging pieces are drawn to. The
// match's random generator is used only without a lead, so whether a group has one affects the
// later draws of the match.
GridCoordinates EntitySpecialSpawner::GetEntitySpecialSpawnCoordinatesFromEntityMatchGroup(const IEntityMatchGroup& group) const {
    if (const Maybe<IEntityMatchable> lead = group.LeadMatchable()) return lead->Entity().Position().Coordinates();
    const auto& members = group.Matchables();
    const int index = m_grid.Match().Random().Int(static_cast<int>(members.size()));
    return members[static_cast<std::size_t>(index)]->Entity().Position().Coordinates();
}

}  // namespace match3
