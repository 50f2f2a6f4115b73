/*
 * Chooses a graphics profile and writes it over the engine's quality values. TryGetQualitySettings
 * tests the prerequisites of the profiles in list order, and ApplyTo copies the fields that are
 * set into an engine::Quality, going on to the nested shadow settings if there are any. The
 * Describe methods name the fields for the data layer. ApplyTo does not write screenResolution, so
 * that part of a profile has to be put into effect separately.
 */
#include "services/presentation/graphics_quality_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace presentation {

namespace {

const engine::Registered<GraphicsQualityRemoteSettings> s_remoteSettings;

template <class T>
void Apply(const std::optional<T>& setting, T& target) {
    // Whether the optional is set decides, not its value: a setting of 0 is written like any
    // other.
    if (setting) target = *setting;
}

}  // namespace

void ShadowQualitySettings::Describe(engine::Fields& f) {
    f("ShadowDistance", shadowDistance)("ShadowResolution", shadowResolution)("ShadowQuality", shadowQuality);
    f("ShadowCascades", shadowCascades)("ShadowCascade2Split", shadowCascade2Split);
}

void ShadowQualitySettings::ApplyTo(engine::Quality& quality) const {
    Apply(shadowDistance, quality.shadowDistance);
    Apply(shadowResolution, quality.shadowResolution);
    Apply(shadowQuality, quality.shadowQuality);
    Apply(shadowCascades, quality.shadowCascades);
    Apply(shadowCascade2Split, quality.shadowCascade2Split);
}

void GraphicsQualityProfile::Describe(engine::Fields& f) {
    f("Name", name)("TargetFrameRate", targetFrameRate)("PixelLightCount", pixelLightCount)("AntiAliasing", antiAliasing);
    f("TextureMipmapLimit", textureMipmapLimit)("AnisotropicFiltering", anisotropicFiltering)("Shadows", shadows);
    f("ScreenResolution", screenResolution)("Prerequisites", prerequisites);
}

void GraphicsQualityProfile::ApplyTo(engine::Quality& quality) const {
    Apply(anisotropicFiltering, quality.anisotropicFiltering);
    Apply(targetFrameRate, quality.targetFrameRate);
    Apply(pixelLightCount, quality.pixelLightCount);
    Apply(antiAliasing, quality.antiAliasing);
    Apply(textureMipmapLimit, quality.textureMipmapLimit);
    // Without a shadow block all five shadow values stay; with one, each of them is still decided
    // by itself.
    if (shadows) shadows->ApplyTo(quality);
}

void GraphicsQualitySettings::Describe(engine::Fields& f) { f("QualitySettings", qualitySettings); }

engine::Maybe<const GraphicsQualityProfile> GraphicsQualitySettings::TryGetQualitySettings(
    const framework::PrerequisitePackage& package) const {
    for (const GraphicsQualityProfile& profile : qualitySettings) {
        // A profile with loose conditions hides those after it, so the stricter ones belong in
        // front.
        if (profile.prerequisites.CheckPrerequisites(package)) return profile;
    }
    return {};
}

void GraphicsQualityRemoteSettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    // The name occurs twice in the data: this field holds an object whose own "QualitySettings" is
    // the list of profiles.
    f("QualitySettings", QualitySettings);
}

}  // namespace presentation
