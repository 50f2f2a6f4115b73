/*
 * Takes a special from its appearance through idling and activating to its effect and its end.
 * Init builds the view drivers and starts the machine; after that the result of a state's update
 * selects the next transition. The timed states share one progress value and one duration, which
 * are set on entry and advanced by UpdateProgress, so a derived machine calls the base entry first
 * and then sets its own duration. Merged specials are destroyed in the stage that the machine was
 * built with. Derived machines can spread their damage over the activated stage with
 * UpdateTimedDamageApplication.
 */
#include "match3/specials/pieces/special_fsm.h"

#include "match3/core/entities/activatable.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/placeholder.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_command.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/specials/bombs/damage_pattern.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

// Spawning and idle report no activity of their own, so a special that just stands there does not
// keep the board busy. Their updates report activity themselves once the special has been set off.
constexpr EntitySpecialFSM::State EntitySpecialFSM::k_spawning = {.name = "Spawning",
                                                                  .onEntry = &EntitySpecialFSM::EnterSpawning,
                                                                  .onUpdate = &EntitySpecialFSM::UpdateSpawning,
                                                                  .onExit = &EntitySpecialFSM::ExitSpawning,
                                                                  .activityLevel = GridActivityLevelEnum::None,
                                                                  .autoUpdate = true};
constexpr EntitySpecialFSM::State EntitySpecialFSM::k_idle = {.name = "Idle",
                                                              .onEntry = &EntitySpecialFSM::EnterIdle,
                                                              .onUpdate = &EntitySpecialFSM::UpdateIdle,
                                                              .onExit = &EntitySpecialFSM::ExitIdle,
                                                              .activityLevel = GridActivityLevelEnum::None,
                                                              .autoUpdate = true};
constexpr EntitySpecialFSM::State EntitySpecialFSM::k_activating = {.name = "Activating",
                                                                    .onEntry = &EntitySpecialFSM::EnterActivating,
                                                                    .onUpdate = &EntitySpecialFSM::UpdateActivating,
                                                                    .onExit = &EntitySpecialFSM::ExitActivating,
                                                                    .autoUpdate = true};
// There is no exit handler, because no transition in the tables below leads out of this state; the
// entity ends in it.
constexpr EntitySpecialFSM::State EntitySpecialFSM::k_activated = {.name = "Activated",
                                                                   .onEntry = &EntitySpecialFSM::EnterActivated,
                                                                   .onUpdate = &EntitySpecialFSM::UpdateActivated,
                                                                   .activityFlags = GridActivityFlags::Special,
                                                                   .autoUpdate = true};
// Differs from k_activated just in the yield, which puts the entry off instead of running it
// straight after the activating stage.
constexpr EntitySpecialFSM::State EntitySpecialFSM::k_activatedNextFrame = {
    .name = "Activated",
    .onEntry = &EntitySpecialFSM::EnterActivated,
    .onUpdate = &EntitySpecialFSM::UpdateActivated,
    .activityFlags = GridActivityFlags::Special,
    .autoUpdate = true,
    .transitionYield = EntityFSMStateTransitionYieldEnum::YieldBeforeEntry};
// The states run in one direction with no way back. The order of the rows matters, since the next
// table takes the first two by index.
constexpr EntitySpecialFSM::Transition EntitySpecialFSM::k_transitions[3] = {
    {EntitySpecialFSMTransitionTypesEnum::ToIdle, &k_spawning, &k_idle},
    {EntitySpecialFSMTransitionTypesEnum::ToActivating, &k_idle, &k_activating},
    {EntitySpecialFSMTransitionTypesEnum::ToActivated, &k_activating, &k_activated}};
// For derived machines that want the pause before the activated stage; they hand it to the
// constructor that accepts a table.
constexpr EntitySpecialFSM::Transition EntitySpecialFSM::k_yieldingTransitions[3] = {
    k_transitions[0], k_transitions[1], {EntitySpecialFSMTransitionTypesEnum::ToActivated, &k_activating, &k_activatedNextFrame}};

namespace {

constexpr Number k_spawningDuration = 0.25f;
constexpr Number k_activatingDuration = 0.1f;
constexpr Number k_activatedDuration = 0.25f;
constexpr const char* k_driverName = "Special";

}  // namespace

