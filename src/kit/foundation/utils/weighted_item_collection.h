#pragma once

#include "engine/base/list.h"
#include "engine/base/random.h"
#include "engine/base/ref.h"
#include "engine/data/fields.h"

namespace foundation {

// An item with its weight among others. Derive from it where the item is found another way, and hide Item().
template <class T>
class BaseWeightedItem {
public:
    BaseWeightedItem() = default;
    BaseWeightedItem(T item, int weight) : m_item(std::move(item)), m_weight(weight) {}

    const T& Item() const { return m_item; }
    int Weight() const { return m_weight; }
    // The sum of the weights up to this one; kept by the collection.
    int CumulativeWeight() const { return m_cumulativeWeight; }
    void SetCumulativeWeight(int weight) { m_cumulativeWeight = weight; }

    void Describe(engine::Fields& f) { f("Item", m_item)("Weight", m_weight); }

private:
    T m_item{};
    int m_weight = 0;
    int m_cumulativeWeight = 0;
};

// Draws one of its entries, each with a chance in proportion to its weight. In data it is the list of its entries.
template <class Entry>
class WeightedItemCollection {
public:
    const engine::List<Entry>& Items() const { return m_items; }
    int CumulativeWeight() const { return m_cumulativeWeight; }

    void AddItem(Entry entry) {
        m_items.push_back(std::move(entry));
        CountIn(m_items.back());
    }

    // Counts the weights anew.
    void Validate() {
        m_cumulativeWeight = 0;
        for (Entry& entry : m_items) CountIn(entry);
    }

    // Draws an entry; none when there are none.
    engine::Maybe<const Entry> TryGetRandomItem(engine::Random& random) const { return TryGetItem(random.Int(m_cumulativeWeight)); }
    // The entry for a draw from 0 to the whole weight.
    engine::Maybe<const Entry> TryGetItem(int value) const {
        if (m_items.empty()) return {};
        value = std::min(value, m_cumulativeWeight - 1);
        for (const Entry& entry : m_items) {
            if (value < entry.CumulativeWeight()) return entry;
        }
        return m_items.back();
    }
    int IndexOf(const Entry& entry) const { return static_cast<int>(&entry - m_items.data()); }

private:
    friend engine::DataForm<WeightedItemCollection>;

    void CountIn(Entry& entry) {
        m_cumulativeWeight += entry.Weight();
        entry.SetCumulativeWeight(m_cumulativeWeight);
    }

    engine::List<Entry> m_items;
    int m_cumulativeWeight = 0;
};

}  // namespace foundation

template <class Entry>
struct engine::DataForm<foundation::WeightedItemCollection<Entry>> {
    using Collection = foundation::WeightedItemCollection<Entry>;

    static void Read(Collection& target, const Value& from, DataReader& reader) {
        DataForm<List<Entry>>::Read(target.m_items, from, reader);
        target.Validate();
    }
    static Value Write(const Collection& source, FieldStyle style) { return DataForm<List<Entry>>::Write(source.m_items, style); }
    static void MapObjects(Collection& target, const IObjectMap& map) { DataForm<List<Entry>>::MapObjects(target.m_items, map); }
};
