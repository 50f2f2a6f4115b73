#include "game/world/mischief/opponent_moves.h"

#include <gtest/gtest.h>
#include <set>

#include "engine/base/random.h"

namespace {

// The opponents' moves on a board that is written as its tiles: "P" is a property.
world::OpponentMoves MovesOn(std::string board, int playerTile, bool isMeetingAllowed = true) {
    return {static_cast<int>(board.size()), [board](int tile) { return board.at(static_cast<std::size_t>(tile)) == 'P'; }, playerTile, 3,
            isMeetingAllowed};
}

TEST(OpponentMoves, TheyArePlacedEvenlyOnPropertiesOfTheirOwn) {
    const struct {
        const char* board;
        int playerTile, count;
        engine::List<int> tiles;
    } k_cases[] = {
        {"PPPPPPPPPPPP", 0, 2, {4, 8}},
        {"PPPP--PPPPPP", 0, 2, {6, 10}},
        {"PPPPPPPPPPPP", 10, 3, {1, 4, 7}},
        {"------------", 0, 2, {}},
        {"-P----------", 0, 2, {1}},
        {"-PP", 0, 5, {1, 2}},
        {"PPPP", 0, 0, {}},
    };
    for (const auto& [board, playerTile, count, tiles] : k_cases)
        EXPECT_EQ(MovesOn(board, playerTile).ChooseFirstTiles(count), tiles) << board;
}

TEST(OpponentMoves, ARollEndsOnAFreePropertyBehindThePlayerAndWithinTheirReachIfItMay) {
    const auto at = [](int tile, int destination = -1) {
        board::AvatarModel model;
        model.TileId = tile;
        model.DestinationTileId = destination;
        return model;
    };
    const struct {
        const char* name;
        world::OpponentMoves moves;
        board::AvatarModel opponent, other;
        std::set<int> rolls;
    } k_cases[] = {
        {"right behind the player", MovesOn("PPPPPPPP", 3), at(2), at(6), {0}},
        {"beside the player", MovesOn("PPPPPPPP", 3), at(3), at(6), {0}},
        {"within reach", MovesOn("PPPPPPPP", 0), at(1), at(7), {1, 2}},
        {"out of reach", MovesOn("PPPPP-PP", 0, false), at(1), at(7), {3, 5}},
        {"reach that wraps", MovesOn("PPPPPPPP", 6), at(7), at(4), {1, 2}},
        {"any tile when none is preferred", MovesOn("PPPPPPPP", 0), at(4), at(1, 6), {1, 3}},
        {"twelve at the most", MovesOn("-P-----------PP-", 0), at(1), at(0), {12}},
    };
    for (const auto& [name, moves, opponent, other, expected] : k_cases) {
        engine::Random random(1);
        std::set<int> rolls;
        for (int i = 0; i < 100; ++i) rolls.insert(moves.ChooseOpponentAvatarRolledAmount(opponent, {&opponent, &other}, random));
        EXPECT_EQ(rolls, expected) << name;
    }
}

}  // namespace
