/*
 * Takes an entity through beginning, alive and ending with a state machine, whose first and last
 * state play delegates one after the other by priority. An iterator picks the delegates that serve
 * a flag still set, and a finished delegate clears the flags it dealt with. A request to end leads
 * to BeginEnd, which settles flags, credit and time estimates and may hit the entity's cell,
 * before the machine enters its ending state and locks the list. After the last end delegate the
 * entity is destroyed.
 */
#include "match3/dynamics/lifecycle/lifecycle_module.h"

#include <algorithm>
#include <fmt/core.h>
#include <limits>

#include "match3/core/basics/class_name.h"
#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/session/session.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/lifecycle/lifecycle_specification.h"

namespace match3 {

namespace {

using Delegates = std::vector<IEntityLifecycleDelegate*>;

// Inserts before the first delegate of lower priority, or at the end if there is none. With
// priorities 2, 1, 0 present, a new 1 lands between the old 1 and the 0. A delegate that is in the
// list already is refused.
bool InsertByPriority(Delegates& delegates, IEntityLifecycleDelegate& delegate) {
    if (std::ranges::count(delegates, &delegate) > 0) return false;
    const int priority = delegate.Priority();
    delegates.insert(std::ranges::find_if(delegates, [&](const auto* present) { return present->Priority() < priority; }), &delegate);
    return true;
}

}  // namespace

// Keeps a pointer to the list, not a copy, so the list must outlive the walk and stay unchanged
// during it. The current delegate is reset first, because one left from an earlier walk would
// clear its flags from the new ones.
bool EntityLifecycleDelegateIterator::Init(const Delegates& delegates, int flags) {
    m_delegates = &delegates;
    m_flags = flags;
    m_next = 0;
    m_currentDelegate = nullptr;
    return MoveToNextDelegate();
}

bool EntityLifecycleDelegateIterator::MoveToNextDelegate() {
    // A finished delegate can spare later ones their turn. With Destroy and ColourBombDestroy set
    // the flags are 1 + 8 = 9; the colour bomb delegate clears both, 0 is left, and the plain
    // destruction isn't played.
    if (m_currentDelegate) m_flags &= ~m_currentDelegate->ClearFlags();
    m_currentDelegate = nullptr;
    if (m_flags == 0 || !m_delegates) return false;
    while (m_next < m_delegates->size()) {
        IEntityLifecycleDelegate* const next = (*m_delegates)[m_next++];
        if ((next->ConditionFlags() & m_flags) == 0) continue;
        m_currentDelegate = next;
        return true;
    }
    return false;
}

std::string EntityLifecycleDelegateIterator::ToText() const {
    // The index is one behind m_next, which already points past the current delegate. The casts
    // come before the subtraction, since an unsigned 0 - 1 would wrap around instead of giving -1.
    return fmt::format("[{}/{}] {} (flags: {})", static_cast<int>(m_next) - 1,
                       m_delegates ? std::to_string(static_cast<int>(m_delegates->size()) - 1) : "",
                       m_currentDelegate ? ClassName(*m_currentDelegate) : "NULL", m_flags);
}

constexpr EntityLifecycleFSM::State EntityLifecycleFSM::k_beginning = {
    .name = "Beginning", .onUpdate = &EntityLifecycleFSM::UpdateBeginning, .autoUpdate = true};
constexpr EntityLifecycleFSM::State EntityLifecycleFSM::k_alive = {.name = "Alive",
                                                                   .onEntry = &EntityLifecycleFSM::EnterAlive,
                                                                   .onUpdate = &EntityLifecycleFSM::UpdateAlive,
                                                                   .activityLevel = GridActivityLevelEnum::None,
                                                                   .autoUpdate = true};
constexpr EntityLifecycleFSM::State EntityLifecycleFSM::k_ending = {
    .name = "Ending", .onEntry = &EntityLifecycleFSM::EnterEnding, .onUpdate = &EntityLifecycleFSM::UpdateEnding, .autoUpdate = true};
// No transition leads from beginning to ending. An entity that is asked to end while it still
// begins becomes alive first.
constexpr EntityLifecycleFSM::Transition EntityLifecycleFSM::k_transitions[2] = {
    {EntityLifecycleFSMTransitionEnum::Live, &k_beginning, &k_alive}, {EntityLifecycleFSMTransitionEnum::End, &k_alive, &k_ending}};

EntityLifecycleFSM::EntityLifecycleFSM(EntityLifecycleModule& lifecycle)
    : EnumeratedTransitionEntityFSMBase(lifecycle, k_transitions), m_lifecycle(lifecycle) {}

std::string EntityLifecycleFSM::DebugString() const {
    return fmt::format("{} {} on Entity {}", EntityFSMBase::DebugString(), m_iterator.ToText(), Entity().ToText());
}

void EntityLifecycleFSM::StartIteratingDelegates(const Delegates& delegates, int flags) {
    // If no delegate serves the flags, nothing is entered, and the next UpdateDelegates reports
    // the end at once.
    if (m_iterator.Init(delegates, flags)) m_iterator.CurrentDelegate()->OnLifecycleDelegateEntry(m_lifecycle, nullptr);
}

// Loops so that the successor of a finished delegate is entered and updated in the same call,
// without an idle frame between them. It gets the full delta, not what its predecessor left over.
// The finished one is passed on as the previous delegate.
bool EntityLifecycleFSM::UpdateDelegates() {
    while (true) {
        const Maybe<IEntityLifecycleDelegate> previous = m_iterator.CurrentDelegate();
        if (previous && !previous->OnLifecycleDelegateUpdate(Delta())) return false;
        if (!m_iterator.MoveToNextDelegate()) return true;
        m_iterator.CurrentDelegate()->OnLifecycleDelegateEntry(m_lifecycle, previous);
    }
}

EntityLifecycleFSMTransitionEnum EntityLifecycleFSM::UpdateBeginning() {
    // The delegates start with the first update, not on entry to the state, so flags and delegates
    // added up to then still count.
    if (!std::exchange(m_hasBegun, true)) {
        m_lifecycle.m_canModifyBeginDelegates = false;
        StartIteratingDelegates(m_lifecycle.m_lifecycleBeginDelegates, static_cast<int>(m_lifecycle.m_lifecycleBeginFlags));
    }
    if (!UpdateDelegates()) return EntityLifecycleFSMTransitionEnum::NoTransition;
    m_lifecycle.m_lifecycleBeginDelegates.clear();
    return EntityLifecycleFSMTransitionEnum::Live;
}

void EntityLifecycleFSM::EnterAlive() { m_lifecycle.m_alive.SetValue(true); }

EntityLifecycleFSMTransitionEnum EntityLifecycleFSM::UpdateAlive() {
    if (!m_lifecycle.m_shouldEnd) return EntityLifecycleFSMTransitionEnum::NoTransition;
    // Does the work for a request that came before the entity was alive. For one made while it was
    // alive, BeginEnd has already run and returns at once.
    m_lifecycle.BeginEnd();
    return EntityLifecycleFSMTransitionEnum::End;
}

void EntityLifecycleFSM::EnterEnding() {
    m_lifecycle.m_alive.SetValue(false);
    // The list is locked before the walk, which goes through it by index. The flags are copied
    // into the iterator, so later changes to the module's end flags don't affect the running walk.
    m_lifecycle.m_canModifyEndDelegates = false;
    StartIteratingDelegates(m_lifecycle.m_lifecycleEndDelegates, static_cast<int>(m_lifecycle.m_lifecycleEndFlags));
}

EntityLifecycleFSMTransitionEnum EntityLifecycleFSM::UpdateEnding() {
    if (UpdateDelegates()) {
        // A claim that no flight has completed is completed here, so that the piece is counted.
        if (m_lifecycle.m_claimInformation) m_lifecycle.m_claimInformation->CompleteClaim();
        Entity().TryDestroy();
    }
    return EntityLifecycleFSMTransitionEnum::NoTransition;
}

// Without settings the removal causes no damage. The state machine is the last field, so the
// fields it works on are set up before it.
EntityLifecycleModule::EntityLifecycleModule(IEntity& entity, const LifecycleSpecification* specification)
    : IEntityLifecycleModule(entity),
      m_specification(specification),
      m_causesDamageOnRemoval(specification && specification->causesDamageOnRemoval),
      m_lifecycleFSM(*this) {}

void EntityLifecycleModule::SetDelta(Number delta) {
    IEntityLifecycleModule::SetDelta(delta);
    // The machine hands its own delta to the begin and end delegates, while the anytime delegates
    // get the module's, so both have to be set.
    m_lifecycleFSM.SetDelta(delta);
}

void EntityLifecycleModule::Update() {
    m_lifecycleFSM.Update(true);
    // Goes by index, because a delegate may start another one during its update and the vector may
    // then move in memory. After an erase the next delegate sits at the same index, so i stays.
    for (std::size_t i = 0; i < m_lifecycleAnytimeDelegates.size();) {
        if (m_lifecycleAnytimeDelegates[i]->OnLifecycleDelegateUpdate(Delta())) {
            m_lifecycleAnytimeDelegates.erase(m_lifecycleAnytimeDelegates.begin() + static_cast<std::ptrdiff_t>(i));
        } else {
            ++i;
        }
    }
}

bool EntityLifecycleModule::Permanent() const { return m_specification && m_specification->isPermanent; }

bool EntityLifecycleModule::TryAddBeginDelegate(IEntityLifecycleDelegate& delegate) {
    return m_canModifyBeginDelegates && InsertByPriority(m_lifecycleBeginDelegates, delegate);
}

bool EntityLifecycleModule::TryAddEndDelegate(IEntityLifecycleDelegate& delegate) {
    // Adding still works while BeginEnd runs, as the list is locked on entry to the ending state.
    // A delegate added after EstimateEnd is played but is missing from the estimates.
    return m_canModifyEndDelegates && InsertByPriority(m_lifecycleEndDelegates, delegate);
}

bool EntityLifecycleModule::TryRemoveEndDelegate(IEntityLifecycleDelegate& delegate) {
    return m_canModifyEndDelegates && std::erase(m_lifecycleEndDelegates, &delegate) > 0;
}

// Neither priority nor condition flags matter here, and there is no check for duplicates. The
// delegate is entered at once, whatever state the entity is in.
void EntityLifecycleModule::TryRunAnytimeDelegate(IEntityLifecycleDelegate& delegate) {
    m_lifecycleAnytimeDelegates.push_back(&delegate);
    delegate.OnLifecycleDelegateEntry(*this, nullptr);
}

EntityLifecycleEndRequestResultEnum EntityLifecycleModule::TryEndLifecycle() {
    // Set before the check, so that a request made too early is remembered; UpdateAlive acts on it
    // later.
    m_shouldEnd = true;
    if (!m_alive.Value()) return EntityLifecycleEndRequestResultEnum::AcceptedDeferred;
    BeginEnd();
    return EntityLifecycleEndRequestResultEnum::AcceptedImmediate;
}

bool EntityLifecycleModule::TrySetClaimInformation(Maybe<EntityClaimInformation> claim) {
    if (claim && m_claimInformation) return false;
    m_claimInformation = claim;
    if (claim) AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum::Claim);
    return true;
}