EntitySpecialFSM::EntitySpecialFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                                   DestroyMergingEntities destroyMergingEntities)
    : EntitySpecialFSM(module, specification, destroyMergingEntities, k_transitions) {}

EntitySpecialFSM::EntitySpecialFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                                   DestroyMergingEntities destroyMergingEntities, std::span<const Transition> transitions)
    : EnumeratedTransitionEntityFSMBase(module, transitions),
      m_specialModule(module),
      m_specification(specification),
      m_destroyMergingEntities(destroyMergingEntities) {}

void EntitySpecialFSM::Init() {
    // The drivers must exist before the start, because the first state's entry already uses them,
    // for instance to hide the special.
    CreateViewDrivers();
    TryStart(GetStartState());
}

// A volatile special skips spawning and idling, so it does not wait to be set off or for the flow
// lock. The flag has to be set before Init to have this effect.
const EntitySpecialFSM::State& EntitySpecialFSM::GetStartState() const { return m_specialModule.Volatile() ? k_activating : k_spawning; }

void EntitySpecialFSM::CreateViewDrivers() {
    const Maybe<IEntityView> view = View();
    // Without a view the drivers stay null, which is why later code tests them before use.
    if (!view) return;
    MatchLife& match = Entity().Match();
    // Makes a driver that starts at the specified value and adds it to the mixer. A view without
    // that mixer gives an empty result.
    const auto addDriver = [&](auto mixer, const EVDVector3Specification& specification) -> Maybe<EVDVector3> {
        if (!mixer) return {};
        EVDVector3& driver = match.New<EVDVector3>(k_driverName, specification, specification.value);
        mixer->AddDriver(driver);
        return driver;
    };
    m_positionViewDriver = addDriver(view->Position(), m_specification.positionViewDriver);
    m_scaleViewDriver = addDriver(view->Scale(), m_specification.scaleViewDriver);
    if (view->Layer() && view->LayerProvider()) {
        const EVDLayerSpecification& layer = m_specification.layerViewDriver;
        m_layerViewDriver = match.New<EVDLayer>(k_driverName, layer, view->LayerProvider()->GetLayer(layer.layerName));
        // The layer starts switched off, so the special is drawn in its usual layer until
        // something lifts it.
        m_layerViewDriver->SetActive(false);
        view->Layer()->AddDriver(*m_layerViewDriver);
    }
    if (view->Animation()) {
        m_animation.SetAutoplay(true);
        m_animationViewDriver = match.New<EVDAnimation>(k_driverName, m_specification.fsmAnimationViewDriver, m_animation);
        view->Animation()->AddDriver(*m_animationViewDriver);
    }
}

// Hides the special while the pieces of its match draw together in its cell.
void EntitySpecialFSM::EnterSpawning() {
    m_progress = 0;
    m_duration = k_spawningDuration;
    IsSwappable.SetValue(true);
    if (!m_scaleViewDriver) return;
    constexpr float k_beforeAllOthers = -100;
    m_scaleViewDriver->SetActive(true);
    // The empty vector is a scale of zero, which makes the special invisible.
    m_scaleViewDriver->SetValue({});
    m_scaleViewDriver->SetPriority(k_beforeAllOthers);
}

EntitySpecialFSM::Result EntitySpecialFSM::UpdateSpawning() {
    UpdateProgress(Delta());
    // A special can be set off while it is still appearing. It finishes spawning first and idle
    // then reacts, but the board must not count as at rest until then.
    if (IsSetOff()) ReportPositiveActivity();
    // These specials skip the wait for the pieces of a match. The flags are read here and not on
    // entry, so they still count if they are set after Init.
    const bool isThereAtOnce = isPreGameBoost || isWinStreakBoost || spawnedByLevelMechanic;
    return isThereAtOnce || m_progress >= 1 ? Result::ToIdle : Result::NoTransition;
}

void EntitySpecialFSM::ExitSpawning() {
    // With the driver off, the zero scale no longer applies and the special can be seen.
    if (m_scaleViewDriver) m_scaleViewDriver->SetActive(false);
}

