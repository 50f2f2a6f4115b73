#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <string_view>
#include <vector>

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

    // After vertices or triangles were changed.
    void RecalculateBounds();
    void RecalculateNormals();
    const Bounds& GetBounds() const { return m_bounds; }
    void Clear();

    // Where two faces meet at an angle, or a face ends.
    struct Edge {
        int from, to, across;  // corners of the face: the edge's two, and the one away from it
        glm::vec3 normal;
        glm::vec3 other{0};  // the normal of the face beyond it, 0 where there is none
    };
    const std::vector<Edge>& Edges() const;

    // Shapes one unit wide round the origin.
    static std::shared_ptr<Mesh> Cube();
    static std::shared_ptr<Mesh> Quad();
    static std::shared_ptr<Mesh> ReadObj(std::string_view text);

private:
    Bounds m_bounds;
    mutable std::vector<Edge> m_edges;
    mutable bool m_hasEdges = false;
};

}  // namespace engine
