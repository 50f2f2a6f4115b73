#include "services/debug/debug_menu.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/text_field.h"
#include "kit/debug/alphabetical_order.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/menu_note.h"
#include "services/debug/debug_menu_service.h"
#include "services/debug/debug_menu_settings.h"
#include "services/debug/debug_menu_storage.h"

namespace debug {

namespace {

const engine::Registered<DebugMenu> s_debugMenu;

constexpr const char* k_defaultTitle = "Debug Menu";

bool Matches(const DebugMenuPage& page, const std::string& term) {
    const auto tags = page.GetSearchTags();
    return std::ranges::any_of(tags, [&](const std::string& tag) { return engine::ToLower(tag).find(term) != std::string::npos; });
}

}  // namespace

void DebugMenu::Describe(engine::Fields& f) {
    f("PageRoot", m_pageRoot)("LandingPageRoot", m_landingPageRoot)("ButtonRoot", m_buttonRoot)("TopPanel", m_topPanel);
    f("Title", m_title)("CloseButton", m_closeButton)("HideButton", m_hideButton)("BackButton", m_backButton);
    f("SearchBar", m_searchBar)("PasswordField", m_passwordField)("PasswordPanel", m_passwordPanel);
    f("Close", &DebugMenu::Close)("Hide", &DebugMenu::Hide)("Back", &DebugMenu::Back)("SubmitPassword", &DebugMenu::SubmitPassword);
}

void DebugMenu::OnStarted() {
    Object().GetStage().KeepAcrossLoads(Object());
    m_searchBar->Changed().Add(this, &DebugMenu::OnSearchTermUpdated);
    m_searchBar->SetText("");
    ResetSearch();
}

void DebugMenu::Init(const DebugMenuSettings& settings, const engine::List<engine::Ref<DebugMenuPage>>& dynamicPages) {
    m_init = nullptr;
    m_pageRoot->SetActive(false);  // switched off before the pages are made, so that they don't start until somebody opens them
    Clear(dynamicPages);
    for (const std::string& path : settings.PageTemplates) {
        if (const auto page = GetEngine().GetAssets().Load<engine::Template>(path)) {
            CreatePage(*page, nullptr, settings);
        } else {
            engine::WriteLog(engine::LogLevel::Error, "The menu lacks its page " + path);
        }
    }
    for (const auto& page : dynamicPages) AdoptPage(*page, settings);
    std::ranges::stable_sort(m_pages, AlphabeticalOrder(), [](const auto& page) -> const std::string& { return page->GetID(); });
    CreateButtons(settings);
}

void DebugMenu::Prepare() {
    if (const auto init = std::exchange(m_init, nullptr)) init();
}

void DebugMenu::Clear(const engine::List<engine::Ref<DebugMenuPage>>& dynamicPages) {
    m_pages.clear();
    m_buttons.clear();
    const auto pages = m_pageRoot->Children();
    for (auto child = pages.rbegin(); child != pages.rend(); ++child) {
        const auto page = (*child)->Find<DebugMenuPage>();
        if (!page || !dynamicPages.Contains(*page)) {
            (*child)->DestroyNow();
            continue;
        }
        (*child)->SetParent(nullptr);
        Object().GetStage().KeepAcrossLoads(**child);
    }
    for (engine::SceneObject* button : engine::List(m_buttonRoot->Children())) button->DestroyNow();
}

DebugMenuPage& DebugMenu::CreatePage(const engine::Template& original, engine::Maybe<DebugMenuPage> parent,
                                     const DebugMenuSettings& settings) {
    engine::SceneObject& object = Object().GetStage().Create(original, &*m_pageRoot);
    object.SetActive(false);
    DebugMenuPage& page = *object.Find<DebugMenuPage>();
    page.Initialise(settings.PageButtonTemplate, [this](const std::string& id) { OpenPage(id); });
    page.SetParentPage(parent);
    m_pages.Add(page);
    for (const auto& subPage : page.GetSubPageTemplates()) page.AddTags(CreatePage(*subPage, page, settings).GetSearchTags());
    return page;
}

void DebugMenu::AdoptPage(DebugMenuPage& page, const DebugMenuSettings& settings) {
    engine::SceneObject& object = page.Object();
    object.SetActive(false);
    page.Initialise(settings.PageButtonTemplate, [this](const std::string& id) { OpenPage(id); });
    page.SetParentPage(nullptr);
    object.SetParent(&*m_pageRoot, engine::Keep::Local);
    engine::RectPlacement placement = object.Placement();
    placement.SetOffsets({0, 0}, {0, 0});
    object.SetPlacement(placement);
    if (!page.GetSubPageTemplates().empty()) {
        engine::WriteLog(engine::LogLevel::Error, "Sub Pages for Dynamic Pages not currently supported");
    }
    m_pages.Add(page);
}

void DebugMenu::CreateButtons(const DebugMenuSettings& settings) {
    for (const auto& page : m_pages) {
        if (!page->IsRootPage()) continue;
        DebugMenuPageButton& button = *Object().GetStage().Create(*settings.PageButtonTemplate, &*m_buttonRoot).Find<DebugMenuPageButton>();
        button.Initialise(page->GetID(), [this](const std::string& id) { OpenPage(id); });
        m_buttons.Add(button);
    }
}

void DebugMenu::Show() {
    const auto service = foundation::ServiceManager::Get<DebugMenuService>();
    const bool isAllowed = service && service->RemoteSettings().enabled;
    Object().SetActive(isAllowed);
    if (!isAllowed) return;
    Prepare();
    const bool isKnown = !service->RemoteSettings().passwordRequired || DebugMenuStorage::IsDebugPlayer(GetEngine().GetPreferences());
    SetState(isKnown ? DebugMenuState::LandingPage : DebugMenuState::PasswordSection);
}

// Opens the menu if the password is right. While the settings have no password, nothing that is typed opens it.
void DebugMenu::SubmitPassword() {
    const std::string typed = m_passwordField->Text();
    m_passwordField->SetText("");
    const auto service = foundation::ServiceManager::Get<DebugMenuService>();
    if (!service || typed.empty() || typed != service->RemoteSettings().password) return Hide();
    DebugMenuStorage::SetIsDebugPlayer(GetEngine().GetPreferences(), true);
    SetState(DebugMenuState::LandingPage);
}

void DebugMenu::Close() { Object().SetActive(false); }

void DebugMenu::Hide() {
    Close();
    if (const auto service = foundation::ServiceManager::Get<DebugMenuService>()) service->OnHideDebug();
}

// Opens all pages with this id, and calls OnPageOpened also on those that are open already. The list is copied, because pages may
// change the menu meanwhile.
void DebugMenu::OpenPage(const std::string& id) {
    const std::string wanted = id;
    Prepare();
    SetState(DebugMenuState::ViewingPage);
    m_currentPageID = wanted;
    for (const auto& page : engine::List(m_pages)) {
        if (!page) continue;
        if (page->GetID() == wanted) {
            page->Object().SetActive(true);
            Guarded(*page, "OnPageOpened", [&] { page->OnPageOpened(); });
        } else if (page->Object().IsActive()) {
            page->Object().SetActive(false);
            Guarded(*page, "OnPageClosed", [&] { page->OnPageClosed(); });
        }
    }
    m_title->SetText(wanted);
}

void DebugMenu::Back() {
    const auto page = GetPageForButton(m_currentPageID);
    if (!page) return;
    if (page->IsRootPage()) {
        SetState(DebugMenuState::LandingPage);
    } else {
        OpenPage(page->GetParentID());
    }
}

engine::Maybe<DebugMenuPage> DebugMenu::GetPageForButton(const std::string& id) const {
    const auto found = std::ranges::find_if(m_pages, [&](const auto& page) { return page && page->GetID() == id; });
    return found == m_pages.end() ? nullptr : found->Get();
}

void DebugMenu::SetState(DebugMenuState state) {
    // hides the menu's note, which was about the page that was shown before
    if (const auto note = Object().FindInChildren<MenuNote>()) note->Object().SetActive(false);
    m_passwordPanel->SetActive(state == DebugMenuState::PasswordSection);
    m_topPanel->SetActive(state != DebugMenuState::PasswordSection);
    m_landingPageRoot->SetActive(state == DebugMenuState::LandingPage);
    m_pageRoot->SetActive(state == DebugMenuState::ViewingPage);
    if (state == DebugMenuState::PasswordSection) return;
    m_closeButton->SetActive(state == DebugMenuState::LandingPage);
    m_hideButton->SetActive(state == DebugMenuState::LandingPage);
    m_backButton->SetActive(state == DebugMenuState::ViewingPage);
    if (state == DebugMenuState::LandingPage) ShowLandingPage();
}

void DebugMenu::ShowLandingPage() {
    m_currentPageID.clear();
    for (const auto& page : engine::List(m_pages)) {
        if (!page || !page->Object().IsActive()) continue;
        Guarded(*page, "OnPageClosed", [&] { page->OnPageClosed(); });
        page->Object().SetActive(false);
    }
    m_title->SetText(k_defaultTitle);
}

void DebugMenu::ResetSearch() {
    for (const auto& button : m_buttons) button->Object().SetActive(true);
}

void DebugMenu::OnSearchTermUpdated(const std::string& searchTerm) {
    const std::string term = engine::ToLower(searchTerm);
    for (const auto& button : m_buttons) {
        const auto page = GetPageForButton(button->PageId());
        button->Object().SetActive(page && Matches(*page, term));
    }
}

}  // namespace debug
