#include <gtest/gtest.h>

#include "../match_scene/game_on_device.h"
#include "bootstrap/prerequisite_package_provider_service.h"

namespace bootstrap {
namespace {

TEST(PrerequisitePackageProvider, KnowsThePlayerAsTheyAreNow) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    PrerequisitePackageProviderService& provider = *game.Level().prerequisitePackageProviderService;
    const framework::PrerequisitePackage& package = provider.DefaultPackage();
    EXPECT_EQ(package.GetInt("MatchGameLevel"), 1);
    EXPECT_EQ(package.GetBool("Spender"), false);
    EXPECT_FALSE(package.Get<engine::DateTime>("TimeOfLastPurchase"));
    EXPECT_EQ(package.Get<account::GameAccount*>("GameAccount"), &game.Account());

    game.Account().Inventory().SetQuantity(account::InventoryTypeEnum::Dice, 7, {});
    EXPECT_NE(package.GetInt("InventoryDice"), 7);
    provider.DefaultPackage();
    EXPECT_EQ(package.GetInt("InventoryDice"), 7);
}

}  // namespace
}  // namespace bootstrap
