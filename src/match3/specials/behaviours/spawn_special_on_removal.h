#pragma once

#include "match3/core/basics/numbers.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

class EntityDamageBase;

class SpawnSpecialOnRemovalBehaviourExtraProxySO : public ExtraProxySO {
public:
    enum class SpecialTrigger { OnEntityDestroyed, OnLifecycleEnded };
    enum class PlaceholderTrigger { None, OnEntityCreated, OnEntityHealthDepleted };

    struct SpecialToSpawnOnRemovalData {
        std::string specialEntityType;
        NumberVector2 spawnPositionOffset{};  // cells

        void Describe(engine::Fields& f);
    };

    // The entity flags that these specials get.
    static constexpr int k_entityDataFlags = 8;

    std::vector<SpecialToSpawnOnRemovalData> specialEntityData;
    bool useSharedDamageSource = false;  // whether all these specials deal one and the same damage
    std::string placeholderEntityType;
    Number placeholderLifetimeDuration = 0;  // seconds, from the specials' making
    PlaceholderTrigger placeholderInstantiationTrigger = PlaceholderTrigger::None;
    SpecialTrigger specialSpawnTrigger = SpecialTrigger::OnEntityDestroyed;
    Number specialSpawnDelay = 0;  // seconds

    void Describe(engine::Fields& f) override;
};

// A blocker that leaves specials behind. Placeholders keep its cells free for them.
class SpawnSpecialOnRemovalBehaviourModule : public EntityBehaviourModule {
public:
    SpawnSpecialOnRemovalBehaviourModule(IEntity& entity, const SpawnSpecialOnRemovalBehaviourExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_extraProxy(settings), m_spawnDelay(settings.specialSpawnDelay) {}

    void Initialise() override;
    void Update() override;

private:
    void OnEntityAttached(IEntity& entity);
    void CreatePlaceholders(IEntity& entity);
    void OnAliveChanged(bool isAlive);
    void OnEntityDestroyed(IEntity& entity);
    void TrySpawnSpecials();
    void SpawnSpecials();
    void SpawnSpecial(const SpawnSpecialOnRemovalBehaviourExtraProxySO::SpecialToSpawnOnRemovalData& data);

    const SpawnSpecialOnRemovalBehaviourExtraProxySO& m_extraProxy;
    Maybe<IGrid> m_grid;
    std::vector<IEntity*> m_placeholders;
    bool m_spawnedSpecial = false;
    Maybe<EntityDamageBase> m_sharedEntityDamage;
    Number m_spawnDelay;
    bool m_canSpawn = false;  // the specials are due, but their delay still runs
};

}  // namespace match3
