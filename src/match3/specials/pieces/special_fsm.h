#pragma once

#include "match3/core/basics/observable.h"
#include "match3/core/entities/entity_fsm.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/specials/pieces/special_specification.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

class EntitySpecialModule;
class IEntityView;
class IGridLocation;

enum class EntitySpecialFSMTransitionTypesEnum { NoTransition, ToIdle, ToActivating, ToActivated };

// When a combined special destroys the two that it was made of.
enum class DestroyMergingEntities { Never, OnActivating, OnActivated };

// The life of a special: it appears, waits until it is set off, charges, and has its effect, which ends it. This is what
// all kinds share; each kind has its own machine, which replaces some of the hooks.
class EntitySpecialFSM : public EnumeratedTransitionEntityFSMBase<EntitySpecialFSM, EntitySpecialFSMTransitionTypesEnum> {
public:
    using Result = EntitySpecialFSMTransitionTypesEnum;

    EntitySpecialFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                     DestroyMergingEntities destroyMergingEntities = DestroyMergingEntities::Never);

    // Begins the special's life. Call it when the entity has all its modules.
    void Init();

    ObservableBool IsSwappable;
    bool IsSetOff() const;

    // How the special came to the board: boosts brought along and gifts of the level are there at once.
    bool isPreGameBoost = false;
    bool isWinStreakBoost = false;
    bool spawnedByLevelMechanic = false;

protected:
    void LiftToOwnLayer();
    EntitySpecialFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                     DestroyMergingEntities destroyMergingEntities, std::span<const Transition> transitions);

    static const State k_spawning, k_idle, k_activating, k_activated, k_activatedNextFrame;
    static const Transition k_transitions[3], k_yieldingTransitions[3];

    virtual const State& GetStartState() const;
    virtual void EnterSpawning();
    virtual Result UpdateSpawning();
    void ExitSpawning();
    virtual void EnterIdle();
    virtual Result UpdateIdle();
    void ExitIdle();
    virtual void EnterActivating();
    virtual Result UpdateActivating();
    virtual void ExitActivating();
    virtual void EnterActivated();
    virtual Result UpdateActivated();

    EntitySpecialModule& SpecialModule() const { return m_specialModule; }
    const EntitySpecialSpecification& Specification() const { return m_specification; }
    bool DestroysMergingEntities() const { return m_destroyMergingEntities != DestroyMergingEntities::Never; }
    IGrid& Grid() const;
    GridCoordinates Cell() const;
    // The special's cell; none where the level has a hole and beyond its edges.
    Maybe<IGridLocation> LocationHere() const;
    Maybe<IEntityView> View() const;
    // The match's time step in this frame, by which effects go on. Animations go on by Delta(), the machine's own time step.
    Number FrameDelta() const;

    // How far the current state is; each begins with a progress of 0.
    Number Progress() const { return m_progress; }
    void SetDuration(Number seconds) { m_duration = seconds; }
    void UpdateProgress(Number step);

    // Shows an animation. The view plays it; the machine keeps time with it, also where nothing is to be seen.
    void PlayAnimation(const EntityViewAnimation& animation);
    EntityViewAnimationInstance& Animation() { return m_animation; }

    void ReportPositiveActivity();
    void DestroyMergedEntitiesIf(DestroyMergingEntities stage);
    // Hits the rings of its damage pattern that the progress has reached since the last call.
    void UpdateTimedDamageApplication(Number progress);

    // Keeps the player from doing anything until the lock is released. Locking again changes nothing.
    void LockGridInput();
    void ReleaseGridInput();

private:
    void CreateViewDrivers();
    void PlaySpawnAndIdleAnimations();
    const EntityViewAnimation& GetSpawningAnimation() const;
    void TrySetViewDriverLayerActive(bool active);

    EntitySpecialModule& m_specialModule;
    const EntitySpecialSpecification& m_specification;
    DestroyMergingEntities m_destroyMergingEntities;
    Number m_progress = 0;
    Number m_duration = 0;  // seconds
    int m_previousRange = 0;
    bool m_isGridInputLocked = false;

    Maybe<EVDVector3> m_positionViewDriver;
    Maybe<EVDVector3> m_scaleViewDriver;
    Maybe<EVDLayer> m_layerViewDriver;
    Maybe<EVDAnimation> m_animationViewDriver;
    EntityViewAnimationInstance m_animation{std::nullopt};
};

}  // namespace match3
