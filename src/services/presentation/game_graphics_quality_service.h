#pragma once

#include "kit/framework/services/service.h"
#include "services/presentation/graphics_quality_settings.h"

namespace settings {
class IRemoteSettingsService;
}

namespace content {
class ContentAbstractionSystem;
class IClientQualityResolver;
enum class ContentQuality;
}  // namespace content

namespace engine {
class Engine;
}

namespace presentation {

// Finds the graphics profile that suits the device and sets the engine by it.
class GameGraphicsQualityService : public engine::Living, public framework::IService, public framework::IUpdateSubscriber {
public:
    static constexpr const char* k_deviceQualities = "DATA/GraphicsQualitySettings.json";

    GameGraphicsQualityService(engine::Engine& engine, content::ContentAbstractionSystem& cas,
                               content::IClientQualityResolver& clientQualityResolver,
                               engine::Maybe<settings::IRemoteSettingsService> remoteSettings);

    // Takes the game's own profiles, unless there are remote ones already. Throws when their file is missing or broken.
    void Init();
    void SetQualitySettings(GraphicsQualitySettings settings);
    // Chooses the profile anew and applies it. Everything stays as it is when none fits.
    void Refresh();

    // The profile's name for analytics; "Default" until one has been applied.
    const std::string& CurrentQualitySettingsName() const { return m_currentName; }
    ScreenResolutionController& ScreenResolution() { return m_screenResolution; }
    content::ContentQuality ClientQuality() const;

    void Update() override { m_screenResolution.Update(); }

private:
    // Takes the remote profiles; false when there is none among them for this device.
    bool TakeRemoteSettings();
    void OnRemoteSettingsChanged() { TakeRemoteSettings(); }
    // What the device tells of itself, for the profiles' conditions.
    framework::PrerequisitePackage DeviceValues() const;

    engine::Engine& m_engine;
    content::ContentAbstractionSystem& m_cas;
    content::IClientQualityResolver& m_clientQualityResolver;
    const engine::Maybe<settings::IRemoteSettingsService> m_remoteSettings;
    ScreenResolutionController m_screenResolution;
    GraphicsQualitySettings m_qualitySettings;
    std::string m_currentName = "Default";
};

}  // namespace presentation
