#pragma once

#include "engine/base/waits.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/service_base.h"

namespace backend {

// Base of an area's service that sends nothing while the client is offline.
class OnlineClient : public engine::Living {
public:
    OnlineClient(ServiceBase& service, const IOnlineAuthenticator& online) : m_service(service), m_online(online) {}

protected:
    // Calls a route and returns the backend's answer, or an error while the client is offline.
    template <class T>
    engine::Task<T> Perform(const RouteDefinition::Builder& route) {
        if (!m_online.AuthenticatedAndOnline()) return engine::CompletedTask(BaseResponse::Offline<T>());
        return m_service.PerformManagedRoute<T>(route.Build());
    }

    ServiceBase& m_service;
    const IOnlineAuthenticator& m_online;
};

}  // namespace backend
