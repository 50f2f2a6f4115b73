/*
 * Feeds hand-made frame durations to the frame rate counters, the hitch trackers and the ring
 * buffer of frames per second, and compares their figures with ones worked out by hand. Trackers
 * get each duration directly through ProcessDelta, while the service and the ring buffer are moved
 * on by Update. Exempt frames run through most of the cases, because they must leave counts and
 * rates alone. The rest deals with merging, reports, logging and what is kept from saved values.
 */
#include <gmock/gmock.h>

#include "engine/app/frame_time.h"
#include "kit/foundation/json.h"
#include "kit/profiling/frame_rate_ring_buffer.h"
#include "kit/profiling/hitch_tracking_service.h"
#include "log_lines.h"
#include "test_engine.h"

namespace profiling {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Two frames at 30 and eight held at the limit of 60 give (2 * 30 + 8 * 60) / 10 = 54. The exempt
// second leaves no trace. Percentiles count from the slowest frame: 20 percent of ten frames are
// the two slow ones, and 21 percent reaches the first fast one.
TEST(FrameRates, GiveTheirMeanAndPercentiles) {
    PerformanceTracker tracker(60);
    EXPECT_EQ(tracker.CalculateFrameRateMean(), 0);
    for (int frame = 0; frame < 10; ++frame) tracker.ProcessDelta(frame < 2 ? 1.f / 30 : 0.001f, false);
    tracker.ProcessDelta(1, /*exempt*/ true);
    EXPECT_EQ(tracker.CalculateFrameRateMean(), 54);
    EXPECT_EQ(tracker.CalculateFrameRatePercentile(1), 30);
    EXPECT_EQ(tracker.CalculateFrameRatePercentile(20), 30);
    EXPECT_EQ(tracker.CalculateFrameRatePercentile(21), 60);
    std::array<float, 3> several{};
    tracker.CalculateFrameRatePercentiles(std::array{1, 20, 50}, several);
    EXPECT_THAT(several, ElementsAre(30, 30, 60));
}

// Rates are counted by whole numbers, and both 2.5 and 1.5 round to 2. A frame without duration
// has no rate to divide out and is counted at 0.
TEST(FrameRates, OfHalvesGoToTheEvenOne) {
    PerformanceTracker tracker(120);
    for (const float duration : {0.4f, 2.f / 3, 0.f}) tracker.ProcessDelta(duration, false);  // at 2.5 and at 1.5 frames a second
    EXPECT_EQ(tracker.FrameRatesSeen()[2], 2);
    EXPECT_EQ(tracker.FrameRatesSeen()[0], 1);
}

class Hitches : public testing::Test {
protected:
    Hitches() {
        foundation::Json::Populate(R"({"HitchDurationBuckets": [
            {"Name": "Small", "ShortCode": "s", "Threshold": 0.05, "Color": "#00FF00", "LogLevel": "Warning"},
            {"Name": "\"Big\"", "ShortCode": "b", "Threshold": 0.1, "LogLevel": "Log"},
            {"Name": "Huge", "ShortCode": "h", "Threshold": 0.2, "Color": "#FF0000", "LogLevel": "Warning"}]})",
                                   settings);
    }
    // Makes a new counter for each call, because a hitch tracker takes ownership of its own.
    static std::unique_ptr<PerformanceTracker> FrameRates() { return std::make_unique<PerformanceTracker>(120); }

    HitchTrackingSettingsSO settings;
};

TEST_F(Hitches, FallIntoTheBucketBelowTheirLength) {
    HitchTracker level("Level", settings, FrameRates()), all("All", settings, FrameRates());
    for (const float duration : {0.04f, 0.05f, 0.07f, 0.1f, 0.25f}) level.ProcessDelta(duration, false);
    level.ProcessDelta(3, /*exempt*/ true);
    all.IntegrateDataFromTracker(level);
    all.IntegrateDataFromTracker(level);

    EXPECT_EQ(all.GetHitchCountForBucket(0), 4);
    EXPECT_EQ(all.GetHitchCountForBucket(1), 0);
    EXPECT_EQ(all.GetHitchCountForBucket(2), 2);
    // There are three buckets, and an index past them gives -1 instead of a count.
    EXPECT_EQ(all.GetHitchCountForBucket(3), -1);
    // The hitch time per round is 0.05 + 0.07 + 0.1 + 0.25 = 0.47. The tracked time also has the
    // frame of 0.04, which makes 0.51.
    EXPECT_NEAR(all.TotalHitchTime(), 2 * 0.47, 1e-5);
    EXPECT_NEAR(all.TotalTrackedTime(), 2 * 0.51, 1e-5);
    EXPECT_EQ(all.FrameRateMetricsProvider()->FramesCounted(), 10);
}

