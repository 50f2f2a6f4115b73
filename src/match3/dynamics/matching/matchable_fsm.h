#pragma once

#include "match3/core/basics/conditions.h"
#include "match3/core/entities/entity_fsm.h"

namespace match3 {

class IEntityMatchable;
class IEntityMatchGroup;

enum class EntityMatchableFSMTransitionEnum {
    NoTransition,
    BecomeAvailable,
    BecomeUnavailable,
    Group,
    UngroupAndBecomeUnavailable,
    MatchPending,
    Match,
};

// Takes a piece from its rest to its match: it joins a group, has the group evaluated when nobody else can join it, waits
// until a swap has been shown, and ends its life.
class EntityMatchableFSM : public EnumeratedTransitionEntityFSMBase<EntityMatchableFSM, EntityMatchableFSMTransitionEnum> {
public:
    EntityMatchableFSM(EntityUpdatingModuleBase& module, IEntityMatchable& matchable)
        : EnumeratedTransitionEntityFSMBase(module, k_transitions), m_matchable(matchable) {}
    void Init();

    bool Supported() const;
    void SetSupportOverride(bool value) { m_supportOverride = value; }
    bool Inhibited() const { return !m_inhibitionCondition.CurrentState(); }
    bool Available() const { return !Inhibited() && Supported(); }
    bool Swapping() const;

private:
    using Result = EntityMatchableFSMTransitionEnum;

    Result UpdateUnavailable() { return Available() ? Result::BecomeAvailable : Result::NoTransition; }
    Result UpdateAwaitingGroup() { return Available() ? Result::Group : Result::BecomeUnavailable; }
    void EnterGrouped();
    Result UpdateGrouped();
    Result UpdateMatchPending();
    void EnterMatched();

    Result Ungroup();
    bool ShouldEvaluate(IEntityMatchGroup& group);
    bool TryMatch(IEntityMatchGroup& group);
    void OnInhibitionChanged(bool isUninhibited);
    void OnAliveChanged(bool isAlive);

    static const State k_unavailable, k_awaitingGroup, k_grouped, k_matchPending, k_matched;
    static const Transition k_transitions[6];

    IEntityMatchable& m_matchable;
    AndLogicConditionListBase m_inhibitionCondition{true};  // holds while nothing inhibits the piece
    bool m_wasAlive = false;
    bool m_supportOverride = false;
};

}  // namespace match3
