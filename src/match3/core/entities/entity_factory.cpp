#include "match3/core/entities/entity_factory.h"

#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "match3/core/basics/debug_draw.h"
#include "match3/core/basics/profiler.h"
#include "match3/core/entities/children.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/linked_groups.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/levels/level_data.h"
#include "match3/core/objectives/objectives.h"
#include "match3/core/objectives/target.h"
#include "match3/core/session/session.h"
#include "match3/dynamics/damage/entity_damage_module.h"
#include "match3/dynamics/damage/health_module.h"
#include "match3/dynamics/lifecycle/destruction.h"
#include "match3/dynamics/lifecycle/lifecycle_module.h"
#include "match3/dynamics/lifecycle/modifier_module.h"
#include "match3/dynamics/matching/match_reduction.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/dynamics/movement/claim.h"
#include "match3/dynamics/movement/entity_dynamics_modules.h"
#include "match3/dynamics/movement/gravity_module.h"
#include "match3/dynamics/moves/shuffling_module.h"
#include "match3/dynamics/moves/swappable.h"
#include "match3/dynamics/spawning/colour_distribution.h"
#include "match3/dynamics/spawning/entity_spawner.h"
#include "match3/dynamics/spawning/regulator.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/specials/pieces/special_swap.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

template <class Delegate>
void AddDestruction(IEntity& entity, const EVDAnimationSpecification& driver, Number detachmentDeadline) {
    entity.Lifecycle()->TryAddEndDelegate(
        entity.Match().New<Delegate>(driver, ViewSpecificationUtils::CreateEntityViewAnimation(driver), detachmentDeadline));
}

}  // namespace

// What one entity is made from.
struct EntityFactory::Order {
    const EntitySpecification& specification;
    const EntityData* entityData;
    Maybe<IDistributionSetController> spawnerDistributionSet;
};

EntityFactory::EntityFactory(MatchLife& match, IEntityViewFactory& viewFactory, const IEntityLibrary& entityLibrary)
    : m_match(match), m_viewFactory(viewFactory), m_entityLibrary(entityLibrary) {}

void EntityFactory::PreCacheEntities() {
    const auto isCached = [](const EntitySpecification& type) { return type.view && type.view->preCache; };
    for (const EntitySpecification* specification : m_entityLibrary.GetSpecifications(isCached)) {
        m_viewFactory.CacheEntityView(*specification);
    }
}

Maybe<IEntity> EntityFactory::TryCreateEntity(std::string_view entityType, const EntityData* entityData,
                                              Maybe<IDistributionSetController> gridDistributionSet,
                                              Maybe<IDistributionSetController> spawnerDistributionSet) {
    const EntitySpecification* const specification = TryGetEntitySpecification(entityType);
    if (!specification) return {};
    const auto create = [&]() -> IEntity& {
        const BuilderDelegate* const delegate = m_builderDelegates.Find(entityType);
        return CreateEntity(
            {delegate ? (*delegate)(*specification, entityData, gridDistributionSet) : *specification, entityData, spawnerDistributionSet});
    };
    return m_session ? m_session->Profiler().Measure(SurrogateFor(specification->entityType), create) : create();
}

const IProfilable& EntityFactory::SurrogateFor(const std::string& entityType) {
    const IProfilable*& surrogate = m_profilableSurrogates[entityType];
    if (!surrogate) surrogate = &m_match.New<ProfilableSurrogate>("EntityFactory_" + entityType, Maybe<const IProfilable>(*this));
    return *surrogate;
}

IEntity& EntityFactory::CreateEntity(const Order& order) {
    const EntitySpecification& specification = order.specification;
    IEntity& entity = m_match.New<IEntity>(m_match, specification);
    if (order.entityData) entity.SetFlags(order.entityData->Flags());
    entity.TryCreateUnitsOverArea(EntityData::PropertyOr(order.entityData, "Width", specification.width),
                                  EntityData::PropertyOr(order.entityData, "Height", specification.height), specification.unitMap);
    if (specification.ghost) {
        for (IEntityUnit* unit : entity.Units()) unit->SetGhost(true);
    }
    CreateModules(order, entity);
    entity.Initialise();
    EntityCreatedEvent.Raise(specification, entity);
    return entity;
}

