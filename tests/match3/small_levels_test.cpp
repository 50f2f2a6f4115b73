// What is peculiar to each piece and each blocker, shown on boards that are just large enough.
#include <gmock/gmock.h>

#include "log_lines.h"
#include "match3/match_game.h"
#include "match3/small_level.h"

namespace match3 {
namespace {

class SmallLevelsTest : public testing::TestWithParam<const char*> {};

TEST_P(SmallLevelsTest, EndAsExpected) {
    const test::GameContent content;
    for (const test::SmallLevel& small : test::ReadSmallLevels(GetParam())) {
        SCOPED_TRACE(small.name);
        LogLines log;
        const LevelData level = test::MakeLevel(small);
        HeadlessMatch match(*content, level, {.autoplay = false});
        EXPECT_NO_THROW(test::Play(match, small.commands));
        EXPECT_EQ(test::DrawBoard(match.Session().Grid(), false), small.expected);
        if (!small.under.empty()) EXPECT_EQ(test::DrawBoard(match.Session().Grid(), true), small.expectedUnder);
        EXPECT_THAT(log.errors, testing::IsEmpty());  // an error here is mostly a state machine that was left without a state
    }
}

INSTANTIATE_TEST_SUITE_P(Tables, SmallLevelsTest, testing::Values("small_blockers.json"));

}  // namespace
}  // namespace match3