void EntityLifecycleModule::BeginEnd() {
    // Listeners and the entities that are hit below may ask for the end again; it begins only once.
    if (std::exchange(m_isEndBegun, true)) return;
    // Comes before the other steps, so that a claim, a credit or flags set by listeners are still
    // taken into account.
    InvokeLifecycleEndingEvent();
    if (m_claimInformation) {
        using Flags = EntityLifecycleEndFlagsEnum;
        // Picks the claim that matches the kind of destruction. A claim set earlier has already
        // added Claim, so with ColourBombDestroy the flags go from 2 + 8 = 10 to 26, as
        // ColourBombClaim adds 16.
        AddLifecycleEndFlags(HasAny(m_lifecycleEndFlags, Flags::ColourBombDestroy)        ? Flags::ColourBombClaim
                             : HasAny(m_lifecycleEndFlags, Flags::ColourBombComboDestroy) ? Flags::ColourBombComboClaim
                                                                                          : Flags::Claim);
        // A piece that flies to its counter does so whole. It isn't shattered first.
        const auto isFlight = [](const auto* delegate) { return (delegate->ConditionFlags() & static_cast<int>(Flags::Claim)) != 0; };
        if (std::ranges::any_of(m_lifecycleEndDelegates, isFlight)) RemoveLifecycleEndFlags(Flags::InGameBoostDestroy);
    }
    GiveCredit();
    const Maybe<IMatchGameSession> session = Entity().Grid() ? Entity().Grid()->Session() : Maybe<IMatchGameSession>();
    if (session) m_lifecycleEndStartTime = session->Time();
    // Needs the final flags, since they decide which delegates are counted.
    EstimateEnd();
    if (m_causesDamageOnRemoval) DamageOwnLocation();
    // Set last: while the listeners run and the cell is hit, Ending() still returns false.
    m_ending = true;
}

