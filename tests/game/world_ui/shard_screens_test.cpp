#include <gmock/gmock.h>

#include "board_journey.h"
#include "engine/assets/assets.h"
#include "engine/scene/template.h"
#include "game/world_ui/shards/reward_card_info_popup.h"
#include "kit/debug/debug_menu_page.h"
#include "rules/account/shards/shard_system_service.h"

namespace {

using ShardScreens = BoardJourney;

TEST_F(ShardScreens, MoreInfoOpensNothingButAPage) {
    const auto refusals = [this] { return std::ranges::count_if(log.warnings, testing::Matches(testing::HasSubstr("for a browser"))); };
    const std::pair<const char*, int> cases[] = {{"https://pages.example/shards", 0}, {"file:///bin/sh", 1}, {"--help; reboot", 1}};
    StartOnBoard();
    for (const auto& [address, expectedRefusals] : cases) {
        SCOPED_TRACE(address);
        server.Content().Put(
            "settings/Shards.json",
            std::string(R"({"type": "kq.gmc-shard-system-settings-model.v1", "payload": {"Priority": 1, "m_moreInfoURL": ")") + address +
                "\"}}");
        Start();
        ASSERT_TRUE(FinishTurn());
        ASSERT_TRUE(Until([&] { return World().shardsService->ShardSystemSettingsProvider().GetSettings().MoreInfoURL == address; }));

        log.warnings.clear();
        world::WorldSceneMono::Instance()->GetFlowStack().Push(World().life->New<world_ui::FSRewardCardInfoPopup>(World()));
        ASSERT_TRUE(Tap("MoreInfo"));
        Wait(0.2f);
        EXPECT_EQ(refusals(), expectedRefusals);
        ASSERT_TRUE(FinishTurn());
    }
}

TEST_F(ShardScreens, ATesterDrawsFromADeckAndRefillsIt) {
    StartOnBoard();
    engine::Engine& engine = Game().Engine();
    engine::SceneObject& page = engine.GetStage().Create(*engine.GetAssets().Load<engine::Template>("Debug/Pages/RewardCards"),
                                                         engine.GetStage().Find<framework::AppMono>()->Object().FindChild("Cover").Get());
    page.SetActive(true);
    page.Find<debug::DebugMenuPage>()->OnPageOpened();
    constexpr const char* k_noneDrawn = "Discarded Cards:\n{\n}";
    EXPECT_TRUE(Sees(k_noneDrawn));

    ASSERT_TRUE(Tap("DrawCard"));
    ASSERT_TRUE(Until([&] { return !Sees(k_noneDrawn); }));
    EXPECT_EQ(Account().ShardsSystem().ShardInventory().Shards().size(), 1u);
    ASSERT_TRUE(Tap("RefillDeck"));
    EXPECT_TRUE(Until([&] { return Sees(k_noneDrawn); }));
}

}  // namespace
