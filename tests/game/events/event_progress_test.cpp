// Goals, rewards and the bars that show them, on an event that has nothing but the framework.
#include <gmock/gmock.h>

#include "engine/draw/canvas.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "event_journey.h"
#include "game/events/ui/event_progress_bar.h"
#include "game/events/ui/reward_tiers_display.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "services/events/content/built_in_proxies.h"
#include "services/events/progress/progress_rewards_module.h"

namespace events {
namespace {

using testing::ElementsAre;

// Both progress getters and Collect use the same item id, so the goals, the bar's total and its
// pending part all count one thing.
struct PlainEvent : Event, IProgressBarProgressProvider {
    explicit PlainEvent(EventService& service) : Event("PlainEvent", service) {}

    bool HasCompleted() const override { return AreAllGoalsComplete(); }
    void RegisterModules() override { AddModule<ProgressRewardsModule>(Rewards()); }
    // The result is dereferenced unchecked, so the model must define this item, as the one built
    // by Make does.
    int GetTotalProgress() const override { return *Items().TryGetCollectedItemValue("collectible-item"); }
    int GetPendingProgressBarUpdates() const override { return Inbox().GetPendingAmountOfType("collectible-item"); }

    ComponentProxyCollectableItems& Items() const { return *GetComponentProxyByType<ComponentProxyCollectableItems>(); }
    // Goals are judged in Update, so collecting alone would leave the reward states as they were.
    // An amount of 0 makes this little more than an Update.
    void Collect(int amount) {
        CollectItemById("collectible-item", amount);
        Update();
    }
    // The state of each reward as a letter: - for locked, o for open to be claimed, c for claimed.
    std::string RewardStates() const {
        std::string states;
        // Claimed is asked first, so a claimed reward shows as c whatever IsClaimable says of it.
        for (const RewardPtr& reward : Rewards()) states += reward->IsClaimed() ? 'c' : reward->IsClaimable() ? 'o' : '-';
        return states;
    }
};

class EventProgress : public EventJourney, public engine::Living {
public:
    void OnRewardReached(int goalIndex) { reached.push_back(goalIndex); }

protected:
    // Builds one item and, for each target, a goal that asks for at least that many and a reward
    // tied to that goal. The rels count from 1 while Rewards() counts from 0: Make({20, 10}) ties
    // reward1, at Rewards()[0], to 20 and reward2, at Rewards()[1], to 10. Targets need not be in
    // order.
    void Make(const std::vector<int>& targets) {
        Start();
        ASSERT_TRUE(WaitForEvents());
        ASSERT_TRUE(Game().WaitForLevel());
        model.ContentId = "plain";
        model.StartAt = "2026-01-01T00:00:00Z";
        // With its offset this is 22:00 UTC on 19 March, the moment around which the tests set
        // their clocks.
        model.EndAt = "2026-03-20T00:00:00+02:00";
        std::vector<engine::Value>& components = model.Content.components["all"];
        components.push_back(engine::ParseJson(
            R"({"type": "collectable-item-v1", "rel": "a", "data": {"type": "collectible-item", "item-group-rel": "", "view-rel": ""}})"));
        for (std::size_t i = 0; i < targets.size(); ++i) {
            components.push_back(engine::ParseJson(fmt::format(
                R"({{"type": "goal-v3", "rel": "goal{}", "data": {{"rules": [{{"collectable-item-rel": "a", "type": "collectible-item",
                     "comparator": ">=", "formula-type": "constant-type", "values": [{{"value": {}}}]}}]}}}})",
                i + 1, targets[i])));
            // The one number fills the reward's rel, the goal it waits for and its quantity of
            // Dice. The doubled braces come out of fmt as single ones.
            components.push_back(engine::ParseJson(fmt::format(
                R"({{"type": "reward-v2", "rel": "reward{0}", "data": {{"type": "", "reward-view-rel": "",
                     "rules": [{{"comparator": "isGoalComplete", "goal-rel": "goal{0}"}}],
                     "credits": [{{"creditType": "Dice", "quantity": {0}}}]}}}})",
                i + 1)));
        }
        MakeEvent();
    }
    // Makes a new event from the current model on the same service. Player state lives in the
    // service, so calling this again acts like a restart of the game: the progress stays, the
    // event object does not.
    void MakeEvent() {
        event = std::make_shared<PlainEvent>(Events());
        ASSERT_TRUE(event->UpdateData(model));
        event->Initialise();
    }
    void TearDown() override {
        // The event was built on a reference to the service, so it has to go before the base class
        // tears things down.
        event = nullptr;
        EventJourney::TearDown();
    }

    dlc::EventModel model;
    std::shared_ptr<PlainEvent> event;
    std::vector<int> reached;
};

