/*
 * Keeps a map from the game's ids to the running store's placements and rebuilds it when the
 * remote settings change. Lookups search that map in either direction, and each rebuild ends by
 * sending listeners the rewarded and interstitial lists.
 */
#include "services/adverts/ad_placements_provider.h"

#include <algorithm>

#include "services/settings/remote_settings_service.h"

namespace adverts {

AdPlacementsProvider::AdPlacementsProvider(settings::IRemoteSettingsService& remoteSettingsService, MappingFailure onMappingFailure,
                                           foundation::StoreVendor storeVendor)
    : m_remoteSettingsService(remoteSettingsService), m_onMappingFailure(std::move(onMappingFailure)), m_storeVendor(storeVendor) {
    remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &AdPlacementsProvider::RefreshPlacements);
    // Fills the map at once, so lookups work before any update. No listener can have been added
    // yet, so whoever needs the first lists has to fetch them.
    RefreshPlacements();
}

void AdPlacementsProvider::RefreshPlacements() {
    // Emptied before the settings are read: without a model no old placement stays, and listeners
    // get two empty lists.
    m_placements.Clear();
    if (const auto model = m_remoteSettingsService.TryGetDataModelCopy<AdServiceSettingsDataModel>()) {
        for (const auto& [id, placement] : model->data.placements) m_placements.Set(id, TypedAdPlacement::For(placement, m_storeVendor));
    }
    OnPlacementsUpdate(GetRewardedAdIdsArray(), GetInterstitialAdIdsArray());
}

MaybePlacement AdPlacementsProvider::GetPlacementFromPlacementId(const std::string& placementId) const {
    if (const TypedAdPlacement* placement = m_placements.Find(placementId)) return *placement;
    if (m_onMappingFailure) m_onMappingFailure(placementId);
    return std::nullopt;
}

std::string AdPlacementsProvider::GetPlacementIdFromPlacement(const TypedAdPlacement& placement) const {
    for (const auto& [id, known] : m_placements) {
        if (known == placement) return id;
    }
    return "";
}

Placements AdPlacementsProvider::Distinct(std::optional<PlacementType> type) const {
    Placements found;
    for (const auto& [id, placement] : m_placements) {
        if ((!type || placement.placementType == type) && std::ranges::count(found, placement) == 0) found.push_back(placement);
    }
    return found;
}

}  // namespace adverts
