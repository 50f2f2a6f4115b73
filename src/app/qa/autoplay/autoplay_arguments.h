#pragma once

#include <optional>
#include <string>
#include <vector>

namespace qa {

// The names on the command line, each of which stands before its value; and where the settings of all runs are.
struct AutoplayConsts {
    static constexpr const char* AUTOPLAY_TEST_PATH_IN_RESOURCES = "AUTOPLAY_TEST_PATH_IN_RESOURCES";
    static constexpr const char* AUTOPLAY_REPORT_OUTPUT_FILEPATH = "AUTOPLAY_REPORT_OUTPUT_FILEPATH";
    static constexpr const char* EXIT_APPLICATION_ON_AUTOPLAY_COMPLETE = "EXIT_APPLICATION_ON_AUTOPLAY_COMPLETE";
    static constexpr const char* ENABLE_AUTOPLAY_DEBUG_VIEW = "ENABLE_AUTOPLAY_DEBUG_VIEW";
    static constexpr const char* AUTOPLAY_DATA_RESOURCES_PATH = "Autoplay/AutoplayData";
};

// What the command line asks of a run in which the game plays itself.
struct AutoplayArguments {
    std::string InputPathInResources;  // the test case
    std::string OutputFilePath;        // the report
    bool ExitOnComplete = false;
    bool EnableDebugView = false;
};

// What the command line asks; none unless it has AUTOPLAY_TEST_PATH_IN_RESOURCES.
std::optional<AutoplayArguments> TryGetAutoplayArguments(const std::vector<std::string>& commandLine);

}  // namespace qa
