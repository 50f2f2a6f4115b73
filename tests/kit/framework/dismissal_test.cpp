// The ways in which a view with a say in the HUD can leave.
#include <gtest/gtest.h>

#include "engine/scene/template.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/framework/scenes/serviced_states.h"
#include "kit/framework/scenes/shared_ui_views.h"
#include "log_lines.h"
#include "test_engine.h"

namespace framework {
namespace {

// It moves as long as the test says.
struct DismissalHud : presentation::ISharedUIService, presentation::IAnimator {
    void AddContestants(const presentation::ArbitrationPreferencesList&) override {}
    void RemoveContestants(const presentation::ArbitrationPreferencesList&) override {}
    Bids AddBids(const presentation::ArbitrationPreferencesList&) override {
        ++views;
        return {};
    }
    void RemoveBids(const Bids&) override { --views; }
    const presentation::IAnimator& View() const override { return *this; }
    bool IsPlaying() const override { return isMoving; }

    int views = 0;  // that have a say
    bool isMoving = false;
};

class FMLeaving : public FMAnimated {
public:
    using View = FVAnimatedArbitratedUI<FMLeaving, SceneServices>;
    presentation::ArbitrationPreferencesList ArbitrationPreferences() const { return {}; }

protected:
    std::unique_ptr<FlowView> CreateFlowView() override { return std::make_unique<View>(*this); }
};
const engine::Registered<FMLeaving> s_leaving;

struct FSLeaving : FSServicedBase<SceneServices> {
    explicit FSLeaving(SceneServices& services) : FSServicedBase(services) {
        m_viewProvider = std::make_unique<FindMonoInSceneViewProvider<FMLeaving>>(*services.stage);
    }
};

struct FSFailing : FSLeaving {
    using FSLeaving::FSLeaving;
    void StateEntry_Attaching() override { throw engine::Error("Nothing to show"); }
};

// A popup that hides within half a second.
struct PopupScene {
    PopupScene() { stack.Push(life.New<FSLeaving>(services)); }
    // Runs until the flow has done what it was asked to.
    void Settle() {
        while (!stack.ReadyForRequest()) RunFrame();
    }
    void RunFrame() {
        stack.Update();
        engine->RunFrame(0.01f);
    }

    TestEngine engine{{{"Move.json", R"({"Type": "Clip", "Data": {"Length": 0.5}})"},
                       {"Popup.json", R"({"Type": "Template", "Data": {"Active": false, "Components": [{"Type": "ClipPlayer"},
                           {"Type": "AnimationFSMMono", "Data": {"States": {"Show": "Move", "Hide": "Move"}}},
                           {"Type": "FMLeaving", "Data": {"AnimationFSMMono": ":AnimationFSMMono"}}]}})"}}};
    engine::SceneObject& popup = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Popup"));
    DismissalHud hud;
    engine::Life life;
    SceneServices services{.life = life, .stage = engine->GetStage(), .sharedUI = hud};
    FlowStack stack;
};

TEST(Dismissal, TheFlowWaitsForWhatTheModeSays) {
    using View = FMLeaving::View;
    struct Case {
        const char* name;
        void (*choose)(View&);
        int tenthsUntilFlowGoesOn;  // the view takes 5 to hide, the HUD 10
        bool isShownThen;
    };
    const Case cases[] = {
        {"Blocking", [](View&) {}, 10, false},
        {"Without the HUD", [](View& view) { view.SetIgnoreSharedUIDismissal(true); }, 5, false},
        {"Fire and forget", [](View& view) { view.SetDismissMode(FlowViewDismissMode::FireAndForget); }, 0, true},
        {"Hidden already", [](View& view) { view.HideImmediately(), view.SetSkipDismissCeremony(true); }, 0, false},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        PopupScene scene;
        scene.Settle();
        ASSERT_TRUE(scene.popup.IsActive() && scene.hud.views == 1);

        one.choose(dynamic_cast<View&>(*scene.stack.Top()->View()));
        scene.hud.isMoving = true;
        scene.stack.Pop();
        int frames = 0;
        for (; !scene.stack.ReadyForRequest() && frames < 200; scene.RunFrame()) scene.hud.isMoving = ++frames < 100;
        EXPECT_EQ(frames / 10, one.tenthsUntilFlowGoesOn);
        EXPECT_EQ(scene.popup.IsActive(), one.isShownThen);
        EXPECT_EQ(scene.hud.views, 0);
        scene.hud.isMoving = false;
        for (int frame = 0; frame < 60; ++frame) scene.RunFrame();
        EXPECT_FALSE(scene.popup.IsActive());
    }
}

TEST(Dismissal, APopupThatFollowsWithTheSameViewHasItsSay) {
    PopupScene scene;
    scene.Settle();
    EXPECT_EQ(scene.hud.views, 1);
    scene.stack.Swap(scene.life.New<FSLeaving>(scene.services));
    scene.Settle();
    EXPECT_EQ(scene.hud.views, 1);
    scene.stack.Pop();
    scene.Settle();
    EXPECT_EQ(scene.hud.views, 0);
}

TEST(Dismissal, APopupThatFailsBeforeItIsSeenHasNoSayLeft) {
    const LogLines log;
    PopupScene scene;
    scene.Settle();
    scene.stack.Swap(scene.life.New<FSBase>());
    scene.Settle();
    scene.stack.Push(scene.life.New<FSFailing>(scene.services));
    scene.RunFrame();
    scene.Settle();
    EXPECT_FALSE(scene.stack.Top()->View());
    EXPECT_EQ(scene.hud.views, 0);
}

}  // namespace
}  // namespace framework
