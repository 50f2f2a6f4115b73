#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/data/fields.h"

namespace account {

// What the player would miss, should his other device's game take this one's place: a text for each thing that he has. What he has
// nothing of adds none, so a new kind of thing makes no difference between two games that lack it.
using Belongings = std::set<std::string>;

// The parts of a saved game that have members of their own. A feature registers its part beside the part's code, under the name
// that the part has in saved files, and says what of it are belongings:
//     static const account::SavedPart<ShardInventory> s_savedPart{"ShardInventory", &ShardInventory::ListBelongings};
//     static const account::SavedPart<AdvertHistoryData> s_savedPart{"AdvertHistoryData", account::k_noBelongings};
// and asks an account for it by its class, account.Saved<AdvertHistoryData>(). So nobody else is compiled anew for a new part.
class SavedParts {
public:
    // Makes one part of each registered kind.
    SavedParts();

    template <class T>
    T& Get() {
        return *static_cast<T*>(m_parts.At(typeid(T)).get());
    }
    void ListBelongings(Belongings& belongings) const;
    void Describe(engine::Fields& f);

    template <class T>
    static void Register(const char* name, std::function<void(const T&, Belongings&)> listBelongings) {
        Add({name, typeid(T), [] { return std::shared_ptr<void>(std::make_shared<T>()); },
             [](engine::Fields& f, const char* member, void* part) { f(member, *static_cast<T*>(part)); },
             [list = std::move(listBelongings)](const void* part, Belongings& belongings) {
                 if (list) list(*static_cast<const T*>(part), belongings);
             }});
    }

private:
    struct Kind {
        const char* name;
        std::type_index type;
        std::shared_ptr<void> (*make)();
        void (*describe)(engine::Fields& f, const char* name, void* part);
        std::function<void(const void* part, Belongings& belongings)> listBelongings;
    };
    static std::vector<Kind>& Kinds();  // sorted by name
    static void Add(Kind kind);

    engine::OrderedMap<std::type_index, std::shared_ptr<void>> m_parts;
};

inline constexpr std::nullptr_t k_noBelongings = nullptr;

template <class T>
struct SavedPart {
    SavedPart(const char* name, std::function<void(const T&, Belongings&)> listBelongings) {
        SavedParts::Register<T>(name, std::move(listBelongings));
    }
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
