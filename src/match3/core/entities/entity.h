#pragma once

#include <optional>
#include <string>
#include <vector>

#include "match3/core/basics/match_life.h"
#include "match3/core/basics/profilable.h"
#include "match3/core/entities/entity_lock.h"
#include "match3/core/grid/grid_activity.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class EntityActivatable;
class EntityLifetimeModule;
class EntitySpecification;
class IChildrenModule;
class IDebugDrawer;
class IEntityBehaviourModule;
class IEntityDamageModule;
class IEntityDynamicsModule;
class IEntityGroupModule;
class IEntityHealthModule;
class IEntityLifecycleModule;
class IEntityMatchingModule;
class IEntityModifierModule;
class IEntityObjectiveModule;
class IEntityPosition;
class IEntityPressableModule;
class IEntityShufflingModule;
class IEntitySpawningModule;
class IEntitySpecialModule;
class IEntitySpeed;
class IEntitySupport;
class IEntitySupportable;
class IEntitySwappingModule;
class IEntityTargetModule;
class IEntityUnit;
class IEntityViewModule;
class IGrid;
struct EntityDebugVisual;

// Where an entity belongs. One that is only associated belongs to the grid, but no cell holds it.
enum class GridAttachmentStateEnum { Unassociated, Associated, Attached };
enum class EntityAttachmentModeEnum { CheckCollision, DontCheckCollision, DontAddToGridLocation };
// How much of an entity lies on the board.
enum class EntityOnGridStateEnum { Off, Partial, On };

// The sides of an entity's behaviour, each absent where its type has none. Setting one replaces what was there.
class EntityModules {
public:
    Maybe<IEntityLifecycleModule> Lifecycle() const { return m_lifecycle; }
    Maybe<IEntityViewModule> View() const { return m_view; }
    Maybe<IEntityDynamicsModule> Dynamics() const { return m_dynamics; }
    Maybe<IEntitySpawningModule> Spawning() const { return m_spawning; }
    Maybe<IEntityMatchingModule> Matching() const { return m_matching; }
    Maybe<IEntitySwappingModule> Swapping() const { return m_swapping; }
    Maybe<IEntitySpecialModule> Special() const { return m_special; }
    Maybe<EntityActivatable> Activatable() const { return m_activatable; }
    Maybe<IEntityPressableModule> Pressable() const { return m_pressable; }
    Maybe<IEntityDamageModule> Damage() const { return m_damage; }
    Maybe<IEntityHealthModule> Health() const { return m_health; }
    Maybe<EntityLifetimeModule> Lifetime() const { return m_lifetime; }
    Maybe<IEntityBehaviourModule> Behaviour() const { return m_behaviour; }
    Maybe<IEntityObjectiveModule> Objective() const { return m_objective; }
    Maybe<IEntityShufflingModule> Shuffling() const { return m_shuffling; }
    Maybe<IEntityModifierModule> Modifier() const { return m_modifier; }
    Maybe<IEntityTargetModule> Target() const { return m_target; }
    Maybe<IChildrenModule> Children() const { return m_children; }
    Maybe<IEntityGroupModule> Group() const { return m_group; }

    void SetLifecycle(Maybe<IEntityLifecycleModule> module) { m_lifecycle = module; }
    void SetView(Maybe<IEntityViewModule> module) { m_view = module; }
    void SetDynamics(Maybe<IEntityDynamicsModule> module) { m_dynamics = module; }
    void SetSpawning(Maybe<IEntitySpawningModule> module) { m_spawning = module; }
    void SetMatching(Maybe<IEntityMatchingModule> module) { m_matching = module; }
    void SetSwapping(Maybe<IEntitySwappingModule> module) { m_swapping = module; }
    void SetSpecial(Maybe<IEntitySpecialModule> module) { m_special = module; }
    void SetActivatable(Maybe<EntityActivatable> activatable) { m_activatable = activatable; }
    void SetPressable(Maybe<IEntityPressableModule> module) { m_pressable = module; }
    void SetDamage(Maybe<IEntityDamageModule> module) { m_damage = module; }
    void SetHealth(Maybe<IEntityHealthModule> module) { m_health = module; }
    void SetLifetime(Maybe<EntityLifetimeModule> module) { m_lifetime = module; }
    void SetBehaviour(Maybe<IEntityBehaviourModule> module) { m_behaviour = module; }
    void SetObjective(Maybe<IEntityObjectiveModule> module) { m_objective = module; }
    void SetShuffling(Maybe<IEntityShufflingModule> module) { m_shuffling = module; }
    void SetModifier(Maybe<IEntityModifierModule> module) { m_modifier = module; }
    void SetTarget(Maybe<IEntityTargetModule> module) { m_target = module; }
    void SetChildren(Maybe<IChildrenModule> module) { m_children = module; }
    void SetGroup(Maybe<IEntityGroupModule> module) { m_group = module; }

private:
    Maybe<IEntityLifecycleModule> m_lifecycle;
    Maybe<IEntityViewModule> m_view;
    Maybe<IEntityDynamicsModule> m_dynamics;
    Maybe<IEntitySpawningModule> m_spawning;
    Maybe<IEntityMatchingModule> m_matching;
    Maybe<IEntitySwappingModule> m_swapping;
    Maybe<IEntitySpecialModule> m_special;
    Maybe<EntityActivatable> m_activatable;
    Maybe<IEntityPressableModule> m_pressable;
    Maybe<IEntityDamageModule> m_damage;
    Maybe<IEntityHealthModule> m_health;
    Maybe<EntityLifetimeModule> m_lifetime;
    Maybe<IEntityBehaviourModule> m_behaviour;
    Maybe<IEntityObjectiveModule> m_objective;
    Maybe<IEntityShufflingModule> m_shuffling;
    Maybe<IEntityModifierModule> m_modifier;
    Maybe<IEntityTargetModule> m_target;
    Maybe<IChildrenModule> m_children;
    Maybe<IEntityGroupModule> m_group;
};

