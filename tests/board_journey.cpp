#include "board_journey.h"

#include "engine/draw/camera.h"
#include "game/account/facets/ftue_sequences.h"
#include "game/board/board_info_service.h"
#include "game/board/runtime/board_service.h"
#include "game/world/camera/world_camera_service.h"
#include "kit/framework/scenes/game_transition_service.h"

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

testing::AssertionResult BoardJourney::Roll(int total) {
    Account().CreateFixedFTUESequences({.DiceRollSequence = {total}});
    Account().FixedFTUESequences()->DiceRoll.Reset();
    if (const auto tapped = Tap("Roll"); !tapped) return tapped;
    return WaitFor("FSRolling");
}

testing::AssertionResult BoardJourney::FinishTurn() {
    return TapThrough({"Claim", "Spin", "Accept", "ContinueTapDetected", "Pick", "Continue", "Close"},
                      [this] { return Screen() == k_idle && CanTap("Roll"); });
}

testing::AssertionResult BoardJourney::PlayTurn(int total) {
    if (const auto rolled = Roll(total); !rolled) return rolled;
    return FinishTurn();
}
