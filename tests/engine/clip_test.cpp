#include <gmock/gmock.h>

#include "engine/animation/clip_player.h"
#include "engine/assets/assets.h"
#include "engine/base/colour.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "log_lines.h"
#include "test_engine.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class TestLamp : public Component {
public:
    void Describe(Fields& f) override {
        f("Colour", colour)("Power", power)("Text", text)("Ring", &TestLamp::Ring)("Break", &TestLamp::Break);
    }
    void OnFieldsAnimated() override { ++changes; }
    void Ring(const std::string& tone) { rung += tone; }
    void Break() { throw Error("broken lamp"); }

    Colour colour;
    int power = 0;
    std::string text = "-";
    std::string rung;
    int changes = 0;
};
const Registered<TestLamp> s_lamp;

const std::map<std::string, std::string> k_files{
    {"Move.json", R"({"Type": "Clip", "Data": {"Length": 0.5, "Tracks": [
        {"Object": "Arm", "Field": "Position.y", "Keys": [{"Time": 0, "Value": 1}, {"Time": 0.4, "Value": 3}]},
        {"Field": "TestLamp.Colour", "Keys": [{"Time": 0, "Value": "#000000"}, {"Time": 0.5, "Value": "#FFFFFF00"}]},
        {"Field": "TestLamp.Text", "Keys": [{"Time": 0, "Value": "a"}, {"Time": 0.25, "Value": "b"}]}],
      "Events": [{"Time": 0, "Name": "Ring", "Text": "do"}, {"Time": 0.2, "Name": "Break"}, {"Time": 0.5, "Name": "Ring", "Text": "re"}]}})"},
    {"Lift.json", R"({"Type": "Clip", "Data": {"Length": 1, "Loop": true, "Tracks": [
        {"Field": "TestLamp.Enabled", "Keys": [{"Value": false}]},
        {"Object": "Arm", "Field": "Position", "Keys": [{"Value": [0, 10, 0]}]}]}})"},
    {"Hide.json", R"({"Type": "Clip", "Data": {"Length": 0.2, "Tracks": [
        {"Field": "Active", "Keys": [{"Value": true}, {"Time": 0.2, "Value": false}]},
        {"Field": "Rotation", "Keys": [{"Value": [0, 0, 350]}, {"Time": 0.2, "Value": [0, 0, 370]}]}]}})"},
    {"Dim.json", R"({"Type": "Clip", "Data": {"Length": 0.2, "Tracks": [
        {"Field": "TestLamp.Colour.a", "Keys": [{}, {"Time": 0.2, "Value": 0}]}]}})"},
    {"Robot.json", R"({"Type": "Template", "Data": {"Name": "Robot", "Components": [{"Type": "TestLamp"},
        {"Type": "ClipPlayer", "Data": {"DefaultClip": "Move", "Clips": ["Lift", "Hide", "Dim"]}}], "Children": [{"Name": "Arm", "Position": [7, 0, 0]}]}})"}};

class ClipTest : public testing::Test {
protected:
    ClipTest() {
        robot = &engine->GetStage().Create(*engine->GetAssets().Load<Template>("Robot"));
        player = robot->Find<ClipPlayer>().Get();
        lamp = robot->Find<TestLamp>().Get();
        arm = robot->FindChild("Arm").Get();
    }

    TestEngine engine{k_files};
    SceneObject* robot;
    SceneObject* arm;
    ClipPlayer* player;
    TestLamp* lamp;
    LogLines log;
};

TEST_F(ClipTest, AClipPlaysFromItsFirstPoseToItsExactLastOneAndCeasesToExist) {
    EXPECT_TRUE(player->Play());
    EXPECT_TRUE(player->IsPlaying("Move"));
    const Ref<ClipPlayback> playback = *player->Playback("Move");
    engine->RunFrame(0.1f);
    EXPECT_EQ(arm->LocalPosition(), glm::vec3(7, 1, 0));
    engine->RunFrame(0.1f);
    engine->RunFrame(0.1f);
    EXPECT_NEAR(arm->LocalPosition().y, 2, 1e-5f);
    EXPECT_NEAR(lamp->colour.a, 0.6f, 1e-5f);
    EXPECT_EQ(lamp->text, "a");
    EXPECT_EQ(lamp->changes, 3);
    EXPECT_EQ(lamp->rung, "do");
    engine->RunFrame(0.1f);
    EXPECT_EQ(lamp->text, "b");
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Robot: engine::(anonymous namespace)::TestLamp.Break: broken lamp")));
    engine->RunFrame(0.1f);
    EXPECT_TRUE(playback);
    engine->RunFrame(0.1f);
    EXPECT_FALSE(playback);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(arm->LocalPosition(), glm::vec3(7, 3, 0));
    EXPECT_EQ(lamp->colour, (Colour{1, 1, 1, 0}));
    EXPECT_EQ(lamp->rung, "dore");
}

