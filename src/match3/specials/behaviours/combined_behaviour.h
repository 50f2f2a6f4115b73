#pragma once

#include <memory>

#include "match3/core/entities/extra_proxy.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

// One of several behaviours of an entity.
struct BehaviourModuleSpecification {
    std::string behaviourModule;  // its name in the registry
    engine::Shared<const ExtraProxySO> extraProxy;

    void Describe(engine::Fields& f);
};

class CombinedBehaviourExtraSO : public ExtraProxySO {
public:
    std::vector<BehaviourModuleSpecification> behaviours;

    void Describe(engine::Fields& f) override;
};

// Several behaviours side by side. They are made when the entity first comes onto the board; until then there are none.
class CombinedBehaviourModule : public EntityBehaviourModule {
public:
    CombinedBehaviourModule(IEntity& entity, const CombinedBehaviourExtraSO& settings, const EntityData* instanceData);

    std::span<IEntityBehaviourModule* const> BehaviourModules() const override { return m_behaviourModules; }

    void NotifyGridPopulated() override;
    // Updates all behaviours, but doesn't pass on its time step: each uses the one of the last update that it was scheduled for
    // itself.
    void Update() override;

private:
    void SetupBehaviourModules(IEntity& entity);

    const CombinedBehaviourExtraSO& m_settings;
    const EntityData* m_instanceData;
    std::vector<IEntityBehaviourModule*> m_behaviourModules;
};

}  // namespace match3
