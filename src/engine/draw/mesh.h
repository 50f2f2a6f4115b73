#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/base/colour.h"
#include "engine/base/list.h"
#include "engine/draw/camera.h"

namespace engine {

// A body in space made of triangles that are seen from both sides. Loaded from an .obj file, or filled at run time.
class Mesh : public Asset {
public:
    List<glm::vec3> vertices;
    List<glm::vec3> normals;  // as many as vertices, or none: then it isn't lit
    List<glm::vec2> uvs;      // as many as vertices, or none
    List<Colour> colours;     // as many as vertices, or none
    List<int> triangles;      // three vertices each

    // After vertices were changed.
    void RecalculateBounds();
    void RecalculateNormals();
    const Bounds& GetBounds() const { return m_bounds; }
    void Clear();

    // Shapes one unit wide round the origin.
    static std::shared_ptr<Mesh> Cube();
    static std::shared_ptr<Mesh> Quad();
    static std::shared_ptr<Mesh> ReadObj(std::string_view text);

private:
    Bounds m_bounds;
};

}  // namespace engine
