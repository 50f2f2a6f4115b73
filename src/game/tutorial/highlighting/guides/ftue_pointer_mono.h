#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <memory>
#include <string>

#include "engine/base/curve.h"
#include "engine/base/ref.h"
#include "engine/base/routine.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
}

namespace tutorial {

class ObjectRequest;

enum class TutorialPinchDirection { In, Out };

// Knows where a requested object is on the screen. When the object is lost, its last place counts.
class DynamicScreenPositionProvider {
public:
    DynamicScreenPositionProvider(std::shared_ptr<ObjectRequest> request, engine::Camera& camera);

    // The position in pixels.
    glm::vec2 GetPosition();

private:
    std::shared_ptr<ObjectRequest> m_request;
    engine::Ref<engine::Camera> m_camera;
    glm::vec2 m_lastPosition{0};
};

// The hand that shows a gesture, again and again until it is dismissed. Its clips "DragEnter", "DragExit" and "Dismiss" report
// to "OnAnimationEnd" when their movements are over; "DragEnter" runs on after that, to hold its pose during the drag.
class FTUEPointerMono : public engine::Component {
public:
    using Target = DynamicScreenPositionProvider;

    // Each gesture first dismisses what the hand is showing. Only the drag follows targets that move.
    void ShowExampleTap(Target target) { ShowAt(std::move(target), "Tap"); }
    void ShowExampleDoubleTap(Target target) { ShowAt(std::move(target), "DoubleTap"); }
    void ShowExamplePinch(Target target, TutorialPinchDirection direction);
    void ShowExampleDrag(Target from, Target to, std::function<void()> onLoop = {});
    void Dismiss(std::function<void()> onDismissAnimationComplete);

    bool IsPointerReset() const { return m_lastEndedClip == "Hidden" || m_lastEndedClip == "Dismiss"; }
    // Makes the pictures of all gestures as wide as the hand.
    void CalculateLayout();

    void Describe(engine::Fields& f) override;

private:
    void ShowAt(Target target, std::string trigger);
    void SetPosition(glm::vec2 pixel);
    void TriggerAnimation(const std::string& trigger);
    void OnAnimationEnd(const std::string& clipName) { m_lastEndedClip = clipName; }

    engine::Routine Play(std::string animation);
    // Places the hand on the target, and again whenever the screen's size has changed.
    engine::Routine StayOn(Target target);
    engine::Routine DragLoop(Target from, Target to, std::function<void()> onLoop);
    engine::Routine Dismissal(std::function<void()> onComplete);

    engine::Curve m_dragCurve;  // from the seconds of a drag to the share of the way that is done
    engine::Ref<engine::SceneObject> m_pinchContainer, m_doubleTapContainer;
    std::string m_lastEndedClip = "Hidden";
    std::shared_ptr<engine::RoutineHandle> m_routine;
};

}  // namespace tutorial
