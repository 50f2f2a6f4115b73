#pragma once

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"

namespace framework {

// Named signals of one small system, by which a state machine of the world tells its parts. All carry the same kind of
// package.
template <class Key, class Package>
class SignalManager {
public:
    template <class C, class M>
    void AddSignal(const Key& identifier, C* object, M method) {
        m_signals[identifier].Add(object, method);
    }

    template <class C, class M>
    void RemoveSignal(const Key& identifier, C* object, M method) {
        if (auto* listeners = m_signals.Find(identifier)) listeners->Remove(object, method);
    }

    void FireSignal(const Key& identifier, const Package& package = {}) const {
        if (const auto* listeners = m_signals.Find(identifier)) listeners->Raise(package);
    }

private:
    engine::OrderedMap<Key, engine::Listeners<const Package&>> m_signals;
};

}  // namespace framework
