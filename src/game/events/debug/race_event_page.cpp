/*
 * Shows a tester the state of the earliest competitive burst event and lets him change the race
 * index and the racers' score offsets. Opening the page sets up the index row and, during a race,
 * creates one row per entry of the race leaderboard from a template. Each such row reads and
 * adjusts its racer's offset in the event's saved data. OnUpdate keeps the cooldown text current,
 * and the rows are cleared when the page closes or opens again.
 */
#include "game/events/debug/race_event_page.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "game/events/debug/event_value_modifier.h"
#include "game/events/leaderboards/event_leaderboard_view.h"
#include "game/events/race/competitive_burst_event.h"

namespace events {

static const engine::Registered<CompetitiveBurstEventUserOffsetDebugItem> s_racerItem;
static const engine::Registered<CompetitiveBurstEventDebugPage> s_racePage;

void CompetitiveBurstEventUserOffsetDebugItem::Describe(engine::Fields& f) {
    f("GmIdLabel", m_gmIdLabel)("OffsetIntDebug", m_offsetIntDebug);
}

void CompetitiveBurstEventUserOffsetDebugItem::Setup(CompetitiveBurstEvent& event, const LeaderboardScore& leaderboardScore) {
    const std::string gmId = leaderboardScore.scoreModel.player;
    // Only the label gets the part after the last slash: "a/b/42" shows as "42". Without a slash,
    // rfind gives npos, and adding 1 wraps to 0, so the whole id is shown. The offsets below are
    // kept under the full id.
    m_gmIdLabel->SetText(gmId.substr(gmId.rfind('/') + 1));
    const auto saved = [event = engine::Ref(event)]() -> auto& { return event->GetEventSaveData(); };
    // The name may be empty, as the player may not have given himself one yet.
    const std::string name = EventLeaderboardComponent::ReadProfile(leaderboardScore.scoreModel).GetDisplayName();
    // Both functions capture by value, since they outlive this call: they hold their own copy of
    // the id and a reference to the event, and nothing of the leaderboard entry.
    m_offsetIntDebug->Init(name.empty() ? "No name" : name,
                           std::make_unique<EventValueModifier>([=] { return saved().GetOffsetForUser(gmId); },
                                                                [=](int delta) { saved().AdjustOffsetForUser(gmId, delta); }));
}

void CompetitiveBurstEventDebugPage::Describe(engine::Fields& f) {
    EventDebugPage::Describe(f);
    f("RaceIndexDebug", m_raceIndexDebug)("RacesTodayLabel", m_racesTodayLabel)("RaceCooldownTimer", m_raceCooldownTimer);
    f("OffsetRoot", m_offsetRoot)("OffsetDebugItem", m_offsetDebugItem);
    f("SyncLeaderboard", &CompetitiveBurstEventDebugPage::SyncLeaderboard);
}

void CompetitiveBurstEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    m_competitiveBurstEvent = GetEarliestEvent<CompetitiveBurstEvent>();
    Setup(m_competitiveBurstEvent);
    // Comes before the test for an event, so that rows of an earlier opening disappear even if
    // there is no event now.
    m_trackedItems.Clear();
    if (!m_competitiveBurstEvent) return;

    const auto race = [this]() -> int& { return m_competitiveBurstEvent->GetEventSaveData().RaceIndex; };
    // Unlike the numbers on other pages the index has no range of its own; the sum only stops at
    // the limits of int.
    m_raceIndexDebug->Init("Race Index",
                           std::make_unique<EventValueModifier>(race, [race](int delta) { race() = engine::SaturatedSum(race(), delta); }));
    m_racesTodayLabel->SetText(fmt::format("Races Today: {}/{}", m_competitiveBurstEvent->GetEventSaveData().RacesToday,
                                           m_competitiveBurstEvent->ComponentProxyEvent().RacesPerDay()));
    if (m_competitiveBurstEvent->RaceModule().InRace()) ListRacers();
}

void CompetitiveBurstEventDebugPage::ListRacers() {
    for (const LeaderboardScore& score : m_competitiveBurstEvent->RaceModule().RaceLeaderboard()) {
        const engine::SceneObject& row = m_trackedItems.Create(*m_offsetDebugItem, *m_offsetRoot);
        row.Find<CompetitiveBurstEventUserOffsetDebugItem>()->Setup(*m_competitiveBurstEvent, score);
    }
}

void CompetitiveBurstEventDebugPage::OnPageClosed() {
    DebugMenuPage::OnPageClosed();
    m_trackedItems.Clear();
}

void CompetitiveBurstEventDebugPage::OnUpdate() {
    if (!m_competitiveBurstEvent) return;
    const RaceModule& race = m_competitiveBurstEvent->RaceModule();
    // A running race is tested first, so its text wins over whatever the cooldown says.
    if (race.InRace()) return m_raceCooldownTimer->SetText("Currently In A Race");
    if (!race.OnCooldown()) return m_raceCooldownTimer->SetText("Race Module Off Cooldown");
    // Fractions of a second and the sign are dropped. For example, 3725 seconds give 1 hour, 62 %
    // 60 = 2 minutes and 5 seconds, shown as 01:02:05.
    const auto seconds = std::abs(static_cast<std::int64_t>(race.GetTimeUntilCooldownEnds().TotalSeconds()));
    m_raceCooldownTimer->SetText(
        fmt::format("Race Cooldown Ends in {:02}:{:02}:{:02}", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60));
}

void CompetitiveBurstEventDebugPage::SyncLeaderboard() {
    m_competitiveBurstEvent->DebugForceLocalLeaderboardSync();
    Tell("The leaderboard has the player's score.");
}

}  // namespace events
