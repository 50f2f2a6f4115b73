/*
 * Finds a target for a projectile, starts its flight and settles what happens on landing. Init
 * stores the bomb and the passenger, searches through TryLocateTarget and hands the result to the
 * travelling base class; a redirect runs the same search again. The search asks the level's
 * objectives first and otherwise draws a piece at random. A passenger is attached to the
 * projectile's view at the launch and dropped in HitTarget, where it gets back its grid and cell,
 * is woken up and is activated.
 */
#include "match3/specials/bombs/target_bomb_behaviour.h"

#include "engine/data/type_registry.h"
#include "match3/core/entities/activatable.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/objectives/target.h"
#include "match3/specials/behaviours/travel_settings.h"
#include "match3/specials/bombs/damage_pattern.h"
#include "match3/specials/pieces/special_module.h"
#include "match3/specials/pieces/special_views.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<TargetBombBehaviourExtraProxySO> s_targetBombBehaviour;

void TargetBombBehaviourModule::Init(const Launch& launch) {
    // Both members must be set before the search, since GetTarget reads the bomb's position and
    // damage pattern and also asks for the passenger.
    m_spawningEntity = launch.spawningEntity;
    m_passengerEntity = launch.passenger;
    // The assignment yields the member, so the reference is to the copy kept here and stays valid
    // when the bomb is gone.
    const TravelSettings& settings = m_travelSettings = ITravelSettingsHandler::Of(launch.spawningEntity);
    if (!TryLocateTarget()) {
        DestroyEntity(settings);
    } else {
        // TargetedEntity has been filled in by the successful search. With a passenger the landing
        // counts as indirect, because the dropped special goes off there.
        SetupTravel({.settings = settings,
                     .targetedEntity = TargetedEntity(),
                     .damageOnLanding = m_passengerEntity ? DamageOnLandingType::Indirect : DamageOnLandingType::Direct,
                     .targetEntityCentre = launch.targetEntityCentre,
                     .sendSpawnMessages = launch.sendSpawnMessages,
                     .destroyOnLanding = true,
                     .spawnOffset = launch.spawnOffset,
                     .spawningEntityDamage = launch.spawningEntity.Special()->Damage(),
                     .animation = EntityViewAnimationInstance::Play(Entity().Match(), TravelAnimation(settings), true)});
    }
    if (m_passengerEntity) TakePassenger();
}

EntityViewAnimation TargetBombBehaviourModule::TravelAnimation(const TravelSettings& settings) const {
    if (!m_passengerEntity) return ViewSpecificationUtils::CreateEntityViewAnimation(settings.travelAnimationSpecification);
    // The bomb is asked at the launch, while it still knows which of its two merged specials is
    // the passive one.
    const bool isPassive = m_passengerEntity == m_spawningEntity->Special()->MergedEntityPassive();
    return {isPassive ? settings.passiveOrbitingAnimationName : settings.activeOrbitingAnimationName, settings.orbitingAnimationDuration,
            false};
}

// The objectives come first; an objective's piece that cannot be aimed at after all is not replaced by another one.
bool TargetBombBehaviourModule::TryLocateTarget() {
    if (const Maybe<IEntity> target = GetTarget()) {
        // A piece without a target module has nothing to ask and is accepted as it is. One that
        // refuses leaves the targeted entity unchanged.
        if (target->Target() && !target->Target()->TryTargetEntity(Entity())) return false;
        SetTargetedEntity(target);
        return true;
    }
    const Maybe<IEntity> target = GetNonObjectiveTarget();
    if (target) SetTargetedEntity(target);
    return static_cast<bool>(target);
}

// Tells the objectives which cells the bomb's own pattern covers, so that they can take these into
// account. A bomb at (3, 4) with an offset of (1, 0) reports (4, 4).
Maybe<IEntity> TargetBombBehaviourModule::GetTarget() const {
    IEntitySpecialModule& special = *m_spawningEntity->Special();
    const GridCoordinates start = m_spawningEntity->Position().Coordinates();
    std::vector<GridCoordinates> damaged;
    for (const BlastRing* ring : special.DamagePattern().Offsets()) {
        for (const GridCoordinates offset : *ring) damaged.push_back(start + offset);
    }
    // A bomb without a pattern still reports the cell that it stands on.
    if (damaged.empty()) damaged = {start};
    return Entity().Grid()->Objectives().GetNextTargetEntity(
        {.targetingEntity = Entity(),
         .passenger = m_passengerEntity ? m_passengerEntity->Special()->PassengerEntityDamageSettings() : nullptr,
         .damagedCoordinates = std::move(damaged),
         .useStandardPriorities = !m_passengerEntity});
}

