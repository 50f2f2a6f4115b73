/*
 * Runs the scene helpers against a real engine that draws offscreen, and checks positions,
 * colours, routines and widget sizes against numbers worked out by hand. Most cases share a
 * fixture with a stage, a root object and a component that can host routines. Routines are either
 * stepped by hand, which keeps the frame time fixed, or started on the host and driven by
 * RunFrame. The atlas and work facade cases at the end need no engine: they read JSON directly or
 * advance a clock of their own.
 */
#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/data/members.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/image.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/ui/layout_group.h"
#include "kit/foundation/scene/base_atlas_object.h"
#include "kit/foundation/scene/camera_utils.h"
#include "kit/foundation/scene/components_toggle.h"
#include "kit/foundation/scene/particle_system_utils.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/foundation/scene/scene_object_extensions.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/foundation/scene/widget_utils.h"
#include "kit/foundation/work_facade/work_facade_service.h"
#include "log_lines.h"

namespace foundation {
namespace {

using engine::Routine;
using engine::SceneObject;
using testing::ElementsAre;

class Actor : public engine::Component {};

class SceneUtilsTest : public testing::Test {
protected:
    // These members depend on one another from top to bottom: the stage belongs to the engine, the
    // root to the stage and the host to the root.
    engine::Engine m_engine{{.assetFolder = "assets", .dataFolder = testing::TempDir() + "scene_utils_test", .isOffscreen = true}};
    engine::Stage& m_stage = m_engine.GetStage();
    SceneObject& m_root = m_stage.Create("Root");
    Actor& m_host = m_root.Add<Actor>();
};

TEST_F(SceneUtilsTest, MovesByTheFramesTime) {
    m_engine.RunFrame(0.25f / 4);
    m_engine.Time().SetScale(4);
    // At scale 4 this frame of 0.0625 seconds counts as 0.25. The routines below are stepped
    // without running further frames, so they see 0.25 at each step.
    m_engine.RunFrame(0.25f / 4);
    std::vector<float> places;
    Routine move = RoutineUtils::MoveTo(m_root, {1, 0, 0}, 1, [&] { places.push_back(-1); });
    while (move.Step()) places.push_back(m_root.LocalPosition().x);
    // The move eases in and out: a quarter of the time gives 2 * 0.25 * 0.25 = 0.125, and three
    // quarters give 1 - 0.125 = 0.875. The fourth step arrives, calls back and ends, so no place
    // is noted after the -1.
    EXPECT_THAT(places, ElementsAre(0.125f, 0.5f, 0.875f, -1));
    EXPECT_EQ(m_root.LocalPosition().x, 1);

    // Without a duration the routine ends at its first step and leaves the object where it was, at
    // 1 and not at 5.
    EXPECT_FALSE(RoutineUtils::MoveTo(m_root, {5, 0, 0}, 0).Step());
    EXPECT_EQ(m_root.LocalPosition().x, 1);

    int frames = 0;
    for (Routine wait = RoutineUtils::WaitUsingDeltaTime(m_engine.Time(), 0.6f); wait.Step();) ++frames;
    // 0.25 and 0.5 are still short of 0.6, and 0.75 is past it.
    EXPECT_EQ(frames, 3);
    // Even an absurdly long wait has to end within a bounded number of steps. The count goes on
    // from the 3 above.
    for (Routine pause = RoutineUtils::Wait(m_host, 2e9f); pause.Step();) ASSERT_LT(++frames, 1000) << "a slip in a template";
    std::vector<float> shares;
    Routine blend = RoutineUtils::NormalisedTimeFunction(
        m_engine.Time(), 0.4f, [&](float share) { shares.push_back(share); }, [&] { shares.push_back(-1); });
    while (blend.Step()) continue;
    // 0.25 / 0.4 is 0.625. The next share would be 1.25 and is held at 1, so callers can rely on a
    // last call with exactly 1.
    EXPECT_THAT(shares, ElementsAre(0.625f, 1, -1));
}

TEST_F(SceneUtilsTest, RunsRoutinesInSequenceAndSideBySide) {
    std::vector<std::string> steps;
    const auto frames = [&](std::string name, int count) {
        // Name and count are copied because the routine runs after this lambda has returned. Its
        // own copy of the count goes down, so a count of 2 notes the name twice.
        return RoutineUtils::WaitOn([&steps, name, count]() mutable {
            steps.push_back(name);
            return --count <= 0;
        });
    };
    // Makes a new pair for each use, as the routines are handed over to the one that runs them.
    const auto both = [&] {
        std::vector<Routine> routines;
        routines.push_back(frames("a", 2));
        routines.push_back(frames("b", 1));
        return routines;
    };
    m_host.StartRoutine(RoutineUtils::RunInSequence(m_host, both(), [&] { steps.push_back("done"); }));
    for (int i = 0; i < 5; ++i) m_engine.RunFrame(0.02f);
    // Empties the list for the next case while reading it.
    EXPECT_THAT(std::exchange(steps, {}), ElementsAre("a", "a", "b", "done"));

    m_host.StartRoutine(RoutineUtils::RunInParallel(m_host, both(), [&] { steps.push_back("done"); }));
    for (int i = 0; i < 5; ++i) m_engine.RunFrame(0.02f);
    // Both take their first turn in the same frame, b is finished after it, and the callback waits
    // for the longer a.
    EXPECT_THAT(std::exchange(steps, {}), ElementsAre("a", "b", "a", "done"));

    // Each callback in the sequence takes a frame.
    const auto note = [&](const char* name) { return [&steps, name] { steps.push_back(name); }; };
    m_host.StartRoutine(RoutineUtils::RunInMixedSequence(m_host, note("first"), frames("a", 2), note("last")));
    // No frame has run yet: starting a routine carries it to its first pause at once.
    EXPECT_THAT(steps, ElementsAre("first"));
    for (int i = 0; i < 5; ++i) m_engine.RunFrame(0.02f);
    EXPECT_THAT(steps, ElementsAre("first", "a", "a", "last"));
}

TEST_F(SceneUtilsTest, FindsAndPlacesObjects) {
    SceneObject& panel = m_stage.Create("Panel", &m_root);
    SceneObject& label = m_stage.Create("Label", &panel);
    panel.SetActive(false);
    EXPECT_EQ(TransformUtils::GetFullHierarchyPath(label), "/Root/Panel/Label");
    // Counts children by their own switch. The label is on, even though its parent is off and it
    // can't be seen.
    EXPECT_EQ(TransformUtils::ChildCountActiveSelves(panel), 1);
    EXPECT_FALSE(SceneObjectUtils::TryFindSceneObjectByName(m_stage, "Label", false));
    EXPECT_EQ(SceneObjectUtils::TryFindSceneObjectByName(m_stage, "Label", true).Get(), &label);
    EXPECT_FALSE(SceneObjectUtils::TryFindObject(m_stage, "Panel/Label"));
    panel.SetActive(true);
    // A path without a leading slash may match the end of the full path, while a leading slash
    // ties it to the top. Names have to match as a whole and no level may be left out, which the
    // next loop checks.
    for (const char* path : {"Label", "Panel/Label", "/Root/Panel/Label"})
        EXPECT_EQ(SceneObjectUtils::TryFindObject(m_stage, path).Get(), &label) << path;
    for (const char* path : {"/Panel/Label", "abel", "Root/Label"}) EXPECT_FALSE(SceneObjectUtils::TryFindObject(m_stage, path)) << path;

    m_root.SetLocalScale({2, 4, 1});
    m_root.SetLocalEuler({0, 0, 90});
    TransformUtils::SetGlobalScale(label, {4, 4, 4});
    // The third column of the matrix is the object's z axis in the world, and its length is the
    // scale along it.
    EXPECT_NEAR(glm::length(glm::vec3(label.WorldMatrix()[2])), 4, 1e-4);

    TransformHierarchy snapshot;
    // Creates the entry with the position set and the scale still zero. As Scale is among the
    // conditions, that zero is applied as well.
    snapshot["Root/Panel/Label"].localPosition = {1, 2, 3};
    label.SetLocalEuler({0, 0, 45});
    snapshot.Apply(HierarchyApplyConditions::Position | HierarchyApplyConditions::Scale, m_root);
    EXPECT_EQ(label.LocalPosition(), glm::vec3(1, 2, 3));
    EXPECT_EQ(label.LocalScale(), glm::vec3(0));
    // Rotation isn't among the conditions, so the 45 degrees stay. The root has no entry and keeps
    // its scale.
    EXPECT_NEAR(label.LocalEuler().z, 45, 1e-3);
    EXPECT_EQ(m_root.LocalScale(), glm::vec3(2, 4, 1));
}

TEST_F(SceneUtilsTest, PlacesTheEdgesOfWidgets) {
    m_root.SetPlacement({.sizeDelta = {500, 400}});
    SceneObject& panel = m_stage.Create("Panel", &m_root);
    panel.SetPlacement({.anchorMin = {0, 0}, .anchorMax = {1, 1}, .pivot = {0, 1}, .sizeDelta = {0, 0}});
    TransformUtils::SetLeft(panel, 10);
    TransformUtils::SetRight(panel, 20);
    TransformUtils::SetTop(panel, 30);
    TransformUtils::SetBottom(panel, 40);
    // The anchors stretch the panel over its parent, so the edges take off 500 - 10 - 20 = 470 and
    // 400 - 30 - 40 = 330.
    EXPECT_EQ(panel.LocalRect().Size(), glm::vec2(470, 330));
    // The pivot is the upper left corner: -250 + 10 = -240 across and 200 - 30 = 170 up.
    EXPECT_EQ(panel.LocalPosition(), glm::vec3(-240, 170, 0)) << "its upper left corner, from the parent's centre";

    SceneObject& other = m_stage.Create("Other", &m_root);
    other.SetPlacement({.sizeDelta = {-100, -100}});
    TransformUtils::CopyValues(other, panel);
    EXPECT_EQ(other.LocalPosition(), panel.LocalPosition());
    // The copy takes over the stretching anchors but not the size: its own -100 now counts against
    // the parent, 500 - 100 by 400 - 100.
    EXPECT_EQ(other.LocalRect().Size(), glm::vec2(400, 300));

    TransformUtils::DestroyChildren(m_root);
    // The children are gone at once, without a frame in between.
    EXPECT_TRUE(m_root.Children().empty());
}

TEST_F(SceneUtilsTest, ChangesTheLookOfWholeTrees) {
    const engine::Colour red{1, 0, 0, 1}, white = engine::Colour{};
    auto& image = m_root.Add<engine::Image>();
    SceneObject& open = m_stage.Create("Open", &m_root);
    SceneObject& closed = m_stage.Create("Closed", &m_root);
    closed.SetActive(false);
    auto& label = open.Add<engine::Label>();
    auto& hidden = closed.Add<engine::Image>();
    auto& sparks = closed.Add<engine::ParticleSystem>();

    SceneObjectExtensions::SetImageColourRecursive(m_root, red);
    EXPECT_EQ(image.GetColour(), red);
    // The first call colours images only; the second also takes in labels.
    EXPECT_EQ(label.GetColour(), white);
    SceneObjectExtensions::SetUIColourRecursive(m_root, red);
    EXPECT_EQ(label.GetColour(), red);
    EXPECT_EQ(hidden.GetColour(), white) << "what is switched off stays as it is";

    SceneObjectExtensions::SetVisibleRecursive(m_root, false);
    SceneObjectExtensions::SetParticlesEnabledRecursive(m_root, false);
    // The sparks hang on the object that is switched off, so these calls go further down than the
    // colours do.
    EXPECT_FALSE(sparks.IsEnabled() || sparks.Settings().emission.enabled);
    // Hiding doesn't disable the image component itself.
    EXPECT_TRUE(image.IsEnabled());
}

class Cellar : public engine::Component {
public:
    ComponentsToggle toggle;
    void Describe(engine::Fields& f) override { f("Toggle", toggle); }
};

TEST_F(SceneUtilsTest, TogglesComponentsTogether) {
    struct : engine::DataReader {
        engine::Living* host;
        // Answers with the host whatever name is asked for, so "Root" in the JSON leads to it
        // without a search through the stage.
        engine::Living* FindObject(std::string_view, bool (*)(const engine::Living&)) override { return host; }
    } reader;
    reader.host = &m_host;
    Cellar cellar;
    engine::ReadMembers(cellar, engine::ParseJson(R"({"Toggle": {"Components": ["Root"]}})"), reader);
    cellar.toggle.SetActive(false);
    EXPECT_TRUE(m_host.IsEnabled()) << "at first the toggle takes its components to be off already";
    // The toggle acts on a change of its state, so it has to be switched on before switching it
    // off reaches the component.
    cellar.toggle.SetActive(true);
    cellar.toggle.SetActive(false);
    EXPECT_FALSE(m_host.IsEnabled());
}

TEST_F(SceneUtilsTest, SeesWhatLiesInView) {
    auto& camera = m_host.Object().Add<engine::Camera>();
    camera.SetFieldOfView(90);
    // Half of 90 degrees has a tangent of 1, so the horizontal tangent is the aspect ratio itself.
    EXPECT_NEAR(std::tan(CameraUtils::HalfHorizontalFOVRadians(camera)), camera.Aspect(), 1e-4);
    // At a depth of 10 the view reaches 10 up, which puts 9 inside and 11 outside. The third point
    // lies behind the camera.
    EXPECT_TRUE(CameraUtils::CameraCanSeePoint(camera, {0, 9, 10}));
    EXPECT_FALSE(CameraUtils::CameraCanSeePoint(camera, {0, 11, 10}));
    EXPECT_FALSE(CameraUtils::CameraCanSeePoint(camera, {0, 0, -10}));

    SceneObject& sheet = m_stage.Create("Sheet");
    auto& canvas = sheet.Add<engine::Canvas>();
    canvas.SetSpace(engine::CanvasSpace::World);
    sheet.SetPlacement({.sizeDelta = {200, 400}});
    const glm::vec3 point = CanvasUtils::ConvertWorldPositionToCanvas(camera, canvas, {0, 5, 10});
    EXPECT_NEAR(point.x - sheet.Position().x, 0, 1e-2);
    // The point stands at 5 of 10, halfway from the middle to the upper edge. On a canvas 400 high
    // that is half of 200.
    EXPECT_NEAR(point.y - sheet.Position().y, 100, 1e-2);
}

TEST_F(SceneUtilsTest, ParticlesEndTogether) {
    auto& sparks = m_root.Add<engine::ParticleSystem>();
    auto& smoke = m_stage.Create("Smoke", &m_root).Add<engine::ParticleSystem>();
    sparks.Emit(3);
    smoke.Emit(2);
    ParticleSystemUtils::Stop(sparks, true, 0.25f, engine::ParticleStop::StopEmitting);
    for (const auto* system : {&sparks, &smoke}) {
        for (const engine::Particle& particle : const_cast<engine::ParticleSystem*>(system)->Particles())
            EXPECT_EQ(particle.remainingLifetime, 0.25f);
    }
    // Stopping the emission removes nothing; the particles live out the time they have left.
    EXPECT_EQ(smoke.ParticleCount(), 2);
}

TEST_F(SceneUtilsTest, CountsTheColumnsOfGrids) {
    m_root.SetPlacement({.sizeDelta = {500, 500}});
    auto& grid = m_root.Add<engine::GridLayout>();
    grid.SetPadding({10, 10, 0, 0});
    const auto columns = [&] { return GridLayoutUtils::TryGetGridLayoutGroupNumColumns(grid); };
    // A grid without children has no number of columns, which is not the same as 0.
    EXPECT_EQ(columns(), std::nullopt);
    for (int i = 0; i < 5; ++i) m_stage.Create("Cell", &m_root);
    grid.SetSpacing({20, 0});
    // Four cells 100 wide with three gaps of 20 take 460 of the 500, and a fifth would need 580.
    EXPECT_EQ(columns(), 4);
    grid.SetCellSize({600, 100});
    // A cell wider than the grid still gets a column to itself.
    EXPECT_EQ(columns(), 1);
    grid.SetConstraint(engine::GridConstraint::FixedRows, 2);
    // With the rows fixed at 2 the width no longer counts: 5 cells over 2 rows, rounded up, make
    // 3.
    EXPECT_EQ(columns(), 3);
}

TEST_F(SceneUtilsTest, FindsTheLinkUnderTheFinger) {
    SceneObject& sheet = m_stage.Create("Sheet");
    sheet.Add<engine::Canvas>();
    SceneObject& widget = m_stage.Create("Terms", &sheet);
    widget.SetPlacement({.anchorMin = {0, 0}, .anchorMax = {1, 1}, .sizeDelta = {0, 0}});
    auto& label = widget.Add<engine::Label>();
    label.SetText("<link=terms>MMMM</link>");
    // Lets the engine lay out the text before the link is looked up by its place on the screen.
    m_engine.RunFrame(0.02f);
    const glm::vec2 centre = sheet.Find<engine::Canvas>()->WorldToScreen(widget.Position());
    engine::Label* const labels[] = {&label};
    EXPECT_EQ(HyperlinkUtils::TryCheckForHyperLinkClick(m_engine.GetInput(), labels), std::nullopt);
    m_engine.GetInput().Send({.kind = engine::InputKind::FingerDown, .position = centre});
    // Input that was sent takes effect with the next frame.
    m_engine.RunFrame(0.02f);
    // The answer is the id within the tag, not the text that is shown.
    EXPECT_EQ(HyperlinkUtils::TryCheckForHyperLinkClick(m_engine.GetInput(), labels), "terms");
}

class Words : public BaseAtlasObject<std::string, std::string> {
    // The first letter serves as the key, so "bread" is found under "b".
    std::string GetKey(const std::string& value) const override { return value.substr(0, 1); }
};

TEST(BaseAtlasObjectTest, FindsByTheValuesOwnKey) {
    LogLines lines;
    engine::DataReader reader;
    Words words;
    engine::ReadMembers(words, engine::ParseJson(R"({"Atlas": ["apple", "bread"]})"), reader);
    // The lookup is built here from what was read, so it has to come after ReadMembers.
    words.OnLoaded();
    EXPECT_EQ(words.Get("b"), "bread");
    EXPECT_EQ(words.TryGet("c"), std::nullopt);
    EXPECT_TRUE(lines.warnings.empty());
    // Get and TryGet both return nothing for a missing key, but only Get leaves a warning.
    EXPECT_EQ(words.Get("c"), std::nullopt);
    EXPECT_THAT(lines.warnings, ElementsAre(testing::EndsWith("Missing atlas key: c")));

    // A dictionary with keys of its own replaces the keys that are made of the words.
    Words named;
    engine::ReadMembers(named, engine::ParseJson(R"({"Atlas": ["apple"], "Dictionary": {"Fruit": "pear"}})"), reader);
    named.OnLoaded();
    EXPECT_EQ(named.TryGet("Fruit"), "pear");
    EXPECT_EQ(named.TryGet("a"), std::nullopt);
}

struct Work : IFacadeWorkController {
    bool isLeft = true;
    bool isRunning = false;
    bool WorkRequired() const override { return isLeft; }
    float RequestedTime() const override { return 2; }
    bool isBroken = false;
    void BeginWork() override {
        // The flag changes before the throw, here and in EndWork, so a failing listener still
        // leaves the work in its new state.
        isRunning = true;
        if (isBroken) throw engine::Error("a listener fails");
    }
    void EndWork() override {
        isRunning = false;
        if (isBroken) throw engine::Error("and again");
    }
};

TEST(WorkFacadeServiceTest, EndsWhenNoWorkIsLeftOrTheTimeIsUp) {
    engine::FrameTime time;
    Work work;
    TimeStopperWorkFacade facade(time);
    WorkFacadeService service(time, work, facade);
    service.SetAutoReleaseFacade(true);
    int completed = 0;
    float scaleThen = 0;
    const auto start = [&] {
        // The controller asks for 2 seconds and the caller allows 5. The work is over after the
        // shorter of the two.
        service.StartWork(5, [&] {
            ++completed;
            scaleThen = time.Scale();
        });
    };
    const auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            // The facade holds the time scale at 0 while work goes on, so the service has to count
            // time that isn't scaled, or it would wait forever.
            time.Step(0.0625f);
            service.Update();
        }
    };
    start();
    // A second start while work is going on is ignored: the callback runs once below, not twice.
    start();
    EXPECT_EQ(time.Scale(), 0);
    frames(5);
    EXPECT_EQ(completed, 0);
    work.isLeft = false;
    frames(1);
    EXPECT_EQ(completed, 1);
    // The facade was released before the callback ran, so the callback finds time running again.
    EXPECT_EQ(scaleThen, 1);
    EXPECT_FALSE(work.isRunning);

    work.isLeft = true;
    start();
    // 31 frames of 0.0625 make 1.9375 seconds, just short of 2. The 32nd reaches it and ends the
    // work although some is left.
    frames(31);
    EXPECT_TRUE(service.Working());
    frames(1);
    EXPECT_EQ(completed, 2);

    // Made only here, so that it gathers the errors of the broken run.
    const LogLines log;
    work.isBroken = true;
    start();
    frames(32);
    EXPECT_EQ(completed, 3);
    EXPECT_EQ(time.Scale(), 1);
    // One error from BeginWork and one from EndWork. Both are logged and go no further, so the
    // callback still runs and time isn't left standing still.
    EXPECT_EQ(log.errors.size(), 2u);
}

}  // namespace
}  // namespace foundation
