#include "sent_events.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "sweepstakes_fixture.h"

namespace sweepstakes::paid_order_test {

using engine::TimeSpan;
using OrderState = stand_ins::StandInStore::OrderState;

enum class Payment { AtOnce, ApprovedSoon, ApprovedTheNextDay, ApprovedInTheNextRun, WhileTheGameEnds };

class PaidOrder;

// What comes between the tap on the price and the money.
struct Trouble {
    const char* name;
    void (PaidOrder::*begin)();
    void (PaidOrder::*end)();
    const char* pack = "bundle_small";
};

// Whoever pays gets what he was offered, once, whatever happens before the money arrives.
class PaidOrder : public SweepstakesFixture, public testing::WithParamInterface<std::tuple<Trouble, Payment>> {
public:
    void Nothing() {}
    void ChangeSale() { ... }
};

}
