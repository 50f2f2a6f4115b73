/*
 * Two steps that play while a piece arrives on the board, each hanging an animation driver on the
 * entity's mixer. The landing runs by time: it waits for its animation, then attaches the entity
 * if its mode asks for that. The spawning animation runs by distance, reading its progress from
 * the flow. Both take their driver off the mixer before they report the end by returning true.
 */
#include "match3/dynamics/movement/arrival.h"

#include "match3/core/entities/entity.h"
#include "match3/dynamics/movement/flow.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

EntityGeneratedTravelEndedLifecycleDelegate::EntityGeneratedTravelEndedLifecycleDelegate(IEntity& entity,
                                                                                         const EVDAnimationSpecification& specification,
                                                                                         AttachToGridMode mode)
    : m_entity(entity), m_attachToGridMode(mode) {
    // Without a mixer or an active specification the driver stays empty, and the first update goes
    // straight on to attaching.
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(entity);
    if (!mixer || !specification.active) return;
    auto& animation =
        EntityViewAnimationInstance::Play(entity.Match(), ViewSpecificationUtils::CreateEntityViewAnimation(specification), false);
    m_viewDriver = entity.Match().New<EVDAnimation>("GeneratedTravelEnded", specification, animation);
    mixer->AddDriver(*m_viewDriver);
}

bool EntityGeneratedTravelEndedLifecycleDelegate::OnLifecycleDelegateUpdate(Number dt) {
    if (m_viewDriver) {
        m_viewDriver->Value()->Update(dt);
        if (!m_viewDriver->Value()->Complete()) return false;
        m_viewDriver->LeaveMixer();
    }
    // An entity that already joined the board is left as it is.
    if (m_attachToGridMode == AttachToGridMode::OnTravelDelegateEnd && !m_entity.AttachedToGrid()) {
        m_entity.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
    }
    return true;
}

EntitySpawningAnimationLifecycleDelegate::EntitySpawningAnimationLifecycleDelegate(MatchLife& match, EVDMAnimation& mixer,
                                                                                   const EVDAnimationSpecification& specification,
                                                                                   IEntityFlow& flow)
    : m_flow(flow),
      m_viewDriver(match.New<EVDAnimation>(
          "SpawningAnimation", specification,
          match.New<EntityViewAnimationInstance>(ViewSpecificationUtils::CreateEntityViewAnimation(specification)))) {
    // Switched on here without asking the specification's active flag, unlike the landing.
    m_viewDriver.SetActive(true);
    mixer.AddDriver(m_viewDriver);
}

bool EntitySpawningAnimationLifecycleDelegate::OnLifecycleDelegateUpdate(Number) {
    // Time plays no part: 0.25 cells flowed show a quarter of the animation, and 1.4 are capped to
    // 1, which ends it.
    const Number progress = Min(m_flow.DistanceFlowed(), k_fullTravelDistance);
    m_viewDriver.Value()->SetNormalisedProgress(progress);
    if (progress < k_fullTravelDistance) return false;
    m_viewDriver.LeaveMixer();
    return true;
}

}  // namespace match3
