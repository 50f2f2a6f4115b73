#pragma once

#include <functional>
#include <optional>
#include <string>

#include "match3/core/basics/flags.h"
#include "match3/core/basics/observable.h"
#include "match3/core/entities/entity_module.h"
#include "match3/dynamics/damage/credits.h"
#include "match3/dynamics/damage/damage.h"

namespace match3 {

class EVDAnimation;
class EVDVector3;
class IEntityLifecycleModule;
class ObjectiveClaimer;
struct LifecycleSpecification;

enum class EntityLifecycleBeginFlagsEnum { None = 0, Spawn = 1 };
// How an entity is to end. Several may be asked for; the delegates that serve them run one after the other.
enum class EntityLifecycleEndFlagsEnum {
    None = 0,
    Destroy = 1,
    Claim = 2,
    Merge = 4,
    ColourBombDestroy = 8,
    ColourBombClaim = 16,
    InGameBoostDestroy = 32,
    Credit = 64,
    ColourBombComboDestroy = 128,
    ColourBombComboClaim = 256,
};
template <>
inline constexpr bool k_isFlags<EntityLifecycleBeginFlagsEnum> = true;
template <>
inline constexpr bool k_isFlags<EntityLifecycleEndFlagsEnum> = true;

// One scene in the beginning or ending of an entity's life: an animation, a flight to a counter, a merge.
class IEntityLifecycleDelegate {
public:
    virtual ~IEntityLifecycleDelegate() = default;

    static constexpr int k_lowPriority = 0;
    static constexpr int k_normalPriority = 1;
    static constexpr int k_highPriority = 2;
    static constexpr int k_veryHighPriority = 3;

    virtual int Priority() const = 0;        // the highest first
    virtual int ConditionFlags() const = 0;  // the begin or end flags that the delegate serves
    virtual int ClearFlags() const = 0;      // the flags that the delegate has dealt with when it is done

    virtual void OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate> previous) = 0;
    // Plays one step further; true when the delegate is done.
    virtual bool OnLifecycleDelegateUpdate(Number dt) = 0;
};

// Estimates of delegates that know how long they take, in seconds after their start.
class IEntityLifecycleDelegateDurationEstimate {
public:
    virtual ~IEntityLifecycleDelegateDurationEstimate() = default;
    virtual std::optional<Number> TryGetGridDepartureTime() const = 0;
    virtual std::optional<Number> TryGetDurationEstimate() const = 0;
};

// View drivers that a finished delegate hands to the next one, so that nothing jumps.
class IViewDriverBaton {
public:
    virtual ~IViewDriverBaton() = default;
    virtual Maybe<EVDVector3> BatonPosition() const = 0;
    virtual Maybe<EVDVector3> BatonScale() const = 0;
    virtual Maybe<EVDAnimation> BatonAnimation() const = 0;
};

// A collected piece's flight to the counter of an objective.
struct EntityClaimInformation {
    IEntity& entity;
    Maybe<ObjectiveClaimer> claimer;
    NumberVector2 claimDestination{};  // where the middle of the picture flies to, in the scene
    std::string claimContext;
    int claimValue = 0;
    std::function<void(const EntityClaimInformation&)> claimCompleteAction;

    void CompleteClaim() const {
        if (claimCompleteAction) claimCompleteAction(*this);
    }
};

enum class EntityLifecycleEndRequestResultEnum { Denied, AcceptedDeferred, AcceptedImmediate };

// Takes an entity from its beginning through its life to its end. Every entity has one.
class IEntityLifecycleModule : public EntityUpdatingModuleBase, public IEntityCreditable, public IEntityDamageSource {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    // The settings of the entity's type; none for types without a lifecycle section.
    virtual const LifecycleSpecification* Specification() const = 0;

    virtual ObservableBool& Alive() = 0;
    virtual bool ShouldEnd() const = 0;  // whether the entity has been asked to end
    virtual bool Ending() const = 0;
    virtual bool Permanent() const = 0;

    virtual void AddLifecycleBeginFlags(EntityLifecycleBeginFlagsEnum flags) = 0;
    virtual EntityLifecycleEndFlagsEnum LifecycleEndFlags() const = 0;
    virtual void AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum flags) = 0;
    virtual void RemoveLifecycleEndFlags(EntityLifecycleEndFlagsEnum flags) = 0;

    virtual const std::vector<IEntityLifecycleDelegate*>& LifecycleBeginDelegates() const = 0;
    virtual bool TryAddBeginDelegate(IEntityLifecycleDelegate& delegate) = 0;
    virtual bool TryAddEndDelegate(IEntityLifecycleDelegate& delegate) = 0;
    virtual bool TryRemoveEndDelegate(IEntityLifecycleDelegate& delegate) = 0;
    // Runs a delegate beside everything else, from now on.
    virtual void TryRunAnytimeDelegate(IEntityLifecycleDelegate& delegate) = 0;

    // Ends the life at once when the entity is ready for it, otherwise as soon as it is.
    virtual EntityLifecycleEndRequestResultEnum TryEndLifecycle() = 0;
    // Raised just before the end begins. Listeners may remove themselves.
    Listeners<IEntityLifecycleModule&> LifecycleWillEndEvent;
    // Tells the event's listeners of an entity that is done for but stays on the board.
    void InvokeLifecycleEndingEvent() { LifecycleWillEndEvent.Raise(*this); }

    // When the entity leaves its cell and when it is gone, in the session's time; known once it has been asked to end.
    virtual std::optional<HighPrecisionNumber> TryGetEstimatedGridDepartureTime() const = 0;
    virtual std::optional<HighPrecisionNumber> TryGetEstimatedDestructionTime() const = 0;

    // Sets how the piece is collected. Returns false while another claim is set. Without a claim, it clears the present one.
    virtual bool TrySetClaimInformation(Maybe<EntityClaimInformation> claim) = 0;
    virtual Maybe<EntityClaimInformation> ClaimInformation() const = 0;

    virtual Maybe<IEntityCredit> Credit() const = 0;
    virtual void TrySetCredit(Maybe<IEntityCredit> credit) = 0;

    // Whether the entity's removal hits its own cell.
    virtual bool CausesDamageOnRemoval() const = 0;
    virtual void SetCausesDamageOnRemoval(bool causes) = 0;

    IEntity& Entity() const override { return EntityUpdatingModuleBase::Entity(); }
};

// Asks an entity to end in this way; without a lifecycle nothing happens.
void TryEndLifecycle(const IEntity& entity, EntityLifecycleEndFlagsEnum flags);

}  // namespace match3
