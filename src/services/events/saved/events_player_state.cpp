#include "services/events/saved/events_player_state.h"

namespace events {

const std::shared_ptr<EventSavedData>& EventsPlayerState::GetOrCreateEventData(const std::string& eventId) {
    std::shared_ptr<EventSavedData>& data = m_eventData[eventId];
    if (!data) data = std::make_shared<EventSavedData>();
    return data;
}

void EventsPlayerState::Forget(const std::string& eventId) {
    m_eventData.Remove(eventId);
    OnSaveDataChanged();
}

void EventsPlayerState::PurgeUnreferencedData(const std::function<bool(const std::string&, EventSavedData&)>& isNeeded) {
    m_eventData.RemoveIf([&](const auto& entry) { return !isNeeded(entry.first, *entry.second); });
    OnSaveDataChanged();
}

engine::Value EventsPlayerState::GetStateData() {
    engine::Value::Object events;
    for (const auto& [id, data] : m_eventData) events.push_back({id, data->Serialise()});
    return events;
}

void EventsPlayerState::LoadStateData(const engine::Value& data) {
    if (data.IsObject()) {
        for (const auto& [id, saved] : data.AsObject()) {
            m_eventData.Set(id, std::make_shared<EventSavedData>(EventSavedData::Deserialise(saved, m_factory)));
        }
    }
    OnSaveDataChanged();
}

void EventsPlayerState::Clear() {
    m_eventData.Clear();
    OnSaveDataChanged();
}

}  // namespace events
