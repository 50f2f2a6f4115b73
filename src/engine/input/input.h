#pragma once

#include <array>
#include <deque>
#include <glm/vec2.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/living.h"
#include "engine/input/input_event.h"
#include "engine/scene/rect.h"

namespace engine {

class Screen;

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };
enum class TouchKind { Direct, Indirect };

struct Touch {
    int finger = 0;
    TouchPhase phase{};
    TouchKind kind{};
    glm::vec2 position{0};
};

// What the player's fingers, mouse and keys do in this frame. Fingers and mouse buttons share one row of small numbers:
// a finger gets the lowest one that is free. A pointer changes its state once a frame, so a quick tap is seen as going
// down in one frame and up in the next.
class Input : public Living {
public:
    explicit Input(const Screen& screen, std::string launchLink = {});

    // Takes the window's and the sent events; the engine calls it first in a frame.
    void BeginFrame();
    // Adds an event to the next frame as if it came from the window.
    void Send(InputEvent event);
    // What happened in this frame, in its order; fingers already have their small numbers.
    const std::vector<InputEvent>& Events() const { return m_events; }

    // The fingers that are down, in the order in which they went down.
    List<Touch> Touches() const;

    // The mouse. Button 0 is the left one, 1 the right one, 2 the middle one.
    bool HasMouse() const { return m_hasMouse; }
    bool IsCursorLocked() const;
    glm::vec2 MousePosition() const { return m_mousePosition; }
    bool DidMouseGoDown(int button) const { return Seen(button).wentDown; }
    bool DidMouseGoUp(int button) const { return Seen(button).wentUp; }
    bool IsMouseHeld(int button) const { return Seen(button).isHeld; }
    // How far an axis has moved: "Mouse X", "Mouse Y" (pixels) and "Mouse ScrollWheel" (a tenth a step); 0 for any other name.
    float Axis(std::string_view name) const;

    // The next four functions speak of the finger that went down last, until it is lifted, or of the left mouse button, whichever
    // the player uses. So a palm that rests on the edge is in nobody's way.
    bool DidPrimaryGoDown() const;
    bool DidPrimaryGoUp() const;
    bool IsPrimaryHeld() const;
    glm::vec2 PrimaryPosition() const;

    bool DidKeyGoDown(Key key) const;
    bool DidKeyGoUp(Key key) const;
    bool IsKeyHeld(Key key) const;
    bool IsAnyKeyHeld() const { return !m_heldKeys.empty(); }

    // Hides the finger or mouse button from all who ask for its state, for as long as it is down: it belongs to a widget alone.
    void Claim(int number);
    // Shows a claimed finger or mouse button to all again, as if it came down only now, at this pixel.
    void Release(int number, glm::vec2 pressed);

    // Shows the phone's keyboard, clear of the field at this place of the screen; Text events come only in between.
    void StartText(const Rect& field);
    void StopText();

    // The text that the player copied last, here or in another program.
    std::string Clipboard() const;
    void SetClipboard(const std::string& text);

    bool HasFocus() const { return m_hasFocus; }
    Listeners<bool>& FocusChanged() { return m_focusChanged; }
    // Whether the system has put the game aside.
    bool IsPaused() const { return m_isPaused; }
    Listeners<bool>& PauseChanged() { return m_pauseChanged; }
    bool WasCloseAsked() const { return m_wasCloseAsked; }

    // The link that last opened the game, at its launch or later; empty without one. Only later ones are announced.
    const std::string& DeepLink() const { return m_deepLink; }
    Listeners<const std::string&>& DeepLinkOpened() { return m_deepLinkOpened; }

private:
    static constexpr int k_buttonCount = 3;

    struct Button {
        bool isHeld = false, wentDown = false, wentUp = false, isClaimed = false;
    };
    struct KnownTouch : Touch {
        bool isClaimed = false;
    };
    struct Finger {
        std::int64_t id;
        int number;
    };

    static std::size_t Checked(int button);
    // The mouse button as others see it: when it is claimed, as if nobody touched it.
    Button Seen(int button) const;

    void ForgetLastFrame();
    bool IsForLater(const InputEvent& event) const;
    void Apply(InputEvent event);
    void UpdateFocus();
    // Cancels all touches, because the system has taken the game out of the player's hands: no drag or press that was under way has
    // an effect.
    void TakePointersAway();
    // Takes a finger's event; false when the finger is unknown.
    bool ApplyFinger(InputEvent& event);
    void ApplyMouse(const InputEvent& event);
    int LowestFreeNumber() const;
    const Finger* FindFinger(std::int64_t id) const;
    KnownTouch* FindTouch(int number);
    const KnownTouch* FindTouch(int number) const;
    // The touch that the player means when several fingers are down; none while it is claimed.
    const Touch* PrimaryTouch() const;

    const Screen& m_screen;
    std::deque<InputEvent> m_waiting;
    std::vector<InputEvent> m_events;
    List<KnownTouch> m_touches;
    std::vector<Finger> m_fingers;
    int m_primaryFinger = 0;
    std::array<Button, k_buttonCount> m_buttons;
    glm::vec2 m_mousePosition{0};
    glm::vec2 m_mouseMoved{0};
    float m_wheel = 0;
    bool m_hasMouse = false;
    bool m_isWindowFocused = true;
    bool m_hasFocus = true;
    bool m_isPaused = false;
    bool m_wasCloseAsked = false;
    std::string m_clipboard;  // the copied text where there is no window system
    std::vector<Key> m_heldKeys;
    std::string m_deepLink;
    Listeners<const std::string&> m_deepLinkOpened;
    Listeners<bool> m_focusChanged;
    Listeners<bool> m_pauseChanged;
};

}  // namespace engine
