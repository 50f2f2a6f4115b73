/*
 * Checks that CommandLine throws engine::Error for words it can't use, and otherwise yields the
 * options they stand for.
 */
#include "app/command_line.h"

#include <gtest/gtest.h>

namespace bootstrap {
namespace {

TEST(CommandLine, RefusesWhatMakesNoSense) {
    const std::vector<std::string> cases[] = {{"--size", "0x0"}, {"--size", "-5x10"}, {"--frames", "-1"},
                                              {"--frames", "x"}, {"--seed", "7x"},    {"--tap", "1:2"},
                                              {"--save"},        {"--colour", "red"}, {"--resize", "9:0x10"}};
    // The last word of the case is the message, as in "0x0", to tell which one was accepted.
    for (const auto& words : cases) EXPECT_THROW(CommandLine{words}, engine::Error) << words.back();
    const CommandLine sound({"--size", "540x960", "--frames", "3", "--save", "a.png"});
    EXPECT_EQ(sound.Frames(), 3);
    EXPECT_TRUE(sound.options.isOffscreen);
}

}  // namespace
}  // namespace bootstrap
