/*
 * Turns the events of the window and those sent by code into what can be asked about fingers,
 * mouse and keys during one frame. BeginFrame clears what held for the last frame only, puts the
 * new events behind those still waiting and applies them in order, up to the first that has to
 * wait for the next frame. Apply changes the state and then adds the event to the frame's log,
 * from which DidKeyGoDown and DidKeyGoUp are answered. A lost focus or a pause goes through
 * UpdateFocus, which cancels the pointers under way.
 */
#include "engine/input/input.h"

#include <SDL.h>

#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/input/window_events.h"

namespace engine {

void InputEvent::Describe(Fields& f) {
    f("Kind", kind, FieldStyle::ByName)("Number", number)("Position", position)("Text", text, FieldStyle::OmitDefault);
    f("Command", isCommand, FieldStyle::OmitDefault)("Shift", isShift, FieldStyle::OmitDefault);
    f("Repeat", isRepeat, FieldStyle::OmitDefault)("Indirect", isIndirect, FieldStyle::OmitDefault);
}

Input::Input(const Screen& screen, std::string launchLink) : m_screen(screen), m_deepLink(std::move(launchLink)) {
    // By default SDL also sends each touch as a mouse event, and the other way round. The game handles both kinds, so it would see
    // everything twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // Without this hint the phone's back button would leave the game besides closing a popup.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    // SDL can start with text input switched on, but Text events are to come only after StartText.
    StopText();
}

void Input::BeginFrame() {
    ForgetLastFrame();
    while (auto event = TakeWindowEvent(m_screen)) m_waiting.push_back(std::move(*event));
    // Whatever stands behind a waiting event waits too, which keeps the order. Down, up and down
    // again of one mouse button take three frames.
    while (!m_waiting.empty() && !IsForLater(m_waiting.front())) {
        InputEvent event = std::move(m_waiting.front());
        // Taken off before Apply, because a listener called from there may add to the queue, with
        // Release even at its front.
        m_waiting.pop_front();
        Apply(std::move(event));
    }
}

void Input::Send(InputEvent event) {
    // A bad number has to fail here, at the sender. In IsForLater it would throw while the event
    // is still first in the queue, and so again in each frame.
    if (event.kind == InputKind::MouseDown || event.kind == InputKind::MouseUp) Checked(static_cast<int>(event.number));
    m_waiting.push_back(std::move(event));
}

void Input::ForgetLastFrame() {
    m_events.clear();
    // Ended touches have been seen for a whole frame and must go first, or the next line would
    // turn them into resting ones.
    std::erase_if(m_touches, [](const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled; });
    for (Touch& touch : m_touches) touch.phase = TouchPhase::Stationary;
    for (Button& button : m_buttons) button.wentDown = button.wentUp = false;
    m_mouseMoved = {};
    m_wheel = 0;
    m_wasCloseAsked = false;
}

// A pointer that goes down and up between two frames would otherwise never be seen as held, one that goes down and on not where it went
// down, and a number would stand for two fingers in one frame.
bool Input::IsForLater(const InputEvent& event) const {
    switch (event.kind) {
        // A lifted finger frees its number at once but leaves its touch until the next frame; a
        // new finger that would get this number waits for that.
        case InputKind::FingerDown: return FindTouch(LowestFreeNumber()) != nullptr;
        case InputKind::FingerMove:
        case InputKind::FingerUp:
        case InputKind::FingerCancel: {
            const Finger* finger = FindFinger(event.number);
            return finger && FindTouch(finger->number)->phase == TouchPhase::Began;
        }
        case InputKind::MouseDown: return m_buttons[Checked(static_cast<int>(event.number))].wentUp;
        case InputKind::MouseUp: return m_buttons[Checked(static_cast<int>(event.number))].wentDown;
        case InputKind::MouseMove: return std::ranges::any_of(m_buttons, &Button::wentDown);
        default: return false;
    }
}

void Input::Apply(InputEvent event) {
    switch (event.kind) {
        case InputKind::FingerDown:
        case InputKind::FingerMove:
        case InputKind::FingerUp:
        case InputKind::FingerCancel:
            if (!ApplyFinger(event)) return;
            break;
        case InputKind::MouseMove:
        case InputKind::MouseDown:
        case InputKind::MouseUp: ApplyMouse(event); break;
        case InputKind::Wheel: m_wheel += event.position.y; break;
        case InputKind::Focus:
            m_isWindowFocused = event.number != 0;
            UpdateFocus();
            break;
        case InputKind::Pause:
            m_isPaused = event.number != 0;
            // The focus goes before the pause is announced and returns after its end is, so a
            // listener finds HasFocus false at both ends of a pause.
            if (m_isPaused) UpdateFocus();
            m_pauseChanged.RaiseEach("Input.PauseChanged", m_isPaused);
            if (!m_isPaused) UpdateFocus();
            break;
        case InputKind::Close:
            m_wasCloseAsked = true;
            // closing counts as losing the focus, so that what is saved when the player turns away is saved now
            m_isWindowFocused = false;
            UpdateFocus();
            break;
        case InputKind::KeyDown:
            if (!IsKeyHeld(static_cast<Key>(event.number))) m_heldKeys.push_back(static_cast<Key>(event.number));
            break;
        case InputKind::KeyUp: std::erase(m_heldKeys, static_cast<Key>(event.number)); break;
        case InputKind::DeepLink:
            m_deepLink = event.text;
            m_deepLinkOpened.RaiseEach("Input.DeepLinkOpened", event.text);
            break;
        case InputKind::Text: break;
    }
    // Added last, so the cancels that a lost focus brings stand before the event that caused them.
    m_events.push_back(std::move(event));
}

// A phone may tell of the lost focus only when the game runs again, long after it was put away.
void Input::UpdateFocus() {
    const bool hasFocus = m_isWindowFocused && !m_isPaused;
    // Comes before the early return, so that touches begun since the focus was lost are cancelled
    // too, for instance when a pause follows.
    if (!hasFocus) TakePointersAway();
    if (hasFocus == std::exchange(m_hasFocus, hasFocus)) return;
    m_focusChanged.RaiseEach("Input.FocusChanged", hasFocus);
}

void Input::TakePointersAway() {
    while (!m_fingers.empty()) {
        // A copy, since ApplyFinger erases the finger from m_fingers, which also ends the loop.
        // Apply expects the system's id, not the small number.
        const Finger finger = m_fingers.front();
        Apply({.kind = InputKind::FingerCancel, .number = finger.id, .position = FindTouch(finger.number)->position});
    }
    // When the phone takes a finger away from the game, it tells of that as if the player had lifted it, often just before it tells
    // why.
    for (Touch& touch : m_touches) touch.phase = TouchPhase::Cancelled;
    for (InputEvent& event : m_events) {
        if (event.kind == InputKind::FingerUp) event.kind = InputKind::FingerCancel;
    }
    for (Button& button : m_buttons) button.isHeld = button.wentUp = false;
}

bool Input::ApplyFinger(InputEvent& event) {
    const Finger* finger = FindFinger(event.number);
    if (event.kind == InputKind::FingerDown) {
        if (finger) return false;
        const int number = LowestFreeNumber();
        m_fingers.push_back({event.number, number});
        m_touches.push_back({{number, TouchPhase::Began, event.isIndirect ? TouchKind::Indirect : TouchKind::Direct, event.position}});
        m_primaryFinger = number;
        event.number = number;
        return true;
    }
    if (!finger) return false;
    event.number = finger->number;
    Touch& touch = *FindTouch(finger->number);
    touch.position = event.position;
    if (event.kind == InputKind::FingerMove) {
        if (touch.phase == TouchPhase::Stationary) touch.phase = TouchPhase::Moved;
        return true;
    }
    touch.phase = event.kind == InputKind::FingerUp ? TouchPhase::Ended : TouchPhase::Cancelled;
    m_fingers.erase(m_fingers.begin() + (finger - m_fingers.data()));
    return true;
}

void Input::Claim(int number) {
    // Number 0 marks both finger 0 and the left button. On a button that is up the mark lasts
    // until its next press, when ApplyMouse drops it.
    if (number < k_buttonCount) m_buttons[Checked(number)].isClaimed = true;
    if (KnownTouch* touch = FindTouch(number)) touch->isClaimed = true;
}

void Input::Release(int number, glm::vec2 pressed) {
    const auto finger = std::ranges::find(m_fingers, number, &Finger::number);
    if (finger != m_fingers.end()) {
        KnownTouch& touch = *FindTouch(number);
        // The move goes to the front, before a lift that may be waiting, and IsForLater holds it
        // back while the phase is Began. A finger pressed at x = 100 and now at 130 is thus seen
        // to begin at 100 in this frame and to move to 130 in the next.
        m_waiting.push_front({.kind = InputKind::FingerMove, .number = finger->id, .position = touch.position});
        touch = {{number, TouchPhase::Began, touch.kind, pressed}};
    } else if (number < k_buttonCount && m_buttons[Checked(number)].isHeld) {
        m_waiting.push_front({.kind = InputKind::MouseMove, .position = std::exchange(m_mousePosition, pressed)});
        m_buttons[Checked(number)] = {.isHeld = true, .wentDown = true};
    }
}

List<Touch> Input::Touches() const {
    List<Touch> touches;
    // A finger lifted in this frame is still listed, as Ended or Cancelled.
    for (const KnownTouch& touch : m_touches) {
        if (!touch.isClaimed) touches.push_back(touch);
    }
    return touches;
}

Input::Button Input::Seen(int button) const {
    const Button& seen = m_buttons[Checked(button)];
    return seen.isClaimed ? Button() : seen;
}

void Input::ApplyMouse(const InputEvent& event) {
    // The first event has no earlier position. Measured from (0, 0), a mouse that turns up at
    // (400, 300) would seem to have moved that far.
    if (m_hasMouse) m_mouseMoved += event.position - m_mousePosition;
    m_mousePosition = event.position;
    m_hasMouse = true;
    if (event.kind == InputKind::MouseMove) return;
    Button& button = m_buttons[Checked(static_cast<int>(event.number))];
    const bool isHeld = event.kind == InputKind::MouseDown;
    if (button.isHeld == isHeld) return;
    button.isHeld = isHeld;
    // The claim ends with the next press and not with the release, so that wentUp stays hidden as
    // well.
    if (isHeld) button.isClaimed = false;
    (isHeld ? button.wentDown : button.wentUp) = true;
}

int Input::LowestFreeNumber() const {
    const auto isTaken = [this](int number) {
        if (number < k_buttonCount && m_buttons[Checked(number)].isHeld) return true;
        return std::any_of(m_fingers.begin(), m_fingers.end(), [number](const Finger& finger) { return finger.number == number; });
    };
    // With the left button held and finger 1 down, the next finger gets 2.
    int number = 0;
    while (isTaken(number)) ++number;
    return number;
}

const Input::Finger* Input::FindFinger(std::int64_t id) const {
    const auto found = std::find_if(m_fingers.begin(), m_fingers.end(), [id](const Finger& finger) { return finger.id == id; });
    return found == m_fingers.end() ? nullptr : &*found;
}

const Input::KnownTouch* Input::FindTouch(int number) const {
    const auto found = std::find_if(m_touches.begin(), m_touches.end(), [number](const Touch& touch) { return touch.finger == number; });
    return found == m_touches.end() ? nullptr : &*found;
}

Input::KnownTouch* Input::FindTouch(int number) { return const_cast<KnownTouch*>(std::as_const(*this).FindTouch(number)); }

const Touch* Input::PrimaryTouch() const {
    // m_primaryFinger changes only when a finger comes down, so once the last one is lifted, those
    // put down earlier don't take its place.
    const KnownTouch* touch = FindTouch(m_primaryFinger);
    return touch && !touch->isClaimed ? touch : nullptr;
}

std::size_t Input::Checked(int button) {
    if (button < 0 || button >= k_buttonCount) throw Error("There is no mouse button " + std::to_string(button));
    return static_cast<std::size_t>(button);
}

bool Input::IsCursorLocked() const { return SDL_GetRelativeMouseMode() == SDL_TRUE; }

float Input::Axis(std::string_view name) const {
    if (name == "Mouse ScrollWheel") return m_wheel / 10;
    if (name == "Mouse X") return m_mouseMoved.x;
    if (name == "Mouse Y") return m_mouseMoved.y;
    return 0;
}

bool Input::DidPrimaryGoDown() const {
    const Touch* touch = PrimaryTouch();
    return DidMouseGoDown(0) || (touch && touch->phase == TouchPhase::Began);
}

bool Input::DidPrimaryGoUp() const {
    const Touch* touch = PrimaryTouch();
    // A cancelled touch counts as neither held nor gone up, so a press that the system broke off
    // isn't taken for a tap.
    return DidMouseGoUp(0) || (touch && touch->phase == TouchPhase::Ended);
}

bool Input::IsPrimaryHeld() const {
    const Touch* touch = PrimaryTouch();
    return IsMouseHeld(0) || (touch && touch->phase != TouchPhase::Ended && touch->phase != TouchPhase::Cancelled);
}

glm::vec2 Input::PrimaryPosition() const {
    const Touch* touch = PrimaryTouch();
    // Once the touch is forgotten or claimed, this falls back to the mouse, so the place of a lift
    // has to be read in the frame of DidPrimaryGoUp.
    return touch ? touch->position : m_mousePosition;
}

bool Input::DidKeyGoDown(Key key) const {
    // IsForLater doesn't hold keys back: one pressed and let go between two frames gives true here
    // and in DidKeyGoUp, though IsKeyHeld is false.
    return std::any_of(m_events.begin(), m_events.end(), [key](const InputEvent& event) {
        return event.kind == InputKind::KeyDown && event.number == static_cast<int>(key) && !event.isRepeat;
    });
}

bool Input::DidKeyGoUp(Key key) const {
    return std::any_of(m_events.begin(), m_events.end(),
                       [key](const InputEvent& event) { return event.kind == InputKind::KeyUp && event.number == static_cast<int>(key); });
}

bool Input::IsKeyHeld(Key key) const { return std::find(m_heldKeys.begin(), m_heldKeys.end(), key) != m_heldKeys.end(); }

std::string Input::Clipboard() const {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return m_clipboard;
    // SDL leaves it to the caller to free this text with SDL_free.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

void Input::SetClipboard(const std::string& text) {
    m_clipboard = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

void Input::StartText(const Rect& field) {
    // SDL's rectangle starts at its upper left corner and y grows downwards, so the field's
    // greatest y belongs to the first corner; that makes the height positive.
    const glm::ivec2 from(m_screen.ToWindow({field.min.x, field.max.y}));
    const glm::ivec2 to(m_screen.ToWindow({field.max.x, field.min.y}));
    const SDL_Rect place{from.x, from.y, to.x - from.x, to.y - from.y};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void Input::StopText() { SDL_StopTextInput(); }

}  // namespace engine
