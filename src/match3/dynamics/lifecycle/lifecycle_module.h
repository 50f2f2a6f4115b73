#pragma once

#include <vector>

#include "match3/core/entities/entity_fsm.h"
#include "match3/dynamics/lifecycle/lifecycle.h"

namespace match3 {

class EntityLifecycleModule;

// Walks those delegates of a list that serve a flag which is still set. Each takes the flags with it that it dealt with,
// and without flags the walk is over.
class EntityLifecycleDelegateIterator {
public:
    // Begins the walk. True when there is a delegate to run; it is then the current one.
    bool Init(const std::vector<IEntityLifecycleDelegate*>& delegates, int flags);
    bool MoveToNextDelegate();
    Maybe<IEntityLifecycleDelegate> CurrentDelegate() const { return m_currentDelegate; }

    std::string ToText() const;

private:
    const std::vector<IEntityLifecycleDelegate*>* m_delegates = nullptr;
    int m_flags = 0;
    std::size_t m_next = 0;
    Maybe<IEntityLifecycleDelegate> m_currentDelegate;
};

enum class EntityLifecycleFSMTransitionEnum { NoTransition, Live, End };

// Beginning, alive, ending: runs the delegates of the first and the last state, and destroys the entity after that.
class EntityLifecycleFSM : public EnumeratedTransitionEntityFSMBase<EntityLifecycleFSM, EntityLifecycleFSMTransitionEnum> {
public:
    explicit EntityLifecycleFSM(EntityLifecycleModule& lifecycle);

    void Init() { TryStart(k_beginning); }
    std::string DebugString() const;

private:
    EntityLifecycleFSMTransitionEnum UpdateBeginning();
    void EnterAlive();
    EntityLifecycleFSMTransitionEnum UpdateAlive();
    void EnterEnding();
    EntityLifecycleFSMTransitionEnum UpdateEnding();

    void StartIteratingDelegates(const std::vector<IEntityLifecycleDelegate*>& delegates, int flags);
    // Runs the delegates; true when all have finished.
    bool UpdateDelegates();

    static const State k_beginning, k_alive, k_ending;
    static const Transition k_transitions[2];

    EntityLifecycleModule& m_lifecycle;
    EntityLifecycleDelegateIterator m_iterator;
    bool m_hasBegun = false;
};

class EntityLifecycleModule : public IEntityLifecycleModule {
public:
    // The settings may be absent; they must live as long as the match.
    EntityLifecycleModule(IEntity& entity, const LifecycleSpecification* specification);

    const LifecycleSpecification* Specification() const override { return m_specification; }

    void Initialise() override { m_lifecycleFSM.Init(); }
    void SetDelta(Number delta) override;
    void Update() override;

    ObservableBool& Alive() override { return m_alive; }
    bool ShouldEnd() const override { return m_shouldEnd; }
    bool Ending() const override { return m_ending; }
    bool Permanent() const override;

    EntityLifecycleBeginFlagsEnum LifecycleBeginFlags() const { return m_lifecycleBeginFlags; }
    void AddLifecycleBeginFlags(EntityLifecycleBeginFlagsEnum flags) override { m_lifecycleBeginFlags |= flags; }
    EntityLifecycleEndFlagsEnum LifecycleEndFlags() const override { return m_lifecycleEndFlags; }
    void AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum flags) override { m_lifecycleEndFlags |= flags; }
    void RemoveLifecycleEndFlags(EntityLifecycleEndFlagsEnum flags) override { m_lifecycleEndFlags &= ~flags; }

    const std::vector<IEntityLifecycleDelegate*>& LifecycleBeginDelegates() const override { return m_lifecycleBeginDelegates; }
    const std::vector<IEntityLifecycleDelegate*>& LifecycleEndDelegates() const { return m_lifecycleEndDelegates; }
    // The next functions refuse a delegate that is there already, and any once the delegates of that list run.
    bool TryAddBeginDelegate(IEntityLifecycleDelegate& delegate) override;
    bool TryAddEndDelegate(IEntityLifecycleDelegate& delegate) override;
    bool TryRemoveEndDelegate(IEntityLifecycleDelegate& delegate) override;
    void TryRunAnytimeDelegate(IEntityLifecycleDelegate& delegate) override;

    EntityLifecycleEndRequestResultEnum TryEndLifecycle() override;
    std::optional<HighPrecisionNumber> TryGetEstimatedGridDepartureTime() const override;
    std::optional<HighPrecisionNumber> TryGetEstimatedDestructionTime() const override;

    bool TrySetClaimInformation(Maybe<EntityClaimInformation> claim) override;
    Maybe<EntityClaimInformation> ClaimInformation() const override { return m_claimInformation; }

    Maybe<IEntityCredit> Credit() const override { return m_credit; }
    void TrySetCredit(Maybe<IEntityCredit> credit) override { m_credit = credit; }
    Maybe<IEntityCreditTaker> CreditTaker() const override { return m_creditTaker; }
    void TrySetCreditTaker(Maybe<IEntityCreditTaker> taker) override { m_creditTaker = taker; }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return m_creditTaker; }

    bool CausesDamageOnRemoval() const override { return m_causesDamageOnRemoval; }
    void SetCausesDamageOnRemoval(bool causes) override { m_causesDamageOnRemoval = causes; }

    std::string DebugString() const override;

private:
    friend class EntityLifecycleFSM;

    // Begins the end of the entity's life, once; the next three functions are steps of that.
    void BeginEnd();
    void GiveCredit();
    void EstimateEnd();
    void DamageOwnLocation();

    const LifecycleSpecification* m_specification;
    EntityLifecycleBeginFlagsEnum m_lifecycleBeginFlags = EntityLifecycleBeginFlagsEnum::None;
    EntityLifecycleEndFlagsEnum m_lifecycleEndFlags = EntityLifecycleEndFlagsEnum::None;
    // The delegates by priority, equal ones in the order of adding.
    std::vector<IEntityLifecycleDelegate*> m_lifecycleBeginDelegates;
    std::vector<IEntityLifecycleDelegate*> m_lifecycleEndDelegates;
    std::vector<IEntityLifecycleDelegate*> m_lifecycleAnytimeDelegates;
    bool m_canModifyBeginDelegates = true;
    bool m_canModifyEndDelegates = true;

    ObservableBool m_alive;
    bool m_shouldEnd = false;
    bool m_isEndBegun = false;
    bool m_ending = false;
    HighPrecisionNumber m_lifecycleEndStartTime = 0;  // the session time at which the end began
    Number m_estimatedGridDepartureTime = 0;          // seconds from then until the entity leaves its cell
    Number m_estimatedDelegateDuration = 0;

    Maybe<EntityClaimInformation> m_claimInformation;
    Maybe<IEntityCredit> m_credit;
    Maybe<IEntityCreditTaker> m_creditTaker;
    bool m_causesDamageOnRemoval;
    EntityLifecycleFSM m_lifecycleFSM;
};

}  // namespace match3