TEST_F(Hitches, AreReportedInWordsAndAsData) {
    HitchTracker tracker("Match_\"7\"", settings, FrameRates());
    // Nothing is tracked yet, so the share must come out as zero and not as a division by zero.
    EXPECT_THAT(tracker.CreateReportString(false, false), HasSubstr("Hitched time percentage: 0.00%\n"));
    for (const float duration : {0.5f, 0.25f, 0.25f}) tracker.ProcessDelta(duration, false);
    // The average is that of the rates, (2 + 4 + 4) / 3 = 3.33, and not three frames in one
    // second. Three hitches in a second make 180 a minute. A bucket without hitches is shown in
    // #101010, even Small, which has a colour of its own.
    EXPECT_EQ(tracker.CreateReportString(/*color*/ true, /*minimal*/ false), R"(HitchTracker Report (Match_"7")

Time tracked: 1.00 secs
Frames tracked: 3
Average FPS: 3.33 (P1:2.00, P5:2.00, P10:2.00, P50:4.00)
Time in hitches: 1.00 secs
Hitched time percentage: 100.00%

Hitch counts:
<color=#101010>Small (>=0.050): 0 (0.00 / min)
</color><color=#101010>"Big" (>=0.100): 0 (0.00 / min)
</color><color=#FF0000>Huge (>=0.200): 3 (180.00 / min)
</color>)");
    EXPECT_THAT(tracker.CreateReportString(false, /*minimal*/ true),
                HasSubstr("\nAFPS: 3.33 (P1:2.00 P5:2.00 P10:2.00 P50:4.00)\nHTime:1.00\nPercent:100.00%\nHitch counts (pm)\n"));

    // Parsing the report again proves that the quotes in the tracker's and the bucket's names are
    // escaped.
    const engine::Value report = engine::ParseJson(tracker.CreateReportJson());
    EXPECT_EQ(report.Find("HitchTrackerID")->AsText(), "Match_\"7\"");
    EXPECT_EQ(report.Find("P50FPS")->AsInteger(), 4);
    EXPECT_EQ(report.Find("HitchCountHuge")->AsInteger(), 3);
    EXPECT_EQ(report.Find("HPM\"Big\"")->AsNumber(), 0);
    // Without a frame rate counter the report leaves the key out.
    EXPECT_FALSE(engine::ParseJson(HitchTracker("Bare", settings, nullptr).CreateReportJson()).Find("AverageFPS"));
}

// The frame of 0.1 is Small and is logged as a warning; at 60 hz it spans six frames, of which
// five were dropped. The frame of 0.15 is Big, whose level is Log, so it isn't among the warnings.
// The exempt one is still recorded and logged.
TEST_F(Hitches, AreLoggedAsFarAsSettingsAndTrackerAllow) {
    LogLines log;
    RecordingHitchTracker tracker("Level", settings, nullptr, {.hitches = true});
    tracker.ProcessDelta(0.1f, false);
    tracker.ProcessDelta(0.15f, false);
    tracker.ProcessDelta(0.3f, /*exempt*/ true);
    EXPECT_THAT(log.warnings,
                ElementsAre(HasSubstr("tracker Level recorded a <color=#00FF00>Small hitch! 0.1 (approx 5 frames dropped @ 60hz) at 0.1"),
                            HasSubstr("Huge hitch!")));
    ASSERT_EQ(tracker.RecordedHitches().size(), 3u);
    EXPECT_EQ(tracker.RecordedHitches()[2].Duration, 0.3f);
    EXPECT_EQ(tracker.RecordedHitches()[2].Frame, 2u) << "it counts no exempt frames";

    // From here on even a hitch of a whole second brings no further warning.
    settings.SetMaxLogLevel(HitchLogLevelEnum::None);
    tracker.ProcessDelta(1, false);
    EXPECT_EQ(log.warnings.size(), 2u);
}