// The second target, 10, is below the first, 20. With 15 collected it is met, yet nothing opens,
// because the goal before it is not.
TEST_F(EventProgress, ASequenceWaitsForThoseBeforeAlsoInAnotherSavedGame) {
    Make({20, 10, 30});
    ASSERT_TRUE(event->Progress().TryEnableSequentialGoalsAndRewards(true));
    event->Collect(15);
    EXPECT_EQ(event->RewardStates(), "---");
    // A claim on a locked reward must leave no trace: five items later the first is open, not
    // claimed.
    event->Rewards()[0]->Claim();
    event->Collect(5);
    EXPECT_EQ(event->RewardStates(), "oo-");
    event->Rewards()[0]->Claim();
    const engine::Value saved = Events().PlayerState().GetStateData();

    // The same event object goes on with other player state. The rewards must follow at once,
    // without an Update, and the claim made before must not show.
    Events().PlayerState().Clear();
    EXPECT_EQ(event->RewardStates(), "---");
    event->Collect(20);
    EXPECT_EQ(event->RewardStates(), "oo-");

    Events().PlayerState().LoadStateData(saved);
    // 20 saved and 10 new make 30, which meets the third target. It still waits for the second
    // reward to be claimed, and opens with the Update after that.
    event->Collect(10);
    EXPECT_EQ(event->RewardStates(), "co-") << "the second is still to be claimed";
    event->Rewards()[1]->Claim();
    event->Update();
    EXPECT_EQ(event->RewardStates(), "cco");
}

TEST_F(EventProgress, TheDefaultStatesEndOnlyWhenThePlayerHasSeenAll) {
    Make({});
    event->Update();
    EXPECT_EQ(event->StateCategory(), EventStateCategory::Active);
    // One second past the end. Nothing has been consumed so far, so the inbox below holds the
    // event's whole life in order.
    Service<settings::TimeService>().SetSyncTime(engine::DateTime::Utc(2026, 3, 19, 22, 0, 1), settings::TimeType::Remote);
    event->Update();
    std::vector<std::string> types;
    for (const Notification& notification : event->Inbox().GetPendingNotifications()) types.push_back(notification.Type);
    EXPECT_THAT(types, ElementsAre("event-loading", "event-announcing", "event-started", "event-ended"));
    EXPECT_FALSE(event->ShouldTerminate());
    // Pending notifications hold the event back. Only once they are consumed does the next Update
    // let it terminate.
    event->Inbox().ConsumeAllNotifications();
    event->Update();
    EXPECT_TRUE(event->ShouldTerminate());

    // Being told shows in ShouldTerminate turning false after TerminateEvent. The moment of the
    // end itself is tried first, while ShouldTerminate is still true, so that the change can be
    // seen at 30 seconds.
    const auto isToldAfter = [this](int seconds) {
        Service<settings::TimeService>().SetSyncTime(event->EndTime() + engine::TimeSpan::Seconds(seconds), settings::TimeType::Remote);
        event->TerminateEvent();
        return !event->ShouldTerminate();
    };
    EXPECT_FALSE(isToldAfter(0)) << "every player's game would tell the backend in that moment";
    EXPECT_TRUE(isToldAfter(30));
}

