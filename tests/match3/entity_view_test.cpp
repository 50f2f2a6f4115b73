// Pieces in the scene: what the logic asks of a view arrives at the objects of its template.
#include <gtest/gtest.h>
#include <set>

#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/session/view_choice_settings.h"
#include "match3/test_board.h"
#include "match3/views/bridge/mono_based_entity_view.h"
#include "match3/views/bridge/scene_effects.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_layers.h"
#include "match3/views/pieces/small_views.h"
#include "match3/views/pieces/tile_view.h"
#include "test_engine.h"

namespace match3 {
namespace {

using engine::SceneObject;

// Writes down the messages and clips of its view.
class TestListener : public engine::Component, public IEntityViewMessageListener {
public:
    // The message is written down before it is judged, so a listener also hears the one it
    // consumes. A listener without a "Consumed" setting ignores whatever text it gets.
    EntityViewMessageResponseEnum ReceiveMessage(std::string_view message) override {
        heard += message;
        return message == m_consumed ? EntityViewMessageResponseEnum::RespondedAndConsumed : EntityViewMessageResponseEnum::Ignored;
    }
    void Call(std::string_view text) { heard += text; }
    // Besides the field for the template, this makes Call known by name, which lets the events of
    // a clip reach it.
    void Describe(engine::Fields& f) override { f("Consumed", m_consumed)("Call", &TestListener::Call); }

    std::string heard;

private:
    std::string m_consumed;
};
// Registers the class during static initialisation, so that templates can name it as a component
// by the time a test loads them.
const engine::Registered<TestListener> s_listener;

class Match3EntityView : public testing::Test {
protected:
    // The body runs after all members are built, so the factory already exists when the effects
    // receive their layers. "Pieces" starts at depth 1 and adds 0.1 for each step of order.
    Match3EntityView() {
        auto layers = std::make_unique<ViewLayerProvider>();
        layers->TryAddLayer("Pieces", {1, 0.1f, 10});
        effects.SetViewLayerProvider(std::move(layers));
    }

    // The type picks the template Match/Views/<type>.json, or the plain one if there is none. The
    // cast to a reference throws if the factory returns another kind of view.
    MonoBasedEntityView& Make(const std::string& type) {
        EntitySpecification& specification = match.New<EntitySpecification>();
        specification.view.emplace().type = type;
        return dynamic_cast<MonoBasedEntityView&>(*factory.TryCreateEntityView(specification));
    }
    // Puts a bar after what each listener heard: "ab||" means that the first of two heard "ab" and
    // the second nothing.
    static std::string Heard(MonoBasedEntityView& view) {
        std::string heard;
        for (const TestListener* listener : view.GameObject()->FindAll<TestListener>()) heard += listener->heard + "|";
        return heard;
    }

    // Declared first, because the members below are built from it. A Piece has two listeners, of
    // which the first consumes "Stop", and a child "Hook" that carries the label. Grow moves the
    // hook from x = 0 to 4 in two seconds, with events at 0.5, 1 and 1.9; Shrink has a single key
    // that puts it at y = 7. The plain template has neither listeners nor nodes.
    TestEngine engine{{
        {"Match/Views/Piece.json", R"({"Type": "Template", "Data": {"Name": "Piece", "Components": [
            {"Type": "EntityViewMono", "Data": {"UseMessageListener": true, "MainAnimationFSM": ":AnimationFSMMono", "Nodes": ["Hook"],
                                                "Overrides": ":EntityViewOutputOverrides", "UseText": true, "UseAngle": false}},
            {"Type": "EntityViewOutputOverrides", "Data": {"Text": "Hook:TextViewDriverMono"}},
            {"Type": "TestListener", "Data": {"Consumed": "Stop"}}, {"Type": "TestListener"},
            {"Type": "ClipPlayer"}, {"Type": "AnimationFSMMono", "Data": {"States": {"Grow": "Grow", "Shrink": "Shrink"}}}], "Children": [
          {"Name": "Hook", "Components": [{"Type": "EntityViewParentNodeMono"}, {"Type": "TextViewDriverMono"}, {"Type": "Label"}]}]}})"},
        {"Choice.json", R"({"Type": "RandomViewSelectionProxySO", "Data": {"ViewTypes": ["Piece", "Missing"]}})"},
        {"Match/Views/EntityViewMono.json",
         R"({"Type": "Template", "Data": {"Name": "Plain", "Position": [0, 3, 0], "Components": [{"Type": "EntityViewMono"}]}})"},
        {"Grow.json",
         R"({"Type": "Clip", "Data": {"Length": 2, "Tracks": [{"Object": "Hook", "Field": "Position.x", "Keys": [{"Time": 0, "Value": 0}, {"Time": 2, "Value": 4}]}],
            "Events": [{"Time": 0.5, "Name": "Call", "Text": "a"}, {"Time": 1, "Name": "Call", "Text": "b"}, {"Time": 1.9, "Name": "Call", "Text": "c"}]}})"},
        {"Shrink.json",
         R"({"Type": "Clip", "Data": {"Length": 1, "Tracks": [{"Object": "Hook", "Field": "Position.y", "Keys": [{"Time": 0, "Value": 7}]}]}})"},
        {"Sparks.json",
         R"({"Type": "Template", "Data": {"Name": "Sparks", "Position": [1, 0, 0], "Components": [{"Type": "ParticleSystem", "Data": {
            "Main": {"Duration": 0.1, "Loop": false, "StartLifetime": {"Max": 0.1}}}}]}})"},
    }};
    // The component belongs to an object of the stage; the fixture just refers to it.
    MatchGameSceneEffectsMono& effects = engine->GetStage().Create("Effects").Add<MatchGameSceneEffectsMono>();
    MatchLife match{engine->Random(), engine->Time(), engine->Clock()};
    EntityViewFactory factory{match, effects};
};

