#pragma once

#include "engine/base/listeners.h"

namespace presentation {

// Something that has a value for each key and tells when one changes, and why: what counters show.
template <class Key, class Value, class Package>
class IObservable {
public:
    virtual ~IObservable() = default;
    virtual Value GetCurrent(Key key) const = 0;

    engine::Listeners<Key, Value, const Package&> ObservableChangedEvent;
};

}  // namespace presentation
