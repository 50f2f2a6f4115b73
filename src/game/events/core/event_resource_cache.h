#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/ordered.h"
#include "services/events/content/component_proxy.h"

namespace engine {
class Sprite;
}

namespace events {

// The pictures and texts of one event that were read already. It outlasts the proxies that use it.
class EventResourceCache {
public:
    explicit EventResourceCache(std::string key) : m_key(std::move(key)) {}

    const std::string& ResourceCacheKey() const { return m_key; }
    void TryAddOrUpdateSpriteForKey(std::string_view key, std::shared_ptr<engine::Sprite> sprite) {
        m_spriteCache.Set(key, std::move(sprite));
    }
    std::shared_ptr<engine::Sprite> TryGetSpriteForKey(std::string_view key) const;
    // Keeps a text; an empty one isn't taken.
    bool TryAddOrUpdateTextForKey(std::string_view key, std::string text);
    std::optional<std::string> TryGetTextForKey(std::string_view key) const;
    // Forgets the pictures only.
    void Clear() { m_spriteCache.Clear(); }

private:
    const std::string m_key;
    engine::OrderedMap<std::string, std::shared_ptr<engine::Sprite>> m_spriteCache;
    engine::OrderedMap<std::string, std::string> m_textCache;
};

// A proxy that reads its event's pictures and texts through a cache, once it has been given one.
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
