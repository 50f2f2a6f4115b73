#pragma once

#include "match3/core/entities/extra_proxy.h"
#include "match3/core/entities/movement_curves.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/damage/damage.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

class ApplyDamageAcrossBoardBehaviorExtraProxySO : public ExtraProxySO {
public:
    engine::Curve speedCurve;  // the sweep's speed at each progress, in progress a second
    Direction travelDirection = Direction::Right;
    float travelStartPoint = 0;  // along the direction's axis, in cells
    float travelEndPoint = 0;
    bool createPlaceholderEntitiesOnDamagedLocations = false;

    void Describe(engine::Fields& f) override;
};

// Sweeps along a row or a column and hits every cell once. The sweep moves only when its boost tells it to.
class ApplyDamageAcrossBoardBehaviourModule : public EntityBehaviourModule, public IEntityDamageSource {
public:
    ApplyDamageAcrossBoardBehaviourModule(IEntity& entity, const ApplyDamageAcrossBoardBehaviorExtraProxySO& settings);

    void PositionAtStartPoint();
    // Sweeps one frame further; false when it has reached the end.
    bool TryTravelTowardsBoardEnd();

    IEntity& Entity() const override { return EntityBehaviourModule::Entity(); }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return {}; }

private:
    float EndPoint() const;
    void UpdatePosition(Number positionAlongAxis);
    void DamageCellsUpTo(GridCoordinates current);
    void DamageLocation(GridCoordinates cell);
    void DestroyPlaceholders();

    const ApplyDamageAcrossBoardBehaviorExtraProxySO& m_settings;
    SpeedCurveLineTraversal m_traversal;
    EntityDamage m_damageToApply;
    GridCoordinates m_lastVisitedCoordinates;
    bool m_travelCompleted = false;
    std::vector<IEntity*> m_placeholderEntities;
};

}  // namespace match3
