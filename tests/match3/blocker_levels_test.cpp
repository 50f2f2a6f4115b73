// The levels of the blockers that stretch over several cells, played without a window and in a scene.
#include <fmt/core.h>
#include <fstream>
#include <gmock/gmock.h>

#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/scene/scene_object.h"
#include "kit/presentation/audio/audio_service.h"
#include "log_lines.h"
#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/levels/level_file.h"
#include "match3/core/objectives/objective_claimer.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/objectives/target.h"
#include "match3/core/session/commands.h"
#include "match3/dynamics/damage/damage.h"
#include "match3/dynamics/damage/health.h"
#include "match3/life_board.h"
#include "match3/match_game.h"
#include "match3/views/bridge/mono_based_entity_view.h"

namespace match3 {

namespace {

// 18000 frames. A match that isn't over by then is cut off and compared as it stands, so that a
// level that never ends can't hang the test.
constexpr int k_framesToFinish = 60 * 60 * 5;

// A level in a scene of its own.
class SeenLevel {
protected:
    explicit SeenLevel(const std::string& name) : m_level(Read(name)) {}

    void RunScene() { m_game.RunScene(); }

private:
    // The path is relative, so the tests must run in the folder that holds the assets. A file that
    // can't be opened reads as an empty text.
    static LevelData Read(const std::string& name) {
        std::ifstream stream("assets/DATA/MATCH/LEVELS/" + name + ".json");
        return ReadLevel(std::string(std::istreambuf_iterator<char>(stream), {}));
    }

    // Must stay the first member, because the content and the view factory below are taken from
    // it.
    test::GameContent m_game;

protected:
    const MatchContent& m_content = *m_game;
    const LevelData m_level;
    const std::function<IEntityViewFactory&(MatchLife&)> m_views = m_game.Views();
};

class BlockerLevelsTest : public testing::TestWithParam<const char*>, protected SeenLevel {
protected:
    BlockerLevelsTest() : SeenLevel(GetParam()) {}

    // All that is compared between two runs: the outcome, the moves left and the drawn board.
    // PrintTo makes a failed comparison readable.
    struct Game {
        MatchOutcome outcome;
        int moves;
        std::string board;

        friend bool operator==(const Game&, const Game&) = default;
        friend void PrintTo(const Game& game, std::ostream* stream) {
            *stream << static_cast<int>(game.outcome) << " with " << game.moves << " moves left:\n" << game.board;
        }
    };

    // Plays a level to its end by itself. Without the view factory nothing is built in the scene,
    // and the scene needn't run either.
    Game Play(std::uint64_t seed, bool isSeen) {
        HeadlessMatch match(m_content, m_level, {.seed = seed, .views = isSeen ? m_views : nullptr});
        // A decided match may still have pieces in motion. Waiting for the grid to settle makes
        // the boards of two runs comparable.
        const auto isOver = [&match] { return match.Outcome() != MatchOutcome::Playing && match.Session().GridHasSettled(); };
        while (!isOver() && match.Frames() < k_framesToFinish) {
            match.RunFrame();
            if (isSeen) RunScene();
        }
        return {match.Outcome(), match.Session().Moves(), match.DrawBoard()};
    }
};

// With a picture the rug's pendant swings, so pieces reach it some frames sooner or later than without one. With these seeds that
// changes nothing.
TEST_P(BlockerLevelsTest, GoesTheSameWayWithAndWithoutAPicture) {
    const LogLines log;
    bool isEverWon = false;
    for (const std::uint64_t seed : {1, 2, 3, 4}) {
        const Game unseen = Play(seed, false);
        EXPECT_EQ(Play(seed, true), unseen) << "seed " << seed;
        // It is enough to look at the unseen run, since the comparison above demands the same
        // outcome of the other.
        isEverWon |= unseen.outcome == MatchOutcome::Won;
    }
    // If every seed lost, the test would say nothing about levels that are played to their goal.
    EXPECT_TRUE(isEverWon);
    EXPECT_THAT(log.errors, testing::IsEmpty());  // an error here is mostly a state machine that was left without a state
}

INSTANTIATE_TEST_SUITE_P(Blockers, BlockerLevelsTest,
                         testing::Values("Tower", "BuildingSite", "Barrier", "Station", "Carpet", "RolledCarpet", "Rubble", "Meadow"),
                         [](const auto& level) { return std::string(level.param); });

// Pieces that a player taps to learn about them.
class TappedPieces : SeenLevel {
public:
    // Lets the board come to rest for 300 frames, so that a tap is answered by a piece that stands
    // still.
    explicit TappedPieces(const std::string& level) : SeenLevel(level) { Run(300); }

