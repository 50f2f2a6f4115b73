/*
 * Runs a blocker that collects pieces and then fires a projectile across the board. The
 * sub-objective module drives the first half through callbacks set up once the grid is populated:
 * arrivals play a progress animation, and completion swaps the idle animation for a closing one.
 * Update advances these and creates the projectile when the closing animation ends. From then on
 * the projectile's movement event takes over, damaging cells and leaving placeholders until the
 * flight passes the bounds, where placeholders, projectile and blocker are all removed. The flag
 * for completion is set once and never cleared.
 */
#include "match3/blockers/line_destruction_blocker.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "match3/blockers/objective_colour_entity_handler.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/board_space.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/movement/dynamics_module.h"
#include "match3/dynamics/movement/flow.h"
#include "match3/specials/behaviours/sub_objective.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<LineDestructionBlockerExtraProxySO> s_lineDestructionBlocker;

void LineDestructionBlockerExtraProxySO::Describe(engine::Fields& f) {
    f("IdleAnimationSpecification", idleAnimationSpecification);
    f("ObjectiveProgressAnimationSpecification", objectiveProgressAnimationSpecification);
    f("ObjectiveCompletedAnimationSpecification", objectiveCompletedAnimationSpecification);
    f("Direction", direction, engine::FieldStyle::ByName)("ProjectileEntityType", projectileEntityType);
    f("PlaceholderEntityType", placeholderEntityType)("ProjectileDamageAmount", projectileDamageAmount);
    f("GridBoundsOffset", gridBoundsOffset);
}

void LineDestructionBlockerBehaviourModule::Initialise() {
    m_animationViewDriver = AddAnimationDriver(Entity(), "Idle", m_extraProxy.idleAnimationSpecification, true);
    m_objectiveProgressAnimationViewDriver =
        AddAnimationDriver(Entity(), "ObjectiveProgress", m_extraProxy.objectiveProgressAnimationSpecification, false);
    // The progress driver stays inactive until a piece arrives, because UpdateAnimations takes an
    // active driver to mean that an animation is under way.
    if (m_objectiveProgressAnimationViewDriver) m_objectiveProgressAnimationViewDriver->SetActive(false);
}

void LineDestructionBlockerBehaviourModule::NotifyGridPopulated() { SetupObjective(); }

void LineDestructionBlockerBehaviourModule::SetupObjective() {
    const auto objective = TryGetBehaviourModule<SubObjectiveEntityBehaviourModule>(Entity());
    if (!objective) return;
    // The handler is fetched before the callbacks are handed over, since the claimer position
    // depends on it. Without a handler the pieces fly to the blocker's own place.
    m_handler = ColourHandlerOf(Entity()).Get();
    objective->SetupObjectiveView({.objectiveClaimerPosition = [this] { return GetObjectiveClaimerLocation(); },
                                   .onObjectiveEntityCollected = [this](IEntity& entity) { OnObjectiveEntityCollected(entity); },
                                   .onObjectiveCompleted = [this](bool completed) { OnObjectiveCompleted(completed); }});
    // A context that names no colour becomes Wildcard, which here means that no colour is shown on
    // the blocker. The value is kept, as the projectile is coloured with it later.
    m_objectiveColour = engine::ParseEnum<MatchColorEnum>(objective->ObjectiveContext()).value_or(MatchColorEnum::Wildcard);
    if (m_handler && m_objectiveColour != MatchColorEnum::Wildcard) m_handler->SetObjectiveColour(m_objectiveColour);
}

NumberVector2 LineDestructionBlockerBehaviourModule::GetObjectiveClaimerLocation() const {
    return m_handler ? m_handler->ObjectiveTargetPosition() : BoardToScene(Entity().Position().Position());
}

// Shows that a piece has arrived. An animation that is under way goes on and isn't begun again.
void LineDestructionBlockerBehaviourModule::OnObjectiveEntityCollected(IEntity&) {
    if (m_objectiveProgressAnimationViewDriver && !m_isObjectiveComplete) m_objectiveProgressAnimationViewDriver->SetActive(true);
}

void LineDestructionBlockerBehaviourModule::OnObjectiveCompleted(bool completed) {
    // The exchange lets only the first completion through, so a repeated call cannot restart the
    // closing animation. The flag is set only when there is an animation driver, and that is why
    // Update may use the driver without a test once the flag is true.
    if (!completed || !m_animationViewDriver || std::exchange(m_isObjectiveComplete, true)) return;
    m_objectiveProgressAnimationViewDriver->SetActive(false);
    m_animationViewDriver->SetValue(EntityViewAnimationInstance::Play(
        Entity().Match(), ViewSpecificationUtils::CreateEntityViewAnimation(m_extraProxy.objectiveCompletedAnimationSpecification), false));
}

void LineDestructionBlockerBehaviourModule::Update() {
    ScheduleUpdateNextFrame();
    // Comes before the report of activity: in the frame in which the closing animation ends, the
    // projectile is created first and the test below already sees it. In the other order there
    // could be a frame with no report between the two.
    if (m_animationViewDriver) UpdateAnimations();
    // Keeps the board busy, so that the level isn't lost before the projectile has done its work.
    if (m_isObjectiveComplete && (m_projectileEntity || !m_animationViewDriver->Value()->Complete())) {
        Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::Special);
    }
}

