/*
 * Fills three debug pages and carries out what is changed on them. The shadow page writes straight
 * into the engine's quality settings, partly through two modifiers that its number items own. The
 * quality page stores or clears an override in the preferences, has the graphics service apply its
 * profile again, and follows resolution changes while it is open. The lighting page shows the
 * ambient light and, if the stage has a sun, a row with a toggle for it.
 */
#include "services/presentation/debug/graphics_pages.h"

#include <algorithm>
#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/app/preferences.h"
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "engine/draw/image.h"
#include "engine/draw/meshes/scene_settings.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/toggle.h"
#include "kit/content/variants/client_permutation_set_manager.h"
#include "kit/content/variants/game_client_quality_utils.h"
#include "kit/framework/roots/app_mono.h"
#include "services/presentation/game_graphics_quality_service.h"

namespace presentation {

namespace {

using content::GameClientQualityUtils;
using engine::Quality;

// These static objects register the component types as the program starts; nothing else in this
// file refers to them.
const engine::Registered<GraphicsDebugPage> s_graphicsPage;
const engine::Registered<QualityDebugPage> s_qualityPage;
const engine::Registered<LightingDebugPage> s_lightingPage;
const engine::Registered<LightDebugEntryMono> s_lightEntry;

// Steps to the next value and from the last one back to the value 0. This needs an enum that
// counts from 0 without gaps, with `last` as its highest value.
template <class Enum>
Enum NextLevel(Enum level, Enum last) {
    return level == last ? Enum{} : static_cast<Enum>(static_cast<int>(level) + 1);
}

GameGraphicsQualityService& GraphicsService() { return *framework::AppMono::Service<GameGraphicsQualityService>(); }

// The strongest of the three channels counts as the brightness; alpha has no part in it.
float Brightness(const engine::Colour& colour) { return std::max({colour.r, colour.g, colour.b}); }

// Scales the colour so that its strongest channel becomes 1: (2, 1, 0.5) turns into (1, 0.5,
// 0.25). Alpha is kept, and black comes back unchanged, as it would mean a division by zero.
engine::Colour Hue(const engine::Colour& colour) {
    const float brightness = Brightness(colour);
    return brightness > 0 ? engine::Colour{colour.r / brightness, colour.g / brightness, colour.b / brightness, colour.a} : colour;
}

std::string Text(const Resolution& resolution) {
    return fmt::format("{} x {} @ {}Hz", resolution.size.x, resolution.size.y, resolution.refreshRate);
}

}  // namespace

int ShadowDistanceDebugModifier::GetQuantity() { return m_quality.shadowDistance; }

void ShadowDistanceDebugModifier::ModifyQuantity(int delta) {
    // The sum is made in 64 bits, so a large delta can't overflow before the clamp. A distance of
    // 10 with a delta of -50 ends at 0.
    m_quality.shadowDistance = static_cast<int>(std::clamp<std::int64_t>(std::int64_t(m_quality.shadowDistance) + delta, 0, INT32_MAX));
}

int ShadowCascadesDebugModifier::GetQuantity() { return m_quality.shadowCascades; }

void ShadowCascadesDebugModifier::ModifyQuantity(int delta) {
    // Clamped in the same way, but to the highest number of cascades: 3 with a delta of 5 gives 4,
    // and 1 with a delta of -3 gives 0.
    m_quality.shadowCascades =
        static_cast<int>(std::clamp<std::int64_t>(std::int64_t(m_quality.shadowCascades) + delta, 0, k_mostCascades));
}

void GraphicsDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    // Labels, items and button handlers are bound by these names, so a name here has to change
    // together with whatever refers to it.
    f("ShadowResolution", m_shadowResolution)("ShadowType", m_shadowType)("ShadowDistance", m_shadowDistance)(
        "ShadowCascades", m_shadowCascades)("ChangeShadowResolution", &GraphicsDebugPage::ChangeShadowResolution)(
        "ChangeShadowType", &GraphicsDebugPage::ChangeShadowType);
}

void GraphicsDebugPage::OnPageOpened() {
    Quality& quality = GetEngine().Quality();
    m_shadowResolution->SetText(std::string(engine::EnumName(quality.shadowResolution)));
    m_shadowType->SetText(std::string(engine::EnumName(quality.shadowQuality)));
    // Each item gets its own modifier, which holds a reference to the engine's quality settings
    // and so reads and writes the live value.
    m_shadowDistance->Init("Shadow Distance", std::make_unique<ShadowDistanceDebugModifier>(quality));
    m_shadowCascades->Init("Shadow Cascades", std::make_unique<ShadowCascadesDebugModifier>(quality));
    DebugMenuPage::OnPageOpened();
}

void GraphicsDebugPage::ChangeShadowResolution() {
    // Taken by reference, so the assignment below changes the engine's setting itself; the label
    // is then set from the new value.
    auto& resolution = GetEngine().Quality().shadowResolution;
    resolution = NextLevel(resolution, Quality::ShadowResolution::VeryHigh);
    m_shadowResolution->SetText(std::string(engine::EnumName(resolution)));
}

void GraphicsDebugPage::ChangeShadowType() {
    auto& type = GetEngine().Quality().shadowQuality;
    type = NextLevel(type, Quality::ShadowQuality::All);
    m_shadowType->SetText(std::string(engine::EnumName(type)));
}

void QualityDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("QualityLabel", m_qualityLabel)("CurrentResolutionLabel", m_currentResolutionLabel)(
        "MaxSupportedResolutionLabel", m_maxSupportedResolutionLabel)("DefaultResolutionLabel", m_defaultResolutionLabel)(
        "OnSetQualityHigh", &QualityDebugPage::OnSetQualityHigh)("OnSetQualityMe", &QualityDebugPage::OnSetQualityMe)(
        "OnSetQualityLow", &QualityDebugPage::OnSetQualityLow)("OnResetQuality", &QualityDebugPage::OnResetQuality);
}

void QualityDebugPage::OnPageOpened() {
    // Added on opening and removed on closing, so the page hears of changes only while it is open.
    // The labels are filled at once, as no change may come for a while.
    GraphicsService().ScreenResolution().OnResolutionChanged.Add(this, &QualityDebugPage::OnResolutionChanged);
    RefreshLabels();
}

void QualityDebugPage::OnPageClosed() {
    GraphicsService().ScreenResolution().OnResolutionChanged.Remove(this, &QualityDebugPage::OnResolutionChanged);
}

void QualityDebugPage::RefreshLabels() {
    GameGraphicsQualityService& graphics = GraphicsService();
    m_qualityLabel->SetText(fmt::format("Current Quality - {}", engine::EnumName(graphics.ClientQuality())));
    // Applies the profile again, which may change the resolution. The labels are therefore written
    // after it, with an explicit call that fills them even if the resolution stayed the same.
    graphics.Refresh();
    OnResolutionChanged(graphics.ScreenResolution().CurrentWindowResolution());
}

void QualityDebugPage::OnResolutionChanged(Resolution resolution) {
    const ScreenResolutionController& screen = GraphicsService().ScreenResolution();
    m_currentResolutionLabel->SetText("Current Res - " + Text(resolution));
    m_maxSupportedResolutionLabel->SetText("Max Supported Res - " + Text(screen.MaximumSupportedResolution()));
    // The default is a size only, so unlike the other two labels this one shows no refresh rate.
    const glm::ivec2 usual = screen.GetDefaultScreenSize();
    m_defaultResolutionLabel->SetText(fmt::format("Default Res - {} x {}", usual.x, usual.y));
}

void QualityDebugPage::OnSetQualityHigh() { OnSetQuality(content::ContentQuality::High); }
void QualityDebugPage::OnSetQualityMe() { OnSetQuality(content::ContentQuality::Medium); }
void QualityDebugPage::OnSetQualityLow() { OnSetQuality(content::ContentQuality::Low); }

void QualityDebugPage::OnSetQuality(content::ContentQuality quality) {
    // The override must be stored before the refresh, which reads the client quality anew for both
    // the label and the choice of profile.
    GameClientQualityUtils::SetQualityOverride(GetEngine().GetPreferences(), quality);
    RefreshLabels();
}

void QualityDebugPage::OnResetQuality() {
    GameClientQualityUtils::ClearQualityOverride(GetEngine().GetPreferences());
    RefreshLabels();
}

void LightDebugEntryMono::Describe(engine::Fields& f) {
    // The name "ColorImage" is spelled differently from its member; the string is what counts for
    // the binding.
    f("HeaderLabel", HeaderLabel)("ToggleComponent", ToggleComponent)("IntensityLabel", m_intensityLabel)("ColorImage", m_colourImage);
}

void LightDebugEntryMono::SetColourImage(const engine::Colour& colour) { m_colourImage->SetColour(colour); }

void LightDebugEntryMono::SetIntensityLabel(float intensity) { m_intensityLabel->SetText(fmt::format("Intensity is {}", intensity)); }

void LightingDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("Lights", m_lights)("EntryTemplate", m_entryTemplate)("AmbientLight", m_ambientLight);
}

void LightingDebugPage::OnPageOpened() {
    const engine::SceneLight& light = GetEngine().GetDrawing().Light();
    m_ambientLight->SetIntensityLabel(light.ambientIntensity);
    m_ambientLight->SetColourImage(light.ambient);
    // Without a sun in the stage the page shows just the ambient row, which was filled above.
    if (!Object().GetStage().Find<engine::Sun>()) return;
    auto& sun = *m_entries.Create(*m_entryTemplate, *m_lights).Find<LightDebugEntryMono>();
    sun.HeaderLabel->SetText("Directional Light");
    sun.ToggleComponent->Object().SetActive(true);
    // The toggle takes the light's present state before the page starts to listen, so that filling
    // in the row doesn't count as a user's change.
    sun.ToggleComponent->SetOnSilently(light.isOn);
    sun.ToggleComponent->Changed().Add(this, &LightingDebugPage::OnSunToggled);
    // The sun's colour carries its strength, so it is shown in two parts: a colour of (2, 1, 0.5)
    // gives an intensity of 2 and an image of (1, 0.5, 0.25). The ambient light has an intensity
    // of its own and needs no such split.
    sun.SetIntensityLabel(Brightness(light.colour));
    sun.SetColourImage(Hue(light.colour));
}

// The sun's row is created anew at each opening, so without this the rows would pile up.
void LightingDebugPage::OnPageClosed() { m_entries.Clear(); }

void LightingDebugPage::OnSunToggled(bool isOn) { GetEngine().GetDrawing().Light().isOn = isOn; }

}  // namespace presentation
