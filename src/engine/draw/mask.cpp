/*
 * Works out the rectangle by which a mask cuts.
 */
#include "engine/draw/mask.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<Mask> s_mask;

Rect Mask::Window() const {
    const Rect rect = Object().LocalRect();
    const glm::vec2 min = rect.min + glm::vec2(m_padding.x, m_padding.y);
    // Paddings of 60 left and right on a width of 100 give an empty window at 60, not a reversed
    // one.
    return {min, glm::max(min, rect.max - glm::vec2(m_padding.z, m_padding.w))};
}

void Mask::Describe(Fields& f) { f("UsesShape", m_usesShape)("ShowsGraphic", m_showsGraphic)("Padding", m_padding); }

}  // namespace engine