// One piece of the board: a colour token, a special, a blocker, a spawner, a projectile. It covers cells with its units
// and leaves all behaviour to its modules. A destroyed entity stays readable, but is no longer valid.
class IEntity : public engine::Living, public IProfilable, public EntityModules {
public:
    // What the entity was made for; `Match().New<…>()` makes what belongs to it.
    virtual MatchLife& Match() const = 0;

    virtual const std::string& EntityType() const = 0;
    virtual void SetEntityType(std::string type) = 0;
    // Positive while valid, negated when destroyed; never used twice in a run.
    virtual std::int64_t ID() const = 0;
    bool Valid() const { return ID() > 0; }
    virtual std::string ToText() const = 0;  // "#12"

    // None while unassociated.
    virtual Maybe<IGrid> Grid() const = 0;
    virtual GridAttachmentStateEnum GridAttachmentState() const = 0;
    bool AssociatedToGrid() const { return GridAttachmentState() != GridAttachmentStateEnum::Unassociated; }
    bool AttachedToGrid() const { return GridAttachmentState() == GridAttachmentStateEnum::Attached; }
    virtual EntityOnGridStateEnum TryGetEntityOnGridState() const = 0;

    virtual IEntityPosition& Position() = 0;
    virtual int Layer() const = 0;  // the higher one lies on top and is hit first
    virtual void SetLayer(int layer) = 0;
    virtual EntityLock& FlowLock() = 0;  // while locked it does not begin to move
    // Where it falls: the flow of its cell.
    virtual Direction FlowDirection() const = 0;

    // One for each covered cell; the first one is the primary unit.
    virtual const std::vector<IEntityUnit*>& Units() const = 0;
    virtual Maybe<IEntityUnit> PrimaryUnit() const = 0;
    virtual bool MultiUnit() const = 0;
    virtual Maybe<IEntityUnit> TryGetUnitAtOffset(GridCoordinates offset) const = 0;
    // Those with no unit of the same entity next to them in that direction.
    virtual const std::vector<IEntityUnit*>& GetUnitsWithLeadingEdgeInDirection(Direction direction) = 0;
    // Replaces the units by those of an area, row by row from the origin; a map leaves some out. False when the map's
    // length does not fit.
    virtual bool TryCreateUnitsOverArea(int width, int height, const std::optional<std::vector<bool>>& unitMap) = 0;

    // Through the dynamics module; none without one.
    virtual Maybe<IEntitySpeed> Speed() const = 0;
    virtual Maybe<IEntitySupport> Support() const = 0;
    virtual Maybe<IEntitySupportable> Supportable() const = 0;

    virtual Maybe<IEntity> Parent() const = 0;
    virtual void SetParent(Maybe<IEntity> parent) = 0;
    // Given by the level's data; the game defines them.
    virtual int Flags() const = 0;
    virtual void SetFlags(int flags) = 0;

    // Once, when all modules are in place.
    virtual void Initialise() = 0;
    virtual void ScheduleUpdatesForModules() = 0;
    virtual void ReportActivity(GridActivityLevelEnum level, GridActivityFlags flags) = 0;

    // The way onto the board and back. Each answers whether it happened.
    virtual bool TryAssociateToGrid(IGrid& grid) = 0;
    virtual bool TryAttachToGrid(EntityAttachmentModeEnum mode) = 0;
    virtual bool TryDetachFromGrid() = 0;
    virtual bool TryDisassociateFromGrid() = 0;
    virtual bool TryDestroy() = 0;

