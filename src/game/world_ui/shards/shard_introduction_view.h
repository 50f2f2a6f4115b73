#pragma once

#include "game/rewards/ceremonies/reward_view.h"

namespace world_ui {

class ShardRewardUIElementView;

// Plays the ceremony of the introduction's pouch: shards that make a whole stand out, and are claimed one after another.
class FVShardInventoryIntroduction : public rewards::FVReward {
public:
    using FVReward::FVReward;

protected:
    void OnWillForeground() override;
    void OnWontBeSeen() override;
    void StateExit_Dismissing() override;
    void OnRewardFadeOutSequenceBegun() override;
    engine::Routine RewardUIElementsReady() override;
    void RewardItemSpawned(rewards::RewardUIElementView& view) override;

private:
    engine::Maybe<ShardRewardUIElementView> AsClaimableShard(rewards::RewardUIElementView* view) const;
    engine::Routine ClaimInTurn();

    framework::SharedUIBids<presentation::ISharedUIService, presentation::ArbitrationPreferencesList> m_backgroundFadeOff;
};

}  // namespace world_ui
