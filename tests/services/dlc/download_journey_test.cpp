#include <filesystem>
#include <fmt/core.h>
#include <gmock/gmock.h>

#include "engine/assets/assets.h"
#include "engine/draw/canvas.h"
#include "engine/platform/files.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/touch_receiver.h"
#include "journey.h"
#include "log_lines.h"
#include "services/content/game_dlc_service.h"
#include "services/content/gates/content_gater.h"
#include "services/content/gates/fs_content_gate_wait_popup.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/dlc/dlc_service.h"

namespace {

using State = dlc::DLCFile::FSMState;

class DownloadJourney : public Journey {
protected:
    static constexpr const char* k_pack = "dlc/1/V1_ALL_ANY_UNI_FESTIVAL";
    static constexpr int k_longWait = 10 * k_patience;

    std::string Pack() { return server.Content().Publish(k_pack).link; }
    testing::AssertionResult PackReaches(State state) {
        const std::string pack = Pack();
        return Until(
            [&] {
                const auto downloads = foundation::ServiceManager::Get<dlc::DLCService>();
                return downloads && downloads->GetDLCFileState(pack) == state;
            },
            k_longWait);
    }
    // Waits until the pack is installed. The game installs nothing during a level unless it is told to.
    testing::AssertionResult PackIsInstalled() {
        Service<dlc::DLCService>().AllowNewInstalls = true;
        return PackReaches(State::Installed);
    }
    // Whether the background of the first levels is the picture that the server has.
    bool TownIsDressed() {
        return Game().Engine().GetAssets().ReadText("Match/Board/Town") ==
               engine::ReadFile(*server.Content().Find(std::string(k_pack) + "/Data/FestiveTown.svg"));
    }

    engine::SceneObject& AddCanvas() {
        engine::SceneObject& screen = Game().Engine().GetStage().Create("Page");
        screen.SetPlacement({});
        screen.Add<engine::Canvas>().SetSortOrder(5000);
        screen.Add<engine::TouchReceiver>();
        return screen;
    }
    engine::SceneObject& OpenPage(const std::string& name) {
        const auto original = Game().Engine().GetAssets().Load<engine::Template>("Debug/Pages/" + name);
        engine::SceneObject& page = Game().Engine().GetStage().Create(*original, &AddCanvas());
        Wait(0.2f);
        return page;
    }
};

TEST_F(DownloadJourney, ThePlayerCanGiveUpWaitingForAPack) {
    server.AddFault({.path = "/files/", .delivery = {.bytesPerSecond = 100}});
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(PackReaches(State::Downloading));
    ASSERT_TRUE(WaitFor("FSMatchGameSession"));
    engine::Stage& stage = Game().Engine().GetStage();
    stage.Create(*Game().Engine().GetAssets().Load<engine::Template>("App/ContentGateWait"), &AddCanvas());

    content::VirtualContentDependency needs("Festival");
    needs.AddRequest(content::VirtualPackDependency("FESTIVAL", 1));
    const auto enter = []() -> framework::FlowState& { throw engine::Error("The pack isn't there"); };
    match_scene::MatchGameSceneMono::Instance()->GetFlowStack().Push(
        Game().Level().life->New<content::FSContentGateWaitPopup>(stage, Service<content::GameDLCService>(), needs, enter, "Wait"));
    ASSERT_TRUE(Until([&] { return Sees("One moment"); }));
    Wait(1);
    SavePicture("ContentGateWait");
    ASSERT_TRUE(Tap("Close"));
    EXPECT_TRUE(WaitFor("FSMatchGameSession"));
}

TEST_F(DownloadJourney, AGateWaitsForItsPackAndARestartDownloadsNothing) {
    server.AddFault({.path = "/files/", .delivery = {.bytesPerSecond = 500}});
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(PackReaches(State::Downloading));
    {
        content::VirtualContentDependency needs("Festival");
        needs.AddRequest(content::VirtualPackDependency("FESTIVAL", 1));
        content::ContentGater gater(Service<content::GameDLCService>());
        gater.Init("Gate", needs, true);
        EXPECT_FALSE(gater.Resolved());
        EXPECT_FALSE(TownIsDressed());
        ASSERT_TRUE(PackIsInstalled());
        ASSERT_TRUE(Until([&] { return gater.UpdateGate(), gater.Resolved(); }));
        EXPECT_TRUE(TownIsDressed());
    }

    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    EXPECT_TRUE(TownIsDressed());
    EXPECT_EQ(server.CountCalls("GET", "/files/"), 1);
    Wait(2);
    SavePicture("FestiveTown");
}

TEST_F(DownloadJourney, AStalledServerGivesThreeAttemptsAndAnErrorThatThePageResets) {
    server.AddFault({.path = "/files/", .times = 3, .delivery = {.trouble = stand_ins::Trouble::Stall}});
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(PackReaches(State::CriticalError));
    EXPECT_EQ(server.CountCalls("GET", "/files/"), 3);

    OpenPage("DLCService");
    EXPECT_TRUE(Sees("Error: DownloadFailure"));
    SavePicture("DLCServicePage");
    ASSERT_TRUE(Tap("ResetError"));
    ASSERT_TRUE(Until([&] { return !Sees("Status: CriticalError") && !Sees("Status: Initialise"); }));
    ASSERT_TRUE(Tap("SetAll"));
    ASSERT_TRUE(Tap("Assign"));
    ASSERT_TRUE(PackIsInstalled());
    EXPECT_TRUE(TownIsDressed());
}

TEST_F(DownloadJourney, APackThatFailedOfflineComesWithTheConnection) {
    setup.isOnline = false;
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(PackReaches(State::CriticalError));
    Game().Network().SetOnline(true);
    ASSERT_TRUE(PackIsInstalled());
}

TEST_F(DownloadJourney, ANewManifestTakesEffectAtTheNextStartAndTheOldPackIsGone) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(PackIsInstalled());
    const std::string oldFolder = Service<dlc::DLCService>().GetDLCFileInstallationPath(Pack());

