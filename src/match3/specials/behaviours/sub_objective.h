#pragma once

#include <functional>

#include "match3/core/entities/extra_proxy.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class EVDAnimation;
class EVDText;
class IObjectiveData;
class TrackedObjective;

class SubObjectiveEntityBehaviorExtraProxySO : public ExtraProxySO {
public:
    std::vector<std::string> objectiveUpdatedMessages;  // to its view, whenever the count changes
    EVDTextSpecification objectiveTextViewDriver;

    void Describe(engine::Fields& f) override;
};

// A blocker that wants pieces of a kind: they fly into it instead of to the counter, and it shows how many are missing.
// The blocker's own behaviour says when that begins.
class SubObjectiveEntityBehaviourModule : public EntityBehaviourModule {
public:
    SubObjectiveEntityBehaviourModule(IEntity& entity, const SubObjectiveEntityBehaviorExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_extraProxy(settings) {}

    struct Host {
        std::function<NumberVector2()> objectiveClaimerPosition;   // where the pieces fly, in the scene
        std::function<void(IEntity&)> onObjectiveEntityCollected;  // at the end of each flight
        std::function<void(bool)> onObjectiveCompleted;            // may be absent
    };
    void SetupObjectiveView(Host host);

    // What the blocker wants; empty before that, and for an entity that wants nothing.
    const std::string& ObjectiveContext() const;

protected:
    Maybe<IObjectiveData> SubObjective() const { return m_subObjectiveData; }

private:
    void OnObjectiveUpdated(int progress);
    void OnObjectiveEntityCollected(IEntity& entity) { m_host.onObjectiveEntityCollected(entity); }
    void OnObjectiveCompleted(bool isCompleted) { m_host.onObjectiveCompleted(isCompleted); }

    const SubObjectiveEntityBehaviorExtraProxySO& m_extraProxy;
    Host m_host;
    Maybe<IObjectiveData> m_subObjectiveData;
    Maybe<EVDText> m_textViewDriver;
};

class SubObjectiveStaticBlockerBehaviourExtraProxySO : public SubObjectiveEntityBehaviorExtraProxySO {
public:
    EVDAnimationSpecification progressAnimationSpecification;  // from empty to full
    EVDAnimationSpecification inactiveAnimationSpecification;
    EntityViewAnimation activatingAnimationSpecification;
    std::vector<EntityViewAnimation> invalidTapAnimations;  // by the number of pieces that it has

    void Describe(engine::Fields& f) override;
};

// A blocker that fills up with each piece and is then collected itself. Of those that want the same only the first one is active.
class SubObjectiveStaticBlockerBehaviourModule : public SubObjectiveEntityBehaviourModule {
public:
    SubObjectiveStaticBlockerBehaviourModule(IEntity& entity, const SubObjectiveStaticBlockerBehaviourExtraProxySO& settings)
        : SubObjectiveEntityBehaviourModule(entity, settings), m_settings(settings) {}

    void Initialise() override;
    void NotifyGridPopulated() override;
    void Update() override;

private:
    void Init(IEntity& entity);
    void WaitFor(TrackedObjective& objective);
    void OnCurrentObjectiveCompleted(bool isCompleted);
    void PlayActivationAnimation();
    NumberVector2 GetObjectiveClaimerLocation() const;
    void PlayInvalidTapAnimation();
    void UpdateProgress();

    const SubObjectiveStaticBlockerBehaviourExtraProxySO& m_settings;
    Maybe<EVDAnimation> m_progressAnimationViewDriver;
    Maybe<EVDAnimation> m_inactiveAnimationViewDriver;
    int m_piecesCollected = 0;
    Maybe<TrackedObjective> m_currentTopObjective;  // whose turn it is
    bool m_activating = false;
};

}  // namespace match3
