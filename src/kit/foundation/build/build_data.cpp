/*
 * Binds the fields of the build record to the names they are described by, and loads the record
 * through the asset store, so that a caller gets either a usable pointer or an exception.
 */
#include "kit/foundation/build/build_data.h"

#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace foundation {

static const engine::Registered<BuildData> s_buildData;

void BuildData::Describe(engine::Fields& f) {
    using engine::FieldStyle;
    f("GMEnvironment", m_gmEnvironment, FieldStyle::ByName)("StoreVendor", m_storeVendor, FieldStyle::ByName);
    f("ApplicationIdentifier", m_applicationIdentifier)("ApplicationVersion", m_applicationVersion);
    f("AndroidBundleVersionCode", m_androidBundleVersionCode)("HitchReportCode", m_hitchReportCode);
}

std::shared_ptr<const BuildData> Build::Data(engine::Assets& assets) {
    std::shared_ptr<const BuildData> record = assets.Load<BuildData>("BuildData");
    // Thrown here, so callers can use the pointer without testing it for null.
    if (!record) throw engine::Error("The build record is missing");
    return record;
}

}  // namespace foundation
