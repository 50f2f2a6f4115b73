#pragma once

#include "match3/views/pieces/shortening_view.h"

namespace match3 {

// The piece at the end of a line from which its tokens come: one for each lost segment, and then the whole blocker goes.
class LineBlockerBaseBehaviourModule : public EntityBehaviourModule {
public:
    LineBlockerBaseBehaviourModule(IEntity& entity, const LineBlockerBaseBehaviorExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_extraProxy(settings) {}

    void Initialise() override;
    void Update() override;
    void PlayInvalidTapAnimation();

private:
    void SetupBaseAnimation(IEntity& entity);
    void UpdateVisualProgress(int newLength, NumberVector2 position);
    void OnInvalidTapTriggered();
    void PlayQueuedAnimations();
    void RestartAnimation();
    void SpawnObjectiveEntity();
    void Destroy();
    void ReportActivity() { Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None); }

    const LineBlockerBaseBehaviorExtraProxySO& m_extraProxy;
    Maybe<ShorteningEntityBehaviourModule> m_parentBehaviourModule;
    Maybe<EVDAnimation> m_animationViewDriver;
    Maybe<EVDAnimation> m_removalAnimationViewDriver;
    Number m_animationDelay = 0;  // seconds
    int m_numObjectiveEntitiesToSpawn = 0;
    bool m_shouldSpawnEntityOnDelay = true;  // the present animation has not given out its token yet
    bool m_removeOnAnimationCompletion = false;
};

// The picture of the line, without the piece at its end.
class LineBlockerLineBehaviourModule : public ShorteningViewBehaviourModule {
public:
    LineBlockerLineBehaviourModule(IEntity& entity, const LineBlockerLineBehaviorExtraProxySO& settings);

    void Initialise() override;
    void PlayInvalidTapAnimation();

protected:
    void UpdateShorteningLength(int newLength, NumberVector2 position) override;
    void OnFinishedAnimatingShortening() override;

private:
    void SetupAnimation(IEntity& entity);

    const LineBlockerLineBehaviorExtraProxySO& m_extraProxy;
    Maybe<ShorteningEntityBehaviourModule> m_parentBehaviourModule;
    std::string m_directionalShorteningVFX;
};

}  // namespace match3
