#include "services/inventory/store/store_platform.h"

#include "engine/data/fields.h"

namespace inventory {

void ProductDefinition::Describe(engine::Fields& f) { f("Id", Id)("StoreSpecificId", StoreSpecificId)("Type", Type); }

void StoreProduct::Describe(engine::Fields& f) {
    f("IsoCurrencyCode", IsoCurrencyCode)("LocalizedPrice", LocalizedPrice)("LocalizedPriceString", LocalizedPriceString);
    f("Definition", Definition)("AvailableToPurchase", AvailableToPurchase);
}

void OrderInfo::Describe(engine::Fields& f) {
    f("TransactionId", TransactionId)("Receipt", Receipt)("AppleSignedTransaction", AppleSignedTransaction);
    f("PromotionalEvent", PromotionalEvent);
}

}  // namespace inventory
