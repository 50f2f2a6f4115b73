#pragma once

#include <array>
#include <glm/vec2.hpp>
#include <vector>

#include "engine/base/list.h"
#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "engine/ui/pointer_handlers.h"

namespace engine {

class Engine;
class SceneObject;
class TouchReceiver;

// Finds the widgets under the player's fingers and mouse and tells them what happens: pointers enter, press, click, drag
// and leave. Everything is heard before the frame's update.
class WidgetEvents : public Living {
public:
    explicit WidgetEvents(Engine& engine);

    // Passes on the input of this frame; the engine calls it after Input::BeginFrame.
    void BeginFrame();

    // Whether the finger or mouse button of that number is over a widget that takes touches.
    bool IsOverWidget(int pointer) const;

    struct Hit {
        SceneObject* object;
        int sortOrder;  // of its canvas
    };
    // All widgets at a pixel that take touches, the frontmost first.
    List<Hit> WidgetsAt(glm::vec2 pixel) const;

    // None when nothing is selected.
    Maybe<SceneObject> Selected() const { return m_selected.Get(); }
    void Select(Maybe<SceneObject> object);

private:
    friend class TouchReceiver;

    // A mouse button has a press of its own; where the mouse is, all its buttons are.
    struct Pointer {
        int number;
        glm::vec2 position{0};
        glm::vec2 pressPosition{0};
        Ref<SceneObject> over;
        std::vector<Ref<SceneObject>> entered;  // the one under the pointer and those above it
        Ref<SceneObject> pressed;               // hears the release
        Ref<SceneObject> clickable;             // hears the click
        Ref<SceneObject> dragged;
        bool isDown = false;
        bool isDragOffered = false;
    };

    Pointer& PointerOf(int number);
    const Pointer* FindPointer(int number) const;
    void Handle(const InputEvent& event);
    void Move(Pointer& pointer, glm::vec2 position);
    void Press(Pointer& pointer);
    void Release(Pointer& pointer, bool isCancelled);
    void Drag(Pointer& pointer, glm::vec2 moved);
    void Hover(Pointer& pointer, SceneObject* over);
    void Leave(int number);
    void Wheel(glm::vec2 position, glm::vec2 steps);
    PointerEvent EventOf(const Pointer& pointer, glm::vec2 moved = {}) const;

    Engine& m_engine;
    List<TouchReceiver*> m_receivers;
    std::vector<Pointer> m_pointers;
    Ref<SceneObject> m_selected;
};

}  // namespace engine
