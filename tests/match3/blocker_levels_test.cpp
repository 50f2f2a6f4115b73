// The levels of the blockers that stretch over several cells, played without a window and in a scene.
#include <fstream>
#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "log_lines.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/levels/level_file.h"
#include "match3/core/levels/match_content.h"
#include "match3/views/bridge/mono_based_entity_view.h"
#include "match3/views/bridge/scene_effects.h"
#include "match3/views/bridge/view_layers.h"
#include "temp_folder.h"

namespace match3 {

namespace {

constexpr int k_framesToFinish = 60 * 60 * 5;

class BlockerLevelsTest : public testing::TestWithParam<const char*> {
protected:
    struct Game {
        MatchOutcome outcome;
        int moves;
        std::string board;

        friend bool operator==(const Game&, const Game&) = default;
        friend void PrintTo(const Game& game, std::ostream* stream) {
            *stream << static_cast<int>(game.outcome) << " with " << game.moves << " moves left:\n" << game.board;
        }
    };

    Game Play(std::uint64_t seed, bool isSeen) {
        std::ifstream stream("assets/DATA/MATCH/LEVELS/" + std::string(GetParam()) + ".json");
        const LevelData level = ReadLevel(std::string(std::istreambuf_iterator<char>(stream), {}));
        HeadlessMatch::Options options{.seed = seed};
        if (isSeen) {
            options.views = [this](MatchLife& match) -> IEntityViewFactory& { return match.New<EntityViewFactory>(match, MakeScene()); };
        }
        HeadlessMatch match(m_content, level, options);
        const auto isOver = [&match] { return match.Outcome() != MatchOutcome::Playing && match.Session().GridHasSettled(); };
        while (!isOver() && match.Frames() < k_framesToFinish) {
            match.RunFrame();
            if (isSeen) RunScene();
        }
        return {match.Outcome(), match.Session().Moves(), match.DrawBoard()};
    }

private:
    MatchGameSceneEffectsMono& MakeScene() {
        auto& effects = m_engine.GetStage().Create("Effects").Add<MatchGameSceneEffectsMono>();
        effects.SetViewLayerProvider(m_engine.GetAssets().Load<ViewLayersSO>("Match/Board/Layers")->CreateViewLayerProvider());
        return effects;
    }
    void RunScene() { m_engine.RunFrame(HeadlessMatch::k_frame); }

    TempFolder m_folder;
    engine::Engine m_engine{{.assetFolder = "assets", .dataFolder = m_folder.Path(), .isOffscreen = true, .isSilent = true}};
    MatchContent m_content{m_engine.GetAssets()};
};

// The rug's pendant swings, so that pieces reach it some frames sooner or later than without a picture; with these seeds
// that changes nothing.
TEST_P(BlockerLevelsTest, GoesTheSameWayWithAndWithoutAPicture) {
    const LogLines log;
    bool isEverWon = false;
    for (const std::uint64_t seed : {1, 2, 3, 4}) {
        const Game unseen = Play(seed, false);
        EXPECT_EQ(Play(seed, true), unseen) << "seed " << seed;
        isEverWon |= unseen.outcome == MatchOutcome::Won;
    }
    EXPECT_TRUE(isEverWon);
    EXPECT_THAT(log.errors, testing::IsEmpty());  // a state machine was parked, perhaps
}

INSTANTIATE_TEST_SUITE_P(Blockers, BlockerLevelsTest,
                         testing::Values("Tower", "BuildingSite", "Barrier", "Station", "Carpet", "RolledCarpet", "Rubble", "Meadow"),
                         [](const auto& level) { return std::string(level.param); });

}  // namespace
}  // namespace match3
