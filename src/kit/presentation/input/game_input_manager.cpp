/*
 * Connects the input of a frame to gestures and axes. The late update polls the axes and then the
 * touch manager, whose events the gesture manager passes to its gestures while the arbitrated
 * switch is on. When the switch goes off the gestures are cancelled, since they will not hear how
 * their touches end.
 */
#include "kit/presentation/input/game_input_manager.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/input/input.h"

namespace presentation {

GameGestureManager::GameGestureManager(TouchManager& touchManager, float dotsPerInch) {
    // The default bid goes in before the listener is added, so this set-up cannot call back into
    // the manager.
    m_enabledArbitrator.AddContestant(std::make_shared<framework::ArbitrationContestant<int, bool>>(0, true, "Default"));
    m_enabledArbitrator.OnValueChangedEvent.Add(this, &GameGestureManager::OnEnabledArbitratorValueChanged);
    touchManager.OnTouchBeganEvent.Add(this, &GameGestureManager::OnTouchBegan);
    touchManager.OnTouchMovedEvent.Add(this, &GameGestureManager::OnTouchMoved);
    touchManager.OnTouchEndedEvent.Add(this, &GameGestureManager::OnTouchEnded);
    touchManager.OnTouchCancelledEvent.Add(this, &GameGestureManager::OnTouchCancelled);
    // Touches are handed out in the order of registration: when a second finger lands, the pinch
    // takes it in before the drag stops.
    RegisterGesture(std::make_unique<PinchGesture>(dotsPerInch));
    RegisterGesture(std::make_unique<DragGesture>(dotsPerInch));
}

void GameGestureManager::OnEnabledArbitratorValueChanged(const bool& isEnabled) {
    if (!isEnabled) CancelAllGestures();
}

void GameGestureManager::CancelAllGestures() {
    for (const auto& gesture : m_gestures) gesture->OnCancel();
}

// A finger that lands while gestures are off stays unknown to them. Its later moves are ignored
// even if the switch comes on meanwhile.
void GameGestureManager::OnTouchBegan(int touch, engine::DateTime, glm::vec2 position) {
    if (!Enabled()) return;
    for (const auto& gesture : m_gestures) gesture->OnTouchBegan(touch, position);
}

void GameGestureManager::OnTouchMoved(int touch, engine::DateTime, glm::vec2 position) {
    if (!Enabled()) return;
    for (const auto& gesture : m_gestures) gesture->OnTouchMoved(touch, position);
}

void GameGestureManager::OnTouchEnded(int touch, engine::DateTime, glm::vec2 position) {
    if (!Enabled()) return;
    for (const auto& gesture : m_gestures) gesture->OnTouchEnded(touch, position);
}

// Not held back by the switch. Only gestures that track the touch are cancelled: with three
// fingers down, losing the third cancels the drag, which notes them all, but not the pinch, which
// keeps the first two.
void GameGestureManager::OnTouchCancelled(int touch) {
    for (const auto& gesture : m_gestures) {
        if (gesture->HoldsTouch(touch)) gesture->OnCancel();
    }
}

// Registering does not check for duplicates. The first axis of that name is found here, while
// Update serves each entry.
engine::Maybe<AxisInput> AxisManager::TryGetAxisInput(std::string_view name) const {
    for (const auto& axis : m_axes) {
        if (axis->AxisName() == name) return *axis;
    }
    return {};
}

void AxisManager::Update() const {
    if (!m_enabled) return;
    for (const auto& axis : m_axes) {
        const float value = m_input.Axis(axis->AxisName());
        // An axis at rest raises nothing, so listeners must not wait for a 0 to learn that it has
        // stopped.
        if (value != 0) axis->OnAxisMovedEvent.Raise(axis->AxisName(), value);
    }
}

// The touch manager is declared, and so built, before the gesture manager that subscribes to it.
// The list makes mouse button 0 the only one that acts as a finger.
GameInputManager::GameInputManager(engine::Engine& engine)
    : m_touchManager(engine.GetInput(), engine.Clock(), {0}),
      m_gestureManager(m_touchManager, engine.GetScreen().DotsPerInch()),
      m_axisManager(engine.GetInput()) {
    m_axisManager.RegisterAxis(k_mouseX);
}

void GameInputManager::LateUpdate() {
    // Axis listeners hear of a frame's movement before the touch events of the same frame are
    // raised.
    m_axisManager.Update();
    m_touchManager.Update();
}

}  // namespace presentation
