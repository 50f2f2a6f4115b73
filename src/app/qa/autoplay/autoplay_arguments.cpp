/*
 * Reads the settings of an automatic run from name and value pairs on the command line. The name
 * of the test path decides whether there is a run at all; the other values fall back to empty or
 * false.
 */
#include "app/qa/autoplay/autoplay_arguments.h"

#include <algorithm>
#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/base/log.h"

namespace qa {

namespace {

// The word that follows a name on the command line; empty when none does. Of several with the same name, the last one counts.
std::string GetStringArgumentValue(const std::vector<std::string>& commandLine, std::string_view name) {
    // Runs from the last index down to 1, so that `i - 1` stays valid; with fewer than two words
    // the loop isn't entered. For "A 1 A 2" the name A gives "2".
    for (std::size_t i = commandLine.size(); i-- > 1;) {
        if (commandLine[i - 1] == name) return commandLine[i];
    }
    return {};
}

bool GetBoolArgumentValue(const std::vector<std::string>& commandLine, std::string_view name) {
    // "TRUE" counts as true; "1", "yes" or a missing value as false.
    return engine::IsSameIgnoringCase(engine::Trim(GetStringArgumentValue(commandLine, name)), "true");
}

}  // namespace

std::optional<AutoplayArguments> TryGetAutoplayArguments(const std::vector<std::string>& commandLine) {
    using Consts = AutoplayConsts;
    // Only the name is looked for. If it is the last word, the result still exists, with an empty
    // input path.
    if (std::count(commandLine.begin(), commandLine.end(), Consts::AUTOPLAY_TEST_PATH_IN_RESOURCES) == 0) return {};
    AutoplayArguments found{.InputPathInResources = GetStringArgumentValue(commandLine, Consts::AUTOPLAY_TEST_PATH_IN_RESOURCES),
                            .OutputFilePath = GetStringArgumentValue(commandLine, Consts::AUTOPLAY_REPORT_OUTPUT_FILEPATH),
                            .ExitOnComplete = GetBoolArgumentValue(commandLine, Consts::EXIT_APPLICATION_ON_AUTOPLAY_COMPLETE),
                            .EnableDebugView = GetBoolArgumentValue(commandLine, Consts::ENABLE_AUTOPLAY_DEBUG_VIEW)};
    const auto yesOrNo = [](bool flag) { return flag ? "True" : "False"; };
    // Build tools look for this line in the log.
    engine::WriteLog(
        engine::LogLevel::Info,
        fmt::format("AutoplayCommandLineUtilities Found Arguments: InputPathInResources: {},\n OutputFilePath: {},\n "
                    "ExitOnComplete: {},\n EnableDebugView: {},\n in command line arguments",
                    found.InputPathInResources, found.OutputFilePath, yesOrNo(found.ExitOnComplete), yesOrNo(found.EnableDebugView)));
    return found;
}

}  // namespace qa
