// The pictures of blockers that stretch over several cells.
#include <gtest/gtest.h>

#include "engine/animation/clip_player.h"
#include "engine/assets/assets.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/foundation/maths/bezier_curve.h"
#include "match3/views/pieces/cover_views.h"
#include "match3/views/pieces/line_blocker_views.h"
#include "match3/views/pieces/particles_shadows.h"
#include "test_engine.h"

namespace match3 {
namespace {

// Drives blocker views, particle shadows and a curve by hand and compares the resulting numbers.
// The fixture tests load templates from JSON held in memory, create an object, call its view
// component and step the clip players in tenths of a second. The clips built here last one second
// and move a single position axis from 0 to 1, so an object's x, y or z shows how far a clip has
// got. Time moves in two halves, the clip players through Play and the view through
// TryUpdateAnimations, and a test has to call both.
std::string Clip(const char* axis, const char* more = "") {
    return std::string(R"({"Type": "Clip", "Data": {"Length": 1, "Tracks": [{"Field": "Position.)") + axis +
           R"(", "Keys": [{"Time": 0, "Value": 0}, {"Time": 1, "Value": 1}]}])" + more + "}}";
}

class Match3BlockerViews : public testing::Test {
protected:
    engine::SceneObject& Make(const char* path) { return engine->GetStage().Create(*Load(path)); }
    std::shared_ptr<engine::Template> Load(const char* path) { return engine->GetAssets().Load<engine::Template>(path); }
    void Play(float seconds) {
        engine->GetClipPlayers().Advance(0);  // a clip that has just begun shows its first picture
        // The margin of 0.01 keeps rounding in the summed time from adding a step: 0.5 gives steps
        // at 0, 0.1, 0.2, 0.3 and 0.4, and 0.1 gives just one.
        for (float time = 0; time < seconds - 0.01f; time += 0.1f) engine->GetClipPlayers().Advance(0.1f);
    }

    // Assets are asked for without their ending, so Make("Line") finds Line.json. The views join
    // clip names from parts: a base name and a number, as in Collect3, or a base name, a number
    // and a direction, as in Grow2Right. GoogleTest builds a new fixture for each test, so no
    // playback carries over.
    TestEngine engine{{
        {"Line.json", R"({"Type": "Template", "Data": {"Name": "Line", "Components": [
            {"Type": "ClipPlayer", "Data": {"Clips": ["Grow", "Remove3", "Collect3", "Grow2Right", "Shrink1Up"]}},
            {"Type": "GrowingLineBlockerViewMono", "Data": {"GrowingAnimation": ":ClipPlayer", "GrowingAnimationName": "Grow", "GrowingRemovalAnimationName": "Remove",
                "GrowingCollectionAnimationName": "Collect", "CompletionAnimation": "Second:ClipPlayer", "CompletionAnimationName": "Grow", "CompletionAnimationStartDelay": 0.25}},
            {"Type": "VaryingLineBlockerViewMono", "Data": {"Animation": ":ClipPlayer", "GrowingAnimationName": "Grow", "ShrinkingAnimationName": "Shrink"}}],
          "Children": [{"Name": "Second", "Components": [{"Type": "ClipPlayer", "Data": {"Clips": ["Grow"]}}]}]}})"},
        {"Grow.json", Clip("x")},
        {"Remove3.json", Clip("y")},
        {"Collect3.json", Clip("z")},
        {"Grow2Right.json", Clip("y")},
        {"Shrink1Up.json", Clip("z")},
        {"Cover.json", R"({"Type": "Template", "Data": {"Name": "Cover", "Components": [
            {"Type": "ResizableViewMono", "Data": {"RowParents": ["0", "1", "2"], "TopRowSegmentOffset": [0, 0.5, 0], "RightColumnSegmentOffset": [0.25, 0, 0]}},
            {"Type": "ResizableCoverViewMono", "Data": {"TopRowParent": "Top", "TasslesParent": "Top"}}], "Children": [
          {"Name": "0", "Children": [{"Name": "a"}, {"Name": "b"}, {"Name": "c"}]}, {"Name": "1", "Children": [{"Name": "a"}, {"Name": "b"}, {"Name": "c"}]},
          {"Name": "2", "Children": [{"Name": "a"}, {"Name": "b"}, {"Name": "c"}]}, {"Name": "Top"}]}})"},
        {"Left.json", R"({"Type": "Template", "Data": {"Name": "Left"}})"},
        {"Middle.json", R"({"Type": "Template", "Data": {"Name": "Middle"}})"},
        {"Right.json", R"({"Type": "Template", "Data": {"Name": "Right"}})"},
        {"Chain.json",
         R"({"Type": "Template", "Data": {"Name": "Chain", "Components": [{"Type": "VerletRope", "Data": {"Iterations": 20, "NodeDistance": 0.5, "VelocityDampen": 0.1,
            "RemovalSpeed": [1, 1], "RemovalAnimationCurve": {"Keys": [{"Time": 0, "Value": 3}]}, "ChainRiseDelay": 0.2, "DestroyPendantPosition": [0, -5]}}]}})"},
    }};
};

