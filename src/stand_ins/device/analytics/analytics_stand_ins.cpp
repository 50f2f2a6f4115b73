#include "stand_ins/device/analytics/analytics_stand_ins.h"

#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "stand_ins/device/analytics/compliance_platforms.h"
#include "stand_ins/device/analytics/crash_reporter_and_vibrator.h"
#include "stand_ins/device/analytics/games_service.h"
#include "stand_ins/device/analytics/notification_centre.h"
#include "stand_ins/device/analytics/recording_sdks.h"

namespace stand_ins {

// The device's id. It is made from the player's folder, so each folder counts as a device of its own.
static std::string DeviceIdOf(const engine::Folders& folders) {
    // The hash is padded with zeros to 16 hex digits, so 0xabc gives "device-0000000000000abc".
    return fmt::format("device-{:016x}", std::hash<std::string>()(folders.PersistentData()));
}

// The achievements file lies beside the persistent folder, not in it: for "/x/player1" it is
// "/x/StandInAchievements.txt", so neighbouring player folders share it.
AnalyticsStandIns::AnalyticsStandIns(engine::Engine& engine, TestSheets& sheets, NotificationPermission& notificationPermission)
    : record(std::make_unique<SdkRecord>(engine.GetFolders().Cache())),
      attribution(std::make_unique<AttributionSdk>(*record, engine.GetInput())),
      secondAttribution(std::make_unique<SecondAttributionSdk>(*record)),
      appAnalytics(std::make_unique<AppAnalyticsSdk>(*record)),
      productAnalytics(std::make_unique<ProductAnalyticsSdk>(*record, DeviceIdOf(engine.GetFolders()))),
      crashReporter(std::make_unique<CrashReporter>()),
      notificationCentre(std::make_unique<NotificationCentre>(engine, sheets, notificationPermission)),
      gamesService(std::make_unique<GamesService>(
          std::filesystem::path(engine.GetFolders().PersistentData()).parent_path() / "StandInAchievements.txt", sheets)),
      ageSignals(std::make_unique<AgeSignals>()),
      vibrator(std::make_unique<Vibrator>()) {}

// Even as a default it has to stand here, after the includes that complete the members' types.
AnalyticsStandIns::~AnalyticsStandIns() = default;

analytics::AnalyticsPlatforms AnalyticsStandIns::Platforms() const {
    // Designated initialisers must keep the order in which AnalyticsPlatforms declares its
    // members.
    return {.attribution = *attribution,
            .secondAttribution = *secondAttribution,
            .appAnalytics = *appAnalytics,
            .productAnalytics = *productAnalytics,
            .crashReporter = *crashReporter,
            .notificationCentre = *notificationCentre,
            .gamesService = *gamesService,
            .ageSignals = *ageSignals,
            .vibrator = *vibrator};
}

}  // namespace stand_ins
