#include <thread>

#include "engine/app/device_clock.h"
#include "journey.h"
#include "services/backend/game_manager_service.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "stand_ins/server/doors/loopback_network.h"
#include "stand_ins/server/doors/socket_door.h"

namespace {

class StandInJourney : public Journey {
protected:
    void TearDown() override {
        Journey::TearDown();
        SwitchOff();
    }

    // Waits until the game has the server's catalogue. Answers over sockets take real time, so each frame pauses: the game's clock
    // must not run away from them.
    testing::AssertionResult Connects() {
        const auto hasCatalog = [&] {
            if (setup.loopback) std::this_thread::sleep_for(std::chrono::milliseconds(5));
            const auto content = foundation::ServiceManager::Get<dlc::ContentEngineService>();
            return content && content->ContentData().IsRemote() && Service<backend::GameManagerService>().AuthenticatedAndOnline();
        };
        return Until(hasCatalog, 4 * k_patience);
    }

    void ComesTwiceAsOnePlayer(stand_ins::Server& visited) {
        Start();
        ASSERT_TRUE(Connects());
        const std::string player = Service<backend::GameManagerService>().Id();
        ASSERT_TRUE(Game().WaitForLevel());

        Start();
        ASSERT_TRUE(Connects());
        EXPECT_EQ(Service<backend::GameManagerService>().Id(), player);
        EXPECT_EQ(visited.CountCalls("POST", "/players/login"), 1);
        EXPECT_GE(visited.CountCalls("PUT", "/session/" + player), 1);
        EXPECT_GE(visited.CountCalls("GET", "/geoblock/"), 2);
        SwitchOff();
    }
};

TEST_F(StandInJourney, TheStartPassesThroughTheDirectDoor) { ComesTwiceAsOnePlayer(server); }

TEST_F(StandInJourney, TheStartPassesThroughTheSocketDoor) {
    const TempFolder folder;
    const engine::DeviceClock machineClock;
    stand_ins::Server alone({folder.Path(), stand_ins::ContentFiles::ProjectFolder()}, machineClock);
    const stand_ins::SocketDoor door(alone, 0);
    stand_ins::LoopbackNetwork loopback(door.Address());
    setup.loopback = loopback;
    ComesTwiceAsOnePlayer(alone);
    EXPECT_EQ(server.CountCalls("GET", "/"), 0);
}

TEST_F(StandInJourney, ASheetLiesOverTheGameUntilAnOutcomeIsPressed) {
    Start();
    stand_ins::TestSheets& sheets = Game().Device().sheets;
    std::stop_source giveUp;
    const auto purchase = sheets.Show({"Store", "80 coins for $0.99", "No money moves", {"Pay", "Cancel", "Be declined", "Defer"}});
    const auto advert = sheets.Show({"Advert", "", "No real advert", {"Watch"}}, giveUp.get_token());
    ASSERT_TRUE(Until([&] { return Game().Engine().GetStage().SceneName() != "StartupScene" && !Screen().empty(); }));
    Wait(3);
    EXPECT_TRUE(Sees("No money moves"));
    EXPECT_FALSE(CanTap("Watch"));
    SavePicture("TestSheet");

    ASSERT_TRUE(Tap("Be declined"));
    ASSERT_TRUE(Until([&] { return CanTap("Watch"); }));
    EXPECT_EQ(purchase.Result(), "Be declined");
    giveUp.request_stop();
    ASSERT_TRUE(Until([&] { return !sheets.IsShowing() && !CanTap("Watch"); }));
    EXPECT_THROW(advert.Result(), engine::Cancelled);
}

}  // namespace
