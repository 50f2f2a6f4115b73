#pragma once

#include "match3/core/basics/callback_list.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class EVDAnimation;
class IEntityHealth;
class IGridLocation;

// Lets an entity look different on every other cell.
class CheckerboardEffectBehaviourModule : public EntityBehaviourModule {
public:
    using EntityBehaviourModule::EntityBehaviourModule;
    void NotifyGridPopulated() override;
};

class CoverBehaviourExtraProxySO : public ExtraProxySO {
public:
    EVDAnimationSpecification passThroughAnimation;
    // Of these animations one is played in place of passThroughAnimation, if there are any.
    std::vector<EntityViewAnimation> randomAnimationOptions;

    void Describe(engine::Fields& f) override;
};

// Lies over a cell and moves when pieces pass under it.
class CoverBehaviourModule : public EntityBehaviourModule, public ICallbackListener<IGridLocation&> {
public:
    CoverBehaviourModule(IEntity& entity, const CoverBehaviourExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;
    void NotifyGridPopulated() override;
    void Update() override;
    // Called when the contents of the cover's cell have changed.
    void ReceiveCallback(IGridLocation& location) override;

private:
    void ListenToCell(IEntity& entity);

    const CoverBehaviourExtraProxySO& m_settings;
    Maybe<EVDAnimation> m_passThroughAnimationViewDriver;
    bool m_gridPopulated = false;
    bool m_gridHasSettled = false;  // set when the board first comes to rest; until then it is being filled
};

class PlayRandomAnimationBehaviourExtraProxySO : public ExtraProxySO {
public:
    struct HealthBasedRandomAnimationSpecification {
        int health = 0;  // only a note for who edits the data: the first entry always counts for a health of 1
        std::vector<EntityViewAnimation> randomAnimations;

        void Describe(engine::Fields& f);
    };

    EVDAnimationSpecification animationSpecification;
    std::vector<HealthBasedRandomAnimationSpecification> randomAnimations;
    Number delayBetweenAnimations = 0;  // seconds

    void Describe(engine::Fields& f) override;
};

// Lets an entity move now and then while nothing happens to it.
class PlayRandomAnimationBehaviourModule : public EntityBehaviourModule {
public:
    PlayRandomAnimationBehaviourModule(IEntity& entity, const PlayRandomAnimationBehaviourExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;
    void Update() override;

private:
    void SetupAnimation(IEntity& entity);
    Maybe<EntityViewAnimationInstance> AssignRandomisedAnimation();
    void PlayAnother();
    void OnHealthChanged(const std::vector<IEntityHealth*>& healths);

    const PlayRandomAnimationBehaviourExtraProxySO& m_settings;
    Maybe<EVDAnimation> m_animationViewDriver;
    Number m_elapsedDelay = 0;  // seconds
    Number m_delay = 0;
    bool m_firstAnimationLoop = true;  // the first animation stands at its start until the delay is over
};

class RemoveOnAnimationCompletionBehaviourExtraProxySO : public ExtraProxySO {
public:
    EVDAnimationSpecification lifetimeAnimation;

    void Describe(engine::Fields& f) override;
};

// Lets an entity live as long as one animation.
class RemoveOnAnimationCompletionBehaviourModule : public EntityBehaviourModule {
public:
    RemoveOnAnimationCompletionBehaviourModule(IEntity& entity, const RemoveOnAnimationCompletionBehaviourExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;
    void Update() override;

private:
    const RemoveOnAnimationCompletionBehaviourExtraProxySO& m_settings;
    Maybe<EVDAnimation> m_animationViewDriver;
};

}  // namespace match3
