/*
 * Holds the models through which the remote settings steer the frame rate tracker and the memory
 * graphs.
 */
#pragma once

#include "services/settings/game_settings_data_model.h"

namespace profiling {

// How the frame rates are counted.
class PerformanceTrackerRemoteSettings : public settings::GameSettingsDataModel {
public:
    // Used only if the model's Priority is above 0.
    int MaximumFrameRateTracked = 0;
    float UpdateIntervalSeconds = 0;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.performance-tracker-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

// When the memory in use is noted.
class MemoryGraphingServiceOTASettings : public settings::GameSettingsDataModel {
public:
    // The service copies this switch and the next from each model it gets, so a model with false
    // also stops capturing that was on.
    bool intervalCaptureEnabled = false;
    bool eventCaptureEnabled = false;
    // Compared with the summed frame times; at 0 the service captures at every update.
    float captureIntervalSeconds = 5;

    std::string_view GetTargetTypeAndVersion() const override { return "pov.memory-graphing-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace profiling
