/*
 * Shows the geolocation service's cached place next to its latest answer. OnStarted takes the
 * registered service, or makes and registers one, so the handlers can use m_service without a
 * test. OnGeoLocate waits for an answer and fills the response labels; both it and OnClearCache
 * then read the cache again, so that the cached labels follow the service.
 */
#include "app/qa/promo_play/zendry_geolocation_ui.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "kit/debug/request_colours.h"
#include "kit/foundation/files/requires_file_systems.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/framework/roots/app_mono.h"
#include "services/backend/game_manager_service.h"
#include "services/promo_play/zendry_geo_location_service.h"

namespace qa {

using foundation::ServiceManager;
using promo_play::GeoLocationInfo;
using promo_play::GeoLocationStatus;
using promo_play::ZendryGeoLocationService;

static const engine::Registered<ZENDRYGeolocationUI> s_zendryGeolocationUI;

void ZENDRYGeolocationUI::Describe(engine::Fields& f) {
    f("CachedType", m_cachedType)("CachedCountry", m_cachedCountry)("CachedRegion", m_cachedRegion)("ResponseType", m_responseType);
    f("ResponseCounty", m_responseCounty)("ResponseRegion", m_responseRegion)("GeoLocationButton", m_geoLocationButton);
    f("OnGeoLocate", &ZENDRYGeolocationUI::OnGeoLocate)("OnClearCache", &ZENDRYGeolocationUI::OnClearCache);
}

void ZENDRYGeolocationUI::OnStarted() {
    const auto registered = ServiceManager::Get<ZendryGeoLocationService>();
    // A service made on an earlier visit is found in the registry, so a second one isn't made.
    m_service = registered ? *registered : CreateService();
    DisplayCachedGeoLocation();
}

ZendryGeoLocationService& ZENDRYGeolocationUI::CreateService() {
    engine::Life& life = framework::AppMono::Instance()->GetLife();
    // Looks upwards for the component, so a RequiresFileSystems with its file systems set has to
    // be on the way up from this object.
    const auto files = Object().FindInParents<foundation::RequiresFileSystems>();
    // The app's life keeps the shared pointer, and with it the build data, for as long as the
    // service that is given a reference to it.
    const auto& build = *life.New<std::shared_ptr<const foundation::BuildData>>(foundation::Build::Data(GetEngine().GetAssets()));
    const auto settings = GetEngine().GetAssets().Load<promo_play::ZendrySettings>(promo_play::ZendrySettings::k_settingsFilePath);
    auto& service = life.New<ZendryGeoLocationService>(
        settings->Configuration(build), build, ServiceManager::Get<backend::GameManagerService>()->RequestProvider(),
        life.New<foundation::DataStoreManager>(*files->UnencryptedFileSystem(), *files->EncryptedFileSystem()));
    ServiceManager::Add(service);
    return service;
}

void ZENDRYGeolocationUI::DisplayCachedGeoLocation() {
    const GeoLocationInfo& cached = m_service->CachedStatus();
    m_cachedType->SetText("Cached Type = " + engine::EnumName(cached.type));
    m_cachedCountry->SetText("Cached Country = " + cached.country);
    m_cachedRegion->SetText("Cached Region = " + cached.region);
}

void ZENDRYGeolocationUI::DisplayGeoLocationResponse(const GeoLocationInfo& response) {
    m_responseType->SetText("Response Type = " + engine::EnumName(response.type));
    // The label with "County" in its name takes the country.
    m_responseCounty->SetText("Response Country = " + response.country);
    m_responseRegion->SetText("Response Region = " + response.region);
}

engine::Task<> ZENDRYGeolocationUI::OnGeoLocate() {
    m_geoLocationButton->SetColour(debug::k_waitingColour);
    const GeoLocationInfo response = co_await m_service->GetStatus();
    // Only these two types count as a failed request. Any other type colours the button as a
    // success, even if it refuses the place, because the service did get its answer.
    const bool hasFailed = response.type == GeoLocationStatus::BlockNoInternet || response.type == GeoLocationStatus::BlockServerError;
    m_geoLocationButton->SetColour(debug::OutcomeColour(!hasFailed));
    DisplayGeoLocationResponse(response);
    // The request may have changed the cache, so its labels are filled again.
    DisplayCachedGeoLocation();
}

void ZENDRYGeolocationUI::OnClearCache() {
    m_service->ClearCache();
    // The response labels keep the last answer; only the cached ones change.
    DisplayCachedGeoLocation();
}

}  // namespace qa
