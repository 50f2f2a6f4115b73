#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "kit/framework/services/service.h"
#include "services/settings/overrideable_settings_provider.h"

namespace config {

class GameConfigurationService;

// The deeds, rolls, cards and so on that are settled beforehand for a player who learns the game, each list in the order of its
// use.
struct FTUESettings {
    engine::List<std::string> InitialProperties;  // the deeds that the player begins with
    engine::List<int> DiceRollSequence;
    engine::List<std::string> ChanceCardNameSequence;
    engine::List<std::string> TreasureCrateNameSequence;
    engine::List<bool> JailCardPickSequence;
    engine::List<bool> BuildingPauseSequence;
    engine::List<std::string> RailroadCardNameSequence;
    engine::List<int> GoSpinnerSequence;

    void DescribeSettings(engine::Fields& f);
};

class FTUESettingsSO : public engine::Asset, public FTUESettings {
public:
    void Describe(engine::Fields& f) override { DescribeSettings(f); }
};

class FTUESettingsDataModel : public settings::GameSettingsDataModel, public FTUESettings {
public:
    std::string_view GetTargetTypeAndVersion() const override { return "kq.ftue-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

// The settings for each variation of the tutorial, by its name.
class FTUESettingsDictionarySO : public engine::Asset {
public:
    // The settings of that variation; none for a name that isn't here.
    std::shared_ptr<const FTUESettingsSO> TryGetFTUESettings(std::string_view key) const;

    void Describe(engine::Fields& f) override;

private:
    engine::OrderedMap<std::string, std::shared_ptr<FTUESettingsSO>> m_fTUESettingsDictionary;
};

// Knows the settings in force: those of the player's variation, or else "Default", with what the backend states over them.
class FTUESettingsProviderService : public framework::IService {
public:
    FTUESettingsProviderService(std::shared_ptr<const FTUESettingsDictionarySO> dictionary, const GameConfigurationService& configuration,
                                engine::Maybe<settings::IRemoteSettingsService> remoteSettings);

    // Chooses the variation. Call it again when the experiments have been applied.
    void Init();
    const FTUESettings& GetSettings() const { return m_settings->GetSettings(); }

private:
    const std::shared_ptr<const FTUESettingsDictionarySO> m_ftueSettingsDictionarySO;
    const GameConfigurationService& m_gameConfigurationService;
    const engine::Maybe<settings::IRemoteSettingsService> m_remoteSettingsService;
    std::optional<settings::OverrideableSettingsProvider<FTUESettings, FTUESettingsSO, FTUESettingsDataModel>> m_settings;
};

}  // namespace config
