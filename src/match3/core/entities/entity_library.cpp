/*
 * Indexes entity specifications by type and answers lookups from that index. The entries are moved
 * in once, at construction, where a missing specification or a repeated type throws. After that an
 * unknown type is an ordinary answer, null or no value. Rule actions have a registry of their own,
 * searched by rule id.
 */
#include "match3/core/entities/entity_library.h"

#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

static const engine::Registered<EntityLibrarySO> s_library;

void EntityLibraryEntry::Describe(engine::Fields& f) { f("Specification", specification)("IntroductionLevel", introductionLevel); }

void EntityLibrarySO::Describe(engine::Fields& f) { f("Entries", entries); }

EntityLibrary::EntityLibrary(std::vector<EntityLibraryEntry> entries) {
    for (EntityLibraryEntry& entry : entries) {
        if (!entry.specification) throw engine::Error("The entity library has an entry without a specification");
        const std::string& type = entry.specification->entityType;
        if (m_entryDictionary.Contains(type)) throw engine::Error("The entity library has the type " + type + " twice");
        // Moving the entry hands over its pointer but leaves the specification where it is, so the
        // reference held in type stays valid.
        m_entryDictionary.Set(type, std::move(entry));
    }
}

const EntitySpecification* EntityLibrary::TryGetSpecification(std::string_view entityType) const {
    const EntityLibraryEntry* entry = m_entryDictionary.Find(entityType);
    // The caller gets a plain pointer to what the entry holds and must not delete it.
    return entry ? entry->specification.get() : nullptr;
}

std::vector<const EntitySpecification*> EntityLibrary::GetSpecifications(const EntitySpecificationFilter& filter) const {
    std::vector<const EntitySpecification*> found;
    for (const auto& [type, entry] : m_entryDictionary) {
        // An empty filter lets every specification through and is tested first so that it is not
        // called.
        if (!filter || filter(*entry.specification)) found.push_back(entry.specification.get());
    }
    return found;
}

std::optional<int> EntityLibrary::TryGetIntroductionLevelForEntity(std::string_view entityType) const {
    const EntityLibraryEntry* entry = m_entryDictionary.Find(entityType);
    // No value marks an unknown type, which keeps it apart from an entry whose level is 0.
    return entry ? std::optional(entry->introductionLevel) : std::nullopt;
}

std::unique_ptr<EntityLibrary> EntitySpecificationProvider::TryLoadEntityLibrary(std::string_view path) const {
    const std::shared_ptr<EntityLibrarySO> asset = m_assets.Load<EntityLibrarySO>(path);
    return asset ? asset->CreateEntityLibrary() : nullptr;
}

bool EntityRulesRegistry::TryInvokeRuleAction(std::string_view ruleId, IEntity& entity, const std::string& parameters) const {
    const RuleAction* action = m_ruleActions.Find(ruleId);
    if (!action) return false;
    // An id registered with an empty action does nothing but still returns true, so false means
    // only that the id is not registered.
    if (*action) (*action)(entity, ruleId, parameters);
    return true;
}

}  // namespace match3
