#pragma once

#include <memory>
#include <string>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Sprite;
class SpriteRenderer;
class TextRenderer;
}  // namespace engine

namespace shop {

// A prize on a wheel that stands in the world and not on a canvas.
class SpinnerSliceAdLotteryRewardMono : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> SpriteRenderer;
    engine::Ref<engine::TextRenderer> QuantityText;

    void SetSprite(std::shared_ptr<engine::Sprite> sprite);
    void SetQuantityText(std::string text);

    void Describe(engine::Fields& f) override;
};

}  // namespace shop