    void Run(int frames) {
        for (int i = 0; i < frames; ++i) {
            match.RunFrame();
            RunScene();
        }
    }
    // Gives the first piece of the type. There must be one, because the end of the list would be
    // dereferenced otherwise.
    IEntity& Find(const std::string& type) {
        const auto& entities = match.Session().Grid().AssociatedEntities();
        return **std::ranges::find(entities, type, [](const IEntity* entity) { return entity->EntityType(); });
    }
    std::ptrdiff_t Count(const std::string& type) {
        return std::ranges::count(match.Session().Grid().AssociatedEntities(), type, &IEntity::EntityType);
    }
    // Three frames let the answer begin but not end, which AnswerOf and the sound tests build on.
    void Tap(IEntity& piece) {
        match.Play(std::make_unique<PressCommand>(piece.Position().Coordinates()));
        Run(3);
    }
    // Strikes the piece's cell, not the piece itself, so the blow takes the usual way through the
    // location. A red piece from the board serves as the hitter and must exist.
    void Knock(IEntity& piece) {
        MatchLife& life = piece.Match();
        auto& damage =
            life.New<EntityDamage>(life.New<test::Hitter>(Find("TokenRed")), DamageScopeEnum::Location, -1, DamageReasonEnum::Special);
        match.Session().Grid().TryGetLocation(piece.Position().Coordinates())->ApplyDamage(damage);
        Run(3);
    }
    void KnockAndWait(IEntity& piece) {
        Knock(piece);
        Run(60);
    }
    // With its debug logs on, the audio service writes to the log, so the info lines gathered
    // during the touch stand for the sounds. The logs are switched off again on leaving, even if
    // the touch throws.
    std::size_t CountSounds(void (TappedPieces::*touch)(IEntity&), const std::string& type) {
        const engine::Undo silence([] { presentation::AudioService::DebugLogs = false; });
        presentation::AudioService::DebugLogs = true;
        const LogLines log;
        (this->*touch)(Find(type));
        return log.infos.size();
    }
    // What is seen of the piece right after the tap.
    std::string AnswerOf(const std::string& type) {
        // Name and duration are copied into a text before the 60 further frames, in which the
        // answer ends and the piece gets ready for the next tap.
        IEntity& piece = Find(type);
        Tap(piece);
        const EntityViewAnimation& answer = *TryGetAnimationMixer(piece)->CurrentValue()->Animation();
        const std::string text = fmt::format("{} {:.1f}", answer.Name(), answer.Duration());
        Run(60);
        return text;
    }
    // Claims one red piece for each tracked objective by raising the event directly. No match has
    // to be made on the board for it.
    void BringRedPieces() {
        for (TrackedObjective* objective : match.Session().Objectives().TrackedObjectives().At("Red")) {
            IEntity& piece = *match.Session().Grid().EntityFactory().TryCreateEntity("TokenRed");
            objective->ObjectiveClaimers.front()->OnClaimingEntityDestroyed.Raise(piece);
        }
    }