void EntityFactory::CreateModules(const Order& order, IEntity& entity) {
    const EntitySpecification& specification = order.specification;
    CreateLifecycle(order, entity);
    CreateDynamics(order, entity);
    CreateSwappable(order, entity);
    if (specification.pressable) entity.SetPressable(m_match.New<IEntityPressableModule>(entity, &*specification.pressable, ""));
    if (specification.matching) CreateMatching(order, entity);
    if (specification.spawner) CreateSpawner(order, entity);
    if (specification.special) CreateSpecial(order, entity);
    CreateBehaviour(order, entity);
    if (specification.damage) entity.SetDamage(m_match.New<EntityDamageModule>(entity, *specification.damage));
    if (specification.modifier) entity.SetModifier(m_match.New<EntityModifierModule>(entity, *specification.modifier));
    ApplyRules(order, entity);
    if (specification.objective) {
        entity.SetObjective(m_match.New<IEntityObjectiveModule>(entity, *specification.objective, order.entityData));
    }
    CreateChildren(order, entity);
    CreateView(order, entity);
    if (specification.health) entity.SetHealth(m_match.New<EntityHealthModule>(entity, *specification.health, order.entityData));
    if (specification.shuffling) entity.SetShuffling(m_match.New<EntityShufflingModule>(entity, *specification.shuffling));
    if (specification.target) entity.SetTarget(m_match.New<IEntityTargetModule>(entity, *specification.target));
    if (specification.group) entity.SetGroup(m_match.New<IEntityGroupModule>(entity, *specification.group, order.entityData));
}

void EntityFactory::CreateLifecycle(const Order& order, IEntity& entity) {
    const auto& specification = order.specification.lifecycle;
    EntityLifecycleModule& lifecycle = m_match.New<EntityLifecycleModule>(entity, specification ? &*specification : nullptr);
    entity.SetLifecycle(lifecycle);
    if (!specification) return;
    if (specification->useSpawnedObjectiveClaimDelegate) {
        lifecycle.TryAddEndDelegate(m_match.New<EntityObjectiveClaimLifecycleDelegate>(*specification));
    } else if (specification->defaultDestructionAnimationViewDriver.active) {
        const Number deadline = specification->detachmentDeadline;
        AddDestruction<EntityDestructionLifecycleDelegate>(entity, specification->defaultDestructionAnimationViewDriver, deadline);
        AddDestruction<EntityInGameBoostDestructionLifecycleDelegate>(
            entity, specification->entityInGameBoostDestructionAnimationViewDriver, deadline);
    }
}

void EntityFactory::CreateDynamics(const Order& order, IEntity& entity) {
    const DynamicsSpecification* const specification = order.specification.dynamics.get();
    if (const auto* gravity = dynamic_cast<const GravityDynamicsSpecification*>(specification)) {
        entity.SetDynamics(m_match.New<EntityGravityDynamicsModule>(entity, *gravity));
    } else if (dynamic_cast<const SensorDynamicsSpecification*>(specification)) {
        entity.SetDynamics(m_match.New<EntitySensorDynamicsModule>(entity));
    } else if (const auto* linear = dynamic_cast<const LinearDynamicsSpecification*>(specification)) {
        entity.SetDynamics(m_match.New<EntityLinearDynamicsModule>(entity, linear->entitySpeedSettings, linear->initialDirection));
    } else if (const auto* still = dynamic_cast<const StaticDynamicsSpecification*>(specification)) {
        entity.SetDynamics(m_match.New<EntityStaticDynamicsModule>(entity, still->cascadePolicy));
    }
}

void EntityFactory::CreateSwappable(const Order& order, IEntity& entity) {
    const auto& specification = order.specification.swappable;
    Maybe<IEntitySwappable> main;
    if (specification && specification->type == SwappableTypeEnum::Default) {
        main = m_match.New<EntityDefaultSwappable>(entity, *specification);
    } else if (specification && specification->type == SwappableTypeEnum::Colour) {
        main = m_match.New<EntityColorSwappable>(entity, *specification);
    } else if (specification) {
        main = m_match.New<EntitySpecialSwappable>(entity, *specification);
    }
    if (main) entity.SetSwapping(m_match.New<EntitySwappingModule>(entity, *main));
}

