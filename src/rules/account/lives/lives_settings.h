#pragma once

#include "engine/assets/asset.h"
#include "services/settings/overrideable_settings_provider.h"

namespace account {

struct LivesSettings {
    static constexpr int k_longestRefill = 7 * 24 * 60 * 60;

    int RefillCost = 0;           // in coins, for all lives
    int RefillTimeInSeconds = 0;  // for one life to come back
    int MaxLives = 0;             // lives come back with time up to this number

    void Check() const {
        settings::Require(MaxLives > 0, "MaxLives");
        settings::Require(RefillTimeInSeconds > 0 && RefillTimeInSeconds <= k_longestRefill, "RefillTimeInSeconds");
        settings::Require(RefillCost > 0, "RefillCost");
    }
    void DescribeSettings(engine::Fields& f);
};

class LivesSettingsSO : public engine::Asset, public LivesSettings {
public:
    void Describe(engine::Fields& f) override { DescribeSettings(f); }
};

class LivesSettingsModel : public settings::GameSettingsDataModel, public LivesSettings {
public:
    std::string_view GetTargetTypeAndVersion() const override { return "kq.lives-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

using LivesSettingsProviderService = settings::OverrideableSettingsProvider<LivesSettings, LivesSettingsSO, LivesSettingsModel>;

}  // namespace account
