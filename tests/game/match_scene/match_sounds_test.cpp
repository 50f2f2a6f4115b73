#include <gtest/gtest.h>

#include "engine/sound/sound_clip.h"
#include "engine/sound/voice.h"
#include "game_on_device.h"
#include "match3/core/grid/grid.h"
#include "match3/core/session/session_input.h"
#include "match3/dynamics/moves/move_options.h"

namespace match_scene {
namespace {

// The first level asks for colours: pieces that fly off to the goals are heard like those that burst.
TEST(MatchSounds, AnswerEverySwapAtOnce) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    match3::IMatchGameSession& session = game.Level().sessionService->Session();
    const auto hearsMatch = [&game] {
        const auto voices = game.Engine().GetStage().FindAll<engine::Voice>();
        return std::ranges::any_of(voices, [](auto* voice) { return voice->IsPlaying() && voice->Clip()->Name() == "Chain1"; });
    };
    for (int move = 0; move < 8; ++move) {
        match3::IGridMoveOptions& options = *session.Grid().MoveOptions();
        ASSERT_TRUE(game.RunUntil([&] {
            return session.GridHasSettled() && !options.EvaluationsPending() && !options.ListValidMoveOptions().empty() && !hearsMatch();
        }));
        auto command = options.ListValidMoveOptions().front()->CreateCommand();
        const std::string text = command->ToText();
        session.Input().TryAddExternalCommand(std::move(command));
        EXPECT_TRUE(game.RunUntil(hearsMatch, 25)) << text;
    }
}

}  // namespace
}  // namespace match_scene
