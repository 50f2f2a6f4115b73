#include "match3/blockers/line_blocker.h"

#include "match3/blockers/shortening_entity.h"
#include "match3/core/entities/children.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/pressable.h"
#include "match3/specials/behaviours/generator.h"
#include "match3/specials/behaviours/spawning_container.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

Maybe<EVDAnimation> CreateAnimationViewDriver(IEntity& entity, const EVDAnimationSpecification& specification) {
    const EntityViewDriverSpecification settings{.priority = specification.priority, .strength = specification.strength};
    const EntityViewAnimation animation = ViewSpecificationUtils::CreateEntityViewAnimation(specification);
    return AddAnimationDriver(entity, "", settings, EntityViewAnimationInstance::Play(entity.Match(), animation, false));
}

Maybe<ShorteningEntityBehaviourModule> FindLine(const IEntity& part) {
    return part.Parent() ? TryGetBehaviourModule<ShorteningEntityBehaviourModule>(*part.Parent()) : nullptr;
}

void PlayInvalidTap(const IEntity& entity) {
    if (entity.Pressable()) entity.Pressable()->PlayInvalidTapAnimation(std::nullopt);
}

}  // namespace

void LineBlockerBaseBehaviourModule::Initialise() {
    Entity().OnEntityAttachedEvent.Add(this, &LineBlockerBaseBehaviourModule::SetupBaseAnimation);
    if (!Entity().Pressable()) return;
    Entity().Pressable()->OnInvalidTapTriggeredEvent.Add(this, &LineBlockerBaseBehaviourModule::OnInvalidTapTriggered);
}

void LineBlockerBaseBehaviourModule::SetupBaseAnimation(IEntity& entity) {
    entity.OnEntityAttachedEvent.Remove(this, &LineBlockerBaseBehaviourModule::SetupBaseAnimation);
    m_parentBehaviourModule = FindLine(entity);
    if (m_parentBehaviourModule) {
        m_parentBehaviourModule->OnUpdateVisualProgress.Add(this, &LineBlockerBaseBehaviourModule::UpdateVisualProgress);
    }
    m_animationViewDriver = CreateAnimationViewDriver(entity, m_extraProxy.animationSpecification);
    m_removalAnimationViewDriver = CreateAnimationViewDriver(entity, m_extraProxy.removalAnimationSpecification);
    if (m_removalAnimationViewDriver) m_removalAnimationViewDriver->SetActive(false);
}

void LineBlockerBaseBehaviourModule::UpdateVisualProgress(int newLength, NumberVector2) {
    m_removeOnAnimationCompletion = newLength == 0;
    ++m_numObjectiveEntitiesToSpawn;
    m_animationDelay = m_extraProxy.animationStartDelay;
}

void LineBlockerBaseBehaviourModule::Update() {
    ScheduleUpdateNextFrame();
    if (!m_animationViewDriver) return;
    if (m_removalAnimationViewDriver->Active()) {
        m_removalAnimationViewDriver->Value()->Update(Delta());
        ReportActivity();
        if (m_removalAnimationViewDriver->Value()->Complete()) Destroy();
    } else if (m_animationDelay > 0) {
        m_animationDelay -= Delta();
        ReportActivity();
    } else {
        PlayQueuedAnimations();
    }
}

void LineBlockerBaseBehaviourModule::PlayQueuedAnimations() {
    if (m_numObjectiveEntitiesToSpawn == 0) {
        m_animationViewDriver->Value()->SetTimeRate(0);
        return;
    }
    if (m_animationViewDriver->Value()->Complete()) RestartAnimation();
    EntityViewAnimationInstance& animation = *m_animationViewDriver->Value();
    animation.SetTimeRate(1);
    animation.Update(Delta());
    ReportActivity();
    const Number duration = animation.Animation()->Duration();
    // Each lost segment brings one token: after the delay, or when the animation ends before that.
    if (m_shouldSpawnEntityOnDelay && (animation.Complete() || m_extraProxy.spawnDelay <= animation.Progress() * duration)) {
        m_shouldSpawnEntityOnDelay = false;
        SpawnObjectiveEntity();
    }
    if (!animation.Complete()) return;
    --m_numObjectiveEntitiesToSpawn;
    if (m_numObjectiveEntitiesToSpawn == 0 && m_removeOnAnimationCompletion) m_removalAnimationViewDriver->SetActive(true);
}

