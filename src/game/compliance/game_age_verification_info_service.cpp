#include "game/compliance/game_age_verification_info_service.h"

namespace compliance {

GameAgeVerificationInfoService::GameAgeVerificationInfoService(GameGeoLocationInfoService& geoLocationInfoService)
    : m_geoLocationInfoService(geoLocationInfoService) {
    geoLocationInfoService.GeoLocationInfoChangedEvent.Add(this, &GameAgeVerificationInfoService::OnGeoLocationInfoChanged);
}

void GameAgeVerificationInfoService::Refresh() {
    m_receivedInfo = analytics::AgeResult{analytics::AgeResult::PlatformState::IosSharingSelfDeclared, 21, 21};
    AgeVerificationInfoChangedEvent.Raise(*this);
}

RequestStatus GameAgeVerificationInfoService::Status() const {
    if (!m_receivedInfo) return RequestStatus::Uninitialized;
    return m_geoLocationInfoService.Status() == RequestStatus::Ready ? RequestStatus::Ready : RequestStatus::Requesting;
}

LocalLawStatusEnum GameAgeVerificationInfoService::LocalLawStatus() const {
    using enum promo_play::GeoLocationStatus;
    if (m_geoLocationInfoService.Status() != RequestStatus::Ready) return LocalLawStatusEnum::Undetermined;
    const promo_play::GeoLocationInfo& place = *m_geoLocationInfoService.Info();
    if (place.type == Invalid || place.type == BlockNoInternet || place.type == BlockServerError) return LocalLawStatusEnum::Undetermined;
    const bool isStrict = place.country == "US" && (place.region == "TX" || place.region == "UT" || place.region == "LA");
    return isStrict ? LocalLawStatusEnum::Strict : LocalLawStatusEnum::Lenient;
}

PermissionStatus GameAgeVerificationInfoService::GameEntryPermissionStatus() const {
    if (Status() != RequestStatus::Ready) return PermissionStatus::Undetermined;
    if (LocalLawStatus() != LocalLawStatusEnum::Strict) return PermissionStatus::Allow;
    switch (m_receivedInfo->state()) {
        case analytics::AgeResult::State::Verified:
        case analytics::AgeResult::State::Supervised:
            return m_receivedInfo->ageLowerBound < k_minimumAge ? PermissionStatus::Deny : PermissionStatus::Allow;
        case analytics::AgeResult::State::ConsentNotGranted: return PermissionStatus::Deny;
        default: return PermissionStatus::Allow;
    }
}

}  // namespace compliance
