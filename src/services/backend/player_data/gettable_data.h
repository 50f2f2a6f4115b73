#pragma once

#include <string>

#include "engine/base/task.h"

namespace backend {

class IOnlineAuthenticator;
class ServiceBase;
struct RouteDefinition;

// A text of the player's summary at the backend, fetched once and held in memory only. Empty while it hasn't been had.
class GettableDataRefresher : public engine::Living {
public:
    GettableDataRefresher(const IOnlineAuthenticator& online, ServiceBase& service);

    // Fetches the text. Nothing happens while it is there, or while the client is offline.
    engine::Task<> Refresh();
    void Invalidate() { m_data.clear(); }

protected:
    // Asks the backend; empty when it doesn't tell the text.
    virtual engine::Task<std::string> GetContent() = 0;
    RouteDefinition SummaryRoute(const std::string& path, const std::string& contentType) const;

    const IOnlineAuthenticator& m_online;
    ServiceBase& m_service;
    std::string m_data;
};

// The address of the player's consent page.
class GmConsentUrlService : public GettableDataRefresher {
public:
    using GettableDataRefresher::GettableDataRefresher;
    const std::string& Url() const { return m_data; }

private:
    engine::Task<std::string> GetContent() override;
};

// The key with which the player proves to that page who is asking.
class GmSecretService : public GettableDataRefresher {
public:
    using GettableDataRefresher::GettableDataRefresher;
    const std::string& Secret() const { return m_data; }

private:
    engine::Task<std::string> GetContent() override;
};

}  // namespace backend
