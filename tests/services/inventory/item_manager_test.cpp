/*
 * Runs the item manager on top of the offline provider, with its files in a temporary folder and
 * its default catalog given as text. Start builds a new manager over the same files, so calling it
 * again stands for the next run of the game, and what the second one knows has come from disk.
 * Time moves when a test advances the fake clock and then passes the main loop, which is what
 * makes accumulating items grow. Changes are gathered by a listener, pending transactions are read
 * from the state as JSON. The merge test at the end needs none of this and compares plain states.
 */
#include "services/inventory/item_manager.h"

#include <fstream>
#include <future>
#include <gmock/gmock.h>
#include <sys/stat.h>

#include "engine/base/main_loop.h"
#include "fake_clock.h"
#include "own_process.h"
#include "services/backend/backend_client.h"
#include "services/inventory/offline_inventory_provider.h"
#include "temp_folder.h"

namespace inventory {
namespace {

using foundation::Json;
using testing::ElementsAre;
using testing::IsEmpty;

class Items : public testing::Test {
protected:
    // Writes each change as "ID before>after", for example "Dice 8>6". The amount after the change
    // is read from the item during the call, so it relies on the event being raised once the new
    // quantity is in place.
    struct Changes : engine::Living {
        void On(ItemInstance& item, int before) { heard.push_back(fmt::format("{} {}>{}", item.DefinitionID, before, item.Quantity())); }
        std::vector<std::string> heard;
    };

    // Dice have both bounds, Gems have none, Coins have no allocation and so start at 0, and
    // Energy grows by one in 30 minutes up to 5. The numbers expected in the tests below all
    // follow from these four definitions.
    Items() {
        resources.stated["Inventory/catalog.data"] = R"({"DefinitionList": [
            {"ID": "Dice", "InitialAllocation": 8, "Modules": [{"Type": "Min", "Value": 0}, {"Type": "Max", "Value": 10}]},
            {"ID": "Gems", "InitialAllocation": 3}, {"ID": "Coins"},
            {"ID": "Energy", "InitialAllocation": 2, "Modules": [{"Type": "Max", "Value": 5}, {"Type": "Accumulation", "Rate": 30}]}]})";
    }

    // The listener is attached before ReloadData, so that a change raised while loading would be
    // heard as well. Emplacing destroys the manager of the previous run before the new one is
    // registered and loads.
    void Start(const std::string& playerId = "p1") {
        manager.emplace(std::make_unique<OfflineInventoryProvider>(playerId, files, resources), true, clock);
        foundation::ServiceManager::Add(*manager);
        manager->InventoryChanged.Add(&changes, &Changes::On);
        manager->ReloadData();
    }
    int Count(std::string_view id) { return engine::Maybe(manager->FetchInstanceMatchingDefinition(id).get())->Quantity(); }
    std::string Pending() { return Json::Serialize(manager->GetInventoryState()->Transactions); }
    // Jumps the clock in one step and passes the loop once, so growth that fell due several times
    // within the jump has to be caught up in that single pass.
    void PassMinutes(double minutes) {
        clock.Advance(engine::TimeSpan::Minutes(minutes));
        loop.Pass();
    }

    // The order of these members matters. The file system needs the folder's path, and since
    // destruction runs backwards the manager goes first, while the listener, files, texts and
    // clock it was given still exist.
    engine::MainLoop loop;
    FakeClock clock;
    const TempFolder folder;
    foundation::UnencryptedFileSystem files{folder.Path()};
    BuiltInTexts resources;
    Changes changes;
    std::optional<ItemManager> manager;
};

// Three Dice are taken under the first id and 8 - 3 = 5 are found under "p1", so the inventory
// follows the player to the new id and leaves no file behind at the old place. Starting twice as
// "p1" shows that the allocation isn't given again. Coins add no transaction, since there was
// nothing to give.
TEST_F(Items, ANewPlayerGetsTheAllocationOnceAndKeepsItWithTheirId) {
    Start("");
    EXPECT_THAT(manager->TryRemoveItem("Dice", 3), IsEmpty());
    Start("p1");
    Start("p1");
    EXPECT_EQ(Count("Dice"), 5);
    EXPECT_EQ(Count("Coins"), 0);
    EXPECT_EQ(Pending(), R"([{"+":{"Dice":8},"-":{}},{"+":{"Gems":3},"-":{}},{"+":{"Energy":2},"-":{}},{"+":{},"-":{"Dice":3}}])");
    EXPECT_FALSE(files.FileExists("inventory.data"));
}

