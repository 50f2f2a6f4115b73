/*
 * Keeps the requests for bright objects and has the screen mask rebuilt from those that are found.
 * Changes merely set m_needsRefresh; Update does the work once a mask is registered. Objects with
 * a maskable component are lifted, while the others become holes through their viewport
 * rectangles. Rebuild also times how long nothing has been visible.
 */
#include "game/tutorial/highlighting/mask/screen_masking_service.h"

#include "engine/app/frame_time.h"
#include "engine/draw/camera.h"
#include "engine/scene/scene_object.h"
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"
#include "game/tutorial/highlighting/mask/maskable_components.h"
#include "game/tutorial/highlighting/mask/ui_screen_mask.h"

namespace tutorial {

// How long all may stay dark. A screen takes less to lay out the objects that a tutorial points at.
static constexpr float k_patienceInSeconds = 10;

// Null both for an identifier of another kind and for none, since dynamic_cast passes null
// through.
static MaskableGraphicsComponent* MaskableOf(const ObjectRequest& request) {
    return dynamic_cast<MaskableGraphicsComponent*>(request.Identifier().Get());
}

static bool IsOnScreen(const engine::Rect& hole) {
    // The viewport runs from 0 to 1. A hole from 0.9 to 1.2 leaves 0.1 on the screen; one from 1.1
    // to 1.3 gives -0.1 and counts as unseen.
    const glm::vec2 size = glm::min(hole.max, 1.f) - glm::max(hole.min, 0.f);
    return size.x > 0 && size.y > 0;
}

void ScreenMaskingService::AddUnmaskedObjectRequest(const std::string& request) {
    if (m_requests.Contains(request)) return;
    // The listener base is private, so the conversion has to be made here: make_shared has no
    // access to it.
    const auto made = std::make_shared<ObjectRequest>(request, static_cast<IObjectRequestListener*>(this));
    m_requests.Set(request, made);
    m_finder.AddRequest(made);
    m_secondsInTheDark = 0;
    m_needsRefresh = true;
}

void ScreenMaskingService::RemoveUnmaskedObjectRequest(const std::string& request) {
    if (!m_requests.Contains(request)) return;
    const auto removed = m_requests.At(request);
    m_requests.Remove(request);
    m_finder.RemoveRequest(removed);
    // Lowers the object's widgets here, through the copied pointer that has outlived the map
    // entry.
    OnObjectBecomesUnavailable(*removed);
}

// Hands over a copy of each key, because the removal destroys the entry that holds the original.
void ScreenMaskingService::ClearUnmaskedObjectRequests() {
    while (!m_requests.empty()) RemoveUnmaskedObjectRequest(std::string(m_requests.begin()->first));
}

// Lowers the object's widgets again, or they would take touches through whatever covers them later.
void ScreenMaskingService::OnObjectBecomesUnavailable(ObjectRequest& request) {
    if (auto* const maskable = MaskableOf(request)) maskable->RemoveMask();
    m_needsRefresh = true;
}

void ScreenMaskingService::SetState(MaskState state) {
    m_state = state;
    m_needsRefresh = true;
}

void ScreenMaskingService::SetScreenMaskAlpha(float alpha) {
    if (m_mask) m_mask->SetAlpha(alpha);
}

void ScreenMaskingService::RegisterUIScreenMask(UIScreenMask& mask) {
    // A mask registers when it starts and when it is enabled, so a repeated call ends here too.
    if (m_mask) return;
    m_mask = mask;
    m_needsRefresh = true;
}

void ScreenMaskingService::DeregisterUIScreenMask(UIScreenMask& mask) {
    if (m_mask != &mask) return;
    m_mask = nullptr;
    m_needsRefresh = true;
}

void ScreenMaskingService::OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono> canvas) {
    m_mask = canvas ? canvas->ScreenMask : nullptr;
    m_needsRefresh = true;
}

void ScreenMaskingService::Update() {
    if (!m_mask || !(m_needsRefresh || m_isActiveRefreshEnabled)) return;
    // Cleared before the rebuild: listeners of OnNothingFound may change the requests, and their
    // wish for a refresh must last until the next update.
    m_needsRefresh = false;
    if (Highlighting()) Rebuild();
    m_mask->SetActive(Highlighting());
}

void ScreenMaskingService::Rebuild() {
    const auto camera = engine::Camera::Main(m_mask->Object().GetStage());
    RectDefinitions holes;
    bool isAnythingShown = m_requests.empty();  // without a request, all is dark on purpose
    for (const auto& [text, request] : m_requests) {
        if (!request->Available()) continue;
        if (auto* const maskable = MaskableOf(*request)) {
            maskable->ApplyMask();
            isAnythingShown = true;
        } else {
            std::ranges::copy(request->PositionProvider()->GetViewportRects(*camera), std::back_inserter(holes));
        }
    }
    m_mask->Rebuild(holes);
    // Pieces made by this rebuild still have their own starting alpha.
    m_mask->SetAlpha(m_alpha);

    isAnythingShown |= std::ranges::any_of(holes, IsOnScreen, &RectDefinition::Rect);
    m_secondsInTheDark = isAnythingShown ? 0 : m_secondsInTheDark + m_time.Delta();
    if (m_secondsInTheDark < k_patienceInSeconds) return;
    // Starts the wait anew, so the event comes again after another full wait if nothing changes.
    // It is raised last, when the loop over the requests is done and listeners may remove them.
    m_secondsInTheDark = 0;
    OnNothingFound();
}

}  // namespace tutorial
