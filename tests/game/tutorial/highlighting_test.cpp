#include "board_journey.h"
#include "engine/animation/animator.h"
#include "engine/app/screen.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphic.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/widget_events.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"
#include "game/tutorial/highlighting/highlighting_ui_utils.h"
#include "game/tutorial/highlighting/mask/maskable_components.h"
#include "game/tutorial/highlighting/mask/maskable_object.h"
#include "game/tutorial/highlighting/mask/ui_screen_mask.h"

namespace tutorial {
namespace {

// The runs of the darkening as text: "#" for a dark one and "o" for a clear one, each with its rounded corners; "|" stands between
// columns.
std::string RunsOf(const std::vector<engine::Rect>& holes) {
    RectangleSubdivider subdivider({100, 200});
    subdivider.AddRectangle({.Rect = {{0, 0}, {1, 1}}, .Mask = true});
    for (const engine::Rect& hole : holes) subdivider.AddRectangle({hole});
    const LinkedRects runs = subdivider.CreateRectList();
    std::string text;
    for (const LinkedRect& run : runs) {
        text += std::string(run.SRect ? " " : text.empty() ? "" : " | ") + (run.Mask ? "#" : "o");
        text += std::string(run.ShowNWCorner() ? "+NW" : "") + (run.ShowNECorner() ? "+NE" : "");
        text += std::string(run.ShowSWCorner() ? "+SW" : "") + (run.ShowSECorner() ? "+SE" : "");
    }
    return text;
}

TEST(TutorialMask, IsCutIntoRunsWithRoundedCorners) {
    EXPECT_EQ(RunsOf({}), "#");
    EXPECT_EQ(RunsOf({{{0.25, 0.25}, {0.75, 0.75}}}), "# | # o+NW+NE+SW+SE # | #");
    EXPECT_EQ(RunsOf({{{0.25, 0}, {0.75, 0.5}}}), "# | o+NW+NE # | #");
    EXPECT_EQ(RunsOf({{{0.5, 0.5}, {0.5, 0.5}}}), "# | #");
    EXPECT_EQ(RunsOf({{{0.2, 0.2}, {0.4, 0.8}}, {{0.2, 0.6}, {0.8, 0.8}}}), "# | # o+NW+SW+SE # | #+NW o+NE+SE # | #");
}

// The tutorial's highlighting in the first level, over widgets of the test's own.
class TutorialHighlighting : public Journey {
protected:
    void SetUp() override {
        Start();
        ASSERT_TRUE(Game().WaitForLevel());
    }

    // Makes a widget; `place` is in shares of the screen.
    engine::SceneObject& MakeWidget(const std::string& name, engine::Rect place, const std::string& key = "") {
        engine::SceneObject& widget = Stage().Create(name, &System().CanvasMono()->Object());
        widget.SetPlacement({});
        HighlightingUIUtils::Span(widget, place.min, place.max);
        if (!key.empty()) widget.Add<ObjectIdentifier>().ChangeKey(key);
        return widget;
    }
    std::shared_ptr<ObjectRequest> Request(const std::string& text) {
        const auto request = std::make_shared<ObjectRequest>(text, nullptr);
        System().ObjectFinderSystem().AddRequest(request);
        return request;
    }
    void ChangeScene() {
        Stage().LoadScene("MatchGame_Portrait");
        Wait(0.1f);
        ASSERT_TRUE(Game().WaitForLevel());
    }
    FTUETextBoxService::RequestPtr Say(const std::string& text, FTUETextBoxService::Request request = {}) {
        request.TextOrLocalisationKey = text;
        request.TextIsDynamic = true;
        const auto made = std::make_shared<FTUETextBoxService::Request>(request);
        System().TextBoxService().RequestTextBox(made);
        return made;
    }

