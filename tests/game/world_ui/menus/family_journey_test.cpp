#include "engine/base/enum_names.h"
#include "game/framework/game_transition_service.h"
#include "game/world_ui/menus/menu_journey.h"
#include "rules/account/saving/conflict_monitoring_service.h"

namespace world_ui::family_journey_test {

using account::InventoryTypeEnum;

enum class Mishap { None, BatteryDies, NetworkFails, SaveFails, PutAway };

constexpr int k_mothers = 7000000, k_daughters = 1000000, k_pack = 2800;  // coins

// Anna plays on her phone, and her daughter on the family's tablet. Whatever they do with it, the mishap happens right after each press.
class FamilyJourney : public MenuJourney, public testing::WithParamInterface<Mishap> {
protected:
    // Presses whichever of these buttons comes, the earlier in the list first, until the goal is reached. After a mishap the player goes
    // on wherever she finds herself.
    testing::AssertionResult Pursue(const std::vector<std::string>& buttons, const std::function<bool()>& goal) {
        std::set<std::string> pressed;
        for (int look = 0; look < 800; ++look) {
            Wait(0.3f);
            if (Screen() == "FSSocialLinkingConflictResolution" && CanTap("Option0") && !std::exchange(hasSeenBothGames, true))
                PayForCoins();
            if (goal()) return testing::AssertionSuccess();
            if (CanTap("LateAnswer")) continue;  // she sees that she has to wait
            const auto next = std::ranges::find_if(buttons, [this](const std::string& button) { return CanTap(button); });
            if (next == buttons.end() || !Tap(*next, 60) || !pressed.insert(Screen() + *next).second) continue;
            Wait(0.3f);
            if (GetParam() == Mishap::BatteryDies) StartOn(tablet);
            if (GetParam() == Mishap::PutAway) {
                Game().PutAway();
                Game().Sleep(engine::TimeSpan::Minutes(20));
                Game().BringBack();
            }
            if (GetParam() == Mishap::SaveFails) server.AddFault({.path = "/player-state", .method = "PUT", .status = 503});
            if (GetParam() == Mishap::NetworkFails) {
                Game().Network().SetOnline(false);
                Wait(8);
                Game().Network().SetOnline(true);
            }
        }
        return testing::AssertionFailure() << Situation();
    }
    // Goes on with the account's game, where it has one.
    testing::AssertionResult SignInAs(const char* who, const char* account) {
        return Pursue({"Claim", "ContinueTapDetected", "Continue", "OK", "Option1", who, "SignInWithGoogle", "Save", "Close", "Settings"},
                      [&] {
                          const auto link = server.Db().First("SELECT player FROM social_links WHERE account = ?", {account});
                          return IsIdle() && Social().IsSocialNetworkLinked() && link && link->Text("player") == Backend().Id();
                      });
    }
    // The next player begins on the board, also if the game is ended before he has done anything.
    testing::AssertionResult SignOut() {
        const auto outcome = Pursue({"Claim", "ContinueTapDetected", "ConfirmButtonPressed", "SignOut", "Close", "Settings"},
                                    [&] { return !Social().IsSocialNetworkLinked() && (IsIdle() || Screen() == "FSBoardIntroduction"); });
        if (outcome) SkipBoardIntroductions(Account());
        Account().SaveOnDevice();
        StartOn(tablet);
        return outcome ? IsOnBoard() : outcome;
    }
    bool IsIdle() { return Screen() == k_idle && CanTap("Roll"); }
    void PayForCoins() {
        stand_ins::StandInStore& store = Game().Device().store;
        store.Purchase(store.FindProduct("com.quorvel.game.coins_2").value());
        ASSERT_TRUE(Tap("Pay"));
    }
    // Has so many coins, and puts the device aside when they have been saved.
    void Earn(int coins) {
        Game().Set(InventoryTypeEnum::Money, coins);
        bool isSent = false;
        for (int tries = 0; tries < 20 && !isSent; ++tries) {
            const auto sending = Service<account::GameAccountConflictMonitoringService>().SendPlay();
            ASSERT_TRUE(Until([&] { return sending.IsCompleted(); }, 2 * k_patience));
            isSent = sending.Result();
        }
        EXPECT_TRUE(isSent);
    }
    testing::AssertionResult Has(int coins) {
        return Until([&] { return Game().Count(InventoryTypeEnum::Money) == coins; }, 600) << Game().Count(InventoryTypeEnum::Money);
    }

    const TempFolder tablet;
    bool hasSeenBothGames = false;
};

TEST_P(FamilyJourney, AWeekCostsNobodyAnything) {
    AllowError("");
    StartOnBoard();
    ASSERT_TRUE(SignInAsAnna());
    Earn(k_mothers - 5);
    // Her last coins have only gone along with her game when the phone is switched off.
    server.AddFault({.path = "/inventory", .method = "PATCH", .times = -1, .delivery = {.trouble = stand_ins::Trouble::Silence}});
    Game().Set(InventoryTypeEnum::Money, k_mothers);
    const int saves = server.CountCalls("PUT", "/player-state");
    Account().SaveEverywhere();
    ASSERT_TRUE(Until([&] { return server.CountCalls("PUT", "/player-state") > saves; }));
    Wait(3);

    StartOn(tablet);
    server.ClearFaults();
    ASSERT_TRUE(Game().WaitForLevel());
    Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
    SkipBoardIntroductions(Account());
    Account().SaveOnDevice();
    StartOn(tablet);
    ASSERT_TRUE(IsOnBoard());
    Earn(k_daughters);
    const std::string daughter = Backend().Id();
    // The daughter takes her mother's account, pays for coins while she sees both games, and leaves these as they are.
    ASSERT_TRUE(Pursue({"Claim", "ContinueTapDetected", "Anna", "SignInWithGoogle", "Save", "Close", "Settings"},
                       [&] { return hasSeenBothGames && IsIdle(); }));
    EXPECT_EQ(Backend().Id(), daughter);
    EXPECT_FALSE(Social().IsSocialNetworkLinked());
    EXPECT_TRUE(Has(k_daughters + k_pack));
    ASSERT_TRUE(SignInAs("Ben", "ben")) << "her own account";
    EXPECT_EQ(Backend().Id(), daughter);

    ASSERT_TRUE(SignOut());
    ASSERT_TRUE(SignInAs("Anna", "anna"));
    EXPECT_TRUE(Has(k_mothers));
    Earn(k_mothers + 5);
    ASSERT_TRUE(SignOut());
    ASSERT_TRUE(SignInAs("Ben", "ben"));
    EXPECT_TRUE(Has(k_daughters + k_pack));
    StartOn(phone);
    ASSERT_TRUE(IsOnBoard());
    EXPECT_TRUE(Has(k_mothers + 5));
}

INSTANTIATE_TEST_SUITE_P(, FamilyJourney, testing::ValuesIn(engine::EnumValues<Mishap>()),
                         [](const auto& info) { return std::string(engine::EnumName(info.param)); });

}  // namespace world_ui::family_journey_test
