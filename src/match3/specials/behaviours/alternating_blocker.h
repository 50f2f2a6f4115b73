#pragma once

#include "match3/core/basics/conditions.h"
#include "match3/core/basics/shared_states.h"
#include "match3/core/entities/entity_lock.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

// A blocker that opens and closes by turns, after each move. While it is closed nothing hurts it.
class AlternatingBlockerBehaviourModule : public EntityBehaviourModule, public ILimboSharedStateOwner, public IEntityLocker {
public:
    AlternatingBlockerBehaviourModule(IEntity& entity, const EntityData* entityData);

    void Initialise() override;
    void NotifyGridPopulated() override;
    void OnSignalValueChanged(bool isInLimbo) override;

    std::string Name() const override { return Entity().ToText(); }
    bool Valid() const override { return Entity().Valid(); }

private:
    void ApplyState();

    bool m_closed;
    AndLogicConditionListBase m_alternatingCondition{true};
    Maybe<EVDAnimation> m_closeAnimationViewDriver;
    Maybe<LimboSharedState> m_limboSharedState;
};

}  // namespace match3
