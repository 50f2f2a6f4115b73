#pragma once

#include "game/world_ui/rewards/reward_view.h"

namespace world_ui {

class ShardRewardUIElementView;

// The ceremony of the first pouch: shards that make a whole stand out, and are claimed one after another.
class FVShardInventoryIntroduction : public FVReward {
public:
    using FVReward::FVReward;

protected:
    void OnWillForeground() override;
    void StateExit_Dismissing() override;
    void OnRewardFadeOutSequenceBegun() override;
    engine::Routine RewardUIElementsReady() override;
    void RewardItemSpawned(presentation::RewardUIElementView& view) override;

private:
    engine::Maybe<ShardRewardUIElementView> AsClaimableShard(presentation::RewardUIElementView* view) const;
    engine::Routine ClaimInTurn();

    framework::SharedUIBids<presentation::ISharedUIService, presentation::ArbitrationPreferencesList> m_backgroundFadeOff;
};

}  // namespace world_ui
