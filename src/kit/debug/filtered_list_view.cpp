#include "kit/debug/filtered_list_view.h"

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/text_field.h"

namespace debug {

namespace {

const engine::Registered<ClickableListMenuItem> s_item;
const engine::Registered<FilteredListView> s_list;

}  // namespace

void ClickableListMenuItem::Describe(engine::Fields& f) {
    f("TextComponent", m_textComponent)("OnButtonPressed", &ClickableListMenuItem::OnButtonPressed);
}

void ClickableListMenuItem::Setup(const std::string& text, Action onPressed) {
    m_textComponent->SetText(text);
    m_onPressedAction = std::move(onPressed);
}

void ClickableListMenuItem::OnButtonPressed() {
    if (m_onPressedAction) m_onPressedAction(m_textComponent->Text());
}

void FilteredListView::Describe(engine::Fields& f) {
    f("TemporaryUIRoot", m_temporaryUIRoot)("ButtonTemplate", m_buttonTemplate)("FilterInput", m_filterInput);
}

void FilteredListView::OnCreated() { m_filterInput->Changed().Add(this, &FilteredListView::FilterChanged); }

void FilteredListView::SetupContent() {
    ClearContent();
    Content content;
    if (OnSetupContent) OnSetupContent(content);
    for (const auto& [name, action] : content) {
        engine::SceneObject& row = Object().GetStage().Create(*m_buttonTemplate, &*m_temporaryUIRoot);
        row.Find<ClickableListMenuItem>()->Setup(name, action);
        m_trackedUI.Add(row);
    }
    FilterChanged(m_filterInput->Text());
}

void FilteredListView::ClearContent() {
    for (const auto& row : std::exchange(m_trackedUI, {})) {
        if (row) row->Destroy();
    }
}

void FilteredListView::FilterChanged(const std::string& text) {
    const std::string wanted = engine::ToLower(engine::Trim(text));
    for (const auto& row : m_trackedUI) {
        if (row) row->SetActive(engine::ToLower(row->FindInChildren<engine::Label>()->Text()).find(wanted) != std::string::npos);
    }
}

}  // namespace debug
