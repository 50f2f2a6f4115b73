#pragma once

#include <memory>
#include <optional>

#include "game/rewards/ceremonies/reward_view.h"

namespace world_ui {

// Shows what a level brought: its rewards fly to the HUD, then its progress flies into the events' medallions.
class FVPostMatchRewards : public rewards::FVReward {
public:
    using FVReward::FVReward;

protected:
    std::unique_ptr<Sequence> GetRewardSequence() override;

private:
    engine::Routine PlayMedallionCeremony();
};

// Puts the view of a level's rewards over the reward popup that the scene names.
class PostMatchRewardsFlowViewProvider : public framework::BaseFlowViewProvider {
public:
    explicit PostMatchRewardsFlowViewProvider(const framework::FlowViewMonoProviderService& service) : m_service(service) {}

protected:
    void StartRequest() override;

private:
    const framework::FlowViewMonoProviderService& m_service;
    std::optional<FVPostMatchRewards> m_view;
};

}  // namespace world_ui