TEST_F(Match3BlockerViews, AGrowingLineStopsAtItsTargetAndCompletes) {
    engine::SceneObject& line = Make("Line");
    auto& view = *line.Find<GrowingLineBlockerViewMono>();
    // Setting the progress only poses the clip: half a second of play afterwards must leave x at
    // 0.2.
    view.SetGrowingAnimationProgress(0.2f);
    Play(0.5f);
    EXPECT_FLOAT_EQ(line.LocalPosition().x, 0.2f);
    view.GrowToTargetProgress(0.2f, 0.5f);
    // From 0.2 to 0.5 is about three steps of a one-second clip, yet the update has to return true
    // in all eight. True therefore does not mean that the line is still moving.
    for (int i = 0; i < 8; ++i) {
        Play(0.1f);
        EXPECT_TRUE(view.TryUpdateAnimations(0.1f));
    }
    // One more step of the clip player alone shows that the clip is really halted at 0.5 and not
    // merely held back by the view's updates.
    Play(0.1f);
    EXPECT_FLOAT_EQ(line.LocalPosition().x, 0.5f);

    view.PlayCompletionAnimationToProgress(0.6f, 3);
    int updates = 0;
    // The cap of 30 ends the loop if the view never reports its end; the check on the count then
    // fails.
    for (; updates < 30 && view.TryUpdateAnimations(0.1f); ++updates) Play(0.1f);
    EXPECT_NEAR(updates, 9, 1);  // three updates of delay, and six until 0.6 is reached
    EXPECT_NEAR(line.FindChild("Second")->LocalPosition().x, 0.6f, 0.01f);
    // The height 3 picks the clip: "Collect" and 3 give Collect3. The clip's JSON says nothing
    // about looping, so the view has to ask for it.
    EXPECT_TRUE(line.Find<engine::ClipPlayer>()->Playback("Collect3")->isLooping);
}

// The blocker's module may be a little ahead of its picture.
TEST_F(Match3BlockerViews, ALineThatCompletesWhileItGrowsBecomesNoLonger) {
    engine::SceneObject& line = Make("Line");
    auto& view = *line.Find<GrowingLineBlockerViewMono>();
    view.GrowToTargetProgress(0.2f, 0.5f);
    view.PlayCompletionAnimationToProgress(0.6f, 4);  // there is no removal clip for a line of this height
    for (int i = 0; i < 8; ++i) {
        Play(0.1f);
        view.TryUpdateAnimations(0.1f);
    }
    // The completion runs on the clip player of Second, while this reads the line itself. Its own
    // growth must still halt at the earlier target of 0.5, neither running on to 0.6 nor to the
    // clip's end at 1.
    EXPECT_FLOAT_EQ(line.LocalPosition().x, 0.5f);
}

