#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_library.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/specials/bombs/damage_pattern.h"

namespace match3 {

class IDistributionSetController;
class IEntityViewFactory;
class IMatchGameSession;

// Makes every entity of a match.
class IEntityFactory {
public:
    virtual ~IEntityFactory() = default;

    // Makes an entity, complete but not on a grid yet; none for an unknown type. The level's data and colour sets are absent for entities
    // made during play.
    virtual Maybe<IEntity> TryCreateEntity(std::string_view entityType, const EntityData* entityData,
                                           Maybe<IDistributionSetController> gridDistributionSet,
                                           Maybe<IDistributionSetController> spawnerDistributionSet) = 0;
    Maybe<IEntity> TryCreateEntity(std::string_view entityType) { return TryCreateEntity(entityType, nullptr, nullptr, nullptr); }

    virtual const EntitySpecification* TryGetEntitySpecification(std::string_view entityType) const = 0;
    virtual match3::EntityBehaviourRegistry& EntityBehaviourRegistry() = 0;

    // Raised for every entity; children come before their parent.
    Listeners<const EntitySpecification&, IEntity&> EntityCreatedEvent;
};

// Makes entities as their types are specified: the entity and its units, a module for each section in a fixed order, its
// children, its view.
class EntityFactory : public engine::Living, public IEntityFactory, public IProfilable {
public:
    // Chooses what is built in place of a type that stands for others; level entities may say more about themselves.
    using BuilderDelegate = std::function<const EntitySpecification&(const EntitySpecification&, const EntityData*,
                                                                     Maybe<IDistributionSetController> gridDistributionSet)>;

    // The library must live as long as the match.
    EntityFactory(MatchLife& match, IEntityViewFactory& viewFactory, const IEntityLibrary& entityLibrary);

    void SetBuilderDelegate(std::string_view entityType, BuilderDelegate delegate) {
        m_builderDelegates.Set(entityType, std::move(delegate));
    }
    // Loads the views of all types that ask for it.
    void PreCacheEntities();
    // Names the session whose profiler then measures what making each type costs.
    void SetSession(IMatchGameSession& session) { m_session = session; }
    match3::EntityBehaviourRegistry& EntityBehaviourRegistry() override { return m_entityBehaviourRegistry; }
    match3::EntityRulesRegistry& EntityRulesRegistry() { return m_entityRulesRegistry; }

    using IEntityFactory::TryCreateEntity;
    Maybe<IEntity> TryCreateEntity(std::string_view entityType, const EntityData* entityData,
                                   Maybe<IDistributionSetController> gridDistributionSet,
                                   Maybe<IDistributionSetController> spawnerDistributionSet) override;
    const EntitySpecification* TryGetEntitySpecification(std::string_view entityType) const override {
        return m_entityLibrary.TryGetSpecification(entityType);
    }

    std::string ProfilableName() const override { return "EntityFactory"; }

private:
    struct Order;

    IEntity& CreateEntity(const Order& order);
    // Make a type's modules, one for each section of its specification, in the order in which they may rely on each other.
    void CreateModules(const Order& order, IEntity& entity);
    void CreateLifecycle(const Order& order, IEntity& entity);
    void CreateDynamics(const Order& order, IEntity& entity);
    void CreateSwappable(const Order& order, IEntity& entity);
    void CreateMatching(const Order& order, IEntity& entity);
    void CreateSpecial(const Order& order, IEntity& entity);
    void CreateSpawner(const Order& order, IEntity& entity);
    const EntitySpecification* FindPredictionPrototype(const GravitySpawnerSpecification& spawner) const;
    void CreateBehaviour(const Order& order, IEntity& entity);
    void ApplyRules(const Order& order, IEntity& entity);
    void CreateChildren(const Order& order, IEntity& entity);
    void CreateView(const Order& order, IEntity& entity);

    // Puts the children on the board. Called once, when the parent comes onto it.
    void AttachChildren(IEntity& parent);
    bool AttachChild(IEntity& parent, IEntity& child);

    const IProfilable& SurrogateFor(const std::string& entityType);

    MatchLife& m_match;
    IEntityViewFactory& m_viewFactory;
    const IEntityLibrary& m_entityLibrary;
    Maybe<IMatchGameSession> m_session;
    match3::EntityBehaviourRegistry m_entityBehaviourRegistry;
    match3::EntityRulesRegistry m_entityRulesRegistry;
    DamageOffsets m_damageOffsets;
    engine::OrderedMap<std::string, BuilderDelegate> m_builderDelegates;
    engine::OrderedMap<std::string, const IProfilable*> m_profilableSurrogates;
};

}  // namespace match3
