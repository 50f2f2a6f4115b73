#pragma once

#include <glm/common.hpp>
#include <glm/vec2.hpp>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/framework/services/service.h"

namespace engine {
class Camera;
}
namespace match3 {
class IGrid;
}

namespace match_scene {

// A part of the screen in shares of its size.
struct DisplayArea {
    glm::vec2 offset{0};  // from the screen's centre to the part's
    glm::vec2 size{1};

    void Describe(engine::Fields& f);
};

class IMatchGameCameraSettings {
public:
    virtual ~IMatchGameCameraSettings() = default;
    virtual const DisplayArea& NormalizedDisplayArea() const = 0;
    // The columns and rows that must fit into the area.
    virtual glm::vec2 GridSizeReference() const = 0;
    // A board with fewer columns and rows than the reference is shown larger, but never larger than a grid of this size.
    virtual glm::vec2 SmallestGridSize() const { return GridSizeReference(); }
    // The space that the board's frame takes round the grid, in cells: left and right together, above and below together.
    virtual glm::vec2 FrameSize() const { return {0, 0}; }
    virtual float YPosition() const = 0;  // the camera's z
};

// Fixed settings, for scenes without a HUD that says where there is room.
class MatchGameCameraSettings : public IMatchGameCameraSettings {
public:
    explicit MatchGameCameraSettings(DisplayArea area, glm::vec2 gridSizeReference = {9, 11}, float yPosition = -20)
        : m_area(area), m_gridSizeReference(gridSizeReference), m_yPosition(yPosition) {}

    const DisplayArea& NormalizedDisplayArea() const override { return m_area; }
    glm::vec2 GridSizeReference() const override { return m_gridSizeReference; }
    float YPosition() const override { return m_yPosition; }

private:
    DisplayArea m_area;
    glm::vec2 m_gridSizeReference;
    float m_yPosition;
};

// Lets the board fill what the HUD leaves free: a rectangle of the HUD, measured when the frame's layout is done.
class MatchGameUIConstrainedCameraSettings : public engine::Component, public IMatchGameCameraSettings, public engine::ILateUpdated {
public:
    int OrderNumber() const override { return 1000; }

    const DisplayArea& NormalizedDisplayArea() const override { return m_area; }
    glm::vec2 GridSizeReference() const override { return m_gridSizeReference; }
    glm::vec2 SmallestGridSize() const override { return glm::min(m_smallestGridSize, m_gridSizeReference); }
    glm::vec2 FrameSize() const override { return m_frameSize; }
    float YPosition() const override { return m_cameraYPosition; }

    void UpdateDisplayAreaFromReference();
    void OnLateUpdate() override { UpdateDisplayAreaFromReference(); }

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    DisplayArea m_area{{0, 0}, {0.001f, 0.001f}};
    engine::Ref<engine::SceneObject> m_constraintReferenceRect;
    engine::Ref<engine::SceneObject> m_screenReferenceRect;
    engine::Ref<engine::SceneObject> m_sharedHudCanvas;
    glm::vec2 m_gridSizeReference{9, 11};
    glm::vec2 m_smallestGridSize{9, 11};
    glm::vec2 m_frameSize{0, 0};
    float m_cameraYPosition = -20;
};

// Shows the whole board within the free part of the screen. A cell is a unit of the world, the first one at its origin.
class MatchGameCameraService : public framework::IService, public framework::IUpdateSubscriber {
public:
    MatchGameCameraService(engine::Camera& camera, const IMatchGameCameraSettings& settings) : m_camera(camera), m_settings(settings) {}

    // Centres the camera on the cells that the grid has now.
    void SetGrid(engine::Maybe<match3::IGrid> grid);
    void Update() override;

private:
    engine::Camera& m_camera;
    const IMatchGameCameraSettings& m_settings;
    engine::Maybe<match3::IGrid> m_grid;
    glm::vec2 m_gridCentre{0};
    glm::vec2 m_gridSize{0};
};

}  // namespace match_scene
