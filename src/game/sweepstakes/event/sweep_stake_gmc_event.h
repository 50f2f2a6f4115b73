#pragma once

#include "game/events/core/event_contracts.h"
#include "game/events/core/theming_event.h"

namespace sweepstakes {

class SweepStakeEventComponentProxy;

struct SweepStakeGMCEventCustomPayload {
    // the id of the partner's event for each country, such as "CA"
    std::optional<engine::OrderedMap<std::string, std::string>> ZENDRYEventIDMap;

    void Describe(engine::Fields& f);
};

// The studio's half of a sweepstakes: its art and texts, and which of the partner's events each country plays.
class SweepStakeGMCEvent : public events::SilentEvent, public events::IEventNotificationsHandler {
public:
    static constexpr const char* TypeAndVersion = "sweep-stake.event.kq.v2";
    static constexpr const char* k_eventName = "SweepStakeEvent";

    SweepStakeGMCEvent(events::EventService& eventService, std::function<bool()> isOpenToPlayer)
        : SilentEvent(k_eventName, eventService), m_isOpenToPlayer(std::move(isOpenToPlayer)) {}

    // The event's texts and pictures, good until the next refresh of the catalogue.
    engine::Maybe<SweepStakeEventComponentProxy> TryGetComponentProxy() const;
    const std::optional<SweepStakeGMCEventCustomPayload>& TryGetGMCEventCustomPayload() const { return m_payload; }

    std::string EventNotificationID() const override { return k_eventName; }
    bool ConcernsPlayer() const override { return m_isOpenToPlayer(); }

protected:
    void OnDataUpdated() override;

private:
    const std::function<bool()> m_isOpenToPlayer;
    std::optional<SweepStakeGMCEventCustomPayload> m_payload;
};

}  // namespace sweepstakes
