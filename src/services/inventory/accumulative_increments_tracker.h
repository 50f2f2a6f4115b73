#pragma once

#include <stop_token>

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/inventory/catalog/item_instance.h"

namespace inventory {

class AccumulationModule;
class ItemManager;

// Nothing is written when an item grows by itself. This wakes up for each unit and announces it, so that displays follow.
class AccumulativeIncrementsTracker : public engine::Living {
public:
    explicit AccumulativeIncrementsTracker(ItemManager& itemManager);

    // With the quantity before.
    engine::Listeners<ItemInstance&, int> AccumulativeInventoryChanged;

private:
    void ResetTracking();
    engine::Task<> StartTracking(std::stop_token stop);
    engine::Task<> Track(ItemInstancePtr item, AccumulationModule module, std::stop_token stop);

    ItemManager& m_itemManager;
    std::stop_source m_stop;
};

}  // namespace inventory
