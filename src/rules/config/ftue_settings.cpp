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

FTUESettingsProviderService::FTUESettingsProviderService(std::shared_ptr<const FTUESettingsDictionarySO> dictionary,
                                                         const GameConfigurationService& configuration,
                                                         engine::Maybe<settings::IRemoteSettingsService> remoteSettings)
    : OverrideableSettingsProvider(nullptr, remoteSettings),
      m_ftueSettingsDictionarySO(std::move(dictionary)),
      m_gameConfigurationService(configuration) {
    Init();
}

void FTUESettingsProviderService::Init() {
    const auto variation = m_gameConfigurationService.TryGetValue(GameConfigurationStringEnum::FTUEVariation);
    m_bundledSettings = variation ? m_ftueSettingsDictionarySO->TryGetFTUESettings(*variation) : nullptr;
    if (!m_bundledSettings) m_bundledSettings = m_ftueSettingsDictionarySO->TryGetFTUESettings("Default");
}

}  // namespace config