void EntityLifecycleModule::GiveCredit() {
    if (!m_credit) return;
    // A taker that the credit already has keeps it; the module's own taker is a fallback. The next
    // line asks again, because there may be no fallback.
    if (!m_credit->HasTaker() && m_creditTaker) m_credit->TryTakeCredit(*m_creditTaker);
    if (m_credit->HasTaker()) m_credit->TryGiveCredit();
}

// Walks the end delegates with an iterator of its own, as the real walk will, but without entering
// them. If the first takes 0.5 seconds and names no departure, and the second leaves the grid
// after 0.25 and takes 1, the departure is at 0.75 and the end at 1.5.
void EntityLifecycleModule::EstimateEnd() {
    Number duration = 0;
    std::optional<Number> departure;
    EntityLifecycleDelegateIterator walk;
    bool isRunning = walk.Init(m_lifecycleEndDelegates, static_cast<int>(m_lifecycleEndFlags));
    while (isRunning) {
        const auto* const estimate = dynamic_cast<IEntityLifecycleDelegateDurationEstimate*>(walk.CurrentDelegate().Get());
        if (estimate && !departure) {
            if (const std::optional<Number> time = estimate->TryGetGridDepartureTime()) departure = duration + *time;
        }
        const std::optional<Number> delegateDuration = estimate ? estimate->TryGetDurationEstimate() : std::nullopt;
        // A delegate of unknown length makes the whole duration the largest number. The walk stops
        // there, because nothing after it can be placed in time.
        duration = delegateDuration ? duration + *delegateDuration : std::numeric_limits<Number>::max();
        isRunning = delegateDuration && walk.MoveToNextDelegate();
    }
    m_estimatedDelegateDuration = duration;
    m_estimatedGridDepartureTime = departure.value_or(0);
}

