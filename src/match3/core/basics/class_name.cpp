/*
 * Turns a runtime type into its readable class name without the enclosing scopes, or works from
 * the raw type name when demangling fails.
 */
#include "match3/core/basics/class_name.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace match3 {

std::string ClassNameOf(const std::type_info& type) {
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    const std::string full = name ? name.get() : type.name();
    const std::size_t arguments = full.find('<');
    // Searching backwards from the first '<' leaves scopes inside template arguments alone:
    // a::B<c::D> gives B<c::D>.
    const std::size_t scope = full.rfind("::", arguments);
    return scope == std::string::npos ? full : full.substr(scope + 2);
}

}  // namespace match3
