#pragma once

#include "game/presentation/rewards/reward_ui_element_view.h"

namespace sweepstakes {

// There is always one of a sticker, so no number is shown.
class SweepStakeStickerRewardUIElementView : public presentation::RewardUIElementView {
public:
    SweepStakeStickerRewardUIElementView(std::shared_ptr<const inventory::ItemBase> reward, world_ui::RewardUIElementMono& mono,
                                         std::shared_ptr<engine::Sprite> sprite)
        : RewardUIElementView(std::move(reward), mono, std::move(sprite)) {
        SetQuantityText({});
    }
};

}  // namespace sweepstakes
