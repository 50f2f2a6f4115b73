#pragma once

#include <functional>
#include <optional>

#include "services/backend/core/contracts.h"
#include "services/backend/core/service_base.h"

namespace backend {

// What the clients of leaderboards and leagues share: their routes are links of earlier answers, and nothing is sent offline.
class ScoresClientBase : public engine::Living {
public:
    // Called before the operation completes. The status is 0 when no answer came.
    using OnComplete = std::function<void(bool hasError, int statusCode)>;

    ScoresClientBase(ServiceBase& serviceBase, const IOnlineAuthenticator& onlineAuthenticator)
        : m_serviceBase(serviceBase), m_onlineAuthenticator(onlineAuthenticator) {}

protected:
    RouteDefinition::Builder RouteTo(RouteKeys key, MethodType method, std::string url) const {
        return m_serviceBase.Route(key, method, {}).WithUrl(std::move(url));
    }
    std::string Api() const { return m_serviceBase.HttpDomain(); }

    // The answer, whatever it is.
    template <class T>
    engine::Task<T> Perform(RouteDefinition route) {
        if (m_onlineAuthenticator.AuthenticatedAndOnline()) co_return co_await m_serviceBase.PerformManagedRoute<T>(route);
        co_return BaseResponse::BuildErrorResponse<T>(0, "Client is offline, impossible to perform the request!");
    }

    // None for an error.
    template <class T>
    engine::Task<std::optional<T>> PerformAndReport(RouteDefinition route, OnComplete onComplete) {
        T answer = co_await Perform<T>(route);
        if (onComplete) onComplete(answer.WasError, answer.StatusCode);
        co_return answer.WasError ? std::nullopt : std::optional(std::move(answer));
    }

    ServiceBase& m_serviceBase;
    const IOnlineAuthenticator& m_onlineAuthenticator;
};

}  // namespace backend
