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
    const auto hearsMatch = [&game] {
        const auto voices = game.Engine().GetStage().FindAll<engine::Voice>();
        return std::ranges::any_of(voices, [](auto* voice) { return voice->IsPlaying() && voice->Clip()->Name() == "Chain1"; });
    };
    match3::IGridMoveOptions& options = *session.Grid().MoveOptions();
    std::set<match3::IMoveOption*> made;  // they stay on the list for a while
    for (int i = 0; i < 6; ++i) {
        match3::IMoveOption* move = nullptr;
        ASSERT_TRUE(game.RunUntil([&] {
            if (!session.GridHasSettled() || options.EvaluationsPending() || hearsMatch()) return false;
            const auto moves = options.ListValidMoveOptions();
            const auto next = std::ranges::find_if(moves, [&](auto* option) { return !made.contains(option); });
            move = next == moves.end() ? nullptr : *next;
            return move != nullptr;
        }));
        made.insert(move);
        const std::string text = move->CreateCommand()->ToText();
        session.Input().TryAddExternalCommand(move->CreateCommand());
        EXPECT_TRUE(game.RunUntil(hearsMatch, 25)) << text;
    }
}

}  // namespace
}  // namespace match_scene
