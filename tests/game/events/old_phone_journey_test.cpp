// A phone that was put away for weeks takes over the game that its player has played on a tablet since.
#include <filesystem>
#include <map>

#include "event_journey.h"

namespace events {
namespace {

class OldPhoneJourney : public EventJourney {
protected:
    static constexpr int k_level = 40;

    void SetUp() override {
        GoToNextMonday();
        server.StartCalendar();
        StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(k_level); });
        ASSERT_TRUE(WaitForEvents());
        ASSERT_TRUE(Save());
        SwitchOff();
        std::filesystem::copy(phone.Path(), tablet.Path(), std::filesystem::copy_options::recursive);
        clock.Advance(engine::TimeSpan::Days(24));
    }

    testing::AssertionResult Save() {
        const auto saved = Account().SaveEverywhere();
        const auto ended = Until([&] { return saved.IsCompleted(); });
        return ended ? testing::AssertionResult(saved.Result()) : ended;
    }
    // What the saved game holds of each event, by the event's id.
    std::map<std::string, std::string> Saved() {
        std::map<std::string, std::string> saved;
        const engine::Value state = Events().PlayerState().GetStateData();
        for (const auto& [id, data] : state.AsObject()) saved[id] = engine::WriteJson(data);
        return saved;
    }

    const TempFolder tablet;
};

TEST_F(OldPhoneJourney, KeepsWhatWasPlayedInEventsThatItsCalendarDoesNotKnow) {
    StartOn(tablet);
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(WaitUntilIn("RedRoofs", EventStateCategory::Active));
    Account().MatchGameProgress().SetLevelIndex(k_level + 5);
    Events().CollectItemById("TokenRed", 40);
    Wait(1.1f);
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(Save());
    auto played = Saved();
    // Leaves out past events, which the phone may still know.
    std::erase_if(played, [&](const auto& each) {
        const EventPtr event = Events().GetEventById(each.first);
        return !event || event->EndTime() < clock.now - engine::TimeSpan::Days(14);
    });
    ASSERT_GT(played.size(), 5u);

    server.AddFault({.path = "/contentengine", .times = -1, .status = 503});
    for (int start = 0; start < 2; ++start) {
        StartOn(phone);
        ASSERT_TRUE(FinishTurn());
        ASSERT_EQ(Account().MatchGameProgress().GetLevelIndex(), k_level + 5);
        ASSERT_TRUE(Save());
    }
    server.ClearFaults();
    ASSERT_TRUE(RefreshCatalog());
    Wait(1.1f);
    const auto now = Saved();
    for (const auto& [id, data] : played) EXPECT_EQ(now.contains(id) ? now.at(id) : "lost", data) << id;
}

// An order for a chain offer is still open, and needs the calendar.
TEST_F(OldPhoneJourney, KnowsTodaysCalendarWithTheOtherGame) {
    StartOn(tablet);
    ASSERT_TRUE(FinishTurn());
    Account().MatchGameProgress().SetLevelIndex(k_level + 5);
    ASSERT_TRUE(Save());
    StartOn(phone);
    ASSERT_TRUE(FinishTurn());
    ASSERT_EQ(Account().MatchGameProgress().GetLevelIndex(), k_level + 5);
    EXPECT_TRUE(Until([&] { return Events().HasCalendar(); }));
}

}  // namespace
}  // namespace events
