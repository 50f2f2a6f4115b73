#include "game/support/rate_app_service_settings_model.h"

#include "engine/data/fields.h"

namespace support {

// With a pause below 0 the player would be asked after every level.
void RateAppServiceSettingsModel::OnPostDeserialisation() {
    settings::Require(rateUsCooldownDeclined >= 0, "rateUsCooldownDeclined");
    settings::Require(rateUsCooldownAccepted >= 0, "rateUsCooldownAccepted");
}

void RateAppServiceSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("prerequisites", prerequisites)("rateUsCooldownDeclined", rateUsCooldownDeclined)("rateUsCooldownAccepted", rateUsCooldownAccepted);
}

}  // namespace support
