#include <fmt/core.h>
#include <gmock/gmock.h>

#include "engine/animation/clip_player.h"
#include "engine/base/routine.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/animation/animation_handler.h"
#include "kit/presentation/animation/animation_utils.h"
#include "test_engine.h"

using testing::ElementsAre;

namespace presentation {
namespace {

std::string Slide(int from, int to) {
    return fmt::format(R"({{"Type": "Clip", "Data": {{"Length": 0.5, "Tracks": [
        {{"Field": "Position.x", "Keys": [{{"Time": 0, "Value": {}}}, {{"Time": 0.5, "Value": {}}}]}}]}}}})",
                       from, to);
}

class AnimationTest : public testing::Test, public engine::Living {
protected:
    AnimationTest() { player.StateChanged.Add(this, &AnimationTest::OnStateChanged); }

    void OnStateChanged(const std::string& before, const std::string& now) { changes.push_back(before + ">" + now); }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) engine->RunFrame(0.05f);
    }
    float X() { return popup.LocalPosition().x; }

    TestEngine engine{
        {{"In.json", Slide(0, 10)}, {"Out.json", Slide(10, 50)}, {"Popup.json", R"({"Type": "Template", "Data": {"Components": [
        {"Type": "ClipPlayer"}, {"Type": "AnimationFSMMono", "Data": {"States": {"Show": "In", "Hide": "Out"}}}]}})"}}};
    engine::SceneObject& popup = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Popup"));
    AnimationFSMMono& player = *popup.Find<AnimationFSMMono>();
    std::vector<std::string> changes;
};

TEST_F(AnimationTest, TheCurrentStateIsTheOneEnteredLast) {
    player.GoToState("");
    player.GoToState("Dance");
    EXPECT_FALSE(player.TryGoToState("Dance"));
    EXPECT_TRUE(changes.empty());
    player.GoToState("Show");
    EXPECT_TRUE(player.IsPlaying());
    Frames(15);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(X(), 10);
    player.GoToState("Show");
    player.Stop();
    EXPECT_THAT(changes, ElementsAre(">Show", "Show>Show", "Show>"));
}

TEST_F(AnimationTest, SkippingShowsTheLastPoseAtOnce) {
    player.GoToState("Show");
    player.SkipToStateEnd("Hide");
    EXPECT_EQ(X(), 50);
    EXPECT_FALSE(player.IsPlaying());
    player.SkipToStateEnd("Dance");  // an unknown state skips to the end of the current one
    EXPECT_EQ(X(), 50);
    EXPECT_THAT(changes, ElementsAre(">Show", "Show>Hide", "Hide>", ">Hide", "Hide>", ">Hide"));
}

TEST_F(AnimationTest, WhatIsSwitchedOffStandsInItsNewStateWhenItIsShown) {
    player.SkipToStateEnd("Hide");
    popup.SetActive(false);
    player.GoToState("Show");
    EXPECT_FALSE(player.IsPlaying());
    popup.SetActive(true);
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(player.GetCurrentState(), "Show");
}

TEST_F(AnimationTest, ASpeedOfZeroHoldsTheClipWhereItIs) {
    const auto playback = player.TryGoToState("Show", 0, 0.5f);
    Frames(5);
    EXPECT_EQ(X(), 5);
    playback->SetNormalisedTime(1);
    Frames(1);
    EXPECT_EQ(X(), 10);
}

TEST_F(AnimationTest, AHandlerReportsProgressAndCanBeAborted) {
    engine::ClipPlayer& clips = *popup.Find<engine::ClipPlayer>();
    clips.AddClip(engine->GetAssets().Load<engine::Clip>("In"));
    AnimationHandler handler(clips);
    std::vector<float> progress;
    int completed = 0;
    const auto play = [&] {
        handler.SetAnimationState("In").SetDurationRatio(2).SetUpdateCallback([&](float share) { progress.push_back(share); });
        return handler.SetCompleteCallback([&] { ++completed; }).PlayAsync();
    };
    const auto whole = play();
    Frames(12);
    EXPECT_FALSE(whole.IsCompleted());  // the whole sequence takes twice as long
    Frames(12);
    EXPECT_TRUE(whole.IsCompleted());
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(progress.back(), 1);
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));

    const auto aborted = play();
    Frames(2);
    handler.Abort();
    Frames(2);
    EXPECT_TRUE(aborted.IsCompleted());
    EXPECT_EQ(completed, 1);
}

}  // namespace
}  // namespace presentation
