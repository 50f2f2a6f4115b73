/*
 * Turns a sprite and an area into textured quads: one stretched quad, up to nine for a sprite with
 * borders, or a grid of tiles. AddSprite picks the way and turns empty areas away first, so the
 * helpers may divide by and loop over positive sizes. Each way takes one picture from the atlas
 * for all its quads.
 */
#include "engine/draw/pictures/sprite_shape.h"

#include "engine/draw/pictures/sprite.h"

namespace engine {

namespace {

// A scale of 0 comes from perspective, where no single drawn size would fit.
AtlasPicture PictureFor(const Sprite& sprite, float scale) { return scale > 0 ? sprite.At(scale) : sprite.AsAuthored(); }

// Where a row of three parts begins and ends: border, middle, border. Borders shrink together when they have no room.
std::array<float, 4> Split(float from, float to, float low, float high) {
    // Borders of 30 and 10 in a width of 20 are halved, which gives 0, 15, 15, 20 and a middle
    // without width. Borders of 0 never reach the division, as the width is positive.
    const float borders = low + high;
    const float squeeze = borders > to - from ? (to - from) / borders : 1;
    return {from, from + low * squeeze, to - high * squeeze, to};
}

void AddSliced(Shape& shape, const Sprite& sprite, const Rect& area, float unit, float pixelsPerUnit) {
    const glm::vec4 border = sprite.Border();
    const glm::vec2 size = sprite.Size();
    const AtlasPicture picture = PictureFor(sprite, unit * pixelsPerUnit);
    const auto x = Split(area.min.x, area.max.x, border.x * unit, border.z * unit);
    const auto y = Split(area.min.y, area.max.y, border.y * unit, border.w * unit);
    // A picture 96 wide with borders of 24 is cut at 0, 0.25, 0.75 and 1, even where the borders
    // on the area were squeezed.
    const std::array u{0.f, border.x / size.x, 1 - border.z / size.x, 1.f};
    const std::array v{0.f, border.y / size.y, 1 - border.w / size.y, 1.f};
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t column = 0; column < 3; ++column) {
            if (x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
            shape.AddQuad({{x[column], y[row]}, {x[column + 1], y[row + 1]}}, picture, {{u[column], v[row]}, {u[column + 1], v[row + 1]}});
        }
    }
}

void AddTiled(Shape& shape, const Sprite& sprite, const Rect& area, float unit, float pixelsPerUnit) {
    constexpr float k_mostTiles = 10000;
    glm::vec2 tile = sprite.Size() * unit;
    const glm::vec2 count = area.Size() / tile;
    // Enlarges the tiles when they are too many: 200 by 200 is four times the limit, so the tile
    // doubles and 100 by 100 remain.
    if (count.x * count.y > k_mostTiles) tile *= std::sqrt(count.x * count.y / k_mostTiles);
    const AtlasPicture picture = PictureFor(sprite, unit * pixelsPerUnit);
    for (float y = area.min.y; y < area.max.y; y += tile.y) {
        for (float x = area.min.x; x < area.max.x; x += tile.x) {
            const glm::vec2 low(x, y);
            const glm::vec2 high = glm::min(low + tile, area.max);
            // A tile cut off by the area's edge shows the matching share of the picture instead of
            // being squeezed.
            shape.AddQuad({low, high}, picture, {{0, 0}, (high - low) / tile});
        }
    }
}

}  // namespace

void AddSprite(Shape& shape, const Sprite& sprite, const Rect& area, ImageLayout layout, float unit, float pixelsPerUnit) {
    if (area.Size().x <= 0 || area.Size().y <= 0) return;
    if (layout == ImageLayout::Tiled) return AddTiled(shape, sprite, area, unit, pixelsPerUnit);
    if (layout == ImageLayout::Sliced && sprite.HasBorder()) return AddSliced(shape, sprite, area, unit, pixelsPerUnit);
    // The side that is stretched more decides the scale, so the picture is fine enough for both.
    const glm::vec2 stretch = area.Size() / sprite.Size();
    shape.AddQuad(area, PictureFor(sprite, std::max(stretch.x, stretch.y) * pixelsPerUnit));
}

}  // namespace engine
