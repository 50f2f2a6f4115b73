#pragma once

#include "engine/base/enum_names.h"

namespace engine {

// Whether each member of the one enumeration stands in the other too, by the same name and number.
template <class Part, class Whole>
consteval bool IsPartOf() {
    for (std::size_t place = 0; place < detail::k_names<Part>.size(); ++place) {
        if (!detail::k_names<Part>[place].empty() && detail::k_names<Part>[place] != detail::k_names<Whole>[place]) return false;
    }
    return true;
}

}  // namespace engine