TEST_F(EventProgress, ALaterEndComesAnewAndALaterStartBeginsAnew) {
    using engine::DateTime;
    Make({10, 20});
    // Returns whether the ending was announced and whether the event may then terminate. The
    // announcement must be read before the inbox is emptied, and the second Update is needed
    // because the first still has it pending.
    const auto finish = [this](DateTime now) {
        Service<settings::TimeService>().SetSyncTime(now, settings::TimeType::Remote);
        event->Update();
        const bool isTold = event->Inbox().HasPendingNotificationsOfType(Notification::BuiltInTypes::EventEnding);
        event->Inbox().ConsumeAllNotifications();
        event->Update();
        return std::pair(isTold, event->ShouldTerminate());
    };
    event->Collect(10);
    event->Rewards()[0]->Claim();
    EXPECT_EQ(finish(DateTime::Utc(2026, 3, 19, 22, 1)), std::pair(true, true));
    // Set by hand to five minutes past the end, so that the cases can place a new end on either
    // side of it: 22:04 was already seen, 21 March was not.
    event->GetSavedDataOfType<SavedDataEvent>().TerminationTime = DateTime::Utc(2026, 3, 19, 22, 5);
    const engine::Value saved = Events().PlayerState().GetStateData();

    // Each case starts from 10 collected and the first reward claimed. The first row also supplies
    // the dates before the change. The last two rows differ only in their start: a later one wipes
    // progress, so the event comes again even for a player who had reached all.
    const struct {
        const char* what;
        int collectedSince;
        const char *start, *end, *rewards;
        bool comesAgain;
    } cases[] = {{"nothing has changed", 0, "2026-01-01T00:00:00Z", "2026-03-19T22:00:00Z", "c-", false},
                 {"it should have ended sooner", 0, "2026-01-01T00:00:00Z", "2026-03-19T20:00:00Z", "c-", false},
                 {"he had seen the end by then", 0, "2026-01-01T00:00:00Z", "2026-03-19T22:04:00Z", "c-", false},
                 {"it was lengthened", 0, "2026-01-01T00:00:00Z", "2026-03-21T00:00:00Z", "c-", true},
                 {"he has reached all", 10, "2026-01-01T00:00:00Z", "2026-03-21T00:00:00Z", "co", false},
                 {"it runs again", 10, "2026-03-20T00:00:00Z", "2026-03-21T00:00:00Z", "--", true}};
    for (const auto& [what, collectedSince, start, end, rewards, comesAgain] : cases) {
        SCOPED_TRACE(what);
        Events().PlayerState().LoadStateData(saved);
        // The old dates come first, so that whatever is collected since counts towards the old run
        // before the new dates arrive.
        std::tie(model.StartAt, model.EndAt) = std::pair(cases[0].start, cases[0].end);
        MakeEvent();
        event->Collect(collectedSince);
        // Leftovers from the old run would otherwise mix with what finish looks for.
        event->Inbox().ConsumeAllNotifications();
        model.StartAt = start;
        model.EndAt = end;
        MakeEvent();
        EXPECT_EQ(event->RewardStates(), rewards);
        EXPECT_EQ(finish(DateTime::Utc(2026, 3, 22)), std::pair(comesAgain, comesAgain));
        MakeEvent();
        // The ending was dealt with just above, so a new event with the same dates must not
        // announce it again.
        EXPECT_EQ(finish(DateTime::Utc(2026, 3, 22)).first, false) << "after a restart";
    }
}

// Here the end is never played through, so the later start alone has to reset the progress. The
// running event reports it through IsOnAgain, and the event made next starts clean and no longer
// does.
TEST_F(EventProgress, ALaterStartBeginsAnewAlsoForWhoWasAwayAtTheEnd) {
    Make({10, 20});
    event->Collect(10);
    event->Rewards()[0]->Claim();
    model.StartAt = "2026-03-20T00:00:00Z";
    model.EndAt = "2026-03-21T00:00:00Z";
    ASSERT_TRUE(event->UpdateData(model));
    EXPECT_TRUE(event->IsOnAgain());
    MakeEvent();
    EXPECT_EQ(event->RewardStates(), "--");
    EXPECT_FALSE(event->IsOnAgain());
}