TEST_F(Items, TransactionsAreNettedThenValidatedThenLimited) {
    struct Case {
        InventoryTransactionBuilder::Table give, take;
        std::vector<std::string> errors, changes;
    };
    // Giving 30 Dice and taking 32 nets to -2, which passes although 30 alone would break the
    // maximum. A net of zero is still reported and recorded. Gems have no minimum module, so
    // taking 10 of 3 stops at 0 without an error, and adding to INT_MAX stops there instead of
    // overflowing. Taking a Coin from none changes nothing and records nothing. One refused item
    // refuses the whole transaction: the Coin given beside too many Dice doesn't arrive.
    const Case cases[] = {
        {{{"Coins", 5}}, {{"Dice", 2}}, {}, {"Dice 8>6", "Coins 0>5"}},
        {{{"Dice", 30}}, {{"Dice", 32}}, {}, {"Dice 8>6"}},
        {{{"Dice", 5}}, {{"Dice", 5}}, {}, {"Dice 8>8"}},
        {{}, {{"Gems", 10}}, {}, {"Gems 3>0"}},
        {{{"Gems", -10}}, {}, {}, {"Gems 3>0"}},
        {{}, {{"Coins", 1}}, {}, {}},
        {{{"Gems", INT_MAX}}, {}, {}, {"Gems 3>2147483647"}},
        {{{"Dice", 5}, {"Coins", 1}},
         {},
         {"Error changing Dice amount: Player has 8 of this item and adding 5 would exceed maximum allowed value of 10"},
         {}},
        {{{"Hats", 1}},
         {{"Dice", 9}},
         {"Error changing Dice amount: Player has 8 of this item and taking 9 would make it fall behind minimum allowed value of 0",
          "Item Hats is undefined"},
         {}},
    };
    for (int i = 0; const Case& c : cases) {
        SCOPED_TRACE(++i);
        // An id of its own makes each case begin with a new player's 8 Dice and 3 Gems.
        Start("p" + std::to_string(i));
        changes.heard.clear();
        InventoryTransactionBuilder transaction = manager->NewTransaction();
        transaction.giveTable = c.give;
        transaction.takeTable = c.take;
        EXPECT_EQ(transaction.TryPerform(), c.errors);
        // A transaction can be performed once, and a refused attempt uses it up as well.
        EXPECT_THAT(transaction.TryPerform(), ElementsAre("Transaction has already been executed or was created improperly"));
        EXPECT_EQ(changes.heard, c.changes);
        // Three transactions are there from the start, for the allocations of Dice, Gems and
        // Energy. One more is added just when a change was heard.
        EXPECT_EQ(manager->GetInventoryState()->Transactions.size(), c.changes.empty() ? 3u : 4u);
    }
}

// The 4 Dice above the maximum are removed by a recorded transaction, 14 - 4 = 10, so the
// correction is pending like any other change. Gems and Energy stand in the file without a
// quantity; being there is enough to get no allocation, otherwise they would show up among the
// pending ones. An item that the catalog doesn't define keeps its amount.
TEST_F(Items, AStoredQuantityIsBroughtWithinItsBounds) {
    files.SaveFile("p1/inventory.data", R"({"ItemList": [{"DefinitionID": "Dice", "Quantity": 14, "ID": 7}, {"DefinitionID": "Gems"},
        {"DefinitionID": "Energy"}, {"DefinitionID": "Forgotten", "Quantity": 99}]})");
    Start();
    EXPECT_EQ(manager->FetchInstance(7)->Quantity(), 10);
    EXPECT_EQ(Count("Forgotten"), 99);
    EXPECT_EQ(Pending(), R"([{"+":{},"-":{"Dice":4}}])");
}

