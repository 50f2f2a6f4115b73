#pragma once

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/data/operation.h"

namespace engine {

class Component;
class DataReader;
class IObjectMap;
class Value;
enum class FieldStyle : unsigned;
template <class T>
struct DataForm;

// What a widget does when something happens to it: calls that its template lists, then listeners added by the game. An
// error in one is logged, and the next one is called. In data:
//
//     "OnClick": [{"Target": "Panel:Popup", "Name": "Open", "Text": "Shop"}]
class EventList {
public:
    struct Entry : OperationCall {
        Ref<Component> target;

        void Describe(Fields& f);
    };

    template <class C, class M>
    void Add(C* object, M method) {
        m_listeners.Add(object, method);
    }
    template <class C, class M>
    void Remove(C* object, M method) {
        m_listeners.Remove(object, method);
    }
    void Add(const Listener<>& listener) { m_listeners.Add(listener); }
    void Remove(const Listener<>& listener) { m_listeners.Remove(listener); }
    // Removes the game's listeners; those of the template stay.
    void Clear() { m_listeners.Clear(); }

    void Raise() const;

private:
    friend struct DataForm<EventList>;

    List<Entry> m_entries;
    Listeners<> m_listeners;
};

// In data, an event list is a list of its entries.
template <>
struct DataForm<EventList> {
    static void Read(EventList& target, const Value& from, DataReader& reader);
    static Value Write(const EventList& source, FieldStyle style);
    static void MapObjects(EventList& target, const IObjectMap& map);
};

}  // namespace engine