TEST_F(EventProgress, NoGoalIsCompletedWhileItsGateIsShut) {
    Make({10});
    bool isOpen = false;
    // Captured by reference, so opening the gate later reaches the rule already added. The 10
    // items collected meanwhile are not lost: an Update is enough, with nothing more to collect.
    event->Progress().AddGoalsCompletionRule([&] { return isOpen; });
    event->Collect(10);
    EXPECT_EQ(event->RewardStates(), "-");
    isOpen = true;
    event->Update();
    EXPECT_EQ(event->RewardStates(), "o");
}

TEST_F(EventProgress, LevelGroupsGoByTheirRelsAndOutliveTheContentThatNamedThem) {
    Make({});
    model = {};
    model.ContentId = "plain";
    model.StartAt = model.EndAt = "2026-01-01T00:00:00Z";
    // Each round replaces the content with a single group. "hard" must survive the third round,
    // which does not name it, while the second "easy" replaces levels 1 and 2 with 3 and 4 and
    // keeps its first place.
    for (const auto& [rel, levels] : {std::pair{"easy", "1, 2"}, {"hard", "9"}, {"easy", "3, 4"}}) {
        model.Content.componentViews = {
            engine::ParseJson(fmt::format(R"({{"type": "level-group-v1", "rel": "{}", "data": {{"levels": [{}]}}}})", rel, levels))};
        ASSERT_TRUE(event->UpdateData(model));
    }
    const auto& groups = *event->GetComponentProxyByType<ComponentProxyLevelGroups>();
    EXPECT_THAT(groups.LevelGroupIds(), ElementsAre("easy", "hard"));
    EXPECT_THAT(*groups.GetFirstLevelGroup(), ElementsAre(3, 4));
    EXPECT_FALSE(groups.TryGetLevelGroupById("other"));
    EXPECT_THAT(event->TryGetComponentByTypeAndId<ComponentLevelGroupsModel>("hard")->data.levels, ElementsAre(9));
}

TEST_F(EventProgress, CountsStopAtTheirEnds) {
    Make({});
    EXPECT_FALSE(event->Items().ConsumeItemById("collectible-item", 1));
    event->Collect(3);
    // Consuming 5 of 3 succeeds and leaves zero, not minus two; only with nothing there, as above,
    // does it fail.
    EXPECT_TRUE(event->Items().ConsumeItemById("collectible-item", 5));
    EXPECT_FALSE(event->Items().HasCollectedSomething());
    event->Collect(INT_MAX);
    event->Collect(4);
    EXPECT_EQ(event->GetTotalProgress(), INT_MAX);
    // The inbox is not emptied in this test, so its sum over the pickups has to stop at INT_MAX
    // too instead of wrapping round.
    EXPECT_EQ(event->GetPendingProgressBarUpdates(), INT_MAX);
}

TEST_F(EventProgress, ATrackSortsItsRewardsAndTellsThePlaceOnIt) {
    Make({10, 30, 20});
    const ProgressRewardsModule& track = *event->GetModule<ProgressRewardsModule>();
    EXPECT_EQ(track.GetGrandPrize()->Id, "reward2");
    // Places count along the sorted targets 10, 20, 30. At 20 that target is already behind, so
    // the next is index 2 and the requirement is the 10 between 20 and 30. At 5 it is the full 10,
    // not the 5 still missing. Past the last target, next is one beyond the end and the
    // requirement is 0 - 30.
    const struct {
        int progress, next, previous, requirement, current;
    } places[] = {{5, 0, 0, 10, 0}, {20, 2, 1, 10, 2}, {35, 3, 2, -30, 2}};
    for (const auto& place : places) {
        SCOPED_TRACE(place.progress);
        EXPECT_EQ(track.GetNextRewardFromProgress(place.progress).index, place.next);
        EXPECT_EQ(track.GetPreviousRewardFromProgress(place.progress).index, place.previous);
        EXPECT_EQ(track.GetNextGoalRequirement(place.progress), place.requirement);
        EXPECT_EQ(track.GetCurrentIndexInProgress(place.progress), place.current);
    }
    event->Collect(30);
    // Rewards() keeps the order of the content, unlike the track, so index 2 is the reward at 20.
    // All three are open by now; the one at 30 is left out below as the grand prize.
    event->Rewards()[2]->Claim();
    EXPECT_EQ(track.GetLastClaimedRewardProgressRequirement(), 20);
    EXPECT_THAT(track.GetAllClaimableRewardsExceptGrandPrize(), ElementsAre(event->Rewards()[0]));
}

