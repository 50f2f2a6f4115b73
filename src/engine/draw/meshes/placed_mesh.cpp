/*
 * Turns a mesh at one place in the world into vertices, shadows and seams for the draw list, and
 * keeps them until something they depend on changes. Place works out positions, planes, bounds and
 * shadows, and forgets the look and the view. Prepare must follow it before faces or seams are
 * drawn: it paints the vertices and marks the triangles in sight. Seams are found at the first
 * DrawSeams after a change, because they need both the painted colours and those marks.
 */
#include "engine/draw/meshes/placed_mesh.h"

#include <glm/gtc/constants.hpp>

#include "engine/draw/draw_list.h"
#include "engine/draw/meshes/mesh.h"

namespace engine {

namespace {

// A shadow is a polygon with so many corners, and a rim in which it runs out.
constexpr std::uint32_t k_shadowCorners = 10;
// Keeps the shadow out of the plane of the ground, where the two would flicker.
constexpr float k_shadowLift = 0.012f;
constexpr float k_smallestSoftShadow = 0.07f;  // of the view's height; smaller ones need no rim
// Seams soften the edges of faces, and cost more than the faces do. Edges shorter than these shares of the view's height get none,
// nor do creases between colours that are nearly alike. Glossy things are few and looked at closely, so their limit is lower.
constexpr float k_shortestSeam = 1.f / 66, k_shortestGlossySeam = 1.f / 400;
// In steps of a colour byte. The limit itself is still too little: 100 against 126 is no contrast,
// 100 against 127 is.
constexpr int k_leastContrast = 26;
constexpr float k_seamLift = 0.0002f;  // how far seams are moved towards the eye, as a share of the distance

// With the usual blending of premultiplied colours, an alpha of 0 leaves all of the background in
// place, so additive colours are simply added to it.
std::uint32_t Premultiplied(const glm::vec3& colour, float opacity, bool isAdditive = false) {
    return PackColour({colour.r * opacity, colour.g * opacity, colour.b * opacity, isAdditive ? 0 : opacity});
}

glm::vec3 Rgb(const Colour& colour) { return {colour.r, colour.g, colour.b}; }

bool IsContrast(std::uint32_t a, std::uint32_t b) {
    const auto differs = [&](int shift) {
        return std::abs(static_cast<int>(a >> shift & 0xFF) - static_cast<int>(b >> shift & 0xFF)) > k_leastContrast;
    };
    return differs(0) || differs(8) || differs(16);
}

// A highlight, and a brighter rim where the surface turns away.
float Shine(const glm::vec3& normal, const glm::vec3& toSun, const glm::vec3& toEye) {
    // The high power keeps the highlight small: a dot product of 0.9 leaves only about 0.05 of it.
    const float highlight = std::pow(std::max(glm::dot(normal, glm::normalize(toSun + toEye)), 0.f), 28.f);
    const float rim = 1 - std::abs(glm::dot(normal, toEye));
    // The rim is 0 where the surface faces the eye and 1 where it is seen edge-on. Its cube keeps
    // it narrow: halfway, at 0.5, it adds only 0.025. All three directions must have unit length.
    return 0.42f * highlight + 0.2f * rim * rim * rim;
}

}  // namespace

void PlacedMesh::Place(const Placing& placing) {
    if (placing == m_placing) return;
    m_placing = placing;
    // Colours and marks belong to the old placing. Without a look and a view, Prepare is bound to
    // make both anew.
    m_look.reset();
    m_view.reset();
    m_pieces.clear();
    m_shadowVertices.clear();
    // A mesh without triangles has the object's origin as its bounds.
    m_bounds = {glm::vec3(placing.matrix[3]), glm::vec3(placing.matrix[3])};
    if (!placing.mesh || placing.mesh->triangles.empty()) return;
    const Mesh& mesh = *placing.mesh;

    m_vertices.resize(mesh.vertices.size());
    for (std::size_t i = 0; i < m_vertices.size(); ++i) m_vertices[i].position = glm::vec3(placing.matrix * glm::vec4(mesh.vertices[i], 1));
    m_sidesPassed.resize(m_vertices.size());
    // A mirroring matrix, such as a scale of -1 along x, reverses the winding of the triangles.
    // The sign turns their normals outwards again.
    const float outwards = glm::determinant(glm::mat3(placing.matrix)) < 0 ? -1 : 1;
    m_planes.resize(mesh.triangles.size() / 3);
    m_isSeen.resize(m_planes.size());
    for (std::size_t i = 0; i < m_planes.size(); ++i) {
        const auto corner = [&](std::size_t number) {
            return m_vertices.at(static_cast<std::size_t>(mesh.triangles[3 * i + number])).position;
        };
        const glm::vec3 normal = glm::cross(corner(1) - corner(0), corner(2) - corner(0)) * outwards;
        // For a point p of the plane, dot(normal, p) + w is 0. The normal isn't of unit length, so
        // for other points the sum tells the side but not the distance.
        m_planes[i] = {normal, -glm::dot(normal, corner(0))};
    }

    const List<Mesh::Piece> whole{{.vertexEnd = mesh.vertices.Count(), .triangleEnd = mesh.triangles.Count() / 3}};
    Piece piece;
    for (const Mesh::Piece& from : mesh.pieces.empty() ? whole : mesh.pieces) {
        // The old value of piece is read before it is overwritten, which joins the ranges: ends of
        // 8 and 20 give 0 to 8 and 8 to 20. This has to come before the check for empty pieces.
        piece = {.vertices = {piece.vertices.end, static_cast<std::size_t>(from.vertexEnd)},
                 .triangles = {piece.triangles.end, static_cast<std::size_t>(from.triangleEnd)},
                 .isGlowing = from.kind == Mesh::Piece::Kind::Glow};
        if (piece.vertices.Count() == 0) continue;
        piece.bounds = {m_vertices[piece.vertices.begin].position, m_vertices[piece.vertices.begin].position};
        for (std::size_t i = piece.vertices.begin; i < piece.vertices.end; ++i) piece.bounds.Add(m_vertices[i].position);
        // Comes before the bounds are merged, since AddShadow widens those of the piece. The
        // shadow can thus keep a mesh in view whose body is out of it.
        if (placing.shadow != MeshShadow::None && placing.light.isOn && from.kind == Mesh::Piece::Kind::Body) AddShadow(piece);
        // The first piece replaces the origin, which may lie far from the mesh itself.
        if (m_pieces.empty()) m_bounds = piece.bounds;
        m_bounds.Add(piece.bounds.min);
        m_bounds.Add(piece.bounds.max);
        m_pieces.push_back(piece);
    }
}

// The outline of all that the sun throws on the ground: the farthest point in each direction. It grows paler
// with the height of what casts it.
void PlacedMesh::AddShadow(Piece& piece) {
    const SceneLight& light = m_placing.light;
    const float ground = m_placing.shadow == MeshShadow::AtFoot ? piece.bounds.min.y : m_placing.groundHeight;
    // How far a shadow moves sideways per unit of height: a direction of (0.6, -0.8, 0) gives 0.75
    // along x. The limit of 0.2 stops a low sun from stretching shadows without end.
    const glm::vec2 slant = glm::vec2(light.direction.x, light.direction.z) / std::max(-light.direction.y, 0.2f);
    struct Corner {
        glm::vec2 direction, place{0};
        float reach = -std::numeric_limits<float>::infinity();
        float height = 0;
    } corners[k_shadowCorners];
    for (std::uint32_t i = 0; i < k_shadowCorners; ++i) {
        // The directions begin at 10.8 degrees and go on in steps of 36. None of them runs along x
        // or z, where two corners of an upright box would be equally far.
        const float angle = glm::two_pi<float>() * (static_cast<float>(i) + 0.3f) / k_shadowCorners;
        corners[i].direction = {std::cos(angle), std::sin(angle)};
    }
    for (std::size_t i = piece.vertices.begin; i < piece.vertices.end; ++i) {
        const glm::vec3& point = m_vertices[i].position;
        // Points below the ground count as lying on it, and aren't shifted.
        const float height = std::max(point.y - ground, 0.f);
        const glm::vec2 place = glm::vec2(point.x, point.z) + slant * height;
        for (Corner& corner : corners) {
            const float reach = glm::dot(place, corner.direction);
            // The reach starts at minus infinity, so the first point always fills the corner. Of
            // equally far points the first stays.
            if (reach > corner.reach) corner = {corner.direction, place, reach, height};
        }
    }

    glm::vec2 middle(0);
    for (const Corner& corner : corners) middle += corner.place / static_cast<float>(k_shadowCorners);
    // Taller things get a wider rim: a top 2 above the ground gives 0.14, if that is no more than
    // a tenth of the piece's diagonal. The bounds don't hold the shadow yet.
    const float softness = std::min(0.06f + 0.04f * (piece.bounds.max.y - ground), glm::length(piece.bounds.Size()) * 0.1f);
    // Corners are stored in pairs, the inner one first and the outer one after it. DrawShadows
    // counts on that order.
    piece.shadowVertices = {m_shadowVertices.size(), m_shadowVertices.size() + 2 * k_shadowCorners};
    for (const Corner& corner : corners) {
        // A corner thrown from a height of 2 is divided by 1.7, and so has about 59 percent of the
        // full opacity.
        const float opacity = light.shadow.a * m_placing.shadowStrength / (1 + 0.35f * corner.height);
        const glm::vec2 inner = glm::mix(corner.place, middle, 0.08f), outer = corner.place + corner.direction * softness;
        m_shadowVertices.push_back({{inner.x, ground + k_shadowLift, inner.y}, {}, Premultiplied(Rgb(light.shadow), opacity)});
        m_shadowVertices.push_back({{outer.x, ground + k_shadowLift, outer.y}, {}, 0});
        // The last vertex is the outer corner, which reaches farther than the inner one.
        piece.bounds.Add(m_shadowVertices.back().position);
    }
}

void PlacedMesh::Paint(const CameraView& view) {
    const Mesh& mesh = *m_placing.mesh;
    const Look& look = *m_look;
    const SceneLight& light = m_placing.light;
    const glm::vec3 toSun = -glm::normalize(light.direction), ambient = Rgb(light.ambient) * light.ambientIntensity;
    const glm::vec3 sunlight = light.isOn ? Rgb(light.colour) : glm::vec3(0);
    const float gloss = light.isOn ? look.gloss : 0;
    // The inverse transpose keeps normals upright on their surface under uneven scales: with a
    // scale of 2 along x, (1, 1, 0) becomes (0.5, 1, 0).
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(m_placing.matrix)));
    for (const Piece& piece : m_pieces) {
        const bool isLit = look.isLit && !piece.isGlowing && !mesh.normals.empty();
        for (std::size_t i = piece.vertices.begin; i < piece.vertices.end; ++i) {
            Vertex& vertex = m_vertices[i];
            const Colour own = mesh.colours.empty() ? look.colour : look.colour * mesh.colours[i];
            glm::vec3 colour = Rgb(own);
            if (isLit) {
                const glm::vec3 turned = turn * mesh.normals[i];
                // A normal of length zero can't be normalised, so it counts as pointing up.
                const glm::vec3 normal = glm::dot(turned, turned) > 0 ? glm::normalize(turned) : glm::vec3(0, 1, 0);
                // The ambient light is full on surfaces that face up and falls to 0.94 on those
                // that face down.
                const float sky = 0.97f + 0.03f * normal.y;
                colour *= ambient * sky + sunlight * std::max(glm::dot(normal, toSun), 0.f);
                if (gloss > 0) colour += gloss * Shine(normal, toSun, glm::normalize(view.TowardsEye(vertex.position)));
            }
            vertex.colour = Premultiplied(glm::min(colour, 1.f), own.a, look.isAdditive);
            const glm::vec2 uv = mesh.uvs.empty() ? glm::vec2(0.5f) : mesh.uvs[i];
            // Scale first, then offset: a uv of 0.5 with scale 2 and offset 0.25 lands at 1.25.
            vertex.uv = look.picture.At(uv * glm::vec2(look.pictureArea) + glm::vec2(look.pictureArea.z, look.pictureArea.w));
        }
    }
}

