#pragma once

#include <glm/vec2.hpp>
#include <string_view>

#include "engine/base/ref.h"
#include "engine/input/input_event.h"

namespace engine {

class SceneObject;

// A finger or the mouse at a widget, or at a thing of the world that has a collider. Positions are pixels of the window with y up.
struct PointerEvent {
    int pointer = 0;  // the touch's finger or the mouse's button
    glm::vec2 position{0};
    glm::vec2 moved{0};     // the way since the pointer's last event; in OnDragBegin, the whole way that began the drag
    Ref<SceneObject> over;  // the frontmost thing under it
};

// Converts a pixel of the window to a point in the widget's space.
glm::vec2 ToLocalPoint(const SceneObject& widget, glm::vec2 pixel);

// Components that implement one of these hear of the pointers on their object and on the objects below it. Of a press or
// drag only one object hears: the nearest up the tree that has an active component for it. There all of them hear.

// Hears of pointers that come and go, on every object above the one under the pointer.
class IHoverHandler {
public:
    virtual ~IHoverHandler() = default;
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}
};

class IPressHandler {
public:
    virtual ~IPressHandler() = default;
    virtual void OnPointerDown(const PointerEvent&) {}
    // The pointer was let go. Whoever heard the press hears of that, wherever the pointer is now.
    virtual void OnPointerUp(const PointerEvent&) {}
    // The pointer was pressed and let go on the same widget, without a drag that another one took.
    virtual void OnPointerClick(const PointerEvent&) {}
};

class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    // The pointer has been pressed: a drag may follow.
    virtual void OnDragPossible(const PointerEvent&) {}
    // Whether a press merely stops the widget's content, which moves by itself: nobody else hears of that press.
    virtual bool IsStoppedBy(const PointerEvent&) const { return false; }
    // Whether a drag that begins in this direction is for this widget; otherwise it is offered further up.
    virtual bool TakesDrag(glm::vec2) const { return true; }
    virtual void OnDragBegin(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}
};

class IWheelHandler {
public:
    virtual ~IWheelHandler() = default;
    virtual void OnWheel(const PointerEvent& event, glm::vec2 steps) = 0;
};

// Hears when its object is selected: the one that the player dealt with last, to which keys go.
class ISelectHandler {
public:
    virtual ~ISelectHandler() = default;
    virtual void OnSelected() {}
    virtual void OnDeselected() {}
};

class IKeyHandler {
public:
    virtual ~IKeyHandler() = default;
    virtual void OnKey(const InputEvent&) {}
    virtual void OnText(std::string_view) {}
};

}  // namespace engine
