#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// A class's own name, in full as "world::FSRoll" or short as "FSRoll", the latter without a template's arguments. For log lines, and where
// the game uses names of classes as keys.
std::string FullTypeName(const std::type_info& type);
std::string SimpleTypeName(const std::type_info& type);

}  // namespace engine
