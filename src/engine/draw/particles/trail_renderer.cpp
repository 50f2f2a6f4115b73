/*
 * Leaves a fading band behind a moving object. The late update drops points that are too old and
 * sets new ones as the object moves; drawing turns what is left into ribbon points, with width and
 * colour by age, and hands them to AddRibbon. The points stay ordered from oldest to newest, which
 * both steps rely on.
 */
#include "engine/draw/particles/trail_renderer.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "engine/draw/particles/ribbon.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<TrailRenderer> s_trailRenderer;

void TrailRenderer::SetWidth(Curve curve, float multiplier) {
    m_width = std::move(curve);
    m_widthMultiplier = multiplier;
}

List<glm::vec3> TrailRenderer::Positions() const {
    List<glm::vec3> positions;
    for (const Point& point : m_points) positions.Add(point.position);
    return positions;
}

Bounds TrailRenderer::WorldBounds() const {
    const glm::vec3 position = Object().Position();
    // Starting from the object's position gives valid bounds even without points.
    Bounds bounds{position, position};
    for (const Point& point : m_points) bounds.Add(point.position);
    // Half the multiplier is enough of a margin as long as the width curve doesn't exceed 1.
    const glm::vec3 margin(m_widthMultiplier / 2);
    return {bounds.min - margin, bounds.max + margin};
}

Bounds TrailRenderer::LocalBounds() const {
    const Bounds world = WorldBounds();
    return {world.min - Object().Position(), world.max - Object().Position()};
}

void TrailRenderer::OnDisabled() {
    Renderer::OnDisabled();
    Clear();
}

void TrailRenderer::OnLateUpdate() {
    const double now = GetEngine().Time().Now();
    while (!m_points.empty() && now - m_points.front().time > m_lifetime) m_points.pop_front();
    const glm::vec3 position = Object().Position();
    // Old points are dropped before this test, so a trail that has just run empty starts again at
    // once, however little the object has moved.
    const bool hasMoved = m_points.empty() || glm::distance(m_points.back().position, position) >= m_minDistance;
    if (m_isEmitting && hasMoved) m_points.push_back({position, now});
}

void TrailRenderer::Draw(DrawList& list, const Camera& camera) {
    std::vector<RibbonPoint> ribbon;
    const double now = GetEngine().Time().Now();
    const auto add = [&](const glm::vec3& position, float age) {
        ribbon.push_back({position, m_width.Evaluate(age) * m_widthMultiplier, m_colours.Evaluate(age) * MaterialColour()});
    };
    // Age runs from 0 for a new point to about 1 at the end of its life: with a lifetime of 2, a
    // point set 0.5 seconds ago has age 0.25. The floor avoids dividing by a lifetime of 0.
    for (const Point& point : m_points) add(point.position, static_cast<float>(now - point.time) / std::max(m_lifetime, 1e-6f));
    // The trail begins at the object itself, which has moved on since the last point was set.
    if (m_isEmitting && !m_points.empty() && m_points.back().position != Object().Position()) add(Object().Position(), 0);
    // Orthographic sight lines are parallel, so one direction serves all points; the zero vector
    // makes AddRibbon work from the eye's position instead. A resting object with a single point
    // draws nothing, as a band needs two.
    AddRibbon(list, GetDrawing(), SharedMaterial().get(), ribbon, camera.Object().Position(),
              camera.IsOrthographic() ? camera.Object().Forward() : glm::vec3(0));
}

void TrailRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    f("Lifetime", m_lifetime)("MinDistance", m_minDistance)("Emitting", m_isEmitting)("Width", m_width)(
        "WidthMultiplier", m_widthMultiplier)("Colours", m_colours);
}

}  // namespace engine
