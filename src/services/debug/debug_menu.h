#pragma once

#include <functional>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
class Template;
class TextField;
}  // namespace engine

namespace debug {

class DebugMenuPage;
class DebugMenuPageButton;
class DebugMenuSettings;

enum class DebugMenuState { PasswordSection, LandingPage, ViewingPage };

// The testers' menu on the screen: a page for each topic, their sub pages, and a search that finds those by their tags.
class DebugMenu : public engine::Component {
public:
    // Makes all pages anew, except for those that were added at run time.
    void Init(const DebugMenuSettings& settings, const engine::List<engine::Ref<DebugMenuPage>>& dynamicPages);

    // Puts Init off until somebody opens the menu, which most runs never do.
    void InitWhenNeeded(std::function<void()> init) { m_init = std::move(init); }

    // Opens the menu, unless the settings keep it shut. A tester who is new here is asked for the password.
    void Show();
    void SubmitPassword();
    // Close puts the menu away for a moment. Hide closes it for good, and the log with it: the tester needs the password again.
    void Close();
    void Hide();

    // Opens all pages of that id.
    void OpenPage(const std::string& id);
    // Goes to the page above, or to the topics.
    void Back();
    void SetState(DebugMenuState state);
    engine::Maybe<DebugMenuPage> GetPageForButton(const std::string& id) const;

    void OnSearchTermUpdated(const std::string& searchTerm);
    void ResetSearch();

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void Prepare();
    void Clear(const engine::List<engine::Ref<DebugMenuPage>>& dynamicPages);
    DebugMenuPage& CreatePage(const engine::Template& original, engine::Maybe<DebugMenuPage> parent, const DebugMenuSettings& settings);
    void AdoptPage(DebugMenuPage& page, const DebugMenuSettings& settings);
    void CreateButtons(const DebugMenuSettings& settings);
    void ShowLandingPage();

    engine::Ref<engine::SceneObject> m_pageRoot, m_landingPageRoot, m_buttonRoot, m_topPanel, m_passwordPanel;
    engine::Ref<engine::SceneObject> m_closeButton, m_hideButton, m_backButton;
    engine::Ref<engine::Label> m_title;
    engine::Ref<engine::TextField> m_searchBar, m_passwordField;

    engine::List<engine::Ref<DebugMenuPage>> m_pages;          // sorted by their ids
    engine::List<engine::Ref<DebugMenuPageButton>> m_buttons;  // one for each topic
    std::string m_currentPageID;
    std::function<void()> m_init;
};

}  // namespace debug
