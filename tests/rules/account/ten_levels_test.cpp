#include <gtest/gtest.h>
#include <optional>

#include "game/framework/game_transition_service.h"
#include "game/match_scene/popups/level_quit_popup.h"
#include "game_on_device.h"

namespace account {
namespace {

struct Possessions {
    int level, lives, dice, tier;
    bool operator==(const Possessions&) const = default;
};
void PrintTo(const Possessions& h, std::ostream* out) {
    *out << "level " << h.level << ", lives " << h.lives << ", dice " << h.dice << ", tier " << h.tier;
}

// The whole game; its device keeps what was saved.
class TenLevels : public testing::Test {
protected:
    // The app ends here and now, and is started again.
    void Restart() {
        game.reset();
        game.emplace(device);
        EnterLevel();
    }
    // Waits until the level can be played and begins it. The scene of the level before may still be there.
    void EnterLevel(match_scene::MatchStartReason reason = match_scene::MatchStartReason::Default) {
        ASSERT_TRUE(game->RunUntil([&] {
            if (!game->WaitForLevel()) return false;
            const match_scene::LevelParameters& level = game->Level().sessionService->LevelParameters();
            return level.levelIndex == Now().level && level.matchStartReason == reason;
        }));
    }
    void Win() {
        const int level = Now().level;
        game->ReachObjectives();
        ASSERT_TRUE(game->RunUntil([&] { return Now().level > level; }));
    }
    void WinAndGoOn() {
        Win();
        ASSERT_TRUE(game->Press("LevelWonPopupDismissed"));
        EnterLevel();
    }
    void TryAgain() {
        ASSERT_TRUE(game->Press("LevelRetryButtonPressed"));
        EnterLevel(match_scene::MatchStartReason::FromRetry);
    }
    Possessions Now() {
        return {game->Account().MatchGameProgress().GetLevelIndex(), game->Count(InventoryTypeEnum::Lives),
                game->Count(InventoryTypeEnum::Dice), game->Account().WinStreakProgress().GetTier()};
    }

    const TempFolder device;
    std::optional<GameOnDevice> game;
};

TEST_F(TenLevels, LeaveWhatTheRulesSay) {
    Restart();
    const int dice = game->Count(InventoryTypeEnum::Dice);
    game->Account().MatchGameProgress().SetLevelIndex(9);
    // Levels follow each other without a board between them.
    game->Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 100);

    WinAndGoOn();
    Win();
    EXPECT_EQ(Now(), (Possessions{11, 5, dice + 10, 0}));
    Restart();  // between two levels
    WinAndGoOn();
    WinAndGoOn();
    EXPECT_EQ(Now(), (Possessions{13, 5, dice + 20, 2}));  // the streak counts only from level 11 on

    game->UseUpMoves();
    ASSERT_TRUE(game->Press("CloseButtonPressed"));  // declines the offer of more moves
    ASSERT_TRUE(game->Press("CloseButtonPressed"));  // accepts that the win streak ends
    TryAgain();
    EXPECT_EQ(Now(), (Possessions{13, 4, dice + 20, 0}));
    WinAndGoOn();
    EXPECT_EQ(Now(), (Possessions{14, 4, dice + 25, 1}));

    game->Push<match_scene::FSLevelQuitPopup>();
    ASSERT_TRUE(game->Press("QuitLevelButtonPressed"));
    ASSERT_TRUE(game->Press("QuitLevelButtonPressed"));  // confirms, though the win streak ends
    TryAgain();
    EXPECT_EQ(Now(), (Possessions{14, 3, dice + 25, 0}));
    WinAndGoOn();
    EXPECT_EQ(Now(), (Possessions{15, 3, dice + 30, 1}));

    Restart();  // in mid-level: that costs the streak, and also a life once the player has seen the board
    EXPECT_EQ(Now(), (Possessions{15, 3, dice + 30, 0}));
    Win();
    EXPECT_EQ(Now(), (Possessions{16, 3, dice + 35, 1}));
    Restart();
    EXPECT_EQ(Now(), (Possessions{16, 3, dice + 35, 1}));
}

}  // namespace
}  // namespace account
