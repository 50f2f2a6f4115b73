/*
 * Makes meshes, joins them and finds their edges for drawing. Edges does its search on demand and
 * remembers how many triangles it has covered, while RecalculateBounds throws the result away and
 * raises the version. Append copies a mesh together with its finished edges, so many copies cost
 * one search. Scenery uses this to build one large mesh from groups of placed copies.
 */
#include "engine/draw/meshes/mesh.h"

#include <array>
#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/assets/asset_reader.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace engine {

static const Registered<Scenery> s_scenery;

void Mesh::RecalculateBounds() {
    m_bounds = vertices.empty() ? Bounds{} : Bounds{vertices[0], vertices[0]};
    for (const glm::vec3& vertex : vertices) m_bounds.Add(vertex);
    ++m_version;
    // Edges compares only the number of triangles, so moved vertices or a swapped triangle go
    // unnoticed until this is called.
    m_edges.clear();
    m_trianglesWithEdges = 0;
}

void Mesh::RecalculateNormals() {
    normals.assign(vertices.size(), glm::vec3(0));
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const auto corner = [&](std::size_t number) { return static_cast<std::size_t>(triangles[i + number]); };
        const glm::vec3& first = vertices[corner(0)];
        // Not normalized yet: the length grows with the area, so large faces count for more at
        // shared vertices.
        const glm::vec3 across = glm::cross(vertices[corner(1)] - first, vertices[corner(2)] - first);
        for (std::size_t number = 0; number < 3; ++number) normals[corner(number)] += across;
    }
    for (glm::vec3& normal : normals) {
        if (glm::length(normal) > 0) normal = glm::normalize(normal);
    }
}

void Mesh::Clear() {
    vertices.clear();
    normals.clear();
    uvs.clear();
    colours.clear();
    triangles.clear();
    pieces.clear();
    // An empty mesh goes through the same steps, so the version rises and the old edges go too.
    RecalculateBounds();
}

const std::vector<Mesh::Edge>& Mesh::Edges() const {
    const int count = triangles.Count() / 3;
    if (m_trianglesWithEdges == count || normals.empty()) return m_edges;
    if (pieces.empty()) FindEdges(0, count);
    // Each search starts where the one before ended: pieces that end at triangles 10 and 25 cover
    // 0 to 9 and 10 to 24. So pieces have to stand in the order of their ends. Faces of different
    // pieces are not paired, and an edge between them counts as open in both.
    for (const Piece& piece : pieces) FindEdges(m_trianglesWithEdges, piece.triangleEnd);
    return m_edges;
}

