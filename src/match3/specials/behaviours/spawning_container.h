#pragma once

#include "match3/core/basics/conditions.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/core/objectives/objectives.h"
#include "match3/dynamics/damage/damage_acceptor.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/specials/behaviours/spawned_objective_token.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class EVDAnimation;

class SpawningContainerBehaviorExtraProxySO : public ExtraProxySO {
public:
    std::string spawnedEntityType;  // the type of the tokens, and the context of the objective that they serve
    EVDAnimationSpecification baseAnimationViewDriver;
    EVDAnimationSpecification claimAnimationViewDriver;  // played each time the container gives out a token
    EVDAnimationSpecification deactivatingAnimationViewDriver;
    EVDAnimationSpecification deactivatedAnimationViewDriver;
    bool destroyMode = false;       // whether the container is destroyed when it isn't needed any more; otherwise it stays
    int maxSimultaneousDamage = 0;  // the strongest hit that counts, a negative number; any hit without one

    void Describe(engine::Fields& f) override;
};

// A blocker that gives out a token for each hit. The token flies straight to its objective. When enough are on their way
// the container is done.
class SpawningContainerBehaviourModule : public EntityBehaviourModule, public IDamageAcceptor {
public:
    SpawningContainerBehaviourModule(IEntity& entity, const SpawningContainerBehaviorExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    const SpawningContainerBehaviorExtraProxySO& Settings() const { return m_settings; }

    void Initialise() override;
    void Update() override;
    bool TryAcceptDamage(EntityDamageBase& damage) override;

private:
    void SetupDeactivationCondition();
    void SetActivationState(bool isDone);
    void SpawnToken();
    NumberVector2 GetSpawnPosition() const;

    const SpawningContainerBehaviorExtraProxySO& m_settings;
    Maybe<AndLogicConditionListBase> m_deactivationCondition;  // made in the first update
    bool m_hasDeactivated = false;
    bool m_deactivationFinished = false;
    Number m_deactivationTime = 0;  // seconds since the container was deactivated
    Maybe<EVDAnimation> m_claimAnimation;
    Maybe<EVDAnimation> m_deactivatingAnimation;
};

class SpawnedObjectiveTokenBehaviourExtraSO : public ExtraProxySO {
public:
    EVDLayerSpecification layerSpecification;  // where the token is drawn while it flies
    ObjectiveTypeEnum objectiveType = ObjectiveTypeEnum::Collect;

    void Describe(engine::Fields& f) override;
};

// What a blocker gives out: its whole life is the flight to the objective.
class SpawnedObjectiveTokenBehaviourModule : public EntityBehaviourModule {
public:
    SpawnedObjectiveTokenBehaviourModule(IEntity& entity, const SpawnedObjectiveTokenBehaviourExtraSO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    // Whoever makes the token calls this when it is in its place.
    void SetupForCollection();

private:
    const SpawnedObjectiveTokenBehaviourExtraSO& m_settings;
};

}  // namespace match3
