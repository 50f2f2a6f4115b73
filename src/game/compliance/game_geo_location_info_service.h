#pragma once

#include <optional>

#include "engine/base/listeners.h"
#include "kit/framework/services/service.h"
#include "services/promo_play/zendry_geo_location_service.h"

namespace compliance {

enum class RequestStatus { Uninitialized, Requesting, Ready };
enum class PermissionStatus { Undetermined, Allow, Deny };

struct CountryCodes {
    static constexpr const char* k_canada = "CA";
};

// Whether the player may play, and take part in the sweepstakes, where they are. Only a plain "no" keeps them out of the game, and
// only a plain "yes" lets them into the sweepstakes. While the partner is being asked, neither is known.
class GameGeoLocationInfoService : public engine::Living, public framework::IService {
public:
    explicit GameGeoLocationInfoService(promo_play::ZendryGeoLocationService& geoLocationService)
        : m_geoLocationService(geoLocationService) {}

    void Refresh() { Ask(); }
    engine::Listeners<const promo_play::GeoLocationInfo&> GeoLocationInfoChangedEvent;

    RequestStatus Status() const { return m_status; }
    // Where the player is; none before the first answer.
    const std::optional<promo_play::GeoLocationInfo>& Info() const { return m_receivedInfo; }
    PermissionStatus GameEntryPermissionStatus() const;
    PermissionStatus PromotionalPlayPermissionStatus() const;

private:
    engine::Task<> Ask();

    promo_play::ZendryGeoLocationService& m_geoLocationService;
    std::optional<promo_play::GeoLocationInfo> m_receivedInfo;
    RequestStatus m_status{};
};

}  // namespace compliance
