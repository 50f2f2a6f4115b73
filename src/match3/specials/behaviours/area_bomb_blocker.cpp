/*
 * Runs a chain of blockers that are destroyed in order while one travelling piece moves along it.
 * The first blocker of a linked group makes the piece and becomes vulnerable; the others wait,
 * locked as targets. When a blocker's health is used up, LocateNextTarget sends the piece to the
 * blocker with the next order, which plays its activating animation and can be damaged once the
 * piece arrives. A blocker without a group has the piece collected instead. The travelling module
 * picks animations by the way the piece faces, and its Update drives landing, damage and
 * collection.
 */
#include "match3/specials/behaviours/area_bomb_blocker.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/linked_groups.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/levels/level_data.h"
#include "match3/core/objectives/objective_claimer.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/objectives/target.h"
#include "match3/dynamics/damage/damage_filter.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/damage/damage_specification.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/movement/claim.h"
#include "match3/specials/behaviours/travel_settings.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<AreaBombBlockerBehaviourExtraProxySO> s_blocker;
static const engine::Registered<AreaBombBlockerTravellingEntityBehaviourExtraProxySO> s_traveller;

namespace {

// Turns a piece that faces right as it flies to the counter.
class AreaBombBlockerTravellingEntityClaimLifecycleDelegate : public EntityObjectiveClaimLifecycleDelegate {
public:
    AreaBombBlockerTravellingEntityClaimLifecycleDelegate(const LifecycleSpecification& specification, bool shouldFlip, EVDVector3& scale)
        : EntityObjectiveClaimLifecycleDelegate(specification), m_shouldFlip(shouldFlip), m_scaleEVD(scale) {}

protected:
    Maybe<EntityViewAnimationInstance> CreateInitialAnimationInstance() override {
        // Negating x mirrors the piece: a scale of (1, 1, 1) becomes (-1, 1, 1). It multiplies the
        // present value, so any scaling already there is kept.
        if (m_shouldFlip) m_scaleEVD.SetValue(m_scaleEVD.Value() * NumberVector3(-1, 1, 1));
        return EntityObjectiveClaimLifecycleDelegate::CreateInitialAnimationInstance();
    }

private:
    bool m_shouldFlip;
    // Held by reference, so the driver must outlive this delegate.
    EVDVector3& m_scaleEVD;
};

EntityViewAnimation WithSuffix(const EntityViewAnimation& animation, const std::string& suffix) {
    // Duration and looping are taken over unchanged; the suffix only selects another animation by
    // name.
    return {animation.Name() + suffix, animation.Duration(), animation.Loop()};
}

EntityViewAnimation WithSuffix(const EVDAnimationSpecification& specification, const std::string& suffix) {
    return WithSuffix(ViewSpecificationUtils::CreateEntityViewAnimation(specification), suffix);
}

EntityViewAnimationInstance& PlaySequence(MatchLife& match, const std::vector<EntityViewAnimation>& animations) {
    auto& instance = match.New<EntityViewAnimationSequenceInstance>(animations);
    instance.SetTimeRate(1);
    return instance;
}

}  // namespace

void AreaBombBlockerBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("InactiveAnimation", inactiveAnimation)("ActivatingAnimation", activatingAnimation)("TravellingEntityType", travellingEntityType);
    f("DamageFilterSpecification", damageFilterSpecification);
}

void AreaBombBlockerTravellingEntityBehaviourExtraProxySO::Describe(engine::Fields& f) {
    // The base class describes its own travel fields first; those below come on top.
    TravellingBehaviourExtra::Describe(f);
    f("TravelStartRotationAnimationSpecification", travelStartRotationAnimation);
    f("TravelStartStraightAnimationSpecification", travelStartStraightAnimation)("LandingAnimationSpecification", landingAnimation);
    f("DamageAnimationSpecification", damageAnimation)("IdleAnimationSpecification", idleAnimation);
    f("CollectAnimationSpecification", collectAnimation)("LeftToRightAnimationSuffix", leftToRightAnimationSuffix);
    f("RightToLeftAnimationSuffix", rightToLeftAnimationSuffix)("ShadowLTRKey", shadowLTRKey)("ShadowRTLKey", shadowRTLKey);
    f("ShadowLeftKey", shadowLeftKey)("ShadowRightKey", shadowRightKey);
}