TEST_F(Match3BlockerViews, AVaryingLineTellsWhenItsClipHasEnded) {
    engine::SceneObject& line = Make("Line");
    auto& view = *line.Find<VaryingLineBlockerViewMono>();
    // Counts the updates that return true, with one step of play after each. A result of 20 is the
    // cap and means that the end was not reported.
    const auto updatesUntilEnd = [&] {
        int updates = 0;
        while (updates < 20 && view.TryUpdateAnimations(0.1f)) ++updates, Play(0.1f);
        return updates;
    };
    // True, Right and 2 select Grow2Right, which moves y; false, Up and 1 below select Shrink1Up,
    // which moves z.
    view.SetTargetProgress(0, 0.6f, true, Direction::Right, 2);
    // A clip held at 0.6 has not reached its end, so the update goes on returning true up to the
    // cap. With the target 1 below, it returns false after about ten steps of 0.1.
    EXPECT_EQ(updatesUntilEnd(), 20);
    EXPECT_NEAR(line.LocalPosition().y, 0.6f, 0.01f);
    view.SetTargetProgress(0, 1, false, Direction::Up, 1);
    EXPECT_NEAR(updatesUntilEnd(), 10, 1);
    EXPECT_FLOAT_EQ(line.LocalPosition().z, 1);
}

TEST_F(Match3BlockerViews, ACoverIsMadeOfNinePieces) {
    engine::SceneObject& cover = Make("Cover");
    // The cover is moved away from the origin before its pieces are made, so the positions below
    // also prove that the pieces follow their parent.
    cover.SetPosition({10, 0, 0});
    ResizableExtraProxySO pieces;
    pieces.topRowSegmentLeftCorner = pieces.leftEdgeSegment = pieces.bottomRowSegmentLeftCorner = Load("Left");
    pieces.topRowSegmentMiddle = pieces.centreSegment = pieces.bottomRowSegmentMiddle = Load("Middle");
    pieces.topRowSegmentRightCorner = pieces.rightEdgeSegment = pieces.bottomRowSegmentRightCorner = Load("Right");
    auto& view = *cover.Find<ResizableViewMono>();
    view.CreateResizableView(pieces, 3, 3);
    std::string names;
    for (const auto& row : view.ResizableViewSegments()) {
        // The first letters of Left, Middle and Right are enough to tell the pieces apart, so the
        // nine pieces read as one word, row by row.
        for (const engine::SceneObject* segment : row) names += segment->Name().front();
    }
    EXPECT_EQ(names, "LMRLMRLMR");
    EXPECT_EQ(view.ResizableViewSegments()[0][0]->Position(), glm::vec3(10, 0, 0));
    const glm::vec3 corner = view.ResizableViewSegments()[2][2]->Position();
    // The last piece is two cells from the cover's origin, and being in both the top row and the
    // right column it gets both offsets: x is 10 + 2 + 0.25 and y is 2 + 0.5.
    EXPECT_FLOAT_EQ(corner.x, 12.25f);
    EXPECT_FLOAT_EQ(corner.y, 2.5f);
    EXPECT_FLOAT_EQ(corner.z, -2.f / 3);

    // The view can be made as large as a board, whatever size its template was made for.
    view.CreateResizableView(pieces, 9, 9);
    // Column 8 gives 10 + 8 + 0.25. Nine rows also exceed the three RowParents that the template
    // lists.
    EXPECT_EQ(view.ResizableViewSegments()[8][8]->Position().x, 18.25f);
}

