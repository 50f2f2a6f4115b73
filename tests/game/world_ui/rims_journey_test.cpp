#include "board_journey.h"

namespace world_ui {

// A thumb seldom meets a button in its middle.
class Rims : public BoardJourney {
protected:
    struct Step {
        const char* button;
        const char* screen;  // that it opens
    };
    void TryEachScreen(const std::vector<Step>& steps) {
        for (const auto& [button, screen] : steps) {
            ASSERT_TRUE(Tap(button));
            ASSERT_TRUE(WaitFor(screen));
            Wait(1);
            EXPECT_EQ(DeafRims(), std::vector<std::string>()) << screen;
        }
    }
};

TEST_F(Rims, EveryButtonOfTheBoardAnswersAtItsCorners) {
    StartOnBoard();
    EXPECT_EQ(DeafRims(), std::vector<std::string>());
    TryEachScreen({{"ProfileButtonPressed", "FSProfileScreen"},
                   {"CloseButtonPressed", k_idle},
                   {"AddMoneyButtonPressed", "FSWorldShop"},
                   {"Deeds", "FSCityCollectionScreen"},
                   {"Settings", "FSWorldSettingsScreen"},
                   {"Close", k_idle},
                   {"LevelEntryButtonPressed", "FSLevelEntryPopup"}});
}

TEST_F(Rims, EveryButtonOfALevelAnswersAtItsCorners) {
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(12); });
    ASSERT_TRUE(Tap("LevelEntryButtonPressed"));
    ASSERT_TRUE(Tap("EnterLevel"));
    ASSERT_TRUE(Game().WaitForLevel());
    EXPECT_EQ(DeafRims(), std::vector<std::string>());
    TryEachScreen({{"Settings", "FSMatchGameSettings"}, {"Close", "FSLevelQuitPopup"}});
}

}  // namespace world_ui
