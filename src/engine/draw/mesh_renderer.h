#pragma once

#include <glm/vec4.hpp>
#include <optional>

#include "engine/draw/renderer.h"
#include "engine/draw/shape.h"

namespace engine {

class Mesh;
class Sprite;

// Shows a mesh in the world, lit by the scene's light.
class MeshRenderer : public Renderer {
public:
    const std::shared_ptr<Mesh>& GetMesh() const { return m_mesh; }
    void SetMesh(std::shared_ptr<Mesh> mesh) { m_mesh = std::move(mesh); }

    // The renderer's own values in place of the material's: the colour, the picture, and the part of the picture that
    // is shown (scale x, scale y, offset x, offset y).
    void SetColour(std::optional<Colour> colour) { m_colour = colour; }
    const std::optional<Colour>& GetColour() const { return m_colour; }
    void SetPicture(std::shared_ptr<Sprite> picture) { m_picture = std::move(picture); }
    void SetPictureArea(const glm::vec4& scaleAndOffset) { m_pictureArea = scaleAndOffset; }

    Bounds WorldBounds() const override;
    void Draw(DrawList& list, const Camera& camera) override;
    bool IsSolid() const override;
    void DrawEdges(DrawList& list, const Camera& camera) override;

    void Describe(Fields& f) override;

private:
    std::shared_ptr<Mesh> m_mesh;
    std::optional<Colour> m_colour;
    std::shared_ptr<Sprite> m_picture;
    glm::vec4 m_pictureArea{1, 1, 0, 0};
    ShapeScale m_scale;
    std::vector<Vertex> m_drawn;  // the corners as they stand in the world
    int m_page = 0;               // of the atlas
};

}  // namespace engine
