#pragma once

#include <functional>
#include <optional>

#include "engine/base/waits.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/service_base.h"

namespace backend {

// Hears how a call went, before the call's task completes. Status 0: no answer came.
using OnComplete = std::function<void(bool hasError, int statusCode)>;

// Base of an area's service that sends nothing while the client is offline.
class OnlineClient : public engine::Living {
public:
    OnlineClient(ServiceBase& service, const IOnlineAuthenticator& online) : m_service(service), m_online(online) {}

protected:
    // The answer itself, error or not.
    template <class T>
    engine::Task<T> Perform(const RouteDefinition::Builder& route) {
        if (!m_online.AuthenticatedAndOnline()) return engine::CompletedTask(BaseResponse::Offline<T>());
        return m_service.PerformManagedRoute<T>(route.Build());
    }

    // Only a good answer; the callback, if any, hears of the others too.
    template <class T>
    engine::Task<std::optional<T>> Reported(RouteDefinition::Builder route, OnComplete onComplete) {
        const T answer = co_await Perform<T>(route);
        if (onComplete) onComplete(answer.WasError, answer.StatusCode);
        co_return answer.WasError ? std::nullopt : std::optional(answer);
    }

    // To an address that the backend has named.
    RouteDefinition::Builder RouteToUrl(RouteKeys key, MethodType method, std::string url) const {
        return m_service.Route(key, method, "").WithUrl(std::move(url));
    }

    ServiceBase& m_service;
    const IOnlineAuthenticator& m_online;
};

}  // namespace backend
