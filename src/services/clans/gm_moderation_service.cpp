/*
 * Fetches the list of banned words and files reports about players, clans and chat messages. The
 * specific report methods only fill a ResourceReportRequest with an id, a word for the kind of
 * resource, and its content before and after filtering. All of them end in
 * PostReportResourceAsync, which sends the report. The Describe methods tie the members to their
 * JSON keys and mark each one as required.
 */
#include "services/clans/gm_moderation_service.h"

#include "engine/data/fields.h"

namespace clans {

namespace {

constexpr auto k_required = engine::FieldStyle::Required;

// A clan has two texts to report, so its content is an object, whereas a player's name or a
// message is plain text. A missing description keeps its key with a default Value, so the original
// and the filtered object have the same keys.
engine::Value ClanTexts(std::string name, std::optional<std::string> description) {
    return engine::Value::Object{{"name", std::move(name)},
                                 {"description", description ? engine::Value(*std::move(description)) : engine::Value()}};
}

}  // namespace

void ResourceReportRequest::Describe(engine::Fields& f) {
    f("resource_id", resource_id, k_required)("resource_type", resource_type, k_required);
    f("resource_data", resource_data, k_required)("resource_data_filtered", resource_data_filtered, k_required);
}

// This key is spelt with a hyphen, unlike "resource_id" in the request; the two are not
// interchangeable.
void AttributeDataModel::Describe(engine::Fields& f) { f("resource-id", resourceId, k_required); }

void ReportDataModel::Describe(engine::Fields& f) {
    f("id", id, k_required)("type", type, k_required)("attributes", attributes, k_required)("links", links, k_required);
}

void ResourceReportResponse::Describe(engine::Fields& f) { f("data", data, k_required); }

void BannedWordsResponse::Describe(engine::Fields& f) { f("data", data, k_required)("links", links, k_required); }

engine::Task<BannedWordsResponse> GMModerationService::GetBannedWordsAsync() {
    auto route = m_service.Route(backend::RouteKeys::GetBannedWords, backend::MethodType::GET, "/moderation/banned-words");
    return Perform<BannedWordsResponse>(route.AddAcceptHeaders({BannedWordsResponse::k_contentType}));
}

// The braces fill the request by position: id, kind, original, filtered. Both names are strings,
// so swapping them would still compile.
auto GMModerationService::PostReportPlayerAsync(std::string playerId, std::string playerName, std::string filteredPlayerName) -> Report {
    return PostReportResourceAsync({playerId, "player", playerName, filteredPlayerName});
}

auto GMModerationService::PostReportClanAsync(std::string clanId, std::string clanName, std::string filteredClanName,
                                              std::optional<std::string> clanDescription,
                                              std::optional<std::string> filteredClanDescription) -> Report {
    // ClanTexts is called twice, so that the filtered name and description stand in the same
    // places as the originals.
    return PostReportResourceAsync(
        {clanId, "clan", ClanTexts(clanName, clanDescription), ClanTexts(filteredClanName, filteredClanDescription)});
}

auto GMModerationService::PostReportChatMessageAsync(std::string messageId, std::string message, std::string filteredMessage) -> Report {
    return PostReportResourceAsync({messageId, "message", message, filteredMessage});
}

// This is a plain function, so the report is serialised before it returns, and the callers above
// may pass a temporary. As a coroutine it could outlive the report it refers to.
auto GMModerationService::PostReportResourceAsync(const ResourceReportRequest& report) -> Report {
    auto route = m_service.Route(backend::RouteKeys::PostReportResource, backend::MethodType::POST, "/moderation/reports");
    // The chain's result is dropped, so this relies on the builder being changed in place.
    route.WithBody(foundation::Json::Serialize(report)).WithOutboundContentType(ResourceReportRequest::k_contentType);
    return Perform<ResourceReportResponse>(route.AddAcceptHeaders({ResourceReportResponse::k_contentType}));
}

}  // namespace clans
