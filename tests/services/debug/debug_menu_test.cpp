/*
 * Runs the debug menu in a small engine whose pages, buttons and menu are templates written as
 * JSON in the fixture. Start builds the service from these files and the given settings and
 * registers it, and it must come before any use of Menu or Part. Tests then act on the menu as a
 * user would and look at which parts of the scene are active. A page class that records its calls
 * shows the order in which pages open and close.
 */
#include "services/debug/debug_menu.h"

#include <gmock/gmock.h>

#include "engine/app/preferences.h"
#include "engine/assets/assets.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/text_field.h"
#include "kit/debug/debug_menu_page.h"
#include "log_lines.h"
#include "services/debug/debug_menu_access_button.h"
#include "services/debug/debug_menu_service.h"
#include "services/debug/debug_menu_settings.h"
#include "test_engine.h"

namespace debug {
namespace {

using testing::ElementsAre;

// A page that records in which order pages open and close.
class TracingPage : public DebugMenuPage {
public:
    // Pages are created from templates, so the tests hold no pointer to them. The record is static
    // for that reason, and the fixture clears it before each test.
    static inline std::vector<std::string> s_calls;
    // The suffix tells whether the page's own object was already switched off when the call came.
    void OnPageOpened() override { s_calls.push_back("open " + GetID() + (Object().IsActive() ? "" : ", hidden")); }
    void OnPageClosed() override { s_calls.push_back("close " + GetID() + (Object().IsActive() ? "" : ", hidden")); }
};

// Registration lets the JSON below name this class as the type of a component.
const engine::Registered<TracingPage> s_tracingPage;

class DebugMenuTest : public testing::Test {
protected:
    DebugMenuTest() { TracingPage::s_calls.clear(); }
    // This runs before the members are destroyed, so the manager lets go of the service while it
    // still exists.
    ~DebugMenuTest() override { foundation::ServiceManager::Remove<DebugMenuService>(); }

    static std::string Page(const std::string& fields) {
        return R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "TracingPage", "Data": {)" + fields + "}}]}}";
    }
    void Start(DebugMenuOTASettings settings) {
        engine->RunFrame(0);
        service.emplace(engine->GetStage(), engine->GetAssets().Load<DebugMenuSettings>("Settings"), settings,
                        DebugMenuService::ConsoleOptions{{}, true});
        foundation::ServiceManager::Add(*service);
    }
    static DebugMenuOTASettings Open() {
        DebugMenuOTASettings settings;
        settings.enabled = true;
        settings.passwordRequired = false;
        return settings;
    }
    DebugMenu& Menu() { return *engine->GetStage().Find<DebugMenu>(); }
    engine::SceneObject& Part(const char* name) { return *Menu().Object().FindChild(name); }
    std::vector<std::string> Topics() {
        std::vector<std::string> topics;
        for (const engine::SceneObject* button : Part("Landing").Children()) {
            // Buttons that are switched off are left out, so the result is what a user would see
            // after a search.
            if (button->IsActive()) topics.push_back(button->Find<DebugMenuPageButton>()->PageId());
        }
        return topics;
    }

    // The settings list C before A, so the order of the topics can't come from there. B is no
    // topic but a page below "a", and the only one with a tag.
    TestEngine engine{{
        {"Settings.json", R"({"Type": "DebugMenuSettings", "Data": {
            "PageTemplates": ["C", "A"], "PageButtonTemplate": "Button", "DebugMenuTemplate": "Menu"}})"},
        {"A.json", Page(R"("ID": "a", "SubPagesTemplates": ["B"])")},
        {"B.json", Page(R"("ID": "B", "Tags": ["Hearts"])")},
        {"C.json", Page(R"("ID": "C")")},
        {"Button.json", R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "Label"}, {"Type": "Button"},
            {"Type": "DebugMenuPageButton", "Data": {"Button": "", "Text": ""}}]}})"},
        {"Menu.json",
         R"({"Type": "Template", "Data": {"Name": "Menu", "Rect": {}, "Active": false, "Components": [{"Type": "DebugMenu", "Data": {
            "PageRoot": "Pages", "LandingPageRoot": "Landing", "ButtonRoot": "Landing", "TopPanel": "Top", "PasswordPanel": "Password",
            "CloseButton": "Top/Close", "HideButton": "Top/Hide", "BackButton": "Top/Back", "Title": "Top", "SearchBar": "Search",
            "PasswordField": "Password"}}], "Children": [
              {"Name": "Pages", "Rect": {}}, {"Name": "Landing", "Rect": {}}, {"Name": "Search", "Rect": {}, "Components": [{"Type": "TextField"}]},
              {"Name": "Password", "Rect": {}, "Components": [{"Type": "TextField"}]},
              {"Name": "Top", "Rect": {}, "Components": [{"Type": "Label"}], "Children": [{"Name": "Close"}, {"Name": "Hide"}, {"Name": "Back"}]}]}})"},
        {"Access.json", R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "DebugMenuAccessButton"}]}})"},
    }};
    std::optional<DebugMenuService> service;
};

