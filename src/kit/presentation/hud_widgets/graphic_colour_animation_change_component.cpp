/*
 * Hands a colour that a clip animates on to a graphic, after each change of the animated fields.
 */
#include "kit/presentation/hud_widgets/graphic_colour_animation_change_component.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/graphic.h"

namespace presentation {

namespace {

const engine::Registered<GraphicColourAnimationChangeComponent> s_graphicColour;

}  // namespace

void GraphicColourAnimationChangeComponent::Describe(engine::Fields& f) { f("Graphic", m_graphic)("Colour", m_colour); }

void GraphicColourAnimationChangeComponent::OnFieldsAnimated() {
    // The graphic is optional; without one the colour just stays in its field.
    if (m_graphic) m_graphic->SetColour(m_colour);
}

}  // namespace presentation
