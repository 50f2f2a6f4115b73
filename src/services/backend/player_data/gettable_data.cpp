/*
 * Fetches single texts of the player's summary and keeps them in memory. Refresh calls the
 * GetContent of the derived class, which builds its request with SummaryRoute and picks one field
 * from a shared response model. An empty m_data doubles as the mark for "not fetched", so
 * Invalidate only has to clear it.
 */
#include "services/backend/player_data/gettable_data.h"

#include "engine/data/fields.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/service_base.h"

namespace backend {

namespace {

// Serves both routes; each GetContent reads just the field that it asked for.
struct PlayerSummaryModel : BaseResponse {
    std::string consentUrl;
    std::string secret;

    void Describe(engine::Fields& f) { f("consent_url", consentUrl)("secret", secret); }
};

}  // namespace

GettableDataRefresher::GettableDataRefresher(const IOnlineAuthenticator& online, ServiceBase& service)
    : m_online(online), m_service(service) {
    service.Player().Bind(this, &GettableDataRefresher::Invalidate);
}

engine::Task<> GettableDataRefresher::Refresh() {
    // If GetContent comes back empty, the next Refresh asks again.
    if (m_data.empty() && m_online.AuthenticatedAndOnline()) m_data = co_await GetContent();
}

RouteDefinition GettableDataRefresher::SummaryRoute(const std::string& path, const std::string& contentType) const {
    auto route = m_service.Route(MethodType::GET, "/player-summary/" + m_online.Id() + path);
    return route.AddAcceptHeaders({contentType}).Build();
}

engine::Task<std::string> GmConsentUrlService::GetContent() {
    const RouteDefinition route = SummaryRoute("/consent", "application/vnd.quorvel.player-summary.consent.v1+json");
    co_return (co_await m_service.PerformManagedRoute<PlayerSummaryModel>(route)).consentUrl;
}

engine::Task<std::string> GmSecretService::GetContent() {
    const RouteDefinition route = SummaryRoute("/secret", "application/vnd.quorvel.player-summary.secret.v1+json");
    co_return (co_await m_service.PerformManagedRoute<PlayerSummaryModel>(route)).secret;
}

}  // namespace backend
