/*
 * Switches a described list of components on or off together, and touches them only when the
 * wanted state differs from the remembered one.
 */
#include "kit/foundation/scene/components_toggle.h"

#include "engine/data/fields.h"
#include "engine/scene/component.h"

namespace foundation {

void ComponentsToggle::SetActive(bool state) {
    if (state == m_currentState) return;
    m_currentState = state;
    for (const auto& component : m_components) {
        if (component) component->SetEnabled(state);
    }
}

void ComponentsToggle::Describe(engine::Fields& f) { f("Components", m_components); }

}  // namespace foundation
