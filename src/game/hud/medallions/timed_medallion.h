#pragma once

#include <string>

#include "game/hud/medallions/medallion_holders.h"
#include "game/hud/medallions/medallion_interfaces.h"

namespace events {
class IEvent;
}
namespace foundation {
class LocalisedTextLabel;
}
namespace framework {
class ITimeProvider;
}
namespace presentation {
class GameLocalisationService;
}

namespace hud {

// The root of every medallion's template.
class TimedMedallionMono : public engine::Component {
public:
    MedallionHudAlignmentEnum MedallionHudAlignment() const { return m_medallionHudAlignment; }
    int MedallionPriority() const { return m_medallionPriority; }

    // Whether the label shows a time, not the words of a key.
    bool ShowsTime() const;
    void SetTimerLabel(const std::string& text);
    // SetTimerLabelLocKey takes the key of a text with parameters, SetLocKeyForTimeUp that of one without.
    void SetTimerLabelLocKey(const std::string& key);
    void SetLocKeyForTimeUp(const std::string& key);
    void SetTimerVisibility(bool isVisible);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_timeLabel;
    engine::Ref<engine::SceneObject> m_timerParent;
    MedallionHudAlignmentEnum m_medallionHudAlignment{};
    int m_medallionPriority = 0;
};

// A medallion that has its place in a column: the lowest priority on top. It may outlive its scene object.
class HierarchySortableMedallionView : public engine::Living {
public:
    explicit HierarchySortableMedallionView(engine::Component& mono) : m_component(mono) {}

    virtual int MedallionPriority() const = 0;
    virtual void SetSiblingIndex(int index) = 0;
    bool IsMonoDestroyed() const { return !m_component; }
    virtual bool IsMarkedForDestruction() const { return m_isMarkedForDestruction; }

protected:
    bool m_isMarkedForDestruction = false;

private:
    const engine::Ref<engine::Component> m_component;
};

// A medallion that counts down.
class TimedMedallionView : public HierarchySortableMedallionView, public IMedallionView {
public:
    static constexpr const char* k_eventEndedLocaKey = "Info[Event_Ended]";

    TimedMedallionView(TimedMedallionMono& mono, const framework::ITimeProvider& timeProvider,
                       const presentation::GameLocalisationService& localisationService, std::string timeExpiredLocaKey);

    int MedallionPriority() const override { return m_mono->MedallionPriority(); }
    void SetSiblingIndex(int index) override;
    bool IsMarkedForDestruction() const override { return m_isMarkedForDestruction || IsMonoDestroyed(); }

    void Update() override { UpdateTimerLabel(); }
    void Refresh() override {}
    void Release() override {}
    // Marks the medallion for destruction, and tells its column. The scene object is the subclass's to destroy.
    virtual void DestroyMedallion();

protected:
    virtual engine::DateTime EndTime() const = 0;
    // Writes the time that is left: once a minute, each second in the last one, and whenever the end has moved.
    virtual void UpdateTimerLabel();

    const engine::Ref<TimedMedallionMono> m_mono;
    const framework::ITimeProvider& m_timeProvider;
    const presentation::GameLocalisationService& m_localisationService;
    std::string m_timeExpiredLocaKey;

private:
    engine::DateTime m_nextTimeLabelRefreshTime;
    engine::DateTime m_shownEndTime;
};

// The medallion of a live event, which has to be an IEndTimeProvider. Its template has one button, named "Event".
class EventMedallionView : public TimedMedallionView, public IInteractiveMedallion {
public:
    EventMedallionView(TimedMedallionMono& mono, events::IEvent& event, const framework::ITimeProvider& timeProvider,
                       const presentation::GameLocalisationService& localisationService);

    const std::string& MedallionId() const override { return m_medallionId; }
    framework::IFlowInput& FlowInputComponent() const override;
    bool IsMedallionForEvent(engine::Maybe<const events::IEvent> event) const { return event && event.Get() == m_event.Get(); }

protected:
    // The event's end; the beginning of time once the event is no more.
    engine::DateTime EndTime() const override;

    const engine::Ref<events::IEvent> m_event;

private:
    const std::string m_medallionId;
};

}  // namespace hud
