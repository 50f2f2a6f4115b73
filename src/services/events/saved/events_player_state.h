#pragma once

#include "engine/base/listeners.h"
#include "services/backend/player_data/player_state.h"
#include "services/events/saved/event_saved_data.h"

namespace events {

// The events' part of the player's saved game, by their content ids.
class EventsPlayerState : public backend::IPlayerStateProvider {
public:
    explicit EventsPlayerState(const SavedDataModelFactory& factory) : m_factory(factory) {}

    // Raised when the whole was loaded, replaced, purged or cleared. Changes to a record raise nothing.
    engine::Listeners<> OnSaveDataChanged;

    bool IsEmpty() const { return m_eventData.empty(); }
    const std::shared_ptr<EventSavedData>& GetOrCreateEventData(const std::string& eventId);
    void Forget(const std::string& eventId);
    void PurgeUnreferencedData(const std::function<bool(const std::string& eventId, EventSavedData& data)>& isNeeded);

    std::string Name() const override { return "EventsPlayerState"; }
    void Initialise() override { Clear(); }
    engine::Value GetStateData() override;
    // Takes in saved data. Events that it doesn't name keep theirs.
    void LoadStateData(const engine::Value& data) override;
    void Clear() override;

private:
    const SavedDataModelFactory& m_factory;
    engine::OrderedMap<std::string, std::shared_ptr<EventSavedData>> m_eventData;
};

}  // namespace events
