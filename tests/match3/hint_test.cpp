// Hints for players who hesitate.
#include <gmock/gmock.h>

#include "match3/core/session/commands.h"
#include "match3/core/session/session_mode.h"
#include "match3/dynamics/moves/hint_service.h"
#include "match3/specials/pieces/special_combo.h"
#include "match3/test_game.h"
#include "match3/token_board.h"

namespace match3 {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A mode like the game's open play, in which the player may think.
class Thinking : public MatchGameSessionModeBase {
public:
    explicit Thinking(MatchGameHintService& service) : MatchGameSessionModeBase("Thinking", {}), m_service(service) {}
    void Update() override { m_service.TryRequestHint(); }

private:
    MatchGameHintService& m_service;
};

// Tests recognise hints by the outlines round their cells.
class HintTest : public testing::Test {
protected:
    void Start(const std::vector<std::string>& rows, const std::vector<std::vector<std::string>>& buckets) {
        auto settings = std::make_shared<HintServiceSettingsSO>();
        settings->nonSpecialFormingMatchesKey = "Plain";
        settings->hintOutlineEntityType = "Outline";
        for (const auto& types : buckets) {
            HintPriorityBucket& bucket = settings->priorityBuckets.emplace_back();
            for (const std::string& type : types) bucket.hintVisualisationSettings.push_back({type, {}, {}, true});
        }
        game.emplace(rows);
        EntitySpecialSpawnData specials;
        specials.TryAddEntitySpecialIDsForPattern("Line4H", {"LineBomb"});
        game->board.evaluator = EntityMatchEvaluator(test::TokenBoard::ReadMatchPatterns(), specials);
        game->board.factory.types["Outline"].entityType = "Outline";
        service.emplace(settings);
        game->input.SetMinimumTimeBetweenPickingMoves(1000);
        game->Start(0);
        service->SetSession(game->session);
        game->session.TryAddMode(thinking.emplace(*service), true);
    }
    // The cells that are outlined after so many frames.
    std::vector<std::string> OutlinesAfter(int frames) {
        game->Frames(frames);
        std::vector<std::string> cells;
        for (IEntity* entity : game->board.grid.AttachedEntities()) {
            if (entity->EntityType() == "Outline") cells.push_back(entity->Position().Coordinates().ToText());
        }
        return cells;
    }
    void EndHint() {
        for (IEntity* entity : std::vector(game->board.grid.AttachedEntities().begin(), game->board.grid.AttachedEntities().end())) {
            if (entity->EntityType() == "Outline") entity->TryDestroy();
        }
    }

    std::optional<test::TestGame<test::TokenBoard>> game;
    std::optional<MatchGameHintService> service;
    std::optional<Thinking> thinking;
};

TEST_F(HintTest, MovesAreShownInTurnWhenThePlayerHesitates) {
    Start({"GRBYGRB", "RGRBRGR"}, {{"LineBomb"}, {"Plain"}});
    EXPECT_THAT(OutlinesAfter(25), IsEmpty());
    EXPECT_THAT(OutlinesAfter(6), ElementsAre("(0,0)", "(1,0)", "(2,0)"));
    EXPECT_THAT(OutlinesAfter(10), ElementsAre("(0,0)", "(1,0)", "(2,0)"));
    EndHint();
    EXPECT_THAT(OutlinesAfter(8), IsEmpty());
    EXPECT_THAT(OutlinesAfter(6), ElementsAre("(4,0)", "(5,0)", "(6,0)"));
    EndHint();
    EXPECT_THAT(OutlinesAfter(30), ElementsAre("(0,0)", "(1,0)", "(2,0)"));
}

TEST_F(HintTest, MovesThatMakeSpecialsComeFirst) {
    Start({"GRBYYBYG", "RGRGRYBB"}, {{"LineBomb"}, {"Plain"}});
    EXPECT_THAT(OutlinesAfter(35), ElementsAre("(3,1)", "(4,1)", "(5,1)", "(6,1)"));
}

TEST_F(HintTest, ASuccessfulMoveTakesTheHintBack) {
    Start({"GRB", "RGR"}, {{"Plain"}});
    EXPECT_THAT(OutlinesAfter(35), testing::SizeIs(3));
    EndHint();
    game->session.TryAddExternalCommand(std::make_unique<SwapCommand>(GridCoordinates{1, 1}, Direction::Down));
    EXPECT_THAT(OutlinesAfter(60), IsEmpty());
}

// A piece that does something when it is swapped with any other.
class SwappedWithAll : public EntityColorSwappable {
public:
    using EntityColorSwappable::EntityColorSwappable;
    EntitySwapValidationEnum ValidatePreSwap(Maybe<IEntitySwappable>) override { return EntitySwapValidationEnum::Validate; }
};

TEST_F(HintTest, AMatchWhoseNeighbourHasBecomeABombIsShownNoMore) {
    Start({"GRBYGRB", "RGRBRGR"}, {{"Plain"}});
    EXPECT_THAT(OutlinesAfter(35), ElementsAre("(0,0)", "(1,0)", "(2,0)"));
    EndHint();
    test::TokenBoard& board = game->board;
    board.PieceAt(5, 0)->TryDestroy();
    board.PlaceToken<SwappedWithAll>('W', {5, 0});
    EXPECT_THAT(OutlinesAfter(60), ElementsAre("(0,0)", "(1,0)", "(2,0)"));
}

TEST_F(HintTest, TheProfilerTellsWhoWorkedInTheFrames) {
    Start({"GRBYGRB", "RGRBRGR"}, {{"Plain"}});
    game->Frames(200);
    std::vector<std::string> names;
    for (const auto& [who, work] : game->session.Profiler().WorkProfiles()) names.push_back(who->ProfilableName());
    EXPECT_THAT(names, testing::IsSupersetOf({"Grid", "GridMoveOptions", "HSRebuildHints"}));
    EXPECT_THAT(game->session.Profiler().FindIncompleteOrInvalidWorkProfiles(), IsEmpty());
}

TEST(SpecialCombos, AnyOrderMakesTheSameSpecial) {
    EXPECT_EQ(GetComboEntityTypeToCreate("EntitySpecialLineBombV", "EntitySpecialLineBombH"), "EntitySpecialDoubleLineBomb");
    EXPECT_EQ(GetComboEntityTypeToCreate("EntitySpecialAreaBomb", "EntitySpecialLineBombH"), "EntitySpecialAreaLineBomb");
    EXPECT_EQ(GetComboEntityTypeToCreate("EntitySpecialLineBombH", "EntitySpecialAreaBomb"), "EntitySpecialAreaLineBomb");
    EXPECT_EQ(GetComboEntityTypeToCreate("EntitySpecialDoubleLineBomb", "EntitySpecialAreaBomb"), "");
}

}  // namespace
}  // namespace match3
