// Parts from which templates of pieces are made, for their clips and modules to use.
#include <gtest/gtest.h>

#include "engine/app/screen.h"
#include "engine/assets/assets.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "match3/views/bridge/message_listeners.h"
#include "match3/views/bridge/scene_effects.h"
#include "match3/views/bridge/screen_scale.h"
#include "match3/views/pieces/cover_views.h"
#include "match3/views/pieces/followers.h"
#include "match3/views/pieces/small_views.h"
#include "match3/views/pieces/tile_view.h"
#include "test_engine.h"

namespace match3 {
namespace {

using engine::SceneObject;

// The tests make objects from small templates held in memory and drive the components on them,
// either by direct calls or by running frames of the engine. Make loads a template by name and
// puts a new object on the stage, and the test then finds the component it needs by type.
// Components that work by themselves, such as followers and scalers, show their result only after
// a frame has run, while the others are checked right after the call. Each test has an engine of
// its own, so a search of the stage finds only what that test has made.
class Match3TemplateParts : public testing::Test {
protected:
    // The object belongs to the stage. The reference is good only until the object is destroyed
    // and the frame ends.
    SceneObject& Make(const char* path) { return engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>(path)); }

    // The keys are file names, and assets are named without the ending: "Flame" as a SpawnedObject
    // means Flame.json. Within the data, ":ParticleSystem" names a component on the same object
    // and "Eyes:AnimationFSMMono" one on the child Eyes. When a component or child is renamed, the
    // references to it must change too.
    TestEngine engine{{
        {"Flame.json", R"({"Type": "Template", "Data": {"Name": "Flame", "Components": [
            {"Type": "FollowTargetConstraint"}, {"Type": "ParticleSystem"},
            {"Type": "StopWithInvalidTarget", "Data": {"Constraint": ":FollowTargetConstraint", "Vfx": ":ParticleSystem"}}]}})"},
        {"Rocket.json", R"({"Type": "Template", "Data": {"Name": "Rocket", "Position": [1, 0, 0], "Components": [
            {"Type": "SpawnFollowConstrainedObject", "Data": {"Locator": "Tail", "SpawnedObject": "Flame"}}],
          "Children": [{"Name": "Tail", "Position": [0, -1, 0]}]}})"},
        {"Basket.json", R"({"Type": "Template", "Data": {"Name": "Basket", "Position": [4.5, 4.5, 0], "Components": [
            {"Type": "ContainerDispensePositionProvider", "Data": {"OrderedRemovableContents": ["A", "B"]}}],
          "Children": [{"Name": "A", "Position": [1, 0, 0]}, {"Name": "B", "Position": [0, 2, 0]}]}})"},
        {"Hedge.json", R"({"Type": "Template", "Data": {"Name": "Hedge", "Components": [
            {"Type": "AdjacentTileView", "Data": {"AdjacencyObjects": [
                {"AdjacencyRules": ["Up", "Left"], "AdjacencyObjects": ["Corner"]},
                {"AdjacencyRules": ["Up"], "AdjacencyObjects": ["Edge"]},
                {"AdjacencyRules": [], "AdjacencyObjects": ["Alone"]}]}}],
          "Children": [{"Name": "Corner"}, {"Name": "Edge"}, {"Name": "Alone"}]}})"},
        {"Dot.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"><rect width="4" height="4"/></svg>)"},
        {"Moss.json", R"({"Type": "Template", "Data": {"Name": "Moss", "Components": [
            {"Type": "SpriteRenderer"}, {"Type": "RandomSprite"}, {"Type": "SingleTileHPView", "Data": {"HpView": ":TileHPView"}},
            {"Type": "TileSegmentForHP", "Data": {"SpriteRenderer": ":SpriteRenderer", "Adjacency": [{"Rule": "All", "SegmentSpriteOptions": ["Dot"]}]}},
            {"Type": "TileHPView", "Data": {"Centre": ":RandomSprite",
                "UpLeft": ":TileSegmentForHP", "Up": ":TileSegmentForHP", "UpRight": ":TileSegmentForHP", "Left": ":TileSegmentForHP",
                "Right": ":TileSegmentForHP", "DownLeft": ":TileSegmentForHP", "Down": ":TileSegmentForHP", "DownRight": ":TileSegmentForHP"}}]}})"},
        {"Face.json", R"({"Type": "Template", "Data": {"Name": "Face", "Components": [
            {"Type": "AnimationSpriteSwapperMono", "Data": {"DefaultSpriteRendererIdentifier": "Eyes:SpriteRendererIdentifier",
                "SpriteRendererIdentifiers": ["Eyes:SpriteRendererIdentifier", "Mouth:SpriteRendererIdentifier"]}},
            {"Type": "EntityChildAnimationTrigger", "Data": {"ChildAnimations": ["Eyes:AnimationFSMMono", "Mouth:AnimationFSMMono"]}}],
          "Children": [
            {"Name": "Eyes", "Components": [{"Type": "SpriteRenderer"}, {"Type": "SpriteRendererIdentifier", "Data": {"Identifier": "eyes"}},
                {"Type": "ClipPlayer"}, {"Type": "AnimationFSMMono", "Data": {"States": {"Smile": "Smile"}}}]},
            {"Name": "Mouth", "Components": [{"Type": "SpriteRenderer"}, {"Type": "SpriteRendererIdentifier", "Data": {"Identifier": "mouth"}},
                {"Type": "ClipPlayer"}, {"Type": "AnimationFSMMono", "Data": {"States": {"Smile": "Smile"}}}]}]}})"},
        {"Smile.json", R"({"Type": "Clip", "Data": {"Length": 1}})"},
        {"Dust.json", R"({"Type": "Template", "Data": {"Name": "Dust", "Components": [{"Type": "ParticleSystem"}]}})"},
        {"Messages.json", R"({"Type": "ParticleEffectDictionarySO", "Data": {"Dictionary": {"Landed": "Dust"}}})"},
        {"Rug.json", R"({"Type": "Template", "Data": {"Name": "Rug", "Position": [2, 3, 0], "Components": [{"Type": "EntityViewMono"},
            {"Type": "EVMLParticleEffectTrigger", "Data": {"ParticleEffectsForMessages": "Messages", "EntityViewMono": ":EntityViewMono"}},
            {"Type": "ShorteningCoverOverlayViewMono"}]}})"},
        {"Sign.json", R"({"Type": "Template", "Data": {"Name": "Sign", "Rect": {"SizeDelta": [400, 10]}, "Components": [
            {"Type": "Label", "Data": {"Text": "Two", "FontSize": 30}},
            {"Type": "ScaleWithTextMono", "Data": {"ScaleVertical": true, "ScaleMultiplier": [1, 2]}}]}})"},
        {"Sky.json", R"({"Type": "Template", "Data": {"Name": "Sky", "Components": [
            {"Type": "ScaleWithReferenceResolution", "Data": {"ScaleMode": "Smallest", "ReferenceResolution": [100, 400], "MaxScale": 3}}]}})"},
    }};
};

