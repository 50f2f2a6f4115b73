/*
 * Declares the settings asset and the provider that stands between the game and the phone's help
 * desk. The provider registers itself as the listener in Install and withdraws in its destructor.
 * Private inheritance keeps the listener's side away from the game's code, which has to call
 * Update for events to arrive.
 */
#pragma once

#include <deque>
#include <mutex>
#include <optional>
#include <utility>

#include "engine/assets/asset.h"
#include "services/support/customer_support_provider.h"
#include "services/support/help_desk_platform.h"

namespace support {

class HelpDeskSettings : public engine::Asset {
public:
    static constexpr const char* k_path = "QuorvelPlugins/HelpDeskSettings";

    std::string DomainName, AndroidAppId, IosAppId;

    void Describe(engine::Fields& f) override;
};

// Gives the game the phone's help desk. The help desk's events wait for the main thread.
class HelpDeskProvider : public ICustomerSupportProvider, private IHelpDeskEventsListener {
public:
    // Copies the id and the domain out of the settings, which needn't outlive the provider. The
    // platform must, as the destructor still calls it.
    HelpDeskProvider(IHelpDeskPlatform& sdk, const HelpDeskSettings& settings)
        : m_sdk(sdk), m_appId(settings.AndroidAppId), m_domain(settings.DomainName) {}
    // Without this the help desk would go on calling a destroyed object.
    ~HelpDeskProvider() override { m_sdk.SetEventsListener(nullptr); }

    void Install() override;
    bool LoggedIn() const override { return m_isLoggedIn; }
    // Logs the player in, who stays anonymous without a user id.
    void Login() override;
    void Logout() override;

    void ShowConversation(const std::string& conversationPrefill) override;
    void ShowFaqSection(const std::string& id) override { m_sdk.ShowFaqSection(id, Configuration()); }
    void ShowSingleFaq(const std::string& id) override { m_sdk.ShowSingleFaq(id, Configuration()); }
    void ShowFaq() override { m_sdk.ShowFaqs(Configuration()); }
    void RequestUnreadMessagesCount(bool isRemote) override { m_sdk.RequestUnreadMessageCount(isRemote); }

    void LeaveBreadCrumb(const std::string& breadCrumb) override { m_sdk.LeaveBreadCrumb(breadCrumb); }
    void ClearBreadCrumbs() override { m_sdk.ClearBreadCrumbs(); }
    void DebugLog(const std::string& tag, const std::string& message) override { m_sdk.DebugLog(tag, message); }
    void SetLanguage(const std::string& languageCode) override { m_sdk.SetLanguage(languageCode); }

    void Update() override;

private:
    using Event = std::pair<std::string, engine::Value>;

    void HandleEvent(std::string name, engine::Value data) override;
    void AuthenticationFailedForUser(const std::string& reason) override;
    // Gives the oldest event, or none when the queue is empty.
    std::optional<Event> TakeEvent();
    void Raise(const std::string& name, const engine::Value& data) const;
    engine::Value Configuration() const;

    IHelpDeskPlatform& m_sdk;
    const std::string m_appId, m_domain;
    // Says that a login was requested; Login doesn't wait for the help desk's answer.
    bool m_isLoggedIn = false;
    // Guards m_eventQueue, which can be filled on one thread while another empties it.
    std::mutex m_queueMutex;
    std::deque<Event> m_eventQueue;
};

}  // namespace support
