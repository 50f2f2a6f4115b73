#pragma once

#include "engine/base/task.h"
#include "services/backend/core/routes.h"
#include "services/backend/transport/http_response.h"

namespace engine {
class IDeviceClock;
}

namespace settings {
class IConnectivityService;
}

namespace backend {

class GMCAuthenticator;
class IHttpRequestProvider;
class PlayerLife;

// What a single call adds to the definition of its route.
struct RouteCall {
    std::string outboundContentType;
    std::string body;
    HttpHeaders headers;
    bool addAcceptAndContentTypeHeaders = true;
    std::uint32_t timeoutSeconds = RouteDefinition::Builder::k_defaultTimeoutSeconds;

    RouteDefinition AppliedTo(const RouteDefinition& route) const;
};

// Sends a call up to three times, until it has a final answer. The pauses are half a second and a whole one. The first 401 renews
// the session.
class Sequencer : public engine::Living {
public:
    static constexpr int k_defaultMaxTries = 3;

    Sequencer(IHttpRequestProvider& requestProvider, GMCAuthenticator& authenticator, const engine::IDeviceClock& clock)
        : m_requestProvider(requestProvider), m_authenticator(authenticator), m_clock(clock) {}

    // Sends the call and gives the last answer, whatever it is.
    engine::Task<HttpResponse> TrySendAsync(RouteDefinition route);

private:
    IHttpRequestProvider& m_requestProvider;
    GMCAuthenticator& m_authenticator;
    const engine::IDeviceClock& m_clock;
};

// Sends routes in one player's name, and tells the connectivity service how each went.
class RouteDispatcher : public engine::Living {
public:
    RouteDispatcher(GMCAuthenticator& authenticator, settings::IConnectivityService& connectivity, IHttpRequestProvider& requestProvider,
                    const engine::IDeviceClock& clock, backend::Routes routes, PlayerLife& player);

    backend::Routes& Routes() { return m_routes; }

    // Sends a route. It fails with a GMAPIException when the request can't be made; any status is an answer.
    engine::Task<HttpResponse> PerformRoute(RouteDefinition route);

private:
    GMCAuthenticator& m_authenticator;
    settings::IConnectivityService& m_connectivity;
    Sequencer m_sequencer;
    backend::Routes m_routes;
};

}  // namespace backend
