#include <gmock/gmock.h>
#include <set>

#include "engine/sound/sound_clip.h"
#include "engine/sound/voice.h"
#include "game/match_scene/boosts/pre_game_boost_placer.h"
#include "game_on_device.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/commands.h"
#include "match3/core/session/session_input.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/dynamics/moves/move_options.h"

namespace match_scene {
namespace {

// The first level asks for colours: pieces that fly off to the goals are heard like those that burst.
TEST(MatchSounds, AnswerEverySwapAtOnce) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    match3::IMatchGameSession& session = game.Level().sessionService->Session();
    // Whether a match is heard, or a special that goes off or gathers its strength instead.
    const auto hearsAnswer = [&game] {
        static const std::set<std::string> s_answers{"Chain1", "Vanish", "Blast", "Rocket", "Drone1", "Drone2", "Colours"};
        const auto voices = game.Engine().GetStage().FindAll<engine::Voice>();
        return std::ranges::any_of(voices, [](auto* voice) { return voice->IsPlaying() && s_answers.contains(voice->Clip()->Name()); });
    };
    match3::IGridMoveOptions& options = *session.Grid().MoveOptions();
    const auto isWon = [&session] { return session.Objectives().IsComplete(); };
    int swaps = 0;
    while (swaps < 6) {
        ASSERT_TRUE(game.RunUntil([&] {
            return isWon() ||
                   session.GridHasSettled() && !options.EvaluationsPending() && !options.ListValidMoveOptions().empty() && !hearsAnswer();
        }));
        if (isWon()) break;
        const auto moves = options.ListValidMoveOptions();
        const match3::IMoveOption& move = *moves[static_cast<std::size_t>(game.Engine().Random().Int(static_cast<int>(moves.size())))];
        const std::string text = move.CreateCommand()->ToText();
        const int movesLeft = session.Moves();
        session.Input().TryAddExternalCommand(move.CreateCommand());
        const bool isHeard = game.RunUntil(hearsAnswer, 25);
        // No move was spent: the swap was refused, because the list of moves was still that of the board before.
        if (session.Moves() == movesLeft) continue;
        EXPECT_TRUE(isHeard) << text;
        ++swaps;
    }
    EXPECT_GT(swaps, 1);
}

// The sounds of what the board does without a match.
class MatchSoundsOf : public testing::Test {
protected:
    static constexpr match3::Direction k_direction = match3::Direction::Right;

    void SetUp() override { ASSERT_TRUE(game.WaitForLevel()); }

    match3::IGrid& Grid() { return game.Level().sessionService->Session().Grid(); }
    void Swap(match3::IEntity& piece) {
        game.Level().sessionService->Session().Input().TryAddExternalCommand(
            std::make_unique<match3::SwapCommand>(piece.Position().Coordinates(), k_direction));
    }
    // Two neighbours that can change places without making a match.
    std::vector<match3::IEntity*> FindUselessSwap() {
        EXPECT_TRUE(game.RunUntil([&] { return !Grid().MoveOptions()->EvaluationsPending(); }));
        std::set<std::string> moves;
        for (const match3::IMoveOption* move : Grid().MoveOptions()->ListValidMoveOptions()) moves.insert(move->CreateCommand()->ToText());
        const auto isMove = [&](match3::GridCoordinates cell, match3::Direction direction) {
            return moves.contains(match3::SwapCommand(cell, direction).ToText());
        };
        for (match3::IEntity* piece : Grid().AttachedEntities()) {
            const match3::GridCoordinates cell = piece->Position().Coordinates();
            const match3::GridCoordinates next = Grid().Format().GetNeighbourCoordinates(cell, k_direction);
            if (!piece->Matching() || isMove(cell, k_direction) || isMove(next, Grid().Format().GetInverseDirection(k_direction))) continue;
            for (match3::IEntity* other : Grid().AttachedEntities()) {
                if (other->Matching() && other->Position().Coordinates() == next) return {piece, other};
            }
        }
        throw std::runtime_error("every swap is a move");
    }
    // Which of these recordings are heard, in their order.
    std::vector<std::string> Listen(const std::set<std::string>& recordings, float seconds) {
        std::vector<std::string> heard;
        for (int frame = 0; frame < static_cast<int>(60 * seconds); ++frame) {
            game.RunFrame();
            for (const auto* voice : game.Engine().GetStage().FindAll<engine::Voice>()) {
                const std::string name = voice->IsPlaying() ? voice->Clip()->Name() : "";
                if (recordings.contains(name) && !std::ranges::count(heard, name)) heard.push_back(name);
            }
        }
        return heard;
    }

    const TempFolder device;
    GameOnDevice game{device};
};

TEST_F(MatchSoundsOf, ARefusedSwapThereAndBack) {
    Swap(*FindUselessSwap().front());
    EXPECT_THAT(Listen({"Whoosh", "Refused"}, 0.3f), testing::ElementsAre("Whoosh", "Refused"));
}

TEST_F(MatchSoundsOf, AShuffleThatNobodyAskedFor) {
    ASSERT_TRUE(Grid().TryRequestShuffle());
    EXPECT_THAT(Listen({"Rocket"}, 0.5f), testing::ElementsAre("Rocket"));
}

TEST_F(MatchSoundsOf, TwoColourBombsThatMeet) {
    PreGameBoostEntityPlacer placer(game.Level().sessionService->Session(), PreGameBoostEntityPlacerTypeEnum::PreGameBoost);
    engine::Maybe<match3::IEntity> bomb;
    for (match3::IEntity* piece : FindUselessSwap()) {
        const auto made = placer.TryTransformEntityIntoPreGameBoost(*piece, account::PreGameBoostType::PreGameBoostColourBomb);
        if (!bomb) bomb = made;
    }
    game.RunUntil([] { return false; }, 120);
    Swap(*bomb);
    EXPECT_THAT(Listen({"Whoosh", "Colours", "Blast"}, 1.2f), testing::ElementsAre("Whoosh", "Colours", "Blast"));
}

}  // namespace
}  // namespace match_scene
