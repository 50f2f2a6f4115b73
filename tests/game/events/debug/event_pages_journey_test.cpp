#include "engine/draw/text/label.h"
#include "engine/platform/files.h"
#include "event_journey.h"
#include "game/events/debug/race_event_page.h"
#include "game/events/dig/minigame_dig_event.h"
#include "game/events/end_of_content/end_of_content_league.h"
#include "game/events/offers/chain_offer_event.h"
#include "game/events/race/competitive_burst_event.h"
#include "game/events/reward_track/reward_track_event.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/filtered_list_view.h"
#include "services/debug/debug_menu.h"

namespace events {
namespace {

class EventPagesJourney : public EventJourney {
protected:
    static constexpr int k_levelWithAllEvents = 60;
    static constexpr const char* k_oneOfEachKind[] = {"BalloonParade", "GoldenStairs", "GrandGallery", "LanternNight", "LightningDash",
                                                      "MayorsCup",     "RailwayDig",   "RedRoofs",     "SeasideFair",  "TycoonLeague"};

    // One event of each kind, or none.
    void Begin(bool hasEvents) {
        server.Content().Put("settings/DebugMenu.json", R"({"type": "vq.debugmenu-settings-model.v1",
            "payload": {"Priority": 1, "enabled": true, "passwordRequired": false}})");
        if (hasEvents) ScheduleAllEvents();
        GoToNextMonday();
        StartOnBoard([](account::GameAccount& account) {
            account.MatchGameProgress().SetLevelIndex(k_levelWithAllEvents);
            account.Tags().Add("PTPpSn");
        });
        ASSERT_TRUE(WaitForEvents());
    }
    // Wins a level, after which the last files of events are installed, and waits for all events.
    void WaitForAllEvents() {
        EnterLevel();
        Game().ReachObjectives();
        const auto hasAll = [&] { return std::ranges::all_of(k_oneOfEachKind, [&](const char* name) { return Find(name) != nullptr; }); };
        ASSERT_TRUE(TapThrough({"SkipHeroMode", "LevelWonPopupDismissed"}, hasAll));
    }
    void ScheduleAllEvents() {
        for (const char* name : k_oneOfEachKind) {
            const std::string path = fmt::format("events/{}/event.json", name);
            engine::Value document = engine::ParseJson(engine::ReadFile(stand_ins::ContentFiles::ProjectFolder() + "/" + path).value());
            document.Set("calendar", engine::ParseJson(R"({"first-day": 0, "days": 3, "every-days": 7, "listed-days-after": 2})"));
            server.Content().Put(path, engine::WriteJson(document));
        }
    }