    server.SetSwitch("withdrawn", stand_ins::Array{engine::Value(k_pack)});
    clock.Advance(engine::TimeSpan::Minutes(11));
    Wait(2);
    EXPECT_TRUE(TownIsDressed());

    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    EXPECT_FALSE(TownIsDressed());
    EXPECT_FALSE(std::filesystem::exists(oldFolder));
}

TEST_F(DownloadJourney, FilesThatAreNoPacksComeWithoutTroublingTheContentSystem) {
    server.Content().Put("packages/Music/song.txt", "song");
    server.Content().Put("events/Parade/Art/float.txt", "float");
    server.Content().Put("events/Parade/Banner.txt", "banner");
    server.Content().Put("events/Parade/event.json", R"({"kind": "theming.event.kq.v1",
        "content": {"component-views": [{"type": "theming-event-view-v1", "rel": "view", "data": {}}], "components": {}},
        "calendar": {"first-day": 0, "days": 9999, "every-days": 9999}, "assets": {"art": "Art", "banner": "Banner.txt"}})");
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(PackIsInstalled());

    const LogLines lines;
    dlc::DLCService& downloads = Service<dlc::DLCService>();
    const std::tuple<const char*, const char*, const char*> files[] = {
        {"packages/Music", "/song.txt", "song"}, {"events/Parade/Art", "/float.txt", "float"}, {"events/Parade/Banner.txt", "", "banner"}};
    for (const auto& [source, inside, text] : files) {
        const std::string id = server.Content().Publish(source).link;
        ASSERT_TRUE(Until([&] { return downloads.GetDLCFileState(id) >= State::ReadyToDownload; })) << source;
        downloads.SetDLCFileDownloadPriority(id, 1);
        ASSERT_TRUE(Until([&] { return downloads.GetDLCFileState(id) == State::Installed; }, k_longWait)) << source;
        EXPECT_EQ(engine::ReadFile(downloads.GetDLCFileInstallationPath(id) + inside), text);
    }
    downloads.OnDLCFileStateChange("https://host.invalid/banner.png", State::Downloading, dlc::ManifestType::EventContent);
    EXPECT_THAT(lines.warnings, testing::IsEmpty());
    EXPECT_TRUE(TownIsDressed());
}

TEST_F(DownloadJourney, ASettingAndAnEventArriveAndOutlastAnOfflineStart) {
    server.Content().Put("settings/Lives.json", R"({"type": "kq.lives-settings-model.v1",
        "payload": {"Priority": 1, "MaxLives": 8, "RefillTimeInSeconds": 600, "RefillCost": 100}})");
    const auto announce = [this](const std::string& event) {
        server.Content().Put("events/" + event + "/event.json",
                             R"({"kind": "parade.v1", "content": {"component-views": [], "components": {}},
                                 "calendar": {"first-day": 0, "days": 9999, "every-days": 9999}})");
    };
    const auto has = [this](const std::string& event) {
        return Service<dlc::ContentEngineService>().GetEventCatalog().Contains("https://api.dev.quorvel.invalid/events/" + event + "-0");
    };
    announce("Parade");
    const auto hasBoth = [&] {
        return has("Parade") &&
               Service<account::PlayerLivesService>().GetNumLives() + Service<account::PlayerLivesService>().GetNumberOfLivesToRefill() ==
                   8;
    };
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(Until(hasBoth));

    engine::SceneObject& page = OpenPage("ContentEngine");
    page.SetActive(false);
    for (int fair = 1; fair <= 12; ++fair) announce("Fair" + std::to_string(fair));
    auto& content = Service<dlc::ContentEngineService>();
    content.SwitchUser();
    ASSERT_TRUE(Until([&] {
        content.UpdateData();
        return has("Fair12");
    }));
    page.SetActive(true);
    EXPECT_TRUE(Sees(fmt::format("Events: ({})", content.GetEventCatalog().size())));

    setup.isOnline = false;
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(Until(hasBoth));
    engine::ScrollView& list = *OpenPage("ContentEngine").FindInChildren<engine::ScrollView>();
    ASSERT_TRUE(Tap("EventsSeparator"));
    std::string last;
    for (const auto& [id, event] : Service<dlc::ContentEngineService>().GetEventCatalog()) last = id;
    Wait(0.1f);  // until the list has its full length
    list.SetVerticalPosition(0);
    ASSERT_TRUE(Tap(last));
    EXPECT_TRUE(Until([&] { return Sees("\"ContentId\": \"" + last + "\""); }));
    EXPECT_GT(list.NormalisedPosition().y, 0.99f) << "the text stands above the list";
    SavePicture("ContentEnginePage");
}

}  // namespace
