/*
 * Turns touches into drag and pinch events. Both gestures note their fingers, wait until one has
 * moved far enough, then raise the began event followed by moved ones. The drag follows a lone
 * finger, while the pinch compares the line between two fingers with how it lay when the pinch
 * began. Listeners may end a gesture from within its began event, so both check m_isActive again
 * after raising it.
 */
#include "kit/presentation/input/gestures.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "kit/foundation/log_utils.h"
#include "kit/foundation/maths/math_extensions.h"

namespace presentation {

namespace {

float LengthSquared(glm::vec2 way) { return glm::dot(way, way); }

}  // namespace

// Kept squared so that comparing lengths needs no root: 160 dots per inch give 5 pixels, stored as
// 25.
Gesture::Gesture(float dotsPerInch) : m_minDisplacementSquared(std::pow(dotsPerInch * k_minDisplacementInches, 2.f)) {}

void DragGesture::OnTouchBegan(int touch, glm::vec2 position) {
    // Stop also forgets the fingers, so they are saved and put back around it.
    const auto present = m_activeTouches;
    Stop();
    m_activeTouches = present;
    m_activeTouches.Add(touch);
    // With a second finger down no touch index is set, so neither finger drags. When one of them
    // lifts, the other does not take over; a new drag needs all fingers to be gone first.
    if (m_activeTouches.Count() > 1) return;
    m_touchIndex = touch;
    m_startPosition = m_currentPosition = position;
}

void DragGesture::OnTouchMoved(int touch, glm::vec2 position) {
    if (touch != m_touchIndex) return;
    // Taken before the current position is replaced, or the delta would be 0. Moves below the
    // threshold are stored too: from 100 to 103 and then 106, with a threshold of 5, the drag
    // begins with a displacement of 6 and a delta of 3.
    const DragInfo info = InfoAt(position);
    m_currentPosition = position;
    if (!m_isActive) {
        if (LengthSquared(info.displacementFromStart) < m_minDisplacementSquared) return;
        m_isActive = true;
        OnDragBeganEvent.Raise(*this, info);
        if (!m_isActive) return;  // a listener has ended the gesture
    }
    OnDragMovedEvent.Raise(*this, info);
}

void DragGesture::OnTouchEnded(int touch, glm::vec2 position) {
    if (touch == m_touchIndex) {
        // A quick flick may begin and end within one frame, without a move in between.
        if (!m_isActive) OnTouchMoved(touch, position);
        const DragInfo info = InfoAt(position);
        // Stored before the event, so a listener that asks for CurrentPosition gets the point
        // where the finger lifted.
        m_currentPosition = position;
        OnDragEndedEvent.Raise(*this, info);
    }
    m_activeTouches.Remove(touch);
    if (m_activeTouches.empty()) Stop();
}

void DragGesture::OnCancel() {
    // A finger that has not begun to drag is dropped without an event. The info is taken at the
    // last known position, so its delta is 0.
    if (m_isActive) {
        DragInfo info = InfoAt(m_currentPosition);
        info.cancelled = true;
        OnDragEndedEvent.Raise(*this, info);
    }
    Stop();
}

void DragGesture::Stop() {
    m_isActive = false;
    m_touchIndex = {};
    m_activeTouches = {};
    m_startPosition = m_currentPosition = glm::vec2(0);
}

void PinchGesture::OnTouchBegan(int touch, glm::vec2 position) {
    // A third finger never enters the map, so its moves and its end are ignored as well.
    if (m_activeTouches.Count() >= k_numberRequiredTouches) return;
    if (m_activeTouches.Contains(touch)) {
        foundation::LogUtils::WarningLog(fmt::format("Receieved OnTouchBegan for touch index that's already tracked: {}", touch));
    }
    // A repeated begin restarts the finger's way from the new position.
    m_activeTouches.Set(touch, {position, position});
}

void PinchGesture::OnTouchMoved(int touch, glm::vec2 position) {
    TouchInfo* moved = m_activeTouches.Find(touch);
    if (!moved) return;
    moved->currentPosition = position;
    if (m_activeTouches.Count() < k_numberRequiredTouches) return;
    // Tests the moved finger alone, also once the pinch is active. A finger still near its start
    // raises no event, but its stored position counts in the next measurement.
    if (LengthSquared(position - moved->initialPosition) <= m_minDisplacementSquared) return;
    if (!m_isActive) {
        m_isActive = true;
        // Measured where the fingers are now, not where they landed, so the scale starts at about
        // 1. Begun at a distance of 200, a distance of 300 gives 1.5.
        m_activePinch = {.initialDistance = glm::length(Span()), .initialAngleRadians = std::atan2(Span().y, Span().x)};
        Measure();
        OnPinchBeganEvent.Raise(*this, PinchInfo(m_activePinch));
        // Cancelling or stopping also empties the map, and measuring needs two fingers in it.
        if (!m_isActive) return;
    }
    Measure();
    OnPinchMovedEvent.Raise(*this, PinchInfo(m_activePinch));
}

void PinchGesture::OnTouchEnded(int touch, glm::vec2) {
    // The finger that stays down remains tracked, so a new second one can begin another pinch with
    // it.
    if (m_activeTouches.Remove(touch)) End(false);
}

void PinchGesture::OnCancel() {
    m_activeTouches.Clear();
    if (m_isActive) End(true);
}

void PinchGesture::Stop() {
    m_activeTouches.Clear();
    End(false);
}

void PinchGesture::End(bool cancelled) {
    m_isActive = false;
    m_activePinch.cancelled = cancelled;
    // Listeners get the final measurements while the member is already blank. When the second
    // finger lifts after the first, its event therefore carries zeros.
    OnPinchEndedEvent.Raise(*this, std::exchange(m_activePinch, {}));
}

// Needs two tracked fingers; OnTouchMoved checks their number before it comes here.
glm::vec2 PinchGesture::Span() const {
    const auto first = m_activeTouches.begin();
    return std::next(first)->second.currentPosition - first->second.currentPosition;
}

void PinchGesture::Measure() {
    const glm::vec2 span = Span();
    m_activePinch.position = m_activeTouches.begin()->second.currentPosition + span / 2.f;
    m_activePinch.scale = glm::length(span) * foundation::MathExtensions::Reciprocal(m_activePinch.initialDistance);
    m_activePinch.currentAngleRadians = std::atan2(span.y, span.x);
}

}  // namespace presentation
