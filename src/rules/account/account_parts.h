#pragma once

#include <concepts>
#include <memory>
#include <typeindex>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/data/fields.h"

namespace account {

// The parts of a saved game that have members of their own. A feature registers its part beside the part's code, under the name
// that the part has in saved files:
//     static const account::SavedPart<AdvertHistoryData> s_savedPart{"AdvertHistoryData"};
// and asks an account for it by its class, account.Saved<AdvertHistoryData>(). So nobody else is compiled anew for a new part.
class SavedParts {
public:
    // Makes one part of each registered kind.
    SavedParts();

    template <class T>
    T& Get() {
        return *static_cast<T*>(m_parts.At(typeid(T)).get());
    }
    void Describe(engine::Fields& f);

    template <class T>
    static void Register(const char* name) {
        Add({name, typeid(T), [] { return std::shared_ptr<void>(std::make_shared<T>()); },
             [](engine::Fields& f, const char* member, void* part) { f(member, *static_cast<T*>(part)); }});
    }

private:
    struct Kind {
        const char* name;
        std::type_index type;
        std::shared_ptr<void> (*make)();
        void (*describe)(engine::Fields& f, const char* name, void* part);
    };
    static std::vector<Kind>& Kinds();  // by name
    static void Add(Kind kind);

    engine::OrderedMap<std::type_index, std::shared_ptr<void>> m_parts;
};

template <class T>
struct SavedPart {
    explicit SavedPart(const char* name) { SavedParts::Register<T>(name); }
};

// What features make of an account for themselves: one object of each class, made around the account when it is first asked for.
class AccountFacets {
public:
    template <class T, class Account>
    T& Get(Account& account) {
        if (const auto* facet = m_facets.Find(typeid(T))) return *static_cast<T*>(facet->get());
        std::shared_ptr<T> facet;
        if constexpr (std::constructible_from<T, Account&>) {
            facet = std::make_shared<T>(account);
        } else {
            facet = std::make_shared<T>();
        }
        m_facets[typeid(T)] = facet;
        return *facet;
    }

private:
    engine::OrderedMap<std::type_index, std::shared_ptr<void>> m_facets;
};

}  // namespace account
