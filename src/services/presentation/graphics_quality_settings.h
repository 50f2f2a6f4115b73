#pragma once

#include <optional>
#include <string>

#include "engine/app/quality.h"
#include "engine/base/list.h"
#include "kit/framework/conditions/prerequisite.h"
#include "kit/presentation/graphics/screen_resolution_controller.h"
#include "services/settings/game_settings_data_model.h"

namespace presentation {

struct ShadowQualitySettings {
    std::optional<int> shadowDistance;
    std::optional<engine::Quality::ShadowResolution> shadowResolution;
    std::optional<engine::Quality::ShadowQuality> shadowQuality;
    std::optional<int> shadowCascades;
    std::optional<float> shadowCascade2Split;

    void ApplyTo(engine::Quality& quality) const;
    void Describe(engine::Fields& f);
};

// A graphics profile: the settings for one kind of device. A setting that it leaves out stays as it is.
struct GraphicsQualityProfile {
    std::string name;
    std::optional<int> targetFrameRate;
    std::optional<int> pixelLightCount;
    std::optional<int> antiAliasing;
    std::optional<int> textureMipmapLimit;
    std::optional<engine::Quality::AnisotropicFiltering> anisotropicFiltering;
    std::optional<ShadowQualitySettings> shadows;
    std::optional<ScreenResolutionSetting> screenResolution;
    framework::PrerequisiteCollection prerequisites;

    void ApplyTo(engine::Quality& quality) const;
    void Describe(engine::Fields& f);
};

// The profiles in the order in which they are tried.
struct GraphicsQualitySettings {
    engine::List<GraphicsQualityProfile> qualitySettings;

    // The first profile whose conditions are met, if any.
    engine::Maybe<const GraphicsQualityProfile> TryGetQualitySettings(const framework::PrerequisitePackage& package) const;
    void Describe(engine::Fields& f);
};

// Profiles from afar, which take the place of the game's own ones.
class GraphicsQualityRemoteSettings : public settings::GameSettingsDataModel {
public:
    GraphicsQualitySettings QualitySettings;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.graphics-quality-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace presentation
