#include <gmock/gmock.h>

#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/framework/common_scene_services.h"
#include "kit/foundation/account/base_data.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/scenes/serviced_states.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/profiling/performance_tracker.h"
#include "log_lines.h"
#include "template_of_many.h"
#include "test_engine.h"

using namespace framework;
using foundation::StepExecutionMode;

namespace {

engine::Routine Fail() {
    throw engine::Error("Broken step");
    co_return;
}

class TransitionTest : public testing::Test, public engine::Living {
protected:
    // Runs one frame. Returns the names of the steps that ended in it, and the scene.
    std::string Frame(TransitionService& service) {
        service.Update();
        engine->RunFrame(0.02f);
        return std::exchange(m_ended, {}) + engine->GetStage().SceneName();
    }
    void Listen(TransitionService& service) { service.SequenceStepEnded.Add(this, &TransitionTest::OnEnded); }

    static TransitionService::Step MakeStep(std::string name, engine::Routine work) {
        return std::make_unique<foundation::routines::SequenceStep>(std::move(name), StepExecutionMode::Blocking, std::move(work));
    }

    LogLines log;
    TestEngine engine{
        {{"Scenes/World_Portrait.json", R"({"Type": "Template", "Data": {"Name": "World"}})"},
         {"Show.json", R"({"Type": "Clip", "Data": {"Length": 0.05}})"},
         {"Hide.json", R"({"Type": "Clip", "Data": {"Length": 0.05}})"},
         {"Cover.json", R"({"Type": "Template", "Data": {"Name": "Cover", "Active": false, "Components": [{"Type": "ClipPlayer"},
                           {"Type": "AnimationFSMMono", "Data": {"States": {"Show": "Show", "Hide": "Hide"}}}]}})"}}};

private:
    void OnEnded(foundation::SequencePart& step, engine::TimeSpan) { m_ended += step.Name() + " "; }

    std::string m_ended;
};

TEST_F(TransitionTest, StepAfterTheLoadWaitsForTheNewScene) {
    TransitionService service(engine->GetStage());
    Listen(service);
    service.LoadScene("World_Portrait", std::make_unique<TransitionDelay>(engine->Time(), 0.03f, "Before"), MakeStep("After", {}));
    service.LoadScene("Other");
    EXPECT_EQ(log.warnings.size(), 1u);
    EXPECT_EQ(Frame(service), "");
    EXPECT_EQ(Frame(service), "");
    EXPECT_EQ(Frame(service), "Before ");
    for (int frame = 0; frame < 2; ++frame) EXPECT_EQ(Frame(service), "") << "the scene is put together";
    EXPECT_EQ(Frame(service), "SceneLoad World_Portrait");
    auto lock = service.TryTearOffTransitionLock();
    EXPECT_FALSE(service.TryTearOffTransitionLock());
    EXPECT_EQ(Frame(service), "World_Portrait");
    lock.reset();
    EXPECT_EQ(Frame(service), "TransitionLock World_Portrait");
    EXPECT_TRUE(service.IsLoading());
    EXPECT_EQ(Frame(service), "After TransitionSequence World_Portrait");
    EXPECT_FALSE(service.IsLoading());
}

TEST_F(TransitionTest, LittleIsLoadedInAFrameUntilTheCoverRests) {
    const int parts = 1000;
    engine->GetAssets().AddSource(std::make_unique<TestFiles>(TemplateOfMany("Scenes/Town", parts)));
    TransitionService service(engine->GetStage());
    service.LoadScene("Town", std::make_unique<TransitionDelay>(engine->Time(), 0.09f, "Cover"));
    std::size_t before = 0, mostWhileItMoves = 0;
    const auto loadedInFrame = [&] {
        service.Update();
        const std::size_t held = engine->GetAssets().Held<engine::Template>().size();
        engine->RunFrame(0.02f);
        return held - std::exchange(before, held);
    };
    for (int frame = 0; frame < 4; ++frame) mostWhileItMoves = std::max(mostWhileItMoves, loadedInFrame());
    EXPECT_GT(mostWhileItMoves, 0u);
    for (int frame = 0; frame < 3; ++frame) loadedInFrame();
    EXPECT_GT(loadedInFrame(), 3 * mostWhileItMoves);
    for (int frame = 0; frame < 5; ++frame) loadedInFrame();
    ASSERT_EQ(engine->GetStage().SceneName(), "Town");
    EXPECT_EQ(engine->GetStage().Roots().front()->Children().size(), static_cast<std::size_t>(parts));
}

