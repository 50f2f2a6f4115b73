// What is seen of the pieces in motion, with the game's own settings and pictures.
#include <fmt/core.h>
#include <fstream>
#include <gmock/gmock.h>

#include "kit/presentation/audio/audio_service.h"
#include "log_lines.h"
#include "match3/core/levels/level_file.h"
#include "match3/dynamics/moves/hint_service.h"
#include "match3/shown_pieces.h"
#include "match3/small_level.h"
#include "match3/specials/pieces/special_views.h"

namespace match3 {
namespace {

using test::Showing;
using test::ShownPieces;

// A moment of a small level, and what must be seen in it. "TokenRed Match": whenever a module asks a red piece for that animation, the
// player sees it, from its beginning to its end. "TokenRed TokenBlue": where the two overlap, the red one is in front. Beams that have
// arrived lie on pieces of the type that is named for them. "Piano": this sound is played.
struct Moment : test::SmallLevel {
    std::vector<std::string> shows;
    std::vector<std::string> inFront;
    std::string beamsOn;
    std::vector<std::string> sounds;

    void Describe(engine::Fields& f) {
        SmallLevel::Describe(f);
        f("Shows", shows)("InFront", inFront)("BeamsOn", beamsOn)("Sounds", sounds);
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
        std::map<std::string, std::string> hidden;  // for each pair, the frames in which its first piece was behind the second
        int beams = 0;
        std::string strayBeams;  // the frames in which a beam lay beside its piece
        const LogLines log;
        presentation::AudioService::DebugLogs = true;
        test::Play(match, moment.commands, [&] {
            content.RunScene();
            shown.Look();
            for (const std::string& pair : moment.inFront) {
                if (const auto isInFront = shown.IsInFront(pair)) hidden[pair] += *isInFront ? "" : fmt::format(" {}", match.Frames());
            }
            for (const ColourBombTargetBeamMono* beam : content.Scene().FindAll<ColourBombTargetBeamMono>()) {
                if (!beam->HasArrived()) continue;
                ++beams;
                if (!shown.IsAt(beam->Object().Position(), moment.beamsOn)) strayBeams += fmt::format(" {}", match.Frames());
            }
        });
        EXPECT_EQ(beams > 0, !moment.beamsOn.empty());
        EXPECT_EQ(strayBeams, "") << "a beam lies beside its piece in these frames";
        presentation::AudioService::DebugLogs = false;
        for (const std::string& sound : moment.sounds) EXPECT_THAT(log.infos, testing::Contains(testing::HasSubstr("`" + sound + "`")));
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

// The bombs turn round on the way when their targets fall. The level's finale waits for the last bomb.
TEST(PiecesShow, TargetBombsArriveSoonThoughTheirTargetsFall) {
    test::GameContent content;
    const auto views = content.Views();
    const LevelData level =
        test::MakeLevel({.board = {"RBGYRBGY", "GYRBGYRB", "RB+YRB+Y", "GYRB|YRB", "RBGYRBGY", "G+RB*Y+B", "RBGYRBGY", "GYRBGYRB"}});
    int flights = 0;
    for (int seed = 1; seed <= 10; ++seed) {
        HeadlessMatch match(*content, level, {.seed = static_cast<std::uint64_t>(seed), .autoplay = false, .views = views});
        ShownPieces shown(match.Session().Grid());
        test::Play(match, {"Press (2,5)", "+1 Press (6,5)", "+1 Press (1,2)", "+1 Press (6,2)", "+5 Press (4,4)", "+5 Press (4,2)"}, [&] {
            content.RunScene();
            shown.Look();
        });
        for (const Showing& showing : shown.Showings()) {
            if (showing.animation != "Soar") continue;
            ++flights;
            EXPECT_LE(showing.frames, 120) << "seed " << seed << ": " << Describe(showing);
        }
    }
    EXPECT_EQ(flights, 4 * 10);
}

TEST(PiecesShow, AHintAgainAndAgainWhileThePlayerWaits) {
    test::GameContent content;
    const LevelData level = test::MakeLevel({.board = {"BBGB"}});
    HeadlessMatch match(*content, level, {.autoplay = false, .views = content.Views()});
    MatchGameHintService hints((*content).Assets().Load<HintServiceSettingsSO>("Match/HintServiceSettings"));
    hints.SetSession(match.Session());
    ShownPieces shown(match.Session().Grid());
    for (int frame = 0; frame < 60 * 50; ++frame) {
        match.RunFrame();
        hints.TryRequestHint();
        content.RunScene();
        shown.Look();
    }
    int count = 0;
    for (const Showing& showing : shown.Showings()) {
        if (showing.driver != "Hint") continue;
        ++count;
        EXPECT_TRUE(showing.IsSeenWhole()) << Describe(showing);
    }
    EXPECT_GE(count, 3 * 3);  // at least three hints, with three pieces each
}

// What modules ask for in a whole run through the game, and nobody ever sees because something else always hides it, was set up in vain.
// PIECES_LOG=1 plays longer and tells of everything that is hidden at times, and by what.
TEST(PiecesShow, NothingIsAskedForInVain) {
    // Animations that may stay hidden, and why that is right.
    const std::map<std::string, std::string> reasons = {{"Safe Hit", "a knock that pays is seen by the coin; only an empty one shakes"}};
    const bool isLogged = std::getenv("PIECES_LOG");
    const int seconds = isLogged ? 60 : 8;
    struct Sum {
        int showings = 0, unseen = 0, framesSeen = 0;
        std::map<std::string, int> hiddenBy;
        std::string place;
    };
    std::map<std::string, Sum> sums;
    test::GameContent content;
    const auto views = content.Views();
    for (int number = 1; number <= 60; ++number) {
        std::ifstream stream(fmt::format("assets/DATA/MATCH/LEVELS/Level_{:03}.json", number));
        const LevelData level = ReadLevel(std::string(std::istreambuf_iterator<char>(stream), {}));
        HeadlessMatch match(*content, level, {.seed = 3, .views = views});
        ShownPieces shown(match.Session().Grid());
        const auto isOver = [&] {  // the scene goes on, so nothing may fly any more
            return (match.Frames() >= 60 * seconds || match.Outcome() != MatchOutcome::Playing) && match.Session().GridHasSettled();
        };
        while (!isOver()) {
            match.RunFrame();
            content.RunScene();
            shown.Look();
        }
        for (const Showing& showing : shown.Showings()) {
            Sum& sum = sums[showing.piece->EntityType() + " " + showing.animation];
            ++sum.showings;
            sum.framesSeen += showing.seen;
            if (showing.frames - showing.seen <= 1) continue;
            sum.unseen += showing.seen == 0;
            sum.place = fmt::format("level {}, frame {}", number, showing.firstFrame);
            for (const auto& [other, frames] : showing.hiddenBy) sum.hiddenBy[other] += frames;
        }
    }
    for (const auto& [name, sum] : sums) {
        std::string text = fmt::format("{}: {} times, {} of them never seen ({})", name, sum.showings, sum.unseen, sum.place);
        for (const auto& [other, frames] : sum.hiddenBy) text += fmt::format("; {} hides it for {} frames", other, frames);
        if (isLogged && !sum.place.empty()) fmt::print("{}\n", text);
        EXPECT_TRUE(sum.framesSeen > 0 || sum.unseen == 0 || reasons.contains(name)) << text;
    }
}

}  // namespace
}  // namespace match3
