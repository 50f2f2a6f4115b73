/*
 * Merges the touches of the device and a mouse that plays fingers into one stream of events. An
 * update reads the clock once, passes on the device's touches and then lets the mocked controller
 * add what the mouse did, through the same handlers. These keep the active touches with their last
 * positions: a touch has to begin before its moves or its end count, and those of an unknown touch
 * are logged and dropped.
 */
#include "kit/presentation/input/touch_manager.h"

#include <fmt/core.h>

#include "engine/app/device_clock.h"
#include "engine/input/input.h"
#include "kit/foundation/log_utils.h"

namespace presentation {

namespace {

constexpr const char* k_scrollDeltaAxis = "Mouse ScrollWheel";
constexpr float k_halfSpread = 300;  // pixels from the pointer to each finger of the wheel

}  // namespace

void MockedTouchController::Update(engine::DateTime time) {
    // A drag that is under way when the cursor gets locked stays tracked. If the button is up by
    // the time the cursor is free again, the next update ends it.
    if (!m_input.HasMouse() || m_input.IsCursorLocked()) return;
    const glm::vec2 pointer = m_input.MousePosition();
    const float wheel = m_input.Axis(k_scrollDeltaAxis);
    // The wheel's two fingers use the numbers 0 and 1, which a dragging button may hold, so the
    // wheel is ignored during a drag. It comes before the buttons, so its fingers have lifted
    // again before a press in the same frame begins.
    if (wheel != 0 && m_trackedMousePosition.empty()) MockedPinchZoom(wheel, pointer, time);
    for (const int button : m_supportedMouseButtons) MockedDrag(button, pointer, time);
}

// Plays a whole pinch within one call. A wheel of 0.1 puts the fingers 300, then 330, then 360
// pixels from the pointer. If the first step of 30 passes the threshold, PinchGesture begins when
// finger 0 has moved and finger 1 has not, at a distance of 630. It ends at 720, a scale of about
// 1.14.
void MockedTouchController::MockedPinchZoom(float wheel, glm::vec2 pointer, engine::DateTime time) {
    const auto tell = [&](const TouchListeners& event, float spread) {
        event.Raise(0, time, pointer - glm::vec2(spread, 0));
        event.Raise(1, time, pointer + glm::vec2(spread, 0));
    };
    tell(OnTouchBeganEvent, k_halfSpread);
    tell(OnTouchMovedEvent, k_halfSpread * (1 + wheel));
    tell(OnTouchMovedEvent, k_halfSpread * (1 + 2 * wheel));
    tell(OnTouchEndedEvent, k_halfSpread * (1 + 2 * wheel));
}

void MockedTouchController::MockedDrag(int button, glm::vec2 pointer, engine::DateTime time) {
    if (m_input.DidMouseGoDown(button)) {
        m_trackedMousePosition.Set(button, pointer);
        OnTouchBeganEvent.Raise(button, time, pointer);
        return;
    }
    glm::vec2* tracked = m_trackedMousePosition.Find(button);
    if (!tracked) return;
    if (!m_input.IsMouseHeld(button)) {
        // The end carries the last position itself; no move is raised for a pointer that moved in
        // the frame of the release.
        m_trackedMousePosition.Remove(button);
        OnTouchEndedEvent.Raise(button, time, pointer);
    } else if (std::exchange(*tracked, pointer) != pointer) {
        // The exchange has already stored the new position for the next comparison. A held mouse
        // that stays still raises nothing, not even a stationary event.
        OnTouchMovedEvent.Raise(button, time, pointer);
    }
}

TouchManager::TouchManager(const engine::Input& input, const engine::IDeviceClock& clock, std::vector<int> supportedMouseButtons)
    : m_input(input), m_clock(clock), m_mockedTouchController(input, std::move(supportedMouseButtons)) {
    // The mouse goes through the same checks as real fingers. There is no handler for cancelling,
    // since the mocked controller only begins, moves and ends touches.
    m_mockedTouchController.OnTouchBeganEvent.Add(this, &TouchManager::OnTouchBegan);
    m_mockedTouchController.OnTouchMovedEvent.Add(this, &TouchManager::OnTouchMoved);
    m_mockedTouchController.OnTouchEndedEvent.Add(this, &TouchManager::OnTouchEnded);
}

void TouchManager::Update() {
    const engine::DateTime time = m_clock.UtcNow();
    const auto touches = m_input.Touches();
    for (const engine::Touch& touch : touches) {
        // Skipped before any handler, so indirect touches never become active.
        if (touch.kind == engine::TouchKind::Indirect) continue;
        switch (touch.phase) {
            case engine::TouchPhase::Began: OnTouchBegan(touch.finger, time, touch.position); break;
            case engine::TouchPhase::Moved: OnTouchMoved(touch.finger, time, touch.position); break;
            case engine::TouchPhase::Stationary:
                if (IsActive(touch.finger, "stationary")) OnTouchStationaryEvent.Raise(touch.finger, time, touch.position);
                break;
            case engine::TouchPhase::Ended: OnTouchEnded(touch.finger, time, touch.position); break;
            case engine::TouchPhase::Cancelled: OnTouchCancelled(touch.finger); break;
        }
    }
    m_mockedTouchController.Update(time);
}

void TouchManager::ResetTouches() {
    const engine::DateTime time = m_clock.UtcNow();
    // A copy, because OnTouchEnded removes from the map that would otherwise be walked. Listeners
    // hear an ordinary end at the last known position, not a cancellation.
    const auto touches = m_activeTouches;
    for (const auto& [touch, position] : touches) OnTouchEnded(touch, time, position);
}

void TouchManager::OnTouchBegan(int touch, engine::DateTime time, glm::vec2 position) {
    if (m_activeTouches.Contains(touch)) {
        // Only a warning: unlike an unknown move or end, a repeated begin is still stored and
        // passed on.
        foundation::LogUtils::WarningLog(fmt::format("touch index {} began but already registered as an active touch", touch));
    }
    m_activeTouches.Set(touch, position);
    OnTouchBeganEvent.Raise(touch, time, position);
}

bool TouchManager::IsActive(int touch, const char* event) const {
    if (m_activeTouches.Contains(touch)) return true;
    foundation::LogUtils::WarningLog(fmt::format("touch index {} {} but not registered as an active touch", touch, event));
    return false;
}

void TouchManager::OnTouchMoved(int touch, engine::DateTime time, glm::vec2 position) {
    if (!IsActive(touch, "moved")) return;
    m_activeTouches.Set(touch, position);
    OnTouchMovedEvent.Raise(touch, time, position);
}

void TouchManager::OnTouchEnded(int touch, engine::DateTime time, glm::vec2 position) {
    if (!IsActive(touch, "ended")) return;
    // Removed before the event is raised, so a listener that calls ResetTouches does not end this
    // touch a second time.
    m_activeTouches.Remove(touch);
    OnTouchEndedEvent.Raise(touch, time, position);
}

void TouchManager::OnTouchCancelled(int touch) {
    // An unknown touch is passed over without a warning here, so cancelling twice raises one
    // event.
    if (m_activeTouches.Remove(touch)) OnTouchCancelledEvent.Raise(touch);
}

}  // namespace presentation
