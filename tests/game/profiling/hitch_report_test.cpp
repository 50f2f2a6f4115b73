#include "board_accounts.h"
#include "engine/input/input.h"
#include "game/analytics/analytics_journey.h"
#include "game/framework/game_transition_service.h"
#include "game/profiling/game_hitch_tracking_service.h"
#include "rules/analytics/sessions/session_model.h"
#include "test_files.h"

namespace profiling {
namespace {

class HitchReport : public AnalyticsJourney {
protected:
    void Start(const std::string& accessCode) {
        AnalyticsJourney::Start();
        Game().Engine().GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{
            {"BuildData.json", R"({"Type": "BuildData", "Data": {"GMEnvironment": "Development", "StoreVendor": "GooglePlay",
                "ApplicationVersion": "1.0.0", "HitchReportCode": ")" +
                                   accessCode + R"("}})"}}));
        ASSERT_TRUE(Game().WaitForLevel());
    }

    void TypeCode(std::string_view code) {
        for (const auto kind : {engine::InputKind::KeyDown, engine::InputKind::KeyUp}) {
            Game().Engine().GetInput().Send({.kind = kind, .number = 'p'});
            Wait(3);
        }
        for (const char key : code) ASSERT_TRUE(Tap(std::string(1, key)));
    }
};

TEST_F(HitchReport, TellsWhoeverKnowsTheCodeOfALevelsHitch) {
    Start("314159");
    SkipBoardIntroductions(Account());
    Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
    Account().Facet<analytics::GameAccountSessionModel>().SetProfileSamplingRate(1);
    Forget();
    Game().Engine().RunFrame(0.3f);
    Game().ReachObjectives();
    ASSERT_TRUE(Tap("LevelWonPopupDismissed"));
    ASSERT_TRUE(FinishTurn());
    EXPECT_THAT(Sent({"performance"}), testing::ElementsAre("performance"));
    EXPECT_TRUE(Says("performance", R"("context": "PostMatch_Level_001", "recent_match_hitches_m": 1, "total_match_hitches_m": 1)"));

    ASSERT_NO_FATAL_FAILURE(TypeCode("314158"));
    EXPECT_FALSE(Sees("Match_Cumulative"));
    Wait(9);  // until the keypad has closed by itself
    ASSERT_NO_FATAL_FAILURE(TypeCode("314159"));
    ASSERT_TRUE(Until([&] { return Sees("Match_Level_001") && Sees("Match_Cumulative") && Sees("Meta_Level"); }));
    EXPECT_TRUE(Sees("Medium: 1 ("));
    Wait(0.5f);
    SavePicture("HitchReport");

    ASSERT_TRUE(Tap("Close"));
    EXPECT_TRUE(Until([&] { return !Sees("Match_Cumulative"); }, 5));
    ASSERT_NO_FATAL_FAILURE(TypeCode("314159"));
    EXPECT_TRUE(Until([&] { return Sees("Match_Cumulative"); }, 5)) << "the code opens it again";
}

}  // namespace
}  // namespace profiling
