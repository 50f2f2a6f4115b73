#pragma once

#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/rewards/elements/reward_ui_element_view.h"

namespace rewards {

// A reward's icon that can show a sticker in place of its usual picture, until it is switched off.
class SweepStakeUIRewardElementMono : public RewardUIElementMono {
public:
    void SetStickerImage(std::shared_ptr<engine::Sprite> sprite);
    void SetStickerVisibility(bool isVisible);
    void Describe(engine::Fields& f) override;

protected:
    void OnDisabled() override { SetStickerVisibility(false); }

private:
    engine::Ref<engine::Image> m_stickerImage;
};

// The icon of a sticker. There is always one of it, so no number is shown.
class SweepStakeStickerRewardUIElementView : public RewardUIElementView {
public:
    SweepStakeStickerRewardUIElementView(std::shared_ptr<const inventory::ItemBase> reward, RewardUIElementMono& mono,
                                         const std::shared_ptr<engine::Sprite>& sprite);
};

}  // namespace rewards
