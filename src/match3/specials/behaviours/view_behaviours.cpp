/*
 * Drives small animations and visual effects on board entities. The animated behaviours add an
 * animation driver to their entity, either while initialising or once the entity is attached, and
 * then advance it by hand in Update, which asks for another frame as long as it has work left.
 * Events from outside, such as a change in the cell or in the health, put a new animation into the
 * driver, and Update plays it on. The driver may be missing, so the code tests for it before use.
 */
#include "match3/specials/behaviours/view_behaviours.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/basics/rng.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/session/session.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/pieces/tile_view.h"

namespace match3 {

static const engine::Registered<CoverBehaviourExtraProxySO> s_cover;
static const engine::Registered<PlayRandomAnimationBehaviourExtraProxySO> s_playRandomAnimation;
static const engine::Registered<RemoveOnAnimationCompletionBehaviourExtraProxySO> s_removeOnAnimationCompletion;

void CheckerboardEffectBehaviourModule::NotifyGridPopulated() {
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    const auto effect = view ? view->TryGet<ICheckerboardEffect>() : Maybe<ICheckerboardEffect>();
    if (!effect) return;
    const GridCoordinates cell = Entity().Position().Coordinates();
    // The parity of x + y flips between neighbouring cells: (2, 3) gives 5 and passes false, (3,
    // 3) gives 6 and passes true.
    effect->SetupCheckerboardEffect((cell.x + cell.y) % 2 == 0);
}

void CoverBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("PassThroughAnimation", passThroughAnimation)("RandomAnimationOptions", randomAnimationOptions);
}

void CoverBehaviourModule::Initialise() {
    m_passThroughAnimationViewDriver = AddAnimationDriver(Entity(), "CoverPassThrough", m_settings.passThroughAnimation, nullptr);
    // The driver stays off until the cell's contents change; ReceiveCallback then switches it on.
    if (m_passThroughAnimationViewDriver) m_passThroughAnimationViewDriver->SetActive(false);
    // Listening needs the entity's grid and cell, so an entity that isn't attached yet puts this
    // off until the attach event.
    if (Entity().AttachedToGrid()) {
        ListenToCell(Entity());
    } else {
        Entity().OnEntityAttachedEvent.Add(this, &CoverBehaviourModule::ListenToCell);
    }
}

void CoverBehaviourModule::ListenToCell(IEntity& entity) {
    const Maybe<IGridLocation> location = entity.Grid()->TryGetLocation(entity.Position().Coordinates());
    if (location) location->UnitsChangedCallbackList.AddListener(*this);
}

void CoverBehaviourModule::NotifyGridPopulated() { m_gridPopulated = true; }

void CoverBehaviourModule::Update() {
    // Polls in every frame until the board has come to rest, since ReceiveCallback ignores changes
    // before that. The flag is never cleared here, so pieces falling later don't silence the cover
    // again.
    if (!m_gridHasSettled) {
        m_gridHasSettled = Entity().Grid()->Session() && Entity().Grid()->Session()->GridHasSettled();
        ScheduleUpdateNextFrame();
    }
    const Maybe<EVDAnimation> driver = m_passThroughAnimationViewDriver;
    if (!driver || !driver->Active() || !driver->Value()) return;
    driver->Value()->Update(Delta());
    // A finished animation switches the driver off. The frame requested below then stops at the
    // test above and asks for no other, so the cover is idle until its cell changes again.
    driver->SetActive(!driver->Value()->Complete());
    ScheduleUpdateNextFrame();
}

void CoverBehaviourModule::ReceiveCallback(IGridLocation&) {
    const Maybe<EVDAnimation> driver = m_passThroughAnimationViewDriver;
    // Filling the board changes cells too, and the cover must not move for that, so both flags
    // have to be set first.
    if (!m_gridPopulated || !m_gridHasSettled || !driver) return;
    driver->SetActive(m_settings.passThroughAnimation.active);
    // A running animation is left to finish, so several pieces passing in quick succession don't
    // restart it. Update is already asking for its frames.
    if (driver->Value() && !driver->Value()->Complete()) return;
    const auto& options = m_settings.randomAnimationOptions;
    const EntityViewAnimation animation = options.empty()
                                              ? ViewSpecificationUtils::CreateEntityViewAnimation(m_settings.passThroughAnimation)
                                              : Entity().Match().Random().Choose(options);
    driver->SetValue(EntityViewAnimationInstance::Play(Entity().Match(), animation, false));
    ScheduleUpdateNextFrame();
}

void PlayRandomAnimationBehaviourExtraProxySO::HealthBasedRandomAnimationSpecification::Describe(engine::Fields& f) {
    f("Health", health)("RandomAnimations", randomAnimations);
}

void PlayRandomAnimationBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("AnimationSpecification", animationSpecification)("RandomAnimations", randomAnimations);
    f("DelayBetweenAnimations", delayBetweenAnimations);
}

void PlayRandomAnimationBehaviourModule::Initialise() {
    if (Entity().AssociatedToGrid()) {
        SetupAnimation(Entity());
    } else {
        Entity().OnEntityAttachedEvent.Add(this, &PlayRandomAnimationBehaviourModule::SetupAnimation);
    }
}

void PlayRandomAnimationBehaviourModule::SetupAnimation(IEntity& entity) {
    // The setup must happen once: if the listener stayed, attaching the entity again would add a
    // second driver and a second health listener.
    entity.OnEntityAttachedEvent.Remove(this, &PlayRandomAnimationBehaviourModule::SetupAnimation);
    m_animationViewDriver = AddAnimationDriver(entity, "RandomisedIdle", m_settings.animationSpecification, AssignRandomisedAnimation());
    if (m_animationViewDriver) m_animationViewDriver->SetActive(true);
    if (entity.Health()) entity.Health()->OnHealthModifiedEvent.Add(this, &PlayRandomAnimationBehaviourModule::OnHealthChanged);
    // The first wait is drawn between 0 and the full delay, so that entities set up together don't
    // all move in step. Later waits use the full delay.
    m_delay = entity.Grid()->Session()->RNG().NextNumber(0, m_settings.delayBetweenAnimations);
    ScheduleUpdateNextFrame();
}

Maybe<EntityViewAnimationInstance> PlayRandomAnimationBehaviourModule::AssignRandomisedAnimation() {
    const int health = GetLargestRemainingHealth(Entity());
    // The health picks the entry by position: health 1 uses entry 0 and health 3 uses entry 2.
    // With only two entries, health 3 gives no animation, and neither does health 0.
    if (health < 1 || health > static_cast<int>(m_settings.randomAnimations.size())) return {};
    const auto& animations = m_settings.randomAnimations[static_cast<std::size_t>(health - 1)].randomAnimations;
    if (animations.empty()) return {};
    const int index = Entity().Grid()->Session()->RNG().NextInt(0, static_cast<int>(animations.size()));
    return EntityViewAnimationInstance::Play(Entity().Match(), animations[static_cast<std::size_t>(index)], false);
}

void PlayRandomAnimationBehaviourModule::PlayAnother() {
    const Maybe<EntityViewAnimationInstance> animation = AssignRandomisedAnimation();
    // Without a new animation the old one stays in the driver. Callers must have checked the
    // driver.
    if (animation) m_animationViewDriver->SetValue(animation);
}

// Swaps the animation at once, even in mid-play, but leaves the wait alone. If 2 of 4 seconds had
// passed, the new animation plays first and then only the other 2 seconds are waited.
void PlayRandomAnimationBehaviourModule::OnHealthChanged(const std::vector<IEntityHealth*>&) {
    if (m_animationViewDriver) PlayAnother();
}

void PlayRandomAnimationBehaviourModule::Update() {
    // Requested before the early return, so that updates go on while the driver has nothing to
    // play; a health change may fill it later.
    ScheduleUpdateNextFrame();
    if (!m_animationViewDriver || !m_animationViewDriver->Active() || !m_animationViewDriver->Value()) return;
    // During the first loop this branch is skipped, so the time goes into the wait while the
    // picture stands still. Afterwards the wait starts to count only when the animation is
    // complete.
    if (!m_animationViewDriver->Value()->Complete() && !m_firstAnimationLoop) {
        m_animationViewDriver->Value()->Update(Delta());
    } else if (m_elapsedDelay < m_delay) {
        m_elapsedDelay += Delta();
    } else {
        m_elapsedDelay = 0;
        m_delay = m_settings.delayBetweenAnimations;
        m_firstAnimationLoop = false;
        PlayAnother();
    }
}

void RemoveOnAnimationCompletionBehaviourExtraProxySO::Describe(engine::Fields& f) { f("LifetimeAnimation", lifetimeAnimation); }

void RemoveOnAnimationCompletionBehaviourModule::Initialise() {
    m_animationViewDriver = AddAnimationDriver(Entity(), "RemoveAfterAnimationCompleted", m_settings.lifetimeAnimation, false);
    if (m_animationViewDriver) m_animationViewDriver->SetActive(true);
}

void RemoveOnAnimationCompletionBehaviourModule::Update() {
    if (!m_animationViewDriver) return;
    m_animationViewDriver->Value()->Update(Delta());
    // The entity ends in the same update that completes its animation, and no further frame is
    // requested then.
    if (m_animationViewDriver->Value()->Complete()) {
        TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::None);
    } else {
        ScheduleUpdateNextFrame();
    }
}

}  // namespace match3