void AreaBombBlockerTravellingEntityBehaviourModule::Initialise() {
    MatchLife& match = Entity().Match();
    // The piece starts with the idle animation for facing left. The same driver later shows the
    // landing.
    auto& idle = EntityViewAnimationInstance::Play(match, WithSuffix(m_settings.idleAnimation, SuffixFor(true)), true);
    m_landingAnimationViewDriver = AddAnimationDriver(Entity(), "Landing/Idle", m_settings.landingAnimation, idle);
}

EntityViewAnimation AreaBombBlockerTravellingEntityBehaviourModule::GetDirectionalTravelStartAnimation(bool turnLeft) {
    // Compares the new direction with the one the piece still faces. Facing left and going left
    // plays the straight start with the left shadow; facing right and going left plays the
    // rotation with the right-to-left shadow. Callers must therefore update m_currentlyFacingLeft
    // after this call, not before. The shadow key is stored as a side effect.
    const bool goesOn = turnLeft == m_currentlyFacingLeft;
    m_shadowAnimationKey = turnLeft ? (goesOn ? m_settings.shadowLeftKey : m_settings.shadowRTLKey)
                                    : (goesOn ? m_settings.shadowRightKey : m_settings.shadowLTRKey);
    return WithSuffix(goesOn ? m_settings.travelStartStraightAnimation : m_settings.travelStartRotationAnimation, SuffixFor(turnLeft));
}

EntityViewAnimation AreaBombBlockerTravellingEntityBehaviourModule::FacingAnimation(const EVDAnimationSpecification& specification) const {
    return WithSuffix(specification, SuffixFor(m_currentlyFacingLeft));
}

void AreaBombBlockerTravellingEntityBehaviourModule::StartTravel(IEntity& target) {
    const TravelSettings& settings = ITravelSettingsHandler::Of(Entity());
    // A target in the same column counts as left.
    const bool isLeft = target.Position().Position().x <= Entity().Position().Position().x;
    m_travelling = true;
    // Clearing the flag lets OnLandingTriggered act once more for this flight, and switching the
    // driver off stops the idle or landing animation from covering the travel animation.
    m_landingAnimationStarted = false;
    if (m_landingAnimationViewDriver) m_landingAnimationViewDriver->SetActive(false);
    const EntityViewAnimation start = GetDirectionalTravelStartAnimation(isLeft);
    // Set between the two uses: the start animation needs the old direction, FacingAnimation below
    // the new one.
    m_currentlyFacingLeft = isLeft;
    if (const Maybe<IEntityView> view = TryGetMainView(Entity())) view->SetShadowAnimation(m_shadowAnimationKey);
    SetupTravel({.settings = settings,
                 .targetedEntity = target,
                 .targetEntityCentre = true,
                 .animation = PlaySequence(Entity().Match(), {start, FacingAnimation(settings.travelAnimationSpecification)})});
}

void AreaBombBlockerTravellingEntityBehaviourModule::OnLandingTriggered() {
    TravellingBehaviourModule::OnLandingTriggered();
    // Only the first trigger of a flight starts the landing; repeated ones would restart its
    // animation.
    if (std::exchange(m_landingAnimationStarted, true) || !m_landingAnimationViewDriver) return;
    m_landingAnimationViewDriver->SetActive(true);
    m_landingAnimationViewDriver->SetValue(PlaySequence(
        Entity().Match(),
        {FacingAnimation(m_settings.landingAnimation), FacingAnimation(ITravelSettingsHandler::Of(Entity()).idleAnimationSpecification)}));
    // Update has to run for the landing sequence to advance.
    ScheduleUpdateNextFrame();
}

