#pragma once

#include <glm/mat4x4.hpp>
#include <optional>
#include <vector>

#include "engine/draw/camera.h"
#include "engine/draw/camera_view.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/draw/meshes/scene_light.h"
#include "engine/draw/pictures/atlas.h"
#include "engine/draw/pictures/shape.h"

namespace engine {

class DrawList;
class Mesh;

// A mesh as it stands in the world: moved, lit, and with its shadows. It is worked out anew only when one of these changes, and what
// faces the eye only when the eye has moved: while the board rests, a frame has little more to do than to copy the triangles.
class PlacedMesh {
public:
    struct Placing {
        const Mesh* mesh = nullptr;
        int meshVersion = 0;
        glm::mat4 matrix{1};
        SceneLight light;
        MeshShadow shadow = MeshShadow::None;
        float groundHeight = 0;
        float shadowStrength = 1;

        friend bool operator==(const Placing&, const Placing&) = default;
    };
    struct Look {
        Colour colour;
        bool isLit = true;
        bool isAdditive = false;
        float gloss = 0;
        AtlasPicture picture;
        glm::vec4 pictureArea{1, 1, 0, 0};

        friend bool operator==(const Look&, const Look&) = default;
    };

    void Place(const Placing& placing);
    // The box round the mesh and its shadows.
    const Bounds& GetBounds() const { return m_bounds; }

    void DrawShadows(DrawList& list, const CameraView& view) const;
    // Prepare, DrawFaces and DrawSeams are called in each frame, in this order.
    void Prepare(const Look& look, const CameraView& view);
    void DrawFaces(DrawList& list) const;
    void DrawSeams(DrawList& list);

private:
    struct Range {
        std::size_t begin = 0, end = 0;
        int Count() const { return static_cast<int>(end - begin); }
    };
    struct Piece {
        Range vertices, triangles, shadowVertices;
        Bounds bounds;
        bool isGlowing = false;
        int seenTriangles = 0;
    };

    void AddShadow(Piece& piece);
    void Paint(const CameraView& view);
    int MarkSeenTriangles(const Piece& piece, const CameraView& view);
    void FindSeams(const CameraView& view);
    void AddSeam(const CameraView& view, const Vertex& from, const Vertex& to, const glm::vec3& outwards, float lift);

    Placing m_placing;
    std::optional<Look> m_look;        // the look for which the vertices were last coloured; none before that
    std::optional<CameraView> m_view;  // the view for which the triangles are picked
    Bounds m_bounds;
    std::vector<Piece> m_pieces;
    std::vector<Vertex> m_vertices;
    std::vector<std::uint8_t> m_sidesPassed;  // for each vertex the sides of the view that it lies beyond, a bit each
    std::vector<glm::vec4> m_planes;          // the plane of each triangle
    std::vector<std::uint8_t> m_isSeen;
    std::vector<Vertex> m_shadowVertices;
    bool m_hasSeams = false;
    std::vector<Vertex> m_seams;  // four corners for each seam
};

}  // namespace engine
