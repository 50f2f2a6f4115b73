/*
 * Draws the darkening from pieces, one for each run of the subdivided screen, and fades it in and
 * out. Rebuild cuts the holes out of a dark screen, makes pieces where too few exist and lets each
 * arrange its strips and corners. SetActive merely states what is wanted; OnLateUpdate moves the
 * fade towards it and switches the container off at the end. The pieces' alpha sets how dark the
 * mask is, apart from the fade.
 */
#include "game/tutorial/highlighting/mask/ui_screen_mask.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/app/frame_time.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/image.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "game/tutorial/highlighting/highlighting_ui_utils.h"

namespace tutorial {

static const engine::Registered<UIScreenMaskObject> s_screenMaskObject;
static const engine::Registered<UIScreenMask> s_screenMask;

void UIScreenMaskObject::Arrange(const LinkedRect& run) {
    const glm::vec2 size = run.Rect.Size();
    // Holes beyond the screen's edge can leave runs without width or height. They are hidden,
    // which also keeps the division by size below from meeting a zero.
    Object().SetActive(size.x > 0 && size.y > 0);
    if (!Object().IsActive()) return;
    HighlightingUIUtils::Span(Object(), run.Rect.min, run.Rect.max);

    const auto show = [](const ImageRef& image, bool isShown, glm::vec2 min, glm::vec2 max) {
        image->Object().SetActive(isShown);
        if (isShown) HighlightingUIUtils::Span(image->Object(), min, max);
    };
    const bool nw = run.ShowNWCorner(), ne = run.ShowNECorner(), sw = run.ShowSWCorner(), se = run.ShowSECorner();
    // a corner takes at most half of the piece, so that those of a small piece don't overlap
    const glm::vec2 near = glm::min(run.CornerSize / size, 0.5f);
    // Both are fractions of the piece. A corner of {0.02, 0.03} in a piece of {0.4, 0.1} gives
    // near {0.05, 0.3} and far {0.95, 0.7}.
    const glm::vec2 far = 1.f - near;
    show(m_centerStrip, run.Mask, {nw || sw ? near.x : 0, 0}, {ne || se ? far.x : 1, 1});
    // A side strip exists only where its side has a rounded corner, and stops short of it. With
    // only the upper left corner and the numbers above, it fills 0 to 0.7 in height, the corner
    // the rest, and the centre strip starts at 0.05.
    show(m_wStrip, run.Mask && (nw || sw), {0, sw ? near.y : 0}, {near.x, nw ? far.y : 1});
    show(m_eStrip, run.Mask && (ne || se), {far.x, se ? near.y : 0}, {1, ne ? far.y : 1});

    const auto& corners = run.Mask ? m_inner : m_outer;
    show(corners[NW], nw, {0, far.y}, {near.x, 1});
    show(corners[NE], ne, far, {1, 1});
    show(corners[SW], sw, {0, 0}, near);
    show(corners[SE], se, {far.x, 0}, {1, near.y});
    // Pieces are used again for other runs, so corners from a time as the other kind may still be
    // on.
    for (const ImageRef& other : run.Mask ? m_outer : m_inner) other->Object().SetActive(false);
    // Images switched on just now may have missed earlier changes of alpha, which reach active
    // ones alone.
    UpdateAlphaOnActiveImages();
}

void UIScreenMaskObject::SetAlpha(float alpha) {
    m_alpha = alpha;
    UpdateAlphaOnActiveImages();
}

void UIScreenMaskObject::UpdateAlphaOnActiveImages() {
    for (const ImageRef& image : m_images) {
        if (image->Object().IsActive()) image->SetAlpha(m_alpha);
    }
}

void UIScreenMaskObject::Describe(engine::Fields& f) {
    f("WStrip", m_wStrip)("CenterStrip", m_centerStrip)("EStrip", m_eStrip);
    f("NWOuter", m_outer[NW])("NEOuter", m_outer[NE])("SWOuter", m_outer[SW])("SEOuter", m_outer[SE]);
    f("NWInner", m_inner[NW])("NEInner", m_inner[NE])("SWInner", m_inner[SW])("SEInner", m_inner[SE]);
    f("Images", m_images);
}

void UIScreenMask::Rebuild(const RectDefinitions& holes) {
    const glm::vec2 screenSize = GetEngine().GetScreen().Size();
    // Pieces that meet within a pixel would show a seam.
    const auto onPixels = [&](glm::vec2 point) { return glm::round(point * screenSize) / screenSize; };
    RectangleSubdivider subdivider(screenSize);
    // The dark screen must come first, since the holes are painted over it.
    subdivider.AddRectangle({.Rect = {{0, 0}, {1, 1}}, .Mask = true});
    for (const RectDefinition& hole : holes) {
        subdivider.AddRectangle({.Rect = {onPixels(hole.Rect.min), onPixels(hole.Rect.max)}, .CornerFraction = hole.CornerFraction});
    }
    // The list is appended to, so the old runs have to go first.
    m_runs.clear();
    subdivider.PopulateRectList(m_runs);

    while (m_pieces.size() < m_runs.size()) {
        m_pieces.Add(&*Object().GetStage().Create(*m_pieceTemplate, m_container.Get()).Find<UIScreenMaskObject>());
    }
    for (std::size_t i = 0; i < m_runs.size(); ++i) m_pieces[i]->Arrange(m_runs[i]);
    // Left over from a rebuild with more runs; the next larger one arranges them again.
    for (std::size_t i = m_runs.size(); i < m_pieces.size(); ++i) m_pieces[i]->Object().SetActive(false);
}

void UIScreenMask::SetAlpha(float alpha) {
    for (UIScreenMaskObject* piece : m_pieces) piece->SetAlpha(alpha);
}

void UIScreenMask::SetActive(bool active) {
    // Switched on at once so that the fade can be seen. Switching off waits for OnLateUpdate.
    if (active) m_container->SetActive(true);
    m_fading->SetBlocksRaycasts(active);
    // While the darkness fades out, it lies below all widgets: those that a step had lifted are lowered at once, and would be dark
    // until the mask has gone.
    m_loweringCanvas->SetEnabled(!active);
}

void UIScreenMask::OnLateUpdate() {
    constexpr float k_seconds = 0.2f;
    // Asks the service directly, so that a mask it no longer updates fades out as well.
    if (m_service && !m_service->Highlighting()) SetActive(false);
    // The raycast flag set by SetActive doubles as the record of what is wanted.
    const bool isWanted = m_fading->BlocksRaycasts();
    const float change = GetEngine().Time().Delta() / k_seconds;
    // At 0.02 seconds a frame the alpha moves by 0.1, so a full fade takes about ten frames. The
    // clamp makes it end at exactly 0, which the next check relies on.
    m_fading->SetAlpha(std::clamp(m_fading->Alpha() + (isWanted ? change : -change), 0.f, 1.f));
    if (!isWanted && m_fading->Alpha() == 0) m_container->SetActive(false);
}

void UIScreenMask::RegisterWithSystem() {
    const auto system = GameHighlightingSystem::Find();
    if (!system) return;
    m_service = system->ScreenMaskingService();
    m_service->RegisterUIScreenMask(*this);
}

void UIScreenMask::DeregisterFromSystem() {
    // m_service is kept, and the service ignores the call when another mask is registered.
    if (m_service) m_service->DeregisterUIScreenMask(*this);
}

void UIScreenMask::Describe(engine::Fields& f) {
    f("PieceTemplate", m_pieceTemplate)("Container", m_container)("Fading", m_fading)("LoweringCanvas", m_loweringCanvas);
}

}  // namespace tutorial
