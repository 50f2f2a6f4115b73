#pragma once

#include "game/compliance/game_geo_location_info_service.h"
#include "services/analytics/compliance/age_result.h"

namespace compliance {

enum class LocalLawStatusEnum { Undetermined, Lenient, Strict };

// Whether the player is old enough, where the law asks for that. The game has no platform to ask, and takes them to be 21.
class GameAgeVerificationInfoService : public engine::Living, public framework::IService {
public:
    static constexpr int k_minimumAge = 18;

    explicit GameAgeVerificationInfoService(GameGeoLocationInfoService& geoLocationInfoService);

    void Refresh();
    // Raised after a refresh, and when the player's location has been determined anew.
    engine::Listeners<GameAgeVerificationInfoService&> AgeVerificationInfoChangedEvent;

    // The state of the request for the player's age: Ready only when the place is known, too.
    RequestStatus Status() const;
    const std::optional<analytics::AgeResult>& Info() const { return m_receivedInfo; }
    LocalLawStatusEnum LocalLawStatus() const;
    PermissionStatus GameEntryPermissionStatus() const;

private:
    void OnGeoLocationInfoChanged(const promo_play::GeoLocationInfo&) { AgeVerificationInfoChangedEvent.Raise(*this); }

    const GameGeoLocationInfoService& m_geoLocationInfoService;
    std::optional<analytics::AgeResult> m_receivedInfo;
};

}  // namespace compliance
