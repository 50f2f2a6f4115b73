#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <string>

namespace engine {

class Fields;

// The keys. They are named by the character they stand for, so that any letter is one too: Key('a').
enum class Key : int {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Escape = 27,  // and a phone's back button
    Delete = 127,
    Home = 256,
    End,
    Left,
    Right,
    Up,
    Down,
};

enum class InputKind {
    FingerDown,
    FingerMove,
    FingerUp,
    FingerCancel,
    MouseMove,
    MouseDown,
    MouseUp,
    Wheel,
    KeyDown,
    KeyUp,
    Text,
    Focus,
    Pause,
    Close,
    DeepLink,
};

// One thing that the player or the system did to the window. Tests, autoplay and recorded runs send the same events.
struct InputEvent {
    InputKind kind{};
    // What the event is about: the finger; the mouse button, 0 for the left one, 1 for the right one; the Key; 1 for focus or pause gained,
    // 0 for lost.
    std::int64_t number = 0;
    // The place in pixels of the window from its lower left corner; or the wheel's steps.
    glm::vec2 position{0};
    std::string text;         // what was typed; the link
    bool isCommand = false;   // the key was pressed with Ctrl
    bool isShift = false;     // the key was pressed with Shift
    bool isRepeat = false;    // the key was held down
    bool isIndirect = false;  // the finger lies on a pad, not on the screen

    void Describe(Fields& f);
    friend bool operator==(const InputEvent&, const InputEvent&) = default;
};

}  // namespace engine
