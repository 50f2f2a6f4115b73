/*
 * Tests the game account: its buffered collections, its way to JSON and back, and the events
 * around saving and changing the active account. The collections keep changes apart from the saved
 * values until PrepareForSave merges them, and only merged values are serialised. A service with a
 * fake clock stands in for real saving and notes each event as text, so the tests compare one list
 * for content and order. Accounts hold on to the service and clock they are built with, so these
 * are created first.
 */
#include <gmock/gmock.h>
#include <random>
#include <set>

#include "engine/base/main_loop.h"
#include "fake_clock.h"
#include "kit/foundation/account/account_service.h"
#include "kit/foundation/json.h"
#include "log_lines.h"

namespace foundation {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

TEST(BufferedDictionary, ChangesLieOverTheSavedValues) {
    const LogLines log;
    BufferedDictionary<int> ints;
    ints.Set("coins", 5);
    ints.Set("level", 3);
    ints.PrepareForSave();
    ints.Set("coins", 7);
    EXPECT_EQ(ints.TryGetValue("coins"), 7);
    // The 7 was set after PrepareForSave, so reading sees it while the JSON still has the 5.
    EXPECT_EQ(Json::Serialize(ints), R"({"m_data":{"coins":5,"level":3}})");

    engine::List<std::pair<std::string, int>> found;
    EXPECT_TRUE(ints.Find([](const std::string&, int) { return true; }, found));
    // Untouched saved values come first, then the changed ones. The key coins exists in both
    // layers and must be found once, with its newer value.
    EXPECT_THAT(found, ElementsAre(Pair("level", 3), Pair("coins", 7)));
    EXPECT_FALSE(ints.Find([](const std::string&, int) { return false; }, found));

    // The target exists, so this only warns. That coins kept its value shows in the next
    // migration, which carries the 7 over to gold.
    ints.MigrateKey("coins", "level");
    EXPECT_THAT(log.warnings, ElementsAre(HasSubstr("Attempting to migrate coins to level but level already exists!")));
    ints.MigrateKey("coins", "gold");
    EXPECT_EQ(ints.TryRemove("gold"), 7);
    EXPECT_EQ(ints.TryRemove("level"), 3);
    // Removals are buffered like other changes and have to be merged before the JSON loses the
    // keys.
    ints.PrepareForSave();
    EXPECT_EQ(Json::Serialize(ints), R"({"m_data":{}})");
    EXPECT_EQ(ints.GetValueOrDefault("coins"), 0);
}

TEST(BufferedSet, HoldsWhatAPlainSetWould) {
    // The fixed seed makes each run take the same steps, so a failure can be repeated.
    std::mt19937 random(7);
    AccountBufferedSet<std::string> tags;
    std::set<std::string> expected;
    for (int step = 0; step < 5000; ++step) {
        // Just 20 different tags for 5000 steps, so the same tag is added and removed many times,
        // with and without a merge in between.
        const std::string tag(1, static_cast<char>('a' + random() % 20));
        const bool isMember = random() % 2 == 0;
        tags.Set(tag, isMember);
        // The casts are needed because insert and erase return different types, which the
        // conditional operator could not combine.
        isMember ? (void)expected.insert(tag) : (void)expected.erase(tag);
        if (random() % 10 == 0) tags.PrepareForSave();
        const auto values = tags.GetValues();
        ASSERT_EQ(std::set<std::string>(values.begin(), values.end()), expected);
        ASSERT_EQ(tags.Contains(tag), isMember);
    }
}

// Counts the calls of LinkAccess, by which a test sees whether reading JSON took effect.
class TestAccount : public BaseGameAccount<BaseData> {
public:
    using BaseGameAccount::BaseGameAccount;
    int links = 0;

private:
    void LinkAccess() override { ++links; }
};

class SlowAccountService : public AccountService<TestAccount> {
public:
    std::vector<std::string> events;
    FakeClock clock;

    SlowAccountService() { ActiveGameAccountChanged.Add(this, &SlowAccountService::OnChanged); }

    // A question mark is added if the service does not yet return the new account while it
    // announces it, so the expected texts also check that order.
    void OnChanged(TestAccount& account) { events.push_back("active " + account.ID() + (ActiveAccount().get() == &account ? "" : "?")); }
    void Follow(TestAccount& account) {
        account.StartingSave.Add(this, &SlowAccountService::OnStarting);
        account.SaveCompleted.Add(this, &SlowAccountService::OnCompleted);
    }

