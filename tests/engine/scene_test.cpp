#include <gmock/gmock.h>

#include "engine/assets/gradual_load.h"
#include "engine/base/main_loop.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/sound/voice.h"
#include "log_lines.h"
#include "template_of_many.h"
#include "test_engine.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::vector<std::string> s_calls;

// A component that writes down every call that it gets.
class Witness : public Component, public IUpdated, public IFixedUpdated, public ILateUpdated, public IAppListener {
public:
    explicit Witness(std::string name, int order = 0) : m_name(std::move(name)), m_order(order) {}

    int OrderNumber() const override { return m_order; }
    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStarted() override { Note("started"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
    void OnFixedUpdate() override { Note("fixed"); }
    void OnUpdate() override {
        Note("update");
        if (const auto call = std::exchange(onUpdate, nullptr)) call();
    }
    void OnLateUpdate() override { Note("late"); }
    void OnAppQuit() override { Note("quit"); }

    std::function<void()> onUpdate;

private:
    void Note(const char* call) { s_calls.push_back(m_name + " " + call); }

    std::string m_name;
    int m_order;
};

class SceneTest : public testing::Test {
protected:
    SceneTest() { s_calls.clear(); }

    Witness& Add(SceneObject& object, const std::string& name, int order = 0) {
        auto made = std::make_unique<Witness>(name, order);
        Witness& witness = *made;
        object.AddComponent(std::move(made));
        return witness;
    }
    static std::vector<std::string> TakeCalls() { return std::exchange(s_calls, {}); }

    std::unique_ptr<TestEngine> ownEngine = std::make_unique<TestEngine>();
    Engine* engine = &**ownEngine;
    Stage& stage = engine->GetStage();
};

TEST_F(SceneTest, SearchesFollowTheTreeAsItChanges) {
    struct Mark : Component {};
    const auto found = [&] {
        std::vector<std::string> names;
        for (const Mark* mark : stage.FindAll<Mark>()) names.push_back(mark->Object().Name());
        return names;
    };
    SceneObject& first = stage.Create("First");
    SceneObject& second = stage.Create("Second");
    SceneObject& child = stage.Create("Child", &first);
    for (SceneObject* object : {&second, &child, &first}) object->Add<Mark>();
    EXPECT_THAT(found(), ElementsAre("First", "Child", "Second"));
    child.SetParent(&second);
    EXPECT_THAT(found(), ElementsAre("First", "Second", "Child"));
    second.SetSiblingIndex(0);
    EXPECT_THAT(found(), ElementsAre("Second", "Child", "First"));
    EXPECT_EQ(stage.Find<Mark>()->Object().Name(), "Second");
    second.DestroyNow();
    EXPECT_THAT(found(), ElementsAre("First"));
    for (int i = 0; i < 1000; ++i) stage.Create("One of many", &first).Add<Mark>();
    EXPECT_EQ(found().size(), 1001u);
}

TEST(LoadAhead, HoldsWhatItsPathsNameAfterTheDelay) {
    const std::string channel = R"({"Type": "SoundChannel", "Data": {}})";
    TestEngine engine({{"Cities/Town/Info.json", channel},
                       {"Cities/Town/Other.json", channel},
                       {"Scene.json", R"({"Type": "Template", "Data": {"Name": "Scene", "Components": [
                           {"Type": "LoadAhead", "Data": {"Delay": 1, "Paths": ["Cities/*/Info"]}}]}})"}});
    engine->GetStage().Create(*engine->GetAssets().Load<Template>("Scene"));
    const auto heldAfter = [&](int frames) {
        for (; frames > 0; --frames) engine->RunFrame(0.05f);
        return engine->GetAssets().Held<SoundChannel>().size();
    };
    EXPECT_EQ(heldAfter(10), 0u);
    EXPECT_EQ(heldAfter(20), 1u);
}

TEST(GradualLoad, MakesTheWholeOfThePartsThatThereAreAtItsEnd) {
    const auto part = [](const std::string& name) { return R"({"Type": "Template", "Data": {"Name": ")" + name + "\"}}"; };
    TestEngine engine(TemplateOfMany("Whole", 100, part("Old")));
    Assets& assets = engine->GetAssets();
    GradualLoad load(assets, "Whole");
    const auto loadNext = [&] {
        load.LoadNext();
        engine->RunFrame(0.02f);
        return !load.IsComplete();
    };
    EXPECT_TRUE(loadNext());
    EXPECT_TRUE(assets.HeldAt("Parts/99"));
    EXPECT_FALSE(assets.HeldAt("Parts/0"));
    assets.AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{{"Parts/99.json", part("New")}}));
    int frames = 1;
    while (loadNext()) ++frames;
    EXPECT_GT(frames, 2);
    const auto whole = std::dynamic_pointer_cast<Template>(assets.HeldAt("Whole"));
    ASSERT_TRUE(whole);
    EXPECT_EQ(whole->Original()->Children()[0]->Name(), "Old");
    EXPECT_EQ(whole->Original()->Children()[99]->Name(), "New");
    for (int i = 0; i < 3; ++i) load.ReleaseNext();
    EXPECT_FALSE(assets.HeldAt("Parts/0"));
}

