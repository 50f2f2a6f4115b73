#pragma once

#include <string>
#include <typeinfo>

namespace match3 {

// "EntityLifetimeModule", for logs and debug texts.
std::string ClassNameOf(const std::type_info& type);

template <class T>
std::string ClassName(const T& object) {
    return ClassNameOf(typeid(object));
}

}  // namespace match3
