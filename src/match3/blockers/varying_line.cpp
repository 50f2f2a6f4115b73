/*
 * Takes a line blocker through two phases, growth and loss, and then through its removal. The
 * blocker's own module keeps the phase, the health, the segments and the two marks; the module of
 * a child entity drives the picture and its clips and reads phase and health from the first. The
 * child's TransitionToRemovalAnimation ends both phases: while the line grows it turns both
 * modules round through their FinishGrowing, and after that it starts the removal, at whose end
 * Update has the blocker end its segments and itself. The blocker must turn first, because the
 * same length means a different progress in each phase.
 */
#include "match3/blockers/varying_line.h"

#include "engine/base/enum_names.h"
#include "match3/core/entities/children.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/levels/level_data.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/pieces/line_blocker_views.h"

namespace match3 {

namespace {

// The entity leaves the grid before its coordinates change and returns only when cell and order
// are both set, so that it is attached under its new values.
void MoveTo(IEntity& entity, GridCoordinates cell, int orderOffset) {
    entity.TryDetachFromGrid();
    entity.Position().TrySetUnattachedCoordinates(cell);
    entity.Position().TrySetAdditionalOrderOffset(orderOffset);
    // The cell may lie beyond the board, where a picture can begin.
    const bool isOnBoard = static_cast<bool>(entity.Grid()->TryGetLocation(cell));
    entity.TryAttachToGrid(isOnBoard ? EntityAttachmentModeEnum::DontCheckCollision : EntityAttachmentModeEnum::DontAddToGridLocation);
}

}  // namespace

VaryingLineBlockerBehaviourModule::VaryingLineBlockerBehaviourModule(IEntity& entity,
                                                                     const VaryingLineBlockerBehaviourExtraProxySO& settings,
                                                                     const EntityData* entityData)
    : GrowingEntityBehaviourModule(entity, settings), m_extraProxy(settings), m_currentDirection(settings.direction) {
    // This one number is both the length at which the line turns round and the count of hits that
    // it takes afterwards. Without a "Health" property it is 1.
    m_initialHealth = EntityData::PropertyOr(entityData, "Health", 1);
}

void VaryingLineBlockerBehaviourModule::Initialise() {
    GrowingEntityBehaviourModule::Initialise();
    OnInitialiseShorteningEntity.Add(this, &VaryingLineBlockerBehaviourModule::PositionEndIndicator);
}

// Moves just one mark, depending on the direction, and leaves the other where it is; both are
// remembered for the removal. With health 4 and the line at (2, 5), a line to the left gets its
// exit mark at (6, 5) with order offset -4, and one to the right its entry mark at (-2, 5) with
// offset 4. The order offset thus undoes the shift in x.
void VaryingLineBlockerBehaviourModule::PositionEndIndicator(int) {
    const GridCoordinates origin = Entity().Position().Coordinates();
    const GridCoordinates full{m_initialHealth, 0};
    for (IEntity* child : Entity().Children()->ChildEntities()) {
        if (child->EntityType() == m_extraProxy.exitIndicatorEntityType) {
            if (m_currentDirection == Direction::Left) MoveTo(*child, origin + full, -m_initialHealth);
            m_endIndicatorChild = child;
        } else if (child->EntityType() == m_extraProxy.entryIndicatorEntityType) {
            if (m_currentDirection == Direction::Right) MoveTo(*child, origin - full, m_initialHealth);
            m_entryIndicatorChild = child;
        }
    }
}

void VaryingLineBlockerBehaviourModule::OnVisualProgressUpdateCompleted() {
    if (m_growing) GrowingEntityBehaviourModule::OnVisualProgressUpdateCompleted();
}

void VaryingLineBlockerBehaviourModule::UpdateLineLength(const std::vector<IEntityHealth*>& healths) {
    if (m_growing) {
        GrowingEntityBehaviourModule::UpdateLineLength(healths);
    } else if (m_currentHealth > 0) {
        RemoveOldestSegment();
    }
}

// Removes the segment that has been there for the longest time, wherever the hit was.
void VaryingLineBlockerBehaviourModule::RemoveOldestSegment() {
    if (m_damageableSegments.empty()) return;
    IEntity& oldest = *m_damageableSegments.front();
    m_damageableSegments.erase(m_damageableSegments.begin());
    --m_currentHealth;
    // The listener goes before the segment is ended, so that a change of health in the dying
    // segment can't cost the line another one.
    if (oldest.Health()) oldest.Health()->OnHealthModifiedEvent.Remove(this, &VaryingLineBlockerBehaviourModule::UpdateLineLength);
    TryEndLifecycle(oldest, EntityLifecycleEndFlagsEnum::None);
}

void VaryingLineBlockerBehaviourModule::FinishGrowing() {
    // The phase changes before the health does. If the new health is reported back to
    // UpdateLineLength, the line neither grows nor loses a segment, since m_currentHealth is still
    // 0 at that point.
    m_growing = false;
    if (Entity().Health()) Entity().Health()->TryModifyHealth(m_initialHealth);
    m_currentHealth = m_initialHealth;
    m_currentDirection = Entity().Grid()->Format().GetInverseDirection(m_currentDirection);
    const GridCoordinates origin = Entity().Position().Coordinates();
    const GridCoordinates full{m_initialHealth, 0};
    // The base version is called by name because the override does nothing once m_growing is
    // false.
    GrowingEntityBehaviourModule::RebuildEntityUnits(1, Height());
    // The direction has already been reversed here, so Right means a line that grew to the left.
    // With health 4 such a line goes from (2, 5) to (6, 5), the same shift that
    // PositionEndIndicator gave its exit mark.
    MoveTo(Entity(), m_currentDirection == Direction::Right ? origin + full : origin - full, 0);
    // Hits that came while the line turned round have made it longer than it may be: the surplus goes.
    const int surplus = std::min(m_initialHealth, m_newLineLength - m_initialHealth);
    // With health 4 and a new length of 6 the surplus is 2, and the segments at 1 and 0 go, the
    // oldest ones. Going backwards keeps the lower indices valid after each erase. A surplus of
    // zero or less removes nothing.
    for (int i = surplus - 1; i >= 0; --i) {
        EndSegment(*m_damageableSegments.at(static_cast<std::size_t>(i)));
        m_damageableSegments.erase(m_damageableSegments.begin() + i);
    }
    m_newLineLength = m_cachedLineLength = m_initialHealth;
}

// While the line shrinks, only its segments hold cells.
void VaryingLineBlockerBehaviourModule::RebuildEntityUnits(int width, int height) {
    if (m_growing) GrowingEntityBehaviourModule::RebuildEntityUnits(width, height);
}

void VaryingLineBlockerBehaviourModule::PlayRemovalAnimation() {
    RemoveIndicator(m_entryIndicatorChild, m_extraProxy.entryIndicatorRemovalAnimation);
    RemoveIndicator(m_endIndicatorChild, m_extraProxy.exitIndicatorRemovalAnimation);
}

void VaryingLineBlockerBehaviourModule::RemoveIndicator(Maybe<IEntity> indicator, const EVDAnimationSpecification& specification) {
    if (!indicator || !AddAnimationDriver(*indicator, indicator->EntityType() + "Removal", specification, true)) return;
    auto& lifetime = Entity().Match().New<EntityLifetimeModule>(*indicator);
    indicator->SetLifetime(lifetime);
    // The mark lives exactly as long as its removal animation is set to last, which is why
    // RemoveEntities passes over it.
    lifetime.SetLifetime(specification.animationDuration);
}

void VaryingLineBlockerBehaviourModule::RemoveEntities() {
    // A copy of the list, so that the loop doesn't depend on what ending a child does to the
    // original.
    const std::vector<IEntity*> children = Entity().Children()->ChildEntities();
    for (IEntity* child : children) {
        if (child == m_entryIndicatorChild.Get() || child == m_endIndicatorChild.Get()) continue;
        EndSegment(*child);
    }
    TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::None);
}

