#include "services/events/saved/saved_data_model.h"

#include "engine/data/fields.h"
#include "kit/foundation/json.h"
#include "services/events/event_log.h"
#include "services/events/saved/saved_records.h"

namespace events {

engine::Value SavedDataModel::Serialise() const { return engine::DataForm<SavedDataModel>::Write(*this, engine::FieldStyle::Plain); }

void SavedDataModelFactory::Reset() {
    m_savedDataModels.Clear();
    Register<SavedDataCompletedGoal>();
    Register<SavedDataCollectedItems>();
    Register<SavedDataNotificationInbox>();
    Register<SavedDataRewards>();
    Register<SavedDataTeamLeaderboard>();
    Register<SavedDataRaceLeaderboard>();
    Register<SavedDataClansLeaderboard>();
    Register<SavedDataEvent>();
    Register<IntegerPayloadDataModel>();
}

void SavedDataModelFactory::Register(Create create) {
    const std::string name = create()->Name();
    if (m_savedDataModels.TryAdd(name, create)) return;
    EventLog().ErrorFormat("[EventService] SaveDataModel with name '{}' is already registered", name);
}

std::unique_ptr<SavedDataModel> SavedDataModelFactory::LoadSavedData(const std::string& name, const engine::Value& data) const {
    const Create* const create = m_savedDataModels.Find(name);
    if (!create) {
        EventLog().ErrorFormat("[EventService] Impossible to retrieve the factory method for the SaveDataModel '{}'.", name);
        return nullptr;
    }
    std::unique_ptr<SavedDataModel> record = (*create)();
    try {
        foundation::Json::Populate(data, *record);
    } catch (const engine::DataError& error) {
        const std::string raw = engine::WriteJson(data);
        EventLog().ErrorFormat("[EventService] Data validation of the saved data failed! Malformed data! Error: '{}', Data: '{}",
                               error.what(), raw);
        EventLog().ErrorFormat("[EventService] Impossible to load the saved data for '{}'. Raw data: {}.", name, raw);
        return nullptr;
    }
    record->OnLoaded(*this);
    return record;
}

}  // namespace events
