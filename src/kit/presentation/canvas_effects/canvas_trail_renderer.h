#pragma once

#include <glm/vec3.hpp>
#include <memory>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Mesh;
class MeshGraphic;
class TrailRenderer;
}  // namespace engine

namespace presentation {

// Draws the trail of something that moves over the canvas as a part of the canvas, in the order of its widgets. The trail
// itself lies in the world, where no camera looks.
class CanvasTrailRenderer : public engine::Component, public engine::ILateUpdated {
public:
    // This component is updated after the trail and after whatever moves the widget.
    int OrderNumber() const override { return 1000; }

    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    struct RecordedTrailPosition {
        glm::vec3 position;
        double timeStamp;  // when this point of the trail was first seen
    };

    void FillMesh();
    void RecordPositions();

    engine::Ref<engine::MeshGraphic> m_canvasRenderer;  // the own object's one when the template names none
    engine::Ref<engine::TrailRenderer> m_trailRenderer;
    int m_refreshFrequencyInFrames = 1;

    std::vector<RecordedTrailPosition> m_positions;  // the oldest first
    std::vector<glm::vec3> m_visiblePositions;
    std::shared_ptr<engine::Mesh> m_myMesh;
};

}  // namespace presentation