TEST(GradualLoad, LoadsTheWholeInAFrameOfItsOwn) {
    TestEngine engine(TemplateOfMany("Whole", 5));
    GradualLoad load(engine->GetAssets(), "Whole");
    std::vector<std::size_t> held;
    while (!load.IsComplete()) {
        load.LoadNext();
        held.push_back(engine->GetAssets().Held<Template>().size());
    }
    EXPECT_THAT(held, ElementsAre(5u, 6u, 6u));
    GradualLoad again(engine->GetAssets(), "Whole");
    again.LoadNext();
    EXPECT_TRUE(again.IsComplete()) << "all is there";
}

TEST(GradualLoad, TakesFewLargeFilesAtOnceAndMoreInAHurry) {
    const auto countLoaded = [](std::size_t fileSize, bool isInAHurry) {
        TestEngine engine(TemplateOfMany("Whole", 300, R"({"Type": "Template", "Data": {}})" + std::string(fileSize, ' ')));
        GradualLoad load(engine->GetAssets(), "Whole");
        if (isInAHurry) load.Hurry();
        load.LoadNext();
        return engine->GetAssets().Held<Template>().size();
    };
    const std::size_t small = countLoaded(100, false), large = countLoaded(50'000, false);
    EXPECT_GT(large, 0u);
    EXPECT_GT(small, 5 * large);
    EXPECT_EQ(countLoaded(100, true), 5 * small);
}

TEST(GradualLoad, EndsThoughPackAfterPackArrives) {
    struct Arriving : TestFiles {
        Arriving() : TestFiles({}) {}
        int Revision() const override { return packs; }
        int packs = 0;
    };
    TestEngine engine(TemplateOfMany("Whole", 500));
    auto source = std::make_unique<Arriving>();
    int& packs = source->packs;
    engine->GetAssets().AddSource(std::move(source));
    GradualLoad load(engine->GetAssets(), "Whole");
    for (int frame = 0; frame < 30 && !load.IsComplete(); ++frame) {
        if (frame % 3 == 0) ++packs;
        load.LoadNext();
        engine->RunFrame(0.02f);
    }
    EXPECT_TRUE(load.IsComplete());
    EXPECT_TRUE(engine->GetAssets().HeldAt("Whole"));
}

TEST(GradualLoad, LeavesAPartThatCannotBeReadToWhatItCovers) {
    struct BrokenPack : TestFiles {
        using TestFiles::TestFiles;
        std::optional<std::string> Read(const std::string& path) const override { throw Error("Can't read " + path); }
    };
    TestEngine engine({{"Kit/Part.json", R"({"Type": "Template", "Data": {"Name": "Built in"}})"},
                       {"Whole.json", R"({"Type": "Template", "Data": {"Children": [{"Template": "Kit/Part"}]}})"}});
    Assets& assets = engine->GetAssets();
    assets.AddSource(std::make_unique<BrokenPack>(std::map<std::string, std::string>{{"Kit/Part.json", ""}}));
    GradualLoad load(assets, "Whole");
    LogLines log;
    while (!load.IsComplete()) load.LoadNext();
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Can't read Kit/Part.json")));
    EXPECT_EQ(assets.Load<Template>("Whole")->Original()->Children()[0]->Name(), "Built in");
}

TEST_F(SceneTest, HandlersRunOnceAndInTheirOrder) {
    SceneObject& object = stage.Create("Popup");
    object.SetActive(false);
    Add(object, "b");
    Add(object, "a", -5);
    object.SetActive(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("a created", "b created", "a enabled", "b enabled"));
    engine->RunFrame(0.02f);
    EXPECT_THAT(TakeCalls(), ElementsAre("a started", "b started", "a fixed", "b fixed", "a update", "b update", "a late", "b late"));
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_THAT(TakeCalls(), ElementsAre("a disabled", "b disabled", "a enabled", "b enabled"));
    object.Find<Witness>()->SetEnabled(false);
    engine->RunFrame(0);
    EXPECT_THAT(TakeCalls(), ElementsAre("b disabled", "a update", "a late"));
    object.Destroy();
    EXPECT_TRUE(object.IsAlive());
    engine->RunFrame(0);
    EXPECT_THAT(TakeCalls(), ElementsAre("a update", "a late", "a disabled", "a destroyed", "b destroyed"));
}

TEST_F(SceneTest, WhatWasNeverActiveIsNeitherCreatedNorDestroyed) {
    SceneObject& parent = stage.Create("Parent");
    SceneObject& hidden = stage.Create("Hidden", &parent);
    hidden.SetActive(false);
    Add(hidden, "hidden");
    const Ref<SceneObject> held = hidden;
    const Ref<Witness> component = *stage.Find<Witness>();
    parent.DestroyNow();
    EXPECT_TRUE(s_calls.empty());
    EXPECT_FALSE(held);
    EXPECT_FALSE(component);
}

TEST_F(SceneTest, ComponentsMayChangeTheSceneWhileTheyAreUpdated) {
    SceneObject& first = stage.Create("First");
    SceneObject& second = stage.Create("Second");
    Witness& a = Add(first, "a");
    Add(second, "b");
    engine->RunFrame(0);
    TakeCalls();
    a.onUpdate = [&] {
        Add(stage.Create("Third"), "c");
        second.DestroyNow();
        first.DestroyNow();
        throw Error("after all that");
    };
    LogLines log;
    engine->RunFrame(0);
    EXPECT_THAT(TakeCalls(), ElementsAre("a update", "c created", "c enabled", "b disabled", "b destroyed", "a disabled", "a destroyed",
                                         "c started", "c late"));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("after all that")));
    EXPECT_THAT(stage.Roots(), testing::SizeIs(1));
}

