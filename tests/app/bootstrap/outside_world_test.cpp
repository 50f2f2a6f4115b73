#include "app/bootstrap/outside_world.h"

#include <gmock/gmock.h>

#include "game_on_device.h"
#include "log_lines.h"
#include "stand_ins/device/analytics/crash_reporter_and_vibrator.h"
#include "stand_ins/device/analytics/games_service.h"
#include "stand_ins/device/analytics/notification_centre.h"
#include "stand_ins/device/analytics/recording_sdks.h"

namespace bootstrap {
namespace {

[[noreturn]] void HangUp(const char* who) { throw engine::Error(std::string(who) + " has hung up"); }

struct BrokenCrashReporter : stand_ins::CrashReporter {
    void SetUserMetadata(const std::string&, const std::string&) override { HangUp("The crash reporter"); }
};

struct BrokenGamesService : stand_ins::GamesService {
    using GamesService::GamesService;
    void Initialize() override { HangUp("The games service"); }
};

struct BrokenNotificationCentre : stand_ins::NotificationCentre {
    using NotificationCentre::NotificationCentre;
    void RegisterChannel(const analytics::NotificationChannel&) override { HangUp("The notification centre"); }
    void CancelAllDisplayed() override { HangUp("The notification centre"); }
};

struct BrokenProductAnalytics : stand_ins::ProductAnalyticsSdk {
    using ProductAnalyticsSdk::ProductAnalyticsSdk;
    void SetTrackingOptions(const engine::OrderedMap<std::string, bool>&) override { HangUp("Product analytics"); }
};

struct BrokenHelpDesk : stand_ins::HelpDesk {
    using HelpDesk::HelpDesk;
    void Install(const std::string&, const std::string&) override { HangUp("The help desk"); }
    void Login(const engine::Value&) override { HangUp("The help desk"); }
};

struct BrokenAdverts : stand_ins::StandInAdverts {
    using StandInAdverts::StandInAdverts;
    void Initialise(const std::string&) override { HangUp("The adverts' SDK"); }
    void SetConsent(bool) override { HangUp("The adverts' SDK"); }
};

TEST(OutsideWorld, LibrariesThatThrowAtTheStartDoNotKeepTheGameFromIt) {
    const TempFolder folder;
    FakeClock clock;
    LogLines log;
    stand_ins::Server server({folder.Path() + "/StandInServer", stand_ins::ContentFiles::ProjectFolder(), 5}, clock);
    stand_ins::DirectDoor network(server, clock);
    engine::Engine engine({.dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true, .clock = &clock});
    stand_ins::StandInDevice device(engine);

    BrokenCrashReporter crashReporter;
    BrokenGamesService gamesService(folder.Path() + "/Achievements.json", device.sheets);
    BrokenNotificationCentre notifications(engine, device.sheets, device.notificationPermission);
    BrokenProductAnalytics productAnalytics(*device.analytics.record, "device");
    BrokenHelpDesk helpDesk(device.sheets);
    BrokenAdverts adverts(device.sheets);
    OutsideWorld outside{.httpTransport = network, .webSocketFactory = network, .reachability = network, .mediationSdk = adverts};
    outside.helpDesk = helpDesk;
    outside.notificationPermission = device.notificationPermission;
    outside.analyticsPlatforms.crashReporter = crashReporter;
    outside.analyticsPlatforms.gamesService = gamesService;
    outside.analyticsPlatforms.notificationCentre = notifications;
    outside.analyticsPlatforms.productAnalytics = productAnalytics;
    outside.skipsTutorial = true;

    Game game(engine, outside, "StartupScene");
    qa::TermsAcceptor::AddTo(engine.GetStage());
    for (int frame = 0; frame < 1500 && !match_scene::MatchGameSceneMono::Instance(); ++frame) {
        clock.Advance(engine::TimeSpan::Seconds(1. / 60));
        engine.RunFrame(1.f / 60);
    }
    EXPECT_TRUE(match_scene::MatchGameSceneMono::Instance());
    for (const char* who :
         {"The crash reporter", "The games service", "The notification centre", "Product analytics", "The help desk", "The adverts' SDK"})
        EXPECT_THAT(log.errors, testing::Contains(testing::HasSubstr(std::string(who) + " has hung up")));
}

}  // namespace
}  // namespace bootstrap
