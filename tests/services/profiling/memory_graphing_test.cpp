#include <gmock/gmock.h>

#include "engine/app/screen.h"
#include "kit/foundation/codecs/url.h"
#include "services/profiling/debug/memory_grapher_debug_page.h"
#include "services/profiling/memory_graphing_service.h"
#include "services/profiling/profiling_settings_models.h"
#include "services/profiling/served_model.h"
#include "test_engine.h"

namespace profiling {
namespace {

class MemoryGraphing : public testing::Test {
protected:
    static engine::List<Tracker> Extra(const std::int64_t& value) {
        engine::List<Tracker> extra;
        extra.push_back({[&value] { return value; }, "Extra", ""});
        return extra;
    }
    std::vector<std::string> Values() const {
        std::vector<std::string> values;
        for (const TrackedValue& one : service.Trackers()[0].TrackedValues()) values.push_back(one.eventID + std::to_string(one.value));
        return values;
    }
    void Enable(bool interval, bool events) {
        settings.model.intervalCaptureEnabled = interval;
        settings.model.eventCaptureEnabled = events;
        settings.OnRemoteSettingsUpdated();
    }

    TestEngine engine;
    ServedModel<MemoryGraphingServiceOTASettings> settings;
    std::int64_t value = 100;
    MemoryGraphingService service{*engine, settings, Extra(value)};
};

TEST_F(MemoryGraphing, KeepsWhatHasChangedAndWhatIsAskedFor) {
    service.HandleUpdate(60);
    service.CaptureEvent("Test");
    EXPECT_TRUE(Values().empty()) << "unless the settings say so";
    Enable(true, true);
    service.HandleUpdate(0.1f);
    service.HandleUpdate(4.9f);
    value = 120;
    service.HandleUpdate(0.2f);
    service.CaptureEvent("Test");
    EXPECT_THAT(Values(), testing::ElementsAre("100", "120", "Test120"));
    EXPECT_EQ(service.Trackers()[0].MinValue(), 100);
    EXPECT_EQ(service.Trackers()[0].MaxValue(), 120);
    for (const Tracker& tracker : service.Trackers()) EXPECT_FALSE(tracker.TrackedValues().empty()) << tracker.Description();
}

TEST_F(MemoryGraphing, SendsAllMeasuresInAMail) {
    Enable(false, true);
    service.CaptureEvent("100 % + more");
    service.SendMemoryReport();
    const std::string mail = engine->GetScreen().OpenedMail(), start = "mailto:?subject=Tracker%20logs&body=";
    ASSERT_TRUE(mail.starts_with(start)) << mail;
    const engine::Value report = engine::ParseJson(foundation::PercentDecode(mail.substr(start.size())));
    const engine::Value& extra = report.Find("trackers")->AsArray().front();
    EXPECT_EQ(engine::WriteJson(extra),
              R"({"trackedValues":[{"timeInSeconds":0.0,"value":100,"eventID":"100 % + more"}],"description":"Extra"})");
}

TEST(MemoryGraph, TellsTheTimeWithoutWhatIsNought) {
    EXPECT_EQ(GraphUI::FormatOffsetAsHumanReadableString(0.9f), "");
    EXPECT_EQ(GraphUI::FormatOffsetAsHumanReadableString(65.4f), "1m05s");
    EXPECT_EQ(GraphUI::FormatOffsetAsHumanReadableString(3601), "1h00m01s");
    EXPECT_EQ(GraphUI::FormatOffsetAsHumanReadableString(2 * 86400), "2d00h00m00s");
}

}  // namespace
}  // namespace profiling
