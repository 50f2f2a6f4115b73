/*
 * Lets rival bids decide which parts of a HUD are shown, and listens to the animation states that
 * follow. Bids are collected while a frame runs, and the service's LateUpdate settles them, so a
 * bid withdrawn before then leaves no trace. Of the parts, the dice alone have an animator here;
 * the state names it announces are recorded and handed out by EndFrame.
 */
#include <gmock/gmock.h>

#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/presentation/shared_ui/shared_ui_service.h"
#include "test_engine.h"

using testing::ElementsAre;

namespace presentation {
namespace {

enum class MatchHUDTypes { Objectives, BackgroundFade, Dice, Lives, Currency };
using Service = SharedUIService<MatchHUDTypes>;
using Bid = Service::Manager::Preferences;

// Gives the template a concrete class, which the registration below makes available to the JSON
// under the name "TestHud".
class TestHud : public SharedUIMono<MatchHUDTypes> {};
const engine::Registered<TestHud> s_hud;

// A HUD that is shown by default and animates its dice only.
class SharedUITest : public testing::Test, public engine::Living {
protected:
    SharedUITest() { dice.StateChanged.Add(this, &SharedUITest::OnStateChanged); }
    void OnStateChanged(const std::string&, const std::string& state) { played.push_back(state); }

    // Ends the frame, and returns the animations that the dice play then.
    std::vector<std::string> EndFrame() {
        service.LateUpdate();
        // Hands over the recorded states and empties the list, so that the next call reports its
        // own frame alone.
        return std::exchange(played, {});
    }

    TestEngine engine{
        {{"Move.json", R"({"Type": "Clip", "Data": {"Length": 0.2}})"},
         {"HUD.json",
          R"({"Type": "Template", "Data": {"Components": [{"Type": "TestHud", "Data": {"AnimatorsMap": {"Dice": ":AnimationFSMMono"}}},
                           {"Type": "ClipPlayer"}, {"Type": "AnimationFSMMono", "Data": {"States": {"Show": "Move", "Hide": "Move"}}}]}})"}}};
    engine::SceneObject& object = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("HUD"));
    AnimationFSMMono& dice = *object.Find<AnimationFSMMono>();
    Service service{*object.Find<TestHud>(), true, true};
    std::vector<std::string> played;
};

TEST_F(SharedUITest, TheHighestBidDecidesOnceAFrame) {
    const Bid show{MatchHUDTypes::Dice, 5, true, {}}, hide{MatchHUDTypes::Dice, 10, false, {}}, lives{MatchHUDTypes::Lives, 10, false, {}};
    service.AddContestants({show});
    EXPECT_THAT(EndFrame(), ElementsAre());  // nothing plays, because the dice are shown already
    service.AddContestants({hide, lives});
    EXPECT_TRUE(played.empty());
    EXPECT_THAT(EndFrame(), ElementsAre("Hide"));
    EXPECT_TRUE(service.View().IsPlaying());
    // This compares the value inside the optional: the state of the dice is known, and it is
    // hidden. For Lives the optional itself is empty, because no animator belongs to it, even
    // though a bid was placed.
    EXPECT_EQ(service.View().TryGetSharedUIState(MatchHUDTypes::Dice), false);
    EXPECT_FALSE(service.View().TryGetSharedUIState(MatchHUDTypes::Lives));
    // The bid with priority 5 was there all along and takes over once the higher one is gone.
    service.RemoveContestants({hide});
    EXPECT_THAT(EndFrame(), ElementsAre("Show"));
    service.RemoveContestants({show});
    EXPECT_THAT(EndFrame(), ElementsAre());  // without bids the dice stay as they are

    service.AddContestants({hide});
    service.RemoveContestants({hide});
    service.AddContestants({show});
    EXPECT_THAT(EndFrame(), ElementsAre());  // the bid to hide came and went within the frame
    object.SetActive(false);
    EXPECT_FALSE(service.View().IsPlaying());
}

TEST_F(SharedUITest, APortableContestantPlacesItsBidsOnce) {
    // Bids with priority 2 to hide all the types.
    SharedUIPortableContestant<MatchHUDTypes> conflict(service, Service::Manager::All(2, false));
    conflict.RetractBids();
    conflict.PresentBids();
    // Were the bids placed twice, the single retraction below would leave one behind. Its priority
    // of 2 would beat the 0 of the later bid, and "Show" would not play.
    conflict.PresentBids();
    EXPECT_THAT(EndFrame(), ElementsAre("Hide"));
    conflict.RetractBids();
    service.AddContestants({{MatchHUDTypes::Dice, 0, true, {}}});
    EXPECT_THAT(EndFrame(), ElementsAre("Show"));
}

}  // namespace
}  // namespace presentation
