/*
 * Writes search filters as text. Join turns a comparator and its values into one filter, and
 * FilterParameters keeps one for each parameter. BuildFilter and ToString string the kept filters
 * together in the order of the ParamName enum, by which the map is sorted.
 */
#include "services/multiplayer/filter_parameters.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "engine/base/enum_names.h"

namespace multiplayer {

std::string FilterString::Join(Comparator comparator, std::vector<std::string> values) {
    const auto write = [&](const char* prefix, std::size_t most, const char* separator = "") {
        // Cuts surplus values before joining: {5, 9, 12} with Between keeps two and gives
        // "between:5:9". The list is Join's own, so the cut doesn't reach the caller's.
        values.resize(std::min(most, values.size()));
        return fmt::format("{}{}", prefix, fmt::join(values, separator));
    };
    switch (comparator) {
        case Comparator::EqualTo: return write("eq:", 1);
        case Comparator::LessThan: return write("lt:", 1);
        case Comparator::LessThanOrEqualTo: return write("le:", 1);
        case Comparator::GreaterThan: return write("gt:", 1);
        case Comparator::GreaterThanOrEqualTo: return write("ge:", 1);
        case Comparator::Contains: return write("contains:", 1);
        case Comparator::In: return write("in:", values.size(), ",");
        case Comparator::Between: return write("between:", 2, ":");
        // Of the named comparators only Null gets here.
        default: return {};
    }
}

std::string FilterParameters::BuildFilter() const {
    std::string text;
    for (const auto& [name, filter] : m_filters) text += "&" + engine::EnumName(name) + "=" + filter;
    return text;
}

std::string FilterParameters::ToString() const {
    std::string text;
    for (const auto& [name, filter] : m_filters) text += engine::EnumName(name) + "=" + filter + "\n";
    return text;
}

}  // namespace multiplayer
