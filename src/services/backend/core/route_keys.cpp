#include "services/backend/core/route_keys.h"

#include "engine/base/enum_names.h"

namespace backend {

namespace {

// Finds the names of the keys, of which there are more than engine::EnumName looks for.
template <int... Values>
constexpr auto RouteNames(std::integer_sequence<int, Values...>) {
    return std::array{engine::detail::NameOfValue<static_cast<RouteKeys>(Values)>()...};
}

constexpr auto k_routeNames = RouteNames(std::make_integer_sequence<int, static_cast<int>(RouteKeys::Unused) + 1>());

}  // namespace

std::string RouteName(RouteKeys key) { return std::string(k_routeNames.at(static_cast<std::size_t>(key))); }

}  // namespace backend
