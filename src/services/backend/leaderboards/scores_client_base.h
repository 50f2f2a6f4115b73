#pragma once

#include <functional>
#include <optional>

#include "services/backend/core/online_client.h"

namespace backend {

// What the clients of leaderboards and leagues share: most of their routes are links of earlier answers.
class ScoresClientBase : public OnlineClient {
public:
    // Called before the operation completes. The status is 0 when no answer came.
    using OnComplete = std::function<void(bool hasError, int statusCode)>;

    using OnlineClient::OnlineClient;

protected:
    RouteDefinition::Builder RouteTo(RouteKeys key, MethodType method, std::string url) const {
        return m_service.Route(key, method, {}).WithUrl(std::move(url));
    }
    std::string Api() const { return m_service.HttpDomain(); }

    // Calls a route and reports how it went; the answer is none for an error.
    template <class T>
    engine::Task<std::optional<T>> PerformAndReport(RouteDefinition::Builder route, OnComplete onComplete) {
        T answer = co_await Perform<T>(route);
        if (onComplete) onComplete(answer.WasError, answer.StatusCode);
        co_return answer.WasError ? std::nullopt : std::optional(std::move(answer));
    }
};

}  // namespace backend
