#include "game/events/events_registrar.h"

#include <gtest/gtest.h>

#include "kit/framework/services/service_manager.h"
#include "test_engine.h"

namespace events {
namespace {

// An event's pictures take megabytes, and the game may stay open for weeks: so they must go with their event.
TEST(EventsRegistrar, PicturesOutlastAContentUpdateButNotTheirEvent) {
    TestEngine engine;
    EventTypes types;
    framework::ServiceManager services;
    EventsRegistrar registrar(types, services, *engine);
    // The two calls stand for the event's proxies before and after a content update, which makes them anew.
    const std::weak_ptr<EventResourceCache> cache = registrar.GetSpriteCacheForKey("Parade-1");
    const auto running = registrar.GetSpriteCacheForKey("Parade-1");
    EXPECT_EQ(running, cache.lock());

    const std::weak_ptr<EventResourceCache> over = registrar.GetSpriteCacheForKey("Dig-1");
    registrar.GetSpriteCacheForKey("Dig-2");
    EXPECT_TRUE(over.expired());
    EXPECT_EQ(registrar.GetSpriteCacheForKey("Parade-1"), running);
}

}  // namespace
}  // namespace events
