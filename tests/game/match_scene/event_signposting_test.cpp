// Live events that run while a level is played get what was collected in it, when it is won.
#include <gtest/gtest.h>

#include "game/events/collecting_events.h"
#include "game/events/game_brisa_event_service.h"
#include "game/match_scene/boosts/pre_game_boost_placer.h"
#include "game/match_scene/match_game_observer.h"
#include "game_on_device.h"
#include "kit/framework/roots/app_mono.h"
#include "match3/core/entities/activatable.h"
#include "match3/core/entities/entity.h"
#include "match3/core/grid/grid.h"

namespace match_scene {
namespace {

using account::PreGameBoostType;

template <class Interface>
class Event : public Interface {
public:
    explicit Event(std::string type) : m_type(std::move(type)) {}

    std::string Id() const override { return "Event"; }
    events::EventStateCategory StateCategory() const override { return events::EventStateCategory::Active; }
    std::string GetObjectiveType() const override { return m_type; }
    void CollectItems(const engine::OrderedMap<std::string, int>& items) override {
        if (const int* const count = items.Find(m_type)) collected += *count;
    }

    int collected = 0;

private:
    const std::string m_type;
};

class Track : public Event<events::IRewardTrackEvent> {
public:
    using Event::Event;
    bool CreditOnSpawn() const override { return GetObjectiveType() == "EntitySpecialTargetBomb"; }
};

class Race : public Event<events::ICompetitiveBurstEvent> {
public:
    using Event::Event;
    bool ShouldShowIndicatorInLevel() const override { return true; }
};

class EventSignposting : public testing::Test {
protected:
    void StartLevelWith(const std::vector<events::IEvent*>& running) {
        using events::GameBrisaEventService;
        const auto service = [] {
            const auto app = framework::AppMono::Instance();
            return app ? app->GetServiceManager().GetService<GameBrisaEventService>() : engine::Maybe<GameBrisaEventService>();
        };
        ASSERT_TRUE(game.RunUntil([&] { return static_cast<bool>(service()); }));
        for (events::IEvent* event : running) service()->AddEvent(*event);
        ASSERT_TRUE(game.WaitForLevel());
    }
    match3::IMatchGameSession& Session() { return game.Level().sessionService->Session(); }
    match3::IEntity* FindPiece(std::string_view type) {
        for (match3::IEntity* piece : Session().Grid().AttachedEntities()) {
            if (piece->EntityType() == type) return piece;
        }
        return nullptr;
    }
    int CountPieces(std::string_view type) {
        const auto& pieces = Session().Grid().AssociatedEntities();
        return static_cast<int>(std::count_if(pieces.begin(), pieces.end(), [&](auto* piece) { return piece->EntityType() == type; }));
    }
    void Run(int frames) {
        game.RunUntil([] { return false; }, frames);
    }
    void Win() {
        game.ReachObjectives();
        ASSERT_TRUE(game.RunUntil([&] { return game.Level().matchGameObserver->MatchOutcome() == MatchOutcome::Won; }));
    }
    static int Count(const MatchGameEntityStatTracker& tracker, std::string_view type) {
        const int* const count = tracker.GetStats().Find(type);
        return count ? *count : 0;
    }

    Race race{"Bursts"};
    Track red{"TokenRed"}, blue{"TokenBlue"}, green{"TokenGreen"}, yellow{"TokenYellow"}, targetBombs{"EntitySpecialTargetBomb"};
    const TempFolder device;
    GameOnDevice game{device};
};

TEST_F(EventSignposting, AColourBombCollectsForARaceAndForTracks) {
    StartLevelWith({&race, &red, &blue, &green, &yellow});
    engine::OrderedMap<Track*, int> atFirst;
    for (Track* track : {&red, &blue, &green, &yellow}) atFirst.Set(track, CountPieces(track->GetObjectiveType()));

    PreGameBoostEntityPlacer(Session(), PreGameBoostEntityPlacerTypeEnum::PreGameBoost)
        .TryPlace({PreGameBoostType::PreGameBoostColourBomb});
    Run(60);
    int most = 0;
    for (const auto& [track, count] : atFirst) most = std::max(most, CountPieces(track->GetObjectiveType()));
    FindPiece("EntitySpecialColorBomb")->Activatable()->TryActivate({});
    Run(300);
    const MatchGameObserver& observer = *game.Level().matchGameObserver;
    EXPECT_EQ(Count(observer.EntityCreatedStatTracker(), "CreditIndicatorCompetitiveBurstEvent"), 1);
    EXPECT_EQ(Count(observer.EntityCreatedStatTracker(), "CreditIndicator"), 0) << "a race's numbers go first";
    EXPECT_EQ(race.collected, 0) << "not before the win";

    Win();
    EXPECT_EQ(race.collected, most);
    for (const auto& [track, count] : atFirst) {
        const std::string type = track->GetObjectiveType();
        EXPECT_EQ(track->collected, count + Count(observer.EntityCreatedStatTracker(), type) - CountPieces(type)) << type;
    }
}

TEST_F(EventSignposting, TargetBombsCountWhenThePlayerMakesThem) {
    StartLevelWith({&targetBombs});
    using enum PreGameBoostEntityPlacerTypeEnum;
    for (const auto type : {PreGameBoost, WinStreakBoost, HeroModeBoost}) {
        PreGameBoostEntityPlacer(Session(), type).TryPlace({PreGameBoostType::PreGameBoostTargetBomb});
    }
    Run(10);
    EXPECT_EQ(Count(game.Level().matchGameObserver->EntityCreatedStatTracker(), "CreditIndicator"), 1);
    Win();
    EXPECT_EQ(targetBombs.collected, 1) << "neither the player's boost nor the streak's";
}

}  // namespace
}  // namespace match_scene
