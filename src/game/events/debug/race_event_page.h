#pragma once

#include "game/events/debug/event_debug_page.h"
#include "kit/debug/created_rows.h"

namespace engine {
class Label;
class Template;
}  // namespace engine

namespace events {

class CompetitiveBurstEvent;
struct LeaderboardScore;

// One racer, with the score that he had when the race began: less of it puts him ahead.
class CompetitiveBurstEventUserOffsetDebugItem : public engine::Component {
public:
    void Setup(CompetitiveBurstEvent& event, const LeaderboardScore& leaderboardScore);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_gmIdLabel;
    engine::Ref<debug::GenericIntDebugItem> m_offsetIntDebug;
};

// Tells which race the player is at, and who races with him. A race that begins while the page is open brings its racers when it is opened
// again.
class CompetitiveBurstEventDebugPage : public EventDebugPage, public engine::IUpdated {
public:
    void OnPageOpened() override;
    void OnPageClosed() override;
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

    // Shows the changed score on the leaderboard at once.
    void SyncLeaderboard();

private:
    void ListRacers();

    engine::Ref<debug::GenericIntDebugItem> m_raceIndexDebug;
    engine::Ref<engine::Label> m_racesTodayLabel, m_raceCooldownTimer;
    engine::Ref<engine::SceneObject> m_offsetRoot;
    engine::Shared<engine::Template> m_offsetDebugItem;
    engine::Ref<CompetitiveBurstEvent> m_competitiveBurstEvent;
    debug::CreatedRows m_trackedItems;
};

}  // namespace events