TEST_F(Match3BlockerViews, TheChainHangsAndIsPulledUpInTheEnd) {
    engine::SceneObject& anchor = engine->GetStage().Create("Anchor");
    ResizableCoverParts parts;
    parts.objectiveCordSegment = Load("Middle");
    parts.objectivePrefabs.Set("Red", Load("Right"));
    auto& rope = *Make("Chain").Find<VerletRope>();
    // No prefab is set for "Blue". The failed call must leave nothing behind on the anchor, or the
    // count of children after the next Setup would be higher than 5.
    EXPECT_THROW(rope.Setup(anchor, parts, "Blue", 4), engine::Error);
    rope.Setup(anchor, parts, "Red", 4);
    EXPECT_EQ(anchor.Children().Count(), 5);
    const auto step = [&rope](int steps) {
        for (int i = 0; i < steps; ++i) rope.OnFixedUpdate();
    };
    // The rope needs many steps to come to rest. Four lengths of NodeDistance 0.5 then put the
    // pendant 2 below the anchor.
    step(500);
    EXPECT_NEAR(rope.ObjectiveTargetTransform().Position().y, -2, 0.1f);

    struct Listener : engine::Living {
        void Hear() { ++heard; }
        int heard = 0;
    } listener;
    rope.OnChainSegmentsRemoved.Add(&listener, &Listener::Hear);
    rope.StartRemovalAnimation();
    // Nine steps must still lie within the ChainRiseDelay of 0.2, which holds only while a fixed
    // step is shorter than about 0.022.
    step(9);
    EXPECT_NEAR(rope.ObjectiveTargetTransform().Position().y, -2, 0.1f);
    step(1000);
    // The steps go on long after the removal is over, so a count of 1 shows that the event is not
    // raised again.
    EXPECT_EQ(listener.heard, 1);
    EXPECT_LT(rope.ObjectiveTargetTransform().Position().y, -5);
}

TEST(Match3ParticlesShadows, AreAsManyAsTheParticles) {
    TestEngine engine{{{"Sparks.json", R"({"Type": "Template", "Data": {"Name": "Sparks", "Components": [
        {"Type": "ParticleSystem", "Data": {"Main": {"PlayOnAwake": false}}},
        {"Type": "ParticlesShadowsRenderer", "Data": {"ParticleSystem": ":ParticleSystem", "PositionOffset": [4, 0, 0],
            "PositionOffsetCurve": {"Keys": [{"Time": 0, "Value": 0}, {"Time": 1, "Value": 1}]}}}]}})"}}};
    engine::SceneObject& sparks = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Sparks"));
    auto& particles = sparks.Find<engine::ParticleSystem>()->Particles();
    // The renderer matches its shadows to the particles in OnLateUpdate, so that has to run before
    // the active children are counted.
    const auto shadows = [&sparks] {
        sparks.Find<ParticlesShadowsRenderer>()->OnLateUpdate();
        return std::count_if(sparks.Children().begin(), sparks.Children().end(), [](const auto* shadow) { return shadow->IsActive(); });
    };
    engine::Particle halfOver;
    halfOver.position = {1, 2, 0};
    halfOver.startLifetime = 2;
    particles.assign(5, halfOver);
    EXPECT_EQ(shadows(), 5);
    // The shift is the offset of 4 times the curve's value of 0.5 at half the lifetime: 1 + 4 *
    // 0.5 = 3.
    EXPECT_NEAR(sparks.Children()[0]->Position().x, 3, 1e-4f);
    particles.resize(3);
    EXPECT_EQ(shadows(), 3);
    // Shadows that are no longer needed are switched off and kept as children: five exist, three
    // are active.
    EXPECT_EQ(sparks.Children().Count(), 5);
}

TEST(Match3BezierCurve, KeepsThePaceAlongItsTable) {
    foundation::BezierCurve curve;
    curve.PointD = {10, 0, 0};
    curve.ResetCurve();  // resets the curve's own pace, which would be slow at both ends
    curve.BakeCurvePoints();
    EXPECT_FLOAT_EQ(curve.BakedCurveLength(), 10);
    // Values outside 0 to 1 are carried on along the line and not clamped: -0.1 gives -1 and 1.2
    // gives 12.
    for (const float t : {-0.1f, 0.f, 0.25f, 0.5f, 1.f, 1.2f}) {
        EXPECT_NEAR(curve.GetBakedBalancedApproximateCoordinates(t).x, 10 * t, 1e-3f) << t;
    }
    // At the very end there is no curve left ahead to measure a direction from, yet the result
    // must still point along the line.
    EXPECT_NEAR(curve.GetBakedApproximateLineNormal(1).x, 1, 1e-5f);
}

}  // namespace
}  // namespace match3
