#pragma once

#include <functional>
#include <string>

#include "engine/base/ordered.h"
#include "match3/core/entities/entity_specification.h"

namespace engine {
class Assets;
}

namespace match3 {

class IEntity;

struct EntityLibraryEntry {
    engine::Shared<const EntitySpecification> specification;
    int introductionLevel = 0;  // the first level that may use the type; -1 for any level, 0 while nobody has set it

    void Describe(engine::Fields& f);
};

class IMatchGameEntityIntroductionLevelInfo {
public:
    virtual ~IMatchGameEntityIntroductionLevelInfo() = default;
    // The level that introduces a type; none for an unknown one.
    virtual std::optional<int> TryGetIntroductionLevelForEntity(std::string_view entityType) const = 0;
};

class EntityLibrary : public IEntityLibrary, public IMatchGameEntityIntroductionLevelInfo {
public:
    // An entry without a specification or a type met twice is an error.
    explicit EntityLibrary(std::vector<EntityLibraryEntry> entries);

    const EntitySpecification* TryGetSpecification(std::string_view entityType) const override;
    std::vector<const EntitySpecification*> GetSpecifications(const EntitySpecificationFilter& filter) const override;
    std::optional<int> TryGetIntroductionLevelForEntity(std::string_view entityType) const override;

private:
    engine::OrderedMap<std::string, EntityLibraryEntry> m_entryDictionary;
};

// The library as it is authored.
class EntityLibrarySO : public engine::Asset {
public:
    std::vector<EntityLibraryEntry> entries;

    std::unique_ptr<EntityLibrary> CreateEntityLibrary() const { return std::make_unique<EntityLibrary>(entries); }

    void Describe(engine::Fields& f) override;
};

class EntitySpecificationProvider {
public:
    static constexpr std::string_view k_entityLibrary = "EntitySpecifications/EntityLibrary";

    explicit EntitySpecificationProvider(engine::Assets& assets) : m_assets(assets) {}

    // Loads a library; none when there is none at that path.
    std::unique_ptr<EntityLibrary> TryLoadEntityLibrary(std::string_view path = k_entityLibrary) const;

private:
    engine::Assets& m_assets;
};

// What the named rules of entity types do.
class EntityRulesRegistry {
public:
    using RuleAction = std::function<void(IEntity& entity, std::string_view ruleId, const std::string& parameters)>;

    // Sets what a rule does, in place of an earlier action. A rule that only others read has no action.
    void RegisterRule(std::string_view ruleId, RuleAction action) { m_ruleActions.Set(ruleId, std::move(action)); }
    // Does what the rule says; false for an unknown one.
    bool TryInvokeRuleAction(std::string_view ruleId, IEntity& entity, const std::string& parameters) const;

private:
    engine::OrderedMap<std::string, RuleAction> m_ruleActions;
};

}  // namespace match3
