/*
 * Keeps an arrow beside the target of each request, and one for each preset place that wants it.
 * Requests are held by their ObjectRequest, which is how the finder's callbacks get back to them.
 * Losing an object takes only the arrow; the request stays, and Update makes a new arrow once the
 * target has a rectangle again. Preset arrows are refreshed by their own components instead of by
 * Update.
 */
#include "game/tutorial/highlighting/guides/ftue_arrow_service.h"

#include "engine/app/device_clock.h"
#include "engine/base/enum_names.h"
#include "engine/draw/canvas.h"
#include "game/tutorial/highlighting/finder/object_position_provider.h"
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"
#include "game/tutorial/highlighting/highlighting_ui_utils.h"
#include "kit/foundation/log_utils.h"

namespace tutorial {

static void TakeArrowAway(engine::Ref<FTUEArrowMono>& arrow) {
    // The arrow plays its dismissal and destroys itself afterwards. The reference is let go at
    // once, so that a returning object gets a new arrow instead of the one that is leaving.
    if (arrow) arrow->DismissAndDestroy();
    arrow = nullptr;
}

void TutorialArrowRequest::UpdateRect(const HighlightingCanvasMono& canvas) {
    const engine::Camera& camera = canvas.Camera();
    // Available() can call OnObjectBecomesUnavailable and so clear TutorialArrow, which is why
    // Update looks at the arrow again after this call.
    const RectDefinitions rects = Request->Available() ? Request->PositionProvider()->GetViewportRects(camera) : RectDefinitions();
    Resolved = !rects.empty();
    if (!Resolved) return;
    // Only the first rectangle counts when the object has several.
    const auto& [min, max] = rects.front().Rect;
    Rect = {ObjectPositionProvider::ViewportToScreen(camera, min), ObjectPositionProvider::ViewportToScreen(camera, max)};
}

auto FTUEArrowService::AddArrowRequest(const std::string& request, glm::vec2 offset, TutorialArrowDirection direction, float startDelay)
    -> ArrowRequestPtr {
    const auto made = std::make_shared<TutorialArrowRequest>(TutorialArrowRequest{
        .Request = std::make_shared<ObjectRequest>(request, static_cast<IObjectRequestListener*>(this)),
        .Offset = offset,
        .ArrowDirection = direction,
        .DisplayFrom = m_clock.UtcNow() + engine::TimeSpan::Seconds(startDelay),
    });
    // Entered before the finder gets the request, for the finder may report the object from within
    // AddRequest, and the callback finds the direction's owner only through this map.
    m_requests.Set(made->Request.get(), made);
    m_finder.AddRequest(made->Request);
    return made;
}

bool FTUEArrowService::RemoveArrowRequest(ArrowRequestPtr request) {
    // The parameter is a copy of the pointer, so the request lives on after the map has let go of
    // it. A second removal ends here with false.
    if (!m_requests.Remove(request->Request.get())) return false;
    m_finder.RemoveRequest(request->Request);
    TakeArrowAway(request->TutorialArrow);
    return true;
}

void FTUEArrowService::RemoveRequests(bool available) {
    // Goes over a copy, because RemoveArrowRequest erases from m_requests; the copy also keeps the
    // requests alive meanwhile.
    for (const auto& [objectRequest, request] : decltype(m_requests)(m_requests)) {
        if (objectRequest->Available() == available) RemoveArrowRequest(request);
    }
}

void FTUEArrowService::DismissArrows() {
    ClearPendingRequests();
    DismissCurrentRequests();
}

void FTUEArrowService::OnObjectBecomesAvailable(ObjectRequest& objectRequest) {
    const auto* const request = m_requests.Find(&objectRequest);
    const auto* const identifier = dynamic_cast<const IArrowObjectIdentifier*>(objectRequest.Identifier().Get());
    // An identifier that names a direction wins over the one given to AddArrowRequest, before an
    // arrow's template is chosen by it.
    if (request && identifier) (*request)->ArrowDirection = identifier->OverrideDirection();
}

void FTUEArrowService::OnObjectBecomesUnavailable(ObjectRequest& objectRequest) {
    if (const auto* const request = m_requests.Find(&objectRequest)) TakeArrowAway((*request)->TutorialArrow);
}

void FTUEArrowService::Update() {
    if (!m_canvas) return;
    for (const auto& [objectRequest, request] : m_requests) {
        // With a delay of 2 seconds, a request added at 10:00:00 gets its arrow from 10:00:02 on.
        // An arrow that exists is moved without asking the clock.
        if (!request->TutorialArrow && request->DisplayFrom > m_clock.UtcNow()) continue;
        request->UpdateRect(*m_canvas);
        // An object that is there but gives no rectangle leaves its arrow where it was.
        if (!request->Resolved) continue;
        if (!request->TutorialArrow) request->TutorialArrow = CreateArrow(engine::EnumName(request->ArrowDirection));
        if (!request->TutorialArrow) continue;
        request->TutorialArrow->Present();
        request->TutorialArrow->SetPositionWithOffsetAndDirection(request->Rect, request->Offset, request->ArrowDirection);
    }
}

FTUEArrowMono* FTUEArrowService::CreateArrow(const std::string& directionName) const {
    const std::string path = "Prefabs/Highlighting/FTUEArrow" + directionName;
    const auto arrow = HighlightingUIUtils::LoadAssetAndGetComponent<FTUEArrowMono>(path, m_canvas->Canvas->Object());
    if (!arrow) foundation::LogUtils::WarningLog("Couldn't load arrow asset for direction " + directionName);
    return arrow.Get();
}

void FTUEArrowService::RegisterPresetArrow(FTUEPresetArrowMono& preset) {
    // Registering a preset twice keeps the arrow it has.
    if (m_presetArrows.TryAdd(&preset, nullptr)) UpdatePresetArrows();
}

void FTUEArrowService::DeregisterPresetArrow(FTUEPresetArrowMono& preset) {
    if (auto* const arrow = m_presetArrows.Find(&preset)) TakeArrowAway(*arrow);
    m_presetArrows.Remove(&preset);
}

void FTUEArrowService::SetPresetArrowsDisabled(bool disabled) {
    if (std::exchange(m_arePresetArrowsDisabled, disabled) != disabled) UpdatePresetArrows();
}

void FTUEArrowService::UpdatePresetArrows() {
    for (auto& [preset, arrow] : m_presetArrows) {
        const bool isWanted = preset->ShouldShow() && !m_arePresetArrowsDisabled;
        // The empty name picks the template without a direction, which SetDirectPosition turns.
        // The arrow is made when first wanted, and stays in the map when hidden, to be presented
        // again.
        if (isWanted && !arrow && m_canvas) arrow = CreateArrow("");
        if (!arrow) continue;
        // Placed before it is presented, so that it doesn't appear at an outdated spot.
        UpdatePresetArrowPosition(*preset);
        isWanted ? arrow->Present() : arrow->Dismiss();
    }
}

void FTUEArrowService::UpdatePresetArrowPosition(FTUEPresetArrowMono& preset) {
    const auto* const arrow = m_presetArrows.Find(&preset);
    if (arrow && *arrow) (*arrow)->SetDirectPosition(preset.Position(), preset.ArrowDirection());
}

}  // namespace tutorial
