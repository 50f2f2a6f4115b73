/*
 * Creates a blocker from a template written inline, then gives its handler one colour after
 * another and looks at which child signs are active. Setting a colour adds to what is shown and
 * takes nothing away, so the order of the calls matters.
 */
#include <gtest/gtest.h>

#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "match3/blockers/objective_colour_entity_handler.h"
#include "test_engine.h"

namespace match3 {
namespace {

TEST(ObjectiveColourEntityHandlerTest, ShowsWhatBelongsToTheColourAndHidesNothing) {
    TestEngine engine({{"Blocker.json", R"({"Type": "Template", "Data": {"Name": "Blocker",
        "Children": [{"Name": "RedSign", "Active": false}, {"Name": "BlueSign", "Active": false}, {"Name": "Mouth", "Position": [2, 3, 1]}],
        "Components": [{"Type": "ObjectiveColourEntityHandler", "Data": {"ObjectiveTarget": "Mouth", "ObjectiveColourObjectsPairings": [
            {"MatchColour": "Red", "ColourObjects": ["RedSign"]}, {"MatchColour": "Blue", "ColourObjects": ["BlueSign"]}]}}]}})"}});
    engine::SceneObject& blocker = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Blocker"));
    auto& handler = *blocker.Find<ObjectiveColourEntityHandler>();
    EXPECT_EQ(handler.ObjectiveTargetPosition(), NumberVector2(2, 3));
    const auto shown = [&blocker] { return std::pair(blocker.Children()[0]->IsActive(), blocker.Children()[1]->IsActive()); };
    // No pairing names Green, so both signs stay inactive, as the template has them. This has to
    // come before the other colours.
    handler.SetObjectiveColour(MatchColorEnum::Green);
    EXPECT_EQ(shown(), std::pair(false, false));
    handler.SetObjectiveColour(MatchColorEnum::Red);
    handler.SetObjectiveColour(MatchColorEnum::Blue);
    // RedSign is still active after the change to Blue, hence true for both.
    EXPECT_EQ(shown(), std::pair(true, true));
}

}  // namespace
}  // namespace match3