TEST_F(DebugMenuTest, TopicsStandInTheirOrderAndAreFoundByWhatIsBelowThem) {
    Start(Open());
    service->OnShowDebugMenu();
    engine->RunFrame(0);
    // Case doesn't count in the order: compared by character codes, "C" (67) would come before "a"
    // (97).
    EXPECT_THAT(Topics(), ElementsAre("a", "C"));
    Part("Search").Find<engine::TextField>()->SetText("HEART");
    // The text matches part of the tag "Hearts" in another case. The tag belongs to B, so the
    // topic above it, "a", is shown.
    EXPECT_THAT(Topics(), ElementsAre("a"));
    Part("Search").Find<engine::TextField>()->SetText("");
    EXPECT_THAT(Topics(), ElementsAre("a", "C"));
}

TEST_F(DebugMenuTest, LeadsToAPageAndBack) {
    Start(Open());
    service->OnShowDebugMenu();
    const engine::Label& title = *Part("Top").Find<engine::Label>();
    Menu().OpenPage("a");
    Menu().OpenPage("B");
    EXPECT_EQ(title.Text(), "B");
    // On a page, the way back takes the place of the button that closes the menu. Close returns
    // with the landing page.
    EXPECT_TRUE(Part("Top/Back").IsActiveInHierarchy());
    EXPECT_FALSE(Part("Top/Close").IsActiveInHierarchy());
    Menu().Back();
    Menu().Back();
    EXPECT_EQ(title.Text(), "Debug Menu");
    EXPECT_TRUE(Part("Top/Close").IsActiveInHierarchy());
    // Going down, the old page closes before the new one opens. Going back, the page above opens
    // before the lower one closes. Only the last page is still active when it is closed.
    EXPECT_THAT(TracingPage::s_calls, ElementsAre("open a", "close a, hidden", "open B", "open a", "close B, hidden", "close a"));
}

TEST_F(DebugMenuTest, OnlyTheRightPasswordOpensIt) {
    DebugMenuOTASettings settings = Open();
    settings.passwordRequired = true;
    struct Case {
        std::string password, typed;
        bool opens;
    };
    // The order counts, because an accepted password is remembered. The wrong spelling must come
    // before the right one, and the last case shows that having entered "Sesame" doesn't help with
    // another password. An empty password opens for nobody, not even for empty input.
    for (const Case& each : {Case{"Sesame", "sesame", false}, Case{"Sesame", "Sesame", true}, Case{"", "", false}}) {
        settings.password = each.password;
        Start(settings);
        service->OnShowDebugMenu();
        ASSERT_TRUE(Part("Password").IsActiveInHierarchy());
        Part("Password").Find<engine::TextField>()->SetText(each.typed);
        Menu().SubmitPassword();
        EXPECT_EQ(Part("Landing").IsActiveInHierarchy(), each.opens) << each.password;

        Menu().Close();
        service->OnShowDebugMenu();
        EXPECT_EQ(Part("Landing").IsActiveInHierarchy(), each.opens) << "the device remembers who may come back";
        Menu().Hide();
        EXPECT_FALSE(Menu().Object().IsActive());
        foundation::ServiceManager::Remove<DebugMenuService>();
        // The old menu must be gone at once, or Menu could find it in the next round instead of
        // the new one.
        Menu().Object().DestroyNow();
    }
}

TEST_F(DebugMenuTest, TheAccessButtonCountsItsTaps) {
    DebugMenuOTASettings settings = Open();
    settings.numClicksToOpen = 3;
    Start(settings);
    DebugMenuAccessButton& button =
        *engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Access")).Find<DebugMenuAccessButton>();
    // The third tap opens the menu and the count starts again, so the fourth does nothing.
    for (const bool opens : {false, false, true, false}) {
        // Closing first makes sure that an active menu is due to this tap. It doesn't reset the
        // count, or the third tap would not open anything.
        Menu().Close();
        button.ShowDebugMenu();
        EXPECT_EQ(Menu().Object().IsActive(), opens);
    }
}

TEST_F(DebugMenuTest, PagesCanBeAddedWhileItRuns) {
    Start(Open());
    DebugMenuPage& page = *engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("C")).Find<DebugMenuPage>();
    // The template gives the page the ID "C", which a topic already has, so it gets its own before
    // it is added.
    page.SetID("Added");
    service->AddDynamicDebugMenuPage(page);
    EXPECT_THAT(Topics(), ElementsAre("a", "Added", "C"));
    {
        LogLines log;
        service->AddDynamicDebugMenuPage(page);
        EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("already in the list")));
    }
    service->OnShowDebugMenu();
    Menu().OpenPage("Added");
    // The menu shows the very object that was added, not a copy of it.
    EXPECT_TRUE(page.Object().IsActiveInHierarchy());

    // The Ref can tell when its page is gone. Removing destroys the page, so the plain reference
    // must not be used afterwards.
    const engine::Ref<DebugMenuPage> removed = page;
    service->RemoveDynamicDebugMenuPage(page);
    EXPECT_FALSE(removed);
    EXPECT_THAT(Topics(), ElementsAre("a", "C"));
}

}  // namespace
}  // namespace debug
