/*
 * Looks up and stores a material's colours by name, and lists its values as fields. The main
 * colour has a field of its own and the others share a map, so both methods check for the main
 * name first.
 */
#include "engine/draw/meshes/material.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"

namespace engine {

static const Registered<Material> s_material;
static constexpr std::string_view k_mainColourName = "_Color";

Colour Material::NamedColour(std::string_view name) const {
    if (name == k_mainColourName) return m_colour;
    const Colour* found = m_colours.Find(std::string(name));
    return found ? *found : Colour{};
}

void Material::SetNamedColour(std::string_view name, const Colour& colour) {
    // Without this, the main colour would land in the map, where neither GetColour nor NamedColour
    // looks for it.
    if (name == k_mainColourName) return SetColour(colour);
    m_colours.Set(std::string(name), colour);
}

void Material::Describe(Fields& f) {
    f("Colour", m_colour)("Colours", m_colours)("Blend", m_blend, FieldStyle::ByName)("Mask", m_mask, FieldStyle::ByName)("Lit", m_isLit);
    f("Picture", m_picture)("Repeats", m_repeats)("Emboldening", m_emboldening)("OutlineWidth", m_outlineWidth);
    f("OutlineColour", m_outlineColour)("ShadowOffset", m_shadowOffset)("ShadowColour", m_shadowColour);
}

}  // namespace engine
