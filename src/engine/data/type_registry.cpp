/*
 * Holds the types that data may name and finds them by full name, short name or C++ type. Each
 * entry is stored once, and three indexes point to it. Lookups by name can be narrowed by a test
 * of the type, whose answers are cached per thread.
 */
#include "engine/data/type_registry.h"

#include <deque>
#include <map>
#include <typeindex>
#include <unordered_map>

namespace engine {

namespace {

struct Registry {
    // A deque doesn't move its entries when it grows at the end. The indexes rely on that, as they
    // hold pointers to the entries and views of their names.
    std::deque<TypeEntry> entries;
    std::unordered_map<std::string_view, const TypeEntry*> byFullName;
    std::unordered_map<std::string_view, std::vector<const TypeEntry*>> byShortName;
    std::unordered_map<std::type_index, const TypeEntry*> byType;
};

Registry& TheRegistry() {
    // Made at the first call, so static Registered objects in other source files can add types
    // whatever the order of their initialization.
    static Registry registry;
    return registry;
}

std::string ShortName(std::string_view fullName) {
    // "engine::Button" gives "Button", and "Game.Piece" gives "Piece".
    const auto end = fullName.find_last_of(".:+");
    return std::string(end == fullName.npos ? fullName : fullName.substr(end + 1));
}

// Whether the type fits, from a cache: loading assets asks thousands of times, and the answer costs a thrown exception.
bool Fits(const TypeEntry& entry, bool (*fits)(const TypeEntry&)) {
    thread_local std::map<std::pair<const TypeEntry*, bool (*)(const TypeEntry&)>, bool> s_answers;
    const auto [answer, isNew] = s_answers.try_emplace({&entry, fits});
    if (isNew) answer->second = fits(entry);
    return answer->second;
}

}  // namespace

void TypeRegistry::Add(TypeEntry entry) {
    Registry& all = TheRegistry();
    entry.shortName = ShortName(entry.fullName);
    // The first type registered under a name stays; a later one is logged and dropped before it
    // reaches an index.
    if (all.byFullName.contains(entry.fullName)) {
        WriteLog(LogLevel::Error, "Two types are registered as " + entry.fullName);
        return;
    }
    const TypeEntry& added = all.entries.emplace_back(std::move(entry));
    // The keys must view the stored entry's strings, not those of the parameter, which has been
    // moved from and ends with this call.
    all.byFullName[added.fullName] = &added;
    all.byShortName[added.shortName].push_back(&added);
    all.byType[*added.type] = &added;
}

const TypeEntry* TypeRegistry::Find(std::string_view name, bool (*fits)(const TypeEntry&)) {
    const Registry& all = TheRegistry();
    // Data from afar may name a module behind the type: "Game.Piece, Main".
    if (!all.byFullName.contains(name)) name = name.substr(0, name.find(','));
    // A full name that is known but doesn't fit ends the search; short names aren't tried then.
    if (const auto full = all.byFullName.find(name); full != all.byFullName.end()) {
        return !fits || Fits(*full->second, fits) ? full->second : nullptr;
    }
    const auto known = all.byShortName.find(name);
    if (known == all.byShortName.end()) return nullptr;
    const TypeEntry* only = nullptr;
    for (const TypeEntry* entry : known->second) {
        if (fits && !Fits(*entry, fits)) continue;
        // A second fitting type makes the short name ambiguous, which counts as unknown. Types
        // that don't fit were skipped before, so they cause no ambiguity.
        if (only) return nullptr;
        only = entry;
    }
    return only;
}

const TypeEntry* TypeRegistry::Find(const std::type_info& type) {
    const auto found = TheRegistry().byType.find(type);
    return found == TheRegistry().byType.end() ? nullptr : found->second;
}

std::vector<const TypeEntry*> TypeRegistry::All() {
    std::vector<const TypeEntry*> all;
    for (const TypeEntry& entry : TheRegistry().entries) all.push_back(&entry);
    return all;
}

std::string TypeRegistry::NameOf(const Described& object) {
    // For a polymorphic object typeid gives the type it was made as, not Described.
    const TypeEntry* entry = Find(typeid(object));
    return entry ? entry->fullName : typeid(object).name();
}

}  // namespace engine
