/*
 * Declares debug pages for shadows, content quality and lighting, with the helpers they show their
 * values through. Each page binds its labels and handlers in Describe and fills them in
 * OnPageOpened. Number items change a setting through a modifier object, while buttons and toggles
 * call a method of the page.
 */
#pragma once

#include "kit/debug/created_rows.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/debug_value_items.h"
#include "kit/presentation/graphics/screen_resolution_controller.h"

namespace engine {
class Image;
class Toggle;
struct Colour;
struct Quality;
}  // namespace engine

namespace content {
// A scoped enum declared like this has int as its underlying type, so it can be passed by value
// here. Its definition must keep that type.
enum class ContentQuality;
}

namespace presentation {

// Lets a number item change the shadow distance, which is kept from 0 up to the largest 32-bit
// int.
class ShadowDistanceDebugModifier : public debug::IDebugQuantityProviderModifier<int> {
public:
    explicit ShadowDistanceDebugModifier(engine::Quality& quality) : m_quality(quality) {}
    int GetQuantity() override;
    void ModifyQuantity(int delta) override;

private:
    // Not owned: the quality settings must outlive the modifier.
    engine::Quality& m_quality;
};

class ShadowCascadesDebugModifier : public debug::IDebugQuantityProviderModifier<int> {
public:
    // The upper bound for ModifyQuantity; the lower one is 0.
    static constexpr int k_mostCascades = 4;

    explicit ShadowCascadesDebugModifier(engine::Quality& quality) : m_quality(quality) {}
    int GetQuantity() override;
    void ModifyQuantity(int delta) override;

private:
    engine::Quality& m_quality;
};

// Changes how shadows are drawn.
class GraphicsDebugPage : public debug::DebugMenuPage {
public:
    void ChangeShadowResolution();
    void ChangeShadowType();

    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_shadowResolution, m_shadowType;
    engine::Ref<debug::GenericIntDebugItem> m_shadowDistance, m_shadowCascades;
};

// Tells the quality of the content and the resolution. A quality that is set here is kept between runs, and counts from the next.
class QualityDebugPage : public debug::DebugMenuPage {
public:
    void OnSetQualityHigh();
    void OnSetQualityMe();
    void OnSetQualityLow();
    // The three handlers above end here, each with its own quality level.
    void OnSetQuality(content::ContentQuality quality);
    void OnResetQuality();

    void OnPageOpened() override;
    void OnPageClosed() override;
    void Describe(engine::Fields& f) override;

private:
    // Also called directly by RefreshLabels, so it has to work without a preceding change.
    void OnResolutionChanged(Resolution resolution);
    void RefreshLabels();

    engine::Ref<engine::Label> m_qualityLabel, m_currentResolutionLabel, m_maxSupportedResolutionLabel, m_defaultResolutionLabel;
};

// The row of one light, or of the ambient light.
class LightDebugEntryMono : public engine::Component {
public:
    engine::Ref<engine::Label> HeaderLabel;
    engine::Ref<engine::Toggle> ToggleComponent;

    void SetColourImage(const engine::Colour& colour);
    void SetIntensityLabel(float intensity);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_intensityLabel;
    engine::Ref<engine::Image> m_colourImage;
};

// Lists the lights of the scene.
class LightingDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override;
    void OnPageClosed() override;
    void Describe(engine::Fields& f) override;

private:
    void OnSunToggled(bool isOn);

    // The parent under which the rows for lights are created from the template.
    engine::Ref<engine::SceneObject> m_lights;
    engine::Shared<engine::Template> m_entryTemplate;
    // Part of the page itself, not created from the template, so it stays when the created rows
    // are cleared.
    engine::Ref<LightDebugEntryMono> m_ambientLight;
    debug::CreatedRows m_entries;
};

}  // namespace presentation