TEST_F(Hitches, DontCountWhileSomebodyOrAChangeExemptsThem) {
    TestEngine engine;
    HitchTrackingService service(settings, engine->Time(), engine->GetStage());
    HitchTracker tracker("Level", settings, nullptr);
    service.AddTracker(tracker);
    // Runs the service for some frames and gives back how many of them the tracker counted.
    const auto countedOf = [&](int frames) {
        const unsigned before = tracker.TotalFrames();
        for (; frames > 0; --frames) service.Update();
        return tracker.TotalFrames() - before;
    };
    EXPECT_EQ(countedOf(2), 2u);
    // An exempter that comes and goes between two updates still costs one frame, so of three
    // frames two count.
    service.AddExempter(this);
    service.RemoveExempter(this);
    EXPECT_EQ(countedOf(3), 2u) << "only the next one is exempt";
    service.AddExempter(this);
    EXPECT_EQ(countedOf(1), 0u);
    // Leaving exempts one more frame, so only the second of the two counts.
    service.RemoveExempter(this);
    EXPECT_EQ(countedOf(2), 1u);
    service.AppLostFocus();
    EXPECT_EQ(countedOf(1), 0u);
    service.AppGainedFocus();
    EXPECT_EQ(countedOf(4), 2u) << "the count begins anew, it doesn't add up";
}

class FrameRateRing : public testing::Test {
protected:
    void Frames(int count, float seconds) {
        for (; count > 0; --count) {
            time.Step(seconds);
            ring.Update();
        }
    }

    // Declared before the ring, which is given the clock when it is constructed.
    engine::FrameTime time;
    // The saved values have a gap at the third place. What follows the gap is dropped at the
    // start, so the 60 is lost.
    FrameRateRingBuffer ring{4, {55, 58, -1, 60}, time};
};

TEST_F(FrameRateRing, CountsTheFramesOfEachSecondAndForgetsTheOldest) {
    ring.Start();
    EXPECT_THAT(ring.Buffer(), ElementsAre(55, 58, -1, -1)) << "the first start keeps what was saved";
    // Eight steps of 0.125 complete one second. The eighth belongs to the next, so 7 is written at
    // the third place. The hang of two seconds then closes a second with 1 frame and one with 0,
    // and the latter overwrites the 55.
    Frames(8, 0.125f);
    Frames(1, 2);  // the game hangs
    EXPECT_THAT(ring.Buffer(), ElementsAre(0, 58, 7, 1)) << "the last frame of a second is shown in the next one";
    PerformanceDiagnostic figures;
    ring.UpdateDiagnostics(figures);
    // The empty second counts for the mean, (0 + 58 + 7 + 1) / 4 = 16.5, but is left out of the
    // tracked frames and so of the percentiles.
    EXPECT_EQ(figures.meanFPS, 16.5f);
    EXPECT_EQ(figures.percentile1FPS, 1);
    EXPECT_EQ(figures.percentile50FPS, 58) << "place 1.5 is the even 2";
    EXPECT_THAT(figures.trackedFrames, ElementsAre(1, 7, 58));

    // Only the first start keeps values; a later one begins with an empty buffer, and empty
    // buffers leave the figures as they were.
    ring.Stop();
    ring.Start();
    EXPECT_THAT(ring.Buffer(), ElementsAre(-1, -1, -1, -1));
    ring.UpdateDiagnostics(figures);
    EXPECT_EQ(figures.meanFPS, 16.5f) << "nothing new to tell";
}

// Three values were saved for two places, so the third is dropped. As no place is free, writing
// goes on at the first. The only frame ends the second and counts for the next, which leaves 0.
TEST_F(FrameRateRing, GoesOnAfterOneThatWasSavedFull) {
    FrameRateRingBuffer full(2, {50, 51, 52}, time);
    full.Start();
    time.Step(1);
    full.Update();
    EXPECT_THAT(full.Buffer(), ElementsAre(0, 51));
}

}  // namespace
}  // namespace profiling
