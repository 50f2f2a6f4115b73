/*
 * Checks three helpers used around start-up: a timer that leaves out pauses, services that
 * initialise one after another, and the parsing and comparing of request strings. Time comes from
 * a fake clock or from frames run by hand, so nothing here waits for real time.
 */
#include <gtest/gtest.h>

#include "engine/app/preferences.h"
#include "engine/base/waits.h"
#include "fake_clock.h"
#include "kit/foundation/utils/request_utils.h"
#include "kit/framework/services/deferred_initialise_service.h"
#include "kit/framework/time/net_active_time.h"
#include "log_lines.h"
#include "test_engine.h"

namespace framework {
namespace {

TEST(NetActiveTime, CountsOnlyWhileNothingPausesIt) {
    TestEngine engine;
    FakeClock clock;
    NetActiveTimeSinceStartupProvider time(clock, NetActiveTimeSinceStartupSave(engine->GetPreferences()));
    const auto pass = [&](double seconds) { clock.Advance(engine::TimeSpan::Seconds(seconds)); };
    // Starts with half a second already on the count.
    time.Start(0.5);
    pass(1);
    time.Pause();
    time.AppLostFocus();
    // Regaining focus doesn't resume the count, because the explicit pause still holds. The next
    // 100 seconds are left out.
    time.AppGainedFocus();
    pass(100);
    time.Unpause();
    pass(2);
    time.End();
    // Nothing may restart the count after End, and the second End must not change the saved value.
    time.AppGainedFocus();
    pass(100);
    time.End();
    // 0.5 at the start, 1 before the pause and 2 after it make 3.5, which a float holds exactly.
    EXPECT_EQ(engine->GetPreferences().GetFloat("NetActiveStartupTime"), 3.5f);
}

TEST(DeferredServices, FollowEachOtherWhetherOrNotTheyFail) {
    TestEngine engine;
    const LogLines log;
    engine::TaskSource<> connection;
    int runs = 0;
    // Stays pending until the test settles the connection.
    DeferredStepService first("first", "step", [&] { return connection.GetTask(); });
    DeferredStepService second("second", "step", [&] { return ++runs, engine::CompletedTask(); });
    // Chains the two: second starts whenever first reports completion, and a failure counts as
    // completion too.
    first.DeferredCompletedEvent.Add(&second, &DeferredStepService::Start);
    DeferredServiceInitialisationTracker tracker;
    tracker.AddDeferredServiceInitialisation(first);
    tracker.AddDeferredServiceInitialisation(second);

    first.Start();
    // Both starts wait for the same task. When it fails, each of them completes, so second is
    // started twice and runs reaches 2.
    first.Start();
    engine->RunFrame(0.1f);
    EXPECT_FALSE(tracker.IsAllDeferredServiceInitialisationComplete());

    connection.SetError(std::make_exception_ptr(engine::Error("refused")));
    // Gives the waiting steps several frames to carry on after the error.
    for (int frame = 0; frame < 5; ++frame) engine->RunFrame(0.1f);
    EXPECT_EQ(runs, 2) << "a second start doesn't end the first";
    EXPECT_TRUE(tracker.IsAllDeferredServiceInitialisationComplete());
}

TEST(RequestStrings, NameAKeyAndWhatItMustBeLike) {
    using foundation::RequestUtils;
    const LogLines log;
    const auto requests = RequestUtils::ParseAllRequestInfoFromString("Tile?index=3&owned=True&share=0.1&name&=x&y=; ;Key?");
    // Requests are split at the semicolons, and the blank piece between them is dropped.
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].Key, "Tile");
    EXPECT_EQ(log.warnings.size(), 2u);
    // A question mark with no parameters after it stays part of the key.
    EXPECT_EQ(requests[1].Key, "Key?");

    // Values are compared by the object's type: "True" equals true, a name without a value equals
    // an empty text, and 0.1 may differ from the float by a tiny amount but not by 0.0001.
    engine::OrderedMap<std::string, RequestUtils::Object> tile{{"index", 3}, {"owned", true}, {"share", 0.10000005f}, {"name", ""}};
    EXPECT_TRUE(RequestUtils::CompareStringDictionaryToObjectDictionary(requests[0].Parameters, tile));
    tile.Set("share", 0.1001f);
    EXPECT_FALSE(RequestUtils::CompareStringDictionaryToObjectDictionary(requests[0].Parameters, tile));
    // Parameters that the object lacks make the comparison fail, whereas no parameters match an
    // empty object.
    EXPECT_FALSE(RequestUtils::CompareStringDictionaryToObjectDictionary(requests[0].Parameters, {}));
    EXPECT_TRUE(RequestUtils::CompareStringDictionaryToObjectDictionary(requests[1].Parameters, {}));
    // Text that isn't a number is an error here, not merely a mismatch.
    EXPECT_THROW(RequestUtils::CompareStringToObject("three", 3), engine::Error);
}

}  // namespace
}  // namespace framework
