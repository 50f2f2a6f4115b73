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
// and leaves all behaviour to its modules, which its factory gives it. A destroyed entity stays readable, but is no longer
// valid.
class IEntity : public engine::Living, public IProfilable, public EntityModules {
public:
    // The specification must live as long as the match.
    IEntity(MatchLife& match, const EntitySpecification& specification);

    // The match for which the entity was made. `Match().New<…>()` makes objects that stay readable until the match ends.
    MatchLife& Match() const { return m_match; }

    const std::string& EntityType() const { return m_entityType; }
    void SetEntityType(std::string type) { m_entityType = std::move(type); }
    // The entity's number: positive while it is valid, negated when it is destroyed, and never used twice in a run.
    std::int64_t ID() const { return m_id; }
    bool Valid() const { return ID() > 0; }
    std::string ToText() const;  // "#12"

    // The board that the entity belongs to; none while it is unassociated.
    Maybe<IGrid> Grid() const { return m_grid; }
    GridAttachmentStateEnum GridAttachmentState() const { return m_gridAttachmentState; }
    bool AssociatedToGrid() const { return GridAttachmentState() != GridAttachmentStateEnum::Unassociated; }
    bool AttachedToGrid() const { return GridAttachmentState() == GridAttachmentStateEnum::Attached; }
    EntityOnGridStateEnum TryGetEntityOnGridState() const;

    IEntityPosition& Position() { return m_position; }
    int Layer() const { return m_layer; }  // the higher one lies on top and is hit first
    void SetLayer(int layer) { m_layer = layer; }
    EntityLock& FlowLock() { return m_flowLock; }  // while locked it does not begin to move
    // The direction in which the entity falls: the flow of its cell.
    Direction FlowDirection() const;

    // The entity's units, one for each covered cell; the first one is the primary unit.
    const std::vector<IEntityUnit*>& Units() const { return m_units; }
    Maybe<IEntityUnit> PrimaryUnit() const { return m_primaryUnit; }
    bool MultiUnit() const { return m_units.size() > 1; }
    Maybe<IEntityUnit> TryGetUnitAtOffset(GridCoordinates offset) const;
    // The units with no unit of the same entity next to them in that direction.
    const std::vector<IEntityUnit*>& GetUnitsWithLeadingEdgeInDirection(Direction direction);
    // Replaces the units by those of an area, row by row from the origin; a map leaves some out. False when the map's
    // length does not fit.
    bool TryCreateUnitsOverArea(int width, int height, const std::optional<std::vector<bool>>& unitMap);
    void CreateUnitsFromList(const std::vector<GridCoordinates>& offsets);
    bool TrySetPrimaryUnit(GridCoordinates offset);

    // How fast the entity moves; none without a dynamics module.
    Maybe<IEntitySpeed> Speed() const;
    Maybe<IEntitySupport> Support() const;
    Maybe<IEntitySupportable> Supportable() const;

    Maybe<IEntity> Parent() const { return m_parent; }
    void SetParent(Maybe<IEntity> parent) { m_parent = parent; }
    // Flags that the level's data gives; the game defines them.
    int Flags() const { return m_flags; }
    void SetFlags(int flags) { m_flags = flags; }

    // Called once, when all modules are in place.
    void Initialise();
    void ScheduleUpdatesForModules();
    void ReportActivity(GridActivityLevelEnum level, GridActivityFlags flags);

    // Bring the entity onto the board, and take it off again. Each returns whether that has happened.
    bool TryAssociateToGrid(IGrid& grid);
    bool TryAttachToGrid(EntityAttachmentModeEnum mode);
    bool TryDetachFromGrid();
    bool TryDisassociateFromGrid();
    bool TryDestroy();

    // Drops the modules' references to other entities.
    void ClearEntityRelationships();
    void NotifyGridPopulated();

    std::string DebugString() const;
    void DebugDraw(IDebugDrawer& drawer);
    // How the entity is marked for developers; none until its factory has set it.
    const EntityDebugVisual* DebugVisual() const { return m_debugVisual; }
    void SetDebugVisual(const EntityDebugVisual& visual);

    std::string ProfilableName() const override;
    Maybe<const IProfilable> ProfilableParent() const override;

    Listeners<IEntity&> OnEntityAttachedEvent;
    Listeners<IEntity&> OnEntityDetachedEvent;
    Listeners<IEntity&> OnEntityDestroyedEvent;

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
