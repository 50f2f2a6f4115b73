#pragma once

#include <memory>
#include <optional>

#include "engine/base/ordered.h"
#include "kit/framework/services/service.h"
#include "services/settings/iremote_settings_service.h"

namespace config {

// What is changed in one level from afar.
struct LevelOverrideData {
    int NumMoves = 0;

    std::string Name() const { return "LDO:" + std::to_string(NumMoves) + "m"; }
    void Describe(engine::Fields& f);
};

class LevelDataOverridesDataModel : public settings::GameSettingsDataModel {
public:
    engine::OrderedMap<std::string, LevelOverrideData> LevelDataOverrides;  // by the names of the levels' files

    std::string_view GetTargetTypeAndVersion() const override { return "kq.leveldata-overrides-data-model.v1"; }
    void Describe(engine::Fields& f) override;
};

// Knows the newest changes to levels.
class LevelDataOverrideService : public engine::Living, public framework::IService {
public:
    explicit LevelDataOverrideService(engine::Maybe<settings::IRemoteSettingsService> remoteSettings);

    std::optional<LevelOverrideData> TryGetOverrideDataForLevelID(const std::string& levelId) const;

private:
    void Refresh() { m_overrides = m_remoteSettingsService->TryGetDataModelCopy<LevelDataOverridesDataModel>(); }

    const engine::Maybe<settings::IRemoteSettingsService> m_remoteSettingsService;
    std::optional<LevelDataOverridesDataModel> m_overrides;
};

}  // namespace config
