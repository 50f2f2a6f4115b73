/*
 * Runs a whole engine with an app root and a scene root and checks the exact order in which their
 * services, states and listeners are called. Witness services, states, a spy and a listener all
 * write to one shared trace, which Frame() hands over and empties after running a frame. The tests
 * cover the first scene, a change of scene, shutting down, and a second root of either kind.
 * Because the trace is shared by the whole file, the fixture clears it before each test.
 */
#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "fake_clock.h"
#include "kit/framework/flow/flow_service.h"
#include "kit/framework/flow/flow_spy.h"
#include "kit/framework/flow/fs_base.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/framework/roots/scene_mono.h"
#include "log_lines.h"
#include "test_files.h"

using namespace framework;
using testing::ElementsAre;

namespace {

std::vector<std::string> s_trace;

void Note(const std::string& text) { s_trace.push_back(text); }

// Writes down each call of its manager.
class Witness : public IService,
                public IUpdateSubscriber,
                public IFixedUpdateSubscriber,
                public ILateUpdateSubscriber,
                public IVeryLateUpdateSubscriber,
                public IAppQuitSubscriber,
                public ISecondPrecisionScheduledUpdateSubscriber {
public:
    // Keeps the root so that AppQuit can ask it whether the quit has already been announced.
    Witness(std::string name, BaseMono& root) : m_name(std::move(name)), m_root(root) {}

    void Update() override { Note(m_name + " update"); }
    void FixedUpdate() override { Note(m_name + " fixed"); }
    void LateUpdate() override { Note(m_name + " late"); }
    void VeryLateUpdate() override { Note(m_name + " very late"); }
    // The root's flag must be set before its services are told, otherwise the trace says "quit
    // unannounced" and the last test step fails.
    void AppQuit() override { Note(m_name + (m_root.IsAppQuitting() ? " quit" : " quit unannounced")); }
    void ScheduledUpdate(engine::DateTime now) override {
        Note(m_name + " scheduled");
        // Asks for the next call ten seconds on. Until the first call m_next holds its default
        // value.
        m_next = now + engine::TimeSpan::Seconds(10);
    }
    engine::DateTime NextScheduledUpdateTime() const override { return m_next; }

private:
    const std::string m_name;
    BaseMono& m_root;
    engine::DateTime m_next;
};

class TestApp : public AppMono {
protected:
    void Create() override {
        AppMono::Create();
        // The service is added after the base class has done its part of Create.
        GetServiceManager().AddService(GetLife().New<Witness>("app", *this));
    }
};

class FirstState : public FSBase {
protected:
    void StateUpdate_Active() override { Note("state update"); }
};

class TestScene : public SceneMono {
protected:
    void Create() override {
        SceneMono::Create();
        // Noted after the base's Create, so "new root" following it in the trace shows that the
        // scene is announced once Create has finished.
        Note("scene created");
        GetServiceManager().AddService(GetLife().New<Witness>("scene", *this));
    }
    void Kickstart() override {
        Note("scene started");
        GetFlowStack().Push(GetLife().New<FirstState>());
    }
    void OnDestroyed() override {
        // Noted before the base cleans up, which is why "top none" and "no root" come after "scene
        // destroyed".
        Note("scene destroyed");
        SceneMono::OnDestroyed();
    }
};

// Registers the type so that the scene file below can create the component by the name
// "TestScene".
const engine::Registered<TestScene> s_scene;

class RootSpy : public FlowSpyBase {
public:
    void OnFlowStackTopStateChanged(engine::Maybe<FlowState> top) override { Note("top " + (top ? top->Name() : "none")); }
    void OnFlowStateFSMStateChanged(FlowState&, FlowStateFSMStateEnum) override {}
    void OnFlowMessageProcessed(const IFlowMessage&, FlowState&, IFlowMessage::ProcessResult) override {}
};

class RootListener : public engine::Living {
public:
    RootListener() { SceneMono::SceneMonoChangedEvent.Add(this, &RootListener::OnChanged); }
    void OnChanged(engine::Maybe<SceneMono> scene) { Note(scene ? "new root" : "no root"); }
};

class RootsTest : public testing::Test {
protected:
    // The engine already exists here, since member initialisers run before the constructor's body.
    // The file added is the one that LoadScene("Next") finds.
    RootsTest() {
        s_trace.clear();
        clock.now = engine::DateTime::Utc(2026, 1, 1, 12);
        engine->GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{
            {"Scenes/Next.json", R"({"Type": "Template", "Data": {"Name": "Scene", "Components": [{"Type": "TestScene"}]}})"}}));
    }

    std::vector<std::string> Frame() {
        // Runs one fixed step's length of time, so the traces show one fixed update per service.
        engine->RunFrame(engine::FrameTime::k_fixedStep);
        return std::exchange(s_trace, {});
    }
    engine::SceneObject& Make(const char* name) { return engine->GetStage().Create(name); }

    // Declared before the engine, which holds a pointer to it, so that the clock is destroyed
    // after the engine.
    FakeClock clock;
    std::unique_ptr<engine::Engine> engine = std::make_unique<engine::Engine>(
        engine::EngineOptions{.dataFolder = testing::TempDir() + "roots_test", .isOffscreen = true, .isSilent = true, .clock = &clock});
};