void AreaBombBlockerTravellingEntityBehaviourModule::HitTarget() {
    TravellingBehaviourModule::HitTarget();
    // Read before listeners run and the travel stops, as the target is needed for the final
    // position.
    const NumberVector2 centre = TargetedEntity()->Position().Centre();
    // Through this event the blocker that was reached takes over the piece and becomes vulnerable.
    OnTravelCompleted.Raise(Entity());
    StopTravelling();
    if (Entity().View()) Entity().View()->Update();
    // Puts the piece exactly on the centre of its target, without attaching it to the grid.
    Entity().Position().TrySetUnattachedPosition(centre);
}

bool AreaBombBlockerTravellingEntityBehaviourModule::Advance(Maybe<EVDAnimation> driver) {
    // Returns true while the animation is still running. A missing driver or value counts as
    // finished, so callers clear their flags instead of waiting for an animation that does not
    // exist.
    if (!driver || !driver->Value()) return false;
    driver->Value()->Update(Delta());
    if (driver->Value()->Complete()) return false;
    ScheduleUpdateNextFrame();
    return true;
}

void AreaBombBlockerTravellingEntityBehaviourModule::Update() {
    TravellingBehaviourModule::Update();
    // The flag is tested first, so an animation is advanced only while its phase is on. The piece
    // counts as travelling until the landing sequence is through, not just until it reaches the
    // target.
    if (m_landingAnimationStarted && !Advance(m_landingAnimationViewDriver)) m_landingAnimationStarted = m_travelling = false;
    if (m_playingDamageAnimation && !Advance(m_damageAnimationViewDriver)) {
        m_playingDamageAnimation = false;
        if (m_damageAnimationViewDriver) m_damageAnimationViewDriver->SetActive(false);
    }
    if (m_collecting && !Advance(m_collectionAnimationViewDriver)) {
        m_collecting = false;
        // The lifecycle ends after the turn has been played, so the piece faces the counter before
        // it flies off.
        TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::Claim);
    }
}

void AreaBombBlockerTravellingEntityBehaviourModule::OnBaseHealthModified() {
    // In flight and while landing, hits on the blocker show no damage animation on the piece.
    if (m_travelling) return;
    // The driver is made at the first hit, without a value, and used again for later ones.
    if (!m_damageAnimationViewDriver) {
        m_damageAnimationViewDriver =
            AddAnimationDriver(Entity(), "Damage", m_settings.damageAnimation, Maybe<EntityViewAnimationInstance>());
    }
    if (!m_damageAnimationViewDriver) return;
    m_damageAnimationViewDriver->SetActive(true);
    // A hit during a running damage animation replaces it, so the animation starts from the
    // beginning.
    m_damageAnimationViewDriver->SetValue(
        EntityViewAnimationInstance::Play(Entity().Match(), FacingAnimation(m_settings.damageAnimation), false));
    m_playingDamageAnimation = true;
    ScheduleUpdateNextFrame();
}

void AreaBombBlockerTravellingEntityBehaviourModule::Collect() {
    MatchLife& match = Entity().Match();
    const auto objectives =
        Entity().Objective() ? Entity().Grid()->Objectives().TrackedObjectives().Find(Entity().Objective()->Context()) : nullptr;
    // Each step guards the next one, since the code below takes the front of both lists.
    const bool hasCounter = objectives && !objectives->empty() && !objectives->front()->ObjectiveClaimers.empty();
    const NumberVector2 here = Entity().Position().Position();
    // Without a counter the piece's own position is compared with itself, which is never less, so
    // it turns right. With the counter at x = 2 and the piece at x = 5 it turns left.
    const bool isLeft = (hasCounter ? objectives->front()->ObjectiveClaimers.front()->Location() : here).x < here.x;
    auto& turn = EntityViewAnimationInstance::Play(match, GetDirectionalTravelStartAnimation(isLeft), false);
    // As in StartTravel, the direction changes after the turn has been chosen from the old one.
    m_currentlyFacingLeft = isLeft;
    if (Entity().Lifecycle() && Entity().Lifecycle()->Specification()) {
        // The claim flight is mirrored when the piece goes right. The delegate is added before the
        // lifecycle is ended in Update, so that it is there when the claim begins.
        Entity().Lifecycle()->TryAddEndDelegate(match.New<AreaBombBlockerTravellingEntityClaimLifecycleDelegate>(
            *Entity().Lifecycle()->Specification(), !isLeft, ScaleViewDriver()));
    }
    m_collectionAnimationViewDriver = AddAnimationDriver(Entity(), "Collect", m_settings.collectAnimation, turn);
    m_collecting = true;
    ScheduleUpdateNextFrame();
}

