#pragma once

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <optional>

#include "engine/base/colour.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/rect.h"

namespace engine {

class Graphic;
class Stage;

struct Ray {
    glm::vec3 origin{0};
    glm::vec3 direction{0, 0, 1};

    // Where the ray meets the plane through the point; nowhere when it runs along it or away from it.
    std::optional<glm::vec3> HitPlane(const glm::vec3& point, const glm::vec3& normal) const;
};

// A box along the axes of the world.
struct Bounds {
    glm::vec3 min{0};
    glm::vec3 max{0};

    glm::vec3 Centre() const { return (min + max) * 0.5f; }
    glm::vec3 Size() const { return max - min; }
    void Add(const glm::vec3& point) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    // The box round this one when the matrix has moved it.
    Bounds Moved(const glm::mat4& matrix) const;
};

// What a camera wipes before it draws.
enum class CameraClear { Colour, Depth, Nothing };

// An eye in the world: it looks along its object's z axis, x to its right, y up. Cameras of higher depth draw later.
class Camera : public Component {
public:
    // The enabled camera that was marked as the main one, or else the first.
    static Maybe<Camera> Main(const Stage& stage);

    bool IsOrthographic() const { return m_isOrthographic; }
    void SetOrthographic(bool orthographic) { m_isOrthographic = orthographic; }
    // Half the height of the view in units of the world.
    float OrthographicSize() const { return m_orthographicSize; }
    void SetOrthographicSize(float size) { m_orthographicSize = size; }
    // The angle from the lower to the upper edge of the view, in degrees.
    float FieldOfView() const { return m_fieldOfView; }
    void SetFieldOfView(float degrees) { m_fieldOfView = degrees; }
    float Near() const { return m_near; }
    float Far() const { return m_far; }

    float Depth() const { return m_depth; }
    // The part of the screen that the camera fills, in shares from the lower left corner.
    const Rect& Viewport() const { return m_viewport; }
    // Makes the camera fill this widget in place of a part of the screen; the layers that it sees are hidden from the other cameras.
    void SetTarget(Graphic& widget);
    bool HasTarget() const { return m_hasTarget; }
    Rect ViewportInPixels() const;
    // The view's width divided by its height.
    float Aspect() const;

    void SetClear(CameraClear clear, const Colour& background = {0, 0, 0, 1});
    CameraClear Clear() const { return m_clear; }
    const Colour& Background() const { return m_background; }
    // The layers of scene objects that the camera sees, a bit for each.
    std::uint32_t Layers() const { return m_layers; }
    void SetLayers(std::uint32_t layers) { m_layers = layers; }
    bool Sees(int layer) const { return (m_layers >> layer & 1u) != 0; }

    glm::mat4 View() const;
    glm::mat4 Projection() const;

    // Where a point of the world is seen, in pixels from the lower left corner of the screen; z is the distance along the view.
    glm::vec3 WorldToScreen(const glm::vec3& worldPoint) const;
    glm::vec3 ScreenToWorld(const glm::vec3& screenPoint) const;
    // The point of the world behind a pixel; without a distance it lies on the near plane.
    glm::vec3 ScreenToWorld(glm::vec2 screenPoint) const { return ScreenToWorld(glm::vec3(screenPoint, m_near)); }
    // How many pixels a unit of the world takes at the distance of this point.
    float PixelsPerUnit(const glm::vec3& worldPoint) const;
    Ray ScreenRay(glm::vec2 screenPoint) const;
    // Whether a part of the box may be in view.
    bool IsVisible(const Bounds& bounds) const;

    void Describe(Fields& f) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<Graphic> m_target;
    bool m_hasTarget = false;
    bool m_isMain = false;
    bool m_isOrthographic = false;
    float m_orthographicSize = 5;
    float m_fieldOfView = 60;
    float m_near = 0.3f;
    float m_far = 1000;
    float m_depth = 0;
    Rect m_viewport{{0, 0}, {1, 1}};
    CameraClear m_clear = CameraClear::Colour;
    Colour m_background{0, 0, 0, 1};
    std::uint32_t m_layers = ~0u;
};

}  // namespace engine