TEST_F(EventProgress, ABarFillsRewardByReward) {
    Make({10, 25, 50});
    event->Collect(4);
    // Consuming marks the first 4 as already shown. The 60 that follow stay pending, so the bar
    // starts at 4 and fills to 64, past all three targets.
    event->Inbox().ConsumeAllNotifications();
    event->Collect(60);
    const auto original = Game().Engine().GetAssets().Load<engine::Template>("EVENTS/Shared/ProgressBarWithRewards");
    engine::SceneObject& screen = Game().Engine().GetStage().Create("Screen");
    screen.Add<engine::Canvas>();
    auto& bar = *Game().Engine().GetStage().Create(*original, &screen).Find<EventProgressBarWithRewards>();
    bar.Initialise(*event, Service<presentation::GameLocalisationService>(), *event->GetModule<ProgressRewardsModule>());
    // Added before the animation starts, so that the first reward reached is recorded too.
    bar.OnRewardReached.Add(this, &EventProgress::OnRewardReached);
    engine::Routine filling = bar.StartAnimationIfRequired();
    EXPECT_TRUE(Sees("4/10"));
    // The routine is stepped by hand until it reports that it has finished.
    ASSERT_TRUE(Until([&] { return !filling.Step(); }));
    EXPECT_THAT(reached, ElementsAre(0, 1, 2));
    EXPECT_TRUE(Sees("Complete"));
}

TEST(EventLayouts, SegmentsSlotsAndRows) {
    using Segment = ProgressSegment;
    // From 18, adding 12 ends at 30. The stretch from 10 to 25 is 15 long and fills from 8 to 15;
    // the stretch from 25 to 50 fills from 0 to 5 of 25.
    EXPECT_THAT(Segment::Along({10, 25, 50}, 18, 12), ElementsAre(Segment{1, 8, 15, 15}, Segment{2, 0, 5, 25}));
    // Starting exactly on a target belongs to the stretch after it, and ending exactly on one adds
    // no empty stretch.
    EXPECT_THAT(Segment::Along({10, 25, 50}, 10, 15), ElementsAre(Segment{1, 0, 15, 15}));

    // The index is the number of rewards. Up to three get a slot each; beyond that the last slot
    // gathers at least four, so 5 becomes 1 and 4. With all three slots in use it grows, as 7
    // shows.
    const engine::List<int> slots[] = {{}, {1}, {1, 1}, {1, 1, 1}, {4}, {1, 4}, {1, 1, 4}, {1, 1, 5}};
    for (int count = 0; count < std::ssize(slots); ++count) EXPECT_EQ(RewardTierDisplayItem::ShareOut(count, 3, 4), slots[count]) << count;

    // Rows hold at most three, longer ones first, and no reward stands alone unless it is the only
    // one: 4 splits into 2 and 2, and 7 into 3, 2 and 2.
    const engine::List<int> rows[] = {{},     {1},       {2},       {3},       {2, 2},       {3, 2},
                                      {3, 3}, {3, 2, 2}, {3, 3, 2}, {3, 3, 3}, {3, 3, 2, 2}, {3, 3, 3, 2}};
    for (int count = 0; count < std::ssize(rows); ++count)
        EXPECT_EQ(RewardTooltipPreview::DetermineRewardsPerRow(count, 3), rows[count]) << count;
}

}  // namespace
}  // namespace events
