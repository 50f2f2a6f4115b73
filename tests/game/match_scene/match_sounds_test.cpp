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
    match3::IGridMoveOptions& options = *session.Grid().MoveOptions();
    for (int swaps = 0; swaps < 6;) {
        ASSERT_TRUE(game.RunUntil([&] {
            return session.GridHasSettled() && !options.EvaluationsPending() && !options.ListValidMoveOptions().empty() && !hearsMatch();
        }));
        const auto moves = options.ListValidMoveOptions();
        const match3::IMoveOption& move = *moves[static_cast<std::size_t>(game.Engine().Random().Int(static_cast<int>(moves.size())))];
        const std::string text = move.CreateCommand()->ToText();
        const int movesLeft = session.Moves();
        session.Input().TryAddExternalCommand(move.CreateCommand());
        const bool isHeard = game.RunUntil(hearsMatch, 25);
        if (session.Moves() == movesLeft) continue;  // the list was of the board before, and the swap is refused
        EXPECT_TRUE(isHeard) << text;
        ++swaps;
    }
}

}  // namespace
}  // namespace match_scene
