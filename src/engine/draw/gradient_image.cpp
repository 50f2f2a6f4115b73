#include "engine/draw/gradient_image.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/atlas.h"

namespace engine {

static const Registered<GradientImage> s_gradientImage;

void GradientImage::Build(Shape& shape, const Rect& rect, float) {
    const float height = rect.Size().y / static_cast<float>(m_steps.size() - 1);
    for (std::size_t i = 0; i + 1 < m_steps.size(); ++i) {
        const float top = rect.max.y - static_cast<float>(i) * height;
        shape.AddQuad({{rect.min.x, top - height}, {rect.max.x, top}}, Atlas::White());
        Vertex* const corners = &shape.vertices[4 * i];  // the lower left one first, then clockwise
        corners[1].colour = corners[2].colour = PackColour(m_steps[i]);
        corners[0].colour = corners[3].colour = PackColour(m_steps[i + 1]);
    }
}

void GradientImage::Describe(Fields& f) {
    Graphic::Describe(f);
    f("Steps", m_steps);
}

}  // namespace engine
