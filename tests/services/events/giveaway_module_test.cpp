#include "services/events/giveaway/giveaway_module.h"

#include "services/backend/backend_test.h"
#include "services/inventory/clients/gm_giveaway_service.h"

namespace events {
namespace {

using inventory::GiveawayRegisteredStatus;
using inventory::GiveawaySetTicketsStatus;
using inventory::GiveawayStatus;

class GiveawayModuleTest : public BackendTest {
protected:
    void SetUp() override { Connect(phone); }

    TaskManager tasks;
    GiveawayModule draw{phone.client->gm, phone->GiveawayService(),
                        "https://api.dev.quorvel.invalid/giveaways/registrations-day/registrations", tasks};
};

TEST_F(GiveawayModuleTest, EqualRequestsShareOneCallAndOthersGoOutInTurn) {
    EXPECT_EQ(Await(draw.GetRegistrationState()).Status, GiveawayRegisteredStatus::NotRegistered);
    const auto first = draw.Register("Anna Lee", "anna@example.com", true), second = draw.Register("Anna Lee", "anna@example.com", true);
    EXPECT_EQ(Await(first), GiveawayStatus::Success);
    EXPECT_EQ(Await(second), GiveawayStatus::Success);
    EXPECT_EQ(phone.line.To("POST", "/giveaways/").size(), 1u);

    const auto three = draw.SetTickets(3), five = draw.SetTickets(5);
    EXPECT_EQ(Await(three), GiveawaySetTicketsStatus::Success);
    EXPECT_EQ(Await(five), GiveawaySetTicketsStatus::Success);
    EXPECT_EQ(phone.line.To("POST", "/giveaways/registrations-day/tickets").size(), 2u);
    EXPECT_EQ(Await(draw.GetRegistrationState()).Tickets, 5);
}

TEST_F(GiveawayModuleTest, OfflineItAnswersAtOnce) {
    phone->EnterOfflineMode();
    EXPECT_EQ(draw.GetRegistrationState().Result().Status, GiveawayRegisteredStatus::ServerNotReachable);
    EXPECT_EQ(draw.Register("Anna Lee", "anna@example.com", true).Result(), GiveawayStatus::ServerNotReachable);
    EXPECT_EQ(draw.SetTickets(1).Result(), GiveawaySetTicketsStatus::ServerNotReachable);
}

}  // namespace
}  // namespace events
