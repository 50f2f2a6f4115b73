/*
 * Logs the player in at the help desk before each of its screens, and takes reports of abuse to
 * the backend first. The three report methods only gather their data into a Report; File then
 * checks for a ban and for completeness, posts the report, and opens a conversation under an
 * identity made for it. Every login goes through LoginAs, which replaces the one before. When the
 * help desk's session ends, its event logs the player in again. The provider has to be installed
 * before any of this, as even SetUserID logs in.
 */
#include "services/support/customer_support_service.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>

#include "engine/base/enum_names.h"
#include "kit/framework/time/time_provider.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/player_data/player_profile_service.h"
#include "services/clans/gm_moderation_service.h"

namespace support {

namespace {

constexpr int k_alreadyReportedCode = 409, k_unprocessableIdCode = 422;

// The id without the address in front: the part after the separator, if that occurs exactly once.
std::string SanitiseResourceId(const std::string& resourceId, std::string_view separator) {
    // With the separator "players/", "a/players/42" gives "42". Text without the separator is
    // taken for a bare id, and "players/1/players/2" stays whole because the first and last finds
    // differ.
    const std::size_t first = resourceId.find(separator);
    if (first == std::string::npos || first != resourceId.rfind(separator)) return resourceId;
    return resourceId.substr(first + separator.size());
}

bool AreAllGiven(std::initializer_list<std::string_view> texts) { return std::ranges::none_of(texts, &std::string_view::empty); }

}  // namespace

CustomerSupportService::CustomerSupportService(backend::GameManagerService& gameManagerService, const framework::ITimeProvider& timeService,
                                               ICustomerSupportProvider& provider, foundation::StoreVendor storeVendor)
    : m_supportProvider(provider), m_gameManagerService(gameManagerService), m_timeService(timeService), m_storeVendor(storeVendor) {
    provider.OnSessionEnded.Add(this, &CustomerSupportService::LoginForSupport);
}

void CustomerSupportService::SetUserID(std::string userID) {
    m_userId = std::move(userID);
    LoginForSupport();
}

// Passes copies, so the store's name that LoginAs adds doesn't end up in the player's own Details.
void CustomerSupportService::LoginForSupport() { LoginAs(m_userId, Details); }

void CustomerSupportService::LoginAs(std::string userId, SupportDetails details) {
    using enum foundation::StoreVendor;
    // Logs out first, because the provider takes up a changed id only with a new login.
    if (m_supportProvider.LoggedIn()) m_supportProvider.Logout();
    if (m_storeVendor == Apple || m_storeVendor == GooglePlay || m_storeVendor == Amazon)
        details.Metadata.Set("StoreVendor", engine::EnumName(m_storeVendor));
    m_supportProvider.UserID = std::move(userId);
    m_supportProvider.Details = std::move(details);
    m_supportProvider.Login();
}

void CustomerSupportService::ShowConversation(const std::string& conversationPrefill) {
    // Logs in even if the player already is, so that changed Details are sent and a report's
    // identity doesn't last into this screen. The other screens do the same.
    LoginForSupport();
    m_supportProvider.ShowConversation(conversationPrefill);
}

void CustomerSupportService::ShowFaqSection(const std::string& sectionPublishId) {
    LoginForSupport();
    m_supportProvider.ShowFaqSection(sectionPublishId);
}

void CustomerSupportService::ShowSingleFaq(const std::string& questionPublishId) {
    LoginForSupport();
    m_supportProvider.ShowSingleFaq(questionPublishId);
}

void CustomerSupportService::ShowFaq() {
    LoginForSupport();
    m_supportProvider.ShowFaq();
}

auto CustomerSupportService::ReportPlayerNameAsync(const std::string& playerIdLink, const std::string& playerName,
                                                   const std::string& filteredPlayerName, const Prefill& message)
    -> engine::Task<ReportResult> {
    // An address that ends in the separator leaves an empty id, which then counts as missing.
    const std::string playerId = SanitiseResourceId(playerIdLink, "players/");
    // The lambda copies the texts, so the caller's strings may go before the task has finished.
    // The backend and the metadata get both forms of the name, the default opening words only the
    // filtered one.
    return File({
        .isComplete = AreAllGiven({playerId, playerName, filteredPlayerName}),
        .post = [=,
                 this] { return m_gameManagerService.ModerationService().PostReportPlayerAsync(playerId, playerName, filteredPlayerName); },
        .metadata = engine::Value::Object{{"Reported Player Id", playerId},
                                          {"Reported Player Name", playerName},
                                          {"Reported Player Filtered Name", filteredPlayerName}},
        .tag = "username_abuse",
        .prefill = message.value_or("Hello, I would like to report this player: " + filteredPlayerName),
    });
}

auto CustomerSupportService::ReportClanNameOrDescriptionAsync(const std::string& clanId, const std::string& clanName,
                                                              const std::string& filteredClanName,
                                                              const std::optional<std::string>& clanDescription,
                                                              const std::optional<std::string>& filteredClanDescription,
                                                              const Prefill& message) -> engine::Task<ReportResult> {
    // Covers an absent description, as the metadata is built before File can refuse the report.
    // The backend call gets the optionals themselves.
    const std::string description = clanDescription.value_or(""), filtered = filteredClanDescription.value_or("");
    const auto post = [=, this] {
        return m_gameManagerService.ModerationService().PostReportClanAsync(clanId, clanName, filteredClanName, clanDescription,
                                                                            filteredClanDescription);
    };
    return File({
        .isComplete = AreAllGiven({clanId, clanName, filteredClanName}) && clanDescription && filteredClanDescription,
        .post = post,
        .metadata = engine::Value::Object{{"Reported Clan Id", clanId},
                                          {"Reported Clan Name", clanName},
                                          {"Reported Filtered Clan Name", filteredClanName},
                                          {"Reported Clan Description", description},
                                          {"Reported Filtered Clan Description", filtered}},
        .tag = "clan_namedescription_abuse",
        .prefill = message.value_or(
            fmt::format("Hello, I would like to report the following clan:\nName: {}\nDescription: {}", filteredClanName, filtered)),
    });
}

auto CustomerSupportService::ReportClanChatMessageAsync(const std::string& messageId, const std::string& clanId,
                                                        const std::string& senderPlayerId, const std::string& message,
                                                        const std::string& filteredMessage, bool flagged, const Prefill& messageToUser)
    -> engine::Task<ReportResult> {
    // The clan, the sender and the flag go into the metadata alone; the backend gets the message's
    // id and its two texts.
    return File({
        .isComplete = AreAllGiven({messageId, clanId, senderPlayerId, message, filteredMessage}),
        .post = [=,
                 this] { return m_gameManagerService.ModerationService().PostReportChatMessageAsync(messageId, message, filteredMessage); },
        .metadata = engine::Value::Object{{"Reported Message Id", messageId},
                                          {"Reported Clan Id", clanId},
                                          {"Reported Sender Id", senderPlayerId},
                                          {"Reported Message", message},
                                          {"Reported Filtered Message", filteredMessage},
                                          {"Reported Message Flagged", flagged}},
        .tag = "clan_chatmessage_abuse",
        .prefill = messageToUser.value_or("Hello, I would like to report the following chat message:\n" + filteredMessage),
    });
}

auto CustomerSupportService::File(Report report) -> engine::Task<ReportResult> {
    // The ban comes before the check for missing data, so a banned player gets that answer
    // whatever was entered. The help desk isn't touched until the post has succeeded, so a failure
    // leaves the login as it was.
    if (co_await IsUserBannedFromReportAsync()) co_return ReportResult::ErrorReportBanActive;
    if (!report.isComplete) co_return ReportResult::ErrorMissingData;
    if (const clans::ResourceReportResponse answer = co_await report.post(); answer.WasError) {
        // 409 and 422 have results of their own; any other error, such as 500, ends as
        // ErrorGeneric.
        if (answer.StatusCode == k_alreadyReportedCode) co_return ReportResult::ErrorAlreadyReported;
        co_return answer.StatusCode == k_unprocessableIdCode ? ReportResult::ErrorUnprocessableId : ReportResult::ErrorGeneric;
    }
    // Makes an id from the player's and the time: "p7" at 1700000000 becomes
    // "p7_report1700000000". The report's metadata and tag take the place of Details for this
    // login.
    LoginAs(fmt::format("{}_report{}", m_userId.empty() ? "AnonymousReporter" : m_userId, m_timeService.UtcNow().ToUnixSeconds()),
            {.Metadata = report.metadata, .Tags = {report.tag}});
    // Cleared before the screen opens, so the crumbs left so far don't go with the report.
    m_supportProvider.ClearBreadCrumbs();
    m_supportProvider.ShowConversation(report.prefill);
    co_return ReportResult::Success;
}

engine::Task<bool> CustomerSupportService::IsUserBannedFromReportAsync() {
    backend::GMPlayerProfileService& profiles = m_gameManagerService.PlayerProfileService();
    if (!profiles.Initialised()) co_return false;
    const backend::GetPlayerProfileResponse profile = co_await profiles.TryLoadRemoteAsync();
    if (profile.WasError || !profile.reportBan) co_return false;

    const std::string& expiry = profile.reportBan->expireAt;
    // A ban without an expiry holds at any time.
    if (expiry.empty()) co_return true;
    std::uint64_t seconds = 0;
    const auto [end, error] = std::from_chars(expiry.data(), expiry.data() + expiry.size(), seconds);
    // The whole text has to be a number: "17x" stops early and one too big for 64 bits sets an
    // error, and either counts as no ban. A ban with expiry 100 still holds at second 99 and is
    // over at 100.
    co_return error == std::errc() && end == expiry.data() + expiry.size() &&
        std::cmp_less(m_timeService.UtcNow().ToUnixSeconds(), seconds);
}

}  // namespace support
