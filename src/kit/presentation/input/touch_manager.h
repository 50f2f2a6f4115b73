#pragma once

#include <glm/vec2.hpp>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/listeners.h"
#include "engine/base/ordered.h"

namespace engine {
class IDeviceClock;
class Input;
}  // namespace engine

namespace presentation {

// Who hears of a touch: its number, the time of its frame, and its place in pixels with y up.
using TouchListeners = engine::Listeners<int, engine::DateTime, glm::vec2>;

// Makes touches of the mouse: each button is a finger, and the wheel spreads two fingers or brings them together, all within
// one frame.
class MockedTouchController : public engine::Living {
public:
    MockedTouchController(const engine::Input& input, std::vector<int> supportedMouseButtons)
        : m_input(input), m_supportedMouseButtons(std::move(supportedMouseButtons)) {}

    TouchListeners OnTouchBeganEvent;
    TouchListeners OnTouchMovedEvent;
    TouchListeners OnTouchEndedEvent;

    void Update(engine::DateTime time);

private:
    void MockedPinchZoom(float wheel, glm::vec2 pointer, engine::DateTime time);
    void MockedDrag(int button, glm::vec2 pointer, engine::DateTime time);

    const engine::Input& m_input;
    const std::vector<int> m_supportedMouseButtons;
    engine::OrderedMap<int, glm::vec2> m_trackedMousePosition;  // the pointer's last position for each mouse button that is held
};

// Offers all touches of the player as one stream, for the gestures. A touch that takes part has begun here and ends or is cancelled.
class TouchManager : public engine::Living {
public:
    TouchManager(const engine::Input& input, const engine::IDeviceClock& clock, std::vector<int> supportedMouseButtons = {0, 1});

    TouchListeners OnTouchBeganEvent;
    TouchListeners OnTouchMovedEvent;
    TouchListeners OnTouchStationaryEvent;
    TouchListeners OnTouchEndedEvent;
    // Raised when the system has taken the touch away.
    engine::Listeners<int> OnTouchCancelledEvent;

    // Called once a frame.
    void Update();
    // Ends all touches where they are.
    void ResetTouches();

private:
    void OnTouchBegan(int touch, engine::DateTime time, glm::vec2 position);
    void OnTouchMoved(int touch, engine::DateTime time, glm::vec2 position);
    void OnTouchEnded(int touch, engine::DateTime time, glm::vec2 position);
    void OnTouchCancelled(int touch);
    bool IsActive(int touch, const char* event) const;

    const engine::Input& m_input;
    const engine::IDeviceClock& m_clock;
    MockedTouchController m_mockedTouchController;
    engine::OrderedMap<int, glm::vec2> m_activeTouches;
};

}  // namespace presentation
