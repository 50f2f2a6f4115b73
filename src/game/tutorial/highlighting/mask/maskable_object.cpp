/*
 * Gives an object of the world an upright masking rectangle, kept as centre and size in the
 * object's own space. TryMatchSize can take the size from what the object shows, and a sprite goes
 * before a widget's rectangle. When it fails, the old values stay.
 */
#include "game/tutorial/highlighting/mask/maskable_object.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/scene/scene_object.h"

namespace tutorial {

static const engine::Registered<MaskableObject> s_maskableObject;

engine::Rect MaskableObject::WorldMaskingRectangle() const {
    const glm::vec2 centre = Object().ToWorld({m_centre, 0});
    // A negative size counts as zero. Size {2, 1} at scale 3 reaches {3, 1.5} to either side of
    // the centre.
    const glm::vec2 half = glm::max(m_size, 0.f) * glm::vec2(Object().WorldScale()) * 0.5f;
    return {centre - half, centre + half};
}

int MaskableObject::SortingOrder() const {
    constexpr int k_defaultSortingOrder = 100;
    const auto sprite = Object().Find<engine::SpriteRenderer>();
    return sprite ? sprite->SortingOrder() : k_defaultSortingOrder;
}

bool MaskableObject::TryMatchSize() {
    const auto sprite = Object().Find<engine::SpriteRenderer>();
    if (!sprite && !Object().HasRect()) return false;
    m_centre = {0, 0};
    m_size = sprite ? sprite->Size() : Object().LocalRect().Size();
    return true;
}

void MaskableObject::Describe(engine::Fields& f) { f("Centre", m_centre)("Size", m_size)("CornerFraction", m_cornerFraction); }

}  // namespace tutorial