TEST_F(SceneTest, QuitIsHeardBeforeTheSceneIsDestroyedAndKeptRootsGoLast) {
    SceneObject& scene = stage.Create("Scene");
    SceneObject& app = stage.Create("App", &scene);
    Add(scene, "scene", -1005);
    Add(app, "app", -1010);
    stage.KeepAcrossLoads(app);
    TakeCalls();
    ownEngine = nullptr;
    EXPECT_THAT(TakeCalls(), ElementsAre("app quit", "scene quit", "scene disabled", "scene destroyed", "app disabled", "app destroyed"));
}

TEST_F(SceneTest, PlacesFollowTheParent) {
    SceneObject& parent = stage.Create("Parent");
    SceneObject& child = stage.Create("Child", &parent);
    parent.SetPosition({10, 0, 0});
    parent.SetLocalEuler({0, 0, 90});
    parent.SetLocalScale(glm::vec3(2));
    child.SetLocalPosition({1, 0, 0});
    EXPECT_LT(glm::distance(child.Position(), {10, 2, 0}), 1e-5f);
    child.SetParent(nullptr);
    EXPECT_LT(glm::distance(child.Position(), {10, 2, 0}), 1e-5f);
    EXPECT_NEAR(child.LocalEuler().z, 90, 1e-3f);
    EXPECT_NEAR(child.LocalScale().x, 2, 1e-5f);
    child.SetParent(&parent, Keep::Local);
    parent.SetPosition({0, 0, 0});
    EXPECT_LT(glm::distance(child.ToWorld({0, 0, 0}), parent.ToWorld(child.LocalPosition())), 1e-5f);
    EXPECT_THROW(parent.SetParent(&child), Error);
}

