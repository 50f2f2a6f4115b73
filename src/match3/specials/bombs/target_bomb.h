#pragma once

#include "match3/specials/pieces/special_fsm.h"

namespace match3 {

class DoubleTargetBombExtraProxySO;

// Whether projectiles fly to the middle of a larger entity or to its first cell.
enum class TargetBombAim { EntityPosition, EntityCentre };

// Sends out projectiles that look for their own targets. One that was combined with another special carries that one
// along.
class EntitySpecialTargetBombFSM : public EntitySpecialFSM {
public:
    EntitySpecialTargetBombFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                               DestroyMergingEntities destroyMergingEntities, TargetBombAim aim);

private:
    void EnterActivating() override;
    Result UpdateActivating() override;
    void EnterActivated() override;
    Result UpdateActivated() override;

    void SpawnProjectiles();
    void SpawnProjectile(NumberVector2 spawnOffset, bool sendSpawnMessages);
    // The merged special that is not the target bomb; none for a plain one.
    Maybe<IEntity> GetPassengerEntity() const;

    TargetBombAim m_aim;
    const DoubleTargetBombExtraProxySO* m_doubleTargetBombExtra;  // null unless this is a double target bomb
    bool m_hasSpawnedProjectile = false;
};

}  // namespace match3
