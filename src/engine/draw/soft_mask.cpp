/*
 * Shows an image only through openings given by the MaskingShape components below `m_shapes`. Draw
 * finds the openings first and marks the image changed when they differ from the stored ones;
 * Build then lays the picture over the stored openings. Without masking it builds as a plain
 * Image.
 */
#include "engine/draw/soft_mask.h"

#include <glm/geometric.hpp>
#include <span>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/atlas.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<MaskingShape> s_maskingShape;
static const Registered<SoftMaskedImage> s_softMaskedImage;

void MaskingShape::Describe(Fields& f) { f("SoftnessRange", m_softnessRange); }

float SoftMaskedImage::Opening::AlphaAt(glm::vec2 point) const {
    // The value is 0 in the centre, about 0.71 in the middle of a side and 1 in a corner. With a
    // range of 0.5 to 1, the middle of a side gets an opacity of about 0.59. Equal limits never
    // reach the division, because one of the two earlier cases applies.
    const float value = glm::length((point - area.Centre()) / area.Size()) * std::sqrt(2.f);
    if (range.x >= 1 || value <= range.x) return 1;
    return value >= range.y ? 0 : (range.y - value) / (range.y - range.x);
}

void SoftMaskedImage::SetMasking(bool isMasking) {
    m_isMasking = isMasking;
    MarkChanged();
}

std::vector<SoftMaskedImage::Opening> SoftMaskedImage::FindOpenings() const {
    std::vector<Opening> openings;
    if (!m_isMasking || !m_shapes) return openings;
    for (const MaskingShape* shape : m_shapes->FindAllInChildren<MaskingShape>()) {
        if (!shape->IsActiveAndEnabled() || shape->SoftnessRange().y <= 0) continue;
        const auto here = [&](glm::vec2 corner) { return glm::vec2(Object().ToLocal(shape->Object().ToWorld(glm::vec3(corner, 0)))); };
        const Rect rect = shape->Object().LocalRect();
        // The corners are brought into this image's space and rounded to whole units, so that tiny
        // movements don't count as a change. AlphaAt divides by the area's size, hence the check
        // that follows.
        const Rect area{glm::round(here(rect.min)), glm::round(here(rect.max))};
        if (area.Size().x > 0 && area.Size().y > 0) openings.push_back({area, shape->SoftnessRange()});
    }
    return openings;
}

void SoftMaskedImage::Draw(DrawList& list, float alpha, float pixelsPerUnit, float usualPixelsPerUnit) {
    if (std::vector<Opening> openings = FindOpenings(); openings != m_openings) {
        m_openings = std::move(openings);
        MarkChanged();
    }
    Image::Draw(list, alpha, pixelsPerUnit, usualPixelsPerUnit);
}

// An opening is a net of squares whose corners have the mask's opacity.
void SoftMaskedImage::Build(Shape& shape, const Rect& rect, float pixelsPerUnit) {
    constexpr int k_squaresAcross = 12;
    if (!m_isMasking) return Image::Build(shape, rect, pixelsPerUnit);
    const AtlasPicture picture = GetSprite() ? GetSprite()->At(rect.Size().x / GetSprite()->Size().x * pixelsPerUnit) : Atlas::White();
    for (const Opening& opening : m_openings) {
        // A range that starts at 1 or more is opaque throughout, so one square will do instead of
        // 144.
        const int across = opening.range.x >= 1 ? 1 : k_squaresAcross;
        const glm::vec2 step = opening.area.Size() / static_cast<float>(across);
        const std::size_t first = shape.vertices.size();
        for (int i = 0; i < across * across; ++i) {
            const glm::vec2 corner = opening.area.min + step * glm::vec2(i % across, i / across);
            // The shares are measured from the whole rectangle, so the picture stays in place
            // while an opening moves over it.
            shape.AddQuad({corner, corner + step}, picture, {(corner - rect.min) / rect.Size(), (corner + step - rect.min) / rect.Size()});
        }
        // Starts at `first` so that the vertices of earlier openings keep their opacity.
        for (Vertex& vertex : std::span(shape.vertices).subspan(first)) {
            vertex.colour = PackColour({1, 1, 1, opening.AlphaAt(vertex.position)});
        }
    }
}

void SoftMaskedImage::Describe(Fields& f) {
    Image::Describe(f);
    f("Shapes", m_shapes)("Masking", m_isMasking);
}

}  // namespace engine
