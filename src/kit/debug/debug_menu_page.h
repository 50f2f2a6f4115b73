#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Button;
class Label;
class Template;
}  // namespace engine

namespace debug {

using OpenPageAction = std::function<void(const std::string& pageID)>;

// A page of the testers' menu. Its id is its name: the label of its button, its title and the key that opens it. A derived
// page describes this base first. README.md shows a template to start from.
class DebugMenuPage : public engine::Component {
public:
    using Templates = engine::List<std::shared_ptr<engine::Template>>;

    void Initialise(std::shared_ptr<engine::Template> subPageButtonTemplate, OpenPageAction openPageAction);

    const std::string& GetID() const { return m_id; }
    void SetID(std::string newID) { m_id = std::move(newID); }

    // The words by which the menu's search finds the page: its id, then its tags.
    engine::List<std::string> GetSearchTags() const;
    void AddTags(const engine::List<std::string>& extraTags);

    bool IsRootPage() const { return !m_parentPage; }
    // The id of the page above; empty for a root page.
    std::string GetParentID() const;
    void SetParentPage(engine::Maybe<DebugMenuPage> parent) { m_parentPage = parent.Get(); }
    const Templates& GetSubPageTemplates() const { return m_subPagesTemplates; }
    // Makes the buttons of the sub pages, once; they stay for as long as the page does.
    void ConstructSubPageButtons();

    virtual bool AllowInclusionInAutoReferencedDebugPages() const { return true; }
    // Called when the page's object has been switched on. A page with sub pages calls this base, too.
    virtual void OnPageOpened() { ConstructSubPageButtons(); }
    virtual void OnPageClosed() {}

    void Describe(engine::Fields& f) override;

private:
    std::string m_id;
    engine::List<std::string> m_tags;
    engine::Ref<engine::SceneObject> m_subPagesButtonRoot;
    Templates m_subPagesTemplates;
    std::shared_ptr<engine::Template> m_subPageButtonTemplate;
    OpenPageAction m_openPageAction;
    engine::Ref<DebugMenuPage> m_parentPage;
    bool m_hasButtons = false;
};

// A button that opens a page and shows its id.
class DebugMenuPageButton : public engine::Component {
public:
    void Initialise(std::string pageID, OpenPageAction onButtonPressed);
    const std::string& PageId() const { return m_pageID; }
    void OnButtonPressed();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Button> m_button;
    engine::Ref<engine::Label> m_text;
    std::string m_pageID;
    OpenPageAction m_onButtonPressed;
};

}  // namespace debug
