#pragma once

#include <string>

#include "kit/framework/services/service.h"
#include "rules/config/version_number.h"
#include "services/settings/iremote_settings_service.h"

namespace engine {
class Preferences;
}

namespace framework {
class BaseDeferredInitialiseService;
}

namespace config {

enum class VersionStatus { LatestVersion, NewerVersionAvailable, MustUpdateToNewerVersion };

class VersionServiceSettingsModel : public settings::GameSettingsDataModel {
public:
    std::string minimumVersion;
    std::string latestVersion;
    std::string iOSStoreURL;
    std::string androidStoreURL;
    bool waitForRemoteSettingsBeforeVersionCheck = false;  // takes effect at the next start

    std::string_view GetTargetTypeAndVersion() const override { return "kq.versionservice-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

// Knows whether this version of the app may still be played, and where a newer one is to be had.
class GameVersionService : public engine::Living, public framework::IService {
public:
    GameVersionService(std::string_view applicationVersion, settings::IRemoteSettingsService& settingsService,
                       framework::BaseDeferredInitialiseService& deferredContentEngine, engine::Preferences& preferences);

    // Whether it is known if this version may be played. That is so at once, unless the last run was told to wait for the backend's
    // settings.
    bool Ready() const { return m_ready; }
    VersionStatus Status() const;
    const VersionNumber& CurrentVersion() const { return m_currentVersion; }
    const VersionNumber& MinimumVersion() const { return m_minimumVersion; }
    const VersionNumber& LatestVersion() const { return m_latestVersion; }
    const std::string& StoreURL() const { return m_storeURL; }

private:
    void OnContentServiceReady();
    void OnRemoteSettingsUpdated();

    settings::IRemoteSettingsService& m_settingsService;
    engine::Preferences& m_preferences;
    const VersionNumber m_currentVersion;
    VersionNumber m_minimumVersion, m_latestVersion;
    std::string m_storeURL;
    bool m_ready = false;
};

}  // namespace config
