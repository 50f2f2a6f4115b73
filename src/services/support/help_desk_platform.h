#pragma once

#include <string>

#include "engine/data/value.h"

namespace support {

// Hears the help desk's events, which come on any thread.
class IHelpDeskEventsListener {
public:
    static constexpr const char* k_sessionStarted = "sessionStarted";
    static constexpr const char* k_sessionEnded = "sessionEnded";
    static constexpr const char* k_conversationStart = "conversationStart";                    // its data: "message"
    static constexpr const char* k_messageAdd = "messageAdd";                                  // its data: "type", "body"
    static constexpr const char* k_receivedUnreadMessageCount = "receivedUnreadMessageCount";  // its data: "count", as a text

    virtual ~IHelpDeskEventsListener() = default;
    virtual void HandleEvent(std::string name, engine::Value data) = 0;
    virtual void AuthenticationFailedForUser(const std::string& reason) = 0;
};

// The help desk on the phone, with screens of its own.
class IHelpDeskPlatform {
public:
    virtual ~IHelpDeskPlatform() = default;

    virtual void Install(const std::string& appId, const std::string& domain) = 0;
    // Sets who hears the events; null ends the calls.
    virtual void SetEventsListener(IHelpDeskEventsListener* listener) = 0;

    virtual void Login(const engine::Value& user) = 0;
    virtual void Logout() = 0;

    virtual void ShowConversation(const engine::Value& configuration) = 0;
    virtual void ShowFaqs(const engine::Value& configuration) = 0;
    virtual void ShowFaqSection(const std::string& sectionPublishId, const engine::Value& configuration) = 0;
    virtual void ShowSingleFaq(const std::string& questionPublishId, const engine::Value& configuration) = 0;
    virtual void RequestUnreadMessageCount(bool fromServer) = 0;

    // Adds a note that the support team sees beside the next conversation.
    virtual void LeaveBreadCrumb(const std::string& breadCrumb) = 0;
    virtual void ClearBreadCrumbs() = 0;
    virtual void DebugLog(const std::string& tag, const std::string& message) = 0;
    virtual void SetLanguage(const std::string& languageCode) = 0;
};

}  // namespace support
