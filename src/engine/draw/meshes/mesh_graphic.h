#pragma once

#include "engine/base/list.h"
#include "engine/draw/graphic.h"

namespace engine {

class Mesh;

// A widget that draws triangles made by the game, such as the copy of a trail. The picture is the material's.
class MeshGraphic : public Graphic {
public:
    // Sets the triangles, in the space of the object; none clears the widget. Set the mesh again after changing it.
    void SetMesh(std::shared_ptr<Mesh> mesh);

protected:
    void Build(Shape& shape, const Rect& rect, float pixelsPerUnit) override;

private:
    std::shared_ptr<Mesh> m_mesh;
};

}  // namespace engine