TEST_F(Items, ABrokenCatalogBlocksUntilOneLoads) {
    // The three cases are a module type that occurs twice, a type that isn't known, and JSON that
    // breaks off. The player's own catalog file takes precedence over the built-in text, and a
    // broken one isn't silently replaced by it: fetching throws until the reset.
    for (const char* modules : {R"([{"Type": "Accumulation"}, {"Type": "Accumulation"}])", R"([{"Type": "Undefined"}])", "[{"}) {
        files.SaveFile("p1/catalog.data", fmt::format(R"({{"DefinitionList": [{{"ID": "Dice", "Modules": {}}}]}})", modules));
        Start();
        EXPECT_THROW(manager->FetchDefinition("Dice"), InventoryTamperedException) << modules;
        manager->ResetCatalogToDefault();
        manager->ReloadInventory();
        EXPECT_EQ(Count("Dice"), 8);
    }
}

TEST_F(Items, OutliveAnEndInTheMiddleOfASave) {
    InventoryState state;
    const ItemInstancePtr dice = state.Add("Dice");
    for (int saves = 1; saves <= 9; ++saves) {
        RunInOwnProcess([&] {
            foundation::StagedFileSystem staged(folder.Path());
            // The quantity itself is the loop counter. With saves = 3 the child process stores 1,
            // 2 and 3 and is then killed.
            for (dice->RawQuantity = 1; dice->RawQuantity <= saves; ++dice->RawQuantity) {
                OfflineInventoryProvider::SaveInventoryUninitialised(state, "p1", staged);
            }
            // SIGKILL can't be caught and runs no destructors, so nothing gets a chance to finish
            // a write on the way out. The last save must be found nevertheless.
            raise(SIGKILL);
        });
        Start();
        EXPECT_EQ(Count("Dice"), saves);
    }
    // What may be left of a save when the battery dies before it has reached the device's storage.
    for (const char* rest : {"", R"({"ItemList": [{"Quan)", "[1, 2]"}) {
        // A ".new" file that can't be read must not hide the inventory.data beside it, which holds
        // the 9 of the last round.
        files.SaveFile("p1/inventory.data.new", rest);
        Start();
        EXPECT_EQ(Count("Dice"), 9) << rest;
    }
    // This time the ".new" file is readable. Deleting has to remove it too, or the next load would
    // take it for the player's inventory and give no allocation.
    files.SaveFile("p1/inventory.data.new", Json::Serialize(state));
    OfflineInventoryProvider::DeleteInventoryStateUninitialised("p1", files);
    Start();
    EXPECT_EQ(Count("Dice"), 8);  // the number that the catalog gives to new players
}

// Just after an installation the device may take seconds to write a file.
TEST_F(Items, AreReadWhileTheDeviceIsBusyWithThem) {
    const std::string pipe = folder.Path() + "/pipe";  // a pipe can't be opened until somebody writes into it
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    foundation::StagedFileSystem staged(folder.Path());
    // This replacement gets stuck on the pipe and stays ahead of the save that follows.
    staged.ReplaceFileLater("pipe", "gone");
    std::promise<void> loaded;
    // The helper opens the pipe as soon as the load has finished, or after 60 seconds if it
    // hasn't. A load that waits for the stuck write therefore ends in a failed expectation instead
    // of hanging the test.
    auto hadToWait = std::async(std::launch::async, [&, isLoaded = loaded.get_future()] {
        const bool isLate = isLoaded.wait_for(std::chrono::seconds(60)) != std::future_status::ready;
        std::ofstream(pipe) << "";
        return isLate;
    });
    InventoryState state;
    state.Add("Dice")->RawQuantity = 4;
    // The save is queued behind the stuck one, so the 4 can't have been written by then and must
    // be read from what is still waiting.
    OfflineInventoryProvider::SaveInventoryUninitialised(state, "p1", staged);
    const InventoryStatePtr read = OfflineInventoryProvider("p1", staged, resources).LoadInventory().Result();
    loaded.set_value();
    EXPECT_FALSE(hadToWait.get());
    EXPECT_EQ(read->Find("Dice")->RawQuantity, 4);
}

// The last id would resolve to the single folder "b", but it is refused all the same: what counts
// is the text of the id, not where the path leads.
TEST_F(Items, APlayersIdIsOneFolder) {
    for (const char* id : {"a/b", "..", "a/../b"}) {
        EXPECT_THROW(OfflineInventoryProvider::SaveInventoryUninitialised({}, id, files), engine::Error) << id;
    }
}

