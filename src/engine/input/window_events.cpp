/*
 * Draws events from SDL's queue and turns them into the engine's InputEvent, one for each call.
 * TakeWindowEvent hands what it polls to Translate, which picks a helper by the event's type. An
 * empty optional from there means that the event has no counterpart here, and the loop moves on to
 * the next. Nothing is kept between calls; the screen is passed through to the helpers that work
 * out a position.
 */
#include "engine/input/window_events.h"

#include <SDL.h>

#include "engine/app/screen.h"

namespace engine {
namespace {

// SDL gives printable keys, Backspace, Tab, Return, Escape and Delete their ASCII codes, which are
// the values of Key too, so those pass through unchanged. Keys without a character have codes far
// above 127 and need a case of their own, or they become Key::None.
Key KeyOf(SDL_Keycode code) {
    switch (code) {
        case SDLK_AC_BACK: return Key::Escape;
        case SDLK_KP_ENTER: return Key::Return;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_UP: return Key::Up;
        case SDLK_DOWN: return Key::Down;
        case SDLK_KP_0: return static_cast<Key>('0');
        default:
            // SDL numbers the keypad from 1 to 9 with 0 after them, so 0 has its own case above.
            // The 3 lies two after SDLK_KP_1 and gives '1' + 2 = '3'.
            if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return static_cast<Key>('1' + code - SDLK_KP_1);
            return code > 0 && code < 128 ? static_cast<Key>(code) : Key::None;
    }
}

int ButtonOf(Uint8 button) {
    switch (button) {
        case SDL_BUTTON_LEFT: return 0;
        case SDL_BUTTON_RIGHT: return 1;
        case SDL_BUTTON_MIDDLE: return 2;
        default: return -1;
    }
}

// SDL measures a finger in shares of the window from its upper left corner, so y is turned over
// before scaling: 0.25 in a window 800 pixels high becomes 600.
std::optional<InputEvent> FromFinger(InputKind kind, const SDL_TouchFingerEvent& finger, const Screen& screen) {
    return InputEvent{.kind = kind,
                      .number = finger.fingerId,
                      .position = glm::vec2(finger.x, 1 - finger.y) * glm::vec2(screen.Size()),
                      .isIndirect = SDL_GetTouchDeviceType(finger.touchId) != SDL_TOUCH_DEVICE_DIRECT};
}

std::optional<InputEvent> FromButton(InputKind kind, const SDL_MouseButtonEvent& button, const Screen& screen) {
    const int number = ButtonOf(button.button);
    // Extra buttons, such as those at a mouse's side, are dropped here, so -1 never gets into an
    // event.
    if (number < 0) return std::nullopt;
    return InputEvent{
        .kind = kind, .number = number, .position = screen.FromWindow(static_cast<float>(button.x), static_cast<float>(button.y))};
}

// The Command or Windows key counts as Ctrl, so shortcuts work with either. Keys that KeyOf
// doesn't know yield no event.
std::optional<InputEvent> FromKey(InputKind kind, const SDL_KeyboardEvent& key) {
    const Key meant = KeyOf(key.keysym.sym);
    if (meant == Key::None) return std::nullopt;
    return InputEvent{.kind = kind,
                      .number = static_cast<int>(meant),
                      .isCommand = (key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0,
                      .isShift = (key.keysym.mod & KMOD_SHIFT) != 0,
                      .isRepeat = key.repeat != 0};
}

// A phone hands a link to the running game as a drop; on a desktop one drags it onto the window.
std::optional<InputEvent> FromDrop(const SDL_DropEvent& drop) {
    std::string text = drop.file ? drop.file : "";
    // SDL leaves the string to whoever takes the event, so it is freed on every path, but only
    // after it has been copied.
    SDL_free(drop.file);
    // A dropped file arrives as a plain path without "://" and is ignored, as is a drop without
    // any text.
    if (text.find("://") == text.npos) return std::nullopt;
    return InputEvent{.kind = InputKind::DeepLink, .text = std::move(text)};
}

std::optional<InputEvent> FromWindow(const SDL_WindowEvent& window) {
    switch (window.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED: return InputEvent{.kind = InputKind::Focus, .number = 1};
        case SDL_WINDOWEVENT_FOCUS_LOST: return InputEvent{.kind = InputKind::Focus, .number = 0};
        // Minimizing counts as a pause of its own, apart from the loss of focus, which SDL reports
        // separately.
        case SDL_WINDOWEVENT_MINIMIZED: return InputEvent{.kind = InputKind::Pause, .number = 1};
        case SDL_WINDOWEVENT_RESTORED: return InputEvent{.kind = InputKind::Pause, .number = 0};
        default: return std::nullopt;
    }
}

std::optional<InputEvent> Translate(const SDL_Event& event, const Screen& screen) {
    switch (event.type) {
        case SDL_FINGERDOWN: return FromFinger(InputKind::FingerDown, event.tfinger, screen);
        case SDL_FINGERMOTION: return FromFinger(InputKind::FingerMove, event.tfinger, screen);
        case SDL_FINGERUP: return FromFinger(InputKind::FingerUp, event.tfinger, screen);
        case SDL_MOUSEBUTTONDOWN: return FromButton(InputKind::MouseDown, event.button, screen);
        case SDL_MOUSEBUTTONUP: return FromButton(InputKind::MouseUp, event.button, screen);
        case SDL_MOUSEMOTION:
            return InputEvent{.kind = InputKind::MouseMove,
                              .position = screen.FromWindow(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y))};
        case SDL_MOUSEWHEEL: return InputEvent{.kind = InputKind::Wheel, .position = {event.wheel.preciseX, event.wheel.preciseY}};
        case SDL_KEYDOWN: return FromKey(InputKind::KeyDown, event.key);
        case SDL_KEYUP: return FromKey(InputKind::KeyUp, event.key);
        case SDL_DROPFILE:
        case SDL_DROPTEXT: return FromDrop(event.drop);
        case SDL_TEXTINPUT: return InputEvent{.kind = InputKind::Text, .text = event.text.text};
        case SDL_WINDOWEVENT: return FromWindow(event.window);
        case SDL_QUIT: return InputEvent{.kind = InputKind::Close};
        default: return std::nullopt;
    }
}

}  // namespace

std::optional<InputEvent> TakeWindowEvent(const Screen& screen) {
    SDL_Event event;
    // Skips what Translate doesn't know instead of returning none for it: a caller that reads
    // until none would otherwise stop with events still waiting.
    while (SDL_PollEvent(&event) != 0) {
        if (auto translated = Translate(event, screen)) return translated;
    }
    return std::nullopt;
}

}  // namespace engine