// Makes what lets a piece match, and the delegates for all the ways in which a matched piece can end.
void EntityFactory::CreateMatching(const Order& order, IEntity& entity) {
    const MatchableSpecification& specification = order.specification.matching->color;
    entity.SetMatching(m_match.New<EntityMatchingModule>(entity, specification));
    if (const auto& lifecycle = order.specification.lifecycle) {
        const Number deadline = specification.detachmentDeadline;
        IEntityLifecycleModule& module = *entity.Lifecycle();
        AddDestruction<EntityDestructionLifecycleDelegate>(entity, lifecycle->defaultDestructionAnimationViewDriver, deadline);
        module.TryAddEndDelegate(m_match.New<EntityMatchClaimLifecycleDelegate>(*lifecycle));
        AddDestruction<EntityColourBombDestructionLifecycleDelegate>(
            entity, lifecycle->entityColourBombTargetDestructionAnimationViewDriver, deadline);
        module.TryAddEndDelegate(m_match.New<EntityColourBombClaimLifecycleDelegate>(*lifecycle));
        AddDestruction<EntityInGameBoostDestructionLifecycleDelegate>(entity, lifecycle->entityInGameBoostDestructionAnimationViewDriver,
                                                                      deadline);
        AddDestruction<EntityColourBombComboDestructionLifecycleDelegate>(
            entity, lifecycle->entityColourBombComboTargetDestructionAnimationViewDriver, deadline);
        module.TryAddEndDelegate(m_match.New<EntityColourBombComboClaimLifecycleDelegate>(*lifecycle));
    }
    entity.SetDebugVisual({DebugDrawUtils::GetColorForMatchColorEnum(specification.matchType),
                           entity.MultiUnit() ? DebugDrawShapeEnum::Box : DebugDrawShapeEnum::Diamond});
}

const EntitySpecification* EntityFactory::FindPredictionPrototype(const GravitySpawnerSpecification& spawner) const {
    const std::string& type = spawner.predictionPrototype;
    const EntitySpecification* const prototype = type.empty() ? nullptr : TryGetEntitySpecification(type);
    if (!prototype && !type.empty()) {
        foundation::LogUtils::WarningLog("couldn't find prediction prototype specification " + type);
    }
    return prototype;
}

void EntityFactory::CreateSpawner(const Order& order, IEntity& entity) {
    constexpr int k_coloursWithoutSet = 4;
    const auto& set = order.spawnerDistributionSet;
    auto& distribution = m_match.New<EntityTestDistribution>(set ? set->DistributionSet().numberOfColours : k_coloursWithoutSet);
    auto& selector = m_match.New<EntityDistributionRandomSelector>(m_match.Random());
    auto& dispenser = m_match.New<AdjustableDistributionEntityTypeDispenser>(distribution, selector);
    const Maybe<IMatchGameRegulator> regulator = m_session ? m_session->DistributionRegulator() : Maybe<IMatchGameRegulator>();
    dispenser.AddAdjuster(
        m_match.New<EDSAMatchReduction>(distribution, selector, FindPredictionPrototype(*order.specification.spawner), regulator,
                                        m_match.New<RegularProbabilityIterator>(EDSAMatchReduction::k_defaultStrength, 0.f)));
    auto& spawner =
        m_match.New<EntityInitialGravitySpawner>(entity, Direction::Down, dispenser, order.specification.spawner->initialSpeedOverride);
    entity.SetSpawning(m_match.New<EntitySpawningModule>(entity, spawner));
    entity.SetDebugVisual({{0.5f, 0.5f, 0.5f, 1}, DebugDrawShapeEnum::Delta});
}

static DebugDrawShapeEnum DebugShapeOfSpecial(std::string_view type) {
    using enum DebugDrawShapeEnum;
    for (const auto shape : {SpecialTargetBomb, SpecialLineBombH, SpecialLineBombV, SpecialAreaBomb, SpecialColorBomb}) {
        if (type == "Entity" + engine::EnumName(shape)) return shape;
    }
    return None;
}