void EntitySpecialFSM::EnterIdle() {
    IsSwappable.SetValue(true);
    PlaySpawnAndIdleAnimations();
}

void EntitySpecialFSM::PlaySpawnAndIdleAnimations() {
    if (!m_animationViewDriver) return;
    // The appearance is played on entering idle, after the hidden spawning time has passed.
    PlayAnimation(GetSpawningAnimation());
    TrySetViewDriverLayerActive(true);
}

const EntityViewAnimation& EntitySpecialFSM::GetSpawningAnimation() const {
    // The win streak boost is tested first, so it wins if both flags are set.
    return isWinStreakBoost ? m_specification.winStreakBoostSpawningAnimation
           : isPreGameBoost ? m_specification.preGameBoostSpawningAnimation
                            : m_specification.spawningAnimation;
}

void EntitySpecialFSM::TrySetViewDriverLayerActive(bool active) {
    // Boosts alone are lifted while they appear; for other specials this does nothing, whether
    // switching on or off.
    if (m_layerViewDriver && (isPreGameBoost || isWinStreakBoost)) m_layerViewDriver->SetActive(active);
}

void EntitySpecialFSM::LiftToOwnLayer() {
    if (m_layerViewDriver) m_layerViewDriver->SetActive(true);
}

EntitySpecialFSM::Result EntitySpecialFSM::UpdateIdle() {
    m_animation.Update(Delta());
    // the appearance is over: the special's usual picture is seen again
    if (m_animationViewDriver && m_animationViewDriver->Active() && m_animation.Complete()) {
        TrySetViewDriverLayerActive(false);
        m_animationViewDriver->SetActive(false);
    }
    if (!IsSetOff()) return Result::NoTransition;
    ReportPositiveActivity();
    // If the lock is not granted, the special stays idle and tries again in the next update. The
    // activity reported above keeps the board from counting as at rest during the wait.
    return Entity().FlowLock().TryLock(m_specialModule) ? Result::ToActivating : Result::NoTransition;
}

// Whether the special has been set off. From then on the board is not at rest, although it may take a while until something is to
// be seen.
bool EntitySpecialFSM::IsSetOff() const {
    return (Entity().Pressable() && Entity().Pressable()->IsPressed()) || (Entity().Activatable() && Entity().Activatable()->IsActivated());
}

// A special may be set off before its appearance is over, and then UpdateIdle has not yet put it
// back into its usual layer.
void EntitySpecialFSM::ExitIdle() { TrySetViewDriverLayerActive(false); }

void EntitySpecialFSM::EnterActivating() {
    m_progress = 0;
    m_duration = k_activatingDuration;
    // From here on the special can no longer be swapped away while it goes off.
    IsSwappable.SetValue(false);
    if (m_positionViewDriver) m_positionViewDriver->SetActive(true);
}

EntitySpecialFSM::Result EntitySpecialFSM::UpdateActivating() {
    // The call is repeated in each update of this stage and does nothing if the machine was built
    // for another stage.
    DestroyMergedEntitiesIf(DestroyMergingEntities::OnActivating);
    // The base stages that follow idle advance by the match's own time step, while spawning and
    // idle use the delta given to the machine.
    UpdateProgress(FrameDelta());
    if (m_progress >= 1) return Result::ToActivated;
    ReportPositiveActivity();
    return Result::NoTransition;
}

void EntitySpecialFSM::ExitActivating() {
    if (m_positionViewDriver) m_positionViewDriver->SetActive(false);
}

void EntitySpecialFSM::EnterActivated() {
    // The count of rings starts over here, so an override that deals timed damage has to call this
    // base method.
    m_previousRange = 0;
    m_progress = 0;
    m_duration = k_activatedDuration;
    IsSwappable.SetValue(false);
}

EntitySpecialFSM::Result EntitySpecialFSM::UpdateActivated() {
    DestroyMergedEntitiesIf(DestroyMergingEntities::OnActivated);
    UpdateProgress(FrameDelta());
    // The progress stays at 1, so the request is repeated in later updates for as long as the
    // entity remains. Activity is reported until then.
    if (m_progress >= 1) Entity().Lifecycle()->TryEndLifecycle();
    ReportPositiveActivity();
    return Result::NoTransition;
}

