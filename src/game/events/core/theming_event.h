#pragma once

#include "game/events/core/event_resource_cache.h"
#include "game/theming/theming_service.h"
#include "services/events/event.h"

namespace events {

struct ThemingEventComponentView : EventComponent {
    static constexpr const char* typeAndVersion = "theming-event-view-v1";
    engine::OrderedMap<std::string, std::string> data;  // the id of an asset or of a text, by the theme's key

    // The id of a key's asset; empty for a key that the event lacks.
    std::string IdOf(std::string_view key) const { return data.Contains(key) ? *data.Find(key) : std::string(); }

    std::string GetTypeAndVersion() const override { return typeAndVersion; }
    void Describe(engine::Fields& f) override;
};

class ThemingEventComponentProxy : public EventResourceCacheUser {
public:
    using EventResourceCacheUser::EventResourceCacheUser;

    theming::SpritePtr TryGetImage(const std::string& key) const { return SpriteOf(TryGetAssetKey(key)); }
    // The text for a key; none when the event lacks the key, empty when it lacks the text.
    std::optional<std::string> TryGetText(const std::string& key) const;

private:
    std::string TryGetAssetKey(const std::string& key) const;
};

// An event that runs by the calendar alone. The player has nothing to be told, so it is neither announced nor waits at its end.
class SilentEvent : public Event {
public:
    using Event::Event;

    bool HasCompleted() const override { return IsDefaultEventEnded(); }

protected:
    void RegisterStates() override;
};

// An event that brings nothing but pictures and texts, which other screens wear while it runs.
class ThemingEvent : public SilentEvent, public theming::IThemingEvent {
public:
    static constexpr const char* TypeAndVersion = "theming.event.kq.v1";
    static constexpr const char* EventName = "ThemingEvent";

    explicit ThemingEvent(EventService& eventService) : SilentEvent(EventName, eventService) {}

    std::string GetDatasetKey() const override { return EventName; }
    theming::SpritePtr TryGetImage(const std::string& key) const override;
    std::optional<std::string> TryGetText(const std::string& key) const override;
};

}  // namespace events
