/*
 * Removes the pieces of one colour from the board. On activation the bomb chooses a colour, tries
 * to reserve it in the shared colour tracker and locks the grid input. It then passes through an
 * intro, a stage that collects pieces one by one, and a short delay before ignition. Collected
 * pieces are held by their flow lock, which marks them as this bomb's own and keeps other bombs
 * from picking them. Leaving the activating state releases the input and the colour, hits the held
 * pieces and damages the cells next to them.
 */
#include "match3/specials/bombs/colour_bomb.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/activatable.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_tracker.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/target.h"
#include "match3/dynamics/damage/adjacent_match_damage.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/specials/pieces/special_extras.h"
#include "match3/specials/pieces/special_views.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

using foundation::LogUtils;

const ColourBombExtraProxySO& SettingsOf(const EntitySpecialModule& module, const EntitySpecialSpecification& specification) {
    const auto* const settings = dynamic_cast<const ColourBombExtraProxySO*>(specification.extra.get());
    if (!settings) LogUtils::ErrorLog(module.Entity().EntityType() + " needs settings of type ColourBombExtraProxySO");
    return *settings;
}

}  // namespace

EntitySpecialColourBombFSM::EntitySpecialColourBombFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                                                       DestroyMergingEntities destroyMergingEntities)
    : EntitySpecialFSM(module, specification, destroyMergingEntities), m_settings(SettingsOf(module, specification)) {}

void EntitySpecialColourBombFSM::EnterActivating() {
    LiftToOwnLayer();
    // The tracker must be set first, as both choosing and locking the colour read it.
    m_entityColourTracker = dynamic_cast<EntityColourTracker*>(SpecialModule().EntityTracker().Get());
    // a bomb that starts in this state enters it twice, and keeps its first choice
    if (!m_hasLockedColour) m_targetColour = ChooseTargetColour();
    TryLockTargetColour();
    EntitySpecialFSM::EnterActivating();
    m_stage = Stage::Triggering;
    m_stageTimer = 0;
    LockGridInput();
    PlayAnimation(m_settings.triggerIntroAnimation);
}

// The colour of the piece that activated the bomb comes first, even if another bomb has reserved
// it. Otherwise the most frequent unreserved colour is taken. Wildcard stands for no colour at
// all, and UpdateAcquiring then moves on without collecting.
MatchColorEnum EntitySpecialColourBombFSM::ChooseTargetColour() const {
    const Maybe<IEntity> activating = Entity().Activatable() ? Entity().Activatable()->ActivatingEntity() : Maybe<IEntity>();
    if (const Maybe<IEntityMatchable> matchable =
            activating ? EntityMatchingUtils::TryGetMatchableFromEntity(*activating) : Maybe<IEntityMatchable>()) {
        return matchable->MatchType();
    }
    return m_entityColourTracker ? m_entityColourTracker->GetUnlockedColourWithHighestFrequency() : MatchColorEnum::Wildcard;
}

// Takes the colour for this bomb, if no other one has it. Only the bomb that has it shows beams.
void EntitySpecialColourBombFSM::TryLockTargetColour() {
    if (m_hasLockedColour || m_targetColour == MatchColorEnum::Wildcard || !m_entityColourTracker) return;
    m_hasLockedColour = m_entityColourTracker->TryLockColour(m_targetColour);
    // A bomb that doesn't get the colour still collects pieces of it, but its handler stays unset,
    // so it shows no beams.
    if (!m_hasLockedColour) return;
    m_targetHandler = View() ? View()->TryGet<ITargetEntityHandler>() : Maybe<ITargetEntityHandler>();
    if (m_targetHandler) m_targetHandler->SetTargetColour(m_targetColour);
}

// Each stage measures its own time, so the timer restarts at every change of stage: the intro
// animation's length, then the collecting, then the ignition delay.
EntitySpecialFSM::Result EntitySpecialColourBombFSM::UpdateActivating() {
    EntitySpecialFSM::UpdateActivating();
    Animation().Update(Delta());
    m_stageTimer += FrameDelta();
    if (m_stage == Stage::Triggering) {
        if (m_stageTimer <= m_settings.triggerIntroAnimation.Duration()) return Result::NoTransition;
        m_stage = Stage::Acquiring;
        m_stageTimer = 0;
        PlayAnimation(m_settings.triggerLoopAnimation);
        return Result::NoTransition;
    }
    if (m_stage == Stage::Acquiring) return UpdateAcquiring();
    return m_stageTimer >= m_settings.ignitionDelay ? Result::ToActivated : Result::NoTransition;
}

