#pragma once

#include <fmt/core.h>

#include "board_journey.h"
#include "engine/draw/text/label.h"
#include "engine/platform/files.h"
#include "game/events/core/game_brisa_event_service.h"
#include "rules/account/progress/level_loss_information.h"
#include "services/backend/game_manager_service.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/settings/remote_settings_service.h"
#include "services/settings/time_service.h"

// What may happen to a live event at any moment.
enum class Upheaval { Refresh, Withdrawal, OtherPlayer };

inline auto AllUpheavals() { return testing::Values(Upheaval::Refresh, Upheaval::Withdrawal, Upheaval::OtherPlayer); }
inline std::string NameOfUpheaval(const testing::TestParamInfo<Upheaval>& info) { return std::string(engine::EnumName(info.param)); }

// A journey through live events: those of the project's calendar after `server.StartCalendar()`, and those that it publishes.
class EventJourney : public BoardJourney {
protected:
    // Goes to a Monday, the day on which the calendar's weeks begin.
    void GoToNextMonday() { clock.now = engine::DateTime::Utc(2026, 3, 16, 9); }
    // Publishes an event that runs for all of this year. `rest` is appended to its file, after the content.
    void Publish(const std::string& name, const std::string& kind, const std::string& views, const std::string& components,
                 const std::string& rest = "") {
        server.Content().Put("events/" + name + "/event.json",
                             fmt::format(R"({{"kind": "{}", "calendar": {{"first-day": 731, "days": 365, "every-days": 9999}},
                                              "content": {{"component-views": [{}], "components": {{"all": [{}]}}}}{}}})",
                                         kind, views, components, rest));
    }

    // Has the game fetch the studio's new settings and take them in.
    testing::AssertionResult RefreshSettings() {
        const auto fetched = RefreshCatalog();
        return fetched ? testing::AssertionResult(Service<settings::RemoteSettingsService>().RefreshSettingsFromContentEngine()) : fetched;
    }

    events::EventService& Events() { return Service<events::EventService>(); }
    // Waits until the game knows its events. The start doesn't wait for their catalogue.
    testing::AssertionResult WaitForEvents() {
        const auto known = Until([] {
            const auto service = foundation::ServiceManager::Get<events::EventService>();
            return service && service->IsInitialised();
        });
        Wait(0.2f);  // until each event has found its state, and has its medallion if the board is there already
        return known;
    }
    // Finds an event by the name of its folder: one that has begun or, if there is none, one that is to come. None when the game
    // has no such event.
    template <class T = events::Event>
    std::shared_ptr<T> Find(const std::string& name) {
        events::EventPtr found;
        for (const auto& [id, event] : Events().GetAllEvents()) {
            if (id.find("/" + name + "-") == std::string::npos) continue;
            found = event;
            if (event->StartTime() <= server.Now()) break;
        }
        return std::dynamic_pointer_cast<T>(found);
    }
    testing::AssertionResult WaitUntilIn(const std::string& name, events::EventStateCategory category) {
        return Until([&] { return Find(name) && Find(name)->StateCategory() == category; });
    }

    // Starts the game by a link of the studio's to the target.
    void StartByLink(std::string_view target) {
        Start();
        FollowLink(target);
    }
    void FollowLink(std::string_view target) {
        Game().Engine().GetInput().Send(
            {.kind = engine::InputKind::DeepLink, .text = fmt::format("https://links.quorvel.invalid/go?deep_link_value={}", target)});
    }
    void EnterLevel() {
        ASSERT_TRUE(Tap("LevelEntryButtonPressed"));
        ASSERT_TRUE(TapThrough({"EnterLevel", "Continue"}, [] { return match_scene::MatchGameSceneMono::Instance().Get() != nullptr; }));
        ASSERT_TRUE(Game().WaitForLevel());
    }
    void GiveUpUntilOffered(const char* button) {
        for (const char* each : {"Settings", "Close", "QuitLevelButtonPressed"}) ASSERT_TRUE(Tap(each)) << each;
        ASSERT_TRUE(TapThrough({"QuitLevelButtonPressed"}, [&] { return CanTap(button); }));
    }

    // What a player who gives up a level with these collected items is warned that he would lose, as he reads it; empty for
    // nothing.
    std::string AtStake(account::ILevelLossInformationProvider& provider, events::ItemAmounts items = {},
                        const match_scene::LevelParameters& level = {}) {
        struct Collected : account::IEventProgressTracker {
            events::ItemAmounts items;
            const events::ItemAmounts& CollectedItems() const override { return items; }
        } collected;
        collected.items = std::move(items);
        const auto loss = provider.GetLevelLossInformation(level, collected);
        if (!loss) return {};
        engine::SceneObject& visual = Game().Engine().GetStage().Create(*loss->VisualLossIndicator);
        loss->SetUpVisual(visual);
        const std::string shown = visual.FindInChildren<engine::Label>()->Text();
        visual.DestroyNow();
        return shown;
    }

    // Has the game fetch the catalogue and take it in, whatever is on the screen.
    testing::AssertionResult RefreshCatalog() {
        const auto fetch = Service<dlc::ContentEngineService>().SwitchUser();
        if (const auto fetched = Until([&] { return fetch.IsCompleted(); }); !fetched) return fetched;
        return testing::AssertionResult(Events().RefreshEventsFromContentEngine());
    }
    // Makes the upheaval happen to the event of that name. An event that was withdrawn stays away until ListAllEvents.
    testing::AssertionResult Cause(Upheaval upheaval, const std::string& name) {
        if (upheaval == Upheaval::Withdrawal) server.SetSwitch("withdrawn", engine::Value::Array{"events/" + name});
        if (upheaval != Upheaval::OtherPlayer) return RefreshCatalog();
        const engine::Ref<events::Event> event = Find(name).get();
        Service<backend::GameManagerService>().Reset();
        Service<backend::GameManagerService>().Connect();
        return Until([&] { return !event; });
    }
    testing::AssertionResult ListAllEvents() {
        server.SetSwitch("withdrawn", engine::Value::Array{});
        return RefreshCatalog();
    }
    // Starts the game anew without this event, which can't be fetched until the server's faults are cleared.
    void StartWithout(const std::string& name) {
        Account().SaveOnDevice();
        Service<dlc::ContentEngineService>().DeleteContentDataStore();
        std::vector<std::filesystem::path> stored;
        for (const auto& file : std::filesystem::recursive_directory_iterator(phone.Path())) {
            if (file.path().filename().string().find("ContentDataStore") != std::string::npos) stored.push_back(file);
        }
        SwitchOff();
        for (const auto& file : stored) std::filesystem::remove(file);
        AllowError("ContentEngine");
        server.AddFault({.path = "/events/" + name, .times = -1, .status = 500});
        Start();
    }
    // Makes the next start fetch the calendar so slowly that the board is there well before it. Until then the stored calendar
    // serves.
    void DelayCalendar() { server.AddFault({.path = "/contentengine", .delivery = {.delaySeconds = 20}}); }
    // Lets time pass for the phone and for the server.
    void PassTime(engine::TimeSpan time) {
        clock.Advance(time);
        Service<settings::TimeService>().SetSyncTime(server.Now(), settings::TimeType::Remote);
        Wait(1.1f);
    }
    // Has the studio change the amount of the event's goal that asked for `from`.
    void MoveGoal(const std::string& name, int from, int to) {
        const std::string path = "events/" + name + "/event.json";
        const auto asking = [](int amount) { return fmt::format(R"("value":{}}})", amount); };
        std::string event = engine::WriteJson(server.Content().ReadJson(path));
        const std::size_t goal = event.find(asking(from));
        ASSERT_NE(goal, event.npos);
        server.Content().Put(path, event.replace(goal, asking(from).size(), asking(to)));
        ASSERT_TRUE(RefreshCatalog());
        Wait(1.1f);
    }
    // Has the studio change an event's days, as in {"days": 5}.
    void Reschedule(const std::string& name, const engine::Value::Object& days) {
        const std::string path = "events/" + name + "/event.json";
        engine::Value event = server.Content().ReadJson(path);
        engine::Value calendar = *event.Find("calendar");
        for (const auto& [key, value] : days) calendar.Set(key, value);
        event.Set("calendar", calendar);
        server.Content().Put(path, engine::WriteJson(event));
    }
    void ComeBackAfter(engine::TimeSpan away) {
        Game().PutAway();
        Game().Sleep(away);
        Game().BringBack();
    }
    // Leaves the game for an hour.
    void TakeBreak() { ComeBackAfter(engine::TimeSpan::Hours(1)); }
    int CountEndReports(const std::string& name) { return server.CountCalls("PUT", "/events/" + name + "-"); }
};