TEST_F(Match3EntityView, IsDrawnAnewForEachEntityWhereThereAreSeveral) {
    EntitySpecification& specification = match.New<EntitySpecification>();
    specification.view.emplace().settings = engine->GetAssets().Load<RandomViewSelectionProxySO>("Choice");
    std::set<std::string> names;
    // Fifty views make it practically certain that both entries of the choice have been drawn.
    for (int i = 0; i < 50; ++i) {
        names.insert(dynamic_cast<MonoBasedEntityView&>(*factory.TryCreateEntityView(specification)).GameObject()->Name());
    }
    EXPECT_EQ(names, (std::set<std::string>{"Piece", "Plain"}));  // the plain template stands in for those that are missing
}

TEST_F(Match3EntityView, ShowsWhatItsDriversSay) {
    MonoBasedEntityView& view = Make("Piece");
    // The template switches the angle off, so the view has no such property to drive.
    EXPECT_FALSE(view.Angle());
    // The z of 9 never arrives: the depth comes from layer and order instead. With the layer added
    // below it is 1 + 3 * 0.1 = 1.3.
    EVDVector3 position("Position", true, 1, 0, 0, {2, 5, 9});
    EVDInt order("Order", true, 1, 0, 0, 3);
    EVDLayer layer("Layer", true, 1, 0, 0, view.LayerProvider()->GetLayer("Pieces"));
    EVDText text("Text", true, 1, 0, 0, "12");
    view.Position()->AddDriver(position);
    view.Order()->AddDriver(order);
    view.Update(0);
    EXPECT_EQ(view.GameObject()->LocalPosition(), glm::vec3(2, 5, 0));  // without a layer, the view lies at depth 0
    view.Layer()->AddDriver(layer);
    view.Text()->AddDriver(text);
    view.Update(0);
    EXPECT_EQ(view.GameObject()->LocalPosition(), glm::vec3(2, 5, 1.3f));
    EXPECT_EQ(view.GameObject()->FindInChildren<engine::Label>()->Text(), "12");

    // Moves the object behind the view's back, so that a needless write by the next update would
    // show.
    view.GameObject()->SetLocalPosition({0, 0, 0});
    view.Update(0);
    EXPECT_EQ(view.GameObject()->LocalPosition(), glm::vec3(0));  // nothing changed, nothing is written

    // The object goes at the end of the frame. The new position afterwards gives the update
    // something to write, which makes the check a real one.
    view.Destroy();
    engine->GetStage().EndFrame();
    position.SetValue({1, 1, 1});
    view.Update(0);  // an update after the view's object has gone must do no harm
    EXPECT_FALSE(view.GameObject());
}