void PlacedMesh::Prepare(const Look& look, const CameraView& view) {
    if (m_pieces.empty()) return;
    const bool hasMoved = m_view != view;
    // Highlights depend on where the eye is, so a glossy mesh is painted again with each new view.
    // A matt one keeps its colours while the camera moves.
    const bool looksDifferent = m_look != look || (look.gloss > 0 && hasMoved);
    if (looksDifferent) {
        m_look = look;
        Paint(view);
    }
    if (looksDifferent || hasMoved) m_hasSeams = false;
    if (!hasMoved) return;
    m_view = view;
    // A piece out of view gets a count of 0 but keeps its old marks, so the count must be checked
    // before the marks are read.
    for (Piece& piece : m_pieces) piece.seenTriangles = view.Contains(piece.bounds) ? MarkSeenTriangles(piece, view) : 0;
}

// Marks the triangles that the camera can see, and counts them. To hand one triangle less to the graphics library saves as much
// time as some dozen of these tests take.
int PlacedMesh::MarkSeenTriangles(const Piece& piece, const CameraView& view) {
    // When the whole piece is in view, no corner needs testing. The sides from an earlier view
    // stay in the list but aren't read.
    const bool isAtRim = !view.ContainsWhole(piece.bounds);
    for (std::size_t i = piece.vertices.begin; isAtRim && i < piece.vertices.end; ++i)
        m_sidesPassed[i] = view.SidesPassedBy(m_vertices[i].position);
    const bool isSheet = m_placing.mesh->normals.empty();
    const int* corners = m_placing.mesh->triangles.data();
    const std::uint8_t* passed = m_sidesPassed.data();
    int seen = 0;
    for (std::size_t i = piece.triangles.begin; i < piece.triangles.end; ++i) {
        // Drops a triangle only when its three corners share a bit: 1, 3 and 1 do, while 1, 2 and
        // 1 don't, so that one stays.
        const bool isBeside = isAtRim && (passed[corners[3 * i]] & passed[corners[3 * i + 1]] & passed[corners[3 * i + 2]]);
        seen += m_isSeen[i] = !isBeside && (isSheet || view.IsBefore(m_planes[i]));
    }
    return seen;
}

