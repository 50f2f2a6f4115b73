#include <gtest/gtest.h>

#include "kit/profiling/hitch_tracker.h"

namespace {

TEST(FrameRates, GiveTheirMeanAndPercentiles) {
    profiling::PerformanceTracker tracker(60);
    EXPECT_EQ(tracker.CalculateFrameRateMean(), 0);
    for (int frame = 0; frame < 10; ++frame) tracker.ProcessDelta(frame < 2 ? 1.f / 30 : 0.001f, false);
    tracker.ProcessDelta(1, /*exempt*/ true);
    EXPECT_EQ(tracker.CalculateFrameRateMean(), 54);
    EXPECT_EQ(tracker.CalculateFrameRatePercentile(1), 30);
    EXPECT_EQ(tracker.CalculateFrameRatePercentile(20), 30);
    EXPECT_EQ(tracker.CalculateFrameRatePercentile(21), 60);
}

TEST(Hitches, FallIntoTheBucketBelowTheirLength) {
    const profiling::HitchTrackingSettings settings{{{.Threshold = 0.05f}, {.Threshold = 0.1f}, {.Threshold = 0.2f}}};
    profiling::HitchTracker level("Level", settings), all("All", settings);
    for (const float duration : {0.04f, 0.05f, 0.07f, 0.1f, 0.25f}) level.ProcessDelta(duration, false);
    level.ProcessDelta(3, /*exempt*/ true);
    all.IntegrateDataFromTracker(level);
    all.IntegrateDataFromTracker(level);

    EXPECT_EQ(all.GetHitchCountForBucket(0), 4);
    EXPECT_EQ(all.GetHitchCountForBucket(1), 0);
    EXPECT_EQ(all.GetHitchCountForBucket(2), 2);
    EXPECT_EQ(all.GetHitchCountForBucket(3), -1);
    EXPECT_NEAR(all.TotalHitchTime(), 2 * 0.47, 1e-5);
    EXPECT_NEAR(all.TotalTrackedTime(), 2 * 0.51, 1e-5);
    EXPECT_EQ(all.FrameRateMetricsProvider().FramesCounted(), 10);
}

}  // namespace
