#pragma once

#include <exception>
#include <fmt/core.h>
#include <string>
#include <vector>

#include "engine/base/text.h"
#include "engine/data/data_type.h"

// What the checks of content have in common.
namespace qa {

using engine::Value;
using Problems = std::vector<std::string>;

// Runs a check, and puts the place before each problem that it finds. An error that it throws is a problem, too.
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

// Calls visit(name, value, place) for each member, however deep; a place is "Sales[2].Title".
template <class Visit>
void ForEachMember(const Value& value, const Visit& visit, const std::string& place = "") {
    if (value.IsArray()) {
        for (std::size_t i = 0; i < value.AsArray().size(); ++i) ForEachMember(value.AsArray()[i], visit, fmt::format("{}[{}]", place, i));
    }
    if (!value.IsObject()) return;
    for (const auto& [name, member] : value.AsObject()) {
        const std::string inside = place.empty() ? name : place + "." + name;
        visit(name, member, inside);
        ForEachMember(member, visit, inside);
    }
}

// Reports members that the data lacks although the game needs them. `read` is what the game has made of the data, with a value for
// each member.
void CheckMissing(const Value& data, const Value& read, const std::string& place, Problems& problems);

// Reads as the game does, but gathers all that is wrong, also members that nobody knows, and those that are missing.
class StrictReader : public engine::DataReader {
public:
    explicit StrictReader(Problems& problems) : m_problems(problems) {}

    template <class T>
    void Read(const Value& json, T& target) {
        const std::size_t before = m_problems.size();
        try {
            engine::TypeOf<T>().Read(&target, json, *this);
            if (m_problems.size() > before) return;  // missing members may be among the problems that were reported already
            CheckMissing(json, engine::TypeOf<T>().Write(&target, engine::FieldStyle::Plain), "", m_problems);
        } catch (const engine::DataError& error) {
            ReportProblem(error);
        }
    }

    void OnProblem(const engine::DataError& error) override { m_problems.emplace_back(error.what()); }
    void OnUnknownMember(std::string_view name, const std::vector<std::string_view>& known) override {
        const std::string place = PlaceText();
        m_problems.push_back(
            fmt::format("{}{}there is no member \"{}\", only {}", place, place.empty() ? "" : ": ", name, engine::Join(known, ", ")));
    }
    bool IgnoresCase() const override { return true; }

private:
    Problems& m_problems;
};

template <class T>
T ReadStrictly(const Value& json, Problems& problems) {
    T value{};
    StrictReader(problems).Read(json, value);
    return value;
}

// A member that has to be there.
inline const Value& Required(const Value& object, std::string_view name) {
    const Value* found = object.Find(name);
    if (!found) throw engine::DataError(std::string(name), "this is missing");
    return *found;
}

}  // namespace qa
