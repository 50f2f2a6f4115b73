/*
 * Finds repeated member names by watching the parser's events, with a stack of the objects that
 * are open and the names each has had so far.
 */
#include "engine/data/repeated_members.h"

#include <nlohmann/json.hpp>
#include <set>

namespace engine {

std::vector<std::string> FindRepeatedMembers(std::string_view json) {
    struct OpenObject {
        std::set<std::string> names;
        std::string place;  // of the member that is being read
    };
    std::vector<OpenObject> open;
    std::vector<std::string> repeated;
    const auto visit = [&](int, nlohmann::json::parse_event_t event, nlohmann::json& read) {
        if (event == nlohmann::json::parse_event_t::object_start) open.emplace_back();
        if (event == nlohmann::json::parse_event_t::object_end) open.pop_back();
        if (event == nlohmann::json::parse_event_t::key) {
            const auto name = read.get<std::string>();
            // The outer object's place is still that of the member holding this one, so "Coins"
            // within "Prices" gives "Prices.Coins". Lists push nothing and leave no index in the
            // place.
            open.back().place = (open.size() > 1 ? open[open.size() - 2].place + "." : "") + name;
            if (!open.back().names.insert(name).second) repeated.push_back(open.back().place);
        }
        return true;
    };
    // Malformed text ends the parse without a throw, and what was found up to there is returned.
    [[maybe_unused]] const auto whole = nlohmann::json::parse(json.begin(), json.end(), visit, false, true);
    return repeated;
}

}  // namespace engine
