/*
 * Picks a graphics profile by matching the profiles' conditions against values read from the
 * device, then applies it to the engine's quality settings and the screen resolution. Profiles
 * come from the remote settings if those are usable, otherwise from a file in the game's content.
 * Either source goes through SetQualitySettings, which stores the set and refreshes at once. Init
 * has to run before a refresh can find a profile, unless a remote update has brought some already.
 */
#include "services/presentation/game_graphics_quality_service.h"

#include "engine/app/device_info.h"
#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/assets/assets.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/content/variants/client_permutation_set_manager.h"
#include "kit/foundation/json.h"
#include "kit/framework/conditions/prerequisite_package.h"
#include "services/settings/iremote_settings_service.h"

namespace presentation {

namespace {

// Runs while the service is being constructed, so a missing file makes the constructor throw. The
// text is parsed inside the callback, and the result counts only if ReadText reports success.
ScreenResolutionPlayerSettings ReadPlayerSettings(const engine::Assets& assets) {
    ScreenResolutionPlayerSettings settings;
    const auto read = [&](const std::string& text) { settings = foundation::Json::Deserialize<ScreenResolutionPlayerSettings>(text); };
    if (assets.ReadText(ScreenResolutionPlayerSettings::k_settingsFileName, read)) return settings;
    throw engine::Error(std::string("There is no ") + ScreenResolutionPlayerSettings::k_settingsFileName);
}

}  // namespace

GameGraphicsQualityService::GameGraphicsQualityService(engine::Engine& engine, content::ContentAbstractionSystem& cas,
                                                       content::IClientQualityResolver& clientQualityResolver,
                                                       engine::Maybe<settings::IRemoteSettingsService> remoteSettings)
    : m_engine(engine),
      m_cas(cas),
      m_clientQualityResolver(clientQualityResolver),
      m_remoteSettings(remoteSettings),
      m_screenResolution(engine.GetScreen(), ReadPlayerSettings(engine.GetAssets())) {
    // Remote settings are optional. If present, a later update can replace the profiles that Init
    // took from the file.
    if (m_remoteSettings) m_remoteSettings->OnRemoteSettingsUpdated.Add(this, &GameGraphicsQualityService::OnRemoteSettingsChanged);
}

void GameGraphicsQualityService::Init() {
    if (TakeRemoteSettings()) return;
    const auto read = [this](const std::string& text) { SetQualitySettings(foundation::Json::Deserialize<GraphicsQualitySettings>(text)); };
    if (!m_cas.ReadText(k_deviceQualities, read)) throw engine::Error(std::string("There is no ") + k_deviceQualities);
}

bool GameGraphicsQualityService::TakeRemoteSettings() {
    if (!m_remoteSettings) return false;
    const auto remote = m_remoteSettings->TryGetDataModelCopy<GraphicsQualityRemoteSettings>();
    // A remote set needs a priority above 0, so 0 turns it off and 1 lets it in. It must also have
    // a profile for this device; otherwise the present set stays in use.
    if (!remote || remote->Priority <= 0 || !remote->QualitySettings.TryGetQualitySettings(DeviceValues())) return false;
    SetQualitySettings(remote->QualitySettings);
    return true;
}

void GameGraphicsQualityService::SetQualitySettings(GraphicsQualitySettings settings) {
    m_qualitySettings = std::move(settings);
    Refresh();
}

content::ContentQuality GameGraphicsQualityService::ClientQuality() const { return m_clientQualityResolver.GetClientQuality(); }

void GameGraphicsQualityService::Refresh() {
    const auto profile = m_qualitySettings.TryGetQualitySettings(DeviceValues());
    // Leaves before anything is written, so the name, quality and resolution still belong to the
    // same earlier profile.
    if (!profile) return;
    m_currentName = profile->name;
    profile->ApplyTo(m_engine.Quality());
    if (profile->screenResolution) {
        m_screenResolution.SetResolution(*profile->screenResolution);
    } else {
        // A profile without a resolution goes back to the default size; otherwise the one set by
        // an earlier profile would remain.
        m_screenResolution.SetResolution(m_screenResolution.GetDefaultScreenSize());
    }
}

// Read anew at each call, so a changed client quality is taken into account by the next refresh.
// The keys must match the names that the profiles' conditions use.
framework::PrerequisitePackage GameGraphicsQualityService::DeviceValues() const {
    const engine::DeviceInfo device = engine::DeviceInfo::Read(m_engine.GetScreen());
    framework::PrerequisitePackage package;
    package.Set("ContentQuality", m_clientQualityResolver.GetClientQuality());
    package.Set("DeviceModel", device.model);
    package.Set("DeviceName", device.name);
    package.Set("GraphicsDeviceVendor", device.graphicsVendor);
    package.Set("DeviceMemorySize", device.memoryMegabytes);
    package.Set("GraphicsMemorySize", device.graphicsMemoryMegabytes);
    package.Set("GraphicsDeviceName", device.graphicsName);
    package.Set("GraphicsDeviceID", device.graphicsID);
    package.Set("GraphicsDeviceVersion", device.graphicsVersion);
    package.Set("ProcessorFrequency", device.processorMegahertz);
    return package;
}

}  // namespace presentation
