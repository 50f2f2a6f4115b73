/*
 * Names the settings' fields for the engine, those of the base class first and then the sampling
 * rates and providers.
 */
#include "services/analytics/analytics_settings_model.h"

#include "engine/data/fields.h"

namespace analytics {

void ProviderConfiguration::Describe(engine::Fields& f) { f("EventsBlacklist", EventsBlacklist); }

void AnalyticsSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("SamplingRates", SamplingRates)("Providers", Providers);
}

}  // namespace analytics
