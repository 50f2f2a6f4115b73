#pragma once

#include "match3/core/basics/numbers.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

class DestructionSpreadEffectBehaviourExtraProxySO : public ExtraProxySO {
public:
    Number spreadSpeed = 0;  // cells a second; at 0 the destruction doesn't spread

    void Describe(engine::Fields& f) override;
};

// Spreads destruction through a group: when one of it is destroyed its neighbours follow, and theirs after them.
class DestructionSpreadEffectBehaviourModule : public EntityBehaviourModule {
public:
    DestructionSpreadEffectBehaviourModule(IEntity& entity, const DestructionSpreadEffectBehaviourExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;
    void Update() override;

private:
    enum class SpreadEffectStateEnum { Alive, CountdownToDestruction, Destroyed };

    void SetDelayedDestruction();
    void OnHealthDepleted(IEntity& entity);
    bool IsOfSameGroup(const IEntity& other) const;

    const DestructionSpreadEffectBehaviourExtraProxySO& m_settings;
    SpreadEffectStateEnum m_state = SpreadEffectStateEnum::Alive;
    Number m_remainingTimeUntilDestruction = 0;  // seconds
};

}  // namespace match3
