#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "match3/core/basics/containers.h"
#include "match3/dynamics/matching/pattern_mask.h"
#include "match3/specials/pieces/special_spawn_data.h"

namespace engine {
class Assets;
}

namespace match3 {

class IEntity;
class IEntityMatchGroup;

// One pattern that counts as a match.
struct EntityMatchSpecification {
    std::string id;    // the name under which the pattern's specials are listed
    int priority = 0;  // the higher, the better is a move that makes this match
    GridPatternSpecification gridPattern;
};

struct EntityMatchEvaluatorConfig {
    int minimumMatchCount = 0;
    // Entry i has the patterns of minimumMatchCount + i cells, in the order in which they are tried.
    std::vector<std::vector<EntityMatchSpecification>> matchSpecificationsByCount;
};

// What a group of pieces amounts to: the pattern found in it, where that lies, and the specials that it makes.
class EntityMatchResult {
public:
    explicit EntityMatchResult(const GridBounds& originalBounds) : m_originalBounds(originalBounds) {}

    GridPatternComparisonResultEnum ComparisonResult() const { return m_comparisonResult; }
    bool HasMatch() const { return m_comparisonResult != GridPatternComparisonResultEnum::DoesNotMatch; }

    // The largest pattern found, and the board's cell where its mask begins. Without a match there is no pattern.
    const EntityMatchSpecification* PrimarySpecification() const { return m_primarySpecification; }
    GridCoordinates PrimaryLocation() const { return m_originalBounds.min + m_primaryOffset; }

    // All cells that match: the pattern's, and those of smaller ones found in the same group. None without a match.
    const FixedLongGridPatternMask* Mask() const;
    // The board's cell where Mask() begins.
    GridCoordinates Location() const { return m_extendedMask ? m_originalBounds.min : PrimaryLocation(); }

    // Types of the special pieces to make.
    const std::vector<std::string>& Specials() const;
    // The special pieces that were made.
    const OneOrMore<IEntity*>& SpawnedEntities() const { return m_spawnedEntities; }
    void AddSpawnedEntity(IEntity& entity) { m_spawnedEntities.Add(&entity); }

    // Only the evaluator calls the next functions. The first pattern becomes the primary one, and only after it there can be others.
    bool TrySetPrimaryMatch(const EntityMatchSpecification& specification, GridCoordinates offset,
                            GridPatternComparisonResultEnum comparisonResult);
    bool TryAddSecondaryMatch(const EntityMatchSpecification& specification, GridCoordinates offset);
    void SetSpecials(const std::vector<std::string>& specials) { m_specials = &specials; }

private:
    void AddToExtendedMask(const EntityMatchSpecification& specification, GridCoordinates offset);

    GridBounds m_originalBounds;
    GridPatternComparisonResultEnum m_comparisonResult = GridPatternComparisonResultEnum::DoesNotMatch;
    const EntityMatchSpecification* m_primarySpecification = nullptr;
    GridCoordinates m_primaryOffset;
    std::optional<FixedLongGridPatternMask> m_extendedMask;
    const std::vector<std::string>* m_specials = nullptr;
    OneOrMore<IEntity*> m_spawnedEntities;
};

// Decides whether a shape of pieces of one colour is a match.
class IEntityMatchEvaluator {
public:
    virtual ~IEntityMatchEvaluator() = default;
    virtual EntityMatchResult EvaluateMatchGroup(const IEntityMatchGroup& group) const = 0;
    // Evaluates a shape of pieces; `bounds` says where on the board it lies.
    virtual EntityMatchResult EvaluatePattern(const IGridPatternSpecification& pattern, const GridBounds& bounds) const = 0;
};

class EntityMatchEvaluator : public IEntityMatchEvaluator {
public:
    EntityMatchEvaluator(EntityMatchEvaluatorConfig config, EntitySpecialSpawnData specialSpawnData)
        : m_config(std::move(config)), m_specialSpawnData(std::move(specialSpawnData)) {}

    EntityMatchResult EvaluateMatchGroup(const IEntityMatchGroup& group) const override;
    EntityMatchResult EvaluatePattern(const IGridPatternSpecification& pattern, const GridBounds& bounds) const override;

private:
    EntityMatchEvaluatorConfig m_config;
    EntitySpecialSpawnData m_specialSpawnData;
};

// Reads the patterns from a text among the game's resources.
class JsonEntityMatchEvaluatorConfigProvider {
public:
    JsonEntityMatchEvaluatorConfigProvider(const engine::Assets& resources, std::string path);

    // Reads the patterns; none when there is no such text.
    std::optional<EntityMatchEvaluatorConfig> Provide() const;
    // Reads a text; an error when a pattern has no cells.
    static EntityMatchEvaluatorConfig Parse(std::string_view text);

private:
    const engine::Assets& m_resources;
    std::string m_path;
};

}  // namespace match3
