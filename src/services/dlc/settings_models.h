/*
 * Settings for the download service and for two kinds of content manifest, each with defaults that
 * hold until data is read into it, and each with a type string that carries its version.
 */
#pragma once

#include <cstdint>

#include "services/settings/game_settings_data_model.h"

namespace dlc {

class DLCServiceSettingsModel : public settings::GameSettingsDataModel {
public:
    bool VerboseOutput = false;
    std::uint32_t DownloadSlotsCount = 3;
    std::uint32_t InstallSlotsCount = 1;
    std::uint32_t MaxDownloadAttempts = 3;
    std::uint32_t DownloadRequestTimeoutInSeconds = 5;

    // The view is of a literal, which lives as long as the program, so it can't dangle.
    std::string_view GetTargetTypeAndVersion() const override { return "vq.dlcservice-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

class GameContentManifestSettingsModel : public settings::GameSettingsDataModel {
public:
    // By default the limits are 120 and 480 seconds, that is two and eight minutes.
    std::int64_t MinSecondsRefresh = 120;
    std::int64_t MaxSecondsRefresh = 480;
    std::string ManifestVersion;

    std::string_view GetTargetTypeAndVersion() const override { return "vq.game-content-manifest-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

// Has the same refresh limits as the model above, but its own type string, so the two can be set
// apart from each other.
class OTAContentManifestSettingsModel : public settings::GameSettingsDataModel {
public:
    std::int64_t MinSecondsRefresh = 120;
    std::int64_t MaxSecondsRefresh = 480;

    std::string_view GetTargetTypeAndVersion() const override { return "vq.ota-content-manifest-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace dlc
