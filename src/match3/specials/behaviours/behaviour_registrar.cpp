/*
 * Fills the registry from which entity types get their behaviours by name. A short-lived Registrar
 * is run through a chain of Add calls, which store factories and make no behaviour yet. A later
 * lookup by name calls the stored factory with the entity, its type's extra settings and the
 * level's data, and the match then makes the module. The names come from the C++ classes, so
 * renaming a class also changes the name that entity types have to use.
 */
#include "match3/specials/behaviours/behaviour_registrar.h"

#include <fmt/core.h>

#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "match3/blockers/growing_line.h"
#include "match3/blockers/line_blocker.h"
#include "match3/blockers/line_destruction_blocker.h"
#include "match3/blockers/resizable_cover.h"
#include "match3/blockers/shortening_cover.h"
#include "match3/blockers/shortening_entity.h"
#include "match3/blockers/spreading_tile.h"
#include "match3/blockers/varying_line.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/grid/grid_tunnel.h"
#include "match3/specials/behaviours/alternating_blocker.h"
#include "match3/specials/behaviours/area_bomb_blocker.h"
#include "match3/specials/behaviours/child_removal.h"
#include "match3/specials/behaviours/combined_behaviour.h"
#include "match3/specials/behaviours/credit_indicator.h"
#include "match3/specials/behaviours/damage_across_board.h"
#include "match3/specials/behaviours/destruction_spread.h"
#include "match3/specials/behaviours/edge_collection.h"
#include "match3/specials/behaviours/generator.h"
#include "match3/specials/behaviours/health_based_damage.h"
#include "match3/specials/behaviours/linked_hits.h"
#include "match3/specials/behaviours/spawn_special_on_removal.h"
#include "match3/specials/behaviours/spawning_container.h"
#include "match3/specials/behaviours/sub_objective.h"
#include "match3/specials/behaviours/view_behaviours.h"
#include "match3/specials/bombs/target_bomb_behaviour.h"

namespace match3 {

namespace {

// The class's name without its namespace: "Cover" for "match3::Cover".
template <class T>
std::string ClassName() {
    // In "match3::Cover" the last colon is at index 7, so the result starts at index 8. Without a
    // colon, rfind returns npos, and npos + 1 wraps round to 0, which keeps the whole name.
    // Classes of the same name in two namespaces would share a key, and the later registration
    // would replace the earlier one.
    const std::string name = engine::TypeName<T>();
    return name.substr(name.rfind(':') + 1);
}

// Both Add overloads return the Registrar itself, so that calls can be chained. The number of
// template arguments picks the overload: one for a module alone, two for a module with settings.
class Registrar {
public:
    Registrar(MatchLife& match, EntityBehaviourRegistry& registry) : m_match(match), m_registry(registry) {}

    // Registers a behaviour without settings.
    template <class Module>
    Registrar& Add() {
        // The capture binds to the MatchLife behind m_match, not to this Registrar, so the factory
        // still works after the Registrar is gone. The match has to outlive every call of the
        // factory. Extra settings given for a module of this kind are ignored.
        m_registry.RegisterBehaviour(ClassName<Module>(), [&match = m_match](IEntity& entity, const ExtraProxySO*, const EntityData* data) {
            return Make<Module>(match, data, entity);
        });
        return *this;
    }

    // An entity whose settings are of another type cannot be built.
    template <class Module, class Settings>
    Registrar& Add() {
        // Capturing this instead of the match would leave a dangling pointer in the stored
        // factory, since the Registrar is a temporary. The settings reach the module by reference
        // and have to outlive a module that keeps that reference, as CombinedBehaviourModule does.
        const auto make = [&match = m_match](IEntity& entity, const ExtraProxySO* extra, const EntityData* data) {
            const auto* const settings = dynamic_cast<const Settings*>(extra);
            if (!settings) {
                foundation::LogUtils::ErrorLog(
                    fmt::format("{} is missing required extra data of type {}.", ClassName<Module>(), ClassName<Settings>()));
            }
            return Make<Module>(match, data, entity, *settings);
        };
        m_registry.RegisterBehaviour(ClassName<Module>(), make);
        return *this;
    }

private:
    // Makes the module. It also gets what the level says about the entity, if its constructor takes that.
    template <class Module, class... Args>
    static Maybe<IEntityBehaviourModule> Make(MatchLife& match, const EntityData* data, Args&... args) {
        // Decided at compile time for each module. CombinedBehaviourModule takes (entity,
        // settings, data) and gets the level's data, which may be null;
        // CreditIndicatorBehaviourModule takes (entity, settings) and goes to the other branch,
        // where the data is dropped. A constructor with an extra last parameter that a pointer
        // converts to, such as a bool, would also match here.
        if constexpr (std::is_constructible_v<Module, Args&..., const EntityData*>) {
            return match.New<Module>(args..., data);
        } else {
            return match.New<Module>(args...);
        }
    }

