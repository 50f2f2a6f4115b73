/*
 * On each update, TouchPosition looks for the followed touch. If there is one, the marker jumps to
 * it in the active colour; if not, it stays where it was while its colour moves to the inactive
 * one.
 */
#include "kit/debug/touch_tracker.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/draw/image.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"

namespace debug {

static const engine::Registered<TouchTracker> s_touchTracker;

void TouchTracker::Describe(engine::Fields& f) {
    f("InputTracker", m_inputTracker)("ActiveColour", m_activecolour)("InactiveColour", m_inactivecolour);
    f("FadeTime", m_fadeTime)("TouchID", m_touchID);
}

// Where the touch is. Without one the mouse counts as the first finger.
std::optional<glm::vec2> TouchTracker::TouchPosition() const {
    const engine::Input& input = GetEngine().GetInput();
    // The ID is an index into the present touches: with 1, nothing is followed until two fingers
    // are down.
    if (m_touchID < input.Touches().Count()) return input.Touches()[static_cast<std::size_t>(m_touchID)].position;
    if (m_touchID == 0 && input.IsPrimaryHeld()) return input.PrimaryPosition();
    return {};
}

void TouchTracker::OnUpdate() {
    if (const auto position = TouchPosition()) {
        m_inputTracker->Object().SetPosition(m_inputTracker->GetCanvas()->ScreenToWorld(*position));
        m_fadeTick = 0;
    } else if (m_fadeTick < 1) {
        // With a fade time of 0.5, a frame of 0.05 seconds adds 0.1, so the fade takes about ten
        // such frames; the limit of 1 ends it.
        m_fadeTick = std::min(1.f, m_fadeTick + GetEngine().Time().Delta() / m_fadeTime);
    }
    m_inputTracker->SetColour(engine::Colour::Mix(m_activecolour, m_inactivecolour, m_fadeTick));
}

}  // namespace debug
