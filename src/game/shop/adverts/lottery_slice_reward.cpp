#include "game/shop/adverts/lottery_slice_reward.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/draw/text/text_renderer.h"

namespace shop {

static const engine::Registered<SpinnerSliceAdLotteryRewardMono> s_lotterySliceReward;

void SpinnerSliceAdLotteryRewardMono::SetSprite(std::shared_ptr<engine::Sprite> sprite) { SpriteRenderer->SetSprite(std::move(sprite)); }

void SpinnerSliceAdLotteryRewardMono::SetQuantityText(std::string text) { QuantityText->SetText(std::move(text)); }

void SpinnerSliceAdLotteryRewardMono::Describe(engine::Fields& f) { f("SpriteRenderer", SpriteRenderer)("QuantityText", QuantityText); }

}  // namespace shop