    MatchLife& m_match;
    EntityBehaviourRegistry& m_registry;
};

}  // namespace

// The module names differ, so the order of the lines has no effect. The key is the module's name
// and not that of its settings: GrowingEntityLineBehaviourModule and
// VaryingLineBlockerLineBehaviourModule share a settings class, yet have separate entries. A new
// behaviour needs its own line here to be found under its class name.
void RegisterEntityBehaviours(MatchLife& match, EntityBehaviourRegistry& registry) {
    Registrar(match, registry)
        .Add<SpawningContainerBehaviourModule, SpawningContainerBehaviorExtraProxySO>()
        .Add<SpawnedObjectiveTokenBehaviourModule, SpawnedObjectiveTokenBehaviourExtraSO>()
        .Add<RemoveWhenAllChildrenRemovedBehaviourModule>()
        .Add<DestroyOrCollectWhenReachGridEdgeBehaviourModule, DestroyOrCollectWhenReachGridEdgeBehaviourExtraSO>()
        .Add<HealthBasedDamageSpecificationSwitcherBehaviourModule, HealthBasedDamageSpecificationSwitcherBehaviourExtraSO>()
        .Add<ReceiveDamageFromRemovedChildEntitiesBehaviourModule, ReceiveDamageFromRemovedChildEntitiesBehaviourExtraSO>()
        .Add<SpawnSpecialOnRemovalBehaviourModule, SpawnSpecialOnRemovalBehaviourExtraProxySO>()
        .Add<CombinedBehaviourModule, CombinedBehaviourExtraSO>()
        .Add<GeneratorBehaviourModule, GeneratorBehaviorExtraProxySO>()
        .Add<CoverBehaviourModule, CoverBehaviourExtraProxySO>()
        .Add<DestructionSpreadEffectBehaviourModule, DestructionSpreadEffectBehaviourExtraProxySO>()
        .Add<EntityTunnelEntranceBehaviourModule>()
        .Add<CreditIndicatorBehaviourModule, CreditIndicatorBehaviourExtraProxySO>()
        .Add<EntityGroupDestructionOnAllContentsRemovedBehaviourModule, EntityGroupDestructionOnAllContentsRemovedBehaviourExtraProxySO>()
        .Add<HealthBasedLinkedEntityHitBehaviourModule, HealthBasedLinkedEntityHitBehaviourExtraProxySO>()
        .Add<ChildrenBasedLinkedEntityHitBehaviourModule, ChildrenBasedLinkedEntityHitBehaviourExtraProxySO>()
        .Add<RemoveOnAnimationCompletionBehaviourModule, RemoveOnAnimationCompletionBehaviourExtraProxySO>()
        .Add<SubObjectiveEntityBehaviourModule, SubObjectiveEntityBehaviorExtraProxySO>()
        .Add<AlternatingBlockerBehaviourModule>()
        .Add<CheckerboardEffectBehaviourModule>()
        .Add<SubObjectiveStaticBlockerBehaviourModule, SubObjectiveStaticBlockerBehaviourExtraProxySO>()
        .Add<PlayRandomAnimationBehaviourModule, PlayRandomAnimationBehaviourExtraProxySO>()
        .Add<ApplyDamageAcrossBoardBehaviourModule, ApplyDamageAcrossBoardBehaviorExtraProxySO>()
        .Add<TargetBombBehaviourModule, TargetBombBehaviourExtraProxySO>()
        .Add<AreaBombBlockerBehaviourModule, AreaBombBlockerBehaviourExtraProxySO>()
        .Add<AreaBombBlockerTravellingEntityBehaviourModule, AreaBombBlockerTravellingEntityBehaviourExtraProxySO>()
        .Add<ShorteningEntityBehaviourModule, LineBlockerBehaviorExtraProxySO>()
        .Add<LineBlockerLineBehaviourModule, LineBlockerLineBehaviorExtraProxySO>()
        .Add<LineBlockerBaseBehaviourModule, LineBlockerBaseBehaviorExtraProxySO>()
        .Add<GrowingEntityBehaviourModule, GrowingEntityBehaviourExtraProxySO>()
        .Add<GrowingEntityLineBehaviourModule, GrowingEntityLineBehaviorExtraProxySO>()
        .Add<VaryingLineBlockerBehaviourModule, VaryingLineBlockerBehaviourExtraProxySO>()
        .Add<VaryingLineBlockerLineBehaviourModule, GrowingEntityLineBehaviorExtraProxySO>()
        .Add<LineDestructionBlockerBehaviourModule, LineDestructionBlockerExtraProxySO>()
        .Add<ResizableCoverBehaviourModule, ResizableCoverBehaviourExtraProxySO>()
        .Add<ShorteningCoverBehaviourModule, ShorteningCoverBehaviourExtraProxySO>()
        .Add<TileableBehaviourModule, TileableBehaviourExtraProxySO>()
        .Add<SpreadingTileBehaviourModule, SpreadingTileBehaviourExtraProxySO>();
}

}  // namespace match3
