/*
 * Switches widgets between their usual look and a lifted one above the tutorial's darkening.
 * ApplyMask and RemoveMask lead to SetLifted, which acts on a change of state. A lifted button
 * also polls the pointer in its update, since a widget lying over it keeps the engine from
 * pressing it. What it remembers of press and hold from one update to the next decides whether a
 * release clicks.
 */
#include "game/tutorial/highlighting/mask/maskable_components.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/draw/image.h"
#include "engine/draw/meshes/material.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/widget_events.h"
#include "kit/framework/flow/flow_input.h"

namespace tutorial {

static const engine::Registered<MaskableGraphicsComponent> s_maskableGraphics;
static const engine::Registered<MaskableButtonComponent> s_maskableButton;
static const engine::Registered<MaskableButtonArrowComponent> s_maskableButtonArrow;
static const engine::Registered<MaskableMrParcelloComponent> s_maskableMrParcello;

void MaskableGraphicsComponent::SetLifted(bool isLifted) {
    // The masking service applies the mask again at every rebuild, so an unchanged state ends here
    // before the materials are set anew.
    if (std::exchange(m_isMaskApplied, isLifted) == isLifted) return;
    if (m_liftingCanvas) m_liftingCanvas->SetEnabled(isLifted);
    for (const auto& graphic : m_graphics) {
        if (graphic) graphic->SetMaterial(isLifted ? m_maskableMaterial : m_defaultMaterial);
    }
}

void MaskableGraphicsComponent::Describe(engine::Fields& f) {
    ObjectIdentifier::Describe(f);
    f("LiftingCanvas", m_liftingCanvas);
    f("MaskableMaterial", m_maskableMaterial)("DefaultMaterial", m_defaultMaterial)("Graphics", m_graphics);
}

void MaskableButtonComponent::OnUpdate() {
    if (!MaskApplied() || m_flowInput->EffectiveState() == framework::FlowInputState::Unresponsive) return;
    const engine::Input& input = GetEngine().GetInput();
    const engine::PointerEvent event{.position = input.PrimaryPosition()};
    if (input.DidPrimaryGoDown()) {
        m_pressedAt = event.position;
        m_isPressed = IsHitUnderCover(event.position);
        if (m_isPressed) m_button->OnPointerDown(event);
    }
    // Goes on only in the update where the hold ends: held before, not held now.
    if (!std::exchange(m_isHeld, input.IsPrimaryHeld()) || m_isHeld) return;

    m_button->OnPointerUp(event);
    engine::WidgetEvents& widgets = GetEngine().GetWidgetEvents();
    if (widgets.Selected().Get() == &m_button->Object()) widgets.Select(nullptr);
    // A hold that ended while the button was lowered is noticed late: the button is let up then,
    // but not clicked.
    if (!input.DidPrimaryGoUp()) return;
    // When the finger has stayed in place, the press decides: a button that shrinks under the finger may have moved its edge away
    // from it.
    const bool isHit = widgets.IsSamePlace(m_pressedAt, event.position) ? m_isPressed : IsHitUnderCover(event.position);
    if (isHit) m_button->Click();
}

bool MaskableButtonComponent::IsHitUnderCover(glm::vec2 pixel) const {
    const auto hits = GetEngine().GetWidgetEvents().WidgetsAt(pixel);
    // Looks for the frontmost hit inside the button. With hits {veil, label, button}, where the
    // label belongs to the button, it is the second: true. With {label, button} it is the first:
    // false, as when nothing of the button is hit.
    const auto own = std::ranges::find_if(hits, [this](const auto& hit) { return hit.object->IsWithin(m_button->Object()); });
    return own != hits.end() && own != hits.begin();
}

void MaskableButtonComponent::Describe(engine::Fields& f) {
    MaskableGraphicsComponent::Describe(f);
    f("FlowInput", m_flowInput)("Button", m_button);
}

void MaskableButtonArrowComponent::Describe(engine::Fields& f) {
    MaskableButtonComponent::Describe(f);
    f("OverrideDirection", m_overrideDirection, engine::FieldStyle::ByName);
}

// The cut-out is set on every call, outside SetLifted's check for a change.
void MaskableMrParcelloComponent::ApplyMask() {
    if (m_cutOut) m_cutOut->SetEnabled(true);
    MaskableGraphicsComponent::ApplyMask();
}

void MaskableMrParcelloComponent::RemoveMask() {
    if (m_cutOut) m_cutOut->SetEnabled(false);
    MaskableGraphicsComponent::RemoveMask();
}

void MaskableMrParcelloComponent::Describe(engine::Fields& f) {
    MaskableGraphicsComponent::Describe(f);
    f("CutOut", m_cutOut);
}

}  // namespace tutorial
