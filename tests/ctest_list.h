#pragma once

#include <filesystem>
#include <fmt/core.h>
#include <gtest/gtest.h>

#include "engine/platform/files.h"

// What `tests --list-for-ctest` prints: the tests in ctest's own language. To start a process takes longer than a quick test does, and
// nearly as long as the game's start, the memory checker's part above all. So the tests of a suite share one, but of those that take long
// only a few do: they are spread over the cores.
namespace ctest_list {

constexpr int k_longTestsAtOnce = 4;

inline bool TakesLong(const testing::TestSuite& suite) {
    const testing::TestInfo& test = *suite.GetTestInfo(0);
    if (test.value_param()) return true;  // many players, or many levels
    constexpr const char* k_startTheGame[] = {"Journey", "GameOnDevice", "sweepstakes_fixture.h"};
    const std::string source = engine::ReadFile(test.file()).value_or("");
    return std::ranges::any_of(k_startTheGame, [&](const char* word) { return source.find(word) != source.npos; });
}

inline void Print(const std::string& program) {
    const std::string folder = std::filesystem::current_path().string();
    const auto add = [&](const std::string& name, const std::string& filter) {
        fmt::print("add_test([==[{}]==] [==[{}]==] [==[--gtest_filter={}]==])\n", name, program, filter);
        fmt::print("set_tests_properties([==[{}]==] PROPERTIES TIMEOUT 900 WORKING_DIRECTORY [==[{}]==])\n", name, folder);
    };
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    // Those with parameters come last in the program and take longest: ctest begins with them.
    for (int number = all.total_test_suite_count() - 1; number >= 0; --number) {
        const testing::TestSuite& suite = *all.GetTestSuite(number);
        const int count = suite.total_test_count(), atOnce = TakesLong(suite) ? k_longTestsAtOnce : count;
        for (int first = 0; first < count; first += atOnce) {
            std::string filter;
            for (int each = first; each < std::min(first + atOnce, count); ++each)
                filter += fmt::format("{}.{}:", suite.name(), suite.GetTestInfo(each)->name());
            add(count > atOnce ? fmt::format("{}.{}", suite.name(), first / atOnce + 1) : suite.name(), filter);
        }
    }
}

}  // namespace ctest_list
