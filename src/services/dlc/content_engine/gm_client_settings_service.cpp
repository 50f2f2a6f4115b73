/*
 * Fetches one block of client settings as a raw value, which the templates in the header then turn
 * into the caller's type. Each answer is reported to the OnGet listeners before it is handed on.
 */
#include "services/dlc/content_engine/gm_client_settings_service.h"

#include "engine/data/fields.h"
#include "kit/foundation/debug.h"
#include "services/backend/core/service_base.h"

namespace dlc {

void ClientSettingsModel::Describe(engine::Fields& f) { f("data", data); }

engine::Task<engine::Value> GMClientSettingsService::GetData(std::string settingsId) {
    // Offline, the caller gets an empty value and OnGet isn't raised, since nothing was asked.
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return {};
    const auto route =
        m_serviceBase.Route(backend::RouteKeys::GetClientSettings, backend::MethodType::GET, "/client-settings/" + settingsId)
            .AddAcceptHeaders({ClientSettingsModel::k_contentType})
            .AddExpectedErrors({404, 422})
            .Build();
    const ClientSettingsModel answer = co_await m_serviceBase.PerformManagedRoute<ClientSettingsModel>(route);
    // An error with status 404 or 422 raises OnGet(true, true): it is one the route expects.
    OnGet(answer.WasError, route.ExpectsError(answer.StatusCode));
    if (answer.WasError) foundation::DebugManager::GetDebug<GMClientSettingsService>().Error(answer.ErrorMessage);
    co_return answer.data;
}

}  // namespace dlc
