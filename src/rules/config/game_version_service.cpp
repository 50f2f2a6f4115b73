#include "rules/config/game_version_service.h"

#include "engine/app/preferences.h"
#include "engine/data/fields.h"
#include "kit/framework/services/deferred_initialise_service.h"

namespace config {

static constexpr const char* k_waitForRemoteSettingsKey = "VersionService_WaitForRemoteSettings";

void VersionServiceSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("minimumVersion", minimumVersion)("latestVersion", latestVersion);
    f("iOSStoreURL", iOSStoreURL)("androidStoreURL", androidStoreURL);
    f("waitForRemoteSettingsBeforeVersionCheck", waitForRemoteSettingsBeforeVersionCheck);
}

GameVersionService::GameVersionService(std::string_view applicationVersion, settings::IRemoteSettingsService& settingsService,
                                       framework::BaseDeferredInitialiseService& deferredContentEngine, engine::Preferences& preferences)
    : m_settingsService(settingsService), m_preferences(preferences), m_currentVersion(applicationVersion) {
    if (m_preferences.GetInt(k_waitForRemoteSettingsKey) == 1 && !deferredContentEngine.IsComplete()) {
        deferredContentEngine.DeferredCompletedEvent.Add(this, &GameVersionService::OnContentServiceReady);
    } else {
        OnContentServiceReady();
    }
}

VersionStatus GameVersionService::Status() const {
    if (m_minimumVersion.Valid && m_currentVersion < m_minimumVersion) return VersionStatus::MustUpdateToNewerVersion;
    if (m_latestVersion.Valid && m_currentVersion < m_latestVersion) return VersionStatus::NewerVersionAvailable;
    return VersionStatus::LatestVersion;
}

void GameVersionService::OnContentServiceReady() {
    if (std::exchange(m_ready, true)) return;
    m_settingsService.OnRemoteSettingsUpdated.Add(this, &GameVersionService::OnRemoteSettingsUpdated);
    OnRemoteSettingsUpdated();
}

void GameVersionService::OnRemoteSettingsUpdated() {
    const auto model = m_settingsService.TryGetDataModelCopy<VersionServiceSettingsModel>();
    if (!model) return;
    m_minimumVersion = VersionNumber(model->minimumVersion);
    m_latestVersion = VersionNumber(model->latestVersion);
    m_storeURL = model->androidStoreURL;
    m_preferences.Set(k_waitForRemoteSettingsKey, model->waitForRemoteSettingsBeforeVersionCheck ? 1 : 0);
}

}  // namespace config
