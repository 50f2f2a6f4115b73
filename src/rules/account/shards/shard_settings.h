#pragma once

#include "engine/assets/asset.h"
#include "kit/framework/conditions/prerequisite.h"
#include "rules/events/shard.h"
#include "services/settings/overrideable_settings_provider.h"

namespace account {

// How many shards of a kind make a whole.
struct ShardConsumptionRequirement {
    events::ShardKey ShardKey;
    int Count = 0;

    void Describe(engine::Fields& f);
};

struct ShardSystemSettings {
    engine::List<ShardConsumptionRequirement> Requirements;  // the first for a kind counts
    int DefaultConsumeRequirement = 0;                       // for kinds that have no requirement; with 0 they make nothing
    framework::PrerequisiteCollection Prerequisites;
    engine::List<inventory::ItemPtr> TutorialRewards;
    std::string MoreInfoURL;

    int GetCountRequirement(const events::ShardKey& key) const;
    bool ArePrerequisitesMet(const framework::PrerequisitePackage& package) const { return Prerequisites.CheckPrerequisites(package); }
};

class ShardsSystemSettings : public engine::Asset, public ShardSystemSettings {
public:
    void Describe(engine::Fields& f) override;
    void OnLoaded() override;
};

class ShardSystemRemoteSettings : public settings::GameSettingsDataModel, public ShardSystemSettings {
public:
    std::string_view GetTargetTypeAndVersion() const override { return "kq.gmc-shard-system-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

class ShardSystemSettingsProvider
    : public settings::OverrideableSettingsProvider<ShardSystemSettings, ShardsSystemSettings, ShardSystemRemoteSettings> {
public:
    using OverrideableSettingsProvider::OverrideableSettingsProvider;
};

}  // namespace account
