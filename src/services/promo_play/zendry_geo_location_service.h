#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/base/enum_names.h"
#include "engine/base/task.h"
#include "kit/foundation/service_manager.h"
#include "services/promo_play/zendry_configuration.h"

namespace backend {
class IHttpRequestProvider;
}

namespace foundation {
class IDataStoreManager;
}

namespace promo_play {

class GeoLocationInfoV2DataStore;

enum class GeoLocationStatus { Invalid, Blocked, Allowed, BlockNoInternet, BlockServerError };

constexpr auto WireTexts(GeoLocationStatus) {
    using enum GeoLocationStatus;
    return std::to_array<engine::WireText<GeoLocationStatus>>({{Invalid, "invalid"},
                                                               {Blocked, "blocked"},
                                                               {Allowed, "allowed"},
                                                               {BlockNoInternet, "block_no_internet"},
                                                               {BlockServerError, "block_server_error"}});
}

// Where the device is, and whether one may play there.
struct GeoLocationInfo {
    GeoLocationStatus type{};
    std::string country, region;

    void Describe(engine::Fields& f);
};

// Asks the partner about the device's place, and remembers the last definite answer for times without one.
class ZendryGeoLocationService : public engine::Living, public foundation::IService {
public:
    ZendryGeoLocationService(ZendryConfiguration config, const foundation::BuildData& build, backend::IHttpRequestProvider& requests,
                             foundation::IDataStoreManager& dataStoreManager);

    // Asks the partner. Whatever happens on the network is an answer.
    engine::Task<GeoLocationInfo> GetStatus();
    // The last definite answer; Invalid without one.
    const GeoLocationInfo& CachedStatus() const;
    void ClearCache();

private:
    const GeoLocationInfo& Store(GeoLocationInfo info);

    const ZendryConfiguration m_config;
    const foundation::BuildData& m_build;
    backend::IHttpRequestProvider& m_httpRequestProvider;
    foundation::IDataStoreManager& m_dataStoreManager;
    const std::shared_ptr<GeoLocationInfoV2DataStore> m_dataStore;
};

}  // namespace promo_play
