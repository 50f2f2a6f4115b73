#include "engine/ui/scroll_view.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

const Registered<ScrollView> s_scrollView;

// How stiffly the content springs back, per second, and when it counts as at rest, in units and units a second.
constexpr float k_springRate = 12;
constexpr float k_restingWay = 0.1f;
constexpr float k_restingSpeed = 1;
// On content that moves more slowly than this, in units a second, a press is for what lies under the finger; on faster content it
// merely stops the movement.
constexpr float k_glidingSpeed = 200;
// The shortest way that moves the content. Less is rounding: a content that followed it would never rest, and its texts would
// shimmer.
constexpr float k_seenWay = 0.01f;

// The further the content is pulled beyond its end, the less it follows; it never leaves the view.
float Stretch(float pulled, float viewSize) {
    if (viewSize <= 0) return 0;
    return (1 - 1 / (std::abs(pulled) * 0.55f / viewSize + 1)) * viewSize * (pulled < 0 ? -1.f : 1.f);
}

}  // namespace

void ScrollView::Describe(Fields& f) {
    f("Content", m_content)("Viewport", m_viewport)("Horizontal", m_isHorizontal)("Vertical", m_isVertical);
    f("Elastic", m_isElastic)("Inertia", m_hasInertia)("Deceleration", m_deceleration)("WheelStep", m_wheelStep);
    f("SetHorizontalPosition", &ScrollView::SetHorizontalPosition)("SetVerticalPosition", &ScrollView::SetVerticalPosition);
    f("StopMovement", &ScrollView::StopMovement);
}

void ScrollView::SetContent(SceneObject* content) { m_content = content; }

SceneObject& ScrollView::Viewport() const {
    if (m_viewport) return *m_viewport;
    return m_content && m_content->Parent() ? *m_content->Parent() : Object();
}

Rect ScrollView::ContentRect() const {
    const SceneObject& viewport = Viewport();
    const Rect own = m_content->LocalRect();
    const glm::vec2 a(viewport.ToLocal(m_content->ToWorld(glm::vec3(own.min, 0))));
    const glm::vec2 b(viewport.ToLocal(m_content->ToWorld(glm::vec3(own.max, 0))));
    return {glm::min(a, b), glm::max(a, b)};
}

glm::vec2 ScrollView::NormalisedPosition() const {
    glm::vec2 position(0, 1);
    if (!m_content) return position;
    const Rect content = ContentRect();
    const Rect view = Viewport().LocalRect();
    const glm::vec2 hidden = content.Size() - view.Size();
    for (int axis = 0; axis < 2; ++axis) {
        if (hidden[axis] > 0) position[axis] = (view.min[axis] - content.min[axis]) / hidden[axis];
    }
    return position;
}

void ScrollView::SetNormalisedPosition(glm::vec2 position) {
    if (!m_content) return;
    const Rect content = ContentRect();
    const Rect view = Viewport().LocalRect();
    const glm::vec2 hidden = glm::max(content.Size() - view.Size(), glm::vec2(0));
    glm::vec2 way = view.min - position * hidden - content.min;
    for (int axis = 0; axis < 2; ++axis) {
        if (hidden[axis] <= 0) way[axis] = 0;
    }
    MoveContent(way);
    TellScrolled();
}

// How far the content has to move to cover the viewport again. One that is smaller than the viewport is placed by its pivot.
glm::vec2 ScrollView::WayBack(glm::vec2 moved) const {
    const Rect content = ContentRect();
    const Rect view = Viewport().LocalRect();
    const glm::vec2 min = content.min + moved;
    const glm::vec2 max = content.max + moved;
    const glm::vec2 room = view.Size() - content.Size();
    glm::vec2 way(0);
    for (int axis = 0; axis < 2; ++axis) {
        if (!(axis == 0 ? m_isHorizontal : m_isVertical)) continue;
        if (room[axis] >= 0) {
            way[axis] = view.min[axis] + room[axis] * m_content->Placement().pivot[axis] - min[axis];
        } else if (min[axis] > view.min[axis]) {
            way[axis] = view.min[axis] - min[axis];
        } else if (max[axis] < view.max[axis]) {
            way[axis] = view.max[axis] - max[axis];
        }
        if (std::abs(way[axis]) < k_seenWay) way[axis] = 0;
    }
    return way;
}

void ScrollView::MoveContent(glm::vec2 by) {
    if (by == glm::vec2(0)) return;
    RectPlacement placement = m_content->Placement();
    placement.anchoredPosition += by;
    m_content->SetPlacement(placement);
}

void ScrollView::OnDragPossible(const PointerEvent&) { StopMovement(); }

bool ScrollView::IsStoppedBy(const PointerEvent& event) const {
    return m_content && event.over && event.over->IsWithin(*m_content) && glm::length(m_velocity) > k_glidingSpeed;
}

