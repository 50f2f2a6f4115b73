/*
 * Tests the logging helpers, above all the prefix that names the calling class and method. Roller
 * provides callers of different shapes: a virtual method, a lambda in a template and a coroutine.
 * LogLines collects what is logged, and errors are also expected as exceptions unless the call
 * says otherwise.
 */
#include <gmock/gmock.h>
#include <map>

#include "engine/base/main_loop.h"
#include "engine/base/task.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/prefixed_logger.h"
#include "kit/foundation/rich_text_utils.h"
#include "log_lines.h"

namespace board {

class Roller : public engine::Living {
public:
    // Needs no return statement, because ErrorLog throws when it isn't given a second argument.
    // Neither the return type nor the parameter may show up in the prefix.
    virtual std::vector<int>* Roll(std::string_view message) const { foundation::LogUtils::ErrorLog(message); }
    template <class T>
    static std::string Name() {
        // The prefix must name the method around the lambda, without the lambda itself or the
        // template's argument.
        return [] { return foundation::LogUtils::GetMessagePrefix(); }();
    }
    engine::Task<void> Load() {
        // What follows runs when the loop resumes the task, and still has to be logged under the
        // name Load.
        co_await engine::Yield();
        foundation::LogUtils::WarningLog("late");
    }
};

}  // namespace board

namespace foundation {

using testing::ElementsAre;

TEST(LogUtilsTest, LinesNameTheirCaller) {
    engine::MainLoop loop;
    LogLines lines;
    board::Roller roller;
    EXPECT_THROW(roller.Roll("no dice"), engine::Error);
    const auto loading = roller.Load();
    loop.Pass();
    EXPECT_THAT(lines.errors, ElementsAre("board.Roller::Roll - no dice"));
    EXPECT_THAT(lines.warnings, ElementsAre("board.Roller::Load - late"));
    EXPECT_EQ(board::Roller::Name<std::vector<int>>(), "board.Roller::Name");
}

TEST(LogUtilsTest, AnErrorCanLeaveTheOperationRunning) {
    LogLines lines;
    // With true as the second argument the line is logged, but nothing is thrown.
    LogUtils::ErrorLog("on", true);
    EXPECT_EQ(lines.errors.size(), 1u);
}

TEST(LogUtilsTest, AFailedAssertionIsThrownAndKeptButNotLogged) {
    LogLines lines;
    LogUtils::Assert(true, "fine");
    EXPECT_EQ(LogUtils::LastError(), "");
    EXPECT_THROW(LogUtils::Assert(false, "broken"), engine::Error);
    // The text is kept for LastError, with the caller's prefix before it, while the log stays
    // empty.
    EXPECT_THAT(LogUtils::LastError(), testing::EndsWith(" - broken"));
    EXPECT_TRUE(lines.errors.empty());
}

TEST(LogUtilsTest, ADictionarysEntriesEachFollowASeparator) {
    const std::map<std::string, int> dictionary{{"a", 1}, {"b", 2}};
    // The separator also stands before the first entry, so the result can be put straight after
    // other text.
    EXPECT_EQ(LogUtils::DictionaryToLog(&dictionary, ", ", "="), ", a=1, b=2");
    // The extra parentheses keep the macro from splitting its arguments at the comma in the map's
    // type.
    EXPECT_EQ((LogUtils::DictionaryToLog<std::map<int, int>>(nullptr, ", ", "=")), "null");
}

TEST(RichTextUtilsTest, ColoursAreWrittenWithTheirOpacity) {
    EXPECT_EQ(RichTextUtils::AddRichTextColorToString("Hi", {1, 0, 0, 1}), "<color=#FF0000FF>Hi</color>");
}

TEST(PrefixedLoggerTest, WritesWarningsAndErrorsOnly) {
    LogLines lines;
    PrefixedLogger logger("PromoPlay");
    // Log writes nothing at all, which is why the only lines below are the warning and the error.
    logger.Log("nothing");
    logger.LogWarning("careful");
    EXPECT_THROW(logger.LogError("failed"), engine::Error);
    EXPECT_THAT(lines.warnings, ElementsAre("foundation.PrefixedLogger::LogWarning - PromoPlay: careful"));
    EXPECT_THAT(lines.errors, ElementsAre("foundation.PrefixedLogger::LogError - PromoPlay: failed"));
}

}  // namespace foundation
