#include "rules/config/ftue_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "rules/config/game_configuration_service.h"

namespace config {

static const engine::Registered<FTUESettingsSO> s_ftueSettings;
static const engine::Registered<FTUESettingsDictionarySO> s_ftueSettingsDictionary;

void FTUESettings::DescribeSettings(engine::Fields& f) {
    f("InitialProperties", InitialProperties)("DiceRollSequence", DiceRollSequence);
    f("ChanceCardNameSequence", ChanceCardNameSequence)("TreasureCrateNameSequence", TreasureCrateNameSequence);
    f("JailCardPickSequence", JailCardPickSequence)("BuildingPauseSequence", BuildingPauseSequence);
    f("RailroadCardNameSequence", RailroadCardNameSequence)("GoSpinnerSequence", GoSpinnerSequence);
}

void FTUESettingsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    DescribeSettings(f);
}

std::shared_ptr<const FTUESettingsSO> FTUESettingsDictionarySO::TryGetFTUESettings(std::string_view key) const {
    const auto* const found = m_fTUESettingsDictionary.Find(key);
    return found ? *found : nullptr;
}

void FTUESettingsDictionarySO::Describe(engine::Fields& f) { f("FTUESettingsDictionary", m_fTUESettingsDictionary); }

static std::shared_ptr<const FTUESettingsSO> ChooseSettings(const FTUESettingsDictionarySO& dictionary,
                                                            const GameConfigurationService& configuration) {
    const auto variation = configuration.TryGetValue(GameConfigurationStringEnum::FTUEVariation);
    const auto settings = variation ? dictionary.TryGetFTUESettings(*variation) : nullptr;
    return settings ? settings : dictionary.TryGetFTUESettings("Default");
}

FTUESettingsProviderService::FTUESettingsProviderService(std::shared_ptr<const FTUESettingsDictionarySO> dictionary,
                                                         const GameConfigurationService& configuration,
                                                         engine::Maybe<settings::IRemoteSettingsService> remoteSettings)
    : m_ftueSettingsDictionarySO(std::move(dictionary)),
      m_gameConfigurationService(configuration),
      m_remoteSettingsService(remoteSettings) {
    Init();
}

// Makes a new provider for the player's variation. The backend may state only a part of the settings, which is then merged with
// those of that variation.
void FTUESettingsProviderService::Init() {
    m_settings.emplace(ChooseSettings(*m_ftueSettingsDictionarySO, m_gameConfigurationService), m_remoteSettingsService);
}

}  // namespace config
