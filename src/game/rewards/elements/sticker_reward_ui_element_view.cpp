#include "game/rewards/elements/sticker_reward_ui_element_view.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/scene/scene_object.h"

namespace rewards {

static const engine::Registered<SweepStakeUIRewardElementMono> s_stickerRewardElement;

void SweepStakeUIRewardElementMono::SetStickerImage(std::shared_ptr<engine::Sprite> sprite) {
    m_stickerImage->SetSprite(std::move(sprite));
}

void SweepStakeUIRewardElementMono::SetStickerVisibility(bool isVisible) {
    if (m_stickerImage) m_stickerImage->SetEnabled(isVisible);
    SetImageVisibility(!isVisible);
}

void SweepStakeUIRewardElementMono::Describe(engine::Fields& f) {
    RewardUIElementMono::Describe(f);
    f("StickerImage", m_stickerImage);
}

SweepStakeStickerRewardUIElementView::SweepStakeStickerRewardUIElementView(std::shared_ptr<const inventory::ItemBase> reward,
                                                                           RewardUIElementMono& mono,
                                                                           const std::shared_ptr<engine::Sprite>& sprite)
    : RewardUIElementView(std::move(reward), mono, sprite) {
    mono.SetIsInfinite(false);
    mono.SetInfiniteIconInRibbonVisible(false);
    mono.SetMultiplierLabel(1);
    SetQuantityText({});
    if (auto* const withSticker = dynamic_cast<SweepStakeUIRewardElementMono*>(&mono); withSticker && sprite) {
        withSticker->SetStickerImage(sprite);
        withSticker->SetStickerVisibility(true);
    }
}

}  // namespace rewards
