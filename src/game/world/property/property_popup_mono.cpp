#include "game/world/property/property_popup_mono.h"

#include "kit/framework/conditions/prerequisite.h"

namespace world {

void FMWorldVariant::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("Prerequisites", m_prerequisites);
}

WorldHUDBids ShowWorldCounters() {
    using enum framework::WorldHUDTypes;
    constexpr int k_bid = 5;
    return {{Currency, k_bid, true}, {Lives, k_bid, true}, {DiceAndRollButtons, k_bid, true}};
}

}  // namespace world
