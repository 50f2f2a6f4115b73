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
    void (*throwPointer)();
    std::size_t size;  // in bytes

    // Whether this type is T or derives from it, found out without making an object: what catches a T* catches those.
    template <class T>
    bool Is() const {
        try {
            throwPointer();
        } catch (T*) {
            return true;
        } catch (...) {
        }
        return false;
    }
};

// All types that data may name, in the order of their registration within a file.
class TypeRegistry {
public:
    // The type of that name. A full name finds its type; a short one does where only one type has it. None when unknown. With `fits`, other
    // types count as unknown.
    static const TypeEntry* Find(std::string_view name, bool (*fits)(const TypeEntry&) = nullptr);
    static const TypeEntry* Find(const std::type_info& type);
    static std::vector<const TypeEntry*> All();

    // All types that are a T or derive from it.
    template <class T>
    static std::vector<const TypeEntry*> AllOf() {
        std::vector<const TypeEntry*> all = All();
        std::erase_if(all, [](const TypeEntry* entry) { return !entry->Is<T>(); });
        return all;
    }

    // The full name of an object's type; for an unregistered type, the name that the compiler knows it by.
    static std::string NameOf(const Described& object);

    // Makes an object of the type of that name; throws when none of that name is a T.
    template <class T>
    static std::unique_ptr<T> Create(std::string_view name) {
        const TypeEntry* entry = Find(name, [](const TypeEntry& found) { return found.Is<T>(); });
        if (!entry) throw Error("There is no type " + std::string(name) + " that fits here");
        return std::unique_ptr<T>(dynamic_cast<T*>(entry->create().release()));
    }

    static void Add(TypeEntry entry);
};

namespace detail {

// The name of a type, "engine::Button", out of the compiler's text.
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

// Registers a type. In the type's source file:  static const engine::Registered<Button> s_button;
template <class T>
class Registered {
public:
    Registered() {
        TypeRegistry::Add({TypeName<T>(),
                           {},
                           &typeid(T),
                           [] { return std::unique_ptr<Described>(std::make_unique<T>()); },
                           [] { throw static_cast<T*>(nullptr); },
                           sizeof(T)});
    }
};

}  // namespace engine
