// Half of all players come back after a pause. The first minute is for what they have won.
#include <array>
#include <gmock/gmock.h>

#include "engine/app/preferences.h"
#include "event_journey.h"
#include "game/events/board_collection/board_collection_event.h"
#include "game/events/dig/minigame_dig_popups.h"
#include "game/events/end_of_content/end_of_content_league.h"
#include "game/events/leaderboards/leaderboard_score_sending_service.h"
#include "game/events/multiplier/multiplier_leaderboard_event.h"
#include "game/notifications/game_local_notification_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/rewards/reward_handler.h"

namespace events {
namespace {

using engine::TimeSpan;

struct Pause {
    bool isInLeague;  // in the league after the last level; otherwise in a city, with a contest, a hunt and a dig
    int days;
};

class ContestJourney : public EventJourney {
protected:
    // Moves the clock first, to Monday plus three days, and only then lets the server start its
    // calendar. Callers wrap this in ASSERT_NO_FATAL_FAILURE, because a failed ASSERT here only
    // leaves this method and not the test.
    void StartOnThursday(int level) {
        GoToNextMonday();
        clock.Advance(TimeSpan::Days(3));
        server.StartCalendar();
        StartOnBoard([level](account::GameAccount& account) {
            account.MatchGameProgress().SetLevelIndex(level);
            account.Tags().Add("PTPpSn");
        });
        ASSERT_TRUE(WaitForEvents());
        ASSERT_TRUE(FinishTurn());
    }
    // The items go to the events before the match is reported as won, and the scores are sent
    // last, after both.
    void Collect(const char* item, int count) {
        Events().CollectItemById(item, count);
        Service<account::MatchGameManagerService>().OnMatchResultEvent({match_scene::MatchOutcome::Won});
        Service<LeaderboardScoreSendingService>().SendScoresToLeaderboard();
        Wait(3);
    }
};

class ComesBack : public ContestJourney, public engine::Living, public testing::WithParamInterface<Pause> {
protected:
    void Play() {
        ASSERT_NO_FATAL_FAILURE(StartOnThursday(GetParam().isInLeague ? 61 : 40));
        NotePrizes();
        if (GetParam().isInLeague) {
            ASSERT_TRUE(WaitUntilIn("TycoonLeague", EventStateCategory::Active));
            Find<EndOfContentEvent>("TycoonLeague")->SetPlayerAsParticipating();
            Collect(EndOfContentEvent::k_progressCollectibleId, 900);
            ASSERT_TRUE(Until([&] { return Find<EndOfContentEvent>("TycoonLeague")->IsRegisteredToLeaderboardAndHasScores(); }));
            // The gold dice are taken away, as the player would have to roll them first.
            Game().Set(account::InventoryTypeEnum::EndOfContentDice, 0);
            return;
        }
        ASSERT_TRUE(Tap("OpenDig"));
        ASSERT_TRUE(TapThrough({"Claim", "ContinueTapDetected"}, [&] { return Screen() == "FSMinigameDigMainPopup" && CanTap("Close"); }));
        Collect(MultiplierLeaderboardEvent::k_progressCollectibleId, 900);
        Collect(BoardCollectionEvent::k_progressCollectibleId, 30);
        // The cast is to a reference and throws std::bad_cast if another popup is on top, so the
        // TapThrough above has to end on the dig.
        dynamic_cast<FSMinigameDigMainPopup&>(*world::WorldSceneMono::Instance()->GetFlowStack().Top()).DebugCompleteStage();
        Wait(0.5f);
    }
    // Saves before switching off, and moves the clock while no game runs, so the new start finds
    // the whole pause at once. The listener is added again for the new run, as soon as the app
    // exists.
    void ComeBack() {
        Account().SaveOnDevice();
        SwitchOff();
        clock.Advance(TimeSpan::Days(GetParam().days));
        Start();
        Game().Engine().GetPreferences().Set(notifications::GameLocalNotificationService::k_playerPrefsPermissionPopupSeenKey, 0);
        Game().Network().SetDelay([] { return 0.3; });
        ASSERT_TRUE(Until([] { return static_cast<bool>(framework::AppMono::Instance()); }));
        NotePrizes();
    }

