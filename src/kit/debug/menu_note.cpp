#include "kit/debug/menu_note.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"

namespace debug {

static const engine::Registered<MenuNote> s_menuNote;

void MenuNote::Show(const engine::Stage& stage, std::string text) {
    const auto note = stage.Find<MenuNote>();
    if (!note) return;
    note->m_text->SetText(std::move(text));
    note->m_secondsLeft = 3;
    note->Object().SetActive(true);
}

void MenuNote::OnUpdate() {
    m_secondsLeft -= GetEngine().Time().UnscaledDelta();
    if (m_secondsLeft <= 0) Object().SetActive(false);
}

void MenuNote::Describe(engine::Fields& f) { f("Text", m_text); }

}  // namespace debug