TEST_F(Match3EntityView, FollowsTheProgressOfTheLogicsAnimation) {
    MonoBasedEntityView& view = Make("Piece");
    const auto hook = [&view] { return view.GameObject()->FindChild("Hook")->LocalPosition(); };
    // The update hands the logic's progress to the clip, and the clip players then have to advance
    // for it to reach the hook. The small step must not add to the progress.
    const auto show = [&] {
        view.Update(0);
        engine->GetClipPlayers().Advance(0.01f);
    };
    // Made directly rather than with Play, so its progress moves just when the test sets it.
    EntityViewAnimationInstance grow(EntityViewAnimation("Grow", 1, false));
    EVDAnimation animation("Animation", true, 1, 0, 0, grow);
    view.Animation()->AddDriver(animation);
    // 0.6 of two seconds is 1.2, which puts the hook at 4 * 1.2 / 2 = 2.4. The events at 0.5 and 1
    // have been passed by then, the one at 1.9 has not.
    grow.SetNormalisedProgress(0.6f);
    show();
    EXPECT_FLOAT_EQ(hook().x, 2.4f);
    EXPECT_EQ(Heard(view), "ab||");
    grow.SetNormalisedProgress(0.1f);  // a clip that goes backwards raises no events again
    show();
    // The way from 0.2 to 2 seconds crosses all three events, yet "a" and "b" were raised before
    // and are not repeated. Just "c" is new.
    grow.SetNormalisedProgress(1);
    show();
    EXPECT_EQ(Heard(view), "abc||");

    EntityViewAnimationInstance shrink(EntityViewAnimation("Shrink", 1, false));
    animation.SetValue(shrink);
    show();
    // Shrink has no track for x, so the hook keeps the 4 where Grow left it.
    EXPECT_EQ(hook(), glm::vec3(4, 7, 0));
}

TEST_F(Match3EntityView, PlaysByItselfAtTheLogicsSpeed) {
    MonoBasedEntityView& view = Make("Piece");
    EntityViewAnimationInstance& grow = EntityViewAnimationInstance::Play(match, EntityViewAnimation("Grow", 1, false), true);
    EVDAnimation animation("Animation", true, 1, 0, 0, grow);
    view.Animation()->AddDriver(animation);
    // Neither the match nor the logic's progress is moved on here: the clip runs on the steps of
    // the clip players alone.
    const auto play = [&](int steps) {
        view.Update(0);
        for (int i = 0; i < steps; ++i) engine->GetClipPlayers().Advance(0.25f);
        return view.GameObject()->FindChild("Hook")->LocalPosition().x;
    };
    // The first step starts the clip without moving it, so five steps make 4 * 0.25 = 1 second and
    // x = 2. After a restart, three steps likewise make 0.5 seconds and x = 1.
    EXPECT_FLOAT_EQ(play(5), 2);
    for (int i = 0; i < 2; ++i) {  // restarts the animation once on its way, and once after its end
        grow.SetNormalisedProgress(0, true);
        EXPECT_FLOAT_EQ(play(3), 1);
        // Twenty steps are five seconds, far more than the clip has left. It stops at its last key
        // and does not begin again.
        EXPECT_FLOAT_EQ(play(20), 4);
    }
}

TEST_F(Match3EntityView, PassesMessagesOnUntilOneIsConsumed) {
    MonoBasedEntityView& view = Make("Piece");
    view.ProcessMessage("Go");
    view.ProcessMessage("Stop");
    // The first listener consumes "Stop", so the second gets "Go" alone.
    EXPECT_EQ(Heard(view), "GoStop|Go|");
    // The answers differ: Ignored means that listeners were there but none responded, NoListener
    // that the view has none.
    EXPECT_EQ(view.GameObject()->Find<EntityViewMono>()->ProcessMessage("Go"), EntityViewMessageResponseEnum::Ignored);
    EXPECT_EQ(Make("Unknown").GameObject()->Find<EntityViewMono>()->ProcessMessage("Go"), EntityViewMessageResponseEnum::NoListener);
}

TEST_F(Match3EntityView, HangsFromNodesOfOthers) {
    MonoBasedEntityView& parent = Make("Piece");
    MonoBasedEntityView& child = Make("Unknown");  // a type without a template gets the plain one
    EXPECT_EQ(parent.GetNodeKeys(), std::vector<std::string>{"Hook"});
    EXPECT_FALSE(parent.TryGetNode("Nail"));
    EXPECT_EQ(&parent.TryGetNode("Hook")->Parent(), &parent);
    parent.GameObject()->SetPosition({10, 0, 0});
    EXPECT_TRUE(child.TrySetParent(parent.TryGetNode("Hook")));
    // On attaching, the child keeps its local position (0, 3, 0), which is now counted from the
    // hook at x = 10. On detaching it keeps its place in the world instead, so the position stays
    // the same below.
    EXPECT_EQ(child.GameObject()->Position(), glm::vec3(10, 3, 0));
    EXPECT_TRUE(child.TrySetParent(nullptr));
    EXPECT_FALSE(child.GameObject()->Parent());
    EXPECT_EQ(child.GameObject()->Position(), glm::vec3(10, 3, 0));
}