TEST_F(SceneTest, DegreesReadBackAsSet) {
    SceneObject& object = stage.Create("Object");
    for (const glm::vec3 degrees : {glm::vec3(0, 0, 330), {0, 200, 0}, {30, 200, 45}, {300, 10, 359}, {90, 120, 0}}) {
        object.SetLocalEuler(degrees);
        EXPECT_LT(glm::distance(object.LocalEuler(), degrees), 0.05f) << degrees.x << " " << degrees.y << " " << degrees.z;
    }
    object.LookAlong({1, 0, 0});
    EXPECT_LT(glm::distance(object.Forward(), {1, 0, 0}), 1e-5f);
    EXPECT_LT(glm::distance(object.Up(), {0, 1, 0}), 1e-5f);
}

TEST_F(SceneTest, WidgetsLieInTheirParentsRectangle) {
    SceneObject& canvas = stage.Create("Canvas");
    canvas.SetPlacement({.sizeDelta = {1000, 2000}});
    SceneObject& panel = stage.Create("Panel", &canvas);
    panel.SetPlacement({.anchorMin = {0, 0}, .anchorMax = {1, 0.5f}, .pivot = {0.5f, 0}, .sizeDelta = {-100, 0}});
    EXPECT_EQ(panel.LocalRect(), (Rect{{-450, 0}, {450, 1000}}));
    EXPECT_EQ(panel.Position(), glm::vec3(0, -1000, 0));
    canvas.SetPlacement({.sizeDelta = {500, 1000}});
    EXPECT_EQ(panel.LocalRect(), (Rect{{-200, 0}, {200, 500}}));
    panel.SetPosition({10, -500, 0});
    EXPECT_EQ(panel.Placement().anchoredPosition, glm::vec2(10, 0));
}

TEST_F(SceneTest, RoutinesWaitForWhatTheyYield) {
    SceneObject& object = stage.Create("Host");
    Witness& host = Add(object, "host");
    std::string steps;
    const auto inner = [&]() -> Routine {
        steps += "i";
        co_yield k_nextFrame;
        steps += "j";
    };
    const auto outer = [&](std::shared_ptr<RoutineHandle> other) -> Routine {
        steps += "a";
        co_yield inner();
        steps += "b";
        co_yield WaitSeconds{0.1f};
        steps += "c";
        co_yield EndOfFrame{};
        steps += "d";
        co_yield other;
        steps += "e";
        throw Error("broken");
    };
    const auto waiting = [&]() -> Routine {
        for (;;) co_yield k_nextFrame;
    };
    const auto other = host.StartRoutine(waiting());
    const auto handle = host.StartRoutine(outer(other));
    const auto after = [&](float seconds) {
        engine->RunFrame(seconds);
        return std::exchange(steps, {});
    };
    EXPECT_EQ(std::exchange(steps, {}), "ai");
    EXPECT_EQ(after(0.05f), "jb");
    EXPECT_EQ(after(0.05f), "");
    EXPECT_EQ(after(0.06f), "cd");
    EXPECT_EQ(after(0.05f), "");
    other->Stop();
    LogLines log;
    EXPECT_EQ(after(0.05f), "e");
    EXPECT_FALSE(handle->IsRunning());
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("broken")));

    const auto ended = host.StartRoutine(waiting());
    object.SetActive(false);
    EXPECT_FALSE(ended->IsRunning());
}

}  // namespace
}  // namespace engine