Maybe<IEntity> TargetBombBehaviourModule::GetNonObjectiveTarget() {
    engine::Random& random = Entity().Match().Random();
    const auto& attached = Entity().Grid()->AttachedEntities();
    std::vector<IEntity*> all(attached.begin(), attached.end());
    std::vector<IEntity*> candidates;
    std::ranges::copy_if(all, std::back_inserter(candidates),
                         [](IEntity* entity) { return entity->Damage() && entity->Target() && entity->Target()->CanTargetEntity(); });
    // One piece is drawn from the suitable ones; if there are none or it refuses, one is drawn
    // from everything attached to the grid. There are thus two draws at most, and the result can
    // be empty.
    for (const std::vector<IEntity*>& choice : {candidates, all}) {
        if (choice.empty()) continue;
        IEntity& chosen = *random.Choose(choice);
        // The second list is unfiltered, so a piece may have no target module. Success also tells
        // the piece that this projectile aims at it.
        if (chosen.Target() && chosen.Target()->TryTargetEntity(Entity())) return chosen;
    }
    return {};
}

void TargetBombBehaviourModule::TakePassenger() {
    IEntitySpecialModule& special = *m_passengerEntity->Special();
    special.SetIsPassenger(true);
    const Maybe<IEntityView> ownView = TryGetMainView(Entity());
    // Without a view or a handler this stays null, and DropPassenger then skips the detaching.
    if (ownView) m_comboHandler = ownView->TryGet<IAttachingSpecialComboHandler>();
    if (m_comboHandler) m_comboHandler->AttachActiveMergingEntity(*m_passengerEntity);

    const Maybe<IEntityView> view = TryGetMainView(*m_passengerEntity);
    if (!view) return;
    view->SetShadowVisibility(true);
    const auto settings = special.PassengerEntityDamageSettings();
    if (view->Animation() && settings) {
        const EVDAnimationSpecification& idle = settings->PassengerIdleAnimationSpecification();
        MatchLife& match = Entity().Match();
        // The driver is kept in a member so that DropPassenger can switch the idle animation off
        // again.
        m_passengerAnimationViewDriver = match.New<EVDAnimation>(
            "PassengerIdle", idle, EntityViewAnimationInstance::Play(match, ViewSpecificationUtils::CreateEntityViewAnimation(idle), true));
        view->Animation()->AddDriver(*m_passengerAnimationViewDriver);
    }
    view->Update(Delta());
}

void TargetBombBehaviourModule::HitTarget() {
    // The target is taken before the base step, so the drop does not depend on what that step
    // leaves in the targeted entity.
    IEntity& target = *TargetedEntity();
    TravellingBehaviourModule::HitTarget();
    if (m_passengerEntity) DropPassenger(target);
}

// Drops the special that the projectile carries where the target stands. It goes off at once.
void TargetBombBehaviourModule::DropPassenger(IEntity& target) {
    // The exchange clears the member, so the passenger cannot be dropped twice.
    IEntity& passenger = *std::exchange(m_passengerEntity, nullptr);
    if (m_comboHandler) m_comboHandler->DetachActiveMergingEntity(passenger);
    if (m_passengerAnimationViewDriver) m_passengerAnimationViewDriver->SetActive(false);
    // The swap that made the combined special took the passenger off its grid and suspended it. It
    // needs a grid and a cell again before it can work there.
    passenger.TryAssociateToGrid(*Entity().Grid());
    passenger.Position().TrySetUnattachedCoordinates(target.Position().Coordinates());
    passenger.Special()->SetSuspendFunctionality(false);
    // The flag has to be set before the activation so that the machine can see it when it reacts.
    // The projectile counts as what set the passenger off.
    passenger.Special()->SetSkipToActivated(true);
    passenger.Activatable()->TryActivate(Entity());
}

}  // namespace match3