AreaBombBlockerBehaviourModule::AreaBombBlockerBehaviourModule(IEntity& entity, const AreaBombBlockerBehaviourExtraProxySO& settings,
                                                               const EntityData* entityData)
    : EntityBehaviourModule(entity), m_settings(settings), m_order(EntityData::PropertyOr(entityData, "Order", -1)) {}

bool AreaBombBlockerBehaviourModule::IsFirstOfGroup() const {
    const Maybe<ILinkedEntityGroup> group = GroupOf(Entity());
    // A blocker without a group counts as first. The comparison is strict, so the blocker does not
    // rule itself out when it meets itself in the group. With orders 0, 1 and 2 only the blocker
    // with 0 is first.
    return !group || std::ranges::none_of(group->Entities(), [this](const IEntity* member) {
        const auto blocker = TryGetBehaviourModule<AreaBombBlockerBehaviourModule>(*member);
        return blocker && blocker->TargetingOrder() < m_order;
    });
}

void AreaBombBlockerBehaviourModule::NotifyGridPopulated() {
    if (IsFirstOfGroup()) {
        // The piece is not made here but in the next Update, which takes the flag back.
        m_shouldInstantiateTravellingEntity = true;
        Activate();
    } else {
        m_inactiveAnimationViewDriver =
            AddAnimationDriver(Entity(), m_settings.inactiveAnimation.animationName, m_settings.inactiveAnimation, true);
        // Keeps waiting blockers from being targeted; Activate lifts this lock.
        if (Entity().Target()) Entity().Target()->AddLock(this);
    }
    if (Entity().Pressable()) {
        Entity().Pressable()->OnInvalidTapTriggeredEvent.Add(this, &AreaBombBlockerBehaviourModule::TriggerInvalidTap);
    }
    ScheduleUpdateNextFrame();
}

// Makes the blocker vulnerable: it sets the damage filter from the settings, listens to its health
// and lifts the target lock. It runs at once for the first blocker and on the piece's arrival for
// the others. The entity must have damage and health modules, and the settings a damage filter.
void AreaBombBlockerBehaviourModule::Activate() {
    const SpecificDamageFilterSpecification& filter = *m_settings.damageFilterSpecification->specificDamageFilter;
    Entity().Damage()->SetSpecificDamageFilter(Entity().Match().New<UniqueSpecificDamageFilter>(filter.mask, filter.allowedReasons), 0);
    Entity().Health()->OnHealthDepleted.Add(this, &AreaBombBlockerBehaviourModule::LocateNextTarget);
    Entity().Health()->OnHealthModifiedEvent.Add(this, &AreaBombBlockerBehaviourModule::OnHealthModified);
    if (Entity().Target()) Entity().Target()->RemoveLock(this);
}

void AreaBombBlockerBehaviourModule::Update() {
    // The exchange clears the flag at once, so the piece is created a single time.
    if (std::exchange(m_shouldInstantiateTravellingEntity, false)) InstantiateTravellingEntity();
    if (m_activating) {
        // The driver needs no test, since OnStartActivating sets m_activating only if there is
        // one.
        m_inactiveAnimationViewDriver->Value()->Update(Delta());
        if (m_inactiveAnimationViewDriver->Value()->Complete()) {
            m_inactiveAnimationViewDriver->SetActive(false);
            m_activating = false;
        }
    }
    // Asks for another update every time, so the module runs in each frame.
    ScheduleUpdateNextFrame();
}