TEST_F(ClipTest, OfTwoClipsTheLaterOneWinsAndMayBeDrivenFromOutside) {
    player->Play("Lift");
    const Ref<ClipPlayback> driven = *player->PlayAlongside(engine->GetAssets().Load<Clip>("Move"));
    driven->speed = 0;
    driven->SetNormalisedTime(0.4f);
    engine->RunFrame(0.1f);
    engine->RunFrame(0.1f);
    EXPECT_NEAR(arm->LocalPosition().y, 2, 1e-5f);
    EXPECT_EQ(arm->LocalPosition().x, 0);
    driven->SetNormalisedTime(1);
    engine->RunFrame(0.1f);
    EXPECT_TRUE(driven);  // a clip that has ended still holds its pose
    player->PlayAlongside(engine->GetAssets().Load<Clip>("Move"));
    EXPECT_FALSE(driven);
    player->Stop();
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(ClipTest, SwitchingOffEndsPlaybackAndAClipMayDoItItself) {
    player->Play("Hide");
    for (int i = 0; i < 3; ++i) engine->RunFrame(0.1f);
    EXPECT_FALSE(robot->IsActive());
    EXPECT_NEAR(robot->LocalEuler().z, 10, 1e-3f);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_FALSE(player->Play("Lift"));
    EXPECT_FALSE(player->IsPlaying());
    player->Sample(engine->GetAssets().Load<Clip>("Move"), 9);  // sets the pose also while nothing plays
    EXPECT_EQ(arm->LocalPosition().y, 3);
    EXPECT_EQ(lamp->rung, "");

    robot->SetActive(true);
    EXPECT_FALSE(player->Play("Unknown"));
    player->Play("Hide");
    player->SetEnabled(false);
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(ClipTest, AFirstKeyWithoutAValueBeginsWithWhatIsThereEachTime) {
    for (const float strength : {0.8f, 0.4f}) {
        lamp->colour.a = strength;
        player->Play("Dim");
        engine->RunFrame(0.1f);
        EXPECT_FLOAT_EQ(lamp->colour.a, strength);
        engine->RunFrame(0.1f);
        EXPECT_FLOAT_EQ(lamp->colour.a, strength / 2);
        engine->RunFrame(0.1f);
        EXPECT_EQ(lamp->colour.a, 0);
    }
    EXPECT_TRUE(log.errors.empty());
}

TEST_F(ClipTest, ALoopRunsOnUntilItIsToldToEnd) {
    player->Play("Lift");
    for (int i = 0; i < 25; ++i) engine->RunFrame(0.1f);
    const Ref<ClipPlayback> playback = *player->Playback("Lift");
    EXPECT_NEAR(playback->time, 0.4f, 1e-4f);
    EXPECT_FALSE(lamp->IsEnabled());
    playback->isLooping = false;
    for (int i = 0; i < 5; ++i) engine->RunFrame(0.1f);
    EXPECT_TRUE(playback);
    for (int i = 0; i < 2; ++i) engine->RunFrame(0.1f);
    EXPECT_FALSE(playback);
}

TEST_F(ClipTest, CrossFadeBlendsFromOneClipToTheOther) {
    player->Play("Lift");
    engine->RunFrame(0.1f);
    player->CrossFade("Move", 0.2f);
    player->Playback("Move")->speed = 0;
    engine->RunFrame(0.1f);
    EXPECT_NEAR(arm->LocalPosition().y, 10, 1e-4f);
    engine->RunFrame(0.1f);
    EXPECT_NEAR(arm->LocalPosition().y, 5.5f, 1e-4f);
    engine->RunFrame(0.1f);
    EXPECT_NEAR(arm->LocalPosition().y, 1, 1e-4f);
    EXPECT_FALSE(player->IsPlaying("Lift"));
    EXPECT_TRUE(player->IsPlaying("Move"));
}

TEST_F(ClipTest, WhatAClipCannotDoIsReportedWithItsTemplate) {
    engine->GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{
        {"Bad.json", R"({"Type": "Clip", "Data": {"Length": 0, "Events": [{"Name": "Sing"}], "Tracks": [
            {"Object": "Leg", "Field": "Position", "Keys": [{"Value": [0, 0, 0]}]}, {"Field": "Scale.q", "Keys": [{"Value": 0}]},
            {"Field": "Position", "Keys": [{"Value": [0, 0]}]}, {"Field": "TestLamp.Size", "Keys": [{"Value": 0}]}]}})"},
        {"Broken.json", R"({"Type": "Template", "Data": {"Components": [{"Type": "ClipPlayer", "Data": {"Clips": ["Bad"]}}]}})"}}));
    engine->GetAssets().Load<Template>("Broken");
    ASSERT_THAT(log.errors, testing::SizeIs(2));
    EXPECT_THAT(log.errors[0], HasSubstr("Bad.json:\n    the clip has no length"));
    for (const char* problem : {"Broken.json", "\"Leg\" Position of the clip Bad finds nothing", "Scale.q", "expected 3 numbers",
                                "TestLamp.Size", "operation \"Sing\""}) {
        EXPECT_THAT(log.errors[1], HasSubstr(problem));
    }
}

}  // namespace
}  // namespace engine