bool ScrollView::TakesDrag(glm::vec2 direction) const {
    return std::abs(direction.x) > std::abs(direction.y) ? m_isHorizontal : m_isVertical;
}

// When two thumbs take turns, the view follows the one that came last.
void ScrollView::OnDragBegin(const PointerEvent& event) {
    if (!m_content) return;
    m_isDragging = true;
    m_dragPointer = event.pointer;
    m_dragStart = ToLocalPoint(Viewport(), event.position - event.moved);
    m_positionAtDrag = m_content->Placement().anchoredPosition;
    m_lastPosition = m_positionAtDrag;
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!m_isDragging || event.pointer != m_dragPointer || !m_content) return;
    const glm::vec2 pulled = ToLocalPoint(Viewport(), event.position) - m_dragStart;
    const glm::vec2 wanted = m_positionAtDrag + pulled * glm::vec2(m_isHorizontal, m_isVertical);
    glm::vec2 way = wanted - m_content->Placement().anchoredPosition;
    const glm::vec2 back = WayBack(way);
    const glm::vec2 view = Viewport().LocalRect().Size();
    way += back;
    if (m_isElastic) way -= glm::vec2(Stretch(back.x, view.x), Stretch(back.y, view.y));
    MoveContent(way);
}

void ScrollView::OnDragEnd(const PointerEvent& event) {
    if (!m_isDragging || event.pointer != m_dragPointer) return;
    m_isDragging = false;
    // A flick that begins and ends within one frame hasn't been measured yet.
    const bool isMeasured = !m_content || m_lastPosition != m_positionAtDrag || m_content->Placement().anchoredPosition == m_lastPosition;
    if (!isMeasured) MeasureDrag();
}

void ScrollView::OnWheel(const PointerEvent&, glm::vec2 steps) {
    if (!m_content) return;
    if (!m_isVertical && steps.x == 0) steps = {-steps.y, 0};
    const glm::vec2 way = -steps * m_wheelStep * glm::vec2(m_isHorizontal, m_isVertical);
    MoveContent(way + WayBack(way));
    StopMovement();
}

void ScrollView::OnDisabled() {
    m_isDragging = false;
    StopMovement();
}

// Menus scroll even when the game's time stands still.
void ScrollView::OnLateUpdate() {
    const float seconds = GetEngine().Time().UnscaledDelta();
    if (!m_content || seconds <= 0) return;
    FollowViewport();
    if (m_isDragging) {
        MeasureDrag();
    } else {
        Glide(seconds);
    }
    TellScrolled();
}

// Keeps in sight what the player was looking at, when a phone is unfolded.
void ScrollView::FollowViewport() {
    const glm::vec2 size = Viewport().LocalRect().Size();
    const glm::vec2 before = std::exchange(m_viewSize, size);
    if (before != size && before != glm::vec2(0) && !m_isDragging) SetNormalisedPosition(m_toldPosition);
}

// Measures the speed of the drag, by the frame's real length: the finger also moves while a frame hangs.
void ScrollView::MeasureDrag() {
    const float seconds = GetEngine().Time().RealDelta();
    const glm::vec2 position = m_content->Placement().anchoredPosition;
    const glm::vec2 speed = (position - m_lastPosition) / seconds;
    m_velocity = m_hasInertia ? glm::mix(m_velocity, speed, std::min(1.f, seconds * 10)) : glm::vec2(0);
    m_lastPosition = position;
}

void ScrollView::Glide(float seconds) {
    const glm::vec2 back = WayBack();
    glm::vec2 way(0);
    for (int axis = 0; axis < 2; ++axis) {
        float& speed = m_velocity[axis];
        if (std::abs(back[axis]) > k_restingWay && m_isElastic) {
            // A spring that is damped just so that it never swings over.
            const float pull = speed - k_springRate * back[axis];
            const float fading = std::exp(-k_springRate * seconds);
            way[axis] = back[axis] + (pull * seconds - back[axis]) * fading;
            speed = (speed - k_springRate * pull * seconds) * fading;
        } else if (back[axis] != 0) {
            way[axis] = back[axis];
            speed = 0;
        } else if (speed != 0) {
            speed *= std::pow(m_deceleration, seconds);
            if (std::abs(speed) < k_restingSpeed) speed = 0;
            way[axis] = speed * seconds;
        }
    }
    if (!m_isElastic) way += WayBack(way);
    MoveContent(way);
}

void ScrollView::TellScrolled() {
    const glm::vec2 position = NormalisedPosition();
    if (position == m_toldPosition) return;
    m_toldPosition = position;
    m_scrolled.RaiseEach("A scroll view's listener", position);
}

}  // namespace engine