TEST_F(Match3TemplateParts, AnEffectFollowsItsTargetAndRunsOutWhenThatGoes) {
    SceneObject& rocket = Make("Rocket");
    // The flame isn't part of the rocket's template. It is spawned by the rocket's component, so a
    // frame has to run before the test looks for it.
    engine->RunFrame(0.1f);
    const auto flame = engine->GetStage().Find<FollowTargetConstraint>();
    ASSERT_TRUE(flame);
    // This reference is used again after the rocket is destroyed. That works because the flame is
    // an object of its own and doesn't go with its target.
    auto& fire = *flame->Object().Find<engine::ParticleSystem>();
    rocket.SetPosition({5, 5, 0});
    engine->RunFrame(0.1f);
    // The flame follows the child Tail, which lies one below the rocket: (5, 5, 0) and (0, -1, 0)
    // make (5, 4, 0).
    EXPECT_EQ(flame->Object().Position(), glm::vec3(5, 4, 0));
    EXPECT_TRUE(fire.IsEmitting());

    rocket.Destroy();
    // The rocket mustn't be touched from here on. The flame gets two frames to find its target
    // gone, and then it has to stay where it last was, without new particles.
    for (int frame = 0; frame < 2; ++frame) engine->RunFrame(0.1f);
    EXPECT_EQ(flame->Object().Position(), glm::vec3(5, 4, 0));
    EXPECT_FALSE(fire.IsEmitting());
}

