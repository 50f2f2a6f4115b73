#pragma once

#include <memory>
#include <string>

#include "engine/base/ordered.h"
#include "services/events/content/component_proxy.h"

namespace engine {
class Sprite;
}

namespace events {

// The pictures of one event that were read already. The cache outlasts the proxies that use it.
class EventResourceCache {
public:
    explicit EventResourceCache(std::string key) : m_key(std::move(key)) {}

    const std::string& ResourceCacheKey() const { return m_key; }
    void TryAddOrUpdateSpriteForKey(std::string_view key, std::shared_ptr<engine::Sprite> sprite) {
        m_spriteCache.Set(key, std::move(sprite));
    }
    std::shared_ptr<engine::Sprite> TryGetSpriteForKey(std::string_view key) const;
    void Clear() { m_spriteCache.Clear(); }

private:
    const std::string m_key;
    engine::OrderedMap<std::string, std::shared_ptr<engine::Sprite>> m_spriteCache;
};

// A proxy that reads its event's pictures through a cache, once it has been given one. Texts it takes from the event itself: they are
// in memory there, and a cached one would stay in the old language.
class EventResourceCacheUser : public ComponentProxy {
public:
    using ComponentProxy::ComponentProxy;

    std::string ResourceCacheUserKey() const;
    const std::shared_ptr<EventResourceCache>& ResourceCache() const { return m_resourceCache; }
    void SetResourceCache(std::shared_ptr<EventResourceCache> cache) { m_resourceCache = std::move(cache); }

protected:
    std::shared_ptr<engine::Sprite> SpriteOf(const std::string& assetId) const;
    std::string TextOf(const std::string& textId) const;

private:
    std::shared_ptr<EventResourceCache> m_resourceCache;
};

}  // namespace events
