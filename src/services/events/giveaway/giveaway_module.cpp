#include "services/events/giveaway/giveaway_module.h"

#include "services/backend/core/contracts.h"

namespace events {

using engine::Task;
using inventory::IGiveawayAdapter;

static std::string TicketsUrlOf(std::string url) {
    constexpr std::string_view k_registrations = "/registrations";
    const std::size_t place = url.rfind(k_registrations);
    return place == url.npos ? url : url.replace(place, k_registrations.size(), "/tickets");
}

GiveawayModule::GiveawayModule(const backend::IOnlineAuthenticator& onlineAuthenticator, IGiveawayAdapter& adapter, const std::string& url,
                               TaskManager& taskManager)
    : m_onlineAuthenticator(onlineAuthenticator),
      m_registerTaskController("register-to-giveaway", taskManager,
                               [&adapter, url](const auto& request) { return adapter.Register(request, url); }),
      m_getRegistrationStateTaskController("get-registration-state-for-giveaway", taskManager,
                                           [&adapter, url](std::monostate) { return adapter.GetRegistrationState(url); }),
      m_setTicketsTaskController(
          "send-tickets-to-giveaway", taskManager,
          [&adapter, sendTicketsUrl = TicketsUrlOf(url)](const auto& request) { return adapter.SetTickets(request, sendTicketsUrl); }) {}

Task<inventory::GiveawayState> GiveawayModule::GetRegistrationState() {
    if (!m_onlineAuthenticator.AuthenticatedAndOnline())
        co_return inventory::GiveawayState{inventory::GiveawayRegisteredStatus::ServerNotReachable};
    co_return co_await m_getRegistrationStateTaskController.Request({});
}

Task<inventory::GiveawayStatus> GiveawayModule::Register(std::string fullName, std::string email, bool marketingUsageConsent) {
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return inventory::GiveawayStatus::ServerNotReachable;
    co_return co_await m_registerTaskController.Request({fullName, email, marketingUsageConsent});
}

Task<inventory::GiveawaySetTicketsStatus> GiveawayModule::SetTickets(int tickets) {
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return inventory::GiveawaySetTicketsStatus::ServerNotReachable;
    co_return co_await m_setTicketsTaskController.Request({tickets});
}

void GiveawayModule::Release() {
    m_registerTaskController.MarkDead();
    m_getRegistrationStateTaskController.MarkDead();
    m_setTicketsTaskController.MarkDead();
}

}  // namespace events
