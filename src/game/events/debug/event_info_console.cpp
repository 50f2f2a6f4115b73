#include "game/events/debug/event_info_console.h"

#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/service_manager.h"
#include "kit/foundation/texts/localisation_manager.h"

namespace events {

namespace {

const engine::Registered<EventInfoConsole> s_eventInfoConsole;

const char* TrueOrFalse(bool value) { return value ? "True" : "False"; }

std::string Localised(engine::TimeSpan span) {
    using foundation::TimeLocalisationManager;
    const auto& texts = foundation::ServiceManager::Get<foundation::LocalisationManager>()->TimeLocalisationManager();
    return texts.LocaliseTimeSpan(span, TimeLocalisationManager::TimeFormatType::ShortVariable);
}

// "Starts in 3h 4m" or "Started 3h 4m ago".
std::string TimeLine(std::string_view verb, engine::TimeSpan until) {
    if (until.ticks >= 0) return fmt::format("{}s in {}\n", verb, Localised(until));
    return fmt::format("{}ed {} ago\n", verb, Localised(-until));
}

std::string NotificationLines(std::string_view title, const engine::List<Notification>& notifications) {
    std::string lines = fmt::format("---- {} notifications ({}) ----\n", title, notifications.Count());
    for (const Notification& notification : notifications) lines += " " + notification.Id + " " + notification.Type + "\n";
    return lines;
}

std::string ReportOn(const Event& event, const std::string& additionalData) {
    const engine::DateTime now = event.UtcNow();
    const auto state = event.CurrentState();
    std::string text = "---- " + event.GetName() + " ----\n";
    text += " State: " + (state ? state->Id : std::string()) + "\n Id: " + event.Id() + "\n";
    text += TimeLine("Start", event.StartTime() - now) + TimeLine("End", event.EndTime() - now) + "------------------\n";

    const auto& goals = event.Goals();
    text += fmt::format("---- Goals ({}/{}) ----\n", std::ranges::count_if(goals, &Goal::IsCompleted), goals.Count());
    for (const GoalPtr& goal : goals) text += fmt::format(" {}, Completed: {}\n", goal->Id, TrueOrFalse(goal->IsCompleted()));
    const auto& rewards = event.Rewards();
    text += fmt::format("---- Rewards ({}/{}) ----\n", std::ranges::count_if(rewards, &Reward::IsClaimed), rewards.Count());
    for (const RewardPtr& reward : rewards) {
        text += fmt::format(" {}, Claimable: {}, Claimed: {}\n", reward->Id, TrueOrFalse(reward->IsClaimable()),
                            TrueOrFalse(reward->IsClaimed()));
    }
    text += NotificationLines("Pending", event.Inbox().GetPendingNotifications());
    text += NotificationLines("Consumed", event.Inbox().GetConsumedNotifications());
    if (!additionalData.empty()) text += "---- Additional data ----\n" + additionalData;
    return text + "------------------\n";
}

}  // namespace

void EventInfoConsole::Describe(engine::Fields& f) {
    f("EventInfo", m_eventInfo)("RefreshOverTime", m_refreshOverTime)("RefreshTime", m_refreshTime);
    f("CopyContentToClipboard", &EventInfoConsole::CopyContentToClipboard);
}

void EventInfoConsole::Setup(Event& event) {
    SetEvent(event);
    Refresh();
}

void EventInfoConsole::Setup(engine::List<engine::Ref<Event>> events) {
    m_events = std::move(events);
    RefreshAll();
}

void EventInfoConsole::Refresh() {
    if (m_event) m_eventInfo->SetText(ReportOn(*m_event, AdditionalData));
}

void EventInfoConsole::RefreshAll() {
    std::string text;
    for (int i = 0; i < m_events.Count(); ++i) {
        if (m_events[i]) text += ReportOn(*m_events[i], AdditionalDataForAllEvents[i]);
    }
    m_eventInfo->SetText(text);
}

void EventInfoConsole::OnUpdate() {
    if (!m_refreshOverTime || (m_events.empty() && !m_event)) return;
    m_currentRefreshTime += GetEngine().Time().UnscaledDelta();
    if (m_currentRefreshTime <= m_refreshTime) return;
    m_currentRefreshTime = 0;
    m_events.empty() ? Refresh() : RefreshAll();
}

void EventInfoConsole::CopyContentToClipboard() { debug::MenuNote::Copy(GetEngine(), m_eventInfo->Text()); }

}  // namespace events
