#pragma once

#include <functional>
#include <string>

#include "match3/core/basics/base.h"
#include "match3/core/basics/numbers.h"

namespace match3 {

class IEntity;
class TrackedObjective;
struct EntityClaimInformation;

// A place where the collected pieces of an objective fly: the counter on the screen, or a blocker that is fed.
class ObjectiveClaimer : public engine::Living {
public:
    using CollectionLocationProvider = std::function<NumberVector2()>;
    using OnReachedTarget = std::function<void(const EntityClaimInformation&)>;

    // The location is asked for anew for every piece.
    ObjectiveClaimer(TrackedObjective& objective, CollectionLocationProvider locationProvider, bool spawnClaimEntityForMergingTokens,
                     bool indirect);

    TrackedObjective& Objective() const { return m_objective; }
    NumberVector2 Location() const { return m_locationProvider(); }
    // Whether this place feeds a blocker rather than the counter.
    bool Indirect() const { return m_indirect; }
    // Whether a piece is flying to this place.
    bool ClaimInProgress() const { return m_claimInProgress; }

    // Sends a piece off. A duplicate flies for a piece that has another end before it.
    bool TryStartClaim(IEntity& entity, const std::string& context, OnReachedTarget onReachedTarget);

    Listeners<IEntity&> OnClaimingEntityDestroyed;

private:
    EntityClaimInformation& CreateClaim(IEntity& entity, NumberVector2 destination, const std::string& context);
    void SpawnDuplicateClaimEntity(IEntity& entity, NumberVector2 destination, const std::string& context);
    void CompleteClaim(const EntityClaimInformation& claim);
    void ClaimingEntityDestroyed(IEntity& entity) { OnClaimingEntityDestroyed.Raise(entity); }

    TrackedObjective& m_objective;
    CollectionLocationProvider m_locationProvider;
    OnReachedTarget m_onReachedTarget;
    bool m_spawnClaimEntityForMergingTokens;
    bool m_indirect;
    bool m_claimInProgress = false;
};

}  // namespace match3
