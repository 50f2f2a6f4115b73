#include "kit/debug/debug_menu_page.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"

namespace debug {

namespace {

const engine::Registered<DebugMenuPage> s_page;
const engine::Registered<DebugMenuPageButton> s_pageButton;

}  // namespace

void DebugMenuPage::Describe(engine::Fields& f) {
    f("ID", m_id)("Tags", m_tags)("SubPagesButtonRoot", m_subPagesButtonRoot)("SubPagesTemplates", m_subPagesTemplates);
}

void DebugMenuPage::Initialise(std::shared_ptr<engine::Template> subPageButtonTemplate, OpenPageAction openPageAction) {
    m_subPageButtonTemplate = std::move(subPageButtonTemplate);
    m_openPageAction = std::move(openPageAction);
}

engine::List<std::string> DebugMenuPage::GetSearchTags() const {
    engine::List<std::string> tags = m_tags;
    tags.insert(tags.begin(), m_id);
    return tags;
}

void DebugMenuPage::AddTags(const engine::List<std::string>& extraTags) { m_tags.insert(m_tags.end(), extraTags.begin(), extraTags.end()); }

std::string DebugMenuPage::GetParentID() const { return m_parentPage ? m_parentPage->GetID() : std::string(); }

void DebugMenuPage::ConstructSubPageButtons() {
    if (m_hasButtons || m_subPagesTemplates.empty()) return;
    if (!m_subPagesButtonRoot) {
        engine::WriteLog(
            engine::LogLevel::Error,
            fmt::format("Subpages defined for {}, but no root object defined for instantiton. No sub pages will be added", m_id));
        return;
    }
    m_hasButtons = true;
    for (const auto& subPage : m_subPagesTemplates) {
        const engine::SceneObject& original = *engine::Maybe(engine::Maybe(subPage.get())->Original());
        engine::SceneObject& button = Object().GetStage().Create(*engine::Maybe(m_subPageButtonTemplate.get()), m_subPagesButtonRoot.Get());
        button.Find<DebugMenuPageButton>()->Initialise(original.Find<DebugMenuPage>()->GetID(), m_openPageAction);
    }
}

void DebugMenuPageButton::Describe(engine::Fields& f) { f("Button", m_button)("Text", m_text); }

void DebugMenuPageButton::Initialise(std::string pageID, OpenPageAction onButtonPressed) {
    m_pageID = std::move(pageID);
    m_onButtonPressed = std::move(onButtonPressed);
    Object().SetName(m_pageID);
    m_text->SetText(m_pageID);
    m_button->Clicked().Add(this, &DebugMenuPageButton::OnButtonPressed);
}

void DebugMenuPageButton::OnButtonPressed() {
    if (m_onButtonPressed) m_onButtonPressed(m_pageID);
}

}  // namespace debug
