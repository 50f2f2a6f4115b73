// Live events that run while a level is played get what was collected in it, when it is won.
#include <gtest/gtest.h>

#include "engine/assets/assets.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "game/events/core/collecting_events.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/framework/game_transition_service.h"
#include "game/match_scene/boosts/pre_game_boost_placer.h"
#include "game/match_scene/match_game_observer.h"
#include "game_on_device.h"
#include "kit/framework/roots/app_mono.h"
#include "match3/core/entities/activatable.h"
#include "match3/core/entities/entity.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/damage/credits.h"
#include "match3/dynamics/lifecycle/lifecycle.h"

namespace match_scene {
namespace {

using account::PreGameBoostType;

// The type of piece that an event collects, and how many of them it has got.
struct Tally {
    // Serves as the key in the collected items and also as the folder name under which the event
    // is published.
    std::string type;
    int collected = 0;
    // Makes CollectItems throw before it counts anything.
    bool isBroken = false;

    const std::string& GetObjectiveType() const { return type; }
};

// Stands in for a live event of either kind. It keeps no count itself but writes to a tally of the
// fixture, so a test can read the result, or break the event, without holding the event. The tally
// must outlive it.
template <class Interface>
class Event : public events::Event, public Interface {
public:
    Event(events::EventService& service, Tally& tally) : events::Event("Event", service), m_tally(tally) {}

    bool HasCompleted() const override { return false; }
    std::string GetObjectiveType() const override { return m_tally.type; }
    void CollectItems(const events::ItemAmounts& items) override {
        if (m_tally.isBroken) throw engine::Error("This event is broken");
        // Items of other types are passed over: Find then gives null and the count stays.
        if (const int* const count = items.Find(m_tally.type)) m_tally.collected += *count;
    }

private:
    Tally& m_tally;
};

class Track : public Event<events::IRewardTrackEvent> {
public:
    using Event::Event;
    // Only the track for target bombs gets its credit when a piece appears; the other tracks get
    // it later in the piece's life.
    bool CreditOnSpawn() const override { return GetObjectiveType() == "EntitySpecialTargetBomb"; }
};

class Race : public Event<events::ICompetitiveBurstEvent> {
public:
    using Event::Event;
    bool ShouldShowIndicatorInLevel() const override { return true; }
};

class EventSignposting : public testing::Test {
protected:
    // Starts a level with one running event for each tally; the event collects the type of piece that the tally names. All are
    // published as an event kind that the game asks the server for.
    void StartLevelWith(const std::vector<Tally*>& running) {
        for (const Tally* tally : running) {
            server.Content().Put("events/" + tally->type + "/event.json", R"({"kind": "theming.event.kq.v1",
                "calendar": {"first-day": 0, "days": 9000, "every-days": 9999}, "content": {"component-views": [], "components": {}}})");
        }
        // The service has to exist before its event types can be replaced, and this must happen
        // before the events are made.
        ASSERT_TRUE(game.RunUntil([] { return static_cast<bool>(foundation::ServiceManager::Get<events::EventService>()); }));
        events::EventFactory& factory = foundation::ServiceManager::Get<events::EventService>()->Setup().types.Events;
        factory.Reset();
        factory.Register("theming.event.kq.v1", [this, running](events::EventService& service) -> events::EventPtr {
            // Pairs events with tallies by order of creation: with none made yet the first gets
            // running[0], the next running[1]. More events than tallies would throw here.
            Tally& tally = *running.at(service.GetAllEvents().size());
            // Compares addresses, so only the fixture's own race member becomes a race, whatever
            // its type says.
            if (&tally == &race) return std::make_shared<Race>(service, tally);
            return std::make_shared<Track>(service, tally);
        });
        // Waits for the catalogue, because the first level doesn't.
        ASSERT_TRUE(game.WaitForLevel());
        ASSERT_TRUE(game.RunUntil([] { return foundation::ServiceManager::Get<events::EventService>()->IsInitialised(); }));
        // The first level's own transition has to end before another is requested.
        ASSERT_TRUE(game.RunUntil([this] { return !game.Level().transitionService->IsLoading(); }));
        // Turns false when the first scene is destroyed. Without that wait, WaitForLevel could
        // accept the old level, which began without the events.
        const engine::Ref<MatchGameSceneMono> first = MatchGameSceneMono::Instance().Get();
        game.Level().transitionService->LoadSceneWithTransition(game.Engine().GetStage().SceneName());
        ASSERT_TRUE(game.RunUntil([&] { return !first; }));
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
    // Returns as soon as the outcome is known, while the finale may still be collecting pieces. A
    // failed assertion leaves only this helper, not the test that called it.
    void Win() {
        game.ReachObjectives();
        ASSERT_TRUE(game.RunUntil([&] { return game.Level().matchGameObserver->MatchOutcome() == MatchOutcome::Won; }));
    }
    static int Count(const MatchGameEntityStatTracker& tracker, std::string_view type) {
        // A type that was never recorded has no entry, which counts as zero.
        const int* const count = tracker.GetStats().Find(type);
        return count ? *count : 0;
    }

