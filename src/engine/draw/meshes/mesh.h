#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/base/colour.h"
#include "engine/base/list.h"
#include "engine/draw/camera.h"

namespace engine {

// A body in space made of triangles, which run clockwise when seen from outside. Loaded from an .obj file, or filled at
// run time.
class Mesh : public Asset {
public:
    List<glm::vec3> vertices;
    List<glm::vec3> normals;  // as many as vertices, or none: then the mesh is a sheet, unlit and seen from both sides
    List<glm::vec2> uvs;      // as many as vertices, or none
    List<Colour> colours;     // as many as vertices, or none
    List<int> triangles;      // three vertices each

    // One of the things that a mesh shows. Each can be out of view by itself, and has a shadow of its own.
    struct Piece {
        enum class Kind {
            Body,
            Flat,  // casts no shadow
            Glow   // casts no shadow, and shines whatever the light
        };
        Kind kind = Kind::Body;
        int vertexEnd = 0, triangleEnd = 0;  // where the piece ends in the mesh's lists; it begins where the piece before it ends
    };
    List<Piece> pieces;  // when there are none, the whole mesh is one body

    // To be called after vertices or triangles were changed.
    void RecalculateBounds();
    void RecalculateNormals();
    const Bounds& GetBounds() const { return m_bounds; }
    // A number that rises with each change.
    int Version() const { return m_version; }
    void Clear();

    // A line where two triangles meet at an angle or in different colours, or where one ends. The edges are sorted by piece, and there the
    // longest first.
    struct Edge {
        struct Side {
            int triangle = -1;  // -1 where the edge is open: it has no triangle on this side
            int from = 0, to = 0;
        };
        Side sides[2];
        float length = 0;
        bool isCrease = false;  // a crease also shows inside the outline, any other edge only as a part of it
    };
    const std::vector<Edge>& Edges() const;

    // These make shapes one unit wide round the origin.
    static std::shared_ptr<Mesh> Cube();
    static std::shared_ptr<Mesh> Quad();
    static std::shared_ptr<Mesh> Sphere();
    // A rod with round ends, two units tall.
    static std::shared_ptr<Mesh> Capsule();

protected:
    // Adds a copy of another lit and coloured mesh, which may be moved, turned and evenly scaled.
    void Append(const Mesh& other, const glm::mat4& place);

private:
    void FindEdges(int firstTriangle, int triangleEnd) const;

    Bounds m_bounds;
    int m_version = 0;
    mutable std::vector<Edge> m_edges;
    mutable int m_trianglesWithEdges = 0;
};

// A mesh made of copies of others, for the many things of a landscape that never move:
//
//     {"Type": "Scenery", "Data": {"Groups": [{"Mesh": "Trees/Fir", "Places": [[x, y, z, degrees round y, scale], …]}]}}
class Scenery : public Mesh {
public:
    void Describe(Fields& f) override;
    void Read(const Value& data, AssetReader& reader) override;

private:
    struct Group {
        Shared<Mesh> mesh;
        List<List<float>> places;

        void Describe(Fields& f);
    };

    List<Group> m_groups;
};

}  // namespace engine
