/*
 * Gives the members of the two giveaway requests the names under which they are written to the
 * JSON body.
 */
#include "services/inventory/clients/giveaway_adapter.h"

#include "engine/data/fields.h"

namespace inventory {

void RegisterGiveawayRequest::Describe(engine::Fields& f) {
    f("name", name)("email", email)("marketingUsageConsent", marketingUsageConsent);
}

void SetGiveawayTicketsRequest::Describe(engine::Fields& f) { f("tickets", tickets); }

}  // namespace inventory
