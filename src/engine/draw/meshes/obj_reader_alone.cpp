/*
 * Turns the text of an .obj file into a mesh. AddPiece appends one object at a time to the shared
 * lists and closes it with a piece that records where they then end, so the order of the objects
 * is the order of the pieces. ReadObj afterwards drops or replaces the lists that came out
 * incomplete, and works out the bounds last.
 */
#include <algorithm>
#include <map>
#include <tiny_obj_loader.h>
#include <tuple>

#include "engine/base/log.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/obj_reader.h"

namespace engine {

namespace {

template <int k_count>
glm::vec<k_count, float> Item(const std::vector<float>& numbers, int index) {
    // Only whole items count: seven numbers hold two items of three, so index 2 throws, as does a
    // negative index.
    if (index < 0 || static_cast<std::size_t>(index) >= numbers.size() / k_count) throw Error("A face has a corner that isn't there");
    glm::vec<k_count, float> item;
    std::copy_n(numbers.begin() + std::ptrdiff_t{index} * k_count, k_count, &item.x);
    return item;
}

// Reads a direction or place. The z axis of .obj files points the other way.
glm::vec3 Direction(const std::vector<float>& numbers, int index) { return Item<3>(numbers, index) * glm::vec3(1, 1, -1); }

Mesh::Piece::Kind KindOf(const std::string& name) {
    if (name == "flat") return Mesh::Piece::Kind::Flat;
    return name == "glow" ? Mesh::Piece::Kind::Glow : Mesh::Piece::Kind::Body;
}

void AddPiece(Mesh& mesh, const tinyobj::attrib_t& lists, const tinyobj::shape_t& shape) {
    std::map<std::tuple<int, int, int, long>, int> known;  // the vertices made so far, by the corners that faces share
    auto corner = shape.mesh.indices.begin();
    for (std::size_t face = 0; face < shape.mesh.num_face_vertices.size(); ++face) {
        const long group = shape.mesh.smoothing_group_ids[face];
        // A face outside any smoothing group gets a key of its own, so it shares no corners with
        // other faces and keeps hard edges. Face 0 gets key 0, which no group can have here.
        const long sharedBy = group != 0 ? group : -static_cast<long>(face);
        List<int> corners;
        for (const auto end = corner + shape.mesh.num_face_vertices[face]; corner != end; ++corner) {
            // The map starts empty for each object, so no vertex belongs to two pieces. The count
            // is the index that a new vertex is about to get.
            const auto [place, isNew] =
                known.try_emplace({corner->vertex_index, corner->texcoord_index, corner->normal_index, sharedBy}, mesh.vertices.Count());
            corners.Add(place->second);
            if (!isNew) continue;
            const glm::vec3 colour = Item<3>(lists.colors, corner->vertex_index);
            mesh.vertices.Add(Direction(lists.vertices, corner->vertex_index));
            mesh.colours.Add({colour.r, colour.g, colour.b, 1});
            if (corner->texcoord_index >= 0) mesh.uvs.Add(Item<2>(lists.texcoords, corner->texcoord_index));
            if (corner->normal_index >= 0) mesh.normals.Add(Direction(lists.normals, corner->normal_index));
        }
        // Mirroring z turns faces inside out, hence the swapped corners: 0 1 2 3 becomes 0 2 1 and
        // 0 3 2.
        for (std::size_t i = 2; i < corners.size(); ++i)
            mesh.triangles.insert(mesh.triangles.end(), {corners[0], corners[i], corners[i - 1]});
    }
    mesh.pieces.Add({KindOf(shape.name), mesh.vertices.Count(), mesh.triangles.Count() / 3});
}

}  // namespace

std::shared_ptr<Mesh> ReadObj(const std::string& text) {
    tinyobj::ObjReaderConfig config;
    config.triangulate = false;  // the library's triangles of a flat face would share no corners
    tinyobj::ObjReader reader;
    if (!reader.ParseFromString(text, "", config)) throw Error("This is no mesh: " + reader.Error());
    auto mesh = std::make_shared<Mesh>();
    for (const tinyobj::shape_t& shape : reader.GetShapes()) AddPiece(*mesh, reader.GetAttrib(), shape);
    if (mesh->triangles.empty()) throw Error("The mesh has no faces");
    // One corner without a uv leaves this list shorter than the vertices, and its indices no
    // longer match.
    if (mesh->uvs.size() != mesh->vertices.size()) mesh->uvs.clear();
    if (mesh->normals.size() != mesh->vertices.size()) mesh->RecalculateNormals();
    mesh->RecalculateBounds();
    return mesh;
}

}  // namespace engine
