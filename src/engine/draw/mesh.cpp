/*
 * Builds triangle meshes and derives what drawing needs from them: bounds, normals and the edges
 * where faces bend or end. The lists are public, so whoever changes them has to call
 * RecalculateBounds afterwards, which also drops the edges kept from before. Edges searches at the
 * first request and then returns the kept list. ReadObj makes normals itself when the text doesn't
 * give one for each vertex.
 */
#include "engine/draw/mesh.h"

#include <cstdlib>
#include <map>
#include <sstream>
#include <tuple>

#include "engine/base/log.h"

namespace engine {

void Mesh::RecalculateBounds() {
    // Starting at the first vertex keeps the box to the mesh's own places, wherever they lie.
    m_bounds = vertices.empty() ? Bounds{} : Bounds{vertices[0], vertices[0]};
    for (const glm::vec3& vertex : vertices) m_bounds.Add(vertex);
    // Edges reads the normals as well, so new normals also need this call before Edges notices
    // them.
    m_hasEdges = false;
}

void Mesh::RecalculateNormals() {
    normals.assign(vertices.size(), glm::vec3(0));
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const auto corner = [&](std::size_t number) { return static_cast<std::size_t>(triangles[i + number]); };
        const glm::vec3& first = vertices[corner(0)];
        // The length of the cross product is twice the triangle's area, so at a shared vertex
        // large faces weigh more than small ones. A vertex that belongs to one face gets just that
        // face's direction.
        const glm::vec3 across = glm::cross(vertices[corner(1)] - first, vertices[corner(2)] - first);
        for (std::size_t number = 0; number < 3; ++number) normals[corner(number)] += across;
    }
    for (glm::vec3& normal : normals) {
        // A vertex without a face, or with faces of no area, keeps a zero normal; normalizing it
        // would divide by zero.
        if (glm::length(normal) > 0) normal = glm::normalize(normal);
    }
}

void Mesh::Clear() {
    vertices.clear();
    normals.clear();
    uvs.clear();
    colours.clear();
    triangles.clear();
    m_bounds = {};
    m_hasEdges = false;
}

// Gathers the sides of the triangles by the places of their ends, then keeps those that are open
// or bent. A cube has 36 sides: its 6 flat diagonals drop out, and each of its 12 real edges is
// listed twice, once for each face, which makes 24 entries.
const std::vector<Mesh::Edge>& Mesh::Edges() const {
    if (m_hasEdges) return m_edges;
    m_hasEdges = true;
    m_edges.clear();
    if (normals.empty()) return m_edges;
    const auto less = [](const glm::vec3& a, const glm::vec3& b) { return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z); };
    // Faces have corners of their own where they meet at an angle: places tell which edges are the same.
    const auto sameEdge = [&](const std::pair<glm::vec3, glm::vec3>& a, const std::pair<glm::vec3, glm::vec3>& b) {
        return less(a.first, b.first) || (!less(b.first, a.first) && less(a.second, b.second));
    };
    std::map<std::pair<glm::vec3, glm::vec3>, std::vector<Edge>, decltype(sameEdge)> found(sameEdge);
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        for (std::size_t side = 0; side < 3; ++side) {
            const int from = triangles[i + side], to = triangles[i + (side + 1) % 3], across = triangles[i + (side + 2) % 3];
            const auto normal = [&](int corner) { return normals[static_cast<std::size_t>(corner)]; };
            glm::vec3 a = vertices[static_cast<std::size_t>(from)], b = vertices[static_cast<std::size_t>(to)];
            // Neighbouring faces run along a common edge in opposite directions. Ordering the ends
            // gives both the same key, while from and to keep the direction of the face.
            if (less(b, a)) std::swap(a, b);
            found[{a, b}].push_back({from, to, across, glm::normalize(normal(from) + normal(to) + normal(across))});
        }
    }
    // A dot product of 0.999 is an angle of about 2.6 degrees; faces that bend less count as one
    // plane.
    constexpr float k_flat = 0.999f;
    for (auto& [places, edges] : found) {
        // Only a pair has a clear face beyond the edge. Where one face or more than two meet, each
        // is listed with other left at 0.
        const bool isShared = edges.size() == 2;
        if (isShared && glm::dot(edges[0].normal, edges[1].normal) > k_flat) continue;
        for (std::size_t i = 0; i < edges.size(); ++i) {
            if (isShared) edges[i].other = edges[1 - i].normal;
            m_edges.push_back(edges[i]);
        }
    }
    return m_edges;
}

