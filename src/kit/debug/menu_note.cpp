#include "kit/debug/menu_note.h"

#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"

namespace debug {

static const engine::Registered<MenuNote> s_menuNote;

void MenuNote::Show(const engine::Stage& stage, std::string text) {
    engine::Maybe<MenuNote> note;  // that of the testers' menu while it is open, as it covers the scene's
    for (MenuNote* each : stage.FindAll<MenuNote>()) {
        if (each->Object().Parent()->IsActiveInHierarchy()) note = *each;
    }
    if (!note) return;
    const bool isRepeated = note->Object().IsActive() && text == note->m_told;
    note->m_times = isRepeated ? note->m_times + 1 : 1;
    note->m_text->SetText(isRepeated ? fmt::format("{} ({})", text, note->m_times) : text);
    note->m_told = std::move(text);
    note->m_secondsLeft = 3;
    note->Object().SetActive(true);
}

void MenuNote::Copy(engine::Engine& engine, const std::string& text) {
    if (!text.empty()) engine.GetInput().SetClipboard(text);
    Show(engine.GetStage(), text.empty() ? "There is nothing to copy." : "It is copied.");
}

void MenuNote::OnUpdate() {
    m_secondsLeft -= GetEngine().Time().UnscaledDelta();
    if (m_secondsLeft <= 0) Object().SetActive(false);
}

void MenuNote::Describe(engine::Fields& f) { f("Text", m_text); }

}  // namespace debug
