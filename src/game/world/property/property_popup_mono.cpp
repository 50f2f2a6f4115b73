#include "game/world/property/property_popup_mono.h"

#include "kit/framework/conditions/prerequisite.h"

namespace world {

void FMWorldVariant::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("Prerequisites", m_prerequisites);
}

}  // namespace world
