#pragma once

#include <glm/vec2.hpp>
#include <optional>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"

namespace presentation {

// A way to touch the game's world. Every gesture sees every touch and takes none from the others: a moving finger drags until a
// second one joins it and the two begin to pinch. Whoever listens decides which one to follow.
class Gesture : public engine::Living {
public:
    static constexpr float k_minDisplacementInches = 1.f / 32;

    // The screen's density says how many pixels a finger has to move before it means more than a tap.
    explicit Gesture(float dotsPerInch);

    bool IsActive() const { return m_isActive; }

    virtual void OnTouchBegan(int touch, glm::vec2 position) = 0;
    virtual void OnTouchMoved(int touch, glm::vec2 position) = 0;
    virtual void OnTouchEnded(int touch, glm::vec2 position) = 0;
    virtual bool HoldsTouch(int touch) const = 0;
    // Ends the gesture, and says that it was cut off.
    virtual void OnCancel() = 0;
    // Ends the gesture and forgets the fingers.
    virtual void Stop() = 0;

protected:
    const float m_minDisplacementSquared;
    bool m_isActive = false;
};

// Follows one finger that moves.
class DragGesture : public Gesture {
public:
    struct DragInfo {
        glm::vec2 startPosition{0};
        glm::vec2 displacementFromStart{0};
        glm::vec2 delta{0};  // how far the finger has moved since its last known position
        bool cancelled = false;

        glm::vec2 CurrentPosition() const { return startPosition + displacementFromStart; }
    };
    using DragListeners = engine::Listeners<DragGesture&, const DragInfo&>;

    using Gesture::Gesture;

    DragListeners OnDragBeganEvent;
    DragListeners OnDragMovedEvent;
    // Raised when the finger lifts, also for a mere tap, which never began to drag; but not when a second finger joins.
    DragListeners OnDragEndedEvent;

    // The finger's number; none while no single finger is down.
    std::optional<int> TouchIndex() const { return m_touchIndex; }
    glm::vec2 CurrentPosition() const { return m_currentPosition; }

    void OnTouchBegan(int touch, glm::vec2 position) override;
    void OnTouchMoved(int touch, glm::vec2 position) override;
    void OnTouchEnded(int touch, glm::vec2 position) override;
    bool HoldsTouch(int touch) const override { return m_activeTouches.Contains(touch); }
    void OnCancel() override;
    void Stop() override;

private:
    DragInfo InfoAt(glm::vec2 position) const { return {m_startPosition, position - m_startPosition, position - m_currentPosition}; }

    engine::OrderedSet<int> m_activeTouches;
    std::optional<int> m_touchIndex;
    glm::vec2 m_startPosition{0};
    glm::vec2 m_currentPosition{0};
};

// Follows two fingers that part, meet or turn. Further ones are ignored.
class PinchGesture : public Gesture {
public:
    struct PinchInfo {
        glm::vec2 position{0};  // the middle between the two fingers
        float scale = 0;        // the fingers' distance as a multiple of initialDistance
        float initialDistance = 0;
        float initialAngleRadians = 0;
        float currentAngleRadians = 0;
        bool cancelled = false;
    };
    using PinchListeners = engine::Listeners<PinchGesture&, const PinchInfo&>;

    using Gesture::Gesture;

    PinchListeners OnPinchBeganEvent;
    PinchListeners OnPinchMovedEvent;
    // Raised each time that one of at most two fingers is lifted, whether or not they had begun to pinch.
    PinchListeners OnPinchEndedEvent;

    void OnTouchBegan(int touch, glm::vec2 position) override;
    void OnTouchMoved(int touch, glm::vec2 position) override;
    void OnTouchEnded(int touch, glm::vec2 position) override;
    bool HoldsTouch(int touch) const override { return m_activeTouches.Contains(touch); }
    void OnCancel() override;
    void Stop() override;

private:
    static constexpr int k_numberRequiredTouches = 2;

    struct TouchInfo {
        glm::vec2 initialPosition{0};
        glm::vec2 currentPosition{0};
    };

    // The way from the first finger to the second.
    glm::vec2 Span() const;
    void Measure();
    void End(bool cancelled);

    engine::OrderedMap<int, TouchInfo> m_activeTouches;
    PinchInfo m_activePinch;
};

}  // namespace presentation
