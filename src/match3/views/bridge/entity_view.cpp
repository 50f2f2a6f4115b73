/*
 * Keeps an entity's main view up to date and offers helpers that reach the view and add animation
 * drivers to it. Attaching the entity schedules the first update, and from then on the module
 * schedules itself frame by frame while it has a view. The helpers answer none where the module,
 * the view or the mixer is absent, so callers need no check of their own beforehand.
 */
#include "match3/views/bridge/entity_view.h"

#include "match3/core/entities/entity.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

void IEntityViewModule::TryDestroy() {
    if (m_main) m_main->Destroy();
}

void IEntityViewModule::Initialise() { Entity().OnEntityAttachedEvent.Add(this, &IEntityViewModule::ShowAtOnce); }

void IEntityViewModule::ShowAtOnce(IEntity&) { ScheduleUpdateThisFrame(); }

void IEntityViewModule::Update() {
    // Without a view no further frame is scheduled, so the updates stop until something such as
    // ShowAtOnce schedules one again.
    if (!m_main) return;
    m_main->Update(Delta());
    ScheduleUpdateNextFrame();
}

Maybe<IEntityView> TryGetMainView(const IEntity& entity) { return entity.View() ? entity.View()->Main() : Maybe<IEntityView>(); }

Maybe<EVDMAnimation> TryGetAnimationMixer(const IEntity& entity) {
    const Maybe<IEntityView> view = TryGetMainView(entity);
    return view ? view->Animation() : Maybe<EVDMAnimation>();
}

Maybe<EVDAnimation> AddAnimationDriver(IEntity& entity, std::string name, const EntityViewDriverSpecification& specification,
                                       Maybe<EntityViewAnimationInstance> animation) {
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(entity);
    if (!mixer) return {};
    auto& driver = entity.Match().New<EVDAnimation>(std::move(name), specification, animation);
    mixer->AddDriver(driver);
    return driver;
}

Maybe<EVDAnimation> AddAnimationDriver(IEntity& entity, std::string name, const EVDAnimationSpecification& specification, bool autoplay) {
    // Checked before Play, so that no animation is started that no mixer could show.
    if (!TryGetAnimationMixer(entity)) return {};
    auto& animation =
        EntityViewAnimationInstance::Play(entity.Match(), ViewSpecificationUtils::CreateEntityViewAnimation(specification), autoplay);
    return AddAnimationDriver(entity, std::move(name), specification, animation);
}

}  // namespace match3
