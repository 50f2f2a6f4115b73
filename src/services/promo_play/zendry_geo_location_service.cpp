/*
 * Asks the partner over HTTP whether the device's place permits play, and keeps the answer in
 * device storage. A 200 or a 403 gives an answer that Store saves and commits. With another result
 * GetStatus falls back on the saved answer, or makes up a blocking status that isn't saved.
 * CachedStatus reads the same record without a request, so what it gives changes with GetStatus
 * and ClearCache.
 */
#include "services/promo_play/zendry_geo_location_service.h"

#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/promo_play/try_deserialise.h"
#include "services/promo_play/zendry_service_utilities.h"

namespace promo_play {

class GeoLocationInfoV2DataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.ZendryGeoLocation.GeoLocationInfoV2DataStore";

    GeoLocationInfo geoLocationInfo;

    void Describe(engine::Fields& f) override { f("geoLocationInfo", geoLocationInfo); }
};

// Reads the partner's answer. One that can't be read counts as "blocked".
static GeoLocationInfo ReadGeoAnswer(const std::string& body) {
    // The fallback has no country or region. GetStatus stores it like a readable answer, so it
    // replaces an earlier Allowed.
    return TryDeserialise<GeoLocationInfo>(body).value_or(GeoLocationInfo{GeoLocationStatus::Blocked});
}

void GeoLocationInfo::Describe(engine::Fields& f) { f("type", type, engine::FieldStyle::Required)("country", country)("region", region); }

ZendryGeoLocationService::ZendryGeoLocationService(ZendryConfiguration config, const foundation::BuildData& build,
                                                   backend::IHttpRequestProvider& requests, foundation::IDataStoreManager& dataStoreManager)
    : m_config(std::move(config)),
      m_build(build),
      m_httpRequestProvider(requests),
      m_dataStoreManager(dataStoreManager),
      m_dataStore(dataStoreManager.RegisterDeviceStorage<GeoLocationInfoV2DataStore>()) {}

engine::Task<GeoLocationInfo> ZendryGeoLocationService::GetStatus() {
    backend::HttpRequestBuilder request = ZendryServiceUtilities::RequestTo(m_config.apiBaseUrl + "/geoblock/v2/status", m_build);
    const backend::HttpResponse response = co_await m_httpRequestProvider.SendRequest(request.Get().Build());

    if (response.ResultCode == 200) co_return Store(ReadGeoAnswer(response.Body));
    if (response.ResultCode == 403) co_return Store({GeoLocationStatus::Blocked});
    foundation::LogUtils::WarningLog("Where the player is can't be asked: " + response.ErrorResultString);
    // Invalid is the enum's zero value and so marks a record without an answer. A saved Allowed or
    // Blocked thus outlives a failed request, such as one that ends in a 500.
    if (m_dataStore->geoLocationInfo.type != GeoLocationStatus::Invalid) co_return m_dataStore->geoLocationInfo;
    // These two go to the caller alone. If they were stored, the next failed request would serve
    // them as the last answer.
    co_return GeoLocationInfo{response.NetworkSuccess() ? GeoLocationStatus::BlockServerError : GeoLocationStatus::BlockNoInternet};
}

const GeoLocationInfo& ZendryGeoLocationService::CachedStatus() const { return m_dataStore->geoLocationInfo; }

void ZendryGeoLocationService::ClearCache() {
    // A record that is Invalid already needs no second commit.
    if (m_dataStore->geoLocationInfo.type != GeoLocationStatus::Invalid) Store({});
}

// The result refers to the record inside m_dataStore, so the next Store changes it under whoever
// holds the reference. GetStatus hands out a copy.
const GeoLocationInfo& ZendryGeoLocationService::Store(GeoLocationInfo info) {
    m_dataStore->geoLocationInfo = std::move(info);
    m_dataStoreManager.Commit(*m_dataStore);
    return m_dataStore->geoLocationInfo;
}

}  // namespace promo_play