void PlacedMesh::DrawFaces(DrawList& list) const {
    for (const Piece& piece : m_pieces) {
        if (piece.seenTriangles == 0) continue;
        // The loop below writes exactly this many indices, because the count and the marks come
        // from the same run of MarkSeenTriangles.
        const DrawList::Room room = list.Reserve(piece.vertices.Count(), 3 * piece.seenTriangles, m_look->picture.page);
        std::copy_n(&m_vertices[piece.vertices.begin], piece.vertices.Count(), room.vertices);
        // May wrap below zero, which the later addition undoes: with a first vertex of 10 and a
        // piece that begins at 50, corner 52 becomes 12.
        const std::uint32_t shift = room.firstVertex - static_cast<std::uint32_t>(piece.vertices.begin);
        const int* corners = m_placing.mesh->triangles.data();
        std::uint32_t* index = room.indices;
        for (std::size_t i = piece.triangles.begin; i < piece.triangles.end; ++i) {
            if (!m_isSeen[i]) continue;
            for (std::size_t corner = 0; corner < 3; ++corner) *index++ = static_cast<std::uint32_t>(corners[3 * i + corner]) + shift;
        }
    }
}

void PlacedMesh::DrawShadows(DrawList& list, const CameraView& view) const {
    for (const Piece& piece : m_pieces) {
        if (piece.shadowVertices.Count() == 0 || !view.Contains(piece.bounds)) continue;
        const Vertex* corners = &m_shadowVertices[piece.shadowVertices.begin];
        const float width = glm::length(piece.bounds.Size()) / view.PixelWidth(corners->position);
        const bool hasRim = width > k_smallestSoftShadow * view.HeightInPixels();
        // The inside takes 8 triangles and the rim 20 more, so there are 24 indices without the
        // rim and 84 with it.
        const DrawList::Room room = list.Reserve(2 * k_shadowCorners, 3 * ((hasRim ? 3 : 1) * k_shadowCorners - 2), Atlas::k_whitePage);
        std::copy_n(corners, 2 * k_shadowCorners, room.vertices);
        std::uint32_t* index = room.indices;
        for (std::uint32_t i = 0; i < k_shadowCorners; ++i) {
            const std::uint32_t here = room.firstVertex + 2 * i, next = room.firstVertex + 2 * ((i + 1) % k_shadowCorners);
            if (hasRim) index = std::ranges::copy(std::array{here, here + 1, next, next, here + 1, next + 1}, index).out;
            // The inside is a fan round the first inner corner. The first and last steps are
            // skipped, as their triangles would have that corner twice.
            if (i > 0 && i + 1 < k_shadowCorners) index = std::ranges::copy(std::array{room.firstVertex, here, next}, index).out;
        }
    }
}

