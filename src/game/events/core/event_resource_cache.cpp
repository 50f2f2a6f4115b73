#include "game/events/core/event_resource_cache.h"

#include "game/events/core/event_component_proxy_image_helper.h"
#include "services/events/event.h"

namespace events {

std::shared_ptr<engine::Sprite> EventResourceCache::TryGetSpriteForKey(std::string_view key) const {
    const auto* const sprite = m_spriteCache.Find(key);
    return sprite ? *sprite : nullptr;
}

std::string EventResourceCacheUser::ResourceCacheUserKey() const { return ParentEvent().Id(); }

std::shared_ptr<engine::Sprite> EventResourceCacheUser::SpriteOf(const std::string& assetId) const {
    return EventComponentProxyImageHelper::TryGetImage(assetId, m_resourceCache.get(), ParentEvent());
}

std::string EventResourceCacheUser::TextOf(const std::string& textId) const { return ParentEvent().GetLocalisedText(textId); }

}  // namespace events
