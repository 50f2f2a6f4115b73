/*
 * Turns a line of points into a flat band that faces the viewer and writes it to the draw list as
 * triangles. The points first get running picture counts, then become places with cuts where the
 * picture repeats, and at last each place yields two vertices, one on either side of the line.
 * Nothing is kept between calls.
 */
#include "engine/draw/particles/ribbon.h"

#include "engine/draw/draw_list.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/atlas.h"
#include "engine/draw/pictures/sprite.h"

namespace engine {

namespace {

struct PlaceOnRibbon {
    RibbonPoint point;
    float share;  // how far into the picture this place is, as a share of its width
};

RibbonPoint Between(const RibbonPoint& a, const RibbonPoint& b, float share) {
    // The colour isn't blended: the nearer point's colour is taken, and b's at exactly one half.
    return {glm::mix(a.position, b.position, share), glm::mix(a.width, b.width, share), share < 0.5f ? a.colour : b.colour};
}

// For each point, how many times the picture fits between the ribbon's beginning and that point.
std::vector<float> PicturesUpTo(const std::vector<RibbonPoint>& points, RibbonTextureMode mode) {
    using enum RibbonTextureMode;
    std::vector<float> pictures{0};
    for (std::size_t i = 1; i < points.size(); ++i) {
        const bool isByLength = mode == Stretch || mode == Tile;
        pictures.push_back(pictures.back() + (isByLength ? glm::distance(points[i - 1].position, points[i].position) : 1));
    }
    // Points that all coincide have a total length of 0; the floor keeps the division below from
    // yielding NaN.
    const float all = std::max(pictures.back(), 1e-6f);
    // These modes end at 1 at most, so LayPictures makes no cuts for them.
    if (mode == Stretch || mode == DistributePerSegment) {
        for (float& count : pictures) count /= all;
    }
    return pictures;
}

// Pictures of the atlas can't repeat, so the band is cut where one ends and the next begins.
std::vector<PlaceOnRibbon> LayPictures(const std::vector<RibbonPoint>& points, RibbonTextureMode mode) {
    constexpr float k_mostPictures = 256;
    const std::vector<float> pictures = PicturesUpTo(points, mode);
    std::vector<PlaceOnRibbon> places{{points.front(), 0}};
    float laid = 0;
    for (std::size_t i = 1; i < points.size(); ++i) {
        // Each cut puts two places at one position, so the share can jump from 1 back to 0 without
        // a visible gap. Tile with two points 2.5 apart cuts at 0.4 and 0.8 of the way and ends
        // with share 0.5, which makes six places. The limit bounds the number of cuts, however
        // long the band is.
        for (; pictures[i] > laid + 1 && laid < k_mostPictures; ++laid) {
            const RibbonPoint cut = Between(points[i - 1], points[i], (laid + 1 - pictures[i - 1]) / (pictures[i] - pictures[i - 1]));
            places.insert(places.end(), {{cut, 1}, {cut, 0}});
        }
        places.push_back({points[i], pictures[i] - laid});
    }
    return places;
}

}  // namespace

void AddRibbon(DrawList& list, Drawing& drawing, const Material* material, const std::vector<RibbonPoint>& points, const glm::vec3& eye,
               const glm::vec3& forward, RibbonTextureMode textureMode) {
    if (points.size() < 2) return;
    const std::vector<PlaceOnRibbon> places = LayPictures(points, textureMode);
    const Sprite* sprite = material ? material->Picture().get() : nullptr;
    const AtlasPicture picture = sprite ? sprite->At(1) : drawing.GetAtlas().White();
    const bool isAdditive = material && material->Blend() == BlendMode::Additive;
    const int count = static_cast<int>(places.size());
    const DrawList::Room room = list.Reserve(count * 2, (count - 1) * 6, picture.page);
    glm::vec3 side(0);
    for (int i = 0; i < count; ++i) {
        const auto& [point, share] = places[static_cast<std::size_t>(i)];
        // The direction runs from the previous place to the next, which softens corners; the two
        // ends use their only neighbour.
        const glm::vec3 along = places[static_cast<std::size_t>(std::min(i + 1, count - 1))].point.position -
                                places[static_cast<std::size_t>(std::max(i - 1, 0))].point.position;
        const glm::vec3 across = glm::cross(along, forward == glm::vec3(0) ? point.position - eye : forward);
        // Where the band points straight at the viewer or has no length, the last good side is
        // kept, as normalizing would fail.
        if (glm::length(across) > 1e-9f) side = glm::normalize(across);
        const Colour& colour = point.colour;
        // The colour is multiplied by its alpha beforehand; alpha 0 then makes the additive
        // picture cover nothing behind it.
        const std::uint32_t packed = PackColour({colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, isAdditive ? 0 : colour.a});
        room.vertices[2 * i] = {point.position - side * (point.width / 2), picture.At({share, 0}), packed};
        room.vertices[2 * i + 1] = {point.position + side * (point.width / 2), picture.At({share, 1}), packed};
    }
    std::uint32_t* index = room.indices;
    for (int i = 0; i + 1 < count; ++i) {
        // Two triangles join each place to the next: for i = 1 they are 2, 4, 3 and 3, 4, 5,
        // counted from firstVertex.
        for (const int corner : {0, 2, 1, 1, 2, 3}) *index++ = room.firstVertex + static_cast<std::uint32_t>(2 * i + corner);
    }
}

}  // namespace engine
