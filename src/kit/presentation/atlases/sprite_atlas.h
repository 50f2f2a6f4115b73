#pragma once

#include <memory>
#include <string>

#include "engine/draw/pictures/sprite.h"
#include "engine/scene/template.h"
#include "kit/foundation/scene/base_atlas_object.h"

namespace presentation {

// Finds pictures by their names, or by keys of the atlas' own.
class SpriteAtlas : public foundation::BaseAtlasObject<std::string, std::shared_ptr<engine::Sprite>> {
protected:
    std::string GetKey(const std::shared_ptr<engine::Sprite>& sprite) const override { return sprite->Name(); }
};

// Finds templates by their names.
class SceneObjectAtlas : public foundation::BaseAtlasObject<std::string, std::shared_ptr<engine::Template>> {
protected:
    std::string GetKey(const std::shared_ptr<engine::Template>& object) const override { return object->Name(); }
};

}  // namespace presentation