    engine::Stage& Stage() { return Game().Engine().GetStage(); }
    GameHighlightingSystem& System() { return Service<GameHighlightingSystem>(); }
    const engine::Camera& Camera() { return System().CanvasMono()->Camera(); }
    glm::vec2 ShareOf(engine::SceneObject& object) {
        return glm::vec2(Camera().WorldToScreen(object.Position())) / glm::vec2(Game().Engine().GetScreen().Size());
    }
    static bool IsNear(glm::vec2 a, glm::vec2 b) { return glm::distance(a, b) < 0.002f; }
};

TEST_F(TutorialHighlighting, RequestsFollowObjectsThatComeAndGo) {
    const auto byKey = Request("Thing"), byName = Request("@Highlighting/Second"), sameName = Request("@Highlighting/Second");
    EXPECT_EQ(byKey->State(), ObjectRequest::ResolutionState::Unresolved);
    engine::SceneObject& first = MakeWidget("First", {}, "Thing");
    engine::SceneObject& second = MakeWidget("Second", {}, "Thing");
    Game().RunFrame();
    EXPECT_EQ(byKey->SceneObject().Get(), &second);
    EXPECT_EQ(Request("Thing")->SceneObject().Get(), &first);
    EXPECT_EQ(sameName->SceneObject().Get(), &second);

    second.SetActive(false);
    Game().RunFrame();
    EXPECT_EQ(byKey->SceneObject().Get(), &first);
    EXPECT_EQ(sameName->State(), ObjectRequest::ResolutionState::Regressed);
    first.DestroyNow();
    EXPECT_FALSE(byKey->Available());

    AllowError("m_requestInfo == null");
    EXPECT_THROW(Request(" "), engine::Error);
}

TEST_F(TutorialHighlighting, ParametersChooseThePartOfAnObject) {
    engine::SceneObject& panel = MakeWidget("Panel", {{0.2, 0.2}, {0.4, 0.4}}, "Panel");
    MakeWidget("Child", {{0, 0}, {2, 3}}).SetParent(&panel, engine::Keep::Local);
    engine::SceneObject& thing = Stage().Create("Thing");
    thing.SetPosition(Camera().ScreenToWorld(glm::vec3(135, 240, 20)));
    thing.Add<MaskableObject>();
    const glm::vec2 unit = Camera().PixelsPerUnit({}) / glm::vec2(540, 960);
    const glm::vec2 origin = glm::vec2(Camera().WorldToScreen({})) / glm::vec2(540, 960);
    const std::tuple<const char*, int, glm::vec2> cases[] = {
        {"Panel", 1, {0.3, 0.3}},
        {"Panel?Anchor=TopLeft", 1, {0.2, 0.4}},
        {"Panel?Anchor=0.25,0.75", 1, {0.25, 0.35}},
        {"Panel?Anchor=,1", 1, {0.3, 0.3}},
        {"Panel?ChildPolicy=All&Anchor=2", 2, {0.6, 0.8}},
        {"Panel?ChildPolicy=Whatever", 1, {0.4, 0.5}},
        {"@Thing?Anchor=TopRight", 1, 0.25f + unit / 2.f},
        {"Grid?Indices=1,2:x,3:4,5", 2, origin + unit * glm::vec2(3, 4)},
        {"Grid", 0, {0, 0}},
    };
    for (const auto& [text, count, position] : cases) {
        const auto request = Request(text);
        EXPECT_EQ(request->PositionProvider()->GetViewportRects(Camera()).Count(), count) << text;
        EXPECT_TRUE(IsNear(request->PositionProvider()->GetViewportPosition(Camera()), position)) << text;
    }
}

TEST_F(TutorialHighlighting, TheDarkeningTakesTouchesButInItsHoles) {
    ScreenMaskingService& mask = System().ScreenMaskingService();
    ASSERT_TRUE(Until([&] { return CanTap("Settings"); }));
    mask.AddUnmaskedObjectRequest("@NotThere");
    Game().RunFrame();
    EXPECT_FALSE(CanTap("Settings"));
    const auto fading = Stage().Find<UIScreenMaskObject>()->Object().FindInParents<engine::CanvasGroup>();
    EXPECT_LT(fading->Alpha(), 0.5f);
    Wait(0.3f);
    EXPECT_EQ(fading->Alpha(), 1);
    mask.AddUnmaskedObjectRequest("@Bar/Settings");
    Game().RunFrame();
    EXPECT_TRUE(CanTap("Settings"));
    EXPECT_FALSE(CanTap("EntityInGameBoostShuffle"));

    mask.ClearUnmaskedObjectRequests();
    Game().RunFrame();
    EXPECT_TRUE(CanTap("EntityInGameBoostShuffle"));
    mask.SetState(ScreenMaskingService::MaskState::On);
    Game().RunFrame();
    EXPECT_FALSE(CanTap("Settings"));
}

TEST_F(TutorialHighlighting, TheHandWaitsGivesWayAndEndsWithItsScene) {
    using enum FTUEPointerService::PointerState;
    FTUEPointerService& pointer = System().PointerService();
    engine::SceneObject& hand = Stage().Find<FTUEPointerMono>()->Object();
    const auto gesture = [&] { return hand.Find<engine::Animator>()->CurrentState(); };
    pointer.AddPointerDoubleTapRequest("A", 1);
    Wait(1.1f);
    EXPECT_EQ(pointer.State(), WaitingForResolve);
    engine::SceneObject& target = MakeWidget("A", {{0.1, 0.1}, {0.3, 0.3}}, "A");
    EXPECT_EQ(pointer.State(), Presenting) << "the delay counts from the request";
    Wait(0.1f);
    EXPECT_EQ(gesture(), "DoubleTap");
    EXPECT_TRUE(IsNear(ShareOf(hand), {0.2, 0.2}));
    Game().Engine().GetScreen().SetSize({900, 960});
    Wait(0.1f);
    EXPECT_TRUE(IsNear(ShareOf(hand), {0.2, 0.2})) << "the phone has been unfolded";

    pointer.AddPointerPinchRequest("PointerPosition", TutorialPinchDirection::Out, 0);
    Wait(0.1f);
    EXPECT_EQ(gesture(), "Dismiss");
    Wait(0.3f);
    EXPECT_EQ(gesture(), "PinchOut");
    EXPECT_TRUE(IsNear(ShareOf(hand), {0.5, 0.5}));

    pointer.AddPointerSwipeBetweenObjectsRequest("Objectives", "A", 0);
    Wait(0.9f);
    target.SetActive(false);
    Wait(0.4f);
    EXPECT_EQ(pointer.State(), NoRequest);

    pointer.AddPointerTapObjectRequest("Objectives", 0);
    ChangeScene();
    EXPECT_FALSE(System().Highlighting());
}

TEST_F(TutorialHighlighting, ArrowsFollowTheirObjectsAndWaitForThem) {
    FTUEArrowService& arrows = System().ArrowService();
    engine::SceneObject& target = MakeWidget("A", {{0.2, 0.2}, {0.4, 0.4}}, "A");
    const auto request = arrows.AddArrowRequest("A", {108, 0}, TutorialArrowDirection::Left, 0.5f);
    arrows.AddArrowRequest("Grid", {}, TutorialArrowDirection::Up, 0);  // no arrow comes for an object without a rectangle
    Wait(0.4f);
    EXPECT_FALSE(Stage().Find<FTUEArrowMono>());
    Wait(0.2f);
    EXPECT_TRUE(IsNear(ShareOf(request->TutorialArrow->Object()), {0.5, 0.3}));

    target.SetActive(false);
    Wait(0.4f);
    EXPECT_FALSE(Stage().Find<FTUEArrowMono>());
    HighlightingUIUtils::Span(target, {0, 0}, {0.2, 0.2});
    target.SetActive(true);
    Game().RunFrame();
    EXPECT_TRUE(IsNear(ShareOf(request->TutorialArrow->Object()), {0.3, 0.1}));
    arrows.DismissArrows();
    EXPECT_FALSE(arrows.RemoveArrowRequest(request));

    auto& preset = target.Add<FTUEPresetArrowMono>();
    preset.Show();
    Wait(0.4f);
    EXPECT_FALSE(Stage().Find<FTUEArrowMono>());
    arrows.SetPresetArrowsDisabled(false);
    EXPECT_TRUE(IsNear(ShareOf(Stage().Find<FTUEArrowMono>()->Object()), {0.1, 0.1}));
}

TEST_F(TutorialHighlighting, OneTextGivesWayToTheNext) {
    engine::Canvas& canvas = *System().CanvasMono()->Canvas;
    Say("One");
    const auto second = Say("Two", {.CharacterKey = "MrParcello", .CanvasRenderMode = engine::CanvasSpace::Overlay});
    AllowError("Requested TextBox Three while TextBox Two is still pending");
    EXPECT_THROW(Say("Three"), engine::Error);
    EXPECT_TRUE(Sees("One"));
    Wait(0.6f);
    EXPECT_TRUE(Sees("Two"));
    EXPECT_EQ(canvas.Space(), engine::CanvasSpace::Overlay);
    System().TextBoxService().RemoveTextBox(second);
    Wait(0.6f);
    EXPECT_FALSE(System().Highlighting());
    EXPECT_EQ(canvas.Space(), engine::CanvasSpace::Camera);

    Say("Four", {.StyleKey = "Instant"});
    Say("Five", {.StyleKey = "Instant"});
    EXPECT_TRUE(Sees("Five"));
    Say("Six", {.CharacterKey = "Nobody"});
    Wait(0.6f);
    EXPECT_TRUE(Sees("Five")) << "a text whose portrait is missing must wait";
}

TEST_F(TutorialHighlighting, TheTapAreaComesAgainInTheNextScene) {
    FTUETapToContinueService& taps = System().TapToContinueService();
    const int one = 0, other = 0;
    taps.AddRequest(&one);
    taps.AddRequest(&other);
    Say("Gone with the scene");
    ChangeScene();
    taps.RemoveRequest(&one);
    EXPECT_TRUE(Until([&] { return CanTap("TapToContinue"); }, 120));
    taps.RemoveRequest(&other);
    EXPECT_FALSE(CanTap("TapToContinue"));
    EXPECT_FALSE(System().Highlighting());
}

using TutorialLiftedButton = BoardJourney;

TEST_F(TutorialLiftedButton, IsClickedOnceAndComesDownWhenItsRequestLosesIt) {
    struct Counter : engine::Living {
        void OnClick() { ++clicks; }
        int clicks = 0;
    } counter;
    StartOnBoard();
    auto& highlighting = Service<GameHighlightingSystem>();
    auto& lifted = *World().stage->Find<MaskableButtonComponent>();
    engine::Button& button = *lifted.Object().Find<engine::Button>();
    button.Clicked().Clear();
    button.Clicked().Add(&counter, &Counter::OnClick);
    highlighting.ScreenMaskingService().AddUnmaskedObjectRequest("RollButton");
    Game().RunFrame();
    EXPECT_FALSE(CanTap("LevelEntryButtonPressed"));
    ASSERT_TRUE(Tap("Roll"));
    EXPECT_EQ(counter.clicks, 1);

    highlighting.CanvasMono()->Canvas->SetSortOrder(99);
    ASSERT_FALSE(CanTap("Roll"));
    Wait(0.5f);  // otherwise the next tap would count as a second one on what lay there before
    TapAt(lifted.Object().Position());
    EXPECT_EQ(counter.clicks, 2) << "through what lies over it";
    using enum engine::InputKind;
    Wait(0.5f);  // until the button has its full size again
    const engine::Rect area = AreaOf(lifted.Object());
    const float middle = (area.min.y + area.max.y) / 2;
    for (const auto& [kind, x] : {std::pair(FingerDown, area.max.x - 4), {FingerMove, area.max.x + 4}, {FingerUp, area.max.x + 4}}) {
        Game().Engine().GetInput().Send({.kind = kind, .number = 1, .position = {x, middle}});
        Game().RunFrame();
    }
    EXPECT_EQ(std::exchange(counter.clicks, 2), 3) << "the finger rolled off its edge";
    for (const auto& [kind, number] : {std::pair(FingerDown, 1), {Focus, 0}, {FingerUp, 1}, {Focus, 1}}) {
        Game().Engine().GetInput().Send({.kind = kind, .number = number, .position = lifted.Object().Position()});
        Game().RunFrame();
        EXPECT_EQ(Game().Engine().GetWidgetEvents().Selected().Get() == &button.Object(), kind == FingerDown) << "a call lets go of it";
    }
    EXPECT_EQ(counter.clicks, 2);

    lifted.Object().SetActive(false);
    highlighting.ScreenMaskingService().RemoveUnmaskedObjectRequest("RollButton");
    EXPECT_FALSE(lifted.MaskApplied());
}

TEST_F(TutorialLiftedButton, IsNeverDarkWhileTheDarknessGoes) {
    StartOnBoard();
    auto& masking = Service<GameHighlightingSystem>().ScreenMaskingService();
    auto& lifted = *World().stage->Find<MaskableButtonComponent>();
    masking.AddUnmaskedObjectRequest("RollButton");
    Wait(0.3f);
    ASSERT_TRUE(lifted.MaskApplied());
    const auto endStep = [](ScreenMaskingService& service) -> engine::Routine {
        co_yield engine::k_nextFrame;
        service.RemoveUnmaskedObjectRequest("RollButton");  // in the same frame, but after the mask's update
    };
    lifted.StartRoutine(endStep(masking));
    Game().RunFrame();
    EXPECT_FALSE(lifted.MaskApplied());
    const engine::SceneObject& mask = World().stage->Find<UIScreenMaskObject>()->Object();
    EXPECT_TRUE(mask.IsActiveInHierarchy()) << "the screen lights up at once";
    const auto inFront = Game().Engine().GetDrawing().GraphicAt(AreaOf(lifted.Object()).Centre());
    ASSERT_TRUE(inFront);
    EXPECT_TRUE(inFront->Object().IsWithin(lifted.Object())) << inFront->Object().PathText();
    Wait(0.3f);
    EXPECT_FALSE(mask.IsActiveInHierarchy());
}

}  // namespace
}  // namespace tutorial
