#pragma once

#include <functional>
#include <optional>

#include "engine/data/value.h"
#include "kit/foundation/json.h"
#include "services/backend/core/player_life.h"
#include "services/backend/core/responses.h"
#include "services/backend/core/route_dispatcher.h"

namespace backend {

class DataStore;

// Through this every service calls the backend. Whatever goes wrong becomes an error response.
//
//     const auto route = m_service.Route(RouteKeys::GetClan, MethodType::GET, "/clans/" + id).AddAcceptHeaders({Clan::k_contentType});
//     const Clan clan = co_await m_service.PerformManagedRoute<Clan>(route.Build());
//     if (clan.WasError) …
//
// A call ends with the player in whose name it was made, and so does the task that waits for it.
class ServiceBase : public engine::Living {
public:
    ServiceBase(RouteDispatcher& dispatcher, backend::DataStore& dataStore, PlayerLife& player);

    // The player in whose name the service calls.
    PlayerLife& Player() { return m_player; }

    backend::Routes& Routes() { return m_dispatcher.Routes(); }
    backend::DataStore& DataStore() { return m_dataStore; }
    std::string HttpDomain() const { return m_dispatcher.Routes().HttpDomain(); }

    // The beginning of nearly every route: below the API's address, within the session, sending its media types.
    RouteDefinition::Builder Route(RouteKeys key, MethodType method, const std::string& endpoint) const;
    // Begins a route that isn't in the table of routes, and so needs no key.
    RouteDefinition::Builder Route(MethodType method, const std::string& endpoint) const {
        return Route(RouteKeys::Unused, method, endpoint);
    }

    // Calls a route that the caller has built. The answer doesn't go into the DataStore.
    template <std::derived_from<BaseResponse> T>
    engine::Task<T> PerformManagedRoute(RouteDefinition route) {
        return Perform<T>(WithMediaTypes(route));
    }
    template <std::derived_from<BaseResponse> T>
    engine::Task<T> PerformManagedRoute(const RouteDefinition& route, const RouteCall& call) {
        return Perform<T>(call.AppliedTo(route));
    }

    // Calls a route from the table of routes, by its key. The resource goes into the DataStore, and as text to the handler.
    engine::Task<ResponseLinks> PerformManagedRoute(RouteKeys key, RouteCall call = {},
                                                    std::function<void(const std::string&)> bodyHandler = {});
    template <engine::Record Model>
    engine::Task<ResponseLinks> PerformManagedRoute(RouteKeys key, std::string outboundContentType, Model model, HttpHeaders headers = {}) {
        const std::optional<std::string> body = TrySerialise([&] { return foundation::Json::Serialize(model); });
        if (!body) co_return BaseResponse::BuildErrorResponse<ResponseLinks>(0, "Error serialising data for transmission");
        co_return co_await PerformManagedRoute(key, RouteCall{std::move(outboundContentType), *body, std::move(headers)});
    }

    // The answer that a service gives instead of sending while the client is offline.
    template <class T>
    static DataResponse<T> BuildDefaultOfflineResponse() {
        return {T(), BaseResponse::BuildErrorResponse<ResponseLinks>(0, "Could not perform the request in offline mode")};
    }

private:
    static constexpr const char* k_unreadable = "An error occurred parsing the provided JSON. Look at the console for more details";

    template <class T>
    engine::Task<T> Perform(RouteDefinition route) {
        const HttpResponse answer = co_await Exchange(std::move(route));
        if (!answer.Success()) co_return BaseResponse::BuildErrorResponse<T>(answer.ResultCode, answer.Body);
        T response;
        const auto read = [&](const engine::Value& body) { foundation::Json::Populate(body, response); };
        if (!TryRead(answer, read)) co_return BaseResponse::BuildErrorResponse<T>(0, k_unreadable);
        Complete(response, answer);
        co_return response;
    }

    // Sends a request. One that can't be made ends with status 0 and the reason for a body.
    engine::Task<HttpResponse> Exchange(RouteDefinition route);

    static RouteDefinition WithMediaTypes(const RouteDefinition& route);
    static std::optional<std::string> TrySerialise(const std::function<std::string()>& write);
    // Reads an answer's body, unless it is empty or null.
    static bool TryRead(const HttpResponse& answer, const std::function<void(const engine::Value&)>& read);
    static void Complete(BaseResponse& response, const HttpResponse& answer);

    void ForgetPlayer();

    RouteDispatcher& m_dispatcher;
    backend::DataStore& m_dataStore;
    PlayerLife& m_player;
};

}  // namespace backend
