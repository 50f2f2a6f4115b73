#include "game/debug/provider_modifiers.h"

#include <climits>

#include "event_journey.h"
#include "rules/account/lives/player_lives_service.h"
#include "services/events/content/built_in_proxies.h"

namespace debug {
namespace {

using account::InventoryTypeEnum;

using DebugJourneyOfValues = EventJourney;

TEST_F(DebugJourneyOfValues, ATesterChangesWhatThePlayerOwns) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    account::GameAccountInventory& inventory = Account().Inventory();

    DebugInventoryTypeIntProviderModifier dice(inventory, InventoryTypeEnum::Dice);
    Game().Set(InventoryTypeEnum::Dice, 3);
    dice.ModifyQuantity(-8);
    EXPECT_EQ(dice.GetQuantity(), -5);

    DebugInventoryTypeIntProviderModifier boost(inventory, InventoryTypeEnum::PreGameBoostAreaBomb);
    const auto maximum = inventory.TryGetMaximumPermittedAmount(InventoryTypeEnum::PreGameBoostAreaBomb);
    boost.ModifyQuantity(INT_MAX);
    EXPECT_EQ(boost.GetQuantity(), maximum.value_or(INT_MAX));

    DebugInventoryTypeDateTimeProviderModifier endless(inventory, InventoryTypeEnum::Lives);
    EXPECT_EQ(endless.GetQuantity(), engine::DateTime());
    DebugLivesProviderModifier lives(inventory, Service<account::PlayerLivesService>());
    Game().Set(InventoryTypeEnum::Lives, 4);
    lives.ModifyQuantity(-3);
    EXPECT_EQ(lives.GetQuantity(), 1);
    lives.ModifyQuantity(2);
    EXPECT_EQ(lives.GetQuantity(), 3);
    lives.ModifyQuantity(INT_MAX - 3);
    EXPECT_EQ(lives.GetQuantity(), INT_MAX);
    lives.ModifyQuantity(3 - INT_MAX);
    EXPECT_EQ(lives.GetQuantity(), 3);
    Game().Set(InventoryTypeEnum::Lives, 1000);
    lives.ModifyQuantity(-2000);
    Wait(1);
    EXPECT_EQ(lives.GetQuantity(), 0) << "the next life must take its usual time";
    Game().Set(InventoryTypeEnum::Lives, 3);
    endless.ModifyQuantity(3600);
    EXPECT_GT(endless.GetQuantity(), engine::DateTime());
    lives.ModifyQuantity(INT_MIN);
    EXPECT_EQ(lives.GetQuantity(), 3) << "while they are without end, none is spent";
}

TEST_F(DebugJourneyOfValues, ATesterChangesWhatAnEventHasCollected) {
    GoToNextMonday();
    server.StartCalendar();
    StartOnBoard();
    ASSERT_TRUE(WaitForEvents());
    for (const auto& [id, event] : Events().GetAllEvents()) {
        const auto proxy = event->GetComponentProxyByType<events::ComponentProxyCollectableItems>();
        if (!proxy || proxy->CollectableItemsIds().empty()) continue;
        DebugEventQuantityProviderModifier item(*event, *proxy->CollectableItemsIds().begin());
        item.ModifyQuantity(-INT_MAX);
        item.ModifyQuantity(7);
        EXPECT_EQ(item.GetQuantity(), 7);
        item.ModifyQuantity(-2);
        EXPECT_EQ(item.GetQuantity(), 5);
        item.ModifyQuantity(INT_MIN);
        EXPECT_EQ(item.GetQuantity(), 0);
        EXPECT_EQ(DebugEventQuantityProviderModifier(*event, "nothing of it").GetQuantity(), INT_MIN);
        return;
    }
    FAIL() << "No event collects anything";
}

}  // namespace
}  // namespace debug
