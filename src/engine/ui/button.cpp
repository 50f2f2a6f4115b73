#include "engine/ui/button.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace engine {

static const Registered<Button> s_button;

void Button::Describe(Fields& f) {
    Selectable::Describe(f);
    f("OnClick", m_clicked)("Click", &Button::Click)("CostsSomething", m_costsSomething);
}

void Button::Click() {
    if (CanBeUsed()) m_clicked.Raise();
}

void Button::OnPointerClick(const PointerEvent&) { Click(); }

}  // namespace engine