void LineDestructionBlockerBehaviourModule::UpdateAnimations() {
    if (m_objectiveProgressAnimationViewDriver->Active()) {
        EntityViewAnimationInstance& progress = *m_objectiveProgressAnimationViewDriver->Value();
        progress.Update(Delta());
        if (progress.Complete()) {
            m_objectiveProgressAnimationViewDriver->SetActive(false);
            // Rewinds the animation for the next piece. Left at its end, it would count as
            // complete at the first update after the next arrival.
            progress.SetNormalisedProgress(0);
        }
    }
    if (!m_isObjectiveComplete) return;
    m_animationViewDriver->Value()->Update(Delta());
    // The projectile member is not reset after the flight, so a second one is never fired. If
    // creation fails the member stays empty, and the next update tries again.
    if (m_animationViewDriver->Value()->Complete() && !m_projectileEntity) CreateProjectileEntity();
}

void LineDestructionBlockerBehaviourModule::CreateProjectileEntity() {
    IGrid& grid = *Entity().Grid();
    m_projectileEntity = grid.EntityFactory().TryCreateEntity(m_extraProxy.projectileEntityType);
    if (!m_projectileEntity) return;
    IEntity& projectile = *m_projectileEntity;
    PlaceOnGrid(projectile, grid, Entity().Position().Coordinates());
    if (const auto handler = ColourHandlerOf(projectile)) handler->SetObjectiveColour(m_objectiveColour);
    if (projectile.View()) projectile.View()->Update();
    if (projectile.Dynamics() && projectile.Dynamics()->Flow()) {
        projectile.Dynamics()->Flow()->BeganTravelToGridCoordinatesEvent.Add(
            this, &LineDestructionBlockerBehaviourModule::OnProjectileReachedNewCoordinates);
    }
    // The list is copied, because damage may change the entity's units while the loop runs. The
    // cells under the blocker are all hit here, at the start; the event handler deals with one
    // cell for each step of the flight.
    const std::vector<IEntityUnit*> units = Entity().Units();
    for (const IEntityUnit* unit : units) {
        if (unit->Location()) ApplyDamageToLocation(*unit->Location());
    }
}

void LineDestructionBlockerBehaviourModule::ApplyDamageToLocation(IGridLocation& location) {
    location.ApplyDamage(Entity().Match().New<EntityDamage>(*this, DamageScopeEnum::Location, m_extraProxy.projectileDamageAmount,
                                                            DamageReasonEnum::Special, true, true));
}

void LineDestructionBlockerBehaviourModule::OnProjectileReachedNewCoordinates(GridCoordinates cell) {
    // The event belongs to the projectile and can still come when the blocker is no longer valid.
    if (!Entity().Valid()) return;
    IGrid& grid = *Entity().Grid();
    // The lower bound is included and the upper one is not. On a board 9 cells wide with an offset
    // of 2, the flight goes on for columns -2 to 10 and ends at -3 or 11. Cells between the
    // board's edge and these bounds have no location, so nothing is hit or placed there.
    const NumberVector2 from = -m_extraProxy.gridBoundsOffset;
    const NumberVector2 to = NumberVector2(grid.Size()) + m_extraProxy.gridBoundsOffset;
    const NumberVector2 place = cell;
    if (place.x < from.x || place.y < from.y || place.x >= to.x || place.y >= to.y) {
        DestroyPlaceholders();
        return;
    }
    const Maybe<IGridLocation> location = grid.TryGetLocation(cell);
    if (!location) return;
    // Locations are gathered first and damaged afterwards, so that damage cannot alter the list of
    // units during the loop. Two units with the same location add it once, and it takes one hit. A
    // unit whose location is not the entered one is logged, but its location is still damaged.
    OneOrMore<IGridLocation*> locationsToDamage;
    for (const IEntityUnit* unit : location->ContainedUnits()) {
        if (!unit->Location() || !locationsToDamage.TryAddUnique(unit->Location().Get()) || unit->Location() == location) continue;
        foundation::LogUtils::WarningLog("Multiple locations detected in location ContainedUnits list - investigate further.");
    }
    for (IGridLocation* damaged : locationsToDamage) ApplyDamageToLocation(*damaged);
    // Placed after the damage, so that this hit cannot fall on the new placeholder.
    CreatePlaceholderEntity(cell);
}

void LineDestructionBlockerBehaviourModule::CreatePlaceholderEntity(GridCoordinates cell) {
    IGrid& grid = *Entity().Grid();
    const Maybe<IEntity> placeholder = CreateOnGrid(grid, m_extraProxy.placeholderEntityType, cell);
    if (!placeholder) return;
    m_placeholderEntities.Add(placeholder.Get());
}

// Ends the whole attack. The list is cleared straight after the placeholders are destroyed, so no
// pointers to them are kept, and the blocker itself goes last.
void LineDestructionBlockerBehaviourModule::DestroyPlaceholders() {
    for (IEntity* placeholder : m_placeholderEntities) placeholder->TryDestroy();
    m_placeholderEntities.Clear();
    TryEndLifecycle(*m_projectileEntity, EntityLifecycleEndFlagsEnum::None);
    TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::Destroy);
}

}  // namespace match3
