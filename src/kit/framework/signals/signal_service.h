#pragma once

#include <algorithm>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/base/listeners.h"
#include "kit/framework/services/service.h"

namespace framework {

// Where the game says what happened: a roll of the dice, a purchase, a reward claimed. Each kind of occurrence is a type of
// its own; whoever cares subscribes to that type, and whoever fires knows nothing of them. Only the type named when firing
// counts, not its bases.
//
// Fire returns when all have heard it, in the order in which they subscribed. An error thrown by one ends the call.
class SignalService : public engine::Living, public IService {
public:
    // Subscribes to T, with a `method` that takes the signal, or nothing. One subscribed twice hears it twice.
    template <class T, class C, class M>
    void Subscribe(C* object, M method) {
        auto& subscriptions = m_signalSubscriptions[typeid(T)];
        if (!subscriptions) subscriptions = std::make_unique<Subscriptions<T>>();
        auto& list = static_cast<Subscriptions<T>&>(*subscriptions).list;
        std::erase_if(list,
                      [](const auto& present) { return std::visit([](const auto& listener) { return !listener.IsAlive(); }, present); });
        list.push_back(MakeSubscription<T>(object, method));
    }

    // Ends the first equal subscription.
    template <class T, class C, class M>
    void Unsubscribe(C* object, M method) {
        Subscriptions<T>* subscriptions = Find<T>();
        if (!subscriptions) return;
        auto& list = subscriptions->list;
        const auto found = std::find(list.begin(), list.end(), MakeSubscription<T>(object, method));
        if (found != list.end()) list.erase(found);
    }

    template <class T>
    void Fire(const T& signal) const {
        const Subscriptions<T>* subscriptions = Find<T>();
        if (!subscriptions) return;
        for (const Subscription<T>& present : std::vector(subscriptions->list)) {
            if (const auto* typed = std::get_if<engine::Listener<const T&>>(&present)) {
                (*typed)(signal);
            } else {
                std::get<engine::Listener<>>(present)();
            }
        }
    }

private:
    template <class T>
    using Subscription = std::variant<engine::Listener<>, engine::Listener<const T&>>;

    struct AnySubscriptions {
        virtual ~AnySubscriptions() = default;
    };
    template <class T>
    struct Subscriptions : AnySubscriptions {
        std::vector<Subscription<T>> list;
    };

    template <class T, class C, class M>
    static Subscription<T> MakeSubscription(C* object, M method) {
        if constexpr (requires { (object->*method)(); }) {
            return engine::Listener<>(object, method);
        } else {
            return engine::Listener<const T&>(object, method);
        }
    }

    template <class T>
    Subscriptions<T>* Find() const {
        const auto found = m_signalSubscriptions.find(typeid(T));
        return found == m_signalSubscriptions.end() ? nullptr : static_cast<Subscriptions<T>*>(found->second.get());
    }

    std::unordered_map<std::type_index, std::unique_ptr<AnySubscriptions>> m_signalSubscriptions;
};

}  // namespace framework