// Takes one piece in each interval. A frame longer than the interval takes several.
EntitySpecialFSM::Result EntitySpecialColourBombFSM::UpdateAcquiring() {
    if (m_targetColour == MatchColorEnum::Wildcard) return Result::ToActivated;
    // The lower limit keeps the loop below finite: with an interval of 0 the timer would never
    // shrink.
    const Number interval = std::max(m_settings.targetAcquisitionStaggerTime, 0.001f);
    // With an interval of 0.1 and 0.25 seconds on the timer, two pieces are taken and 0.05 seconds
    // stay for the next frame.
    while (m_stageTimer >= interval) {
        m_stageTimer -= interval;
        TryAcquireTarget();
        // A pass may find nothing to take while pieces are still outstanding, for example one
        // locked by something else. The stage then goes on and tries again after the next
        // interval.
        if (!AreAllTargetsAcquired()) continue;
        m_stage = Stage::Finalising;
        m_stageTimer = 0;
        break;
    }
    return Result::NoTransition;
}

// Leaves out the flow lock, because its two callers treat it differently: collecting skips every
// locked piece, while the test for completion accepts only locks held by colour bombs. Pieces
// already matched are left to their match.
bool EntitySpecialColourBombFSM::IsPotentialTarget(const IEntity& entity) const {
    const Maybe<IEntityMatchable> matchable = EntityMatchingUtils::TryGetMatchableFromEntity(entity);
    return matchable && matchable->MatchType() == m_targetColour && !matchable->Matched().Value() && entity.Target() &&
           entity.Target()->CanTargetEntity();
}

void EntitySpecialColourBombFSM::TryAcquireTarget() {
    std::vector<IEntity*> candidates;
    for (IEntity* entity : Grid().AttachedEntities()) {
        const bool isAlive = !entity->Lifecycle() || entity->Lifecycle()->Alive().Value();
        if (IsPotentialTarget(*entity) && !entity->FlowLock().Locked.Value() && isAlive) candidates.push_back(entity);
    }
    if (candidates.empty()) return;
    IEntity& target = *Entity().Match().Random().Choose(candidates);
    // The lock takes the piece out of the candidates of later passes and of other colour bombs,
    // and DestroyAcquiredTargets finds the piece again by it.
    target.FlowLock().TryLock(SpecialModule());
    const Maybe<IEntityCredit> credit = target.Lifecycle() ? target.Lifecycle()->Credit() : Maybe<IEntityCredit>();
    // The credit is taken when the piece is picked; the target callback tries to give it back when
    // it runs.
    if (credit && SpecialModule().CreditTaker()) credit->TryTakeCredit(*SpecialModule().CreditTaker());
    m_acquiredTargets.Add(&target);
    if (m_targetHandler) m_targetHandler->HandleTargetEntity(target, CreateTargetCallback(target));
}

// Pieces that another colour bomb holds will end with that one; two bombs on one colour must not wait for each other.
bool EntitySpecialColourBombFSM::AreAllTargetsAcquired() const {
    const auto& attached = Grid().AttachedEntities();
    return std::none_of(attached.begin(), attached.end(),
                        [this](IEntity* entity) { return IsPotentialTarget(*entity) && !IsHeldByColourBomb(*entity); });
}

// This bomb counts as well, so its own pieces are done as soon as they are locked. A piece without
// a locker gives a null pointer, which the cast passes on as null, and so the answer is false.
bool EntitySpecialColourBombFSM::IsHeldByColourBomb(IEntity& entity) const {
    const auto* const holder = dynamic_cast<const EntitySpecialModule*>(entity.FlowLock().EntityLocker().Get());
    return holder && dynamic_cast<const EntitySpecialColourBombFSM*>(&holder->FSM());
}

// The callback keeps plain references to the bomb and the piece, so both must still exist when it
// runs.
std::function<void()> EntitySpecialColourBombFSM::CreateTargetCallback(IEntity& target) {
    return [this, &target] {
        PlayAnimationOnTarget(target);
        if (target.Lifecycle() && target.Lifecycle()->Credit()) target.Lifecycle()->Credit()->TryGiveCredit();
    };
}

