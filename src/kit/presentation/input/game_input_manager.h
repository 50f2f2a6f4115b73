#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "kit/framework/arbitration/arbitrator.h"
#include "kit/framework/services/service.h"
#include "kit/presentation/input/gestures.h"
#include "kit/presentation/input/touch_manager.h"

namespace engine {
class Engine;
}

namespace presentation {

// Feeds the touches to the gestures, unless a bid switches them off.
class GameGestureManager : public engine::Living {
public:
    GameGestureManager(TouchManager& touchManager, float dotsPerInch);

    // Settles whether there are gestures: the highest bid decides. The manager itself wants them with a bid of 0, and so far nobody
    // else bids.
    framework::SortedListArbitrator<int, bool>& EnabledArbitrator() { return m_enabledArbitrator; }
    bool Enabled() const { return m_enabledArbitrator.CurrentValue(); }

    void RegisterGesture(std::unique_ptr<Gesture> gesture) { m_gestures.push_back(std::move(gesture)); }
    // The gesture of that class; none when there is none.
    template <class T>
    engine::Maybe<T> TryGetGesture() const {
        for (const auto& gesture : m_gestures) {
            if (auto* found = dynamic_cast<T*>(gesture.get())) return found;
        }
        return {};
    }
    void CancelAllGestures();

private:
    void OnEnabledArbitratorValueChanged(const bool& isEnabled);
    void OnTouchBegan(int touch, engine::DateTime time, glm::vec2 position);
    void OnTouchMoved(int touch, engine::DateTime time, glm::vec2 position);
    void OnTouchEnded(int touch, engine::DateTime time, glm::vec2 position);
    void OnTouchCancelled(int touch);

    std::vector<std::unique_ptr<Gesture>> m_gestures;
    framework::SortedListArbitrator<int, bool> m_enabledArbitrator;
};

// Tells how far a named axis of the input has moved in this frame, if it has.
class AxisInput {
public:
    explicit AxisInput(std::string axisName) : m_axisName(std::move(axisName)) {}

    const std::string& AxisName() const { return m_axisName; }
    engine::Listeners<const std::string&, float> OnAxisMovedEvent;

private:
    std::string m_axisName;
};

class AxisManager {
public:
    explicit AxisManager(const engine::Input& input) : m_input(input) {}

    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }

    void RegisterAxis(std::string axisName) { m_axes.push_back(std::make_unique<AxisInput>(std::move(axisName))); }
    engine::Maybe<AxisInput> TryGetAxisInput(std::string_view name) const;
    void Update() const;

private:
    const engine::Input& m_input;
    bool m_enabled = true;
    std::vector<std::unique_ptr<AxisInput>> m_axes;
};

// Updates the player's touches and gestures in the world, after all else of a frame. Widgets have theirs from the engine.
class GameInputManager : public framework::IService,
                         public framework::ILateUpdateSubscriber,
                         public framework::IAppFocusSubscriber,
                         public engine::Living {
public:
    static constexpr const char* k_mouseX = "Mouse X";

    explicit GameInputManager(engine::Engine& engine);

    GameGestureManager& GestureManager() { return m_gestureManager; }
    presentation::AxisManager& AxisManager() { return m_axisManager; }

    void LateUpdate() override;
    void AppLostFocus() override { m_gestureManager.CancelAllGestures(); }
    void AppGainedFocus() override {}

private:
    TouchManager m_touchManager;
    GameGestureManager m_gestureManager;
    presentation::AxisManager m_axisManager;
};

}  // namespace presentation
