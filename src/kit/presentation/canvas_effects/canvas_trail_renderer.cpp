#include "kit/presentation/canvas_effects/canvas_trail_renderer.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/mesh_graphic.h"
#include "engine/draw/particles/trail_renderer.h"
#include "engine/scene/scene_object.h"

namespace presentation {

static const engine::Registered<CanvasTrailRenderer> s_canvasTrail;

void CanvasTrailRenderer::Describe(engine::Fields& f) {
    f("CanvasRenderer", m_canvasRenderer)("TrailRenderer", m_trailRenderer)("RefreshFrequencyInFrames", m_refreshFrequencyInFrames);
}

void CanvasTrailRenderer::OnCreated() {
    if (!m_canvasRenderer) m_canvasRenderer = *Object().Find<engine::MeshGraphic>();
    m_canvasRenderer->SetMaterial(m_trailRenderer->SharedMaterial());
    m_myMesh = std::make_shared<engine::Mesh>();
}

void CanvasTrailRenderer::OnDisabled() {
    m_positions.clear();
    m_myMesh->Clear();
    if (m_canvasRenderer) m_canvasRenderer->SetMesh(nullptr);
}

void CanvasTrailRenderer::OnLateUpdate() {
    if (!m_trailRenderer || !m_canvasRenderer) return;
    if (m_refreshFrequencyInFrames > 0 && GetEngine().Time().Frame() % m_refreshFrequencyInFrames == 0) RecordPositions();
    FillMesh();
    m_canvasRenderer->SetMesh(m_myMesh);
}

void CanvasTrailRenderer::FillMesh() {
    const engine::TrailRenderer& trail = *m_trailRenderer;
    const double now = GetEngine().Time().Now();
    m_visiblePositions.clear();
    for (const RecordedTrailPosition& recorded : m_positions) {
        if (now - recorded.timeStamp < trail.Lifetime()) m_visiblePositions.push_back(recorded.position);
    }
    m_myMesh->Clear();
    const int count = static_cast<int>(m_visiblePositions.size());
    if (count < 3) return;

    const engine::SceneObject& drawn = m_canvasRenderer->Object();
    for (int i = 0; i < count; ++i) {
        const auto at = [&](int index) { return m_visiblePositions[static_cast<std::size_t>(std::clamp(index, 0, count - 1))]; };
        const float share = static_cast<float>(i) / static_cast<float>(count);
        const glm::vec3 way = at(i + 1) - at(i - 1);
        const float length = std::hypot(way.x, way.y);
        const float halfWidth = trail.WidthMultiplier() * trail.WidthCurve().Evaluate(1 - share);
        const glm::vec3 across = length > 0 ? glm::vec3(way.y, -way.x, 0) * (halfWidth / length) : glm::vec3(halfWidth, 0, 0);
        m_myMesh->vertices.Add(drawn.ToLocal(at(i) - across));
        m_myMesh->vertices.Add(drawn.ToLocal(at(i) + across));
        m_myMesh->uvs.Add({share, 0});
        m_myMesh->uvs.Add({share, 1});
        m_myMesh->colours.insert(m_myMesh->colours.end(), 2, trail.Colours().Evaluate(1 - share));
        if (i == 0) continue;
        const int first = 2 * (i - 1);
        for (const int corner : {0, 2, 1, 1, 2, 3}) m_myMesh->triangles.Add(first + corner);
    }
}

// Takes over the trail's points, and the time at which each was first seen. The trail adds new points at its end only, so one walk
// finds the known ones.
void CanvasTrailRenderer::RecordPositions() {
    std::vector<RecordedTrailPosition> current;
    auto known = m_positions.cbegin();
    for (const glm::vec3& position : m_trailRenderer->Positions()) {
        while (known != m_positions.cend() && known->position != position) ++known;
        const bool isKnown = known != m_positions.cend();
        current.push_back({position, isKnown ? known->timeStamp : GetEngine().Time().Now()});
    }
    m_positions = std::move(current);
}

}  // namespace presentation
