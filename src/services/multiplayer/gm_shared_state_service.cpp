/*
 * Creates, lists, updates and deletes shared states through the backend's routes, and maps their
 * bodies to JSON. Each call ends with no value when there is no connection; otherwise it builds a
 * route and awaits the typed answer. The record passes through as an engine::Value, and nothing
 * here looks into it. A creation serializes its request model, while an update writes its document
 * by hand in UpdateDocument, so a new name for the record's member is needed in both places.
 */
#include "services/multiplayer/gm_shared_state_service.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/json.h"
#include "kit/foundation/records/lenient_list.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/service_base.h"

namespace multiplayer {
namespace {

constexpr const char* k_statesEndpoint = "/multiplayer/shared-states/states";

// The parentheses join "/" to a std::string first. Without them two character pointers would be
// added, which doesn't compile.
std::string StateEndpoint(const std::string& stateId) { return k_statesEndpoint + ("/" + foundation::PathSegment(stateId)); }

// The body of an update. The backend expects a whole state document like those in its answers, of which only the record is filled
// in.
std::string UpdateDocument(engine::Value record) {
    using Object = engine::Value::Object;
    // The record ends up at data.attributes.sharedStateData, the same place where
    // SharedStateResponse looks for it in an answer.
    const Object attributes{{"externalId", nullptr}, {"sharedStateData", std::move(record)}};
    return engine::WriteJson(
        Object{{"data", Object{{"attributes", attributes}, {"id", nullptr}, {"meta", nullptr}, {"relationships", nullptr}}},
               {"WasError", false},
               {"StatusCode", 0},
               {"ResponseContentType", nullptr},
               {"ErrorMessage", nullptr},
               {"Headers", nullptr}});
}

}  // namespace

void SharedStateCreateRequestModel::Describe(engine::Fields& f) {
    f("channel", channel)("externalId", externalId)("sharedStateData", sharedStateData);
    f("playerLinkExternalIds", playerLinkExternalIds)("linkedPlayers", linkedPlayers);
}

void SharedStateResponsePlayerLinkMetaData::Describe(engine::Fields& f) {
    f("playerId", playerId)("playerExternalID", playerExternalID)("createdAt", createdAt)("updatedAt", updatedAt);
}

void SharedStateResponsePlayerLinkData::Describe(engine::Fields& f) { f("type", type)("id", id)("meta", meta); }

void SharedStateResponsePlayerLink::Describe(engine::Fields& f) { f("data", data); }

// Gives one id per link, in the order of the links and with duplicates kept; a state without links
// gives an empty list. The id is meta.playerId, neither the link's own id nor playerExternalID.
engine::List<std::string> SharedStateResponseRelationships::GetPlayerIds() const {
    engine::List<std::string> ids;
    for (const SharedStateResponsePlayerLink& link : playerLinks) ids.Add(link.data.meta.playerId);
    return ids;
}

void SharedStateResponseRelationships::Describe(engine::Fields& f) { f("playerLinks", playerLinks); }

void SharedStateResponseAttributes::Describe(engine::Fields& f) { f("externalId", externalId)("sharedStateData", sharedStateData); }

void SharedStateResponseMetaData::Describe(engine::Fields& f) { f("createdAt", createdAt)("updatedAt", updatedAt); }

void SharedStateResponseData::Describe(engine::Fields& f) {
    f("attributes", attributes)("id", id)("meta", meta)("relationships", relationships);
}

void SharedStateResponse::Describe(engine::Fields& f) { f("data", data); }

void SharedStateListResponseMetadata::Describe(engine::Fields& f) { f("totalItems", totalItems); }

void SharedStateListResponse::Describe(engine::Fields& f) {
    f("data", data, foundation::LenientList(data))("type", type)("links", links)("meta", meta);
}

auto GMSharedStateService::CreateSharedState(std::string channel, engine::List<std::string> playerIds, engine::Value data)
    -> Answer<SharedStateResponse> {
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return std::nullopt;
    // The values go by position: channel, no external id, the record, no external links, and the
    // players as linkedPlayers. Swapping the last two members in the struct would still compile,
    // but send the player ids under the other key.
    const SharedStateCreateRequestModel request{std::move(channel), {}, std::move(data), {}, std::move(playerIds)};
    auto route = m_gmService.Route(backend::MethodType::POST, k_statesEndpoint);
    // These statuses are never retried. After all of them but 403 the state may exist already, and a second request would make
    // another one.
    route.AddAcceptHeaders({SharedStateResponse::AcceptHeader}).AddExpectedErrors({403, 0, 408, 500, 502, 504});
    route.WithOutboundContentType(SharedStateCreateRequestModel::ContentType).WithBody(foundation::Json::Serialize(request));
    co_return co_await m_gmService.PerformManagedRoute<SharedStateResponse>(route.Build());
}

auto GMSharedStateService::GetSharedStateList(std::string channel, int pageOffset, int pageLimit, bool getDeletedStates)
    -> Answer<SharedStateListResponse> {
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return std::nullopt;
    // The channel is encoded because a character such as "&" in it would otherwise end the value.
    // Channel "duel" with offset 20, limit 10 and deleted states gives
    // "?channel=duel&page[offset]=20&page[limit]=10&filter[status]=deleted"; without the flag the
    // last part is left out.
    const std::string endpoint =
        fmt::format("{}?channel={}&page[offset]={}&page[limit]={}{}", k_statesEndpoint, foundation::PercentEncode(channel), pageOffset,
                    pageLimit, getDeletedStates ? "&filter[status]=deleted" : "");
    auto route = m_gmService.Route(backend::MethodType::GET, endpoint);
    route.AddAcceptHeaders({SharedStateListResponse::AcceptHeader}).AddExpectedErrors({403});
    co_return co_await m_gmService.PerformManagedRoute<SharedStateListResponse>(route.Build());
}

auto GMSharedStateService::UpdateSharedState(std::string stateId, engine::Value data) -> Answer<SharedStateResponse> {
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return std::nullopt;
    auto route = m_gmService.Route(backend::MethodType::PATCH, StateEndpoint(stateId));
    route.AddAcceptHeaders({SharedStateResponse::AcceptHeader}).AddExpectedErrors({403, 404});
    // The content type is that of a creation, but the layout isn't: the document has no channel
    // and no linkedPlayers, so this call can't move a state or change its players.
    route.WithOutboundContentType(SharedStateCreateRequestModel::ContentType).WithBody(UpdateDocument(std::move(data)));
    co_return co_await m_gmService.PerformManagedRoute<SharedStateResponse>(route.Build());
}

auto GMSharedStateService::DeleteSharedState(std::string stateId) -> Answer<backend::SimpleResponse> {
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return std::nullopt;
    auto route = m_gmService.Route(backend::MethodType::DELETE, StateEndpoint(stateId));
    // A deletion has no body, so no content type is set, and no accepted type either. As with an
    // update, 404 is expected for an id that names no state.
    route.AddExpectedErrors({403, 404});
    co_return co_await m_gmService.PerformManagedRoute<backend::SimpleResponse>(route.Build());
}

}  // namespace multiplayer
