#pragma once

#include <memory>

#include "game/framework/flow_view_providers.h"
#include "game/framework/world_flow_bases.h"

namespace world {

// A popup of which the scene may have several looks, each for when its conditions are met.
class FMWorldVariant : public FMWorldBase, public framework::IFlowMonoVariantPrerequisites {
public:
    engine::Maybe<const framework::PrerequisiteCollectionSO> Prerequisites() const override { return m_prerequisites.get(); }

    void Describe(engine::Fields& f) override;

private:
    engine::Shared<framework::PrerequisiteCollectionSO> m_prerequisites;
};

// Finds the look of the popup that is for this player.
template <class Mono>
class PrerequisiteVariant : public framework::FlowViewMonoPrerequisiteVariantProvider<Mono> {
public:
    explicit PrerequisiteVariant(const WorldSceneServices& services)
        : framework::FlowViewMonoPrerequisiteVariantProvider<Mono>(*services.stage, *services.prerequisitePackageProviderService) {}
};

}  // namespace world
