/*
 * Names the fields under which a patch's time and values are stored.
 */
#include "kit/foundation/records/data_store_patch.h"

#include "engine/data/fields.h"

namespace foundation {

void DataStorePatch::Describe(engine::Fields& f) { f("PatchTime", PatchTime)("Patches", Patches); }

}  // namespace foundation