TEST_F(RootsTest, AppComesBeforeSceneAndOldSceneBeforeNewOne) {
    const RootListener listener;
    RootSpy spy;
    auto& app = Make("App").Add<TestApp>();
    app.GetServiceManager().GetService<FlowSpyService>()->AddFlowSpy(spy);
    EXPECT_THAT(Frame(), ElementsAre("app fixed", "app update", "app late"));

    Make("Scene").Add<TestScene>();
    // The scene is announced between its creation and its start, so listeners know the new root
    // before its first state is pushed. In each phase the app's service comes before the scene's.
    EXPECT_THAT(Frame(),
                ElementsAre("scene created", "new root", "scene started", "top FirstState", "app fixed", "scene fixed", "app update",
                            "state update", "scene update", "app late", "scene late", "app very late", "scene very late"));
    clock.Advance(engine::TimeSpan::Seconds(1));
    // The change of scene waits for the end of the frame: the old scene still gets its very late
    // update, and is gone before the new one is created.
    engine->GetStage().LoadScene("Next");
    EXPECT_THAT(Frame(), ElementsAre("app fixed", "scene fixed", "app update", "app scheduled", "state update", "scene update",
                                     "scene scheduled", "app late", "scene late", "app very late", "scene very late", "scene destroyed",
                                     "top none", "no root", "scene created", "new root", "scene started", "top FirstState"));
    // The clock hasn't moved since the last frame. The app's service asked for ten seconds later
    // and stays silent, while the new scene's service has not been scheduled yet and gets its
    // first call.
    EXPECT_THAT(Frame(), ElementsAre("app fixed", "scene fixed", "app update", "state update", "scene update", "scene scheduled",
                                     "app late", "scene late", "app very late", "scene very late"));
    // Frame() can't be used without an engine, so the trace is read directly. Both roots hear of
    // the quit before the scene is destroyed.
    engine.reset();
    EXPECT_THAT(s_trace, ElementsAre("app quit", "scene quit", "scene destroyed", "top none", "no root"));
}

TEST_F(RootsTest, SecondRootsAreTakenOut) {
    LogLines log;
    Make("App").Add<TestApp>();
    Make("Scene").Add<TestScene>();
    Frame();
    // The references turn empty when their objects are destroyed, which lets the test see the
    // removal after the next frame.
    engine::Ref<engine::SceneObject> secondApp = Make("App").Add<TestApp>().Object();
    engine::Ref<engine::SceneObject> secondScene = Make("Scene").Add<TestScene>().Object();
    // One error for each surplus root, logged before the next frame runs.
    EXPECT_EQ(log.errors.size(), 2u);
    const auto usual = Frame();
    EXPECT_FALSE(secondApp);
    EXPECT_FALSE(secondScene);
    EXPECT_TRUE(SceneMono::Instance());
    // Ten lines is a frame with one app and one scene. A service of a surplus root would make the
    // trace longer.
    EXPECT_EQ(usual.size(), 10u) << testing::PrintToString(usual);
}

}  // namespace