void EntityFactory::CreateSpecial(const Order& order, IEntity& entity) {
    EntitySpecialModule& special = m_match.New<EntitySpecialModule>(entity, *order.specification.special, m_damageOffsets);
    entity.SetSpecial(special);
    entity.SetDebugVisual({{1, 1, 1, 1}, DebugShapeOfSpecial(order.specification.entityType)});
    if (order.specification.dynamics && entity.Swapping()) {
        entity.Swapping()->Main()->OnSwapCompletedEvent.Add(&special, &EntitySpecialModule::OnSwapCompleted);
    }
}

void EntityFactory::CreateBehaviour(const Order& order, IEntity& entity) {
    const auto& specification = order.specification.behaviour;
    if (!specification || specification->type.empty()) return;
    Maybe<IEntityBehaviourModule> behaviour;
    if (!m_entityBehaviourRegistry.TryInvokeBehaviourAction(specification->type, entity, specification->extra.get(), order.entityData,
                                                            behaviour)) {
        throw engine::Error(fmt::format("EntitySpecification for entityType `{}` has an unhandled behaviour of type `{}`",
                                        order.specification.entityType, specification->type));
    }
    entity.SetBehaviour(behaviour);
}

void EntityFactory::ApplyRules(const Order& order, IEntity& entity) {
    if (!order.specification.entityRules) return;
    for (const EntityRuleSpecification& rule : order.specification.entityRules->rulesSpecifications) {
        if (m_entityRulesRegistry.TryInvokeRuleAction(rule.name, entity, rule.parameters)) continue;
        foundation::LogUtils::WarningLog(
            fmt::format("Unhandled rule for entity specification `{}` where ruleId is `{}`", order.specification.entityType, rule.name));
    }
}

void EntityFactory::CreateChildren(const Order& order, IEntity& entity) {
    const auto& specification = order.specification.children;
    if (!specification) return;
    IChildrenModule& children = m_match.New<IChildrenModule>(entity, *specification);
    for (const EntityChildSpecification& one : specification->children) {
        const Maybe<IEntity> child = TryCreateEntity(one.entityType);
        if (!child) continue;
        children.Add(*child, one.positionOffset, one.additionalOrderOffset);
        child->SetParent(entity);
    }
    entity.SetChildren(children);
    entity.OnEntityAttachedEvent.Add(this, &EntityFactory::AttachChildren);
}

void EntityFactory::CreateView(const Order& order, IEntity& entity) {
    if (!order.specification.view) return;
    IEntityViewModule& module = m_match.New<IEntityViewModule>(entity);
    module.TrySetView(m_viewFactory.TryCreateEntityView(order.specification));
    entity.SetView(module);
}

void EntityFactory::AttachChildren(IEntity& parent) {
    int layerOffset = 1;
    for (IEntity* child : parent.Children()->ChildEntities()) {
        child->SetLayer(child->Layer() + layerOffset);
        if (!AttachChild(parent, *child)) continue;
        if (child->View()) child->View()->Update();
        ++layerOffset;
    }
    parent.Children()->OnChildrenAttached();
    parent.OnEntityAttachedEvent.Remove(this, &EntityFactory::AttachChildren);
}

// Places a child on its parent's board. False for a child whose picture hangs from its parent's, so that it isn't placed by itself.
bool EntityFactory::AttachChild(IEntity& parent, IEntity& child) {
    const auto check = [&child](bool isDone, std::string_view problem) {
        if (!isDone) foundation::LogUtils::ErrorLog(fmt::format(fmt::runtime(problem), child.EntityType(), child.ID()));
    };
    const IChildrenModule& children = *parent.Children();
    check(child.TryAssociateToGrid(*parent.Grid()), "Could not associate child entity {} {} to the grid.");
    if (children.AreChildrenAttachedToParentEntityViewNodes()) return false;
    IEntityPosition& position = child.Position();
    check(position.TrySetUnattachedPosition(parent.Position().Position() + children.GetChildPositionOffset(child)),
          "Could not set coordinates of child entity {} {}.");
    check(position.TrySetAdditionalOrderOffset(children.GetChildAdditionalOrderOffset(child)),
          "Could not set additional order offset of child entity {} {}.");
    check(child.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision), "Could not attach child entity {} {}.");
    return true;
}

}  // namespace match3
