#pragma once

#include "engine/assets/asset.h"
#include "kit/foundation/utils/weighted_item_collection.h"
#include "services/inventory/items.h"

namespace inventory {

// Entries of a table from which a reward is drawn: one item, or several that are given together.
using WeightedItem = foundation::BaseWeightedItem<ItemPtr>;
using WeightedItemBundle = foundation::BaseWeightedItem<engine::List<ItemPtr>>;

class WeightedItemsSO : public engine::Asset {
public:
    foundation::WeightedItemCollection<WeightedItem> WeightedItemCollection;

    void Describe(engine::Fields& f) override;
};

}  // namespace inventory