TEST_F(Items, AnItemGrowsAndKeepsItsProgressWhenItIsSpent) {
    Start();
    ItemInstance& energy = *manager->FetchInstanceMatchingDefinition("Energy");
    const auto minutesLeft = [&] {
        return energy.ItemDefinition()->Accumulation()->TimeToNextIncrement(energy).value().TotalSeconds() / 60;
    };
    // After 30 and 30 minutes Energy has gone from 2 to 4, and 10 minutes of the next step have
    // passed. Spending one keeps them, so 20 are left. That the list holds just the two steps also
    // shows that loading itself raises no change.
    for (const int minutes : {30, 30, 10}) PassMinutes(minutes);
    EXPECT_THAT(changes.heard, ElementsAre("Energy 2>3", "Energy 3>4"));
    EXPECT_THAT(manager->TryRemoveItem("Energy", 1), IsEmpty());
    EXPECT_EQ(std::pair(Count("Energy"), minutesLeft()), std::pair(3, 20.0));

    // 200 minutes would be enough for more than two steps, but 5 is the maximum. No progress is
    // gathered while the item is full, so after spending one the whole 30 minutes lie ahead.
    PassMinutes(200);
    EXPECT_EQ(Count("Energy"), 5);
    EXPECT_THAT(manager->TryRemoveItem("Energy", 1), IsEmpty());
    EXPECT_EQ(std::pair(Count("Energy"), minutesLeft()), std::pair(4, 30.0));

    // Going back takes nothing away, and the wait begins anew from the earlier time. The next step
    // comes after 30 minutes rather than after 630.
    PassMinutes(-600);  // the player sets the clock back
    EXPECT_EQ(Count("Energy"), 4);
    PassMinutes(30);
    EXPECT_EQ(Count("Energy"), 5);
}

// If the wait begun by the first load went on beside the new one, a second change would be heard
// after the same 30 minutes.
TEST_F(Items, AReloadEndsTheEarlierWaits) {
    Start();
    manager->ReloadData();
    PassMinutes(30);
    EXPECT_THAT(changes.heard, ElementsAre("Energy 2>3"));
}

TEST(InventoryMerge, ReplaysWhatIsPendingWithDebts) {
    struct Case {
        const char* pending;
        bool preventTransactions;
        const char* result;
    };
    // Amounts may go below zero during the replay and are limited at the end: 3 - 5 + 4 = 2, where
    // stopping at 0 in between would give 4. Dice take the second state's timer when a pending
    // transaction touches them and keep the first state's 100 otherwise. With transactions
    // prevented the amounts stay as they were, yet the Dice still get timer 200 and Coins an entry
    // of 0.
    const Case cases[] = {
        {R"([{"-": {"Dice": 5}}, {"+": {"Dice": 4}}])", false, "Dice 2 timer 200"},
        {R"([{"-": {"Coins": 10}}, {"+": {"Coins": 15}}])", false, "Dice 3 timer 100, Coins 5"},
        {R"([{"-": {"Dice": 9}}])", false, "Dice 0 timer 200"},
        {R"([{"-": {"Dice": 1, "Gems": 1}}, {"+": {"Coins": 15, "Gems": 4}}])", true, "Dice 3 timer 200, Coins 0"},
    };
    // The pending list is put into the text before the timer, the reverse of the parameters'
    // order. Doubled braces are literal ones for fmt.
    const auto state = [](int timer, const char* pending) {
        return Json::Deserialize<InventoryState>(fmt::format(R"({{"Transactions": {}, "ItemList": [{{"DefinitionID": "Dice", "Quantity": 3,
            "modulesMeta": [{{"Type": "Accumulation", "TimerStartTimestamp": {}}}]}}]}})",
                                                             pending, timer));
    };
    for (const Case& c : cases) {
        const MergeResult merged = Merge(state(100, "[]"), state(200, c.pending), {}, c.preventTransactions);
        std::vector<std::string> items;
        for (const auto& item : merged.state->ItemList) {
            const auto timer = item->GetModuleMeta<AccumulationMetaData>(false);
            items.push_back(fmt::format("{} {}{}", item->DefinitionID, item->RawQuantity,
                                        timer ? fmt::format(" timer {}", timer->TimerStartTimestamp) : ""));
        }
        EXPECT_EQ(engine::Join(items, ", "), c.result);
        EXPECT_TRUE(merged.changed);
        // The merged state has nothing pending any more, so merging it again can't replay the same
        // transactions twice.
        EXPECT_THAT(merged.state->Transactions, IsEmpty());
    }
}

}  // namespace
}  // namespace inventory
