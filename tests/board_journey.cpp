#include "board_journey.h"

#include "engine/animation/animator.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/canvas_group.h"
#include "engine/platform/files.h"
#include "game/framework/game_transition_service.h"
#include "game/tutorial/courses/game_ftue_course_progress.h"
#include "game/world/camera/world_camera_service.h"
#include "rules/account/facets/ftue_sequences.h"
#include "rules/board/board_info_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/tutorial/game_account_ftue_progress.h"

void BoardJourney::StartOnBoard(const std::function<void(account::GameAccount&)>& change, int tile) {
    Prepare([&](account::GameAccount& account) {
        account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        SkipBoardIntroductions(account);
        Game().Set(account::InventoryTypeEnum::Dice, k_dice);
        if (change) change(account);
        account.PlayerToken().RecordPlayerTokenPosition(*Service<board::BoardInfoService>().LoadBoardInfo(account.Board().GetBoardIndex()),
                                                        tile);
    });
    ASSERT_TRUE(FinishTurn());
}

int BoardJourney::TokenTile() { return World().boardService->AvatarModel().TileId; }

glm::vec2 BoardJourney::OnScreen(const glm::vec3& point) { return World().cameraService->CameraComponent().WorldToScreen(point); }

engine::Rect BoardJourney::AreaOf(const engine::SceneObject& widget) {
    const auto corner = [&](glm::vec2 point) { return widget.FindInParents<engine::Canvas>()->WorldToScreen(widget.ToWorld({point, 0})); };
    return {corner(widget.LocalRect().min), corner(widget.LocalRect().max)};
}

testing::AssertionResult BoardJourney::Roll(int total, config::FTUESettings settled) {
    settled.DiceRollSequence = {total};
    Account().CreateFixedFTUESequences(settled);
    Account().FixedFTUESequences()->Reset();
    if (const auto tapped = Tap("Roll"); !tapped) return tapped;
    return WaitFor("FSRolling");
}

testing::AssertionResult BoardJourney::FinishTurn() {
    // The turn is over only when the board has stayed idle for some frames: it may still have something to show.
    int framesIdle = 0;
    return TapThrough({"Claim", "Spin", "Accept", "ContinueTapDetected", "Pick", "Continue", "Close"}, [&] {
        framesIdle = Screen() == k_idle && CanTap("Roll") ? framesIdle + 1 : 0;
        return framesIdle > 5;
    });
}

testing::AssertionResult BoardJourney::PlayTurn(int total) {
    if (const auto rolled = Roll(total); !rolled) return rolled;
    return FinishTurn();
}

testing::AssertionResult BoardJourney::TapThroughWithoutMedallions(const std::vector<std::string>& buttons,
                                                                   const std::function<bool()>& condition) {
    bool haveCome = false;
    const testing::AssertionResult result = TapThrough(buttons, [&] {
        haveCome |= World().sharedUIService->View().TryGetSharedUIState(framework::WorldHUDTypes::EventMedallions).value();
        return condition();
    });
    if (!result || !haveCome) return result;
    return testing::AssertionFailure() << "the medallions come in between";
}

std::string BoardJourney::ShownStep() {
    if (Screen().empty() || !Highlighting().CanvasMono()) return "";
    for (const std::string& key : Account().Facet<tutorial::GameAccountFTUEProgress>().GetAllCourseProgressKeys()) {
        const auto course = Account().Facet<tutorial::GameAccountFTUEProgress>().TryGetCourseProgress(key);
        const auto block = dynamic_cast<tutorial::GameFTUECourseProgress&>(*course).CurrentBlock();
        const auto step = block ? block->CurrentStep() : nullptr;
        if (step && step->State() == tutorial::FTUEStepStateEnum::Active) return block->Info().Name + "." + step->Info().Name;
    }
    return "";
}

std::optional<BoardJourney::Gesture> BoardJourney::WatchGesture() {
    const auto seenAt = [](engine::SceneObject& object, glm::vec2 point) {
        return object.FindInParents<engine::Canvas>()->WorldToScreen(object.ToWorld({point, 0}));
    };
    if (Highlighting().TapToContinueService().Highlighting()) return std::nullopt;
    if (const auto arrow = Stage().Find<tutorial::FTUEArrowMono>()) {
        const glm::vec2 ahead = seenAt(*arrow->Object().FindChild("Turn"), {0, 60});
        return Gesture{ahead, ahead};
    }
    engine::SceneObject& hand = Stage().Find<tutorial::FTUEPointerMono>()->Object();
    const auto isIn = [&](std::string_view state) { return hand.Find<engine::Animator>()->CurrentState() == state; };
    if (isIn("Tap")) return Gesture{seenAt(hand, {}), seenAt(hand, {})};
    EXPECT_TRUE(Until([&] { return !isIn("DragExit"); }));  // the hand may have ended its drag just now, and be back at its start
    EXPECT_TRUE(Until([&] { return isIn("DragExit"); }));
    const glm::vec2 to = seenAt(hand, {});
    EXPECT_TRUE(Until([&] { return isIn("DragEnter"); }));
    const glm::vec2 from = seenAt(hand, {});
    Wait(0.6f);
    EXPECT_EQ(hand.Find<engine::CanvasGroup>()->Alpha(), 1) << "the hand must be visible on its way";
    return Gesture{from, to};
}

void BoardJourney::DoAsShown(const std::string& step) {
    const auto gesture = WatchGesture();
    SavePicture(step);
    if (!gesture) {
        ASSERT_TRUE(Tap("TapToContinue", 90));  // once the player has had the time to read the text
    } else if (gesture->from == gesture->to) {
        TapAt(gesture->from);
    } else {
        Swipe(gesture->from, gesture->to);
    }
}

void BoardJourney::ChangeSettings(const char* model, std::string_view what, std::string_view by) {
    const engine::Value file = engine::ParseJson(engine::ReadFile("assets/Settings/GameSettings.json").value());
    engine::Value payload = *file.Find("DataModels")->Find(model);
    payload.Set("Priority", 1);
    std::string text = engine::WriteJson(engine::Value::Object{{"type", *payload.Find("TypeAndVersion")}, {"payload", payload}});
    ASSERT_NE(text.find(what), text.npos);
    for (std::size_t at = text.find(what); at != text.npos; at = text.find(what, at + by.size())) text.replace(at, what.size(), by);
    server.Content().Put("settings/Changed.json", text);
}
