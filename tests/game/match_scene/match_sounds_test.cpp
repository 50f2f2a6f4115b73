#include <gtest/gtest.h>
#include <set>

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
    // A match, or a special that goes off instead.
    const auto hearsAnswer = [&game] {
        static const std::set<std::string> s_answers{"Chain1", "Blast", "Rocket", "Drone1", "Drone2", "Colours"};
        const auto voices = game.Engine().GetStage().FindAll<engine::Voice>();
        return std::ranges::any_of(voices, [](auto* voice) { return voice->IsPlaying() && s_answers.contains(voice->Clip()->Name()); });
    };
    match3::IGridMoveOptions& options = *session.Grid().MoveOptions();
    for (int swaps = 0; swaps < 6;) {
        ASSERT_TRUE(game.RunUntil([&] {
            return session.GridHasSettled() && !options.EvaluationsPending() && !options.ListValidMoveOptions().empty() && !hearsAnswer();
        }));
        const auto moves = options.ListValidMoveOptions();
        const match3::IMoveOption& move = *moves[static_cast<std::size_t>(game.Engine().Random().Int(static_cast<int>(moves.size())))];
        const std::string text = move.CreateCommand()->ToText();
        const int movesLeft = session.Moves();
        session.Input().TryAddExternalCommand(move.CreateCommand());
        const bool isHeard = game.RunUntil(hearsAnswer, 25);
        if (session.Moves() == movesLeft) continue;  // the list was of the board before, and the swap is refused
        EXPECT_TRUE(isHeard) << text;
        ++swaps;
    }
}

}  // namespace
}  // namespace match_scene
