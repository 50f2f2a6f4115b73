/*
 * Looks pictures and texts up in a cache before asking the event, and stores what the event
 * returns. The cache is optional: a user without one asks the event each time. It is keyed by the
 * event's id, so several users of one event can share it.
 */
#include "game/events/event_resource_cache.h"

#include "services/events/event.h"

namespace events {

std::shared_ptr<engine::Sprite> EventResourceCache::TryGetSpriteForKey(std::string_view key) const {
    const auto* const sprite = m_spriteCache.Find(key);
    return sprite ? *sprite : nullptr;
}

bool EventResourceCache::TryAddOrUpdateTextForKey(std::string_view key, std::string text) {
    // An empty text isn't kept, so it is asked for again at the next call.
    if (text.empty()) return false;
    m_textCache.Set(key, std::move(text));
    return true;
}

std::optional<std::string> EventResourceCache::TryGetTextForKey(std::string_view key) const {
    const std::string* const text = m_textCache.Find(key);
    return text ? std::optional(*text) : std::nullopt;
}

std::string EventResourceCacheUser::ResourceCacheUserKey() const { return ParentEvent().Id(); }

std::shared_ptr<engine::Sprite> EventResourceCacheUser::SpriteOf(const std::string& assetId) const {
    if (auto cached = m_resourceCache ? m_resourceCache->TryGetSpriteForKey(assetId) : nullptr) return cached;
    auto sprite = ParentEvent().GetSpriteAsset(assetId);
    // A null sprite isn't stored either, so a picture that becomes available later is still found.
    if (sprite && m_resourceCache) m_resourceCache->TryAddOrUpdateSpriteForKey(assetId, sprite);
    return sprite;
}

std::string EventResourceCacheUser::TextOf(const std::string& textId) const {
    if (auto cached = m_resourceCache ? m_resourceCache->TryGetTextForKey(textId) : std::nullopt) return *cached;
    const std::string text = ParentEvent().GetLocalisedText(textId);
    if (m_resourceCache) m_resourceCache->TryAddOrUpdateTextForKey(textId, text);
    return text;
}

}  // namespace events
