#pragma once

#include "engine/base/ref.h"
#include "services/analytics/analytics_platforms.h"

namespace adverts {
class IAdvertisingIdPlatform;
class IMediationSdk;
}  // namespace adverts

namespace analytics {
class INotificationPermissionPlatform;
}

namespace backend {
class IHttpTransport;
class IWebSocketFactory;
}  // namespace backend

namespace inventory {
class IStorePlatform;
}

namespace promo_play {
class IAuthBrowserPlugin;
class IFacebookSdk;
class ISystemBrowser;
}  // namespace promo_play

namespace settings {
class IReachability;
}

namespace web_view {
class IWebViewPlatform;
}
namespace support {
class IHelpDeskPlatform;
class IRateUsPlatform;
}  // namespace support

namespace bootstrap {

// What the game finds beyond itself: the network and the phone's services. The program or a test hands it in and keeps it alive;
// for what is left empty the game takes this machine's own.
//
// The game calls on the main thread. Answer there, too, unless an interface says "any thread": a library that calls back on a thread of
// its own gets there through engine::MainLoop::Current().PostFromThread(…), with the loop fetched on the main thread. What is thrown into
// the game ends that one call.
struct OutsideWorld {
    engine::Maybe<backend::IHttpTransport> httpTransport;
    engine::Maybe<backend::IWebSocketFactory> webSocketFactory;
    engine::Maybe<settings::IReachability> reachability;
    engine::Maybe<inventory::IStorePlatform> store;      // when left empty, there is no store
    engine::Maybe<adverts::IMediationSdk> mediationSdk;  // when left empty, there are no adverts
    engine::Maybe<adverts::IAdvertisingIdPlatform> advertisingId;
    engine::Maybe<support::IHelpDeskPlatform> helpDesk;
    engine::Maybe<support::IRateUsPlatform> storeRatings;
    engine::Maybe<analytics::INotificationPermissionPlatform> notificationPermission;
    analytics::AnalyticsPlatforms analyticsPlatforms;
    engine::Maybe<promo_play::ISystemBrowser> systemBrowser;
    // without authBrowser and facebook, a sign-in takes the system's browser
    engine::Maybe<promo_play::IAuthBrowserPlugin> authBrowser;
    engine::Maybe<promo_play::IFacebookSdk> facebook;
    engine::Maybe<web_view::IWebViewPlatform> webViews;
    bool skipsTutorial = false;  // set for runs that play by themselves, and for tests of other things than the tutorial
};

}  // namespace bootstrap
