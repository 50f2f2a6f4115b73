#pragma once

#include "engine/base/task.h"
#include "engine/scene/component.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace promo_play {
struct GeoLocationInfo;
class ZendryGeoLocationService;
}  // namespace promo_play

namespace qa {

// Shows testers what the partner last said about the device's place, and asks it again.
class ZENDRYGeolocationUI : public engine::Component {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    // Makes a service that stays for the rest of the run.
    promo_play::ZendryGeoLocationService& CreateService();
    void DisplayCachedGeoLocation();
    void DisplayGeoLocationResponse(const promo_play::GeoLocationInfo& response);
    engine::Task<> OnGeoLocate();
    void OnClearCache();

    engine::Ref<engine::Label> m_cachedType, m_cachedCountry, m_cachedRegion;
    engine::Ref<engine::Label> m_responseType, m_responseCounty, m_responseRegion;
    engine::Ref<engine::Image> m_geoLocationButton;  // shows how the request went
    engine::Ref<promo_play::ZendryGeoLocationService> m_service;
};

}  // namespace qa
