#pragma once

#include <glm/vec2.hpp>
#include <optional>
#include <string_view>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/rect.h"
#include "kit/foundation/utils/request_utils.h"

namespace engine {
class Camera;
class SceneObject;
}  // namespace engine

namespace tutorial {

// A rectangle in shares of the view, from its lower left corner.
struct RectDefinition {
    static constexpr float DefaultCornerFraction = 0.02f;

    engine::Rect Rect;
    bool Mask = false;                             // the rectangle is darkened, and not a hole
    float CornerFraction = DefaultCornerFraction;  // of the screen's height

    // The size of a corner that is square on the screen.
    glm::vec2 CornerSize(glm::vec2 screenSize) const { return {CornerFraction * screenSize.y / screenSize.x, CornerFraction}; }
};

using RectDefinitions = engine::List<RectDefinition>;

enum class AnchorPoint { TopLeft, TopCenter, TopRight, MidLeft, MidCenter, MidRight, BottomLeft, BottomCenter, BottomRight };

// Which objects count: the object alone; with each of its descendants; or one rectangle round them all.
enum class ChildInclusionPolicy { None, All, Encapsulate };

// Tells where an object is seen, anew at each call. This class knows only an object's position; its subclasses know the sizes of their
// kinds.
class ObjectPositionProvider {
public:
    using Parameters = foundation::RequestInfo::Dictionary;

    explicit ObjectPositionProvider(engine::SceneObject& object);
    virtual ~ObjectPositionProvider() = default;

    void ParseRequest(const foundation::RequestInfo& request) { ParseParameters(request.Parameters.value_or(Parameters())); }
    glm::vec2 Anchor() const { return m_anchor; }
    ChildInclusionPolicy ChildPolicy() const { return m_childPolicy; }

    RectDefinitions GetViewportRects(const engine::Camera& camera) const;
    // The anchor's point in the rectangle round all that GetViewportRects returns.
    glm::vec2 GetViewportPosition(const engine::Camera& camera) const;

    // The smallest rectangle round all of `rects`; without any, an empty one at the origin.
    static engine::Rect GetBoundingRectangle(const RectDefinitions& rects);
    static void ExpandRectToContainPoint(engine::Rect& rect, glm::vec2 point);
    static void ExpandRectToContainRect(engine::Rect& rect, const engine::Rect& other);
    // Reads "3,4". Anything else gives a warning.
    static std::optional<glm::ivec2> Vector2IntFromString(std::string_view text);

    static glm::vec2 ScreenToViewport(const engine::Camera& camera, glm::vec2 pixel);
    static glm::vec2 ViewportToScreen(const engine::Camera& camera, glm::vec2 point);

protected:
    virtual void ParseParameters(const Parameters& parameters);
    virtual void GetViewportRectsForObject(engine::SceneObject& object, const engine::Camera& camera, RectDefinitions& rects) const;
    // Whether a descendant has a rectangle of its own.
    virtual bool CanHandleSceneObject(const engine::SceneObject&) const { return true; }

private:
    void AddDescendants(const engine::SceneObject& object, const engine::Camera& camera, RectDefinitions& rects) const;

    const engine::Ref<engine::SceneObject> m_sceneObject;
    glm::vec2 m_anchor{0.5f};
    ChildInclusionPolicy m_childPolicy = ChildInclusionPolicy::None;
};

}  // namespace tutorial