std::shared_ptr<Mesh> Mesh::Quad() {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-0.5f, -0.5f, 0}, {0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}};
    mesh->normals = List<glm::vec3>(4, {0, 0, -1});
    mesh->uvs = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    mesh->triangles = {0, 2, 1, 2, 3, 1};
    mesh->RecalculateBounds();
    return mesh;
}

std::shared_ptr<Mesh> Mesh::Cube() {
    auto cube = std::make_shared<Mesh>();
    const std::shared_ptr<Mesh> side = Quad();
    for (int axis = 0; axis < 3; ++axis) {
        for (const float facing : {-1.f, 1.f}) {
            glm::vec3 normal(0), right(0), up(0);
            normal[axis] = facing;
            // Turning right along with facing keeps right × up equal to the normal, so the corner
            // order below suits all six sides. Each side has four vertices of its own, which keeps
            // the normals flat at the cube's edges.
            right[(axis + 1) % 3] = facing;
            up[(axis + 2) % 3] = 1;
            const int first = cube->vertices.Count();
            for (const glm::vec3& corner : side->vertices) cube->vertices.Add(normal * 0.5f + right * corner.x + up * corner.y);
            cube->normals.insert(cube->normals.end(), 4, normal);
            cube->uvs.insert(cube->uvs.end(), side->uvs.begin(), side->uvs.end());
            for (const int corner : {0, 1, 2, 2, 1, 3}) cube->triangles.Add(first + corner);
        }
    }
    cube->RecalculateBounds();
    return cube;
}

std::shared_ptr<Mesh> Mesh::ReadObj(std::string_view text) {
    auto mesh = std::make_shared<Mesh>();
    List<glm::vec3> positions, normals;
    List<glm::vec2> uvs;
    std::map<std::string, int> known;  // corners that several faces share
    // "position/uv/normal", counted from 1, or from the end when negative.
    const auto addCorner = [&](const std::string& corner) {
        // The count is taken before the vertex is added, so it is the index that the new vertex
        // will get.
        const auto [place, isNew] = known.try_emplace(corner, mesh->vertices.Count());
        if (!isNew) return place->second;
        int numbers[3] = {0, 0, 0};
        std::size_t begin = 0;
        for (int& number : numbers) {
            if (begin < corner.size()) number = std::atoi(corner.c_str() + begin);
            // Moves past the next slash, or to the end of the text if there is none. "7//3" gives
            // 7, then 0 for the empty part, then 3; a zero uv or normal counts as not given.
            begin = std::min(corner.find('/', begin), corner.size() - 1) + 1;
        }
        const auto pick = [](const auto& list, int number) {
            return list[static_cast<std::size_t>(number < 0 ? list.Count() + number : number - 1)];
        };
        glm::vec3 position = pick(positions, numbers[0]);
        mesh->vertices.Add({position.x, position.y, -position.z});  // the files' z points the other way
        if (numbers[1]) mesh->uvs.Add(pick(uvs, numbers[1]));
        if (numbers[2]) mesh->normals.Add(pick(normals, numbers[2]) * glm::vec3(1, 1, -1));
        return place->second;
    };

    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string kind;
        words >> kind;
        glm::vec3 numbers(0);
        if (kind == "v" || kind == "vn" || kind == "vt") {
            words >> numbers.x >> numbers.y;
            if (kind != "vt") words >> numbers.z;
            if (kind == "v") positions.Add(numbers);
            if (kind == "vn") normals.Add(numbers);
            if (kind == "vt") uvs.Add(glm::vec2(numbers));
        } else if (kind == "f") {
            List<int> corners;
            for (std::string corner; words >> corner;) corners.Add(addCorner(corner));
            for (std::size_t i = 2; i < corners.size(); ++i) {
                // Cuts the face into a fan round its first corner: a b c d becomes a c b and a d
                // c. The order is reversed because turning z round also turns round the side from
                // which corners run clockwise.
                for (const int corner : {corners[0], corners[i], corners[i - 1]}) mesh->triangles.Add(corner);
            }
        }
    }
    if (mesh->triangles.empty()) throw Error("The mesh has no faces");
    // Corners without a uv add none, so with a shorter list the later entries would belong to the
    // wrong vertices. Normals are judged the same way, but made anew.
    if (mesh->uvs.size() != mesh->vertices.size()) mesh->uvs.clear();
    if (mesh->normals.size() != mesh->vertices.size()) mesh->RecalculateNormals();
    mesh->RecalculateBounds();
    return mesh;
}

}  // namespace engine
