#include "match3/dynamics/matching/matchable_fsm.h"

#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/lifecycle/destruction.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/dynamics/matching/matching_specification.h"
#include "match3/dynamics/moves/swapping.h"

namespace match3 {

constexpr EntityMatchableFSM::State EntityMatchableFSM::k_unavailable = {.name = "Unavailable",
                                                                         .onUpdate = &EntityMatchableFSM::UpdateUnavailable,
                                                                         .activityLevel = GridActivityLevelEnum::None,
                                                                         .autoUpdate = true};
constexpr EntityMatchableFSM::State EntityMatchableFSM::k_awaitingGroup = {.name = "AwaitingGroup",
                                                                           .onUpdate = &EntityMatchableFSM::UpdateAwaitingGroup,
                                                                           .activityLevel = GridActivityLevelEnum::None,
                                                                           .autoUpdate = true};
constexpr EntityMatchableFSM::State EntityMatchableFSM::k_grouped = {.name = "Grouped",
                                                                     .onEntry = &EntityMatchableFSM::EnterGrouped,
                                                                     .onUpdate = &EntityMatchableFSM::UpdateGrouped,
                                                                     .activityLevel = GridActivityLevelEnum::None,
                                                                     .autoUpdate = true};
constexpr EntityMatchableFSM::State EntityMatchableFSM::k_matchPending = {
    .name = "MatchPending", .onUpdate = &EntityMatchableFSM::UpdateMatchPending, .autoUpdate = true};
constexpr EntityMatchableFSM::State EntityMatchableFSM::k_matched = {
    .name = "Matched", .onEntry = &EntityMatchableFSM::EnterMatched, .autoUpdate = true};
constexpr EntityMatchableFSM::Transition EntityMatchableFSM::k_transitions[6] = {
    {Result::BecomeAvailable, &k_unavailable, &k_awaitingGroup},
    {Result::BecomeUnavailable, &k_awaitingGroup, &k_unavailable},
    {Result::Group, &k_awaitingGroup, &k_grouped},
    {Result::UngroupAndBecomeUnavailable, &k_grouped, &k_unavailable},
    {Result::MatchPending, &k_grouped, &k_matchPending},
    {Result::Match, &k_matchPending, &k_matched},
};

void EntityMatchableFSM::Init() {
    IEntity& entity = Entity();
    if (entity.Lifecycle()) {
        m_inhibitionCondition.AddCondition(entity.Match().New<ObservableValueCondition<bool>>(entity.Lifecycle()->Alive(), true));
    }
    AddInhibitingModifiers(m_inhibitionCondition, entity, m_matchable.Specification().inhibitingModifiers);
    m_inhibitionCondition.Evaluate();
    m_wasAlive = !entity.Lifecycle() || entity.Lifecycle()->Alive().Value();
    if (!m_wasAlive) entity.Lifecycle()->Alive().ValueChanged.Add(this, &EntityMatchableFSM::OnAliveChanged);
    m_inhibitionCondition.ConditionChanged.Add(this, &EntityMatchableFSM::OnInhibitionChanged);
    TryStart(k_unavailable);
}

// A piece that is no longer kept from matching does so without waiting for its neighbours. One that has just come to life waits for
// them, like any other.
void EntityMatchableFSM::OnInhibitionChanged(bool isUninhibited) {
    if (isUninhibited && m_wasAlive) m_matchable.SetForceEvaluationLatch();
}

// Remembers that the piece has come to life. The inhibiting condition listens to the same change and hears it first, so the change
// that birth itself causes finds this flag still unset.
void EntityMatchableFSM::OnAliveChanged(bool isAlive) { m_wasAlive |= isAlive; }

bool EntityMatchableFSM::Supported() const {
    if (m_supportOverride) return true;
    // A new piece that finds its way barred rests outside the board.
    const Maybe<IEntitySupportable> supportable = Entity().Supportable();
    return supportable && supportable->SupportState().Value() != ContactTrackerStatusEnum::None && Entity().PrimaryUnit()->Location();
}

bool EntityMatchableFSM::Swapping() const {
    const Maybe<IEntitySwappingModule> swapping = Entity().Swapping();
    return swapping && swapping->Main() && swapping->Main()->Swapping().Value();
}

void EntityMatchableFSM::EnterGrouped() { m_matchable.DetermineMatchGroup(true); }

EntityMatchableFSMTransitionEnum EntityMatchableFSM::UpdateGrouped() {
    const Maybe<IEntityMatchGroup> group = m_matchable.MatchGroup().Value();
    if (!group) return Ungroup();
    if (group->Matched()) return Result::MatchPending;
    if (m_matchable.Matched().Value()) {
        foundation::LogUtils::WarningLog(
            fmt::format("Matchable on {} in Grouped state and Matched == true but MatchGroup {} Matched != true - investigate!",
                        Entity().ToText(), group->ToText()));
        return Result::MatchPending;
    }
    if (!Available()) {
        group->TryRemoveMatchable(m_matchable);
        return Ungroup();
    }
    if (!ShouldEvaluate(*group) || !TryMatch(*group)) return Result::NoTransition;
    // The group has matched, but this piece may lie outside the pattern.
    return m_matchable.Matched().Value() ? Result::MatchPending : Ungroup();
}

// Leaves the group. If the piece can still match, it looks for another group in this same update.
EntityMatchableFSMTransitionEnum EntityMatchableFSM::Ungroup() {
    m_matchable.AcknowledgeMatchGroupStatus();
    return Result::UngroupAndBecomeUnavailable;
}

// A group is evaluated once after each change, by the member that finds that all of them expect nobody else.
bool EntityMatchableFSM::ShouldEvaluate(IEntityMatchGroup& group) {
    if (m_matchable.ForceEvaluation()) return true;
    const Maybe<IGridLocation> location = Entity().PrimaryUnit()->Location();
    if (!location || !group.MaskNeedsRebuild()) return false;  // a piece without a cell still waits above the board
    if (!m_matchable.TryDetectIncomingMatchables(location)) m_matchable.SetSyncFrame();
    return group.ReadyToEvaluate();
}

bool EntityMatchableFSM::TryMatch(IEntityMatchGroup& group) {
    group.RebuildTightMask(false);
    EntityMatchResult result = Entity().Grid()->MatchEvaluator().EvaluateMatchGroup(group);
    if (!result.HasMatch()) return false;
    group.OnMatched(std::move(result));
    return true;
}

EntityMatchableFSMTransitionEnum EntityMatchableFSM::UpdateMatchPending() {
    const Maybe<IEntityMatchGroup> group = m_matchable.MatchGroup().Value();
    return !group || group->ReadyToConfirmMatch() ? Result::Match : Result::NoTransition;
}

void EntityMatchableFSM::EnterMatched() {
    if (const Maybe<IEntityMatchGroup> group = m_matchable.MatchGroup().Value()) group->TryInvokeMatchDelegate();
    const MatchableSpecification& specification = m_matchable.Specification();
    IEntityLifecycleModule& lifecycle = *Entity().Lifecycle();
    lifecycle.TryAddEndDelegate(Entity().Match().New<EntityMatchDestructionLifecycleDelegate>(
        specification.matchAnimationViewDriver, specification.matchAnimation, specification.detachmentDeadline));
    lifecycle.AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum::Destroy);
    lifecycle.TryEndLifecycle();
}

}  // namespace match3
