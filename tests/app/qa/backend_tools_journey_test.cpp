#include <gmock/gmock.h>

#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "journey.h"
#include "kit/debug/request_colours.h"
#include "services/backend/core/auth_data.h"
#include "services/backend/core/player_session.h"
#include "services/backend/debug/traffic_monitor_item.h"
#include "services/backend/debug/traffic_monitor_service.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/player_data/gettable_data.h"
#include "services/clans/gm_clan_service.h"

namespace qa::backend_tools_test {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class DebugJourneyOfBackendTools : public Journey {
protected:
    void StartWithMenu() {
        server.SetSwitch("debug-menu", true);
        Start();
    }
    void StartIn(const std::string& scene) {
        setup.firstScene = scene;
        Start();
        Game().RunFrame();
        ASSERT_TRUE(Until([&] { return !Sees("Connecting…"); }));
        Wait(0.2f);
        SavePicture(scene);
    }

    // Finds an object by its name or the end of its path. For a row, the text of its "Value" will do, too.
    engine::SceneObject& Object(std::string_view name) {
        for (engine::SceneObject* root : Game().Engine().GetStage().Roots()) {
            if (const auto found = Below(*root, name)) return *found;
        }
        throw engine::Error("There is no " + std::string(name));
    }
    template <class Widget>
    Widget& The(std::string_view name) {
        return *Object(name).FindInChildren<Widget>();
    }
    testing::AssertionResult Type(const std::string& field, const std::string& text) { return Enter(field + "/Value", text); }
    testing::AssertionResult ChooseNth(const std::string& list, std::size_t option) {
        return Choose(list, The<engine::Dropdown>(list).Options()[option]);
    }
    engine::Colour Light(std::string_view button) { return The<engine::Image>(button).GetColour(); }
    testing::AssertionResult PressUntilGood(std::string_view button) {
        const testing::AssertionResult pressed = Press(button);
        return pressed ? Until([&] { return Light(button) == debug::k_goodColour; }) : pressed;
    }

private:
    static engine::Maybe<engine::SceneObject> Below(engine::SceneObject& object, std::string_view name) {
        if (!object.IsActive()) return {};
        if (("/" + object.PathText()).ends_with("/" + std::string(name))) return object;
        for (engine::SceneObject* child : object.Children()) {
            if (const auto found = Below(*child, name)) return found;
        }
        return {};
    }
};

TEST_F(DebugJourneyOfBackendTools, TheBackendsTestersDriveTheGame) {
    AllowError("[WebsocketCommand");
    AllowError("expected an object, found null");
    StartWithMenu();
    ASSERT_TRUE(Until([&] { return server.CountSockets("rct") == 1; }));
    const auto push = [&](const std::string& text) {
        EXPECT_EQ(server.Push("rct", text), 1);
        Wait(0.2f);
    };
    push(R"({"Name": "DebugLog", "Config": {"Type": "Warn", "Message": "Hello from the backend"}})");
    EXPECT_THAT(log.warnings, Contains("Hello from the backend"));
    push(R"({"Name": "DebugLog", "Config": {"Type": "warn", "Message": "and once more"}})");
    EXPECT_THAT(log.infos, Contains("and once more"));

    for (const auto& [text, complaint] : {std::pair("{oops", "JsonReaderException"),
                                          {R"({"Name": "DebugLog"})", "Command failed to deserialize"},
                                          {R"({"Name": null, "Config": null})", "Command failed to deserialize"},
                                          {R"({"Name": "DebugLog", "Config": 5})", "Command failed to deserialize"},
                                          {R"({"Name": "DebugLog", "Config": {}, "More": 1})", "Command failed to deserialize"},
                                          {"null", "Command failed to deserialize"},
                                          {R"({"Name": "Explode", "Config": {}})", "No command registered to Name: Explode"},
                                          {R"({"Name": "DebugLog", "Config": null})", "Error executing command: DebugLog"}}) {
        log.errors.clear();
        push(text);
        EXPECT_THAT(log.errors, Contains(HasSubstr(complaint))) << text;
    }

    // The connection for remote commands follows a change of player, and stays closed once a tester has closed it.
    auto& gm = Service<backend::GameManagerService>();
    const int calls = server.CountCalls("GET", "/rct");
    gm.Reset();
    gm.Connect();
    ASSERT_TRUE(Until([&] { return server.CountCalls("GET", "/rct") > calls && server.CountSockets("rct") == 1; }));
    // The connection is opened anew whenever the client announces the player's id, which may be more than once in a login.
    Wait(0.5f);
    push(R"({"Name": "DebugLog", "Config": {"Type": "Warn", "Message": "to another player"}})");
    EXPECT_THAT(log.warnings, Contains("to another player"));

    ASSERT_TRUE(OpenPage("Remote commands"));
    EXPECT_TRUE(Sees("TestDebugCommand") && Sees("Connected"));
    SavePicture("RemoteCommandsPage");
    ASSERT_TRUE(Tap("StopListening"));
    ASSERT_TRUE(Until([&] { return server.CountSockets("rct") == 0 && Sees("Disconnected"); }));
    gm.OnIdChanged(gm.Id());
    Wait(1);
    EXPECT_EQ(server.CountSockets("rct"), 0);
    ASSERT_TRUE(Tap("Init"));
    ASSERT_TRUE(Until([&] { return server.CountSockets("rct") == 1; }));
}

TEST_F(DebugJourneyOfBackendTools, TheTrafficOfAWholeStartShowsNoSecret) {
    StartWithMenu();
    ASSERT_TRUE(Game().WaitForLevel());
    Wait(3);
    auto& gm = Service<backend::GameManagerService>();
    const std::string firstToken = gm.Session().authenticator.SessionToken();
    gm.Connect();
    Wait(1);
    const backend::AuthData stored = gm.Credentials().Get();

    std::string raw, shown;
    for (const backend::HttpReport& report : Service<backend::TrafficMonitorService>().RequestList()) {
        raw += report.Request.Headers.Find("X-Quorvel-Authorization").value_or("") + report.Response.Body;
        const backend::HttpTrafficMonitorItem item(report);
        shown += item.Url + item.RequestHeaders + item.ResponseHeaders + item.GetFormattedRawRequestData() +
                 item.GetFormattedRawResponseData() + item.GetJsonRequestBody() + item.GetJsonResponseBody();
    }
    for (const std::string& secret :
         {firstToken, gm.Session().authenticator.SessionToken(), stored.sessionSecret, stored.deviceSecret, gm.SecretService().Secret()}) {
        EXPECT_THAT(raw, HasSubstr(secret));
        EXPECT_THAT(shown, Not(HasSubstr(secret)));
    }
    EXPECT_THAT(shown, HasSubstr("X-Quorvel-Authorization: Bearer ***\n"));

    ASSERT_TRUE(OpenPage("HTTP traffic"));
    EXPECT_TRUE(Sees("Active") && Sees("/time/now/utc"));
    SavePicture("HttpTrafficPage");
    ASSERT_TRUE(Tap("HttpExchange"));
    ASSERT_TRUE(Tap("CopyResponse"));
    EXPECT_THAT(Game().Engine().GetInput().Clipboard(), HasSubstr("Response: 200\n"));
    SavePicture("HttpDetails");
    ASSERT_TRUE(ChooseNth("ResponseHead/Form", 2));
    ASSERT_TRUE(Press("CopyResponse"));
    EXPECT_THAT(Game().Engine().GetInput().Clipboard(), testing::StartsWith("{\n"));
    ASSERT_TRUE(Tap("BackToList"));
    ASSERT_TRUE(Tap("Clear"));
    EXPECT_FALSE(Sees("/time/now/utc"));
    ASSERT_TRUE(Tap("Refresh"));
    EXPECT_TRUE(Sees("/time/now/utc"));
}

TEST_F(DebugJourneyOfBackendTools, FiveCallsGoOutTwoAtATime) {
    AllowError("A tester wanted this call to fail");
    StartIn("EndpointTest");
    ASSERT_TRUE(ChooseNth("Many/Exercise", 1));
    server.AddFault({.path = "/moderation/banned-words", .times = -1, .delivery = {.delaySeconds = 1}});
    ASSERT_TRUE(Press("Start"));
    EXPECT_FALSE(The<engine::Button>("Start").IsInteractable());
    Wait(0.5f);
    EXPECT_TRUE(Sees("2 requests sent - 0 responses received") && Sees("Active Requests -[1] [2] "));
    ASSERT_TRUE(Until([&] { return Sees("5 requests sent - 5 responses received") && The<engine::Button>("Start").IsInteractable(); }));
    EXPECT_EQ(server.CountCalls("GET", "/moderation/banned-words"), 5);

    // The series of requests stops at the first failure, and on demand. Settings that can't be read send nothing.
    server.ClearFaults();
    server.AddFault({.path = "/moderation/banned-words", .times = -1, .status = 422});
    ASSERT_TRUE(Press("Start"));
    ASSERT_TRUE(Until([&] { return Sees("testbed request=1 :Status 422"); }));
    server.ClearFaults();
    ASSERT_TRUE(Type("Total", "1000"));
    ASSERT_TRUE(Press("Start"));
    Wait(0.5f);
    ASSERT_TRUE(Press("Stop"));
    ASSERT_TRUE(Until([&] { return The<engine::Button>("Start").IsInteractable(); }));
    const int calls = server.CountCalls("GET", "/moderation/banned-words");
    ASSERT_TRUE(Type("Interval", "soon"));
    ASSERT_TRUE(Press("Start"));
    Wait(0.5f);
    EXPECT_TRUE(The<engine::Button>("Start").IsInteractable());
    EXPECT_EQ(server.CountCalls("GET", "/moderation/banned-words"), calls);

    const int players = server.CountCalls("POST", "/players/login");
    ASSERT_TRUE(Press("Request"));
    ASSERT_TRUE(Until([&] { return The<engine::Button>("Request").IsInteractable(); }));
    ASSERT_TRUE(ChooseNth("Many/Exercise", 0));
    ASSERT_TRUE(Type("Total", "5"));
    ASSERT_TRUE(Type("Interval", "0"));
    ASSERT_TRUE(Press("Start"));
    ASSERT_TRUE(Until([&] { return Sees("5 requests sent - 5 responses received"); }));
    EXPECT_EQ(server.CountCalls("POST", "/players/login"), players + 6) << "a new player each time";
}

TEST_F(DebugJourneyOfBackendTools, ATesterSharesThreeStatesAndDeletesOne) {
    StartIn("SharedStateTest");
    ASSERT_TRUE(Press("OpenChannel"));
    ASSERT_TRUE(Press("Create"));
    EXPECT_TRUE(Sees("You must specify Player ID(s)."));
    ASSERT_TRUE(Type("PlayerIds", Service<backend::GameManagerService>().Id()));
    ASSERT_TRUE(Type("Count", "3"));
    ASSERT_TRUE(PressUntilGood("Create"));
    const auto& states = The<engine::Dropdown>("States").Options();
    ASSERT_TRUE(PressUntilGood("ForceFetch"));
    ASSERT_EQ(states.size(), 3u);
    EXPECT_TRUE(Sees("AttackData - damage: 10,"));
    ASSERT_TRUE(ChooseNth("States", 2));
    EXPECT_TRUE(Sees("AttackData - damage: 30,"));

    ASSERT_TRUE(PressUntilGood("Delete"));
    ASSERT_TRUE(PressUntilGood("Fetch"));
    EXPECT_EQ(states.size(), 2u);
    SavePicture("SharedStates");
    ASSERT_TRUE(Press("Deleted"));
    ASSERT_TRUE(PressUntilGood("Fetch"));
    EXPECT_TRUE(Sees("AttackData - damage: 30,"));
    EXPECT_EQ(states.size(), 1u);

    ASSERT_TRUE(Press("Close"));
    ASSERT_TRUE(ChooseNth("Type", 1));
    ASSERT_TRUE(Press("OpenChannel"));
    Game().RunFrame();
    EXPECT_FALSE(Sees("test (")) << "a channel keeps its type";
}

TEST_F(DebugJourneyOfBackendTools, ATesterLooksForOpponents) {
    StartIn("MatchmakingTest");
    ASSERT_TRUE(Type("ParameterValue", "7"));
    ASSERT_TRUE(Type("ParameterValue", "many"));
    EXPECT_TRUE(Sees("\"intParam01\": 7"));
    ASSERT_TRUE(PressUntilGood("Register"));

    ASSERT_TRUE(Press("GetOpponents"));
    ASSERT_TRUE(Until([&] { return Light("GetOpponents") == debug::k_badColour; })) << "a search needs a filter";
    ASSERT_TRUE(ChooseNth("FilterParameter", 1));
    ASSERT_TRUE(ChooseNth("Comparator", 6));
    ASSERT_TRUE(Type("FilterValues", "1,x,5"));
    EXPECT_TRUE(Sees("intParam01=in:1,5\n"));
    ASSERT_TRUE(PressUntilGood("GetOpponents"));
    SavePicture("Matchmaking");
    EXPECT_THAT(The<engine::Dropdown>("Opponents").Options(), ElementsAre("trader-0 - ", "trader-1 - "));
    EXPECT_TRUE(Sees("id=trader-0\nplayerId=trader-0\n"));

    ASSERT_TRUE(Type("RecordId", The<engine::TextField>("Registered").Text()));
    ASSERT_TRUE(PressUntilGood("Update"));
}

TEST_F(DebugJourneyOfBackendTools, ATesterReadsTheLeaderboards) {
    StartIn("LeaderboardTest");
    ASSERT_TRUE(Press("SendScores"));
    ASSERT_TRUE(Press("AddScore"));
    ASSERT_TRUE(PressUntilGood("Send"));
    ASSERT_TRUE(Press("ScoreCache"));
    EXPECT_TRUE(Sees("weekly - 100\n"));
    ASSERT_TRUE(Press("PlayerGlobal"));
    ASSERT_TRUE(Tap("Get"));
    ASSERT_TRUE(Until([&] { return Sees("Score type: weekly\n") && Sees("<color=green>"); }));
    SavePicture("Leaderboards");
    ASSERT_TRUE(Press("LeaderboardCache"));
    EXPECT_TRUE(Sees("weekly - leaderboardDataAndRanks-"));

    const auto clan = Service<backend::GameManagerService>().ClanService().CreateClan({.name = "Landlords", .locale = "GB"});
    ASSERT_TRUE(Until([&] { return clan.IsCompleted(); }));
    ASSERT_TRUE(Type("Clan", clan.Result().Data.value().id));
    ASSERT_TRUE(Press("SetRegion"));
    const std::string scores = "https://api.dev.quorvel.invalid/player-scores/";
    for (const auto& [tab, button, url] : {std::tuple("RegisterClan", "Register", ""),
                                           {"PlayerRegional", "Get", ""},
                                           {"PlayerByUrl", "Get", "leaderboards/weekly.global.2932"},
                                           {"GetScores", "Get", ""},
                                           {"ClanGlobal", "Get", ""},
                                           {"ClanRegional", "Get", ""},
                                           {"ClanByUrl", "Get", "clan-ranks/leaderboards/global"},
                                           {"RegisterClanByUrl", "Register", "clan-ranks/leaderboards/global"}}) {
        ASSERT_TRUE(Press(tab));
        if (*url) ASSERT_TRUE(Type("Url", scores + url));
        ASSERT_TRUE(PressUntilGood(button)) << tab;
        ASSERT_TRUE(Press("ClearCaches"));
        if (std::string_view(tab).starts_with("Clan")) EXPECT_TRUE(Sees("<color=green>1 - Landlords - 0</color>")) << tab;
    }
}

TEST_F(DebugJourneyOfBackendTools, ATesterUnlocksAnAchievement) {
    StartIn("AchievementTest");
    ASSERT_TRUE(Press("Unlock"));
    EXPECT_TRUE(Sees("Unlock pressed"));
    ASSERT_TRUE(Press("GetData"));
    ASSERT_TRUE(Until([&] { return Sees("Achievement: {"); }));
    SavePicture("Achievements");
    EXPECT_THAT(The<engine::Label>("Known").Text(), HasSubstr("unlocked: true"));
}

}  // namespace qa::backend_tools_test
