/*
 * Holds the settings and the module for a piece that is destroyed or collected when the grid's
 * edge supports it. Initialise prepares the availability condition, and Update polls for the edge
 * and runs the animation before Finish.
 */
#pragma once

#include "match3/core/basics/conditions.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/core/objectives/objectives.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class EVDAnimation;

class DestroyOrCollectWhenReachGridEdgeBehaviourExtraSO : public ExtraProxySO {
public:
    std::vector<std::string> inhibitingModifiers;
    // Finish handles Destroy and Collect; Create logs an error and leaves the piece in place.
    ObjectiveTypeEnum objectiveType = ObjectiveTypeEnum::Collect;
    EVDAnimationSpecification reachedGridEdgeAnimationSpecification;

    void Describe(engine::Fields& f) override;
};

// A piece that the player brings down to the board's edge.
class DestroyOrCollectWhenReachGridEdgeBehaviourModule : public EntityBehaviourModule {
public:
    DestroyOrCollectWhenReachGridEdgeBehaviourModule(IEntity& entity, const DestroyOrCollectWhenReachGridEdgeBehaviourExtraSO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;
    void Update() override;

private:
    bool RestsOnEdge() const;
    void Finish();

    // Kept by reference, so the settings must outlive the module.
    const DestroyOrCollectWhenReachGridEdgeBehaviourExtraSO& m_settings;
    // While this is false, RestsOnEdge fails and the ending can't begin.
    AndLogicConditionListBase m_availabilityCondition{true};
    Maybe<EVDAnimation> m_gridEdgeReachedAnimationViewDriver;  // made once the piece rests on the edge
};

}  // namespace match3
