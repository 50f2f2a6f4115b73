#pragma once

#include <vector>

#include "services/support/help_desk_platform.h"
#include "stand_ins/device/test_sheets.h"

namespace stand_ins {

// A help desk that answers every message at once. It keeps who is logged in, and what its last screen was opened with.
class HelpDesk : public engine::Living, public support::IHelpDeskPlatform {
public:
    explicit HelpDesk(TestSheets& sheets) : m_sheets(sheets) {}

    engine::Value user;  // null while nobody is logged in
    engine::Value configuration;
    int unreadMessages = 0;
    std::vector<std::string> breadCrumbs;  // the game's breadcrumbs and the lines of its log
    std::string language;

    void Install(const std::string&, const std::string& domain) override { m_domain = domain; }
    void SetEventsListener(support::IHelpDeskEventsListener* listener) override { m_listener = listener; }
    void Login(const engine::Value& newUser) override { user = newUser; }
    void Logout() override { user = nullptr; }

    void ShowConversation(const engine::Value& with) override;
    void ShowFaqs(const engine::Value& with) override { Show("Questions and answers", with); }
    void ShowFaqSection(const std::string& id, const engine::Value& with) override { Show("Questions about " + id, with); }
    void ShowSingleFaq(const std::string& id, const engine::Value& with) override { Show("Question " + id, with); }
    void RequestUnreadMessageCount(bool) override;

    void LeaveBreadCrumb(const std::string& breadCrumb) override { breadCrumbs.push_back(breadCrumb); }
    void ClearBreadCrumbs() override { breadCrumbs.clear(); }
    void DebugLog(const std::string& tag, const std::string& message) override { breadCrumbs.push_back(tag + ": " + message); }
    void SetLanguage(const std::string& languageCode) override { language = languageCode; }

    void Raise(std::string event, engine::Value data = {}) const;

private:
    engine::Task<> Show(std::string page, engine::Value with);

    TestSheets& m_sheets;
    support::IHelpDeskEventsListener* m_listener = nullptr;
    std::string m_domain;
};

}  // namespace stand_ins
