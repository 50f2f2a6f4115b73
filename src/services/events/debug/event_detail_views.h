#pragma once

#include "engine/scene/component.h"
#include "kit/debug/created_rows.h"
#include "services/events/event.h"

namespace engine {
class Label;
class TextField;
class Toggle;
}  // namespace engine

namespace inventory {
struct GiveawayState;
}

namespace events {

class GiveawayModule;

// The time as "1.02:03:04", and "00:00:00" for one that is over.
std::string RemainingTime(engine::TimeSpan span);

// Shows testers one side of an event: as it is when they ask, not as it changes.
class EventDetailView : public engine::Component {
public:
    void Initialise(std::string parentEventId) { m_eventId = std::move(parentEventId); }
    // Shows the event anew; nothing changes when there is no such event.
    void UpdateUI();

protected:
    virtual void Show(Event& event) = 0;

private:
    std::string m_eventId;
};

// Counts down to the event's start, and then to its end.
class EventTimerView : public EventDetailView, public engine::IUpdated {
public:
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void Show(Event& event) override { m_eventInstance = event; }

    engine::Ref<engine::Label> m_timerLabel;
    engine::Ref<Event> m_eventInstance;
};

// Shows one side of an event as a single text.
class EventTextView : public EventDetailView {
public:
    void Describe(engine::Fields& f) override;

private:
    void Show(Event& event) override;
    virtual std::string TextOn(Event& event) const = 0;

    engine::Ref<engine::Label> m_text;
};

class EventCriteriaView : public EventTextView {
    std::string TextOn(Event& event) const override;
};

class EventLevelGroupsView : public EventTextView {
    std::string TextOn(Event& event) const override;
};

class EventCustomPayloadView : public EventTextView {
    std::string TextOn(Event& event) const override;
};

// Shows one side of an event as a list. Its rows may have a button each; all of it is made anew when one has been pressed.
class EventListView : public EventDetailView {
public:
    void Describe(engine::Fields& f) override;

protected:
    virtual void AddRows(Event& event) = 0;
    engine::SceneObject& AddRow(const std::string& text);
    void AddButton(const std::string& text, std::function<void()> onPressed);

private:
    void Show(Event& event) override;

    engine::Shared<engine::Template> m_rowTemplate, m_buttonTemplate;
    debug::CreatedRows m_rows;
};

// Lists the goals, each with its rules: blue when it is complete, and red until then.
class EventGoalsView : public EventListView {
    void AddRows(Event& event) override;
};

// Lists the rewards that wait for a goal, those that can be claimed, and those that have been. Nothing of what they hold is given.
class EventRewardsView : public EventListView {
    void AddRows(Event& event) override;
};

class EventNotificationsView : public EventListView {
    void AddRows(Event& event) override;
};

class EventCollectableItemsView : public EventListView {
    void AddRows(Event& event) override;
};

// Shows how much there is of one item, with a field for how much to add.
class EventCollectableItemView : public engine::Component {
public:
    void Initialise(Event& event, std::string itemId);
    void OnAddItems();
    void Describe(engine::Fields& f) override;

private:
    void UpdateAmount();

    engine::Ref<engine::Label> m_text;
    engine::Ref<engine::TextField> m_inputField;
    engine::Ref<Event> m_event;
    std::string m_itemId;
};

// Registers the player for the event's prize draw, if it has one, and reports his tickets.
class EventGiveawayView : public EventDetailView {
public:
    using EventDetailView::Initialise;
    void Initialise(GiveawayModule& module);
    void OnIsRegisteredClicked();
    void OnRegisterClicked();
    void OnSetTicketsClicked();

    void Describe(engine::Fields& f) override;

private:
    void Show(Event& event) override;
    bool HasModule(engine::Label& output) const;
    engine::Task<> ShowRegistrationState();
    void UpdateStateForIsRegistered(const inventory::GiveawayState& state);
    engine::Task<> Register();
    engine::Task<> SetTickets(int tickets);

    engine::Ref<engine::TextField> m_fullNameField, m_emailField, m_addTicketsField;
    engine::Ref<engine::Toggle> m_consentToggle;
    engine::Ref<engine::Label> m_output, m_ticketsOutput;
    engine::Ref<GiveawayModule> m_module;
};

}  // namespace events
