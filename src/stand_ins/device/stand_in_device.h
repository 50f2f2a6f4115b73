#pragma once

#include "engine/app/engine.h"
#include "stand_ins/device/analytics/analytics_stand_ins.h"
#include "stand_ins/device/help_desk.h"
#include "stand_ins/device/notification_permission.h"
#include "stand_ins/device/stand_in_adverts.h"
#include "stand_ins/device/stand_in_browser.h"
#include "stand_ins/device/stand_in_store.h"
#include "stand_ins/device/store_ratings.h"
#include "stand_ins/device/test_sheets.h"

namespace stand_ins {

// What stands in for one phone's services. Each is a member here, behind its interface on the services/ floor, and reaches
// the game through the outside world.
class StandInDevice {
public:
    explicit StandInDevice(engine::Engine& engine)
        : sheets(engine),
          browser(sheets, engine.GetInput()),
          store(engine, sheets),
          notificationPermission(sheets, engine.GetPreferences()),
          analytics(engine, sheets, notificationPermission) {}

    TestSheets sheets;
    StandInBrowser browser;
    StandInFacebook facebook{sheets, browser};
    StandInStore store;
    StandInAdverts adverts{sheets};
    NotificationPermission notificationPermission;
    AnalyticsStandIns analytics;
    HelpDesk helpDesk{sheets};
    StoreRatings storeRatings{sheets};
};

}  // namespace stand_ins
