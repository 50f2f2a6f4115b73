#pragma once

#include "engine/platform/files.h"
#include "event_journey.h"
#include "game/world/world_scene_mono.h"
#include "rules/account/rewards/reward_handler.h"

// A journey through one event of the project's calendar, which runs alone, from a Monday for three days.
template <class EventType>
class CalendarEventJourney : public EventJourney, public engine::Living {
protected:
    static constexpr int k_level = 25;

    void Schedule(const std::string& name, const std::function<void(engine::Value& document)>& change = {}) {
        const std::string path = "events/" + name + "/event.json";
        engine::Value document = engine::ParseJson(engine::ReadFile(stand_ins::ContentFiles::ProjectFolder() + "/" + path).value());
        document.Set("calendar", engine::ParseJson(R"({"first-day": 0, "days": 3, "every-days": 7, "listed-days-after": 2})"));
        if (change) change(document);
        server.Content().Put(path, engine::WriteJson(document));
        m_name = name;
    }
    static void SetFirstPrize(engine::Value& document, std::string_view credits) {
        engine::Value content = *document.Find("content");
        engine::Value components = *content.Find("components");
        engine::Value::Array rewards = components.Find("rewards")->AsArray();
        engine::Value data = *rewards[0].Find("data");
        data.Set("credits", engine::ParseJson(credits));
        rewards[0].Set("data", data);
        components.Set("rewards", rewards);
        content.Set("components", components);
        document.Set("content", content);
    }
    void Begin(const std::function<void(account::GameAccount&)>& change = {}) {
        GoToNextMonday();
        StartOnBoard([&](account::GameAccount& account) {
            account.MatchGameProgress().SetLevelIndex(k_level);
            account.Tags().Add("PTPpSn");
            if (change) change(account);
        });
        ASSERT_TRUE(WaitForEvents());
        CountGrants();
    }
    // Starts the game again with what it has saved by itself.
    void Restart() {
        Wait(0.2f);
        Start();
        ASSERT_TRUE(WaitForEvents());
        CountGrants();
    }

    EventType& TheEvent() { return *engine::Maybe(Find<EventType>(m_name).get()); }
    testing::AssertionResult WaitUntilEventIs(events::EventStateCategory category) { return WaitUntilIn(m_name, category); }
    testing::AssertionResult WaitForEndReport(bool hasCompleted) {
        return Until([&] {
            return !server.Db().All("SELECT * FROM event_ends WHERE event LIKE ? AND completed = ?", {m_name + "%", hasCompleted}).empty();
        });
    }

    // Plays and wins a level, and waits until the board's scene is back.
    void WinLevel() {
        EnterLevel();
        WinAndReturn();
    }
    void WinAndReturn() {
        Game().ReachObjectives();
        ASSERT_TRUE(
            TapThrough({"SkipHeroMode", "LevelWonPopupDismissed"}, [] { return world::WorldSceneMono::Instance().Get() != nullptr; }));
    }
    // Taps through ceremonies until that screen takes input.
    testing::AssertionResult GoOnTo(std::string_view screen) {
        return TapThrough({"Claim", "ContinueTapDetected"}, [&] { return Screen() == screen && CanTap("Close"); });
    }
    void TapOn(const engine::SceneObject& widget) { TapAt(widget.Position()); }
    bool IsAnythingHeldBack() { return !Account().DeferredInventory().GetDeferredTransactionsWithName(EventType::EventName).empty(); }

    std::vector<std::string> granted;  // what the event has granted, over all starts, such as "Dice 3"

private:
    void CountGrants() { Service<account::RewardHandler>().RewardHandled.Add(this, &CalendarEventJourney::OnRewardHandled); }
    void OnRewardHandled(const account::RewardContextProvider& context, const account::RewardHandler::Items& items) {
        if (context.DeferredInventoryContext != EventType::EventName) return;
        for (const auto& item : items) {
            const auto* const amount = dynamic_cast<const inventory::ItemAmount*>(item.get());
            granted.push_back(item->ItemName() + (amount ? " " + std::to_string(amount->Amount()) : ""));
        }
    }

    std::string m_name;
};
