#pragma once

#include <glm/vec4.hpp>

#include "engine/draw/renderer.h"

namespace engine {

class Mesh;
class PlacedMesh;
class Sprite;

// Where the soft shadow of a mesh lies: under the lowest point of each of its pieces, or at one height of the world, where
// it stays while the thing hops.
enum class MeshShadow { None, AtFoot, OnGround };

// Shows a mesh in the world, lit by the scene's light. Solid ones are drawn by their sorting order and then from near to
// far: give the ground a higher order, and only what is seen of it is filled in.
class MeshRenderer : public Renderer {
public:
    MeshRenderer();
    ~MeshRenderer() override;

    const std::shared_ptr<Mesh>& GetMesh() const { return m_mesh; }
    void SetMesh(std::shared_ptr<Mesh> mesh);

    // A colour by which those of the material and the vertices are multiplied.
    const Colour& GetColour() const { return m_colour; }
    void SetColour(const Colour& colour) { m_colour = colour; }
    // A picture in place of the material's; and the part of it that is shown (scale x, scale y, offset x, offset y).
    void SetPicture(std::shared_ptr<Sprite> picture) { m_picture = std::move(picture); }
    void SetPictureArea(const glm::vec4& scaleAndOffset) { m_pictureArea = scaleAndOffset; }
    void SetShadow(MeshShadow shadow, float groundHeight = 0);

    Bounds WorldBounds() const override;
    bool IsSolid() const override;
    void Draw(DrawList& list, const Camera& camera) override;
    void WaitOutOfView(const Camera& camera) override;
    void DrawEdges(DrawList& list, const Camera& camera) override;
    void DrawShadow(DrawList& list) override;

    void Describe(Fields& f) override;

private:
    const Sprite* Picture() const;
    PlacedMesh& Placed() const;

    Shared<Mesh> m_mesh;
    Colour m_colour;
    float m_gloss = 0;  // 0 to 1: a highlight and a bright rim, which are worked out in every frame
    MeshShadow m_shadow = MeshShadow::None;
    float m_groundHeight = 0;
    Shared<Sprite> m_picture;
    glm::vec4 m_pictureArea{1, 1, 0, 0};
    mutable std::shared_ptr<Mesh> m_placedMesh;  // the mesh of m_placed; held, so that no new mesh can get its address
    mutable std::unique_ptr<PlacedMesh> m_placed;
};

}  // namespace engine
