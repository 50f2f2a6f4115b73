#pragma once

#include <memory>
#include <optional>

#include "services/settings/iremote_settings_service.h"

namespace settings {

// A feature's settings: those that the app brings along, until remote ones of a priority above 0 arrive for this player. Both derive from
// the record that the feature reads. Remote ones change what they state; the rest stays as the app has it. Where the record has a Check()
// and that throws, they change nothing.
template <class Settings, class Asset, class Model>
class OverrideableSettingsProvider : public engine::Living {
public:
    explicit OverrideableSettingsProvider(std::shared_ptr<const Asset> asset, engine::Maybe<IRemoteSettingsService> remoteSettings = {})
        : m_bundledSettings(std::move(asset)), m_remoteSettingsService(remoteSettings) {
        if (m_remoteSettingsService) m_remoteSettingsService->OnRemoteSettingsUpdated.Add(this, &OverrideableSettingsProvider::Refresh);
        Refresh();
    }

    const Settings& GetSettings() const {
        if (m_gameSettingsDataModel) return *m_gameSettingsDataModel;
        return BundledSettings();
    }
    const Asset& BundledSettings() const { return *engine::Maybe(m_bundledSettings.get()); }

protected:
    std::shared_ptr<const Asset> m_bundledSettings;

private:
    void Refresh() {
        if (!m_remoteSettingsService) return;
        if (m_remoteSettingsService->HasPlayerChanged()) m_gameSettingsDataModel.reset();
        auto model = m_remoteSettingsService->template TryGetDataModelCopy<Model>();
        if (!model || model->Priority <= 0) return;
        const bool isUsable = engine::Guarded(model->GetTargetTypeAndVersion(), [&] {
            if (m_bundledSettings && !model->Stated.IsNull()) {
                static_cast<Settings&>(*model) = static_cast<const Settings&>(*m_bundledSettings);
                model->Read(std::move(model->Stated));
            }
            if constexpr (requires { model->Check(); }) model->Check();
        });
        if (isUsable) m_gameSettingsDataModel.emplace(std::move(*model));
    }

    const engine::Maybe<IRemoteSettingsService> m_remoteSettingsService;
    std::optional<Model> m_gameSettingsDataModel;
};

}  // namespace settings
