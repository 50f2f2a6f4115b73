#pragma once

#include <string>
#include <vector>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/data/value.h"

namespace support {

// What the support team sees beside a conversation.
struct SupportDetails {
    engine::Value Metadata = engine::Value::Object{};
    std::vector<std::string> Tags;
    engine::OrderedMap<std::string, std::vector<std::string>> CustomIssueFields;
};

// A help desk, whichever it is.
class ICustomerSupportProvider {
public:
    virtual ~ICustomerSupportProvider() = default;

    // Who the player is. A change counts from the next login.
    std::string Name, UserID, AuthToken;
    // What the help desk is told with a message. A change counts from the next screen.
    SupportDetails Details;

    // Begins its work. Until then the help desk hears of nobody, and nothing else may be asked of it.
    virtual void Install() = 0;
    virtual bool LoggedIn() const = 0;
    virtual void Login() = 0;
    virtual void Logout() = 0;

    virtual void ShowConversation(const std::string& conversationPrefill) = 0;
    virtual void ShowFaqSection(const std::string& sectionPublishId) = 0;
    virtual void ShowSingleFaq(const std::string& questionPublishId) = 0;
    virtual void ShowFaq() = 0;
    // Asks for the number of unread messages: the help desk's server if `isRemote`, otherwise the phone.
    virtual void RequestUnreadMessagesCount(bool isRemote) = 0;

    virtual void LeaveBreadCrumb(const std::string& breadCrumb) = 0;
    virtual void ClearBreadCrumbs() = 0;
    virtual void DebugLog(const std::string& debugTag, const std::string& debugMessage) = 0;
    virtual void SetLanguage(const std::string& languageCode) = 0;

    // Called once a frame; the events come from here only.
    virtual void Update() = 0;
    engine::Listeners<> OnSessionBegan, OnSessionEnded;
    engine::Listeners<const std::string&> OnConversationStarted, OnUserRepliedToConversation;
    engine::Listeners<int> OnDidReceiveUnreadMessagesCount;
};

// The provider of a device without a help desk.
class DummyProvider : public ICustomerSupportProvider {
public:
    void Install() override {}
    bool LoggedIn() const override { return m_isLoggedIn; }
    void Login() override { m_isLoggedIn = true; }
    void Logout() override { m_isLoggedIn = false; }

    void ShowConversation(const std::string&) override {}
    void ShowFaqSection(const std::string&) override {}
    void ShowSingleFaq(const std::string&) override {}
    void ShowFaq() override {}
    void RequestUnreadMessagesCount(bool) override {}
    void LeaveBreadCrumb(const std::string&) override {}
    void ClearBreadCrumbs() override {}
    void DebugLog(const std::string&, const std::string&) override {}
    void SetLanguage(const std::string&) override {}
    void Update() override {}

private:
    bool m_isLoggedIn = false;
};

}  // namespace support
