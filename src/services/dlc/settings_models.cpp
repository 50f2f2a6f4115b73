/*
 * Ties the members of three settings models to keys of the same name, after the base class has
 * described its own fields.
 */
#include "services/dlc/settings_models.h"

#include "engine/data/fields.h"

namespace dlc {

void DLCServiceSettingsModel::Describe(engine::Fields& f) {
    // This override replaces the base's version, so the fields that all settings share need the
    // explicit call.
    GameSettingsDataModel::Describe(f);
    f("VerboseOutput", VerboseOutput)("DownloadSlotsCount", DownloadSlotsCount)("InstallSlotsCount", InstallSlotsCount)(
        "MaxDownloadAttempts", MaxDownloadAttempts)("DownloadRequestTimeoutInSeconds", DownloadRequestTimeoutInSeconds);
}

void GameContentManifestSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("MinSecondsRefresh", MinSecondsRefresh)("MaxSecondsRefresh", MaxSecondsRefresh)("ManifestVersion", ManifestVersion);
}

void OTAContentManifestSettingsModel::Describe(engine::Fields& f) {
    // There is no ManifestVersion here, unlike in the model above; the refresh limits use the same
    // keys.
    GameSettingsDataModel::Describe(f);
    f("MinSecondsRefresh", MinSecondsRefresh)("MaxSecondsRefresh", MaxSecondsRefresh);
}

}  // namespace dlc
