#include "services/events/saved/event_saved_data.h"

namespace events {

engine::Value EventSavedData::Serialise() const {
    engine::Value::Object records;
    for (const auto& [type, record] : m_data) records.push_back({record->Name(), record->Serialise()});
    return engine::Value::Object{{"data", std::move(records)}};
}

EventSavedData EventSavedData::Deserialise(const engine::Value& saved, const SavedDataModelFactory& factory) {
    EventSavedData loaded;
    const engine::Value* const records = saved.Find("data");
    if (!records || !records->IsObject()) return loaded;
    for (const auto& [name, data] : records->AsObject()) {
        std::unique_ptr<SavedDataModel> record = factory.LoadSavedData(name, data);
        if (!record) continue;
        const SavedDataModel& read = *record;
        loaded.m_data.Set(typeid(read), std::move(record));
    }
    return loaded;
}

}  // namespace events
