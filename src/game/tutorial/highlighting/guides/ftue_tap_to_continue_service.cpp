/*
 * Shows an area that takes a tap for as long as at least one requester wants it, and passes the
 * tap on. The service keeps the requesters and the label's position across canvases, while the
 * area belongs to the canvas. Changes to the requesters or the canvas end in Refresh, which brings
 * the area in line with them.
 */
#include "game/tutorial/highlighting/guides/ftue_tap_to_continue_service.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"
#include "game/tutorial/highlighting/highlighting_ui_utils.h"

namespace tutorial {

static const engine::Registered<FTUETapToContinueMono> s_tapToContinue;

void FTUETapToContinueMono::SetService(FTUETapToContinueService& service) { m_service = service; }

void FTUETapToContinueMono::SetPosition(glm::vec2 position) { HighlightingUIUtils::SetPivotAndAnchors(*m_label, position); }

void FTUETapToContinueMono::Present() { Object().SetActive(true); }

void FTUETapToContinueMono::Dismiss() { Object().SetActive(false); }

void FTUETapToContinueMono::OnTap() {
    // A tap before SetService has been called does nothing.
    if (m_service) m_service->OnTap();
}

void FTUETapToContinueMono::Describe(engine::Fields& f) { f("Label", m_label)("OnTap", &FTUETapToContinueMono::OnTap); }

void FTUETapToContinueService::AddRequest(const void* requester) {
    // The pointer only tells requesters apart; nothing here reads through it.
    m_requesters.Add(requester);
    Refresh();
}

void FTUETapToContinueService::RemoveRequest(const void* requester) {
    m_requesters.Remove(requester);
    Refresh();
}

void FTUETapToContinueService::OnTap() {
    // Listeners hear of the tap before the waiting conditions are met.
    TappedEvent();
    m_callbackGenerator.Invoke();
}

void FTUETapToContinueService::OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono> canvas) {
    m_area = canvas ? canvas->TapToContinue : nullptr;
    // Must come before Refresh, which may show the area, so that its first tap already finds the
    // service.
    if (m_area) m_area->SetService(*this);
    Refresh();
}

void FTUETapToContinueService::Refresh() {
    if (!m_area) return;
    m_area->SetPosition(m_position);
    Highlighting() ? m_area->Present() : m_area->Dismiss();
}

}  // namespace tutorial
