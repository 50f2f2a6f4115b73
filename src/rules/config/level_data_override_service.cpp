#include "rules/config/level_data_override_service.h"

#include "engine/data/fields.h"

namespace config {

void LevelOverrideData::Describe(engine::Fields& f) { f("NumMoves", NumMoves); }

void LevelDataOverridesDataModel::Describe(engine::Fields& f) {
    settings::GameSettingsDataModel::Describe(f);
    f("LevelDataOverrides", LevelDataOverrides);
}

LevelDataOverrideService::LevelDataOverrideService(engine::Maybe<settings::IRemoteSettingsService> remoteSettings)
    : m_remoteSettingsService(remoteSettings) {
    if (!m_remoteSettingsService) return;
    m_remoteSettingsService->OnRemoteSettingsUpdated.Add(this, &LevelDataOverrideService::Refresh);
    Refresh();
}

std::optional<LevelOverrideData> LevelDataOverrideService::TryGetOverrideDataForLevelID(const std::string& levelId) const {
    const LevelOverrideData* const found = m_overrides ? m_overrides->LevelDataOverrides.Find(levelId) : nullptr;
    return found && found->NumMoves > 0 ? std::optional(*found) : std::nullopt;  // without moves nobody can play
}

}  // namespace config
