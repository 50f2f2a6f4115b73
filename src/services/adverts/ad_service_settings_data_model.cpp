#include "services/adverts/ad_service_settings_data_model.h"

#include "engine/data/fields.h"

namespace adverts {

void AdPlacementDataModel::Describe(engine::Fields& f) {
    f("placementType", placementType)("iosAdId", iosAdId)("googlePlayAdId", googlePlayAdId)("amazonAdId", amazonAdId);
    f("adPlacementId", adPlacementId)("iosAdPlacementId", iosAdPlacementId);
    f("googlePlayAdPlacementId", googlePlayAdPlacementId)("amazonAdPlacementId", amazonAdPlacementId);
}

void AdPlacementsDataModel::Describe(engine::Fields& f) { f("placements", placements); }

void AdServiceSettingsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("data", data);
}

}  // namespace adverts