    debug::DebugMenu& Menu() { return *Game().Engine().GetStage().Find<debug::DebugMenu>(); }
    void Open(const std::string& page) { ASSERT_TRUE(OpenPage(page)); }
    // Presses all buttons of the page, each as often as the page allows.
    void PressAllButtons(const std::string& page) {
        engine::List<engine::Ref<engine::Button>> buttons;
        for (engine::Button* button : Menu().GetPageForButton(page)->Object().FindAllInChildren<engine::Button>()) buttons.Add(*button);
        for (const auto& button : buttons) {
            if (button) button->Click();
            Game().RunFrame();
            if (!Menu().Object().IsActive()) Open(page);
        }
    }
};

struct PageOfKind {
    const char* id;
    const char* content;
};
const PageOfKind k_pages[] = {{"Board collection", "BoardCollectionEvent"},
                              {"Chain offer", "LastChanceShown: False"},
                              {"Dig", "Current Stage Index"},
                              {"Dynamic offer", "SaleId: "},
                              {"End of content", "Stage Index"},
                              {"Multiplier leaderboard", "Multiplier Tier"},
                              {"Picture reveal", "Current Picture Index"},
                              {"Race", "Races Today: 0/"},
                              {"Reward track", "RewardTrackEvent"},
                              {"Theming", "shopBannerDecalImageRel"}};

TEST_F(EventPagesJourney, EachKindHasItsPage) {
    Begin(/*hasEvents*/ true);
    WaitForAllEvents();
    for (const auto& [id, content] : k_pages) {
        Open(id);
        SavePicture(id);
        EXPECT_TRUE(Sees(content)) << id;
        PressAllButtons(id);
    }
}

TEST_F(EventPagesJourney, WithoutAnEventThePagesSaySo) {
    Begin(/*hasEvents*/ false);
    for (const auto& [id, content] : k_pages) {
        Open(id);
        EXPECT_TRUE(Sees("There is no such event now.")) << id;
        EXPECT_FALSE(Sees(content)) << id;
        PressAllButtons(id);
    }
    for (const char* id : {"Event monitor", "Event data reset"}) {
        Open(id);
        PressAllButtons(id);
    }
}

TEST_F(EventPagesJourney, TheyWorkInALevelToo) {
    Begin(/*hasEvents*/ true);
    EnterLevel();
    for (const auto& [id, content] : k_pages) {
        Open(id);
        PressAllButtons(id);
    }
    EXPECT_EQ(Find<MinigameDigEvent>("RailwayDig")->GetCompletedStages(), 5);
}

TEST_F(EventPagesJourney, AChainIsTakenAnewUpToWhereTheTesterPutsIt) {
    Begin(/*hasEvents*/ true);
    ASSERT_TRUE(WaitUntilIn("GoldenStairs", EventStateCategory::Active));
    const auto chain = Hold(*Find<ChainOfferEvent>("GoldenStairs"));
    const int all = chain->Rewards().Count();
    Open("Chain offer");
    for (const auto& [button, progress] : {std::pair("More", 1), {"More", 2}, {"Less", 1}, {"More10", all}}) {
        ASSERT_TRUE(Tap(fmt::format("Progress/{}", button)));
        EXPECT_EQ(chain->GetCurrentProgress(), progress) << button;
        EXPECT_EQ(std::ranges::count_if(chain->Rewards(), &Reward::IsClaimed), progress) << button;
    }
}

TEST_F(EventPagesJourney, TheLeagueStaysAtAStageThatHasALevel) {
    Begin(/*hasEvents*/ true);
    WaitForAllEvents();  // wins a level on the way, which is the last one
    ASSERT_TRUE(Tap("LevelWonPopupDismissed"));
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(WaitUntilIn("TycoonLeague", EventStateCategory::Active));
    const auto league = Find<EndOfContentEvent>("TycoonLeague");
    Open("End of content");
    for (const char* button : {"Stage/Less", "Stage/Less10", "Stage/More10"}) {
        ASSERT_TRUE(Tap(button));
        EXPECT_TRUE(league->EndOfContentLevelLibrary()->GetLevelDescription(league->GetStageIndex())) << button;
    }
}

TEST_F(EventPagesJourney, ATesterGetsIntoARaceAndGivesARivalAStart) {
    Begin(/*hasEvents*/ true);
    const auto race = [&]() -> CompetitiveBurstEvent& { return *Find<CompetitiveBurstEvent>("LightningDash"); };
    Open("Race");
    ASSERT_TRUE(Tap("Progress/More10"));
    EXPECT_TRUE(Sees("Race Module Off Cooldown"));
    ASSERT_TRUE(Until([&] { return race().EnterRace(); }));

    Open("Race");
    EXPECT_TRUE(Sees("Currently In A Race"));
    SavePicture("Race with rivals");
    const auto rows = Menu().Object().FindAllInChildren<CompetitiveBurstEventUserOffsetDebugItem>();
    ASSERT_EQ(rows.Count(), 5);
    const CompetitiveRaceUserEntry rival = race().GetEventSaveData().CurrentRaceUsers[0];
    EXPECT_TRUE(Sees(rival.gmId.substr(rival.gmId.rfind('/') + 1)));
    for (const auto* row : rows) row->Object().FindChild("Offset/More10")->Find<engine::Button>()->Click();
    EXPECT_EQ(race().GetEventSaveData().CurrentRaceUsers[0].scoreOffset, rival.scoreOffset + 10);

    Menu().Back();
    EXPECT_TRUE(Until([&] { return Menu().Object().FindAllInChildren<CompetitiveBurstEventUserOffsetDebugItem>().empty(); }, 2));
}

TEST_F(EventPagesJourney, TheMonitorShowsAnEventAndClaimsItsRewards) {
    Begin(/*hasEvents*/ true);
    ASSERT_TRUE(WaitUntilIn("RedRoofs", EventStateCategory::Active));
    Open("Event monitor");
    SavePicture("Event monitor");
    const std::string label = Find("RedRoofs")->Id() + " (ActiveState)";
    EXPECT_TRUE(Sees(label));
    ASSERT_TRUE(Choose("Category/Value", "Ending"));
    EXPECT_FALSE(Sees(label));
    ASSERT_TRUE(Choose("Category/Value", "Active"));

    const auto press = [&](const std::string& text) {
        for (auto* row : Menu().Object().FindAllInChildren<debug::ClickableListMenuItem>()) {
            if (row->Object().FindInChildren<engine::Label>()->Text() != text) continue;
            row->OnButtonPressed();
            return Wait(0.2f);
        }
        ADD_FAILURE() << "No " << text;
    };
    press(label);
    SavePicture("Event monitor facts");
    EXPECT_TRUE(Sees("State category: Active"));

    const auto collected = [&] { return Find<RewardTrackEvent>("RedRoofs")->GetTotalProgress(); };
    for (const auto& [typed, total] : {std::pair("abc", 0), {"-5", 0}, {"100000", 100000}, {"4000000000", INT_MAX}}) {
        ASSERT_TRUE(Enter("CollectableItem/Value", typed));
        ASSERT_TRUE(Press("CollectableItem/Add"));
        EXPECT_EQ(collected(), total) << typed;
    }
    ASSERT_TRUE(Until([&] { return Find("RedRoofs")->Rewards()[0]->IsClaimable(); }));
    press(label);
    press("Claim");
    EXPECT_TRUE(Find("RedRoofs")->Rewards()[0]->IsClaimed());
    press("Consume");
    ASSERT_TRUE(Cause(Upheaval::Withdrawal, "RedRoofs"));
    ASSERT_TRUE(Press("AllEvents"));
    EXPECT_FALSE(Sees(label));
    PressAllButtons("Event monitor");
}

TEST_F(EventPagesJourney, ADigIsSetToAStageAndPlayedAnewAfterAReset) {
    Begin(/*hasEvents*/ true);
    ASSERT_TRUE(WaitUntilIn("RailwayDig", EventStateCategory::Active));
    const auto claimed = [&] { return std::ranges::count_if(Find("RailwayDig")->Rewards(), &Reward::IsClaimed); };
    const auto dig = [&]() -> MinigameDigEvent& { return *Find<MinigameDigEvent>("RailwayDig"); };

    ASSERT_TRUE(OpenPage("Dig"));
    ASSERT_TRUE(Enter("Stage/Value", "3"));
    ASSERT_TRUE(Until([&] { return dig().GetCompletedStages() == 3; }, 10));
    EXPECT_EQ(claimed(), 3);
    ASSERT_TRUE(Tap("Stage/More10"));
    EXPECT_EQ(dig().GetCompletedStages(), 5);
    ASSERT_TRUE(Tap("Stage/Less"));
    ASSERT_TRUE(Tap("Stage/Less"));
    EXPECT_EQ(claimed(), 3);

    ASSERT_TRUE(OpenPage("Event data reset"));
    ASSERT_TRUE(Sees("events::MinigameDigEvent"));
    PressAllButtons("Event data reset");
    EXPECT_EQ(claimed(), 0);
    Wait(0.5f);

    Start();
    ASSERT_TRUE(WaitForEvents());
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(WaitUntilIn("RailwayDig", EventStateCategory::Active));
    EXPECT_EQ(dig().GetCompletedStages(), 0);
    EXPECT_EQ(claimed(), 0);

    // The tester opens the dig at its first stage, and completes that from the page.
    ASSERT_TRUE(Tap("OpenDig"));
    ASSERT_TRUE(WaitFor("FSMinigameDigMainPopup"));
    Open("Dig");
    ASSERT_TRUE(Tap("CompleteCurrentStage"));
    ASSERT_TRUE(Until([&] { return dig().GetCompletedStages() == 1; }));
    EXPECT_TRUE(Until([&] { return claimed() == 1; }));
}

}  // namespace
}  // namespace events
