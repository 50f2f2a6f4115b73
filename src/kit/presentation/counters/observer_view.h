#pragma once

#include <algorithm>
#include <string>

#include "engine/base/ref.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/component.h"
#include "kit/presentation/counters/observable.h"

namespace presentation {

// A label for one value of a source: the coins, the tickets.
template <class TKey>
class ObserverViewMono : public engine::Component {
public:
    TKey Key() const { return m_key; }
    void SetLabel(std::string text) {
        if (m_label) m_label->SetText(std::move(text));
    }

    void Describe(engine::Fields& f) override { f("Key", m_key)("Label", m_label); }

protected:
    TKey m_key{};
    engine::Ref<engine::Label> m_label;
};

// Keeps a counter's label up to date.
template <class Key, class Value, class Package>
class ObserverViewController : public engine::Living {
public:
    using Observable = IObservable<Key, Value, Package>;

    explicit ObserverViewController(ObserverViewMono<Key>& mono) : m_mono(mono) {}

    // Follows this source in place of the one before.
    void SetObservable(Observable& observable) {
        if (m_observable) m_observable->ObservableChangedEvent.Remove(this, &ObserverViewController::OnObservableChanged);
        m_observable = observable;
        m_observable->ObservableChangedEvent.Add(this, &ObserverViewController::OnObservableChanged);
        Refresh();
    }
    void Refresh() { SetCurrency(m_observable->GetCurrent(m_mono->Key())); }

    Value CurrentValue() const { return m_currentValue; }

protected:
    virtual void SetCurrency(Value newTotal) {
        m_currentValue = newTotal;
        // The label never shows more than the player has left: he may have spent what he hasn't seen arrive yet.
        if (m_mono) m_mono->SetLabel(std::to_string(std::max(newTotal, Value())));
    }

private:
    void OnObservableChanged(Key type, Value newValue, const Package&) {
        if (m_mono && type == m_mono->Key()) SetCurrency(newValue);
    }

    const engine::Ref<ObserverViewMono<Key>> m_mono;
    engine::Ref<Observable> m_observable;
    Value m_currentValue{};
};

}  // namespace presentation
