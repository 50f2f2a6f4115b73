#pragma once

#include "services/events/event_module.h"
#include "services/events/giveaway/giveaway_task_controllers.h"

namespace backend {
class IOnlineAuthenticator;
}

namespace events {

// An event's prize draw: the player registers for it, and the game reports his tickets. Offline nothing is sent.
class GiveawayModule : public EventModule {
public:
    // The address is that of the draw's registrations.
    GiveawayModule(const backend::IOnlineAuthenticator& onlineAuthenticator, inventory::IGiveawayAdapter& adapter, const std::string& url,
                   TaskManager& taskManager);

    engine::Task<inventory::GiveawayState> GetRegistrationState();
    engine::Task<inventory::GiveawayStatus> Register(std::string fullName, std::string email, bool marketingUsageConsent);
    engine::Task<inventory::GiveawaySetTicketsStatus> SetTickets(int tickets);

    void Release() override;

private:
    const backend::IOnlineAuthenticator& m_onlineAuthenticator;
    RegisterTaskController m_registerTaskController;
    GetRegistrationStateTaskController m_getRegistrationStateTaskController;
    SetTicketsTaskController m_setTicketsTaskController;
};

}  // namespace events
