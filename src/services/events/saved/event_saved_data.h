#pragma once

#include <typeindex>

#include "services/events/saved/saved_data_model.h"

namespace events {

// All that one event remembers: at most one record of each class.
class EventSavedData {
public:
    // The record of that class; it is made empty when there is none.
    template <std::derived_from<SavedDataModel> T>
    T& GetSavedDataOfType() {
        std::unique_ptr<SavedDataModel>& record = m_data[typeid(T)];
        if (!record) record = std::make_unique<T>();
        return static_cast<T&>(*record);
    }

    // Writes all records as {"data": {a record's name: the record, …}}.
    engine::Value Serialise() const;
    // Reads the records. One that can't be read is logged and left out.
    static EventSavedData Deserialise(const engine::Value& saved, const SavedDataModelFactory& factory);

private:
    engine::OrderedMap<std::type_index, std::unique_ptr<SavedDataModel>> m_data;
};

// Finds an event's records. They may be replaced between any two frames, so nobody keeps one.
class ISavedDataLocator {
public:
    virtual ~ISavedDataLocator() = default;

    template <std::derived_from<SavedDataModel> T>
    T& GetSavedDataOfType() const {
        return SavedData().GetSavedDataOfType<T>();
    }

protected:
    virtual EventSavedData& SavedData() const = 0;
};

}  // namespace events