void Mesh::FindEdges(int firstTriangle, int triangleEnd) const {
    const auto at = [](const auto& list, int index) { return list[static_cast<std::size_t>(index)]; };
    // An edge with one of its faces. Faces that meet at an angle don't share vertices, so equal edges are found by the places of
    // their ends.
    struct Found {
        std::array<float, 6> ends;
        Edge::Side side;
    };
    std::vector<Found> found;
    for (int corner = 3 * firstTriangle; corner < 3 * triangleEnd; ++corner) {
        // The third corner leads back to the first: corner 5 belongs to triangle 1 and goes to
        // corner 3.
        const Edge::Side side{corner / 3, at(triangles, corner), at(triangles, corner % 3 == 2 ? corner - 2 : corner + 1)};
        const glm::vec3 a = at(vertices, side.from), b = at(vertices, side.to);
        // Of the two ways to write the ends, the smaller is kept, so both faces get equal numbers
        // whichever way they run. The side itself keeps its direction.
        found.push_back({std::min(std::array{a.x, a.y, a.z, b.x, b.y, b.z}, std::array{b.x, b.y, b.z, a.x, a.y, a.z}), side});
    }
    // Equal edges become neighbours, so one pass over the list can pair them.
    std::sort(found.begin(), found.end(), [](const Found& a, const Found& b) { return a.ends < b.ends; });

    const auto facing = [&](const Edge::Side& side) {
        const auto corner = [&](int number) { return at(vertices, at(triangles, 3 * side.triangle + number)); };
        // Taken from the corners, as the vertex normals may be rounded and wouldn't show whether
        // two faces are level.
        return glm::normalize(glm::cross(corner(1) - corner(0), corner(2) - corner(0)));
    };
    // As angles, k_level is about 2.6 degrees between faces and k_creased about 37 degrees between
    // normals. The last is a difference in a single colour channel.
    constexpr float k_level = 0.999f, k_creased = 0.8f, k_otherColour = 0.06f;
    const auto edgesBefore = static_cast<std::ptrdiff_t>(m_edges.size());
    for (std::size_t i = 0; i < found.size(); ++i) {
        // Counts as a crease with one side until a second face is found.
        Edge edge{{found[i].side}, glm::distance(at(vertices, found[i].side.from), at(vertices, found[i].side.to)), true};
        if (i + 1 < found.size() && found[i + 1].ends == found[i].ends) {
            // Takes the partner out of the loop as well. If three faces share an edge, the third
            // becomes an open edge of its own.
            edge.sides[1] = found[++i].side;
            // Faces that wind the same way run against each other here, so the end of one side
            // lies where the other begins. Normals and colours are thus compared at the same
            // place.
            const int here = edge.sides[0].from, there = edge.sides[1].to;
            const Colour a = colours.empty() ? Colour{} : at(colours, here), b = colours.empty() ? Colour{} : at(colours, there);
            edge.isCrease = glm::dot(at(normals, here), at(normals, there)) < k_creased ||
                            std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}) > k_otherColour;
            // Level faces of the same colour need no edge, such as the two halves of a square. On
            // a ball the normals agree but the faces bend, so the edge stays without being a
            // crease.
            if (!edge.isCrease && glm::dot(facing(edge.sides[0]), facing(edge.sides[1])) > k_level) continue;
        }
        m_edges.push_back(edge);
    }
    // Longest first, but only within this search; the edges of earlier pieces keep their places.
    std::sort(m_edges.begin() + edgesBefore, m_edges.end(), [](const Edge& a, const Edge& b) { return a.length > b.length; });
    m_trianglesWithEdges = triangleEnd;
}

