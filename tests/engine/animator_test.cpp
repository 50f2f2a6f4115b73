#include "engine/animation/animator.h"

#include <gmock/gmock.h>

#include "engine/assets/asset_reader.h"
#include "engine/assets/assets.h"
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

// Opens the chest when its clip has been played twice.
class TestPatience : public AnimatorBehaviour {
public:
    void OnStateEnter(Animator&) override { m_seen = 0; }
    void OnStateUpdate(Animator& animator, float normalisedTime) override {
        if (static_cast<int>(normalisedTime) > m_seen && ++m_seen == 2) animator.SetTrigger("Open");
    }
    void Check(const AnimatorController& controller, AssetReader& reader) const override {
        if (!controller.HasTrigger("Open")) reader.AddProblem("the chest never opens");
    }

private:
    int m_seen = 0;
};
const Registered<TestPatience> s_patience;

class TestBell : public Component {
public:
    void Ring() { ++rings; }
    void Describe(Fields& f) override { f("Ring", &TestBell::Ring); }

    int rings = 0;
};
const Registered<TestBell> s_bell;

const std::map<std::string, std::string> k_animatorFiles{
    {"Closed.json", R"({"Type": "Clip", "Data": {"Length": 0.5, "Loop": true, "Tracks": [
        {"Field": "Scale.x", "Keys": [{"Value": 1}, {"Time": 0.5, "Value": 2}]}]}})"},
    {"Opening.json", R"({"Type": "Clip", "Data": {"Length": 0.5, "Tracks": [
        {"Object": "Lid", "Field": "Position.y", "Keys": [{"Value": 5}]}, {"Object": "Gold", "Field": "Active", "Keys": [{"Value": true}]}],
        "Events": [{"Time": 0.2, "Name": "Ring"}]}})"},
    {"Moods.json", R"({"Type": "AnimatorController", "Data": {
        "States": [{"Name": "Closed", "Clip": "Closed", "Transitions": [{"Trigger": "Open", "To": "Opening", "Fade": 0}],
                    "Behaviours": [{"Type": "TestPatience"}]},
                   {"Name": "Opening", "Clip": "Opening", "Transitions": [{"To": "Closed", "Fade": 0.4}]},
                   {"Name": "Broken", "Clip": "Opening"}],
        "Transitions": [{"Trigger": "Reset", "To": "Closed", "Fade": 0}, {"Trigger": "Break", "To": "Broken", "Fade": 0}]}})"},
    {"Chest.json", R"({"Type": "Template", "Data": {"Name": "Chest", "Components": [{"Type": "ClipPlayer"}, {"Type": "TestBell"},
        {"Type": "Animator", "Data": {"Controller": "Moods"}}], "Children": [{"Name": "Lid", "Position": [0, 1, 0]}, {"Name": "Gold", "Active": false}]}})"}};

class AnimatorTest : public testing::Test {
protected:
    AnimatorTest() {
        chest = &engine->GetStage().Create(*engine->GetAssets().Load<Template>("Chest"));
        animator = chest->Find<Animator>().Get();
    }

    void Run(float seconds) {
        for (; seconds > 0.01f; seconds -= 0.1f) engine->RunFrame(0.1f);
    }
    float LidHeight() const { return chest->FindChild("Lid")->LocalPosition().y; }
    bool ShowsGold() const { return chest->FindChild("Gold")->IsActive(); }

    TestEngine engine{k_animatorFiles};
    SceneObject* chest;
    Animator* animator;
};

TEST_F(AnimatorTest, TriggersAndEndedClipsLeadFromStateToState) {
    Run(0.2f);
    EXPECT_EQ(animator->CurrentState(), "Closed");
    animator->SetTrigger("Open");
    Run(0.2f);
    EXPECT_EQ(animator->CurrentState(), "Opening");
    EXPECT_EQ(LidHeight(), 5);
    EXPECT_TRUE(ShowsGold());

    animator->SetTrigger("Open");  // the trigger waits for a state that has a transition for it
    Run(0.4f);
    EXPECT_EQ(animator->CurrentState(), "Closed");
    Run(0.1f);
    EXPECT_EQ(animator->CurrentState(), "Opening");
    animator->SetTrigger("Reset");
    animator->ResetAllTriggers();
    Run(0.1f);
    EXPECT_EQ(animator->CurrentState(), "Opening");
    EXPECT_THROW(animator->SetTrigger("Fly"), Error);
}

