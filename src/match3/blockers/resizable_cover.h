#pragma once

#include <memory>

#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_specification.h"
#include "match3/views/pieces/cover_views.h"

namespace match3 {

class EVDAnimation;
class IEntityView;

class ResizableCoverExtraProxySO : public ExtraProxySO {
public:
    EVDAnimationSpecification restingAnimationViewDriver;
    EVDAnimationSpecification removalAnimationViewDriver;  // its duration is for the highest cover
    int maxCoverHeight = 1;
    float animationIntroDuration = 0;  // the part of the removal that takes as long for every height
    float animationStartDelay = 0;     // seconds after the objective is complete
    ResizableCoverParts parts;

    void Describe(engine::Fields& f) override;
};

class ResizableCoverBehaviourExtraProxySO : public ExtraProxySO {
public:
    engine::Shared<const ResizableCoverExtraProxySO> resizableCoverExtra;
    engine::Shared<const ResizableExtraProxySO> resizableExtra;
    std::string placeholderEntityType;  // stands in each covered cell

    void Describe(engine::Fields& f) override;
};

// A rug over a part of the board. Pieces of the kind that its pendant shows fly there when they are collected; when there
// are enough the rug goes.
class ResizableCoverBehaviourModule : public EntityBehaviourModule {
public:
    ResizableCoverBehaviourModule(IEntity& entity, const ResizableCoverBehaviourExtraProxySO& settings);

    void Initialise() override;
    void NotifyGridPopulated() override;
    void Update() override;

private:
    void CreateCover();
    void BuildPicture(Maybe<IEntityView> view);
    void CoverCells();
    NumberVector2 GetObjectiveClaimerLocation() const;
    void OnObjectiveEntityCollected(IEntity& entity);
    void OnObjectiveCompleted(bool completed);
    void PrepareRemovalAnimation();
    void UpdateRemovalAnimation();
    void FinishRemoval();
    void OnChainDestroyed();
    void DestroyCoveringEntities(IEntity& entity);

    const ResizableCoverBehaviourExtraProxySO& m_extraProxy;
    const ResizableCoverExtraProxySO& m_behaviourExtraProxy;
    std::vector<IEntity*> m_coverEntities;
    engine::Ref<IResizableCover> m_resizableCoverMono;
    engine::Ref<IVerletRope> m_objectiveChain;
    Maybe<EVDAnimation> m_animationViewDriver;
    int m_width = 0;
    int m_height = 0;
    Number m_elapsedRemovalDelay = 0;
    bool m_isObjectiveComplete = false;
    bool m_finishedRemoval = false;
};

}  // namespace match3