void LineBlockerBaseBehaviourModule::RestartAnimation() {
    const auto show = [this](const EVDAnimationSpecification& specification) {
        m_animationViewDriver->SetValue(
            EntityViewAnimationInstance::Play(Entity().Match(), ViewSpecificationUtils::CreateEntityViewAnimation(specification), false));
    };
    m_shouldSpawnEntityOnDelay = true;
    show(m_extraProxy.idleAnimationSpecification);
    Entity().View()->Update();  // shows the idle animation in between, or the view wouldn't repeat the other one
    show(m_extraProxy.animationSpecification);
}

void LineBlockerBaseBehaviourModule::SpawnObjectiveEntity() {
    if (!m_extraProxy.spawnedEntityType.empty()) {
        SpawnObjectiveToken(Entity(), m_extraProxy.spawnedEntityType, Entity().Position().Position());
        return;
    }
    const auto generator = Entity().Parent() ? TryGetBehaviourModule<GeneratorBehaviourModule>(*Entity().Parent()) : nullptr;
    if (generator) generator->OnTryGenerateEntities();
}

void LineBlockerBaseBehaviourModule::Destroy() {
    if (const Maybe<IEntity> line = Entity().Parent()) {
        const std::vector<IEntity*> parts = line->Children()->ChildEntities();
        for (IEntity* part : parts) {
            if (part != &Entity()) part->TryDestroy();
        }
        line->TryDestroy();
    }
    Entity().TryDestroy();
}

void LineBlockerBaseBehaviourModule::OnInvalidTapTriggered() {
    if (m_parentBehaviourModule) m_parentBehaviourModule->OnInvalidTapTriggered();
}

void LineBlockerBaseBehaviourModule::PlayInvalidTapAnimation() { PlayInvalidTap(Entity()); }

LineBlockerLineBehaviourModule::LineBlockerLineBehaviourModule(IEntity& entity, const LineBlockerLineBehaviorExtraProxySO& settings)
    : ShorteningViewBehaviourModule(entity), m_extraProxy(settings) {
    m_placeholderEntityType = settings.placeholderEntityID;
}

void LineBlockerLineBehaviourModule::Initialise() {
    Entity().OnEntityAttachedEvent.Add(this, &LineBlockerLineBehaviourModule::SetupAnimation);
}

void LineBlockerLineBehaviourModule::SetupAnimation(IEntity& entity) {
    entity.OnEntityAttachedEvent.Remove(this, &LineBlockerLineBehaviourModule::SetupAnimation);
    m_parentBehaviourModule = FindLine(entity);
    if (m_parentBehaviourModule) {
        for (const LineDirectionAnimationPairing& pairing : m_extraProxy.lineDirectionAnimationPairings) {
            if (pairing.direction == m_parentBehaviourModule->LineDirection()) m_directionalShorteningVFX = pairing.animationVFX;
        }
    }
    SetupFromParentModule(entity);
    SetupShorteningAnimation(m_extraProxy.animationSpecification, entity, m_extraProxy.lineDirectionAnimationPairings);
}

void LineBlockerLineBehaviourModule::UpdateShorteningLength(int newLength, NumberVector2 position) {
    SendUpdateLengthMessages({m_directionalShorteningVFX});
    ShorteningViewBehaviourModule::UpdateShorteningLength(newLength, position);
    CreatePlaceholder(newLength, position);
    SendUpdateLengthMessages(m_extraProxy.updateLineLengthMessages);
}

void LineBlockerLineBehaviourModule::OnFinishedAnimatingShortening() {
    if (m_parentBehaviourModule) m_parentBehaviourModule->OnVisualProgressUpdateCompleted();
}

void LineBlockerLineBehaviourModule::PlayInvalidTapAnimation() { PlayInvalidTap(Entity()); }

}  // namespace match3
