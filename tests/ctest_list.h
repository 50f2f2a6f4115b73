#pragma once

#include <filesystem>
#include <fmt/core.h>
#include <gtest/gtest.h>

#include "engine/platform/files.h"

// What `tests --list-for-ctest` prints: the tests in ctest's own language. To start a process takes longer than a quick test does, so
// the quick ones of a suite share one. Those that take long are spread over the cores.
namespace ctest_list {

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
        const std::string name = suite.name();
        if (!TakesLong(suite)) {
            add(name, name + ".*");
            continue;
        }
        for (int each = 0; each < suite.total_test_count(); ++each) {
            const std::string test = name + "." + suite.GetTestInfo(each)->name();
            add(test, test);
        }
    }
}

}  // namespace ctest_list