// The grid pointer is followed without a test, so callers need an entity that has a grid;
// LockGridInput checks this first.
IGrid& EntitySpecialFSM::Grid() const { return *Entity().Grid(); }
GridCoordinates EntitySpecialFSM::Cell() const { return Entity().Position().Coordinates(); }
Maybe<IGridLocation> EntitySpecialFSM::LocationHere() const { return Grid().TryGetLocation(Cell()); }
Maybe<IEntityView> EntitySpecialFSM::View() const { return TryGetMainView(Entity()); }
Number EntitySpecialFSM::FrameDelta() const { return Entity().Match().Time().Delta(); }

// With a duration of 0.25 and steps of 0.1 the progress goes 0.4, 0.8 and then 1, cut down from
// 1.2. A duration of zero or less is complete at once, which also avoids a division by zero.
void EntitySpecialFSM::UpdateProgress(Number step) { m_progress = m_duration > 0 ? Min(m_progress + step / m_duration, 1) : 1; }

void EntitySpecialFSM::PlayAnimation(const EntityViewAnimation& animation) {
    m_animation.Restart(animation);
    // UpdateIdle switches the driver off after the appearance, so it has to be switched on again
    // for a later animation.
    if (m_animationViewDriver) m_animationViewDriver->SetActive(true);
}

void EntitySpecialFSM::ReportPositiveActivity() { Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None); }

void EntitySpecialFSM::DestroyMergedEntitiesIf(DestroyMergingEntities stage) {
    // A machine has a single stage for this, so a call from the other stage ends here. Either
    // merged special may be missing.
    if (m_destroyMergingEntities != stage) return;
    if (const Maybe<IEntity> active = m_specialModule.MergedEntityActive()) active->TryDestroy();
    if (const Maybe<IEntity> passive = m_specialModule.MergedEntityPassive()) passive->TryDestroy();
}

void EntitySpecialFSM::UpdateTimedDamageApplication(Number progress) {
    const match3::DamagePattern& pattern = m_specialModule.DamagePattern();
    // The number of rings due by now, counting the centre. With a range of 2, progress 0 gives 1,
    // progress 0.5 gives 2 and progress 1 gives 3, so ring 2 is hit at the very end.
    const int range = static_cast<int>(progress * static_cast<Number>(pattern.Range())) + 1;
    const GridCoordinates centre = Cell();
    std::vector<GridCoordinates> hit;
    // The member remembers how far the blast has come, so a ring is hit once, and a long frame
    // catches up on several rings.
    for (; m_previousRange < range; ++m_previousRange) {
        // The range may be larger than the number of rings. The surplus steps pass without damage
        // but are still counted.
        if (m_previousRange >= static_cast<int>(pattern.Offsets().size())) continue;
        for (const GridCoordinates offset : *pattern.Offsets()[static_cast<std::size_t>(m_previousRange)]) {
            const Maybe<IGridLocation> location = Grid().TryGetLocation(centre + offset);
            // Offsets can point beyond the board, where there is nothing to damage.
            if (!location) continue;
            hit.push_back(location->Coordinates());
            location->ApplyDamage(m_specialModule.Damage());
        }
    }
    // The hit cells are held after the loop, so no placeholder from this update is in place yet
    // while its rings are being damaged.
    for (const GridCoordinates cell : hit) CreatePlaceholder(Grid(), cell, m_specification.activatedPlaceholderDuration);
}

void EntitySpecialFSM::LockGridInput() {
    if (!Entity().Grid()) return;  // an entity without a grid is still being made
    // The flag lets a special lock the input once, however often this is called, so that a single
    // release matches it. It stays false if there was no grid, and a later call can still lock.
    if (!std::exchange(m_isGridInputLocked, true)) Grid().CommandProcessor().Lock();
}

void EntitySpecialFSM::ReleaseGridInput() {
    // Without a lock of its own the special releases nothing, and the grid is not touched, so the
    // call also works for an entity without one.
    if (std::exchange(m_isGridInputLocked, false)) Grid().CommandProcessor().Release();
}

}  // namespace match3
