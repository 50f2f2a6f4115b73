/*
 * Makes readable class names from type information, through the C++ ABI's demangler.
 */
#include "engine/base/type_name.h"

#include <algorithm>
#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace engine {

std::string FullTypeName(const std::type_info& type) {
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : type.name();
}

std::string SimpleTypeName(const std::type_info& type) {
    std::string name = FullTypeName(type);
    // Cut first, so that a "::" among the arguments isn't found below: "a::B<c::D>" becomes
    // "a::B", then "B".
    name.resize(std::min(name.find('<'), name.size()));
    const auto scope = name.rfind("::");
    return scope == std::string::npos ? name : name.substr(scope + 2);
}

}  // namespace engine
