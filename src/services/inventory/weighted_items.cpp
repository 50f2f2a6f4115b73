#include "services/inventory/weighted_items.h"

#include "engine/data/type_registry.h"

namespace inventory {

static const engine::Registered<WeightedItemsSO> s_weightedItems;

void WeightedItemsSO::Describe(engine::Fields& f) { f("WeightedItemCollection", WeightedItemCollection); }

}  // namespace inventory
