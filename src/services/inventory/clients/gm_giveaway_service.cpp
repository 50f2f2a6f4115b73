/*
 * Registers a player in a giveaway, reads the registration and sets tickets, all over managed
 * routes to a url given by the caller. GiveawayRoute builds the route for each of the three calls,
 * which then turn the HTTP status into their own enums. The statuses 0 and 401 mean
 * ServerNotReachable throughout, and a status without a case of its own becomes None.
 */
#include "services/inventory/clients/gm_giveaway_service.h"

#include "engine/data/fields.h"
#include "services/backend/core/service_base.h"

namespace inventory {

namespace {

constexpr const char* k_giveawayAcceptHeader = "application/vnd.quorvel.giveaways.registration.v1+json";
constexpr const char* k_giveawayContentType = "application/vnd.api+json";

// Reads no members of its own; the status and the inherited errors tell the outcome.
struct GiveawayResponse : backend::BaseResponseWithErrors {
    void Describe(engine::Fields&) {}
};

struct GiveawayIsRegisteredResponse : backend::BaseResponse {
    std::optional<int> tickets;

    void Describe(engine::Fields& f) { f("tickets", tickets); }
};

// Starts from an empty path, since the caller supplies a whole url. expectedError is the one
// refusal that the caller interprets: 422 when registering, 404 for the other two calls. 502 is
// expected for all three.
backend::RouteDefinition GiveawayRoute(const backend::ServiceBase& service, backend::MethodType method, const std::string& url,
                                       int expectedError) {
    auto route = service.Route(method, {});
    return route.WithUrl(url).AddAcceptHeaders({k_giveawayAcceptHeader}).AddExpectedErrors({expectedError, 502}).Build();
}

// Only the first error counts. A clientCode of 2002 gives InvalidEmail; no error at all is treated
// as code 0 and gives None.
GiveawayStatus ReasonOfRefusal(const GiveawayResponse& response) {
    switch (response.Errors.empty() ? 0 : response.Errors.front().clientCode) {
        case 2001: return GiveawayStatus::AlreadyRegistered;
        case 2002: return GiveawayStatus::InvalidEmail;
        case 2003: return GiveawayStatus::EmailAlreadyRegistered;
        default: return GiveawayStatus::None;
    }
}

}  // namespace

engine::Task<GiveawayStatus> GmGiveawayService::Register(RegisterGiveawayRequest request, std::string url) {
    // A local of the coroutine, so the serialised body stays alive until the awaited request is
    // done.
    const backend::RouteCall call{k_giveawayContentType, foundation::Json::Serialize(request)};
    const auto response =
        co_await m_service.PerformManagedRoute<GiveawayResponse>(GiveawayRoute(m_service, backend::MethodType::POST, url, 422), call);
    switch (response.StatusCode) {
        case 204: co_return GiveawayStatus::Success;
        case 422: co_return ReasonOfRefusal(response);
        case 0:
        case 401: co_return GiveawayStatus::ServerNotReachable;
        default: co_return GiveawayStatus::None;
    }
}

engine::Task<GiveawayState> GmGiveawayService::GetRegistrationState(std::string url) {
    const auto route = GiveawayRoute(m_service, backend::MethodType::GET, url, 404);
    const auto response = co_await m_service.PerformManagedRoute<GiveawayIsRegisteredResponse>(route);
    switch (response.StatusCode) {
        case 200:
        // The count is optional in the answer: without it a registered player has 0 tickets.
        case 204: co_return {GiveawayRegisteredStatus::Registered, response.tickets.value_or(0)};
        case 404: co_return {GiveawayRegisteredStatus::NotRegistered};
        case 0:
        case 401: co_return {GiveawayRegisteredStatus::ServerNotReachable};
        default: co_return {GiveawayRegisteredStatus::None, response.tickets.value_or(0)};
    }
}

engine::Task<GiveawaySetTicketsStatus> GmGiveawayService::SetTickets(SetGiveawayTicketsRequest request, std::string url) {
    const backend::RouteCall call{k_giveawayContentType, foundation::Json::Serialize(request)};
    const auto response =
        co_await m_service.PerformManagedRoute<GiveawayResponse>(GiveawayRoute(m_service, backend::MethodType::POST, url, 404), call);
    switch (response.StatusCode) {
        case 204: co_return GiveawaySetTicketsStatus::Success;
        case 404: co_return GiveawaySetTicketsStatus::NotRegistered;
        case 0:
        case 401: co_return GiveawaySetTicketsStatus::ServerNotReachable;
        default: co_return GiveawaySetTicketsStatus::None;
    }
}

}  // namespace inventory
