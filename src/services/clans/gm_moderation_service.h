/*
 * Declares the messages and calls with which a player, a clan or a chat message is reported to the
 * backend, and with which the banned words are fetched. The public report calls share one result
 * type, and the private one takes a ready request, whose id and type name what is reported. The
 * message types list their fields in Describe.
 */
#pragma once

#include <optional>

#include "engine/base/ordered.h"
#include "services/backend/core/online_client.h"

namespace clans {

struct ResourceReportRequest {
    // The request names the general JSON:API media type, while the two responses name types of
    // their own that carry a version.
    static constexpr const char* k_contentType = "application/vnd.api+json";

    std::string resource_id, resource_type;
    engine::Value resource_data, resource_data_filtered;

    void Describe(engine::Fields& f);
    // Two requests are equal only if all four fields match, filtered and unfiltered data alike; a
    // field added later is compared too.
    bool operator==(const ResourceReportRequest&) const = default;
};

struct AttributeDataModel {
    std::string resourceId;

    void Describe(engine::Fields& f);
};

struct ReportDataModel {
    std::string id, type;
    AttributeDataModel attributes;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

struct ResourceReportResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.moderation.report.v1+json";

    ReportDataModel data;

    void Describe(engine::Fields& f);
};

struct BannedWordsResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.moderation.profanity-filter-settings.v1+json";

    engine::OrderedMap<std::string, std::vector<std::string>> data;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

// Fetches the backend's banned words, and reports what other players wrote: as it stands, and as the caller has filtered it.
class GMModerationService : public backend::OnlineClient {
public:
    using Report = engine::Task<ResourceReportResponse>;

    using OnlineClient::OnlineClient;

    engine::Task<BannedWordsResponse> GetBannedWordsAsync();

    Report PostReportPlayerAsync(std::string playerId, std::string playerName, std::string filteredPlayerName);
    // Reports a clan, which may have no description.
    Report PostReportClanAsync(std::string clanId, std::string clanName, std::string filteredClanName,
                               std::optional<std::string> clanDescription, std::optional<std::string> filteredClanDescription);
    Report PostReportChatMessageAsync(std::string messageId, std::string message, std::string filteredMessage);

private:
    // The request comes by reference, so keep it alive until the returned task is done.
    Report PostReportResourceAsync(const ResourceReportRequest& report);
};

}  // namespace clans
