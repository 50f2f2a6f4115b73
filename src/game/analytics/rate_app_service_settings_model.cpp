#include "game/analytics/rate_app_service_settings_model.h"

#include "engine/data/fields.h"

namespace analytics {

void RateAppServiceSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("prerequisites", prerequisites)("rateUsCooldownDeclined", rateUsCooldownDeclined)("rateUsCooldownAccepted", rateUsCooldownAccepted);
}

}  // namespace analytics