    // Entries look like "Money 100". The list belongs to the test and isn't emptied between the
    // two runs, so prizes paid before the pause are in it too.
    std::vector<std::string> prizes;

private:
    void NotePrizes() { Service<account::RewardHandler>().RewardHandled.Add(this, &ComesBack::OnRewardHandled); }
    void OnRewardHandled(const account::RewardContextProvider&, const account::RewardHandler::Items& items) {
        for (const auto& item : items) {
            const auto* const amount = dynamic_cast<const inventory::ItemAmount*>(item.get());
            if (amount) prizes.push_back(fmt::format("{} {}", item->ItemName(), amount->Amount()));
        }
    }
};

TEST_P(ComesBack, ToAllThatHeHasWonBeforeAnybodyWantsSomethingOfHim) {
    ASSERT_NO_FATAL_FAILURE(Play());
    ASSERT_NO_FATAL_FAILURE(ComeBack());
    // Compares endings, so a prefix doesn't matter, but the whole last part does:
    // FSMinigameDigMainPopup ends in MainPopup but not in OfferMainPopup, so it isn't taken for a
    // screen that can wait.
    const auto canWait = [](const std::string& screen) {
        return std::ranges::any_of(std::array{"StartPopup", "IntroPopup", "IntroductionPopup", "SalesPopup", "OfferMainPopup",
                                              "PermissionPopup", "SweepStakesEventEndedPopup"},
                                   [&](const char* ending) { return screen.ends_with(ending); });
    };
    ASSERT_TRUE(TapThrough({"ClaimReward", "Claim", "ContinueTapDetected", "Continue", "Close"}, [&] { return canWait(Screen()); }));
    const std::vector<std::string> won = GetParam().isInLeague
                                             ? std::vector<std::string>{"Money 2000"}
                                             : std::vector<std::string>{"Money 100", "Money 120", "Money 400", "Money 1000"};
    EXPECT_THAT(prizes, testing::IsSupersetOf(won)) << "before " << Screen();

    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(RefreshCatalog());
    for (const auto& [id, event] : Events().GetAllEvents()) {
        // After 17 days an event that ended up to three days after the Thursday has to be gone, as
        // 3 + 14 isn't more than 17. After 5 days, one that ended on the Thursday may still be
        // there.
        EXPECT_GT(event->EndTime() + TimeSpan::Days(14), server.Now()) << id << " is over and paid, and in no calendar";
    }
}

INSTANTIATE_TEST_SUITE_P(
    , ComesBack, testing::Values(Pause{false, 5}, Pause{false, 17}, Pause{false, 61}, Pause{true, 5}, Pause{true, 17}, Pause{true, 61}),
    [](const auto& info) { return fmt::format("{}After{}Days", info.param.isInLeague ? "ToTheLeague" : "ToTheCity", info.param.days); });

// A contest that waited for its ranks for ever would keep the next cup from beginning.
TEST_F(ContestJourney, AContestWhoseRanksAreLostDoesNotStayForEver) {
    AllowError("");
    StartOnThursday(40);
    Collect(MultiplierLeaderboardEvent::k_progressCollectibleId, 9);
    // A copy, because the event itself is expected to be gone when the id is looked up for the
    // last time.
    const std::string cup = Find("MayorsCup")->Id();
    // Added only after Collect has sent the score, so the contest has a player in it before its
    // ranks fail to come.
    server.AddFault({.path = "/player-scores/leaderboards", .times = -1, .status = 404});
    PassTime(TimeSpan::Days(20));
    ASSERT_TRUE(RefreshCatalog());
    ASSERT_TRUE(Events().GetEventById(cup));
    // The clock isn't moved here. The contest is still kept at the first refresh after 20 days,
    // and twenty more refreshes have to be enough to drop it.
    for (int i = 0; i < 20; ++i) ASSERT_TRUE(RefreshCatalog());
    EXPECT_FALSE(Events().GetEventById(cup));
}

}  // namespace
}  // namespace events
