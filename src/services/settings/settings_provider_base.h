#pragma once

#include "engine/base/living.h"
#include "services/settings/iremote_settings_service.h"

namespace settings {

// A feature's settings where it has no asset of its own: always the model that is in force, built in or from afar.
template <class Model>
class SettingsProviderBase : public engine::Living {
public:
    explicit SettingsProviderBase(IRemoteSettingsService& remoteSettingsService) : m_remoteSettingsService(remoteSettingsService) {
        m_remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &SettingsProviderBase::Refresh);
        Refresh();
    }

    const Model& GetSettings() const { return m_remoteSettings; }

private:
    void Refresh() { m_remoteSettings = m_remoteSettingsService.GetDataModelCopy<Model>().value_or(Model()); }

    IRemoteSettingsService& m_remoteSettingsService;
    Model m_remoteSettings;
};

}  // namespace settings
