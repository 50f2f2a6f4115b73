#pragma once

#include "game/events/core/event_resource_cache.h"
#include "services/events/event_factory.h"

namespace engine {
class Engine;
}

namespace framework {
class ServiceManager;
}

namespace hud {
class WorldHUDView;
}

namespace events {

struct LevelEventServices;

// Tells the framework which kinds of live event this game has. A new kind is one function here.
class EventsRegistrar {
public:
    // The app's services are looked up only when an event is made: most of them are made after the registrar.
    EventsRegistrar(EventTypes& types, framework::ServiceManager& appServices, engine::Engine& engine)
        : m_types(types), m_appServices(appServices), m_engine(engine) {}

    // Registers all kinds of event, and returns the media types that the content engine is to ask for.
    std::string RegisterEvents();
    // Removes all kinds of event again, and leaves the framework as it was before.
    void Init();
    static void AddMedallionKinds(hud::WorldHUDView& hud);

    // Makes a component proxy for an event. A proxy with a cache of pictures shares that of its event, so that the cache outlasts
    // content updates.
    std::unique_ptr<ComponentProxy> CreateComponentProxyAndTrySetSpriteCache(Event& event, const ComponentProxyFactoryDelegate& create);
    std::shared_ptr<EventResourceCache> GetSpriteCacheForKey(const std::string& key);

private:
    void RegisterRewardTrack();
    void RegisterBoardCollection();
    void RegisterPictureReveal();
    void RegisterMinigameDig();
    void RegisterSweepStake();
    void RegisterTheming();
    void RegisterChainOffer();
    void RegisterDynamicOffer();
    void RegisterMultiplierLeaderboard();
    void RegisterCompetitiveBurst();
    void RegisterEndOfContent();

    template <class View, class Proxy>
    void RegisterView();
    template <class T>
    T& AppService() const;
    LevelEventServices GameServices() const;

    EventTypes& m_types;
    framework::ServiceManager& m_appServices;
    engine::Engine& m_engine;
    engine::OrderedMap<std::string, std::shared_ptr<EventResourceCache>> m_eventSpriteCaches;
};

}  // namespace events