TEST_F(Match3EntityView, EffectsOutliveTheirViewAndAreClearedAway) {
    MonoBasedEntityView& view = Make("Piece");
    auto& mono = *view.GameObject()->Find<EntityViewMono>();
    engine::OperationCall call;
    call.asset = engine->GetAssets().Load<engine::Template>("Sparks");
    view.GameObject()->SetPosition({5, 0, 0});
    mono.PlayPFXOnce(call);
    // A second request for the same effect in the same frame adds nothing, hence the count of one.
    mono.PlayPFXOnce(call);
    const auto sparks = [&] { return engine->GetStage().FindAll<engine::ParticleSystem>(); };
    ASSERT_EQ(sparks().Count(), 1);
    // The template's own position is added to that of the view: 5 + 1 = 6. The parent is the
    // effects object and not the view, which is why the sparks survive when the view is destroyed.
    EXPECT_EQ(sparks()[0]->Object().Position(), glm::vec3(6, 0, 0));
    EXPECT_EQ(sparks()[0]->Object().Parent().Get(), &effects.Object());
    view.Destroy();
    engine->GetStage().EndFrame();
    EXPECT_EQ(sparks().Count(), 1);
    // Thirty frames are 0.6 seconds, enough for 0.1 seconds of emission and 0.1 of lifetime. The
    // object and the manager's count must both be gone.
    for (int i = 0; i < 30; ++i) engine->RunFrame(0.02f);
    EXPECT_EQ(sparks().Count(), 0);
    EXPECT_EQ(effects.PfxManager().ActiveParticlesCount(), 0);

    // At most 999 effects of a kind can play at a time.
    for (int i = 0; i < 1200; ++i) effects.PfxManager().CreateParticleFX(std::dynamic_pointer_cast<engine::Template>(call.asset), {});
    // The earlier sparks were cleared and no frame has run since, so the count shows the limit
    // itself; the requests beyond it made no object.
    EXPECT_EQ(sparks().Count(), 999);
}

TEST(Match3ViewLayers, UnknownOnesAreTheFirst) {
    ViewLayerProvider layers;
    EXPECT_FALSE(layers.GetLayer("A"));
    EXPECT_TRUE(layers.TryAddLayer("A", {2, 0.5f, 4}));
    EXPECT_TRUE(layers.TryAddLayer("B", {4, 0.5f, 4}));
    EXPECT_FALSE(layers.TryAddLayer("A", {9, 9, 9}));
    // An unknown name falls back on the layer added first, whereas an empty provider has nothing
    // to return.
    EXPECT_EQ(layers.GetLayer("C"), layers.GetLayer("A"));
    // Depth is start plus index times step: 2 + 5 * 0.5 = 4.5. The refused second "A" has
    // therefore changed nothing. A negative index goes below the start, as in 4 - 0.5 = 3.5.
    EXPECT_EQ(layers.GetLayer("A")->GetValueForOrderIndex(5), 4.5f);
    EXPECT_EQ(layers.GetLayer("B")->GetValueForOrderIndex(-1), 3.5f);
    layers.Seal();
    EXPECT_FALSE(layers.TryAddLayer("D", {0, 0, 0}));
}

TEST(Match3TileView, CornersJoinTheirThreeNeighbours) {
    using Kind = TileSegmentAdjacency;
    // One bit for each of the eight neighbours; the cases need names for just three of them.
    constexpr int up = 1, left = 64, upLeft = 128, all = 255;
    struct Case {
        int flags;
        Kind upLeft, upRight, downLeft, downRight;
    };
    // A corner looks at the two straight neighbours beside it and the diagonal one between them.
    // With up and left set, the upper left corner joins both, the upper right just up, the lower
    // left just left, and the lower right none. In the last case the lower left corner has lost
    // its left neighbour but keeps down and down-left.
    for (const Case& c :
         {Case{0, Kind::None, Kind::None, Kind::None, Kind::None},
          Case{up + left, Kind::ConnectUpAndLeft, Kind::ConnectUp, Kind::ConnectLeft, Kind::None},
          Case{up + upLeft, Kind::ConnectUpAndUpLeft, Kind::ConnectUp, Kind::None, Kind::None},
          Case{upLeft, Kind::ConnectUpLeft, Kind::None, Kind::None, Kind::None}, Case{all, Kind::All, Kind::All, Kind::All, Kind::All},
          Case{all - upLeft - left, Kind::ConnectUp, Kind::All, Kind::ConnectDownAndDownLeft, Kind::All}}) {
        EXPECT_EQ(TileHPView::UpLeftSegment(c.flags), c.upLeft) << c.flags;
        EXPECT_EQ(TileHPView::UpRightSegment(c.flags), c.upRight) << c.flags;
        EXPECT_EQ(TileHPView::DownLeftSegment(c.flags), c.downLeft) << c.flags;
        EXPECT_EQ(TileHPView::DownRightSegment(c.flags), c.downRight) << c.flags;
    }
}

}  // namespace
}  // namespace match3
