/*
 * Sends the content engine's requests, each through the shared backend service and only while the
 * player is authenticated and online. The reading methods all end in the Get template, where the
 * response type decides how the answer is parsed and, unless the caller gives headers, which media
 * type is asked for. Writing an event's end takes a route of its own and yields only success or
 * failure.
 */
#include "services/dlc/content_engine/gm_content_engine_service.h"

#include "services/backend/core/service_base.h"

namespace dlc {

using backend::MethodType;
using backend::RouteKeys;
using engine::Task;

template <class T>
Task<T> GmContentEngineService::Get(RouteKeys key, std::string url, backend::HttpHeaders headers, std::vector<std::string> expectedTypes) {
    // Offline is answered with a response of the same type, so callers handle it like any other
    // answer.
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) {
        co_return backend::BaseResponse::Offline<T>();
    }
    // The route's own path stays empty, because the links of earlier answers are whole addresses.
    auto route = m_serviceBase.Route(key, MethodType::GET, "").WithUrl(url).AddAcceptHeaders(expectedTypes);
    // Automatic Accept and Content-Type headers are switched off both in the route and in the
    // call, so the Accept header in headers is the one that counts. GetEventContent needs this for
    // its joined list of types.
    co_return co_await m_serviceBase.PerformManagedRoute<T>(route.WithAddAcceptAndContentTypeHeaders(false).Build(),
                                                            {.headers = headers, .addAcceptAndContentTypeHeaders = false});
}

// Builds its address from the backend's domain, as there is no earlier answer to take a link from.
// It is also the one reader that names an expected type.
Task<ContentEngineResponse> GmContentEngineService::GetContent() {
    const std::string type = ContentEngineResponse::k_contentType;
    return Get<ContentEngineResponse>(RouteKeys::GetAllContent, m_serviceBase.HttpDomain() + "/contentengine", {{"Accept", type}}, {type});
}

Task<EventContentResponse> GmContentEngineService::GetEventContent(std::string url, std::string eventAcceptHeaders) {
    // The comma is added only behind a list that isn't empty: "a,b" becomes "a,b," before the last
    // type follows, while an empty list leaves that type alone, without a leading comma.
    if (!eventAcceptHeaders.empty()) eventAcceptHeaders += ",";
    return Get<EventContentResponse>(RouteKeys::GetEventContent, url,
                                     {{"Accept", eventAcceptHeaders + EventContentResponse::k_acceptHeaderEventAnalyticsContent},
                                      {"X-scale", m_gameManagerConfig.Scale()},
                                      {"Accept-Language", m_gameManagerConfig.DefaultLanguage()}});
}

Task<bool> GmContentEngineService::PutEventTerminated(engine::DateTime terminatedAt, bool hasCompleted, std::string url) {
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return false;
    // The time passes through Unix seconds before it becomes text, so nothing finer than they hold
    // is sent.
    const PutEventTerminatedRequest request{engine::DateTime::FromUnixSeconds(terminatedAt.ToUnixSeconds()).ToText(), hasCompleted};
    const auto route = m_serviceBase.Route(RouteKeys::PutEventTerminated, MethodType::PUT, "")
                           .WithUrl(url)
                           .WithBody(foundation::Json::Serialize(request))
                           .WithOutboundContentType(request.k_contentType)
                           .Build();
    // The links in the answer are dropped. False stands for being offline as well as for an error,
    // so the caller can't tell the two apart.
    co_return !(co_await m_serviceBase.PerformManagedRoute<backend::ResponseLinks>(route)).WasError;
}

// No coroutine itself, like the readers below: it hands on the task of Get, which takes the
// address by value and so keeps it after this method has returned.
Task<EventPlayerDataResponse> GmContentEngineService::GetPlayerData(std::string url) {
    return Get<EventPlayerDataResponse>(RouteKeys::GetEventPlayerData, url);
}

Task<OTAContentResponse> GmContentEngineService::GetOTAContent(std::string url) {
    return Get<OTAContentResponse>(RouteKeys::GetOTAContent, url);
}

Task<EventRewardsResponse> GmContentEngineService::GetEventRewards(std::string url) {
    return Get<EventRewardsResponse>(RouteKeys::GetEventRewards, url);
}

Task<EventRewardResponse> GmContentEngineService::GetEventReward(std::string url) {
    return Get<EventRewardResponse>(RouteKeys::GetEventReward, url);
}

Task<EventGoalsResponse> GmContentEngineService::GetEventGoals(std::string url) {
    return Get<EventGoalsResponse>(RouteKeys::GetEventGoals, url);
}

Task<EventGoalResponse> GmContentEngineService::GetEventGoal(std::string url) {
    return Get<EventGoalResponse>(RouteKeys::GetEventGoal, url);
}

Task<EventTiersResponse> GmContentEngineService::GetEventTiers(std::string url) {
    return Get<EventTiersResponse>(RouteKeys::GetEventTiers, url);
}

Task<EventTierResponse> GmContentEngineService::GetEventTier(std::string url) {
    return Get<EventTierResponse>(RouteKeys::GetEventTier, url);
}

}  // namespace dlc
