#pragma once

#include <stop_token>

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/inventory/catalog/item_instance.h"

namespace inventory {

class AccumulationModule;
class ItemManager;

// Announces each unit of an item that grows by itself, so that displays follow: the inventory isn't written at that moment, and so
// announces nothing.
class AccumulativeIncrementsTracker : public engine::Living {
public:
    explicit AccumulativeIncrementsTracker(ItemManager& itemManager);

    // Raised with the item and its quantity before the new unit.
    engine::Listeners<ItemInstance&, int> AccumulativeInventoryChanged;

private:
    void ResetTracking();
    engine::Task<> StartTracking(std::stop_token stop);
    engine::Task<> Track(ItemInstancePtr item, AccumulationModule module, std::stop_token stop);

    ItemManager& m_itemManager;
    std::stop_source m_stop;
};

}  // namespace inventory
