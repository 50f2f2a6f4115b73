#include "engine/draw/pictures/shape.h"

#include "engine/draw/pictures/atlas.h"

namespace engine {

std::uint32_t PackColour(const Colour& colour) {
    const auto byte = [](float value) { return static_cast<std::uint32_t>(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
    return byte(colour.r) | byte(colour.g) << 8 | byte(colour.b) << 16 | byte(colour.a) << 24;
}

void Shape::Clear() {
    vertices.clear();
    indices.clear();
    parts.clear();
}

void Shape::AddQuad(const Rect& area, const AtlasPicture& picture, const Rect& uv, std::uint32_t colour) {
    AddQuad({{area.min, 0}, {area.min.x, area.max.y, 0}, {area.max, 0}, {area.max.x, area.min.y, 0}}, picture, uv, colour);
}

void Shape::AddQuad(const glm::vec3 (&corners)[4], const AtlasPicture& picture, const Rect& uv, std::uint32_t colour) {
    // The atlas leaves out the clear edges of a picture, so the quad loses the same parts.
    const glm::vec2 low = glm::max(uv.min, picture.cutMin);
    const glm::vec2 high = glm::min(uv.max, picture.cutMax);
    if (low.x >= high.x || low.y >= high.y) return;
    const glm::vec2 from = (low - uv.min) / uv.Size();
    const glm::vec2 to = (high - uv.min) / uv.Size();

    const auto first = static_cast<std::uint32_t>(vertices.size());
    const auto add = [&](glm::vec2 share, glm::vec2 place) {
        const glm::vec3 left = glm::mix(corners[0], corners[1], share.y);
        const glm::vec3 right = glm::mix(corners[3], corners[2], share.y);
        vertices.push_back({glm::mix(left, right, share.x), picture.At(place), colour});
    };
    add(from, low);
    add({from.x, to.y}, {low.x, high.y});
    add(to, high);
    add({to.x, from.y}, {high.x, low.y});
    for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(first + corner);
    if (parts.empty() || parts.back().page != picture.page) parts.push_back({picture.page, 0});
    parts.back().indexCount += 6;
}

bool ShapeScale::Update(float now, float usual) {
    constexpr int k_rest = 3;
    const auto differs = [](float a, float b) { return std::abs(a - b) > 0.004f * std::max(a, b); };
    m_framesAtRest = differs(now, m_last) ? 0 : m_framesAtRest + 1;
    m_last = now;
    float wanted = m_value;
    if (m_framesAtRest >= k_rest) {
        wanted = now;
    } else if (m_value == 0) {
        // a new thing that is larger than usual, or only a little smaller, keeps its size, such as a page that fits itself to the
        // screen
        const bool staysSo = now > 1.1f * usual || (now > 0.75f * usual && now < 0.95f * usual);
        // a popup appears small and grows to its usual size
        wanted = staysSo ? now : usual;
    } else if (now > m_value * 1.25f) {
        // rounded up to steps of half an octave, so that what grows again finds its pictures
        wanted = std::exp2(std::ceil(2 * std::log2(now)) / 2);
    }
    if (!differs(wanted, m_value)) return false;
    m_value = wanted;
    return true;
}

}  // namespace engine
