#include "engine/app/folders.h"
#include "engine/platform/files.h"
#include "journey.h"
#include "services/backend/game_manager_service.h"

namespace inventory {
namespace {

using enum account::InventoryTypeEnum;

class InventoryJourney : public Journey {
protected:
    std::string Player() { return Service<backend::GameManagerService>().Id(); }
    int OnServer(std::string_view id) {
        const auto row = server.Db().First("SELECT items FROM inventories WHERE player = ?", {Player()});
        const engine::Value items = row ? row->Json("items") : engine::Value::Array();
        for (const engine::Value& item : items.AsArray()) {
            if (item.Find("item-id")->AsText() == id) return static_cast<int>(item.Find("quantity")->AsInteger());
        }
        return -1;
    }
    testing::AssertionResult UntilServerAgrees() {
        Account().SaveEverywhere();
        return Until([&] { return OnServer("Money") == Game().Count(Money) && OnServer("Lives") == Game().Count(Lives); });
    }
    void WinLevel() {
        ASSERT_TRUE(Game().WaitForLevel());
        Game().ReachObjectives();
        ASSERT_TRUE(Tap("LevelWonPopupDismissed"));
    }
    void Restart(bool isOnline) {
        setup.isOnline = isOnline;
        Start();
        ASSERT_TRUE(Game().WaitForLevel());
    }
};

TEST_F(InventoryJourney, WhatIsWonOfflineReachesTheServerDespiteAGarbledFile) {
    Restart(true);
    ASSERT_TRUE(Until([&] { return OnServer("Lives") == 5; }));  // the number that the catalog gives to new players
    const std::string file = Game().Engine().GetFolders().PersistentData() + "/" + Player() + "/inventory.data";

    Restart(false);
    WinLevel();
    const int coins = Game().Count(Money);
    ASSERT_GT(coins, 0);
    EXPECT_EQ(OnServer("Money"), 0);

    SwitchOff();
    ASSERT_TRUE(engine::ReadFile(file));
    engine::WriteFile(file, engine::ReadFile(file)->substr(0, 100));
    Restart(true);
    EXPECT_EQ(Game().Count(Money), coins);
    EXPECT_TRUE(UntilServerAgrees());
}

TEST_F(InventoryJourney, ARemoteSettingChangesThePriceOfPlayingOn) {
    server.Content().Put("settings/PlayOn.json", R"({"type": "kq.playon-settings-model.v1", "payload": {"Priority": 1,
        "LevelEasingLevelAttemptsTrigger": 9, "JsonTransactionSettings": [{"TransactionCost": {"InventoryType": "Money", "Amount": 123},
            "TransactionItems": [{"Type": "Quorvel.Game.JsonExtraMovesItem", "Amount": 7}]}]}})");
    Restart(true);
    Wait(5);  // until the new catalog is fetched; it takes effect at the next start
    Restart(true);
    Game().Set(Money, 200);
    Game().UseUpMoves();
    ASSERT_TRUE(Until([&] { return Sees("123"); }));
    ASSERT_TRUE(Tap("PurchasedButtonPressed"));
    ASSERT_TRUE(Game().WaitForLevel());
    EXPECT_EQ(Game().Count(Money), 77);
    EXPECT_EQ(Game().Level().sessionService->Session().Moves(), 7);
}

}  // namespace
}  // namespace inventory
