#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/base/log.h"
#include "engine/data/described.h"

namespace engine {

// A type that data may name.
struct TypeEntry {
    std::string fullName;
    std::string shortName;
    const std::type_info* type;
    std::unique_ptr<Described> (*create)();
};

// All types that data may name, in the order of their registration within a file.
class TypeRegistry {
public:
    // A full name finds its type; a short one does where only one type has it. None when unknown.
    static const TypeEntry* Find(std::string_view name);
    static const TypeEntry* Find(const std::type_info& type);
    static std::vector<const TypeEntry*> All();

    // The full name; of an unregistered type, the name that the compiler knows it by.
    static std::string NameOf(const Described& object);

    // Throws when the name is unknown or its type is no T.
    template <class T>
    static std::unique_ptr<T> Create(std::string_view name) {
        std::unique_ptr<Described> made = CreateAny(name);
        T* wanted = dynamic_cast<T*>(made.get());
        if (!wanted) throw Error("The type " + std::string(name) + " does not fit here");
        made.release();
        return std::unique_ptr<T>(wanted);
    }
    static std::unique_ptr<Described> CreateAny(std::string_view name);

    static void Add(TypeEntry entry);
};

namespace detail {

// "engine::Button" from the compiler's text.
template <class T>
constexpr std::string_view CompilerName() {
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("T = ") + 4);
    text.remove_suffix(1);
    return text;
}

}  // namespace detail

// The type's name in data: its k_typeName where it states one.
template <class T>
std::string TypeName() {
    if constexpr (requires { T::k_typeName; }) {
        return std::string(T::k_typeName);
    } else {
        return std::string(detail::CompilerName<T>());
    }
}

// In the type's source file:  static const engine::Registered<Button> s_button;
template <class T>
class Registered {
public:
    Registered() {
        TypeRegistry::Add({TypeName<T>(), {}, &typeid(T), [] { return std::unique_ptr<Described>(std::make_unique<T>()); }});
    }
};

}  // namespace engine
