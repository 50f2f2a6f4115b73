#include "app/bootstrap/composition.h"
#include "app/bootstrap/deferred/deferred_content_services.h"
#include "app/bootstrap/steps/steps.h"
#include "game/compliance/gdpr_service.h"
#include "game/events/core/deferred_event_services.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/leaderboards/leaderboard_score_sending_service.h"
#include "game/sweepstakes/deferred_promotional_player_service.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/saving/deferred_backend_services.h"
#include "rules/shop/game_iap_service.h"
#include "rules/social/player_profile_service.h"
#include "rules/social/trades/matchmaking_trade_service.h"
#include "rules/social/trades/trade_service.h"
#include "services/backend/game_manager_service.h"
#include "services/content/game_dlc_service.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/events/event_service.h"
#include "services/settings/remote_settings_service.h"
#include "services/settings/time_service.h"

namespace bootstrap {

namespace {

using Deferred = framework::BaseDeferredInitialiseService;

// Removes a deferred service from the app's services when it has completed, so that nothing starts it a second time.
class DeferredCleanUp : public engine::Living {
public:
    DeferredCleanUp(Deferred& service, framework::ServiceManager& appServices) : m_service(service), m_appServices(appServices) {
        service.DeferredCompletedEvent.Add(this, &DeferredCleanUp::OnCompleted);
    }

private:
    void OnCompleted() {
        m_appServices.RemoveService(m_service);
        m_service.ReleaseReferences();
    }

    Deferred& m_service;
    framework::ServiceManager& m_appServices;
};

template <class T, class... Args>
T& Track(Composition& c, Args&&... args) {
    T& service = c.Keep<T>(std::forward<Args>(args)...);
    c.Get<framework::DeferredServiceInitialisationTracker>().AddDeferredServiceInitialisation(service);
    return service;
}

void StartAfter(Deferred& first, Deferred& next) { first.DeferredCompletedEvent.Add(&next, &Deferred::Start); }

}  // namespace

// The start-up scene finds the connect and the downloads among the app's services, and starts them.
void SetupDeferredServiceInitialisations(Composition& c) {
    Track<sweepstakes::DeferredPromotionalPlayerService>(c, c.Get<sweepstakes::GamePromotionalPlayService>()).Start();

    auto& gm = c.Get<backend::GameManagerService>();
    auto& connect = c.Register(Track<account::DeferredGameManagerService>(c, gm, c.Get<framework::SignalService>()));
    connect.DeferredCompletedEvent.Add(&c.Get<settings::TimeService>(), &settings::TimeService::SyncUnlessDone);
    auto& downloads = c.Register(Track<DeferredDLCService>(c, c.Get<content::GameDLCService>()));

    auto& content =
        Track<DeferredContentEngineService>(c, gm, c.Get<dlc::ContentEngineService>(), c.Get<settings::RemoteSettingsService>());
    StartAfter(connect, content);
    auto& liveEvents = c.Get<events::EventService>();
    auto& eventsBegun =
        Track<events::DeferredEventService>(c, engine::Callback<>(&liveEvents, &events::EventService::CompleteInitialisation));
    StartAfter(content, eventsBegun);
    eventsBegun.DeferredCompletedEvent.Add(&c.Get<events::GameBrisaEventService>(), &events::GameBrisaEventService::OnEventsBegun);
    StartAfter(eventsBegun, Track<events::DeferredLeaderboardScoreSendingService>(c, c.Get<events::LeaderboardScoreSendingService>()));
    content.UserSwitchedEvent.Add(&liveEvents, &events::EventService::RefreshEventsFromContentEngine);
    StartAfter(connect, Track<account::DeferredGameManagerInventoryService>(c, gm, c.Get<account::GameAccountService>()));
    StartAfter(connect, Track<shop::DeferredGameIapService>(c, c.Get<shop::GameIapService>(), c.Engine().Clock()));
    StartAfter(connect, Track<compliance::DeferredGdprService>(c, c.Get<compliance::GdprService>()));
    StartAfter(connect, Track<social::DeferredPlayerProfileService>(c, c.Get<social::PlayerProfileService>()));
    StartAfter(connect, Track<social::DeferredMatchmakingTradeService>(c, c.Get<social::MatchmakingTradeService>(),
                                                                       c.Get<account::GameAccountService>()));

    c.Keep<DeferredCleanUp>(connect, c.AppServices());
    c.Keep<DeferredCleanUp>(downloads, c.AppServices());
}

}  // namespace bootstrap