void AreaBombBlockerBehaviourModule::InstantiateTravellingEntity() {
    IGrid& grid = *Entity().Grid();
    m_travellingEntity = grid.EntityFactory().TryCreateEntity(m_settings.travellingEntityType);
    // The piece lies over the grid at the blocker's centre and takes up no cell. If it could not
    // be created, Traveller() returns none and callers leave out their part for it.
    if (m_travellingEntity) TryPlaceOverGrid(*m_travellingEntity, grid, Entity().Position().Centre());
}

Maybe<AreaBombBlockerTravellingEntityBehaviourModule> AreaBombBlockerBehaviourModule::Traveller() const {
    if (!m_travellingEntity) return {};
    return TryGetBehaviourModule<AreaBombBlockerTravellingEntityBehaviourModule>(*m_travellingEntity);
}

// Sends the travelling piece to the next blocker of the chain. Without a group this was the last one, and the piece is collected.
void AreaBombBlockerBehaviourModule::LocateNextTarget(IEntity&) {
    // Unsubscribes first, so one blocker hands the piece on a single time.
    Entity().Health()->OnHealthDepleted.Remove(this, &AreaBombBlockerBehaviourModule::LocateNextTarget);
    const auto traveller = Traveller();
    const Maybe<ILinkedEntityGroup> group = GroupOf(Entity());
    if (!group) {
        if (traveller) traveller->Collect();
        return;
    }
    for (IEntity* member : group->Entities()) {
        const auto next = TryGetBehaviourModule<AreaBombBlockerBehaviourModule>(*member);
        // A blocker of order 2 looks for order 3; gaps in the numbering are not bridged.
        if (!next || next->TargetingOrder() != m_order + 1) continue;
        if (traveller) {
            traveller->StartTravel(*member);
            // The next blocker, not this one, listens for the arrival, because it is the one to be
            // activated then.
            traveller->OnTravelCompleted.Add(next.Get(), &AreaBombBlockerBehaviourModule::OnTravellingEntityFinishedTravelling);
        }
        // The activating animation starts as the piece sets off, so it overlaps with the flight.
        next->OnStartActivating();
    }
}

void AreaBombBlockerBehaviourModule::OnStartActivating() {
    // The first blocker has no inactive animation and thus nothing to wake from.
    if (!m_inactiveAnimationViewDriver) return;
    m_inactiveAnimationViewDriver->SetValue(EntityViewAnimationInstance::Play(Entity().Match(), m_settings.activatingAnimation, false));
    m_activating = true;
}

void AreaBombBlockerBehaviourModule::OnTravellingEntityFinishedTravelling(IEntity& travellingEntity) {
    // Must be stored first, since Traveller() below finds the module through it. From here on this
    // blocker sends its hits and taps to the piece.
    m_travellingEntity = travellingEntity;
    // The piece flies on to further blockers later; without this, those arrivals would activate
    // this blocker again.
    Traveller()->OnTravelCompleted.Remove(this, &AreaBombBlockerBehaviourModule::OnTravellingEntityFinishedTravelling);
    Activate();
}

void AreaBombBlockerBehaviourModule::OnHealthModified(const std::vector<IEntityHealth*>&) {
    // The piece stands over the blocker, so it is the piece that shows the damage.
    if (const auto traveller = Traveller()) traveller->OnBaseHealthModified();
}

void AreaBombBlockerBehaviourModule::TriggerInvalidTap() {
    // A waiting blocker has no piece yet, so a tap on it plays nothing here.
    if (Traveller() && m_travellingEntity->Pressable()) m_travellingEntity->Pressable()->PlayInvalidTapAnimation({});
}

}  // namespace match3