TEST_F(Match3TemplateParts, AnEffectCanBeEndedBeforeItsTarget) {
    SceneObject& rocket = Make("Rocket");
    engine->RunFrame(0.1f);
    // The rocket stays alive here, so the flame can't stop for want of a target. The flame itself
    // must remain as well, since the check below still finds it on the stage.
    rocket.Find<SpawnFollowConstrainedObject>()->EndEffectWithoutDestroying();
    engine->RunFrame(0.1f);
    EXPECT_FALSE(engine->GetStage().Find<FollowTargetConstraint>()->Object().Find<engine::ParticleSystem>()->IsEmitting());
}

TEST_F(Match3TemplateParts, AContainerLetsThingsOutOfEachContentAndThenOfItself) {
    auto& places = *Make("Basket").Find<ContainerDispensePositionProvider>();
    // The basket is at (4.5, 4.5) and A lies 1 to its right, at (5.5, 4.5). Fractions are dropped
    // to get the cell, which gives (5, 4).
    EXPECT_EQ(places.GetNext(), NumberVector2(5, 4));
    // Each call moves on to the next content in the listed order, so the order of these checks
    // matters. B is at (4.5, 6.5), in cell (4, 6).
    EXPECT_EQ(places.GetNext(), NumberVector2(4, 6));
    EXPECT_EQ(places.GetNext(), NumberVector2(4, 4));
    // Once the contents are used up, the basket's own cell is given again and again.
    EXPECT_EQ(places.GetNext(), NumberVector2(4, 4));
}

TEST_F(Match3TemplateParts, ATileShowsTheFirstEntryThatFitsItsNeighbours) {
    SceneObject& hedge = Make("Hedge");
    const auto shownFor = [&hedge](std::initializer_list<TileableDirection> neighbours) {
        int flags = 0;
        // Adding works like setting bits only while each direction is named once in a call.
        for (const TileableDirection direction : neighbours) flags += static_cast<int>(direction);
        hedge.Find<AdjacentTileView>()->UpdateConfiguration(flags, 1);
        std::string shown;
        // The names of all active parts are joined, so a part that wrongly stays on from an
        // earlier call would show up in the result, as in "CornerEdge".
        for (const SceneObject* part : hedge.Children()) shown += part->IsActive() ? part->Name() : "";
        return shown;
    };
    using enum TileableDirection;
    // Down isn't in the rule, and an extra neighbour doesn't prevent a match. Edge would fit too,
    // as it asks only for Up, so Corner must come first in the template.
    EXPECT_EQ(shownFor({Up, Left, Down}), "Corner");
    EXPECT_EQ(shownFor({Up, Right}), "Edge");
    // Neither of the first two entries fits without Up. The last one has no rules and therefore
    // fits whatever is left, which is why it stands at the end.
    EXPECT_EQ(shownFor({Left}), "Alone");
}

TEST_F(Match3TemplateParts, ASingleTileKeepsTheLookOfItsFirstNeighbours) {
    SceneObject& moss = Make("Moss");
    auto& tile = *moss.Find<SingleTileHPView>();
    tile.Initialise();
    // RandomSprite has no sprites listed in the template, so the picture can only come from the
    // segments, whose one option is Dot.
    tile.UpdateConfiguration(255, 1);  // a tile with neighbours on all sides
    EXPECT_TRUE(moss.Find<engine::SpriteRenderer>()->GetSprite());
    // All neighbours are gone now, but the tile must keep the picture it got from the first call.
    tile.UpdateConfiguration(0, 1);
    EXPECT_TRUE(moss.Find<engine::SpriteRenderer>()->GetSprite());
}