    // Autoplay is off, so nothing but the test makes moves.
    HeadlessMatch match{m_content, m_level, {.seed = 2, .autoplay = false, .views = m_views}};
};

TEST(TappedPiecesTest, IronGivesWayForAShorterTimeThanTheWoodBelow) {
    TappedPieces level("Vault");
    EXPECT_EQ(level.AnswerOf("Vault"), "Rattle 0.2");
    // One point of damage takes the iron off, and the 60 frames leave time for that to be shown
    // before the next tap.
    level.Find("Vault").Health()->TryModifyHealth(-1);
    level.Run(60);
    EXPECT_EQ(level.AnswerOf("Vault"), "Sway 0.4");
}

// A blocker that looks full still brings letters, so the player doesn't waste a boost on it.
TEST(TappedPiecesTest, WhatBringsLettersLooksFullUntilThereAreEnoughAndThenStillAnswers) {
    for (const std::string type : {"Letterbox", "MailVan"}) {
        SCOPED_TRACE(type);
        TappedPieces level(type);
        // Finds the piece and its sprite anew each time, so that a change of the picture is
        // noticed.
        const auto picture = [&level, &type] {
            const auto& view = dynamic_cast<const MonoBasedEntityView&>(*TryGetMainView(level.Find(type)));
            return view.GameObject()->FindInChildren<engine::SpriteRenderer>()->GetSprite();
        };
        const auto full = picture();
        // The number of letters on the board drives the loop. As long as there are fewer than
        // eight, the piece must look full and remain a target.
        for (std::ptrdiff_t letters = 0; letters < 8;) {
            EXPECT_EQ(picture(), full);
            EXPECT_TRUE(level.Find(type).Target()->CanTargetEntity());
            level.Find(type).Health()->TryModifyHealth(-1);
            level.Run(150);
            // Stores the new count and keeps the old one. The assertion after it also guards
            // against an endless loop, should a hit bring no letter.
            const auto before = std::exchange(letters, level.Count("Letter"));
            ASSERT_GT(letters, before);
        }
        EXPECT_NE(picture(), full);
        EXPECT_FALSE(level.Find(type).Target()->CanTargetEntity());
        EXPECT_EQ(level.AnswerOf(type), "Sway 0.4");
    }
}

TEST(TappedPiecesTest, APlotIsLighterAsLongAsNothingStandsOnIt) {
    TappedPieces level("Plot");
    EXPECT_EQ(level.AnswerOf("Plot"), "Rattle 0.2");
    level.BringRedPieces();
    EXPECT_EQ(level.AnswerOf("Plot"), "Sway 0.4");
}

TEST(TappedPiecesTest, ATapBuildsNothingOnAPlot) {
    TappedPieces level("Plot");
    IEntity& plot = level.Find("Plot");
    const auto& view = dynamic_cast<const MonoBasedEntityView&>(*TryGetMainView(plot));
    const engine::SceneObject& house = *view.GameObject()->FindChild("Body/House");
    // The house's height shows the progress, and zero means that nothing is built.
    EXPECT_EQ(house.LocalScale().y, 0);
    level.Tap(plot);
    EXPECT_EQ(house.LocalScale().y, 0);

    level.BringRedPieces();
    level.Run(120);
    const float height = house.LocalScale().y;
    // The house must be begun but not finished here; otherwise a tap that builds a little more
    // could go unnoticed.
    EXPECT_GT(height, 0);
    EXPECT_LT(height, 0.9f);
    level.Tap(plot);
    // Compared exactly, because the tap mustn't touch the height at all.
    EXPECT_EQ(house.LocalScale().y, height);
}

TEST(TappedPiecesTest, ACatAnswersForEachChimneyAndSitsStillMeanwhile) {
    TappedPieces level("Level_058");
    EXPECT_EQ(level.AnswerOf("Cat"), "Sway 0.4");
    const GridCoordinates home = level.Find("Cat").Position().Coordinates();
    // Damage to the chimney makes the cat move to another cell. After 200 frames it must have
    // arrived and be idle, or the tap would meet it on its way.
    level.Find("Chimney").Health()->TryModifyHealth(-1);
    level.Run(200);
    EXPECT_NE(level.Find("Cat").Position().Coordinates(), home);
    EXPECT_EQ(TryGetAnimationMixer(level.Find("Cat"))->CurrentValue()->Animation()->Name(), "Idle");
    EXPECT_EQ(level.AnswerOf("Cat"), "Sway 0.4");
}

TEST(TappedPiecesTest, EachTapAndKnockIsHeardAlsoWhileThePieceStillSways) {
    using Touch = void (TappedPieces::*)(IEntity&);
    // A tap and a knock have the same signature, so one loop can try both. The safe is in the list
    // twice, once for each.
    constexpr Touch tap = &TappedPieces::Tap, knock = &TappedPieces::Knock;
    for (const auto& [type, touch] : {std::pair("Safe", tap),
                                      {"Scaffold", tap},
                                      {"WindowBox", tap},
                                      {"BuildingSite", tap},
                                      {"Barrier", tap},
                                      {"Carpet", tap},
                                      {"RolledCarpet", tap},
                                      {"Safe", knock}}) {
        TappedPieces level(type);
        const std::size_t first = level.CountSounds(touch, type);
        EXPECT_GT(first, 0) << type;
        // The first touch ran for only three frames, so the second meets the piece while it still
        // answers. It must be heard just as often.
        EXPECT_EQ(level.CountSounds(touch, type), first) << type;
    }
}

// A blow may break the blocker or make it pay in the same moment, and each of these has its sound.
TEST(TappedPiecesTest, ABlowIsHeardOnce) {
    for (const auto& [type, name] : {std::pair("StaticBlocker1x1", "Level_011"), {"Scaffold", "Scaffold"}, {"Vault", "Vault"}}) {
        TappedPieces level(name);
        // Waits 60 frames after the blow, so that a second sound that comes late is counted as
        // well.
        EXPECT_EQ(level.CountSounds(&TappedPieces::KnockAndWait, type), 1) << type;
    }
}

class TappedBlockerTest : public BlockerLevelsTest {
protected:
    using Places = std::vector<glm::vec3>;

