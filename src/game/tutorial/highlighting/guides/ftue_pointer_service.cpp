/*
 * Points a hand at objects of the screen, one gesture at a time, and takes it away again. Each Add
 * method goes through StartRequest, which gives the finder the objects to look for. From
 * WaitingForResolve the state moves to WaitingForDelay when all of them are available, and Update
 * moves it to Presenting once the delay is over and they can be seen. DismissPointer leads through
 * Dismissing to OnDismissed and back to NoRequest. A new request can cut in at any of these
 * stages, so the callbacks look at the state before they act.
 */
#include "game/tutorial/highlighting/guides/ftue_pointer_service.h"

#include <algorithm>

#include "engine/app/frame_time.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "game/tutorial/highlighting/finder/object_identifier.h"
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"
#include "game/tutorial/highlighting/highlighting_ui_utils.h"

namespace tutorial {

void FTUEPointerService::AddPointerTapObjectRequest(const std::string& request, float delay) {
    StartRequest(FTUEPointerActionEnum::Tap, {request}, delay);
}

void FTUEPointerService::AddPointerDoubleTapRequest(const std::string& request, float delay) {
    StartRequest(FTUEPointerActionEnum::DoubleTap, {request}, delay);
}

void FTUEPointerService::AddPointerPinchRequest(const std::string& request, TutorialPinchDirection direction, float delay) {
    // Kept in a field because the gesture starts later, in Update; the other gestures don't read
    // it.
    m_pinchDirection = direction;
    StartRequest(FTUEPointerActionEnum::Pinch, {request}, delay);
}

void FTUEPointerService::AddPointerSwipeBetweenObjectsRequest(const std::string& requestA, const std::string& requestB, float delay) {
    StartRequest(FTUEPointerActionEnum::Swipe, {requestA, requestB}, delay);
}

void FTUEPointerService::StartRequest(FTUEPointerActionEnum action, std::initializer_list<std::string_view> requests, float delay) {
    RemoveCurrentRequests();
    for (const std::string_view request : requests) {
        // The list is filled before the finder hears of any request. Otherwise the first object of
        // a swipe, if reported at once, would pass for the whole list.
        m_requests.Add(std::make_shared<ObjectRequest>(request, static_cast<IObjectRequestListener*>(this)));
    }
    m_action = action;
    // Counts from the request, not from the finding. Requested at 10.0 with a delay of 1.5, the
    // hand may show from 11.5; an object found at 12.0 gets it without further waiting.
    m_presentFrom = m_time.Now() + delay;
    m_state = PointerState::WaitingForResolve;
    for (const auto& request : m_requests) m_finder.AddRequest(request);
}

void FTUEPointerService::RemoveCurrentRequests() {
    // Empties the member before the finder is called, so that a callback from there doesn't meet
    // the old requests.
    for (const auto& request : std::exchange(m_requests, {})) m_finder.RemoveRequest(request);
}

// Needs a canvas, whose camera does the conversion.
glm::vec2 FTUEPointerService::ConvertToScreenPosition(const glm::vec3& point) const { return m_canvas->Camera().WorldToScreen(point); }

void FTUEPointerService::OnObjectBecomesAvailable(ObjectRequest&) {
    // For a swipe, the report of the first object stops here and that of the second goes on.
    if (m_state != PointerState::WaitingForResolve || !std::ranges::all_of(m_requests, &ObjectRequest::Available)) return;
    m_state = PointerState::WaitingForDelay;
    // Tries at once, so a request whose delay is already over needn't wait for the next frame.
    Update();
}

// Whether the object of the request can be seen. It may be there and have nothing to show yet, such as ground that is still to be
// laid.
bool FTUEPointerService::IsSeen(const ObjectFinderSystem::RequestPtr& request) const {
    // Availability is tested first, as the position provider is only asked for an object that is
    // there.
    return request->Available() && !request->PositionProvider()->GetViewportRects(m_canvas->Camera()).empty();
}

void FTUEPointerService::Update() {
    // Without a hand the state stays as it is, so the request is taken up again when a canvas
    // brings one.
    if (m_state != PointerState::WaitingForDelay || m_time.Now() < m_presentFrom || !m_pointer || m_requests.empty()) return;
    if (!std::ranges::all_of(m_requests, [this](const auto& request) { return IsSeen(request); })) return;
    m_state = PointerState::Presenting;
    // The target shares ownership of the request, so the hand can go on asking for the position
    // after the list here has been emptied.
    const DynamicScreenPositionProvider target(m_requests[0], m_canvas->Camera());
    switch (m_action) {
        case FTUEPointerActionEnum::Tap: return m_pointer->ShowExampleTap(target);
        case FTUEPointerActionEnum::DoubleTap: return m_pointer->ShowExampleDoubleTap(target);
        case FTUEPointerActionEnum::Pinch: return m_pointer->ShowExamplePinch(target, m_pinchDirection);
        case FTUEPointerActionEnum::Swipe: return m_pointer->ShowExampleDrag(target, {m_requests[1], m_canvas->Camera()});
    }
}

void FTUEPointerService::DismissPointer(std::function<void()> onDismissComplete) {
    if (m_state == PointerState::NoRequest) return;
    m_state = PointerState::Dismissing;
    // A call without a callback, such as the one for a lost object, leaves in place the callback
    // that an earlier call has stored.
    if (onDismissComplete) m_onDismissComplete = std::move(onDismissComplete);
    if (m_pointer && m_pointer->IsActiveAndEnabled()) {
        m_pointer->Dismiss([this] { OnDismissed(); });
    } else {
        // With no active hand there is nothing to play, and the callback runs before
        // DismissPointer returns.
        OnDismissed();
    }
}

// Ends the dismissal of the hand. The state tells whether a new request has come in meanwhile, which must stay.
void FTUEPointerService::OnDismissed() {
    if (m_state == PointerState::Dismissing) {
        m_state = PointerState::NoRequest;
        RemoveCurrentRequests();
    }
    // Runs last, with the field already emptied, so the callback can start a new request or
    // dismissal without having it wiped out here.
    if (const auto onComplete = std::exchange(m_onDismissComplete, {})) onComplete();
}

void FTUEPointerService::OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono> canvas) {
    m_canvas = canvas;
    if (m_pointer) m_pointer->Object().Destroy();
    m_pointer = nullptr;
    // The hand that was to report the end is gone, so the dismissal is ended here and its callback
    // still gets called.
    if (m_state == PointerState::Dismissing) OnDismissed();
    // The gesture that the old canvas' hand was showing is shown again by the next canvas' hand.
    if (m_state == PointerState::Presenting) m_state = PointerState::WaitingForDelay;
    if (!canvas) return;

    constexpr const char* k_pointerPath = "Prefabs/Highlighting/FTUEPointer";
    m_pointer = *HighlightingUIUtils::LoadAssetAndGetComponent<FTUEPointerMono>(k_pointerPath, canvas->Canvas->Object());
    m_pointer->CalculateLayout();
    if (canvas->PointerPosition) {
        HighlightingUIUtils::ScaleUIObjectToMatchAnotherUniform(canvas->PointerPosition->Object(), m_pointer->Object());
    }
}

}  // namespace tutorial
