#pragma once

#include <functional>
#include <optional>

#include "engine/base/task.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/service_manager.h"
#include "services/support/customer_support_provider.h"

namespace backend {
class GameManagerService;
}

namespace clans {
struct ResourceReportResponse;
}

namespace framework {
class ITimeProvider;
}

namespace support {

// Opens the help desk's screens as the player, and files reports of abuse. A report goes to the backend's moderators first; its
// conversation is held under an identity of its own, and the player is logged in again when that ends.
class CustomerSupportService : public engine::Living, public foundation::IService {
public:
    enum class ReportResult { Success, ErrorReportBanActive, ErrorMissingData, ErrorAlreadyReported, ErrorUnprocessableId, ErrorGeneric };
    // The first words of a conversation. Without them it begins with a sentence that names what is reported.
    using Prefill = std::optional<std::string>;

    CustomerSupportService(backend::GameManagerService& gameManagerService, const framework::ITimeProvider& timeService,
                           ICustomerSupportProvider& provider, foundation::StoreVendor storeVendor);

    // The help desk, for its events, the player's name and token, bread crumbs, the language and the number of unread messages.
    ICustomerSupportProvider& Provider() const { return m_supportProvider; }

    const std::string& GetUserID() const { return m_userId; }
    // Sets the player's id, and logs in anew.
    void SetUserID(std::string userID);
    // The player's details; they reach the help desk with the next login.
    SupportDetails Details;

    void ShowConversation(const std::string& conversationPrefill);
    void ShowFaqSection(const std::string& sectionPublishId);
    void ShowSingleFaq(const std::string& questionPublishId);
    void ShowFaq();

    // Reports a player's name. The player is named by an id, or by an address that ends in it.
    engine::Task<ReportResult> ReportPlayerNameAsync(const std::string& playerIdLink, const std::string& playerName,
                                                     const std::string& filteredPlayerName, const Prefill& message = {});
    // Reports a clan. Its description may be empty, but not absent.
    engine::Task<ReportResult> ReportClanNameOrDescriptionAsync(const std::string& clanId, const std::string& clanName,
                                                                const std::string& filteredClanName,
                                                                const std::optional<std::string>& clanDescription,
                                                                const std::optional<std::string>& filteredClanDescription,
                                                                const Prefill& message = {});
    engine::Task<ReportResult> ReportClanChatMessageAsync(const std::string& messageId, const std::string& clanId,
                                                          const std::string& senderPlayerId, const std::string& message,
                                                          const std::string& filteredMessage, bool flagged,
                                                          const Prefill& messageToUser = {});
    // Whether the player is banned from reporting others. Whoever's profile can't be read isn't.
    engine::Task<bool> IsUserBannedFromReportAsync();

    void HandleUpdate(float) override { m_supportProvider.Update(); }

private:
    struct Report {
        bool isComplete = false;
        std::function<engine::Task<clans::ResourceReportResponse>()> post;
        engine::Value metadata;
        std::string tag, prefill;
    };

    engine::Task<ReportResult> File(Report report);
    void LoginForSupport();
    void LoginAs(std::string userId, SupportDetails details);

    ICustomerSupportProvider& m_supportProvider;
    backend::GameManagerService& m_gameManagerService;
    const framework::ITimeProvider& m_timeService;
    const foundation::StoreVendor m_storeVendor;
    std::string m_userId;
};

}  // namespace support
