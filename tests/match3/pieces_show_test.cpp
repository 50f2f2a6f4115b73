// What is seen of the pieces in motion, with the game's own settings and pictures.
#include <fmt/core.h>
#include <fstream>
#include <gmock/gmock.h>

#include "match3/core/levels/level_file.h"
#include "match3/shown_pieces.h"
#include "match3/small_level.h"

namespace match3 {
namespace {

using test::Showing;
using test::ShownPieces;

// A moment of a small level, and what must be seen in it. "TokenRed Match": whenever a module asks a red piece for that animation, the
// player sees it, from its beginning to its end. "TokenRed TokenBlue": where the two overlap, the red one is in front.
struct Moment : test::SmallLevel {
    std::vector<std::string> shows;
    std::vector<std::string> inFront;

    void Describe(engine::Fields& f) {
        SmallLevel::Describe(f);
        f("Shows", shows)("InFront", inFront);
    }
};

std::string Describe(const Showing& showing) {
    std::string text = fmt::format("{} {}, frame {}: seen for {} of {} frames, from {:.2f} on", showing.piece->EntityType(),
                                   showing.animation, showing.firstFrame, showing.seen, showing.frames, showing.beginning);
    for (const auto& [winner, frames] : showing.hiddenBy) text += fmt::format("; {} hid it for {}", winner, frames);
    return text;
}

TEST(PiecesShow, EachMomentWhole) {
    test::GameContent content;
    const auto views = content.Views();
    for (const Moment& moment : test::ReadSmallLevels<Moment>("pieces_show.json")) {
        SCOPED_TRACE(moment.name);
        const LevelData level = test::MakeLevel(moment);
        HeadlessMatch match(*content, level, {.autoplay = false, .views = views});
        ShownPieces shown(match.Session().Grid());
        std::map<std::string, std::string> hidden;  // what was behind, and when
        test::Play(match, moment.commands, [&] {
            content.RunScene();
            shown.Look();
            for (const std::string& pair : moment.inFront) {
                if (const auto isInFront = shown.IsInFront(pair)) hidden[pair] += *isInFront ? "" : fmt::format(" {}", match.Frames());
            }
        });
        for (const std::string& wanted : moment.shows) {
            int count = 0;
            for (const Showing& showing : shown.Showings()) {
                if (showing.piece->EntityType() + " " + showing.animation != wanted) continue;
                ++count;
                EXPECT_TRUE(showing.IsSeenWhole()) << Describe(showing);
            }
            EXPECT_GT(count, 0) << "nobody asked for " << wanted;
        }
        for (const std::string& pair : moment.inFront) {
            EXPECT_TRUE(hidden.contains(pair)) << pair << ": they never meet";
            EXPECT_EQ(hidden[pair], "") << pair << ": the first is behind in these frames";
        }
    }
}

}  // namespace
}  // namespace match3
