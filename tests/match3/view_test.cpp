// How modules steer views, and what a type of entity says in data.
#include <gtest/gtest.h>

#include "engine/data/data_type.h"
#include "engine/data/members.h"
#include "engine/data/reader.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {
namespace {

// The three numbers of a driver are its weight, the share that it leaves to those after it, and
// its priority, lowest first. Base adds (1, 0, 0) and leaves 0.5. Swap adds 2 * 0.5 * (0, 1, 0)
// and leaves 0, so nothing of CutOff comes through and the sum is (1, 1, 0).
TEST(Match3ViewMixers, WeighDriversByPriority) {
    EVDMAdditiveVector3 position;
    EVDMMultiplicativeVector3 scale;
    EVDVector3 base("Base", true, 1, 0.5f, 1, {1, 0, 0});
    EVDVector3 swap("Swap", true, 2, 0, 2, {0, 1, 0});
    EVDVector3 cutOff("CutOff", true, 1, 0, 3, {9, 9, 9});
    // They are added in reverse, to show that priority decides and not the order of adding.
    for (EVDVector3* driver : {&cutOff, &swap, &base}) position.AddDriver(*driver);
    EXPECT_TRUE(position.NeedsUpdate());
    position.Update();
    EXPECT_EQ(position.CurrentValue(), NumberVector3(1, 1, 0));
    // Without Swap, the 0.5 that Base leaves goes to CutOff: (1, 0, 0) + 0.5 * (9, 9, 9) = (5.5,
    // 4.5, 4.5).
    swap.SetActive(false);
    EXPECT_TRUE(position.NeedsUpdate());
    position.Update();
    EXPECT_EQ(position.CurrentValue(), NumberVector3(5.5f, 4.5f, 4.5f));
    position.RemoveDriver(cutOff);
    position.Update();
    EXPECT_EQ(position.CurrentValue(), NumberVector3(1, 0, 0));

    // A multiplicative mixer starts from 1, and a weight of 0.5 goes half of the way to the value
    // 2, which gives 1.5 on each axis.
    EVDVector3 half("Half", true, 0.5f, 0, 0, {2, 2, 2});
    scale.AddDriver(half);
    scale.Update();
    EXPECT_EQ(scale.CurrentValue(), NumberVector3(1.5f));
}

TEST(Match3ViewMixers, ShowTheFirstAnimationThatIsActive) {
    EVDMAnimation mixer;
    EntityViewAnimationInstance idle(EntityViewAnimation("Idle", 1, true));
    EntityViewAnimationInstance hit(EntityViewAnimation("Hit", 0.5f, false));
    // Hit has priority 0 and Idle 5, so Hit goes first as soon as it is active. Until then Idle is
    // shown.
    EVDAnimation idleDriver("Idle", true, 1, 0, 5, idle);
    EVDAnimation hitDriver("Hit", false, 1, 0, 0, hit);
    mixer.AddDriver(idleDriver);
    mixer.AddDriver(hitDriver);
    mixer.Update();
    EXPECT_EQ(mixer.CurrentValue().Get(), &idle);
    hitDriver.SetActive(true);
    mixer.Update();
    EXPECT_EQ(mixer.CurrentValue().Get(), &hit);
    // The animation moves on by itself, and its mixer must tell the view to update.
    hit.SetTimeRate(1);
    // Settles the changes made so far, so that NeedsUpdate below answers for the animation's own
    // steps alone.
    mixer.Update();
    hit.Update(0.1f);
    EXPECT_FALSE(mixer.NeedsUpdate());  // the first step shows the animation's start, as before
    // Half of the 0.5 seconds, hence a progress of 0.5. Had the step of 0.1 before it counted, the
    // progress would be 0.7.
    hit.Update(0.25f);
    EXPECT_TRUE(mixer.NeedsUpdate());
    EXPECT_FLOAT_EQ(hit.Progress(), 0.5f);
    hit.Update(9);
    EXPECT_TRUE(hit.Complete());
}

TEST(Match3ViewAnimation, ASequenceStaysWithItsLast) {
    // The first step only shows the start, so three steps of 0.5 make one second: Intro is over
    // and Loop stands at 0. The next three all count, and 1.5 of Loop's 2 seconds is 0.75.
    EntityViewAnimationSequenceInstance sequence({{"Intro", 1, false}, {"Loop", 2, true}});
    sequence.SetTimeRate(1);
    for (int step = 0; step < 3; ++step) sequence.Update(0.5f);
    EXPECT_EQ(sequence.Animation()->Name(), "Loop");
    EXPECT_EQ(sequence.Progress(), 0);
    for (int step = 0; step < 3; ++step) sequence.Update(0.5f);
    EXPECT_FLOAT_EQ(sequence.Progress(), 0.75f);
    EXPECT_FALSE(sequence.Complete());
}

TEST(Match3Specification, HasASectionForWhatTheTypeCanDo) {
    EntitySpecification token;
    engine::DataReader reader;
    // Each "Type" names the class to make for its "Data". Sections and members that are left out
    // show what the defaults are.
    engine::ReadMembers(token, engine::ParseJson(R"({
        "EntityType": "TokenRed",
        "Dynamics": {"Type": "GravityDynamicsSpecification", "Data": {
            "EntitySpeedSettings": {"Type": "EntitySpeedSettings", "Data": {"MaximumSpeed": 20}},
            "LandingAnimationViewDriver": {"AnimationName": "Land"}}},
        "Matching": {"Color": {"MatchType": "Red"}},
        "Damage": {"Damageables": [{"Type": "DamageableSpecification", "Data": {
            "AcceptorType": "Lifecycle",
            "SpecificDamageFilter": {"Type": "UniqueSpecificDamageFilterSpecification", "Data": {"Mask": 2, "AllowedReasons": 12}}}}]},
        "EntityRules": {"RulesSpecifications": [{"Name": "Pressable"}, {"Name": "IgnoreAttachToGrid", "Parameters": "true"}]}
    })"),
                        reader);
    EXPECT_EQ(token.width, 1);
    // There is no section for health in the data, so its pointer stays empty.
    EXPECT_FALSE(token.health);
    const auto* gravity = dynamic_cast<const GravityDynamicsSpecification*>(token.dynamics.get());
    // Has to be an ASSERT, since the lines below dereference the pointer.
    ASSERT_TRUE(gravity);
    EXPECT_EQ(gravity->entitySpeedSettings->maximumSpeed, 20);
    // Not in the data above, so 64 is the default, which stays beside the maximum speed that was
    // read.
    EXPECT_EQ(gravity->entitySpeedSettings->acceleration, 64);
    EXPECT_EQ(gravity->landingAnimationViewDriver->animationName, "Land");
    EXPECT_FALSE(gravity->flowingAnimationViewDriver);
    EXPECT_EQ(token.matching->color.matchType, MatchColorEnum::Red);
    // The reasons are flags in one number: the 12 in the data is 4 + 8, the two reasons together.
    EXPECT_EQ(token.damage->damageables[0]->specificDamageFilter->allowedReasons,
              DamageReasonEnum::Special | DamageReasonEnum::InGameBoost);
    // The value of a rule stays text, and a rule that isn't listed gives std::nullopt rather than
    // an empty string.
    EXPECT_EQ(token.entityRules->TryGetRuleValue("IgnoreAttachToGrid"), "true");
    EXPECT_EQ(token.entityRules->TryGetRuleValue("Activatable"), std::nullopt);
}

}  // namespace
}  // namespace match3
