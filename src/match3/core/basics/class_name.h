#pragma once

#include <string>
#include <typeinfo>

namespace match3 {

// The name of a class for logs and debug texts, such as "EntityLifetimeModule".
std::string ClassNameOf(const std::type_info& type);

template <class T>
std::string ClassName(const T& object) {
    return ClassNameOf(typeid(object));
}

}  // namespace match3
