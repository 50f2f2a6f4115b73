#include "board_journey.h"
#include "engine/app/screen.h"
#include "legibility.h"

namespace world_ui {

// Goes through the screens of a player's every day, and looks for faults on each.
class EveryScreen : public BoardJourney {
protected:
    using Look = std::function<std::vector<std::string>()>;

    void LookAtBoard(const Look& findFaults) {
        EXPECT_EQ(findFaults(), std::vector<std::string>());
        LookAtEach({{"ProfileButtonPressed", "FSProfileScreen"},
                    {"CloseButtonPressed", k_idle},
                    {"AddMoneyButtonPressed", "FSWorldShop"},
                    {"Deeds", "FSCityCollectionScreen"},
                    {"Settings", "FSWorldSettingsScreen"},
                    {"Close", k_idle},
                    {"LevelEntryButtonPressed", "FSLevelEntryPopup"}},
                   findFaults);
    }
    void LookAtLevel(const Look& findFaults) {
        ASSERT_TRUE(Tap("EnterLevel"));
        ASSERT_TRUE(Game().WaitForLevel());
        EXPECT_EQ(findFaults(), std::vector<std::string>());
        LookAtEach({{"Settings", "FSMatchGameSettings"}, {"Close", "FSLevelQuitPopup"}}, findFaults);
    }
    static void ReachLevelWithBoosts(account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(12); }

private:
    struct Step {
        const char* button;
        const char* screen;  // the screen that the button opens
    };
    void LookAtEach(const std::vector<Step>& steps, const Look& findFaults) {
        for (const auto& [button, screen] : steps) {
            ASSERT_TRUE(Tap(button));
            ASSERT_TRUE(WaitFor(screen));
            Wait(1);
            EXPECT_EQ(findFaults(), std::vector<std::string>()) << screen;
        }
    }
};

// A thumb seldom meets a button in its middle, so the rims are tried.
using Rims = EveryScreen;

TEST_F(Rims, EveryButtonOfTheBoardAnswersAtItsCorners) {
    StartOnBoard();
    LookAtBoard([this] { return DeafRims(); });
}

TEST_F(Rims, EveryButtonOfALevelAnswersAtItsCorners) {
    StartOnBoard(ReachLevelWithBoosts);
    ASSERT_TRUE(Tap("LevelEntryButtonPressed"));
    LookAtLevel([this] { return DeafRims(); });
}

// A foldable phone that is unfolded while any screen is open.
class Unfolding : public EveryScreen {
protected:
    static constexpr glm::ivec2 k_folded{540, 1170}, k_unfolded{1000, 1080};

    void SetSize(glm::ivec2 size) {
        Game().Engine().GetScreen().SetSize(size);
        Wait(0.5f);
    }
    void LookAtAll(const std::function<std::vector<std::string>()>& findFaults) {
        LookAtBoard(findFaults);
        LookAtLevel(findFaults);
    }
};

TEST_F(Unfolding, PutsEveryButtonWhereItWouldBeHadTheGameBegunSo) {
    std::vector<std::vector<Tappable>> screens;
    setup.width = k_unfolded.x;
    setup.height = k_unfolded.y;
    StartOnBoard(ReachLevelWithBoosts);
    LookAtAll([&] {
        screens.push_back(AllTappable());
        return std::vector<std::string>();
    });
    setup.width = k_folded.x;
    setup.height = k_folded.y;
    Start();
    ASSERT_TRUE(FinishTurn());
    std::size_t next = 0;
    LookAtAll([&] {
        SetSize(k_unfolded);
        const std::vector<Tappable> buttons = AllTappable();
        SetSize(k_folded);
        std::vector<std::string> missed;
        for (const Tappable& wanted : screens.at(next++)) {
            const auto isThere = [&](const Tappable& button) {
                return button.name == wanted.name && glm::distance(button.place, wanted.place) < 4;
            };
            if (std::ranges::none_of(buttons, isThere)) missed.push_back(wanted.name);
        }
        return missed;
    });
}

struct Reader {
    const char* language;
    int width, height, notch;
};

// Looks for texts that can't be read: in languages with long words, other letters, or the other direction, each on another phone.
class Legibility : public EveryScreen, public testing::WithParamInterface<Reader> {
protected:
    void SetUp() override {
        setenv("LANG", GetParam().language, true);
        setup.width = GetParam().width;
        setup.height = GetParam().height;
    }
    void TearDown() override {
        EveryScreen::TearDown();
        m_language ? setenv("LANG", m_language->c_str(), true) : unsetenv("LANG");
    }

private:
    const std::optional<std::string> m_language = std::getenv("LANG") ? std::optional<std::string>(std::getenv("LANG")) : std::nullopt;
};

TEST_P(Legibility, EveryTextFitsItsPlaceAndNoneLiesOnAnother) {
    StartOnBoard([this](account::GameAccount& account) {
        ReachLevelWithBoosts(account);
        Game().Set(account::InventoryTypeEnum::Money, 1'234'567);
        Game().Set(account::InventoryTypeEnum::Dice, 2345);
    });
    Game().Engine().GetScreen().SetNotch(0, 0, 0, GetParam().notch);
    Wait(1);
    const auto findFaults = [this] { return FindIllegible(Game().Engine()); };
    LookAtBoard(findFaults);
    LookAtLevel(findFaults);
}

INSTANTIATE_TEST_SUITE_P(Readers, Legibility,
                         testing::Values(Reader{"de_DE.UTF-8", 540, 960, 0}, Reader{"ru_RU.UTF-8", 768, 1024, 0},
                                         Reader{"ar_SA.UTF-8", 540, 1170, 48}));

}  // namespace world_ui