void PlacedMesh::DrawSeams(DrawList& list) {
    if (m_pieces.empty() || !m_view) return;
    if (!std::exchange(m_hasSeams, true)) FindSeams(*m_view);
    if (m_seams.empty()) return;
    const int count = static_cast<int>(m_seams.size() / 4);
    const DrawList::Room room = list.Reserve(4 * count, 6 * count, m_look->picture.page);
    std::ranges::copy(m_seams, room.vertices);
    std::uint32_t* index = room.indices;
    for (std::uint32_t first = room.firstVertex; index != room.indices + 6 * count; first += 4) {
        // The four vertices of a seam are the inner and outer one at its start, then those at its
        // end. The two triangles share the diagonal from 1 to 2.
        for (const std::uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) *index++ = first + corner;
    }
}

// Outlines and creases get a seam, a pixel wide, in which the colour of a face runs out.
void PlacedMesh::FindSeams(const CameraView& view) {
    m_seams.clear();
    const std::vector<Mesh::Edge>& edges = m_placing.mesh->Edges();
    const auto isBefore = [](const Mesh::Edge& edge, std::size_t triangle) {
        return static_cast<std::size_t>(edge.sides[0].triangle) < triangle;
    };
    const auto isSeen = [&](const Mesh::Edge::Side& side) {
        return side.triangle >= 0 && m_isSeen[static_cast<std::size_t>(side.triangle)];
    };
    const auto vertex = [&](int index) -> const Vertex& { return m_vertices[static_cast<std::size_t>(index)]; };
    const glm::mat3 turn(m_placing.matrix);
    const float hand = glm::determinant(turn) < 0 ? -1 : 1;
    // Edge lengths are in the mesh's own space. Taking the longest axis avoids dropping edges too
    // early when the scale is uneven.
    const float scale = std::max({glm::length(turn[0]), glm::length(turn[1]), glm::length(turn[2])});
    // On a view 1320 pixels high the limit is 20 pixels, or 3.3 for glossy things.
    const float shortest = view.HeightInPixels() * (m_look->gloss > 0 ? k_shortestGlossySeam : k_shortestSeam);
    for (const Piece& piece : m_pieces) {
        if (piece.seenTriangles == 0) continue;
        const float tooShort = shortest * view.LeastPixelWidth(piece.bounds);
        // Inside a piece the edges go by length and not by triangle, but the search only needs all
        // edges of earlier pieces to come first.
        auto edge = std::lower_bound(edges.begin(), edges.end(), piece.triangles.begin, isBefore);
        // The longest edges come first, so the first one that is too short ends the piece.
        for (; edge != edges.end() && isBefore(*edge, piece.triangles.end) && edge->length * scale > tooShort; ++edge) {
            const auto& [first, second] = edge->sides;
            const bool isOutline = isSeen(first) != isSeen(second);
            // Past the outline test both sides are seen or neither is, so looking at the first is
            // enough.
            if (!isOutline && !(edge->isCrease && isSeen(first) && IsContrast(vertex(first.from).colour, vertex(second.to).colour)))
                continue;
            const Mesh::Edge::Side& side = isSeen(first) ? first : second;
            const Vertex &from = vertex(side.from), &to = vertex(side.to);
            const glm::vec3 along = (to.position - from.position) * hand, toEye = view.TowardsEye(from.position);
            const glm::vec3 across = glm::cross(along, toEye);
            const float least = shortest * view.PixelWidth(from.position);
            // Compares squares, which saves the roots, and measures the edge as the eye sees it.
            // One that points straight at the eye has no width across and is dropped here, before
            // the vector is normalised.
            if (glm::dot(across, across) <= least * least * glm::dot(toEye, toEye)) continue;

            // The seam of an open edge lies in the plane of its face, and so stays under whatever is laid over that face.
            const glm::vec3 outwards = glm::normalize(across);
            const glm::vec3 inPlane = glm::normalize(glm::cross(along, glm::vec3(m_planes[static_cast<std::size_t>(side.triangle)])));
            const bool isOpen = second.triangle < 0;
            // Dividing makes up for the tilt of the face, so that the seam still looks a pixel
            // wide: at a dot product of 0.5 it becomes twice as long. The limit of 0.3 caps this
            // at about 3.3 times.
            AddSeam(view, from, to, isOpen ? inPlane / std::max(glm::dot(inPlane, outwards), 0.3f) : outwards, isOpen ? 0 : k_seamLift);
        }
    }
}

void PlacedMesh::AddSeam(const CameraView& view, const Vertex& from, const Vertex& to, const glm::vec3& outwards, float lift) {
    for (const Vertex* end : {&from, &to}) {
        const glm::vec3 lifted = end->position + view.TowardsEye(end->position) * lift;
        m_seams.push_back({lifted, end->uv, end->colour});
        // Each end uses its own pixel width, so a seam that runs into the distance narrows with
        // it. The outer colour of 0 makes the seam fade out.
        m_seams.push_back({lifted + outwards * view.PixelWidth(end->position), end->uv, 0});
    }
}

}  // namespace engine
