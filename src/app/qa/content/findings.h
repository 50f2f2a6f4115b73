#pragma once

#include <exception>
#include <string>
#include <vector>

#include "engine/data/value.h"

// What the checks of content have in common.
namespace qa {

using engine::Value;
using Problems = std::vector<std::string>;

// Names the place of all that the check finds there. Whatever it throws is a problem, too.
template <class Check>
void Within(const std::string& place, Problems& problems, Check&& check) {
    const std::size_t before = problems.size();
    try {
        check();
    } catch (const std::exception& error) {
        problems.emplace_back(error.what());
    }
    for (std::size_t i = before; i < problems.size(); ++i) problems[i] = place + ": " + problems[i];
}

// Calls visit(name, value) for each member, however deep.
template <class Visit>
void ForEachMember(const Value& value, const Visit& visit) {
    if (value.IsArray()) {
        for (const Value& item : value.AsArray()) ForEachMember(item, visit);
    }
    if (!value.IsObject()) return;
    for (const auto& [name, member] : value.AsObject()) {
        visit(name, member);
        ForEachMember(member, visit);
    }
}

// A member that has to be there.
inline const Value& Required(const Value& object, std::string_view name) {
    const Value* found = object.Find(name);
    if (!found) throw engine::DataError(std::string(name), "this is missing");
    return *found;
}

}  // namespace qa
