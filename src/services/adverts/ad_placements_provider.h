#pragma once

#include <functional>
#include <vector>

#include "engine/base/listeners.h"
#include "services/adverts/ad_placement.h"

namespace settings {
class IRemoteSettingsService;
}

namespace adverts {

using Placements = std::vector<TypedAdPlacement>;

// Translates between the game's placement ids and the provider's placements, as the remote settings have them now.
class AdPlacementsProvider : public engine::Living {
public:
    using MappingFailure = std::function<void(const std::string& placementId)>;

    AdPlacementsProvider(settings::IRemoteSettingsService& remoteSettingsService, MappingFailure onMappingFailure,
                         foundation::StoreVendor storeVendor);

    MaybePlacement GetPlacementFromPlacementId(const std::string& placementId) const;
    // The first of the game's ids that has the placement; empty when none has.
    std::string GetPlacementIdFromPlacement(const TypedAdPlacement& placement) const;

    // The placements that are known, each once.
    Placements GetAdIdsArray() const { return Distinct(std::nullopt); }
    Placements GetRewardedAdIdsArray() const { return Distinct(PlacementType::Rewarded); }
    Placements GetInterstitialAdIdsArray() const { return Distinct(PlacementType::Interstitial); }

    engine::Listeners<const Placements&, const Placements&> OnPlacementsUpdate;  // rewarded, interstitial

private:
    void RefreshPlacements();
    Placements Distinct(std::optional<PlacementType> type) const;

    const settings::IRemoteSettingsService& m_remoteSettingsService;
    const MappingFailure m_onMappingFailure;
    const foundation::StoreVendor m_storeVendor;
    engine::OrderedMap<std::string, TypedAdPlacement> m_placements;
};

}  // namespace adverts