TEST_F(AnimatorTest, CanSkipWhatItWouldDoInSomeTime) {
    animator->SetTrigger("Open");
    animator->Advance(0.3f);
    EXPECT_EQ(animator->CurrentState(), "Opening");
    EXPECT_EQ(LidHeight(), 5);
    animator->Advance(0.8f);
    EXPECT_EQ(animator->CurrentState(), "Closed");
    EXPECT_EQ(LidHeight(), 1);
    EXPECT_EQ(chest->Find<TestBell>()->rings, 0) << "what is skipped calls nothing";
    animator->SetTrigger("Open");
    Run(0.5f);
    EXPECT_EQ(chest->Find<TestBell>()->rings, 1);
}

TEST_F(AnimatorTest, WhatAClipLeavesAloneGlidesBackToTheTemplatesPose) {
    animator->SetTrigger("Open");
    Run(0.7f);
    EXPECT_EQ(animator->CurrentState(), "Closed");
    EXPECT_FALSE(ShowsGold());
    EXPECT_GT(LidHeight(), 1);
    Run(0.5f);
    EXPECT_EQ(LidHeight(), 1);
}

TEST_F(AnimatorTest, AStateKeepsTheLastPoseOfItsClip) {
    animator->SetTrigger("Break");
    Run(1);
    EXPECT_EQ(LidHeight(), 5);
    EXPECT_TRUE(ShowsGold());
}

TEST_F(AnimatorTest, EveryAnimatorHasBehavioursOfItsOwn) {
    Run(0.6f);
    SceneObject& second = engine->GetStage().Create(*engine->GetAssets().Load<Template>("Chest"));
    Run(0.5f);
    EXPECT_EQ(animator->CurrentState(), "Opening");
    EXPECT_EQ(second.Find<Animator>()->CurrentState(), "Closed");
    chest->SetActive(false);
    chest->SetActive(true);
    EXPECT_EQ(animator->CurrentState(), "Closed");
}

TEST(AnimatorWithoutAController, IsToldOfAndStandsStill) {
    TestEngine engine({{"Bare.json", R"({"Type": "Template", "Data": {"Components": [
        {"Type": "ClipPlayer"}, {"Type": "Animator", "Data": {"Controller": null}}]}})"}});
    LogLines log;
    const SceneObject& bare = engine->GetStage().Create(*engine->GetAssets().Load<Template>("Bare"));
    engine->RunFrame(0.1f);
    EXPECT_EQ(bare.Find<Animator>()->CurrentState(), "");
    EXPECT_THAT(log.errors, testing::ElementsAre(HasSubstr("needs a controller")));
}

TEST(AnimatorController, TellsWhatIsWrongWithItsData) {
    TestEngine engine({{"Loop.json", R"({"Type": "Clip", "Data": {"Length": 1, "Loop": true, "Tracks": []}})"},
                       {"Bad.json", R"({"Type": "AnimatorController", "Data": {
        "States": [{"Name": "A", "Clip": "Loop", "Transitions": [{"Trigger": "Go", "To": "Nowhere"}, {"To": "B"}], "Behaviours": [{"Type": "TestPatience"}]},
                   {"Name": "B"}, {"Name": "B", "Clip": "Loop"}],
        "Transitions": [{"To": "A"}]}})"}});
    LogLines log;
    engine->GetAssets().Load<AnimatorController>("Bad");
    ASSERT_EQ(log.errors.size(), 1);
    for (const char* problem : {"\"A\" leads to \"Nowhere\"", "\"A\" waits for the end of a loop", "the chest never opens",
                                "\"B\" has no clip", "\"B\" is there twice", "to \"A\" can't be taken"}) {
        EXPECT_THAT(log.errors.front(), HasSubstr(problem));
    }
}

}  // namespace
}  // namespace engine
