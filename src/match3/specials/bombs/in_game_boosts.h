#pragma once

#include "match3/specials/pieces/special_fsm.h"

namespace match3 {

class ApplyDamageAcrossBoardBehaviourModule;
class InGameBoostExtraProxySO;

// Base of the tools that the player buys and uses during a level. They float above the board and run by themselves, each state as long as
// its animation.
class EntityInGameBoostFSM : public EntitySpecialFSM {
public:
    EntityInGameBoostFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification);

protected:
    Result UpdateSpawning() override;
    void EnterIdle() override;
    Result UpdateIdle() override;
    void EnterActivating() override;
    Result UpdateActivating() override;
    void EnterActivated() override;
    Result UpdateActivated() override;

    // Puts the boost where it stands, before it is seen.
    virtual void TakePlace() {}
    // Called just before the boost is destroyed.
    virtual void OnCompleted() {}
    const InGameBoostExtraProxySO* ExtraProxy() const { return m_extraProxy; }

private:
    void FlipTowardsBoardCentre();

    const InGameBoostExtraProxySO* m_extraProxy;  // null when the boost has no settings of this kind
};

// The boost that hits one cell.
class EntityInGameBoostSingleHitFSM : public EntityInGameBoostFSM {
public:
    using EntityInGameBoostFSM::EntityInGameBoostFSM;

private:
    void TakePlace() override;
    void EnterActivating() override;
};

// The boost that sweeps over a row or a column, as its behaviour says.
class EntityInGameBoostLineHitFSM : public EntityInGameBoostFSM {
public:
    using EntityInGameBoostFSM::EntityInGameBoostFSM;

private:
    void TakePlace() override;
    Result UpdateActivating() override;
    Maybe<ApplyDamageAcrossBoardBehaviourModule> Sweep() const;
};

// The boost that shuffles the board. The player waits for it.
class EntityInGameBoostShuffleFSM : public EntityInGameBoostFSM {
public:
    using EntityInGameBoostFSM::EntityInGameBoostFSM;

private:
    void TakePlace() override { LockGridInput(); }
    void EnterActivating() override;
    void OnCompleted() override { ReleaseGridInput(); }
};

}  // namespace match3
