/*
 * Works out where an object is seen, in shares of the view. GetViewportRects gathers rectangles
 * from the virtual GetViewportRectsForObject, for the object and, if the policy says so, its
 * descendants; GetViewportPosition then puts the anchor into the rectangle round them. Parameters
 * are parsed beforehand and only set the anchor and the policy.
 */
#include "game/tutorial/highlighting/finder/object_position_provider.h"

#include <charconv>

#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "engine/draw/camera.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/camera_utils.h"

namespace tutorial {

namespace {

// Both halves must be used up to their last character. "3, 4" gives (3, 4), while "3", "3,4,5"
// and, for whole numbers, "3.5,4" give none.
template <class Number>
std::optional<glm::vec<2, Number>> ParseNumberPair(std::string_view text) {
    const auto parse = [](std::string_view digits, Number& number) {
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
        return error == std::errc() && end == digits.data() + digits.size();
    };
    const std::size_t comma = text.find(',');
    glm::vec<2, Number> pair{};
    if (comma == text.npos || !parse(engine::Trim(text.substr(0, comma)), pair.x) || !parse(engine::Trim(text.substr(comma + 1)), pair.y)) {
        return std::nullopt;
    }
    return pair;
}

// Reads an enum's member by its name or number; none for anything else.
template <class Enum>
std::optional<Enum> ParseMember(std::string_view text) {
    // The count rejects numbers without a member, such as 12 for AnchorPoint, whose last is 8.
    const auto value = engine::ParseEnum<Enum>(text);
    return value && std::ranges::count(engine::EnumValues<Enum>(), *value) > 0 ? value : std::nullopt;
}

glm::vec2 ParseAnchor(const std::string& text) {
    if (const auto point = ParseMember<AnchorPoint>(text)) {
        // The members run in rows of three from the top left, but y grows upwards, hence 2 - row.
        // BottomCenter is 7: column 1 and row 2 give (0.5, 0).
        const int column = static_cast<int>(*point) % 3, row = static_cast<int>(*point) / 3;
        return glm::vec2(column, 2 - row) * 0.5f;
    }
    if (const auto anchor = ParseNumberPair<float>(text)) return *anchor;
    foundation::LogUtils::WarningLog("malformed Vector2 " + text);
    // Malformed text falls back on the centre.
    return glm::vec2(0.5f);
}

}  // namespace

ObjectPositionProvider::ObjectPositionProvider(engine::SceneObject& object) : m_sceneObject(object) {}

void ObjectPositionProvider::ParseParameters(const Parameters& parameters) {
    if (const auto* const anchor = parameters.Find("Anchor")) m_anchor = ParseAnchor(*anchor);
    if (const auto* const policy = parameters.Find("ChildPolicy")) {
        // An unreadable policy becomes Encapsulate, whereas a missing one leaves the default,
        // None.
        m_childPolicy = ParseMember<ChildInclusionPolicy>(*policy).value_or(ChildInclusionPolicy::Encapsulate);
    }
}

RectDefinitions ObjectPositionProvider::GetViewportRects(const engine::Camera& camera) const {
    RectDefinitions rects;
    // The object itself isn't put to CanHandleSceneObject, so the provider's class must suit it
    // from the start.
    GetViewportRectsForObject(*m_sceneObject, camera, rects);
    if (m_childPolicy != ChildInclusionPolicy::None) AddDescendants(*m_sceneObject, camera, rects);
    // This is a fresh definition, so corner fractions set by a subclass give way to the default.
    // Without any rectangles it still returns one, empty and at the origin.
    if (m_childPolicy == ChildInclusionPolicy::Encapsulate) return {{GetBoundingRectangle(rects)}};
    return rects;
}

void ObjectPositionProvider::AddDescendants(const engine::SceneObject& object, const engine::Camera& camera, RectDefinitions& rects) const {
    for (engine::SceneObject* child : object.Children()) {
        if (CanHandleSceneObject(*child)) GetViewportRectsForObject(*child, camera, rects);
        // Goes on below a child that has no rectangle of its own, as its descendants may have one.
        AddDescendants(*child, camera, rects);
    }
}

void ObjectPositionProvider::GetViewportRectsForObject(engine::SceneObject& object, const engine::Camera& camera,
                                                       RectDefinitions& rects) const {
    const glm::vec2 point = foundation::CameraUtils::ViewportPoint(camera, object.Position());
    // A rectangle without size, so for a lone object the anchor makes no difference.
    rects.Add({{point, point}});
}

glm::vec2 ObjectPositionProvider::GetViewportPosition(const engine::Camera& camera) const {
    const engine::Rect bounds = GetBoundingRectangle(GetViewportRects(camera));
    // With bounds from (0.2, 0.4) to (0.6, 0.6), the anchor (0.5, 0) gives (0.4, 0.4).
    return bounds.min + m_anchor * bounds.Size();
}

engine::Rect ObjectPositionProvider::GetBoundingRectangle(const RectDefinitions& rects) {
    // Starts from the first rectangle, as an empty one at the origin would stretch the bounds to
    // (0, 0).
    engine::Rect bounds = rects.empty() ? engine::Rect() : rects.front().Rect;
    for (const RectDefinition& rect : rects) ExpandRectToContainRect(bounds, rect.Rect);
    return bounds;
}

void ObjectPositionProvider::ExpandRectToContainPoint(engine::Rect& rect, glm::vec2 point) {
    rect = {glm::min(rect.min, point), glm::max(rect.max, point)};
}

void ObjectPositionProvider::ExpandRectToContainRect(engine::Rect& rect, const engine::Rect& other) {
    ExpandRectToContainPoint(rect, other.min);
    ExpandRectToContainPoint(rect, other.max);
}

std::optional<glm::ivec2> ObjectPositionProvider::Vector2IntFromString(std::string_view text) {
    const auto pair = ParseNumberPair<int>(text);
    if (!pair) foundation::LogUtils::WarningLog("malformed Vector2Int " + std::string(text));
    return pair;
}

glm::vec2 ObjectPositionProvider::ScreenToViewport(const engine::Camera& camera, glm::vec2 pixel) {
    const engine::Rect view = camera.ViewportInPixels();
    // The view needn't begin at the screen's corner: if it spans 100 to 500, pixel 200 becomes
    // 0.25. Its size is the divisor and must not be zero. ViewportToScreen is the inverse.
    return (pixel - view.min) / view.Size();
}

glm::vec2 ObjectPositionProvider::ViewportToScreen(const engine::Camera& camera, glm::vec2 point) {
    const engine::Rect view = camera.ViewportInPixels();
    return view.min + point * view.Size();
}

}  // namespace tutorial
