/*
 * Fits objects to the screen and labels to their text. ScaleWithReferenceResolution compares the
 * screen with a reference size and sets one factor for all axes, again only when the screen's size
 * has changed. ScaleWithTextMono resizes its rectangle when it starts and whenever ForceUpdate is
 * called.
 */
#include "match3/views/bridge/screen_scale.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"

namespace match3 {

static const engine::Registered<ScaleWithReferenceResolution> s_screenScale;
static const engine::Registered<ScaleWithTextMono> s_textScale;

void ScaleWithReferenceResolution::Describe(engine::Fields& f) {
    f("ScaleMode", m_scaleMode, engine::FieldStyle::ByName)("ReferenceResolution", m_referenceResolution);
    f("MinScale", m_minScale)("MaxScale", m_maxScale)("DisableAfterUpdate", m_disableAfterUpdate);
}

glm::vec2 ScaleWithReferenceResolution::ScreenSize() const { return GetEngine().GetScreen().Size(); }
float ScaleWithReferenceResolution::GetWidthBasedScale() const { return ScreenSize().x / m_referenceResolution.x; }
float ScaleWithReferenceResolution::GetHeightBasedScale() const { return ScreenSize().y / m_referenceResolution.y; }

// With a reference of 1920 by 1080, a screen of 2400 by 1080 gives 1.25 by width and 1 by height,
// so Smallest yields 1 and Largest 1.25. Both sides of the reference must be other than zero.
float ScaleWithReferenceResolution::TargetScale() const {
    switch (m_scaleMode) {
        case ScaleModeEnum::Width: return GetWidthBasedScale();
        case ScaleModeEnum::Height: return GetHeightBasedScale();
        case ScaleModeEnum::Smallest: return std::min(GetWidthBasedScale(), GetHeightBasedScale());
        case ScaleModeEnum::Largest: return std::max(GetWidthBasedScale(), GetHeightBasedScale());
    }
    return 1;
}

void ScaleWithReferenceResolution::OnUpdate() {
    if (ScreenSize() != m_updatedForResolution) {
        m_updatedForResolution = ScreenSize();
        // The limits apply after the mode has chosen, and m_minScale must not exceed m_maxScale,
        // as std::clamp requires.
        Object().SetLocalScale(glm::vec3(std::clamp(TargetScale(), m_minScale, m_maxScale)));
    }
    // Enabling the component again rescales only if the screen's size has changed since, as
    // m_updatedForResolution is kept.
    if (m_disableAfterUpdate) SetEnabled(false);
}

void ScaleWithTextMono::Describe(engine::Fields& f) {
    f("ScaleHorizontal", m_scaleHorizontal)("ScaleVertical", m_scaleVertical)("ScaleMultiplier", m_scaleMultiplier);
    f("ForceUpdate", &ScaleWithTextMono::ForceUpdate);
}

void ScaleWithTextMono::ForceUpdate() {
    const glm::vec2 size = Object().LocalRect().Size();
    // The object needs a Label. With a rectangle 200 wide, a wish of 260 and a sizeDelta.x of -40,
    // the new sizeDelta.x is 20.
    const glm::vec2 wish = Object().Find<engine::Label>()->PreferredSize(size.x) * m_scaleMultiplier;
    engine::RectPlacement placement = Object().Placement();
    // Only the difference is added, as the anchors may already span a part of the size.
    if (m_scaleHorizontal) placement.sizeDelta.x += wish.x - size.x;
    if (m_scaleVertical) placement.sizeDelta.y += wish.y - size.y;
    Object().SetPlacement(placement);
}

}  // namespace match3
