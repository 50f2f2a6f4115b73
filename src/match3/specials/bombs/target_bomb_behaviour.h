#pragma once

#include "match3/specials/behaviours/travel_settings.h"
#include "match3/specials/behaviours/travelling.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

class IAttachingSpecialComboHandler;

class TargetBombBehaviourExtraProxySO : public TravellingBehaviourExtra {};

// The projectile of a target bomb: flies to what serves the level's objectives best, or else to anything, and hits it
// there. A special that it carries is dropped on the target instead and goes off.
class TargetBombBehaviourModule : public TravellingBehaviourModule {
public:
    using TravellingBehaviourModule::TravellingBehaviourModule;

    struct Launch {
        IEntity& spawningEntity;  // the bomb that sends the projectile off
        Maybe<IEntity> passenger;
        bool targetEntityCentre = false;
        NumberVector2 spawnOffset{};
        bool sendSpawnMessages = false;
    };
    // Sends the projectile off when the bomb has put it on the board. Without a target it vanishes.
    void Init(const Launch& launch);

protected:
    bool TryRedirect() override { return TryLocateTarget(); }
    void HitTarget() override;

private:
    bool TryLocateTarget();
    Maybe<IEntity> GetTarget() const;
    Maybe<IEntity> GetNonObjectiveTarget();
    EntityViewAnimation TravelAnimation(const TravelSettings& settings) const;
    void TakePassenger();
    void DropPassenger(IEntity& target);

    TravelSettings m_travelSettings;  // a copy: the bomb that launches this one ends, with its view, before the flight does
    Maybe<IEntity> m_spawningEntity;
    Maybe<IEntity> m_passengerEntity;
    Maybe<IAttachingSpecialComboHandler> m_comboHandler;
    Maybe<EVDAnimation> m_passengerAnimationViewDriver;
};

}  // namespace match3