    // Drops the modules' references to other entities.
    virtual void ClearEntityRelationships() = 0;
    virtual void NotifyGridPopulated() = 0;

    virtual std::string DebugString() const = 0;
    virtual void DebugDraw(IDebugDrawer& drawer) = 0;
    // None until its factory has marked it.
    virtual const EntityDebugVisual* DebugVisual() const = 0;
    virtual void SetDebugVisual(const EntityDebugVisual& visual) = 0;

    Listeners<IEntity&> OnEntityAttachedEvent;
    Listeners<IEntity&> OnEntityDetachedEvent;
    Listeners<IEntity&> OnEntityDestroyedEvent;
};

// The one kind of entity. Its factory gives it its modules and tells it when it is complete.
class Entity : public IEntity {
public:
    // The specification must live as long as the match.
    Entity(MatchLife& match, const EntitySpecification& specification);

    MatchLife& Match() const override { return m_match; }
    const std::string& EntityType() const override { return m_entityType; }
    void SetEntityType(std::string type) override { m_entityType = std::move(type); }
    std::int64_t ID() const override { return m_id; }
    std::string ToText() const override;
    std::string ProfilableName() const override;
    Maybe<const IProfilable> ProfilableParent() const override;

    Maybe<IGrid> Grid() const override { return m_grid; }
    GridAttachmentStateEnum GridAttachmentState() const override { return m_gridAttachmentState; }
    EntityOnGridStateEnum TryGetEntityOnGridState() const override;

    IEntityPosition& Position() override { return m_position; }
    int Layer() const override { return m_layer; }
    void SetLayer(int layer) override { m_layer = layer; }
    EntityLock& FlowLock() override { return m_flowLock; }
    Direction FlowDirection() const override;

    const std::vector<IEntityUnit*>& Units() const override { return m_units; }
    Maybe<IEntityUnit> PrimaryUnit() const override { return m_primaryUnit; }
    bool MultiUnit() const override { return m_units.size() > 1; }
    Maybe<IEntityUnit> TryGetUnitAtOffset(GridCoordinates offset) const override;
    const std::vector<IEntityUnit*>& GetUnitsWithLeadingEdgeInDirection(Direction direction) override;
    bool TryCreateUnitsOverArea(int width, int height, const std::optional<std::vector<bool>>& unitMap) override;
    void CreateUnitsFromList(const std::vector<GridCoordinates>& offsets);
    bool TrySetPrimaryUnit(GridCoordinates offset);

    Maybe<IEntitySpeed> Speed() const override;
    Maybe<IEntitySupport> Support() const override;
    Maybe<IEntitySupportable> Supportable() const override;

    Maybe<IEntity> Parent() const override { return m_parent; }
    void SetParent(Maybe<IEntity> parent) override { m_parent = parent; }
    int Flags() const override { return m_flags; }
    void SetFlags(int flags) override { m_flags = flags; }

    void Initialise() override;
    void ScheduleUpdatesForModules() override;
    void ReportActivity(GridActivityLevelEnum level, GridActivityFlags flags) override;

    bool TryAssociateToGrid(IGrid& grid) override;
    bool TryAttachToGrid(EntityAttachmentModeEnum mode) override;
    bool TryDetachFromGrid() override;
    bool TryDisassociateFromGrid() override;
    bool TryDestroy() override;
    void ClearEntityRelationships() override;
    void NotifyGridPopulated() override;

    std::string DebugString() const override;
    void DebugDraw(IDebugDrawer& drawer) override;
    const EntityDebugVisual* DebugVisual() const override { return m_debugVisual; }
    void SetDebugVisual(const EntityDebugVisual& visual) override;

private:
    void WarnOfRefusal(std::string_view what, bool isForState) const;

    MatchLife& m_match;
    std::string m_entityType;
    std::int64_t m_id;
    bool m_isBeingDestroyed = false;
    IEntityPosition& m_position;
    int m_layer;
    EntityLock m_flowLock;
    std::vector<IEntityUnit*> m_units;
    std::vector<std::vector<IEntityUnit*>> m_leadingUnits;  // by direction, for larger entities; found when first asked for
    Maybe<IEntityUnit> m_primaryUnit;
    Maybe<IGrid> m_grid;
    GridAttachmentStateEnum m_gridAttachmentState = GridAttachmentStateEnum::Unassociated;
    Maybe<IEntity> m_parent;
    int m_flags = 0;
    bool m_notifiedGridPopulated = false;
    const EntityDebugVisual* m_debugVisual = nullptr;
};

}  // namespace match3