TEST_F(TransitionTest, TheSceneIsPutTogetherWhenTheCoverRests) {
    engine->GetAssets().AddSource(std::make_unique<TestFiles>(TemplateOfMany("Scenes/Town", 3)));
    TransitionService service(engine->GetStage());
    service.LoadScene("Town", std::make_unique<TransitionDelay>(engine->Time(), 0.09f, "Cover"));
    for (int frame = 0; frame < 4; ++frame) Frame(service);
    EXPECT_TRUE(engine->GetAssets().HeldAt("Parts/2"));
    EXPECT_FALSE(engine->GetAssets().HeldAt("Scenes/Town"));
    for (int frame = 0; frame < 5; ++frame) Frame(service);
    EXPECT_EQ(engine->GetStage().SceneName(), "Town");
}

TEST_F(TransitionTest, BrokenStepStopsNeitherTheSceneNorTheNextLoad) {
    TransitionService service(engine->GetStage());
    service.LoadScene("World_Portrait", MakeStep("Broken", Fail()));
    EXPECT_EQ(Frame(service), "World_Portrait");
    EXPECT_EQ(log.errors.size(), 1u);
    EXPECT_FALSE(service.IsLoading());
    EXPECT_FALSE(service.TryTearOffTransitionLock());
    service.LoadScene("World_Portrait");
    EXPECT_TRUE(service.IsLoading());
}

class Tracker : public profiling::IPerformanceTracker {
public:
    bool PerformanceTrackerEnabled() const override { return m_enabled; }
    void SetPerformanceTrackerEnabled(bool enabled) override { m_enabled = enabled; }

private:
    bool m_enabled = true;
};

TEST_F(TransitionTest, CoverIsShownUntilTheSceneIsReady) {
    engine::SceneObject& cover = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Cover"));
    engine->GetStage().KeepAcrossLoads(cover);
    const auto& animator = *cover.Find<presentation::AnimationFSMMono>();
    Tracker tracker;
    SceneTransitionDictionary covers = {{SceneEnum::WorldScene, cover.Find<presentation::AnimationFSMMono>().Get()}};
    GameTransitionService service(engine->GetStage(), tracker, covers);
    EXPECT_THROW(service.LoadSceneWithTransition(SceneNames::k_startup), engine::Error);
    EXPECT_FALSE(service.IsLoading());

    service.LoadSceneWithTransition(SceneNames::k_world);
    EXPECT_FALSE(tracker.PerformanceTrackerEnabled());
    Frame(service);
    EXPECT_EQ(animator.GetCurrentState(), "Show");
    EXPECT_EQ(engine->GetStage().SceneName(), "");
    for (int i = 0; i < 9; ++i) Frame(service);
    EXPECT_EQ(engine->GetStage().SceneName(), SceneNames::k_world);
    EXPECT_EQ(animator.GetCurrentState(), "Show");
    service.TryTearOffTransitionLock().reset();
    for (int i = 0; i < 9; ++i) Frame(service);
    EXPECT_EQ(animator.GetCurrentState(), "Hide");
    EXPECT_FALSE(service.IsLoading());
    EXPECT_TRUE(tracker.PerformanceTrackerEnabled());
}

class Leaving : public FSCommonServicedBase<CommonSceneServices> {
public:
    using FSCommonServicedBase::FSCommonServicedBase;
    void Leave(const std::string& scene) { LoadNewSceneFromActiveFlowState(scene); }
};

TEST_F(TransitionTest, StateIsActiveAgainWhenThereIsNoSuchScene) {
    Tracker tracker;
    const SceneTransitionDictionary noCovers;
    GameTransitionService service(engine->GetStage(), tracker, noCovers);
    CommonSceneServices services;
    services.transitionService = service;
    FlowStack stack;
    Leaving state(services);
    stack.Push(state);
    state.Leave("Nowhere");
    EXPECT_EQ(state.CurrentState(), FlowStateFSMStateEnum::Busy);
    for (int i = 0; i < 3; ++i) {
        Frame(service);
        stack.Update();
    }
    EXPECT_EQ(state.CurrentState(), FlowStateFSMStateEnum::Active);
    EXPECT_EQ(log.errors.size(), 2u);  // one error of the stage, and one of the load
}

TEST(NextSceneTest, NewPlayersWinLevelsBeforeTheySeeTheBoard) {
    foundation::BaseData account;
    const NextSceneProvider next([&] { return engine::Maybe<foundation::IBufferedDataProvider>(account); });
    EXPECT_EQ(next.GetFirstSceneName(), "World_Portrait");
    account.Ints().Set(NextSceneProvider::k_diversionsKey, 1);
    EXPECT_EQ(next.GetPostMatchSceneName(), "MatchGame_Portrait");
    EXPECT_EQ(NextSceneProvider([] { return engine::Maybe<foundation::IBufferedDataProvider>(); }).GetFirstSceneName(), "World_Portrait");
}

}  // namespace
