#include "game/events/events_registrar.h"

#include "game/account/progress/match_game_manager_service.h"
#include "game/account/progress/win_streak_service.h"
#include "game/account/rewards/reward_handler.h"
#include "game/events/game_brisa_event_service.h"
#include "game/events/level_event.h"
#include "game/events/reward_track/reward_track_medallion.h"
#include "game/events/reward_track/reward_track_popups.h"
#include "game/events/theming_event.h"
#include "game/world_ui/hud/world_hud_view.h"
#include "kit/framework/services/service_manager.h"

namespace events {

template <class View, class Proxy>
void EventsRegistrar::RegisterView() {
    m_types.Components.Register<View>();
    m_types.Proxies.Register<View, Proxy>();
}

template <class T>
T& EventsRegistrar::AppService() const {
    return *m_appServices.GetService<T>();
}

LevelEventServices EventsRegistrar::GameServices() const {
    return {AppService<GameBrisaEventService>().GameDataModelProvider(), AppService<account::MatchGameManagerService>(),
            AppService<account::WinStreakService>()};
}

std::string EventsRegistrar::RegisterEvents() {
    m_eventSpriteCaches.Clear();
    RegisterRewardTrack();
    RegisterTheming();
    return m_types.Events.GetEventAcceptHeaders();
}

void EventsRegistrar::AddMedallionKinds(world_ui::WorldHUDView& hud) {
    hud.AddEventMedallionKind(std::make_unique<RewardTrackMedallionKind>());
}

void EventsRegistrar::RegisterRewardTrack() {
    const WorldSceneEventStateBuilder introduction([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSRewardTrackIntroPopup>(services, dynamic_cast<RewardTrackEvent&>(event),
                                                            /*shouldReturnToTierPopup*/ false);
    });
    m_types.Events.Register(RewardTrackEvent::TypeAndVersion, [this, introduction](EventService& service) {
        return std::make_shared<RewardTrackEvent>(service, GameServices(), introduction, AppService<account::RewardHandler>());
    });
    RegisterView<RewardTrackEventComponentView, RewardTrackEventComponentProxy>();
    m_types.SavedData.Register<RewardTrackEventSaveData>();
}

void EventsRegistrar::RegisterTheming() {
    m_types.Events.Register(ThemingEvent::TypeAndVersion, [](EventService& service) { return std::make_shared<ThemingEvent>(service); });
    RegisterView<ThemingEventComponentView, ThemingEventComponentProxy>();
}

void EventsRegistrar::Init() {
    m_types = {};
    m_eventSpriteCaches.Clear();
}

std::unique_ptr<ComponentProxy> EventsRegistrar::CreateComponentProxyAndTrySetSpriteCache(Event& event,
                                                                                          const ComponentProxyFactoryDelegate& create) {
    std::unique_ptr<ComponentProxy> proxy = create(event);
    if (auto* const user = dynamic_cast<EventResourceCacheUser*>(proxy.get())) {
        user->SetResourceCache(GetSpriteCacheForKey(user->ResourceCacheUserKey()));
    }
    return proxy;
}

std::shared_ptr<EventResourceCache> EventsRegistrar::GetSpriteCacheForKey(const std::string& key) {
    std::shared_ptr<EventResourceCache>& cache = m_eventSpriteCaches[key];
    if (!cache) cache = std::make_shared<EventResourceCache>(key);
    return cache;
}

}  // namespace events
