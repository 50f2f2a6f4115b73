#include "game/events/ui/reward_icons.h"

#include "engine/animation/clip_player.h"
#include "engine/base/main_loop.h"
#include "engine/draw/canvas.h"
#include "engine/scene/scene_object.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/routine_utils.h"
#include "rules/events/reward_items.h"
#include "rules/inventory/transaction_settings.h"

namespace events {

void ShowItemOn(rewards::RewardUIElementMono& element, const inventory::ItemPtr& item, const rewards::InventoryItemSpriteAtlas& atlas) {
    element.DestroyAllAttachments();
    element.SetVisibility(item != nullptr);
    if (!item) return;
    // Extra moves need no sprite: their element has a picture of its own.
    const bool hasPicture = !dynamic_cast<const inventory::ExtraMovesItem*>(item.get());
    rewards::RewardUIElementFactory::CreateView(item, element, hasPicture ? atlas.GetSpriteForItem(*item) : nullptr);
}

RewardAtEndOfBar::RewardAtEndOfBar(rewards::RewardUIElementMono& element, engine::ClipPlayer& animation, engine::ClipPlayer& flyer,
                                   std::shared_ptr<const rewards::InventoryItemSpriteAtlas> atlas)
    : m_element(element), m_animation(animation), m_flyer(flyer), m_atlas(std::move(atlas)) {
    flyer.Object().SetActive(false);
}

static bool IsThere(const std::shared_ptr<Reward>& reward, int goalIndex) {
    if (!reward) foundation::LogUtils::ErrorLog("No reward found for index = " + std::to_string(goalIndex), true);
    return reward != nullptr;
}

void RewardAtEndOfBar::Show(const std::shared_ptr<Reward>& reward, int goalIndex) {
    if (IsThere(reward, goalIndex)) ShowItemOn(*m_element, RewardToItemBaseConverter::FirstItemOf(*reward), *m_atlas);
}

void RewardAtEndOfBar::ShowGoodsOnFlyer(const Reward& reward) const {
    const engine::List<inventory::ItemPtr> goods = RewardToItemBaseConverter::ToItemBaseArray(reward);
    const auto icons = m_flyer->Object().FindAllInChildren<rewards::RewardUIElementMono>();
    for (int i = 0; i < icons.Count(); ++i) ShowItemOn(*icons[i], i < goods.Count() ? goods[i] : nullptr, *m_atlas);
    m_flyer->Object().SetActive(true);
}

engine::Task<> RewardAtEndOfBar::FlyOff(std::shared_ptr<Reward> reward, int goalIndex) {
    constexpr float k_secondsToMiddle = 0.45f;
    if (!IsThere(reward, goalIndex)) co_return;
    ShowGoodsOnFlyer(*reward);
    engine::SceneObject& flyer = m_flyer->Object();
    flyer.SetLocalPosition(glm::vec3(0));
    const glm::vec3 middleOfScreen = flyer.Parent()->ToLocal(flyer.FindInParents<engine::Canvas>()->Object().Position());
    m_flyer->StartRoutine(foundation::RoutineUtils::MoveTo(flyer, middleOfScreen, k_secondsToMiddle));
    m_flyer->Play(k_flyAnim);
    m_animation->Play(k_hideAnim);
    while (m_animation && m_animation->IsPlaying(k_hideAnim)) co_await engine::NextFrame();
    if (m_flyer) m_flyer->Object().SetActive(false);
}

// Slides the icon of the next reward in. A screen may hide the bar meanwhile, which stops the clip halfway; the icon is then put
// where the clip ends.
engine::Task<> RewardAtEndOfBar::SlideIn(std::shared_ptr<Reward> reward, int goalIndex) {
    if (!m_element) co_return;
    Show(reward, goalIndex);
    m_animation->Play(k_showAnim);
    while (m_animation && m_animation->IsPlaying(k_showAnim)) co_await engine::NextFrame();
    if (m_animation && !m_animation->IsPlaying()) m_animation->Sample(k_showAnim, 1);
}

}  // namespace events