    Tally race{"Bursts"};
    Tally red{"TokenRed"}, blue{"TokenBlue"}, green{"TokenGreen"}, yellow{"TokenYellow"}, targetBombs{"EntitySpecialTargetBomb"};
    // The order matters: the server uses the folder and the clock, and the game uses the server.
    // Members are destroyed in reverse, so the game goes first.
    const TempFolder device;
    FakeClock clock;
    stand_ins::Server server{{device.Path() + "/Server", stand_ins::ContentFiles::ProjectFolder(), 1}, clock};
    GameOnDevice game{device, {.server = &server}};
};

TEST_F(EventSignposting, AColourBombCollectsForARaceAndForTracks) {
    StartLevelWith({&race, &red, &blue, &green, &yellow});
    engine::OrderedMap<Tally*, int> atFirst;
    // Counted before the bomb is placed, because placing it may use up one of these tokens.
    for (Tally* track : {&red, &blue, &green, &yellow}) atFirst.Set(track, CountPieces(track->GetObjectiveType()));

    PreGameBoostEntityPlacer(Session(), PreGameBoostEntityPlacerTypeEnum::PreGameBoost)
        .TryPlace({PreGameBoostType::PreGameBoostColourBomb});
    Run(60);
    int most = 0;
    // Counted again with the bomb in place, since this is the board it will fire at. If 9 red
    // tokens led and one of them became the bomb, 8 are left to hit.
    for (const auto& [track, count] : atFirst) most = std::max(most, CountPieces(track->GetObjectiveType()));
    // Fired without a target, so the bomb chooses the colour itself; the race is later expected to
    // hold the count of the most frequent one.
    FindPiece("EntitySpecialColorBomb")->Activatable()->TryActivate({});
    Run(300);
    const MatchGameObserver& observer = *game.Level().matchGameObserver;
    EXPECT_EQ(Count(observer.EntityCreatedStatTracker(), "CreditIndicatorCompetitiveBurstEvent"), 1);
    for (const auto& [track, count] : atFirst) {
        EXPECT_EQ(Count(observer.EntityCreatedStatTracker(), "CreditIndicator" + track->type), 0) << "a race's numbers go first";
    }
    EXPECT_EQ(race.collected, 0) << "the event may get nothing before the level is won";

    Win();
    EXPECT_EQ(race.collected, most);
    for (const auto& [track, count] : atFirst) {
        const std::string type = track->GetObjectiveType();
        // What was there, plus what came, minus what is left must have been collected. With 10 at
        // first, 7 created and 12 remaining, that is 5. Both counts are taken at the moment of the
        // win, like the tally.
        EXPECT_EQ(track->collected, count + Count(observer.EntityCreatedStatTracker(), type) - CountPieces(type)) << type;
    }
}

TEST_F(EventSignposting, TargetBombsCountWhenThePlayerMakesThem) {
    StartLevelWith({&targetBombs});
    using enum PreGameBoostEntityPlacerTypeEnum;
    // Three bombs appear, but only the hero mode's counts as made by the player, so one indicator
    // and one collected item are expected.
    for (const auto type : {PreGameBoost, WinStreakBoost, HeroModeBoost}) {
        PreGameBoostEntityPlacer(Session(), type).TryPlace({PreGameBoostType::PreGameBoostTargetBomb});
    }
    Run(10);
    EXPECT_EQ(Count(game.Level().matchGameObserver->EntityCreatedStatTracker(), "CreditIndicatorTargetBomb"), 1);
    Win();
    EXPECT_EQ(targetBombs.collected, 1) << "neither the player's boost nor the streak's";
}

TEST_F(EventSignposting, TheNumberOnTheBoardComesWithAPictureOfWhatItCounts) {
    StartLevelWith({&red});
    const auto house = game.Engine().GetAssets().Load<engine::Sprite>("Match/Pieces/TokenRed");
    const auto isShown = [&] {
        return std::ranges::any_of(game.Engine().GetStage().FindAll<engine::Image>(), [&](const engine::Image* image) {
            // The parent's name tells the sign's picture from other images that show the same
            // sprite.
            return image->GetSprite() == house && image->Object().Parent()->Name() == "Sign";
        });
    };
    // Makes sure that the picture found later comes from firing the bomb.
    EXPECT_FALSE(isShown());
    PreGameBoostEntityPlacer(Session(), PreGameBoostEntityPlacerTypeEnum::PreGameBoost)
        .TryPlace({PreGameBoostType::PreGameBoostColourBomb});
    Run(60);
    FindPiece("EntitySpecialColorBomb")->Activatable()->TryActivate({});
    EXPECT_TRUE(game.RunUntil(isShown));
}

// The track takes its credit when the bomb is made. That must not use up the credit for the bomb's
// destruction, which the race still needs, so it has to be ungiven after the bomb has appeared.
TEST_F(EventSignposting, ATargetBombThatCountedAsItWasMadeCountsForARaceWhenItIsDestroyed) {
    StartLevelWith({&race, &targetBombs});
    PreGameBoostEntityPlacer(Session(), PreGameBoostEntityPlacerTypeEnum::HeroModeBoost)
        .TryPlace({PreGameBoostType::PreGameBoostTargetBomb});
    Run(10);
    EXPECT_FALSE(FindPiece("EntitySpecialTargetBomb")->Lifecycle()->Credit()->Given());
}

TEST_F(EventSignposting, ABrokenEventCostsTheOthersNothing) {
    StartLevelWith({&blue, &red});
    // Blue is first in the list, so its event is made before red's. It breaks only once the level
    // runs, and throws when the win hands out the items.
    blue.isBroken = true;
    Win();
    // The popup on top of the flow stack marks the end of the finale.
    ASSERT_TRUE(game.RunUntil([] { return MatchGameSceneMono::Instance()->GetFlowStack().Top()->Name() == "FSLevelWonPopup"; }));
    EXPECT_GT(red.collected, 0);
}

// The player may put the phone away when he sees that he has won.
TEST_F(EventSignposting, WhatTheFinaleCollectsIsThereWhenHeSeesThatHeHasWon) {
    StartLevelWith({&red});
    Win();
    // Win returns before the finale is over, so whatever is added between here and the popup was
    // collected by the finale.
    const int withTheWin = red.collected;
    ASSERT_TRUE(game.RunUntil([] { return MatchGameSceneMono::Instance()->GetFlowStack().Top()->Name() == "FSLevelWonPopup"; }));
    EXPECT_GT(red.collected, withTheWin);
}

}  // namespace
}  // namespace match_scene
