#include "services/promo_play/zendry_service_utilities.h"

#include "engine/base/enum_names.h"
#include "kit/foundation/build/build_data.h"
#include "services/backend/transport/http_request.h"

namespace promo_play {

void ZendryServiceUtilities::AddBuildDataHeaders(backend::HttpRequestBuilder& request, const foundation::BuildData& build) {
    request.AddHeader("x-app-version", build.ApplicationVersion()).AddHeader("x-system", engine::EnumName(build.StoreVendor()));
}

}  // namespace promo_play
