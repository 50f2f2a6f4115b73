#pragma once

#include <deque>

#include "engine/base/curve.h"
#include "engine/base/list.h"
#include "engine/draw/pictures/gradient.h"
#include "engine/draw/renderer.h"

namespace engine {

// The ribbon that a moving object leaves behind in the world, facing the camera.
class TrailRenderer : public Renderer, public ILateUpdated {
public:
    // How many seconds a point of the trail stays.
    float Lifetime() const { return m_lifetime; }
    void SetLifetime(float seconds) { m_lifetime = seconds; }
    bool IsEmitting() const { return m_isEmitting; }
    // How wide the trail is, from the object (0) to its end (1).
    const Curve& WidthCurve() const { return m_width; }
    float WidthMultiplier() const { return m_widthMultiplier; }
    void SetWidth(Curve curve, float multiplier = 1);
    const Gradient& Colours() const { return m_colours; }

    // The trail's points in the world, the oldest first.
    List<glm::vec3> Positions() const;
    void Clear() { m_points.clear(); }
    Bounds WorldBounds() const override;
    // The box round the trail as the object sees it.
    Bounds LocalBounds() const;

    void OnLateUpdate() override;
    void Draw(DrawList& list, const Camera& camera) override;
    void Describe(Fields& f) override;

protected:
    void OnDisabled() override;

private:
    struct Point {
        glm::vec3 position;
        double time;
    };

    float m_lifetime = 0.5f;
    float m_minDistance = 0.1f;
    bool m_isEmitting = true;
    Curve m_width = Curve::Constant(1);
    float m_widthMultiplier = 1;
    Gradient m_colours;
    std::deque<Point> m_points;
};

}  // namespace engine
