#include "engine/ui/event_list.h"

#include "engine/data/fields.h"
#include "engine/data/members.h"
#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace engine {

void EventList::Entry::Describe(Fields& f) {
    f("Target", target);
    OperationCall::Describe(f);
}

void EventList::Raise() const {
    const List<Entry> entries = m_entries;
    for (const Entry& entry : entries) {
        Component* target = entry.target.Get();
        if (!target) continue;
        Guarded(target->Object().Name(), [&] {
            if (!RunOperation(*target, entry)) throw Error("There is no operation " + entry.name + " to call");
        });
    }
    m_listeners.RaiseEach("A widget's listener");
}

void DataForm<EventList>::Read(EventList& target, const Value& from, DataReader& reader) {
    DataForm<List<EventList::Entry>>::Read(target.m_entries, from, reader);
    for (const EventList::Entry& entry : target.m_entries) {
        if (entry.target && !FindOperation(*entry.target, entry.name)) {
            reader.Fail(TypeRegistry::NameOf(*entry.target) + " has no operation \"" + entry.name + "\"");
        }
    }
}

Value DataForm<EventList>::Write(const EventList& source, FieldStyle style) {
    return DataForm<List<EventList::Entry>>::Write(source.m_entries, style);
}

void DataForm<EventList>::MapObjects(EventList& target, const IObjectMap& map) {
    DataForm<List<EventList::Entry>>::MapObjects(target.m_entries, map);
}

}  // namespace engine
