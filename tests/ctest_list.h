#pragma once

#include <filesystem>
#include <fmt/ranges.h>
#include <gtest/gtest.h>
#include <map>
#include <string>
#include <vector>

#include "engine/platform/files.h"

// What `tests --list-for-ctest` prints: the tests in ctest's own language. Starting a process takes longer than a quick test does,
// mostly for the memory checker and the game's start. So the quick suites of a folder share one process. Of the tests that take
// long only a few do, so that they are spread over the cores.
namespace ctest_list {

constexpr int k_longTestsAtOnce = 5;

// The suite's source file, as a path from the project's folder.
inline std::filesystem::path FileOf(const testing::TestSuite& suite) {
    const std::string file = suite.GetTestInfo(0)->file();
    return file.substr(file.rfind("/tests/") + 1);
}

inline bool TakesLong(const testing::TestSuite& suite) {
    const testing::TestInfo& test = *suite.GetTestInfo(0);
    if (test.value_param()) return true;  // a test for many players or many levels
    constexpr const char* k_startTheGame[] = {"Journey", "GameOnDevice", "sweepstakes_fixture.h"};
    const std::string source = engine::ReadFile(FileOf(suite)).value();
    return std::ranges::any_of(k_startTheGame, [&](const char* word) { return source.find(word) != source.npos; });
}

inline void Print(const std::string& program) {
    const std::string folder = std::filesystem::current_path().string();
    const auto add = [&](const std::string& name, const std::string& filter) {
        fmt::print("add_test([==[{}]==] [==[{}]==] [==[--gtest_filter={}]==])\n", name, program, filter);
        fmt::print("set_tests_properties([==[{}]==] PROPERTIES TIMEOUT 900 WORKING_DIRECTORY [==[{}]==])\n", name, folder);
    };
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    std::map<std::string, std::vector<std::string>> quick;  // the names of the quick suites, by folder
    for (int number = 0; number < all.total_test_suite_count(); ++number) {
        const testing::TestSuite& suite = *all.GetTestSuite(number);
        if (!TakesLong(suite)) quick[FileOf(suite).parent_path()].push_back(suite.name());
    }
    for (const auto& [room, suites] : quick)  // the name has no space, because ctest's record of durations couldn't hold one
        add(fmt::format("{}:{}", room, fmt::join(suites, ",")), fmt::format("{}.*", fmt::join(suites, ".*:")));
    // Suites with parameters come last in the program and take longest, so the list is reversed: ctest begins with them.
    for (int number = all.total_test_suite_count() - 1; number >= 0; --number) {
        const testing::TestSuite& suite = *all.GetTestSuite(number);
        const int count = TakesLong(suite) ? suite.total_test_count() : 0;
        for (int first = 0; first < count; first += k_longTestsAtOnce) {
            std::string filter;
            for (int each = first; each < std::min(first + k_longTestsAtOnce, count); ++each)
                filter += fmt::format("{}.{}:", suite.name(), suite.GetTestInfo(each)->name());
            add(count > k_longTestsAtOnce ? fmt::format("{}.{}", suite.name(), first / k_longTestsAtOnce + 1) : suite.name(), filter);
        }
    }
}

}  // namespace ctest_list