    // Lets two seconds pass on the fake clock and finishes only after the main loop has gone on.
    // Saving succeeds locally and fails as soon as a remote save is wanted.
    engine::Task<bool> RequestSave(IAccount& account, bool, bool remote) override {
        events.push_back("save " + account.ID());
        clock.Advance(engine::TimeSpan::Seconds(2));
        co_await engine::Yield();
        co_return !remote;
    }

private:
    void OnStarting(IAccount&) { events.push_back("starting"); }
    void OnCompleted(engine::TimeSpan time) { events.push_back("completed after " + time.ToText()); }
};

TEST(GameAccount, ComesBackFromItsJsonWithAllChanges) {
    const LogLines log;
    SlowAccountService service;
    TestAccount account(service, service.clock, "GameAccount");
    std::string json;
    account.TrySerialize(json);
    EXPECT_EQ(json, R"({"Ints":{"m_data":{}},"Floats":{"m_data":{}},"Strings":{"m_data":{}},"Bools":{"m_data":{}},)"
                    R"("Dates":{"m_data":{}},"Durations":{"m_data":{}},"Tags":{"m_set":[]}})");

    // One value of each kind, chosen to be hard to carry over: a fraction that binary cannot hold
    // exactly, quotes and a letter outside ASCII, and a negative duration whose last digit would
    // be lost in a float.
    account.Ints().Set("MGP_LevelIndex", 12);
    account.Floats().Set("f", 0.1f);
    account.Strings().Set("AvatarName", "Zoë \"Z\"");
    account.Bools().Set("b", true);
    account.Dates().Set("d", engine::DateTime::Utc(2026, 3, 1, 12));
    account.Durations().Set("t", engine::TimeSpan{-900'000'000'001});
    account.Tags().Set("vip", true);
    EXPECT_TRUE(account.TrySerialize(json));

    TestAccount read(service, service.clock, "GameAccount");
    EXPECT_TRUE(read.TryDeserialize(json));
    EXPECT_EQ(read.links, 1);
    // Nothing, a text that breaks off, a null and a value of the wrong type are all refused. Only
    // three of the four log an error.
    for (const char* noAccount : {"", "{\"Ints\":", "null", R"({"Ints":{"m_data":{"a":"b"}}})"}) {
        EXPECT_FALSE(read.TryDeserialize(noAccount)) << noAccount;
    }
    EXPECT_EQ(log.errors.size(), 3u);
    // A refused text leaves the account as it was: no new link, and the values read before are
    // still there.
    EXPECT_EQ(read.links, 1);
    EXPECT_EQ(read.Durations().TryGetValue("t"), engine::TimeSpan{-900'000'000'001});
    std::string again;
    read.TrySerialize(again);
    EXPECT_EQ(again, json);
}

TEST(GameAccount, TellsOfItsSaves) {
    engine::MainLoop loop;
    SlowAccountService service;
    const auto account = std::make_shared<TestAccount>(service, service.clock, "GameAccount");
    service.Follow(*account);
    service.SetActiveAccount(account);
    // Taking the account away raises no event, and the account can still save afterwards because
    // the test holds it.
    service.SetActiveAccount(nullptr);
    const auto saved = account->SaveEverywhere();
    while (!saved.IsCompleted()) loop.Pass();
    // SaveEverywhere includes the remote save, which this service lets fail. StartingSave and
    // SaveCompleted are raised nevertheless.
    EXPECT_FALSE(saved.Result());
    EXPECT_THAT(service.events, ElementsAre("active GameAccount", "starting", "save GameAccount", "completed after 00:00:02"));
}

TEST(GameAccount, AListenersErrorKeepsNoOtherListenerOnTheFormerAccount) {
    const LogLines log;
    SlowAccountService service;
    struct Broken : engine::Living {
        void OnChanged(TestAccount&) { throw engine::Error("broken"); }
    } broken;
    // Removed and added again so that the listener that throws comes first. In the other order the
    // service would be told even if the error stopped the rest.
    service.ActiveGameAccountChanged.Remove(&service, &SlowAccountService::OnChanged);
    service.ActiveGameAccountChanged.Add(&broken, &Broken::OnChanged);
    service.ActiveGameAccountChanged.Add(&service, &SlowAccountService::OnChanged);
    EXPECT_NO_THROW(service.SetActiveAccount(std::make_shared<TestAccount>(service, service.clock, "GameAccount")));
    EXPECT_THAT(service.events, ElementsAre("active GameAccount"));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("broken")));
}

}  // namespace
}  // namespace foundation