TEST_F(Match3TemplateParts, AClipReachesPartsOfItsView) {
    SceneObject& face = Make("Face");
    const auto spriteOf = [&face](const char* part) { return face.FindChild(part)->Find<engine::SpriteRenderer>()->GetSprite(); };
    const auto dot = engine->GetAssets().Load<engine::Sprite>("Dot");
    auto& swapper = *face.Find<AnimationSpriteSwapperMono>();
    // No renderer has been chosen yet, so the sprite goes to the template's default, the one on
    // Eyes. Mouth must stay as it was.
    swapper.SetSprite(dot);
    EXPECT_EQ(spriteOf("Eyes"), dot);
    EXPECT_NE(spriteOf("Mouth"), dot);
    // The name is the Identifier given in the template, "mouth" in small letters, and not the
    // child's name "Mouth". The choice holds for the SetSprite that follows.
    swapper.SetSpriteRendererByIdentifier("mouth");
    swapper.SetSprite(dot);
    EXPECT_EQ(spriteOf("Mouth"), dot);

    face.Find<EntityChildAnimationTrigger>()->TriggerAnimationOnChildren("Smile");
    for (const char* part : {"Eyes", "Mouth"}) {
        // No frame has run since the trigger, so both children must have entered the state during
        // the call itself.
        EXPECT_EQ(face.FindChild(part)->Find<presentation::AnimationFSMMono>()->GetCurrentState(), "Smile");
    }

    face.Add<RippleEffect>().FinishEffect();
    // FinishEffect removes the object only when the frame ends. The Ref notices that and turns
    // false, while the plain references face and swapper are dead after EndFrame, so this has to
    // stay the last step of the test.
    const engine::Ref<SceneObject> gone = &face;
    engine->GetStage().EndFrame();
    EXPECT_FALSE(gone);
}

TEST_F(Match3TemplateParts, MessagesAndClipsMakeEffectsAtThePlaceOfTheirView) {
    auto& effects = engine->GetStage().Create("Effects").Add<MatchGameSceneEffectsMono>();
    SceneObject& rug = Make("Rug");
    // The view must know the scene's effects before a message arrives, because the triggers below
    // make their effects through it.
    rug.Find<EntityViewMono>()->Setup(effects);
    // Only dust exactly at the rug's position counts, so an effect made at the stage's origin
    // would be missed and fail the test.
    const auto countDust = [&] {
        int count = 0;
        for (const auto* dust : engine->GetStage().FindAll<engine::ParticleSystem>())
            count += dust->Object().Position() == glm::vec3(2, 3, 0);
        return count;
    };
    auto& trigger = *rug.Find<EVMLParticleEffectTrigger>();
    // The dictionary has an entry for "Landed" alone. Another message must be reported as ignored
    // and leave nothing on the stage.
    EXPECT_EQ(trigger.ReceiveMessage("Lost"), EntityViewMessageResponseEnum::Ignored);
    EXPECT_EQ(countDust(), 0);
    EXPECT_EQ(trigger.ReceiveMessage("Landed"), EntityViewMessageResponseEnum::Responded);
    EXPECT_EQ(countDust(), 1);

    auto& roll = *rug.Find<ShorteningCoverOverlayViewMono>();
    roll.Setup(rug.Find<EntityViewMono>());
    engine::OperationCall call;
    // A clip's call brings the template along as its asset, so this way needs no entry in the
    // dictionary.
    call.asset = engine->GetAssets().Load<engine::Template>("Dust");
    roll.InvokePFX(call);
    // The dust from the message is still there, as no frame has run, so the count goes from 1 to
    // 2.
    EXPECT_EQ(countDust(), 2);
}

TEST_F(Match3TemplateParts, SomePartsAreAsLargeAsTheScreenOrTheirTextWants) {
    // The size is set before the sky's first frame, in which its scale is worked out. Both factors
    // are below the template's MaxScale of 3, so that limit plays no part here.
    engine->GetScreen().SetSize({200, 1000});
    SceneObject& sky = Make("Sky");
    engine->RunFrame(0.1f);
    EXPECT_EQ(sky.LocalScale(), glm::vec3(2));  // scaled by the width's factor 2, not by the height's 2.5

    SceneObject& sign = Make("Sign");
    engine->RunFrame(0.1f);
    // This is the height the text asks for when it may be 400 wide, the width of the sign.
    const float wanted = sign.Find<engine::Label>()->PreferredSize(400).y;
    // The template's height is 10. A text that needs more makes sure that the size checked next
    // can't be the one the sign started with.
    EXPECT_GT(wanted, 10);
    // Only the height follows the text, multiplied by the second number of ScaleMultiplier. The
    // width stays at 400, as only ScaleVertical is set.
    EXPECT_EQ(sign.LocalRect().Size(), glm::vec2(400, 2 * wanted));
}

}  // namespace
}  // namespace match3
