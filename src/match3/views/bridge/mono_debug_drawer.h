#pragma once

#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "match3/core/basics/debug_draw.h"

namespace engine {
class Sprite;
class SpriteRenderer;
class Template;
}  // namespace engine

namespace match3 {

// Shows the markers of each frame as coloured sprites, which it keeps for the next one.
class MonoDebugDrawer : public engine::Component, public IDebugDrawer, public engine::ILateUpdated {
public:
    // One switch for all drawers, so that it stays on in the next level.
    bool Enabled() const override { return s_enabled; }
    void SetEnabled(bool enabled) override { s_enabled = enabled; }
    DebugDrawFilter* Filter() override { return &m_filter; }

    using IDebugDrawer::DrawWireShape;
    void DrawWireShape(DebugDrawShapeEnum shape, NumberVector3 position, NumberVector2 size, float angle, engine::Colour colour,
                       float scale) override;

    // Hides the sprites that the frame did not use, when all have drawn. Possible moves are marked as long as the key M or more
    // than two fingers are down.
    void OnLateUpdate() override;

    void Describe(engine::Fields& f) override;

private:
    engine::SpriteRenderer& NextInstance();

    engine::Shared<engine::Template> m_shapeSpriteTemplate;       // an object with a sprite renderer
    std::vector<std::shared_ptr<engine::Sprite>> m_shapeSprites;  // one for each shape
    std::vector<engine::SpriteRenderer*> m_spriteInstances;
    std::size_t m_index = 0;  // the next sprite that the frame hasn't used yet
    DebugDrawFilter m_filter;
    static inline bool s_enabled = false;
};

}  // namespace match3
