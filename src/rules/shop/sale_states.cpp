#include "rules/shop/sale_states.h"

#include "engine/data/fields.h"
#include "rules/account/account_parts.h"

namespace shop {

static const account::SavedPart<SalesServiceDataModel> s_savedSalesServiceDataModel{"SalesServiceDataModel", account::k_noBelongings};

void SaleItemState::Describe(engine::Fields& f) {
    f("State", State)("EndTime", EndTime)("SalesPopupNextAvailableTime", SalesPopupNextAvailableTime)("SegmentId", SegmentId);
    f("RepeatTime", RepeatTime)("NumTimesPackIDPurchased", NumTimesPackIDPurchased)("EventId", EventId);
}

void SalesServiceDataModel::Describe(engine::Fields& f) { f("SaleItemStates", SaleItemStates); }

}  // namespace shop
