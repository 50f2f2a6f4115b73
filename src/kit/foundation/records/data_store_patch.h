#pragma once

#include <string>
#include <string_view>

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"
#include "engine/data/value.h"

namespace engine {
class Fields;
}

namespace foundation {

// The new values of all properties of a player record that changed between two commits.
class DataStorePatch {
public:
    DataStorePatch() = default;
    explicit DataStorePatch(engine::DateTime time) : PatchTime(time) {}

    engine::DateTime PatchTime;  // of the first change, in UTC
    engine::OrderedMap<std::string, engine::Value> Patches;

    // The new value of a property; throws for one that didn't change.
    const engine::Value& operator[](std::string_view property) const { return Patches.At(property); }
    void Set(std::string_view property, engine::Value value) { Patches.Set(property, std::move(value)); }

    void Describe(engine::Fields& f);
};

}  // namespace foundation