    // Adds position, angles and scale of each object, parents before children. The fixed order
    // lets two lists be compared place by place.
    static void AddPlaces(const engine::SceneObject& object, Places& places) {
        places.insert(places.end(), {object.LocalPosition(), object.LocalEuler(), object.LocalScale()});
        for (const auto& child : object.Children()) AddPlaces(*child, places);
    }

    static Places PlacesOfBlockers(const HeadlessMatch& match) {
        Places places;
        for (IEntity* entity : match.Session().Grid().AssociatedEntities()) {
            const auto view = dynamic_cast<const MonoBasedEntityView*>(TryGetMainView(*entity).Get());
            // Leaves out ordinary and special pieces, so that only the blockers' poses are
            // compared.
            if (view && view->GameObject() && !entity->Matching() && !entity->Special()) AddPlaces(*view->GameObject(), places);
        }
        return places;
    }

    static float LargestDifference(const Places& one, const Places& other) {
        // Lists of different length can't be compared place by place, and reading on would run
        // past the shorter one.
        if (one.size() != other.size()) throw engine::Error("A picture has gained or lost parts");
        float largest = 0;
        for (std::size_t i = 0; i < one.size(); ++i) largest = std::max(largest, glm::distance(one[i], other[i]));
        return largest;
    }
};

// Several blockers show by their pose how far they are, which the tap mustn't change.
TEST_P(TappedBlockerTest, SwaysAndIsAsItWas) {
    HeadlessMatch match(m_content, m_level, {.seed = 3, .autoplay = false, .views = m_views});
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            match.RunFrame();
            RunScene();
        }
    };
    run(600);
    // The pose at rest after 600 frames, to which the blockers must return after each tap.
    const Places before = PlacesOfBlockers(match);
    const auto& entities = m_level.grids.front().entities;
    // The parameter is both the level's name and the type of its blocker. The place comes from the
    // level file, and the first of its cells is tapped.
    const auto blocker = std::ranges::find(entities, GetParam(), &EntityData::EntityType);
    // The second tap shows that the first left nothing behind that would keep the piece from
    // answering again.
    for (const char* tap : {"first", "second"}) {
        SCOPED_TRACE(tap);
        match.Play(std::make_unique<PressCommand>(blocker->Coordinates().front()));
        // After six frames the sway must be visible, and after 60 more it must have died away,
        // apart from a tiny rest of rounding.
        run(6);
        EXPECT_GT(LargestDifference(PlacesOfBlockers(match), before), 0.01f);
        run(60);
        EXPECT_LT(LargestDifference(PlacesOfBlockers(match), before), 0.001f);
    }
}

INSTANTIATE_TEST_SUITE_P(Blockers, TappedBlockerTest,
                         testing::Values("Tower", "BuildingSite", "Barrier", "Station", "Carpet", "RolledCarpet", "Scaffold", "Stall",
                                         "Safe", "Letterbox", "Kiosk", "Plot"),
                         [](const auto& level) { return std::string(level.param); });

}  // namespace
}  // namespace match3
