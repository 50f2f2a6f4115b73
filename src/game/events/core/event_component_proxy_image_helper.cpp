#include "game/events/core/event_component_proxy_image_helper.h"

#include "engine/draw/pictures/sprite.h"
#include "game/events/core/event_resource_cache.h"
#include "services/events/event.h"

namespace events {

auto EventComponentProxyImageHelper::TryGetImage(const std::string& assetId, engine::Maybe<EventResourceCache> resourceCache,
                                                 const Event& parentEvent) -> SpritePtr {
    if (assetId.empty()) return nullptr;
    // The cache's key is the picture's file, as the studio may give the same id another file.
    const std::string file = parentEvent.GetAssetPath(assetId);
    if (SpritePtr cached = resourceCache ? resourceCache->TryGetSpriteForKey(file) : nullptr) return cached;
    SpritePtr sprite = parentEvent.GetSpriteAsset(assetId);
    if (sprite && resourceCache) resourceCache->TryAddOrUpdateSpriteForKey(file, sprite);
    return sprite;
}

auto EventComponentProxyImageHelper::TryGetImageWithBorder(const std::string& assetId, const glm::vec4& border,
                                                           engine::Maybe<EventResourceCache> resourceCache, const Event& parentEvent)
    -> SpritePtr {
    SpritePtr whole = TryGetImage(assetId, resourceCache, parentEvent);
    return whole ? engine::Sprite::WithBorder(std::move(whole), border) : nullptr;
}

}  // namespace events
