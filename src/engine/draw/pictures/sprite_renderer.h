#pragma once

#include "engine/draw/pictures/shape.h"
#include "engine/draw/renderer.h"

namespace engine {

class Sprite;

// Shows a sprite in the world, its pivot on the object's position.
class SpriteRenderer : public Renderer {
public:
    const std::shared_ptr<Sprite>& GetSprite() const { return m_sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite);
    const Colour& GetColour() const { return m_colour; }
    void SetColour(const Colour& colour) { m_colour = colour; }

    // The size in units of the world; the sprite's own when 0. Borders keep their width.
    glm::vec2 Size() const;
    void SetSize(glm::vec2 size);

    Bounds WorldBounds() const override;
    void Draw(DrawList& list, const Camera& camera) override;
    void WaitOutOfView(const Camera& camera) override;

    void Describe(Fields& f) override;

protected:
    void OnFieldsAnimated() override { m_isChanged = true; }

private:
    Rect LocalArea() const;

    Shared<Sprite> m_sprite;
    Colour m_colour;
    bool m_flipX = false;
    bool m_flipY = false;
    bool m_isTiled = false;
    glm::vec2 m_size{0};

    bool m_isChanged = true;
    Shape m_shape;
    ShapeScale m_scale;
    std::uint32_t m_atlasVersion = 0;
};

}  // namespace engine
