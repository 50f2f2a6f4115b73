#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/assets/check.h"
#include "log_lines.h"
#include "test_engine.h"

namespace engine {
namespace {

TEST(Assets, AllOfTheGameAreSound) {
    LogLines log;
    Engine game({.assetFolder = "assets", .dataFolder = testing::TempDir() + "assets_test", .isOffscreen = true, .isSilent = true});
    EXPECT_THAT(CheckAssets(game), testing::IsEmpty());
}

TEST(Assets, TheCheckTellsWhatIsWrong) {
    LogLines log;
    TestEngine engine(
        {{"Good.json", R"({"Level": 1})"}, {"Bad.json", R"({"Type": "Clip", "Data": {"Length": 0}})"}, {"Worse.svg", "<svg"}});
    EXPECT_THAT(CheckAssets(*engine), testing::ElementsAre(testing::HasSubstr("Bad.json"), testing::HasSubstr("Worse")));
}

}  // namespace
}  // namespace engine
