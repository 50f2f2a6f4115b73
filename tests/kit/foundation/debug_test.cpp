/*
 * Checks which log lines get through a configuration and where they end up. Each test starts with
 * logging off, usually installs a configuration through DebugManager::Initialise, and logs through
 * objects from GetDebug. The results are then read from m_lines or from the captured output
 * streams. The configuration is reached through static calls and outlives a test, so the fixture's
 * destructor has to put the usual one back.
 */
#include "kit/foundation/debug.h"

#include <gmock/gmock.h>

#include "engine/base/living.h"
#include "kit/foundation/log_configuration.h"
#include "log_lines.h"

namespace foundation {

struct Downloader {};
struct Uploader {};

using testing::ElementsAre;

// Begins with logging switched off, and restores the configuration that all tests run with.
class DebugTest : public testing::Test {
protected:
    DebugTest() { DebugManager::Initialise(ConfigurationBuilder().SetRootLogLevel(LogLevel::Off).BuildXml()); }
    ~DebugTest() override { DebugManager::Initialise(); }

    LogLines m_lines;
};

TEST_F(DebugTest, LinesReachTheConsoleLogOnceConfigured) {
    // Fetched while logging is off and used again after Initialise: an object already handed out
    // must follow a later configuration.
    const auto debug = DebugManager::GetDebug<Downloader>();
    debug.Error("too early");
    DebugManager::Initialise();
    // The exception's text arrives as a line of its own, after the message.
    debug.Fatal("lost", std::runtime_error("disk full"));
    debug.WarnFormat("{} of {}", 1, 2);
    debug.Info("fine");
    debug.Verbose("detail");
    EXPECT_THAT(m_lines.errors, ElementsAre("lost", "disk full"));
    EXPECT_THAT(m_lines.warnings, ElementsAre("1 of 2"));
    EXPECT_THAT(m_lines.infos, ElementsAre("fine"));
    EXPECT_FALSE(debug.IsVerboseEnabled());
    // An IDebug made directly, not by GetDebug, reports even the highest level as disabled.
    EXPECT_FALSE(IDebug().IsFatalEnabled());
}

TEST_F(DebugTest, ClassesHaveLevelsOfTheirOwn) {
    DebugManager::Initialise(DefaultConfigurations::GetDevelopmentDefault().SetLogLevelForType<Uploader>(LogLevel::Fatal).BuildXml());
    DebugManager::GetDebug<Uploader>().Error("hidden");
    DebugManager::GetDebug<Downloader>().Error("shown");
    EXPECT_THAT(m_lines.errors, ElementsAre("shown"));
}

TEST_F(DebugTest, ThresholdAndLayoutBelongToTheAppender) {
    const auto console = std::make_shared<ConsoleAppenderDefinition>();
    console->SetLogThreshold(LogLevel::Warn).SetLayoutPattern("<%level> %message%n");
    DebugManager::Initialise(ConfigurationBuilder().AddAppender("Console", console).AttachAppenderToRoot("Console").BuildXml());
    testing::internal::CaptureStdout();
    DebugManager::GetDebug<Downloader>().Info("hidden");
    DebugManager::GetDebug<Downloader>().Warn("shown");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "<WARN> shown\n");
}

TEST_F(DebugTest, AConfigurationThatCannotBeReadIsLogged) {
    testing::internal::CaptureStderr();
    // Text that is no XML must not throw; it leaves a note on stderr and an error in the log.
    DebugManager::Initialise("<broken");
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("parsing"));
    EXPECT_THAT(m_lines.errors, ElementsAre(testing::HasSubstr("can't be read")));
}

class CrashReport : public engine::Living {
public:
    void Note(const std::string& breadcrumb) { notes.push_back(breadcrumb); }
    std::vector<std::string> notes;
};

TEST_F(DebugTest, TheFirstListenerGetsTheFirstTenBreadcrumbs) {
    const auto debug = DebugManager::GetDebug<Downloader>();
    // Nobody listens yet, so the first ten are kept and "step 11" is dropped. The listener then
    // gets those ten, and "last" directly, which makes eleven.
    for (int i = 1; i <= 11; ++i) debug.LeaveBreadcrumb("step {}", i);
    CrashReport report;
    DebugManager::OnBreadcrumbLeft(&report, &CrashReport::Note);
    debug.LeaveBreadcrumb("last");
    ASSERT_EQ(report.notes.size(), 11u);
    EXPECT_EQ(report.notes[9], "step 10");
    EXPECT_EQ(report.notes[10], "last");
}

}  // namespace foundation
