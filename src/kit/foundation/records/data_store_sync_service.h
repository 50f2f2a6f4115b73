#pragma once

#include "engine/base/list.h"
#include "kit/foundation/records/data_store_base.h"
#include "kit/foundation/records/data_store_patch.h"

namespace foundation {

// Brings together copies of a player record that were changed in different places: applies all changes in the order of their times, so that
// the latest one of each property wins.
class ChronologicalSyncService {
public:
    void Synchronise(DataStoreBase& record, const engine::List<DataStorePatch>& localPatches,
                     const engine::List<DataStorePatch>& remotePatches);
};

}  // namespace foundation
