/*
 * Names the fields of the two profiling models for the data layer, after those of their base
 * class. The strings are separate from the members' names, so a member can be renamed while its
 * string stays.
 */
#include "services/profiling/profiling_settings_models.h"

#include "engine/data/fields.h"

namespace profiling {

void PerformanceTrackerRemoteSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("MaximumFrameRateTracked", MaximumFrameRateTracked)("UpdateIntervalSeconds", UpdateIntervalSeconds);
}

void MemoryGraphingServiceOTASettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("intervalCaptureEnabled", intervalCaptureEnabled)("eventCaptureEnabled", eventCaptureEnabled);
    f("captureIntervalSeconds", captureIntervalSeconds);
}

}  // namespace profiling
