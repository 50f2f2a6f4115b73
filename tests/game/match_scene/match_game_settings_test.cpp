// The menu over the board.
#include <gtest/gtest.h>

#include "game/framework/game_transition_service.h"
#include "game_on_device.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/presentation/audio/game_audio_service.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_command.h"

namespace match_scene {
namespace {

using presentation::GameAudioService;

class MatchSettings : public testing::Test {
protected:
    MatchSettings() { EXPECT_TRUE(game.WaitForLevel()); }

    bool IsBoardLocked() { return game.Level().sessionService->Session().Grid().CommandProcessor().IsLocked(); }
    bool IsShown(std::string_view button) {
        const auto buttons = game.Engine().GetStage().FindAll<framework::FIButton>();
        return std::any_of(buttons.begin(), buttons.end(),
                           [&](auto* one) { return one->Name() == button && one->Object().IsActiveInHierarchy(); });
    }

    const TempFolder device;
    GameOnDevice game{device};
};

TEST_F(MatchSettings, SilenceAllThatBelongsTogetherWhileTheBoardWaits) {
    ASSERT_TRUE(game.Press("Settings"));
    ASSERT_TRUE(game.Press("ToggleSFX"));
    EXPECT_TRUE(IsBoardLocked());
    EXPECT_FALSE(IsShown("Close"));         // a new player can't leave the level
    EXPECT_TRUE(IsShown("ToggleHaptics"));  // only on a phone that can vibrate
    GameAudioService& audio = *game.Level().audioService;
    for (const char* group : {GameAudioService::k_sfxGroupID, GameAudioService::k_uiGroupID, GameAudioService::k_stingersSfxGroupID}) {
        EXPECT_TRUE(audio.IsGroupMuted(group)) << group;
    }
    EXPECT_FALSE(audio.IsGroupMuted(GameAudioService::k_musicGroupID));
    ASSERT_TRUE(game.Press("ToggleMusic"));
    EXPECT_TRUE(audio.IsGroupMuted(GameAudioService::k_stingersMusicGroupID));
    ASSERT_TRUE(game.Press("ToggleSFX"));
    EXPECT_FALSE(audio.IsGroupMuted(GameAudioService::k_uiGroupID));

    ASSERT_TRUE(game.Press("Settings"));
    EXPECT_TRUE(game.RunUntil([&] { return !IsBoardLocked() && !IsShown("ToggleSFX"); }));
}

TEST_F(MatchSettings, LeadOutOfTheLevelAndCloseWhenItIsWon) {
    game.Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
    ASSERT_TRUE(game.Press("Settings"));
    ASSERT_TRUE(game.Press("Close"));
    ASSERT_TRUE(game.Press("QuitLevelPopupDismissed"));
    ASSERT_TRUE(game.Press("Settings"));
    EXPECT_TRUE(game.RunUntil([&] { return IsBoardLocked(); }));
    game.ReachObjectives();
    EXPECT_TRUE(game.Press("LevelWonPopupDismissed"));
}

}  // namespace
}  // namespace match_scene
