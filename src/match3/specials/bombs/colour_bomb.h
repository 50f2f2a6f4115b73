#pragma once

#include <functional>

#include "engine/base/ordered.h"
#include "match3/dynamics/matching/match_color.h"
#include "match3/specials/pieces/special_fsm.h"

namespace match3 {

class ColourBombExtraProxySO;
class EntityColourTracker;
class IEntityLifecycleModule;
class ITargetEntityHandler;

// Removes all pieces of one colour: that of the piece it was swapped with, or else the most frequent one. A beam flies to
// each, one after the other, and then they end together.
class EntitySpecialColourBombFSM : public EntitySpecialFSM {
public:
    EntitySpecialColourBombFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                               DestroyMergingEntities destroyMergingEntities);

    // Whether the piece was taken by this bomb, also when that is over.
    bool IsAcquiredAsTarget(IEntity& entity) const { return m_acquiredTargets.Contains(&entity); }

protected:
    void EnterActivating() override;
    Result UpdateActivating() override;
    void ExitActivating() override;

    // Makes the callback for the moment in which the beam has reached the piece.
    virtual std::function<void()> CreateTargetCallback(IEntity& target);
    virtual void AddLifecycleEndFlags(IEntityLifecycleModule& lifecycle);
    // Hits a piece that the bomb has taken. A second call for the same piece does nothing.
    void HandleTargetedEntityDestruction(IEntity& target);

private:
    enum class Stage { Triggering, Acquiring, Finalising };

    MatchColorEnum ChooseTargetColour() const;
    void TryLockTargetColour();
    Result UpdateAcquiring();
    bool IsPotentialTarget(const IEntity& entity) const;
    void TryAcquireTarget();
    bool AreAllTargetsAcquired() const;
    bool IsHeldByColourBomb(IEntity& entity) const;
    void DestroyAcquiredTargets();
    void ApplyAdjacentDamage(const std::vector<IEntity*>& destroyed);
    void PlayAnimationOnTarget(IEntity& target);

    const ColourBombExtraProxySO& m_settings;
    Stage m_stage = Stage::Triggering;
    Number m_stageTimer = 0;  // seconds
    MatchColorEnum m_targetColour = MatchColorEnum::Wildcard;
    Maybe<EntityColourTracker> m_entityColourTracker;
    bool m_hasLockedColour = false;
    Maybe<ITargetEntityHandler> m_targetHandler;
    engine::OrderedSet<IEntity*> m_acquiredTargets;
    engine::OrderedSet<IEntity*> m_hitTargets;
};

}  // namespace match3
