/*
 * Puts special pieces on the board when an entity is destroyed or its life ends, and can hold its
 * cells with placeholders before that. Initialise hooks the chosen trigger, and the first
 * attachment to a grid stores that grid, on which everything is later created. Both triggers end
 * in SpawnSpecials, which does its work once; only the lifecycle trigger can put it off, with a
 * delay that Update counts down. The placeholders get their limited lifetime after the specials
 * have been made.
 */
#include "match3/specials/behaviours/spawn_special_on_removal.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/levels/level_data.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<SpawnSpecialOnRemovalBehaviourExtraProxySO> s_spawnSpecialExtra;

using Settings = SpawnSpecialOnRemovalBehaviourExtraProxySO;

void Settings::SpecialToSpawnOnRemovalData::Describe(engine::Fields& f) {
    f("SpecialEntityType", specialEntityType)("SpawnPositionOffset", spawnPositionOffset);
}

void Settings::Describe(engine::Fields& f) {
    f("SpecialEntityData", specialEntityData)("UseSharedDamageSource", useSharedDamageSource);
    f("PlaceholderEntityType", placeholderEntityType)("PlaceholderLifetimeDuration", placeholderLifetimeDuration);
    f("PlaceholderInstantiationTrigger", placeholderInstantiationTrigger, engine::FieldStyle::ByName);
    f("SpecialSpawnTrigger", specialSpawnTrigger, engine::FieldStyle::ByName)("SpecialSpawnDelay", specialSpawnDelay);
}

void SpawnSpecialOnRemovalBehaviourModule::Initialise() {
    if (m_extraProxy.specialSpawnTrigger == Settings::SpecialTrigger::OnLifecycleEnded) {
        Entity().Lifecycle()->Alive().ValueChanged.Add(this, &SpawnSpecialOnRemovalBehaviourModule::OnAliveChanged);
    }
    // Hooked for both triggers, because destruction also has to cut short a delay that is still
    // running.
    Entity().OnEntityDestroyedEvent.Add(this, &SpawnSpecialOnRemovalBehaviourModule::OnEntityDestroyed);
    if (Entity().AttachedToGrid()) {
        OnEntityAttached(Entity());
    } else {
        Entity().OnEntityAttachedEvent.Add(this, &SpawnSpecialOnRemovalBehaviourModule::OnEntityAttached);
    }
}

void SpawnSpecialOnRemovalBehaviourModule::OnEntityAttached(IEntity& entity) {
    // Only the first attachment counts; a second run would create the placeholders again.
    entity.OnEntityAttachedEvent.Remove(this, &SpawnSpecialOnRemovalBehaviourModule::OnEntityAttached);
    m_grid = entity.Grid();
    switch (m_extraProxy.placeholderInstantiationTrigger) {
        case Settings::PlaceholderTrigger::None: return;
        case Settings::PlaceholderTrigger::OnEntityCreated: CreatePlaceholders(entity); return;
        case Settings::PlaceholderTrigger::OnEntityHealthDepleted:
            if (entity.Health()) entity.Health()->OnHealthDepleted.Add(this, &SpawnSpecialOnRemovalBehaviourModule::CreatePlaceholders);
            return;
    }
}

// Makes one placeholder per unit: an entity at (3, 4) with a unit at offset (1, 0) gets one at (4,
// 4). The first failure ends the loop, and the placeholders made before it are kept.
void SpawnSpecialOnRemovalBehaviourModule::CreatePlaceholders(IEntity& entity) {
    for (const IEntityUnit* unit : entity.Units()) {
        const Maybe<IEntity> placeholder =
            CreateOnGrid(*m_grid, m_extraProxy.placeholderEntityType, entity.Position().Coordinates() + unit->Offset());
        if (!placeholder) return;
        m_placeholders.push_back(placeholder.Get());
    }
}

void SpawnSpecialOnRemovalBehaviourModule::OnAliveChanged(bool isAlive) {
    if (!isAlive) TrySpawnSpecials();
}

// Makes the specials now even if their delay isn't over: after its destruction the entity is no longer updated.
void SpawnSpecialOnRemovalBehaviourModule::OnEntityDestroyed(IEntity&) {
    // With the destruction trigger the specials come at once, and specialSpawnDelay plays no part.
    if (m_canSpawn || m_extraProxy.specialSpawnTrigger == Settings::SpecialTrigger::OnEntityDestroyed) SpawnSpecials();
}

// A delay of 0 or less spawns within this call, without waiting for an update.
void SpawnSpecialOnRemovalBehaviourModule::TrySpawnSpecials() {
    if (m_spawnDelay <= 0) {
        SpawnSpecials();
        return;
    }
    m_canSpawn = true;
    ScheduleUpdateNextFrame();
}

void SpawnSpecialOnRemovalBehaviourModule::Update() {
    if (!m_canSpawn) return;
    // A delay of 0.5 with steps of 0.2 goes to 0.3, 0.1 and -0.1, so the specials come in the
    // third update.
    m_spawnDelay -= Delta();
    if (m_spawnDelay <= 0) {
        SpawnSpecials();
    } else {
        ScheduleUpdateNextFrame();
    }
}

void SpawnSpecialOnRemovalBehaviourModule::SpawnSpecials() {
    m_canSpawn = false;
    // The grid is tested first, so a call without one doesn't use up the single spawn. The flag is
    // set before the first special is made, so a further call, even one from within the loop, does
    // nothing.
    if (!m_grid || std::exchange(m_spawnedSpecial, true)) return;
    for (const Settings::SpecialToSpawnOnRemovalData& data : m_extraProxy.specialEntityData) SpawnSpecial(data);
    // Without specials in the settings the placeholders get no lifetime from here.
    if (m_extraProxy.specialEntityData.empty()) return;
    for (IEntity* placeholder : m_placeholders) {
        EntityLifetimeModule& lifetime = placeholder->Match().New<EntityLifetimeModule>(*placeholder);
        lifetime.SetLifetime(m_extraProxy.placeholderLifetimeDuration);
        placeholder->SetLifetime(lifetime);
    }
}

void SpawnSpecialOnRemovalBehaviourModule::SpawnSpecial(const Settings::SpecialToSpawnOnRemovalData& data) {
    // The entity data belongs to the match, as the special's behaviours may go on referring to it.
    const EntityData& entityData = m_grid->Match().New<EntityData>(data.specialEntityType, std::vector<GridCoordinates>(),
                                                                   engine::Value::Object(), Settings::k_entityDataFlags);
    const Maybe<IEntity> special = m_grid->EntityFactory().TryCreateEntity(data.specialEntityType, &entityData, nullptr, nullptr);
    // A type that can't be created skips just this special; the rest of the list is still made.
    if (!special) return;
    if (auto* const module = dynamic_cast<EntitySpecialModule*>(special->Special().Get())) module->FSM().spawnedByLevelMechanic = true;
    // The offset is added before the conversion to a cell, so fractions count: (3, 4) with an
    // offset of (0.5, 0) is converted as (3.5, 4).
    const NumberVector2 place = NumberVector2(Entity().Position().Coordinates()) + data.spawnPositionOffset;
    PlaceOnGrid(*special, *m_grid, m_grid->Format().GetCoordinatesFromPosition(place));
    if (m_extraProxy.useSharedDamageSource && special->Special()) {
        // The first special with a special module lends its damage object, and those after it get
        // that same one in place of their own.
        if (!m_sharedEntityDamage) m_sharedEntityDamage = special->Special()->Damage();
        special->Special()->SetDamage(*m_sharedEntityDamage);
    }
    if (special->View()) special->View()->Update();
}

}  // namespace match3
