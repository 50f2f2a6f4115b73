#pragma once

#include "game/framework/world_flow_bases.h"

namespace world {

class WorldRoutes : public IWorldRoutes {
public:
    explicit WorldRoutes(WorldSceneServices& services) : m_services(services) {}

    engine::Maybe<framework::FlowState> TryGetTab(std::string_view message) override;
    framework::FlowState& ToLevel() override;
    framework::FlowState& TakeDiceAndRoll() override;
    bool IsIdleBoard(const framework::FlowState& state) const override;

private:
    template <class State, class... Args>
    framework::FlowState& New(Args&&... args);

    WorldSceneServices& m_services;
};

}  // namespace world