void EntityLifecycleModule::DamageOwnLocation() {
    const Maybe<IGrid> grid = Entity().Grid();
    const Maybe<IGridLocation> location = grid ? grid->TryGetLocation(Entity().Position().Coordinates()) : Maybe<IGridLocation>();
    if (!location) return;
    MatchLife& match = Entity().Match();
    // The hit on the cell carries on the credit and the unlimited damage of the last damage that
    // the entity saw. Without such a cause it is a plain hit of one point.
    const Maybe<EntityDamageBase> cause = Entity().Damage() ? Entity().Damage()->LastSeenDamage() : Maybe<EntityDamageBase>();
    if (cause) {
        location->ApplyDamage(match.New<ModifiedEntityDamage>(*this, DamageScopeEnum::Location, -1, DamageReasonEnum::Removal,
                                                              cause->TakeCredit(), cause->UnlimitedDamage(), *cause));
    } else {
        location->ApplyDamage(match.New<EntityDamage>(*this, DamageScopeEnum::Location, -1, DamageReasonEnum::Removal));
    }
}

void TryEndLifecycle(const IEntity& entity, EntityLifecycleEndFlagsEnum flags) {
    const Maybe<IEntityLifecycleModule> lifecycle = entity.Lifecycle();
    if (!lifecycle) return;
    // The flags go in first, because TryEndLifecycle may begin the end at once and reads them
    // there.
    lifecycle->AddLifecycleEndFlags(flags);
    lifecycle->TryEndLifecycle();
}

std::optional<HighPrecisionNumber> EntityLifecycleModule::TryGetEstimatedGridDepartureTime() const {
    if (!m_shouldEnd) return std::nullopt;
    return m_lifecycleEndStartTime + m_estimatedGridDepartureTime;
}

std::optional<HighPrecisionNumber> EntityLifecycleModule::TryGetEstimatedDestructionTime() const {
    if (!m_shouldEnd) return std::nullopt;
    // When a delegate's length is unknown this is a huge time, not an empty result.
    return m_lifecycleEndStartTime + m_estimatedDelegateDuration;
}

std::string EntityLifecycleModule::DebugString() const {
    return IEntityLifecycleModule::DebugString() + "\n" + m_lifecycleFSM.DebugString();
}

}  // namespace match3