void EntitySpecialColourBombFSM::PlayAnimationOnTarget(IEntity& target) {
    // Another special may have hit the piece before the beam arrived. The piece then waits for the animation of its end, which must
    // go on.
    if (target.Lifecycle() && !target.Lifecycle()->Alive().Value()) return;
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(target);
    if (!mixer) return;
    // An animation that is already playing is reused for the new one; a driver is added only when
    // the mixer has no current value.
    if (const Maybe<EntityViewAnimationInstance> playing = mixer->CurrentValue()) {
        playing->Restart(m_settings.entityTargetedAnimation);
        playing->SetAutoplay(true);
        return;
    }
    constexpr float k_priority = -10;
    MatchLife& match = Entity().Match();
    mixer->AddDriver(match.New<EVDAnimation>("", true, 1.f, 0.f, k_priority,
                                             EntityViewAnimationInstance::Play(match, m_settings.entityTargetedAnimation, true)));
}

void EntitySpecialColourBombFSM::ExitActivating() {
    ReleaseGridInput();
    DestroyAcquiredTargets();
    PlayAnimation(m_settings.disappearAnimation);
    if (m_targetHandler) m_targetHandler->KillTargets();
    // Only the bomb that reserved the colour may free it, or it would release another bomb's
    // reservation. Clearing the flag in the same step keeps a second exit from unlocking again.
    // The flag is set only after a tracker was found.
    if (std::exchange(m_hasLockedColour, false)) m_entityColourTracker->UnlockColour(m_targetColour);
    if (const Maybe<IGridLocation> location = LocationHere()) location->ApplyDamage(SpecialModule().Damage());
    EntitySpecialFSM::ExitActivating();
}

// Goes by the board and the locks and not by the list of acquired pieces, so pieces that have left
// the board or changed colour since are passed over.
void EntitySpecialColourBombFSM::DestroyAcquiredTargets() {
    std::vector<IEntity*> targets;
    for (IEntity* entity : Grid().AttachedEntities()) {
        const Maybe<IEntityMatchable> matchable = EntityMatchingUtils::TryGetMatchableFromEntity(*entity);
        if (matchable && matchable->MatchType() == m_targetColour && entity->FlowLock().IsLockedBy(SpecialModule())) {
            targets.push_back(entity);
        }
    }
    // The hits start only after the collecting loop, as they can change the attached entities it
    // walks through. Adjacent damage follows once for the whole group.
    for (IEntity* target : targets) HandleTargetedEntityDestruction(*target);
    ApplyAdjacentDamage(targets);
}

void EntitySpecialColourBombFSM::AddLifecycleEndFlags(IEntityLifecycleModule& lifecycle) {
    lifecycle.AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum::ColourBombDestroy);
}

void EntitySpecialColourBombFSM::HandleTargetedEntityDestruction(IEntity& target) {
    if (!m_hitTargets.Add(&target)) return;  // the piece was hit before, by its beam, which may have left a special in the cell
    const Maybe<IEntityLifecycleModule> lifecycle = target.Lifecycle();
    if (!lifecycle) LogUtils::ErrorLog("Colour bomb targeted entity " + target.ToText() + " which doesn't have a Lifecycle Module");
    // Set before the damage, so that the flag is already there if the hit ends the piece.
    AddLifecycleEndFlags(*lifecycle);
    const Maybe<IGridLocation> location = Grid().TryGetLocation(target.Position().Coordinates());
    if (!location) return;
    location->ApplyDamage(SpecialModule().Damage());
    // The damage goes to the cell and not straight to the piece, so the piece may survive it. In
    // that case its end is requested directly.
    if (lifecycle->ShouldEnd()) return;
    LogUtils::WarningLog("Colour bomb has targeted an entity without destroying it - triggering failsafe to destroy the targeted entity.");
    lifecycle->TryEndLifecycle();
}

void EntitySpecialColourBombFSM::ApplyAdjacentDamage(const std::vector<IEntity*>& destroyed) {
    std::vector<GridCoordinates> cells;
    for (const IEntity* entity : destroyed) {
        for (const IEntityUnit* unit : entity->Units()) {
            const std::optional<GridCoordinates> cell = unit->TryGetCoordinates();
            // A piece can cover several cells, and each cell goes in once: two single pieces and
            // one of two by two cells give six cells. Units without a cell are skipped.
            if (cell && std::find(cells.begin(), cells.end(), *cell) == cells.end()) cells.push_back(*cell);
        }
    }
    const auto locations = AdjacentMatchDamageApplicator::CollectNonUniqueAdjacentLocations(cells, Grid());
    if (locations.empty()) return;
    AdjacentMatchDamageApplicator::ApplyAdjacentDamageToLocations(locations, SpecialModule(), m_targetColour, DamageReasonEnum::Special);
}

}  // namespace match3
