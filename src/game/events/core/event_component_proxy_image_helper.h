#pragma once

#include <glm/vec4.hpp>
#include <memory>
#include <string>

#include "engine/base/ref.h"

namespace engine {
class Sprite;
}

namespace events {

class Event;
class EventResourceCache;

// Finds the pictures that an event brings in place of a template's own. Each answers none where the template's is to stay.
struct EventComponentProxyImageHelper {
    using SpritePtr = std::shared_ptr<engine::Sprite>;

    // Finds a picture by the id of its asset. Without a cache its file is read with each call.
    static SpritePtr TryGetImage(const std::string& assetId, engine::Maybe<EventResourceCache> resourceCache, const Event& parentEvent);
    // Finds a picture for an image that is stretched: a file knows no border, so it gets that of the picture that it replaces.
    static SpritePtr TryGetImageWithBorder(const std::string& assetId, const glm::vec4& border,
                                           engine::Maybe<EventResourceCache> resourceCache, const Event& parentEvent);
};

}  // namespace events