void VaryingLineBlockerLineBehaviourModule::SetupAnimation(IEntity& entity) {
    // The blocker is looked up before the base class sets up the animation, because
    // SetupShorteningAnimation needs its health to cut the clip.
    const Maybe<IEntity> line = entity.Parent();
    m_parentBehaviourModule = line ? TryGetBehaviourModule<VaryingLineBlockerBehaviourModule>(*line) : nullptr;
    GrowingEntityLineBehaviourModule::SetupAnimation(entity);
    m_idleAnimationViewDriver = AddAnimationDriver(entity, "Idle", Settings().idleAnimationSpecification, true);
}

void VaryingLineBlockerLineBehaviourModule::SetupShorteningAnimation(const EVDAnimationSpecification& specification, IEntity& entity,
                                                                     const Pairings& pairings) {
    GrowingEntityLineBehaviourModule::SetupShorteningAnimation(specification, entity, pairings);
    if (!m_parentBehaviourModule || !HasAnimation()) return;
    // The clip is cut to the cells over which this line varies.
    const LineDirectionAnimationPairing& pairing = m_shorteningAnimationPairing;
    const Number length = pairing.animationLength * AsProgress(m_parentBehaviourModule->InitialHealth());
    Animation().SetAnimation(EntityViewAnimation(pairing.animationID, length, false));
}

void VaryingLineBlockerLineBehaviourModule::SetShorteningLength(int length) {
    GrowingEntityLineBehaviourModule::SetShorteningLength(length);
    // Takes the blocker's full health, not its current one, which is still 0 while the line grows.
    m_health = m_parentBehaviourModule->InitialHealth();
    // The clip's length depends on the line's health, which is known only now.
    SetupShorteningAnimation(Settings().animationSpecification, Entity(), Settings().lineDirectionAnimationPairings);
    m_targetAnimationProgress = 0;
    m_completedAnimationProgress = 1;
    if (const Maybe<IEntityView> view = TryGetMainView(Entity())) m_varyingLineBlockerViewMono = view->TryGet<IVaryingLineBlocker>().Get();
    if (!m_varyingLineBlockerViewMono) return;
    m_varyingLineBlockerViewMono->SetAnimationProgress(0, true, m_shorteningAnimationPairing.direction, m_health);
}