// Adds a moved copy of another mesh, which must have a normal and a colour for each vertex; uvs
// are not taken over. The place may turn, move and scale, but evenly in all directions, because
// one factor serves for normals and edge lengths.
void Mesh::Append(const Mesh& other, const glm::mat4& place) {
    const int firstVertex = vertices.Count(), firstTriangle = triangles.Count() / 3;
    const float scale = glm::length(glm::vec3(place[0]));
    // The first copy sets the bounds, so that they don't also include whatever an empty mesh had.
    if (vertices.empty()) m_bounds = other.m_bounds.Moved(place);
    for (std::size_t i = 0; i < other.vertices.size(); ++i) {
        vertices.Add(glm::vec3(place * glm::vec4(other.vertices[i], 1)));
        normals.Add(glm::mat3(place) * other.normals[i] / scale);
        colours.Add(other.colours[i]);
        m_bounds.Add(vertices.back());
    }
    for (const int corner : other.triangles) triangles.Add(firstVertex + corner);
    // Ends count from the start of the whole mesh: after 100 vertices, a piece that ended at 24
    // ends at 124.
    for (const Piece& piece : other.pieces) pieces.Add({piece.kind, firstVertex + piece.vertexEnd, firstTriangle + piece.triangleEnd});
    for (Edge edge : other.Edges()) {
        edge.length *= scale;
        for (Edge::Side& side : edge.sides) {
            // A negative triangle marks an open edge's missing side and must not be shifted, or it
            // would look like a real one.
            if (side.triangle >= 0) side = {firstTriangle + side.triangle, firstVertex + side.from, firstVertex + side.to};
        }
        m_edges.push_back(edge);
    }
    // Marks the new triangles as searched, otherwise Edges would look through them again.
    m_trianglesWithEdges = triangles.Count() / 3;
    ++m_version;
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
            // Right changes sign with the side, so right × up is the outward normal and one corner
            // order serves all six.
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

// Makes a ball that is cut in half, with the halves pulled apart by the gap: a sphere or a capsule.
static std::shared_ptr<Mesh> RoundMesh(float gap) {
    constexpr int k_sectors = 24, k_rows = 6;  // the number of faces round the ball, and from its middle to a pole
    auto mesh = std::make_shared<Mesh>();
    int ring = 0;
    for (const int half : {-1, 1}) {
        for (int row = 0; row <= k_rows; ++row, ++ring) {
            // The lower half climbs from -90 degrees to 0, the upper from 0 to 90, which makes 14
            // rings with the middle one doubled.
            const float up = glm::half_pi<float>() * static_cast<float>(half < 0 ? row - k_rows : row) / k_rows;
            // Without a gap the two middle rings coincide and get no faces between them. With a
            // gap, these faces are the straight wall of the capsule.
            const bool isPole = row == (half < 0 ? 0 : k_rows), isMiddleOfBall = half > 0 && row == 0 && gap == 0;
            for (int sector = 0; sector <= k_sectors; ++sector) {
                // The last corner of a ring repeats the first. The remainder gives both exactly
                // the same angle, as FindEdges only pairs places that are equal to the last bit.
                const float round = glm::two_pi<float>() * static_cast<float>(sector % k_sectors) / k_sectors;
                mesh->normals.push_back({std::cos(up) * std::cos(round), std::sin(up), std::cos(up) * std::sin(round)});
                mesh->vertices.push_back(mesh->normals.back() * 0.5f + glm::vec3(0, static_cast<float>(half) * gap / 2, 0));
                const int here = mesh->vertices.Count() - 1, below = here - k_sectors - 1;
                if (ring == 0 || isMiddleOfBall || sector == k_sectors) continue;
                // At a pole the corners of a ring fall together, so one of the two triangles would
                // have no area and is left out. A sphere gets 528 triangles.
                if (ring > 1) mesh->triangles.insert(mesh->triangles.end(), {below, here, below + 1});
                if (!isPole) mesh->triangles.insert(mesh->triangles.end(), {here, here + 1, below + 1});
            }
        }
    }
    mesh->RecalculateBounds();
    return mesh;
}

std::shared_ptr<Mesh> Mesh::Sphere() { return RoundMesh(0); }
// The halves of radius 0.5 move apart by 1, so the capsule is 1 wide and 2 high.
std::shared_ptr<Mesh> Mesh::Capsule() { return RoundMesh(1); }

void Scenery::Group::Describe(Fields& f) { f("Mesh", mesh)("Places", places); }
void Scenery::Describe(Fields& f) { f("Groups", m_groups); }

void Scenery::Read(const Value& data, AssetReader& reader) {
    Mesh::Read(data, reader);
    for (const Group& group : m_groups) {
        for (const List<float>& place : group.places) {
            // A bad entry is reported and skipped while the rest are still added. The scale must
            // be above 0 because Append divides by it.
            if (!group.mesh || place.size() != 5 || place[4] <= 0) {
                reader.AddProblem("a copy needs a mesh, and x, y, z, degrees and a scale");
                continue;
            }
            const glm::mat4 moved = glm::translate(glm::mat4(1), {place[0], place[1], place[2]});
            // A vertex is scaled first, then turned about y, then moved. With 10, 0, 5, 90, 2 the
            // corner 1, 0, 0 goes to 2, 0, 0, then 0, 0, -2, and ends at 10, 0, 3.
            Append(*group.mesh, glm::scale(glm::rotate(moved, glm::radians(place[3]), {0, 1, 0}), glm::vec3(place[4])));
        }
    }
}

}  // namespace engine
