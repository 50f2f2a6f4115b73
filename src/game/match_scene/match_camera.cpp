#include "game/match_scene/match_camera.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"

namespace match_scene {

static const engine::Registered<MatchGameUIConstrainedCameraSettings> s_constrainedSettings;

void DisplayArea::Describe(engine::Fields& f) { f("Offset", offset)("Size", size); }

void MatchGameUIConstrainedCameraSettings::Describe(engine::Fields& f) {
    f("ConstraintReferenceRect", m_constraintReferenceRect)("ScreenReferenceRect", m_screenReferenceRect);
    f("SharedHudCanvas", m_sharedHudCanvas)("GridSizeReference", m_gridSizeReference)("SmallestGridSize", m_smallestGridSize);
    f("FrameSize", m_frameSize)("CameraYPosition", m_cameraYPosition);
}

void MatchGameUIConstrainedCameraSettings::OnCreated() {
    if (m_sharedHudCanvas) engine::RebuildLayout(*m_sharedHudCanvas);
    UpdateDisplayAreaFromReference();
}

void MatchGameUIConstrainedCameraSettings::UpdateDisplayAreaFromReference() {
    if (!m_constraintReferenceRect || !m_screenReferenceRect) return;
    const engine::Rect screen = m_screenReferenceRect->LocalRect();
    if (screen.Size().x <= 0 || screen.Size().y <= 0) return;
    // The free rectangle may stand within others, such as one that keeps clear of a notch.
    const engine::Rect rect = m_constraintReferenceRect->LocalRect();
    const glm::vec2 centre(m_screenReferenceRect->ToLocal(m_constraintReferenceRect->ToWorld({rect.Centre(), 0})));
    m_area = {(centre - screen.Centre()) / screen.Size(), rect.Size() / screen.Size()};
}

void MatchGameCameraService::SetGrid(engine::Maybe<match3::IGrid> grid) {
    m_grid = grid;
    if (!grid) return;
    glm::ivec2 lowest{grid->Width() - 1, grid->Height() - 1};
    glm::ivec2 highest{0};
    grid->ForEachLocation([&](match3::IGridLocation& location) {
        const glm::ivec2 cell{location.Coordinates().x, location.Coordinates().y};
        lowest = glm::min(lowest, cell);
        highest = glm::max(highest, cell);
    });
    m_gridCentre = glm::vec2(lowest + highest + 1) * 0.5f;
    m_gridSize = glm::vec2(highest - lowest + 1);
}

void MatchGameCameraService::Update() {
    const glm::vec2 screen(m_camera.GetEngine().GetScreen().Size());
    const DisplayArea& area = m_settings.NormalizedDisplayArea();
    if (!m_grid || m_grid->Height() == 0 || screen.x <= 0 || screen.y <= 0 || area.size.x <= 0 || area.size.y <= 0) return;
    const float aspect = screen.y / screen.x;
    const glm::vec2 cells = glm::clamp(m_gridSize, m_settings.SmallestGridSize(), m_settings.GridSizeReference());
    const glm::vec2 reference = (cells + m_settings.FrameSize()) * 0.5f;
    const float size = std::max(aspect * reference.x / area.size.x, reference.y / area.size.y);
    m_camera.SetOrthographicSize(size);
    const glm::vec2 view{2 * size / aspect, 2 * size};
    m_camera.Object().SetPosition(glm::vec3(m_gridCentre - view * area.offset, m_settings.YPosition()));
}

}  // namespace match_scene
