/*
 * Turns damage to a container into objective tokens until the open objectives need no more.
 * TryAcceptDamage spawns a token per point of damage, and a condition over the objectives calls
 * SetActivationState once enough are on their way. That either ends the container's lifecycle or
 * starts the deactivating animation, which Update follows up with the deactivated one. The token's
 * own behaviour, also here, ends the token's lifecycle and sets the layer of its view.
 */
#include "match3/specials/behaviours/spawning_container.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/objectives/target.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/pieces/small_views.h"

namespace match3 {

static const engine::Registered<SpawningContainerBehaviorExtraProxySO> s_containerExtra;
static const engine::Registered<SpawnedObjectiveTokenBehaviourExtraSO> s_tokenExtra;

void SpawningContainerBehaviorExtraProxySO::Describe(engine::Fields& f) {
    f("SpawnedEntityType", spawnedEntityType)("BaseAnimationViewDriver", baseAnimationViewDriver);
    f("ClaimAnimationViewDriver", claimAnimationViewDriver)("DeactivatingAnimationViewDriver", deactivatingAnimationViewDriver);
    f("DeactivatedAnimationViewDriver", deactivatedAnimationViewDriver)("DestroyMode", destroyMode);
    f("MaxSimultaneousDamage", maxSimultaneousDamage);
}

void SpawningContainerBehaviourModule::Initialise() {
    const EVDAnimationSpecification& base = m_settings.baseAnimationViewDriver;
    if (base.active && !base.animationName.empty()) AddAnimationDriver(Entity(), "SpawningContainerBase", base, true);
}

// Deactivates the container when enough tokens for all open objectives are on their way. The condition listens to each of these
// objectives; those that are complete already aren't among them.
void SpawningContainerBehaviourModule::SetupDeactivationCondition() {
    MatchLife& match = Entity().Match();
    m_deactivationCondition = match.New<AndLogicConditionListBase>(true);
    for (TrackedObjective* objective : Entity().Grid()->Objectives().GetValidObjectivesForContext(m_settings.spawnedEntityType)) {
        m_deactivationCondition->AddCondition(match.New<ObservableValueCondition<bool>>(objective->AllCollectablesSpawned, true));
    }
    m_deactivationCondition->ConditionChanged.Add(this, &SpawningContainerBehaviourModule::SetActivationState);
}

void SpawningContainerBehaviourModule::Update() {
    // Scheduled first, so that none of the returns below stops the updates.
    ScheduleUpdateNextFrame();
    // The condition is made in the first update and not in Initialise, so SetActivationState isn't
    // hooked before then.
    if (!m_deactivationCondition) SetupDeactivationCondition();
    if (m_claimAnimation && m_claimAnimation->Active()) {
        m_claimAnimation->Value()->Update(Delta());
        // The claim animation is switched off when it is complete, and SpawnToken switches the
        // same driver on again for the next token.
        m_claimAnimation->SetActive(!m_claimAnimation->Value()->Complete());
    }
    // In destroy mode m_deactivatingAnimation is never set, so the update ends here.
    if (!m_hasDeactivated || m_deactivationFinished || !m_deactivatingAnimation) return;
    m_deactivationTime += Delta();
    // The time has to exceed the duration: with a duration of 1 and steps of 0.5, the second
    // update reaches 1 and still waits, and the third goes on.
    if (m_deactivationTime <= m_settings.deactivatingAnimationViewDriver.animationDuration) return;
    AddAnimationDriver(Entity(), "SpawningContainerDeactivated", m_settings.deactivatedAnimationViewDriver, true);
    // Keeps later updates from adding the deactivated driver again.
    m_deactivationFinished = true;
}

// Damage amounts are negative, so the greater one is the weaker. With a damage of -5 and a limit
// of -2, the amount becomes -2 and two tokens are spawned. A limit of 0 or more leaves the amount
// as it is. The damage is accepted even when it spawns nothing, as after the deactivation.
bool SpawningContainerBehaviourModule::TryAcceptDamage(EntityDamageBase& damage) {
    int amount = damage.DamageAmount();
    if (m_settings.maxSimultaneousDamage < 0) amount = std::max(amount, m_settings.maxSimultaneousDamage);
    // The loop ends early when a token was the last one needed and has deactivated the container.
    for (; amount < 0 && !m_hasDeactivated; ++amount) SpawnToken();
    return true;
}

void SpawningContainerBehaviourModule::SpawnToken() {
    // If no token could be made, the claim animation doesn't play either.
    if (!SpawnObjectiveToken(Entity(), m_settings.spawnedEntityType, GetSpawnPosition())) return;
    if (m_claimAnimation) {
        m_claimAnimation->SetActive(true);
        m_claimAnimation->Value()->SetNormalisedProgress(0, true);  // starts anew even during the last token's animation
    } else {
        m_claimAnimation = AddAnimationDriver(Entity(), "SpawningContainerClaim", m_settings.claimAnimationViewDriver, false);
    }
}

// Prefers the place that the main view offers and falls back to the container's own position if
// there is no view or it has no such provider. The provider is asked anew for each token.
NumberVector2 SpawningContainerBehaviourModule::GetSpawnPosition() const {
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    const auto provider = view ? view->TryGet<IContainerDispensePositionProvider>() : Maybe<IContainerDispensePositionProvider>();
    return provider ? provider->GetNext() : Entity().Position().Position();
}

void SpawningContainerBehaviourModule::SetActivationState(bool isDone) {
    m_hasDeactivated = isDone;
    if (!isDone) return;
    if (m_settings.destroyMode) {
        // The lifecycle ends here, so neither the deactivating animation nor the decommissioning
        // of the target below takes place in this mode.
        TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::Destroy);
        return;
    }
    m_deactivatingAnimation =
        AddAnimationDriver(Entity(), "SpawningContainerDeactivating", m_settings.deactivatingAnimationViewDriver, true);
    if (Entity().Target()) Entity().Target()->DecommissionTarget();
}

void SpawnedObjectiveTokenBehaviourExtraSO::Describe(engine::Fields& f) {
    f("LayerSpecification", layerSpecification)("ObjectiveType", objectiveType, engine::FieldStyle::ByName);
}

void SpawnedObjectiveTokenBehaviourModule::SetupForCollection() {
    const bool isCollected = m_settings.objectiveType == ObjectiveTypeEnum::Collect;
    // Done before the view is looked at, so the lifecycle also ends for a token without a view or
    // layer. Only a Collect objective ends it as a claim.
    TryEndLifecycle(Entity(), isCollected ? EntityLifecycleEndFlagsEnum::Claim : EntityLifecycleEndFlagsEnum::None);
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    if (!view || !view->Layer() || !view->LayerProvider()) return;
    const EVDLayerSpecification& settings = m_settings.layerSpecification;
    // The layer is looked up by name through the provider of the token's own view, which is why
    // the check above asks for a provider as well as a layer.
    EVDLayer& driver = Entity().Match().New<EVDLayer>("Container", settings, view->LayerProvider()->GetLayer(settings.layerName));
    driver.SetActive(true);
    view->Layer()->AddDriver(driver);
}

}  // namespace match3
