#pragma once

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "services/settings/game_settings_data_model.h"

namespace analytics {

enum class AnalyticsProviderType { Amplitude, Adjust, GoogleAnalytics, AmazonAnalytics, DovrinAnalytics, AppsFlyer, Mock };

struct ProviderConfiguration {
    engine::List<std::string> EventsBlacklist;  // the events that this provider never gets

    void Describe(engine::Fields& f);
};

// Who hears of the game's events, and from how many players.
class AnalyticsSettingsModel : public settings::GameSettingsDataModel {
public:
    // the percentage of players whose events are sent, by event; 100 for an event that isn't listed
    engine::OrderedMap<std::string, int> SamplingRates;
    engine::OrderedMap<AnalyticsProviderType, ProviderConfiguration> Providers;

    std::string_view GetTargetTypeAndVersion() const override { return "yx.analytics-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace analytics
