#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/views/pieces/verlet_rope.h"

namespace engine {
class Template;
}
namespace presentation {
class AnimationFSMMono;
}

namespace match3 {

class EntityViewMono;
class PFXManager;

using ViewTemplate = engine::Shared<engine::Template>;

// The nine pieces of which covers of any size are made.
class ResizableExtraProxySO : public ExtraProxySO {
public:
    ViewTemplate topRowSegmentLeftCorner, topRowSegmentMiddle, topRowSegmentRightCorner;
    ViewTemplate leftEdgeSegment, centreSegment, rightEdgeSegment;
    ViewTemplate bottomRowSegmentLeftCorner, bottomRowSegmentMiddle, bottomRowSegmentRightCorner;

    void Describe(engine::Fields& f) override;
};

// The body of a cover. A component of the cover's view; its module finds it and says how large it is.
class IResizable {
public:
    using Rows = std::vector<std::vector<engine::SceneObject*>>;  // the cover's parts, row by row from the bottom

    virtual ~IResizable() = default;
    virtual void CreateResizableView(const ResizableExtraProxySO& settings, int width, int height) = 0;
    virtual const Rows& ResizableViewSegments() const = 0;
};

class ResizableViewMono : public engine::Component, public IResizable {
public:
    void CreateResizableView(const ResizableExtraProxySO& settings, int width, int height) override;
    const Rows& ResizableViewSegments() const override { return m_resizableViewSegments; }

    void Describe(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::SceneObject>> m_rowParents;  // the rows' parents, from the bottom up
    glm::vec3 m_bottomRowSegmentOffset{0}, m_middleRowSegmentOffset{0}, m_topRowSegmentOffset{0};
    glm::vec3 m_leftColumnSegmentOffset{0}, m_rightColumnSegmentOffset{0};

    Rows m_resizableViewSegments;
};

// What a cover that goes as a whole is decorated with.
struct ResizableCoverParts {
    ViewTemplate topOverlaySegmentLeft, topOverlaySegmentMiddle, topOverlaySegmentRight;
    ViewTemplate leftTassle, rightTassle;
    ViewTemplate leftRopeSegment, rightRopeSegment;
    ViewTemplate objectiveChain;  // the chain's template, which has a component that is an IVerletRope
    ViewTemplate objectiveCordSegment;
    engine::OrderedMap<std::string, ViewTemplate> objectivePrefabs;  // the pendant for each objective

    void Describe(engine::Fields& f);
};

class IResizableCover {
public:
    virtual ~IResizableCover() = default;
    virtual void CreateResizableCover(const ResizableCoverParts& parts, int width, int height) = 0;
    // Hangs a chain above the middle of the cover. Call it when the cover is there.
    virtual IVerletRope& CreateObjectiveChain(const ResizableCoverParts& parts, const std::string& objectiveContext) = 0;
    virtual void FinishRemovalAnimation() = 0;
};

class ResizableCoverViewMono : public engine::Component, public IResizableCover {
public:
    void CreateResizableCover(const ResizableCoverParts& parts, int width, int height) override;
    IVerletRope& CreateObjectiveChain(const ResizableCoverParts& parts, const std::string& objectiveContext) override;
    void FinishRemovalAnimation() override;

    void Describe(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::SceneObject>> m_sideRopeParents;  // the parents of the side ropes' segments, by row
    engine::Ref<engine::SceneObject> m_topRowParent;
    engine::Ref<engine::SceneObject> m_tasslesParent;
    ViewTemplate m_removalVFX;
    ViewTemplate m_tassleVFX;
    engine::Ref<engine::SceneObject> m_count;  // tells under the pendant how many pieces are missing

    int m_width = 0;
    int m_height = 0;
    std::vector<engine::Ref<engine::SceneObject>> m_topRowSegments;
    std::vector<engine::Ref<engine::SceneObject>> m_tassles;
};

// The roll along the edge at which a cover shortens.
struct ShorteningCoverParts {
    ViewTemplate topOverlayLeftSegment, topOverlayMiddleSegment, topOverlayRightSegment;

    void Describe(engine::Fields& f);
};

class IShorteningCover {
public:
    virtual ~IShorteningCover() = default;
    virtual void CreateShorteningCover(const ShorteningCoverParts& parts, int width, int height, Direction direction,
                                       const IResizable::Rows& resizableSegments) = 0;
    virtual void OnShortenCover() = 0;
    virtual void OnStopShorteningCover() = 0;
    virtual void OnInvalidTapTriggered() = 0;
    virtual void PlayRemovalAnimation() = 0;
    virtual void DestroyCover() = 0;
};

class ShorteningCoverViewMono : public engine::Component, public IShorteningCover {
public:
    void CreateShorteningCover(const ShorteningCoverParts& parts, int width, int height, Direction direction,
                               const IResizable::Rows& resizableSegments) override;
    void OnShortenCover() override { SendOverlayTo(m_rollingAnimationState); }
    void OnStopShorteningCover() override;
    void OnInvalidTapTriggered() override;
    void PlayRemovalAnimation() override;
    void DestroyCover() override;

    void Describe(engine::Fields& f) override;

private:
    bool IsSideways() const { return m_direction == Direction::Left || m_direction == Direction::Right; }
    void CreateOverlay(const ShorteningCoverParts& parts);
    void SendOverlayTo(const std::string& state);

    engine::Ref<engine::SceneObject> m_overlayParent;
    engine::Ref<EntityViewMono> m_entityViewMono;
    glm::vec3 m_topRemovePositionOffset{0}, m_bottomRemovePositionOffset{0};
    glm::vec3 m_leftRemovePositionOffset{0}, m_rightRemovePositionOffset{0};
    glm::vec3 m_leftOverlaySegmentOffset{0}, m_rightOverlaySegmentOffset{0};
    glm::vec3 m_verticalRugRotation{0};  // degrees
    std::string m_rollingAnimationState;
    std::string m_removeUpAnimationState, m_removeDownAnimationState;
    std::string m_idleVerticalAnimationState, m_idleHorizontalAnimationState;
    std::string m_defaultViewAnimationState, m_alternateViewAnimationState;
    std::string m_invalidTapHorizontalAnimationState, m_invalidTapVerticalAnimationState;

    int m_width = 0;
    int m_height = 0;
    Direction m_direction{};
    std::vector<engine::Ref<presentation::AnimationFSMMono>> m_bodyAnimations;
    std::vector<engine::Ref<presentation::AnimationFSMMono>> m_overlayAnimations;
};

// A part of the roll at a cover's edge: its clips make effects at its place.
class ShorteningCoverOverlayViewMono : public engine::Component {
public:
    void Setup(Maybe<EntityViewMono> entityViewMono);
    void InvokePFX(const engine::OperationCall& event);

    void Describe(engine::Fields& f) override;

private:
    Maybe<PFXManager> m_pfxManager;
};

}  // namespace match3