// Progress runs from 0 to 1 in both phases. With health 4, length 1 gives 1 / 4 = 0.25 while the
// line grows and (4 - 1) / 4 = 0.75 while it shrinks. The lower bound of 1 avoids a division by
// zero.
Number VaryingLineBlockerLineBehaviourModule::TargetFor(int length) const {
    const int full = std::max(m_parentBehaviourModule->InitialHealth(), 1);
    return static_cast<Number>(m_parentBehaviourModule->Growing() ? length : full - length) / static_cast<Number>(full);
}

void VaryingLineBlockerLineBehaviourModule::CreatePlaceholder(int length, NumberVector2 position) {
    m_targetAnimationProgress = TargetFor(length);
    GrowingEntityLineBehaviourModule::CreatePlaceholder(length, position);
}

void VaryingLineBlockerLineBehaviourModule::ShowTarget(int health) {
    if (!m_varyingLineBlockerViewMono) return;
    // The smaller value wins, so a line that is hit beyond its full length doesn't overshoot:
    // length 6 with health 4 gives 1.5, and a completed progress of 1 holds it at 1.
    m_varyingLineBlockerViewMono->SetTargetProgress(Progress(), Min(m_targetAnimationProgress, m_completedAnimationProgress),
                                                    m_parentBehaviourModule->Growing(), m_shorteningAnimationPairing.direction, health);
}

void VaryingLineBlockerLineBehaviourModule::UpdateShorteningLength(int newLength, NumberVector2 position) {
    if (m_isRemoving) return;
    if (m_parentBehaviourModule->Growing()) {
        GrowingEntityLineBehaviourModule::UpdateShorteningLength(newLength, position);
        ShowTarget(m_health);
        return;
    }
    // The shrinking phase doesn't use the base method, so target, placeholder and messages are
    // handled here. A target of 0 means that the line still has its full length, and the clip then
    // starts from the beginning.
    m_targetAnimationProgress = TargetFor(newLength);
    if (m_targetAnimationProgress == 0) SetProgress(0);
    ShowTarget(m_parentBehaviourModule->InitialHealth());
    CreatePlaceholder(newLength, position);
    SendUpdateLengthMessages(Settings().updateLineLengthMessages);
}

void VaryingLineBlockerLineBehaviourModule::FinishGrowing() {
    VaryingLineBlockerBehaviourModule& line = *m_parentBehaviourModule;
    // Has to come first: it switches the phase that TargetFor reads and sets the health that is
    // read below. The full length then gives a target of 0.
    line.FinishGrowing();
    m_direction = Entity().Grid()->Format().GetInverseDirection(m_direction);
    SetupShorteningAnimation(Settings().animationSpecification, Entity(), Settings().lineDirectionAnimationPairings);
    m_highestSeenPlaceholderValue = 0;
    m_health = line.CurrentHealth();
    const int full = line.InitialHealth();
    // Cell and order offset shift by the same amount in opposite senses. For a line that now runs
    // right, with a maximum length of 10, an initial length of 1 and health 4, the offset is 10 -
    // 1 - 4 = 5, so x = 7 becomes 2 with order offset 5.
    const int offset = m_direction == Direction::Right ? m_maxLength - m_initialLineLength - full : full;
    MoveTo(Entity(), Entity().Position().Coordinates() - GridCoordinates{offset, 0}, offset);
    m_targetAnimationProgress = TargetFor(m_health);
    m_completedAnimationProgress = m_removalAnimationProgress = 1;
    SetProgress(0);
    ShowTarget(m_health);
}

void VaryingLineBlockerLineBehaviourModule::Update() {
    ScheduleUpdateNextFrame();
    if (!m_parentBehaviourModule) return;
    if (m_isRemoving) {
        // The base update is skipped during the removal, so activity is reported and the clip
        // moved on here. Without a clip the entities go at once.
        ReportActivity();
        if (HasAnimation()) Animation().Update(Delta());
        if (!HasAnimation() || Animation().Complete()) m_parentBehaviourModule->RemoveEntities();
        return;
    }
    GrowingEntityLineBehaviourModule::Update();
    // The end of the picture's clip isn't waited for: the line's own clip has to pass the last cell, with or without a picture.
    if (m_varyingLineBlockerViewMono) m_varyingLineBlockerViewMono->TryUpdateAnimations(Delta());
}

void VaryingLineBlockerLineBehaviourModule::TransitionToRemovalAnimation() {
    // A second call during the removal would start the clip again from the beginning.
    if (m_isRemoving) return;
    if (m_parentBehaviourModule->Growing()) {
        FinishGrowing();
        return;
    }
    m_isRemoving = true;
    if (m_idleAnimationViewDriver) m_idleAnimationViewDriver->SetActive(false);
    const EntityViewAnimation& removal = Settings().removalAnimationSpecification;
    // The clip's name is the configured name followed by that of the current direction, which is
    // the reversed one, as the line has turned round by now.
    PlayInstead(EntityViewAnimation(removal.Name() + std::string(engine::EnumName(m_direction)), removal.Duration(), false));
    m_parentBehaviourModule->PlayRemovalAnimation();
}

}  // namespace match3
