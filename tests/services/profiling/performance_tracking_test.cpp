#include <gmock/gmock.h>

#include "engine/app/folders.h"
#include "engine/app/preferences.h"
#include "kit/framework/scenes/transition_service.h"
#include "services/profiling/performance_tracking_service.h"
#include "services/profiling/profiling_settings_models.h"
#include "services/profiling/served_model.h"
#include "test_engine.h"

namespace profiling {
namespace {

using testing::ElementsAre;

class FrameRatesOfARun : public testing::Test {
protected:
    // The preferences on the disk, as the next run finds them when this one is killed.
    engine::Preferences OnDisk() { return engine::Preferences(engine->GetFolders().PreferencesFile()); }

    TestEngine engine;
    PerformanceTracker tracker{3};
};

TEST_F(FrameRatesOfARun, AreKeptWhenThePlayerLeavesTheApp) {
    for (const float duration : {1.f, 0.5f, 0.5f, 0.01f}) tracker.ProcessDelta(duration, false);
    PerformanceTrackerSaveHandler(engine->GetPreferences(), tracker).AppLostFocus();

    engine::Preferences saved = OnDisk();
    EXPECT_EQ(saved.GetText("PERFORMANCE_TRACKER_SEEN_FRAMES"), "0,1,2,1");
    PerformanceTracker next(2);
    PerformanceTrackerSaveHandler(saved, next).Load();
    EXPECT_THAT(next.FrameRatesSeen(), ElementsAre(0, 1, 2));
    EXPECT_EQ(next.FramesCounted(), 4);
}

TEST_F(FrameRatesOfARun, AreReadAsFarAsTheyAreNumbers) {
    engine->GetPreferences().Set("PERFORMANCE_TRACKER_SEEN_FRAMES", "5,,x");
    PerformanceTrackerSaveHandler(engine->GetPreferences(), tracker).Load();
    EXPECT_THAT(tracker.FrameRatesSeen(), ElementsAre(5, 0, 0, 0));
}

TEST_F(FrameRatesOfARun, AreThoseThatThePlayerSeesHoweverQuicklyTheGameRuns) {
    ServedModel<PerformanceTrackerRemoteSettings> settings;
    framework::TransitionService transitions(engine->GetStage());
    PerformanceTrackingService service(settings, tracker, transitions, engine->Time());
    for (const float scale : {0.f, 1.f, 3.f}) {
        engine->Time().SetScale(scale);
        engine->Time().Step(0.5f);
        service.Update();
    }
    EXPECT_THAT(tracker.FrameRatesSeen(), ElementsAre(0, 0, 3, 0));
}

TEST_F(FrameRatesOfARun, GoAsHighAsTheRemoteSettingsSay) {
    ServedModel<PerformanceTrackerRemoteSettings> settings;
    framework::TransitionService transitions(engine->GetStage());
    const PerformanceTrackingService service(settings, tracker, transitions, engine->Time());
    struct Case {
        float priority;
        int maximum;
        std::size_t rates;
    };
    for (const Case& each : {Case{0, 60, 4}, Case{0.5f, 60, 61}, Case{1, -5, 61}}) {
        settings.model.Priority = each.priority;
        settings.model.MaximumFrameRateTracked = each.maximum;
        settings.OnRemoteSettingsUpdated();
        EXPECT_EQ(tracker.FrameRatesSeen().size(), each.rates) << each.maximum;
    }
}

}  // namespace
}  // namespace profiling
