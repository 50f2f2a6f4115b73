#include "game/compliance/game_geo_location_info_service.h"

namespace compliance {

using promo_play::GeoLocationStatus;

engine::Task<> GameGeoLocationInfoService::Ask() {
    m_status = RequestStatus::Requesting;
    try {
        m_receivedInfo = co_await m_geoLocationService.GetStatus();
    } catch (const engine::Error&) {
        // A request that can't be sent must not hold the start for ever.
        engine::LogCurrentError(typeid(*this));
        m_receivedInfo = promo_play::GeoLocationInfo{GeoLocationStatus::BlockNoInternet};
    }
    m_status = RequestStatus::Ready;
    GeoLocationInfoChangedEvent.Raise(*m_receivedInfo);
}

PermissionStatus GameGeoLocationInfoService::GameEntryPermissionStatus() const {
    if (m_status != RequestStatus::Ready) return PermissionStatus::Undetermined;
    switch (m_receivedInfo->type) {
        case GeoLocationStatus::Invalid:
        case GeoLocationStatus::Allowed:
        case GeoLocationStatus::BlockNoInternet:
        case GeoLocationStatus::BlockServerError: return PermissionStatus::Allow;
        default: return PermissionStatus::Deny;
    }
}

PermissionStatus GameGeoLocationInfoService::PromotionalPlayPermissionStatus() const {
    if (m_status != RequestStatus::Ready) return PermissionStatus::Undetermined;
    return m_receivedInfo->type == GeoLocationStatus::Allowed ? PermissionStatus::Allow : PermissionStatus::Deny;
}

}  // namespace compliance
