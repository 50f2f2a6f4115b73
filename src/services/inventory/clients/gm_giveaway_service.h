/*
 * Declares the IGiveawayAdapter that reaches a giveaway through the backend service's managed
 * requests.
 */
#pragma once

#include "services/inventory/clients/giveaway_adapter.h"

namespace backend {
class ServiceBase;
}

namespace inventory {

// Prize draws that the backend holds.
class GmGiveawayService : public IGiveawayAdapter, public engine::Living {
public:
    explicit GmGiveawayService(backend::ServiceBase& service) : m_service(service) {}

    engine::Task<GiveawayStatus> Register(RegisterGiveawayRequest request, std::string url) override;
    engine::Task<GiveawayState> GetRegistrationState(std::string url) override;
    engine::Task<GiveawaySetTicketsStatus> SetTickets(SetGiveawayTicketsRequest request, std::string url) override;

private:
    // Not owned: the service must outlive this object and its running coroutines, which reach it
    // through this member.
    backend::ServiceBase& m_service;
};

}  // namespace inventory
