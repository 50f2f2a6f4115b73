#include "game/events/ui/reward_tiers_display.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "game/events/ui/reward_icons.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/layout/ui_utils.h"
#include "rules/events/reward_items.h"
#include "services/events/progress/reward.h"

namespace events {

static const engine::Registered<RewardTierDisplayItem> s_rewardTierDisplayItem;
static const engine::Registered<RewardTiersDisplay> s_rewardTiersDisplay;

void RewardTierDisplayItem::Describe(engine::Fields& f) {
    f("FIButton", FIButton)("UpBar", m_upBar)("DownBar", m_downBar)("TierNumberLabel", m_tierNumberLabel);
    f("AnimationFsmMono", m_animationFsmMono)("ParticleEffects", m_particleEffects);
    f("BackingImage", m_backingImage)("UnclaimedImage", m_unclaimedImage)("ClaimedImage", m_claimedImage)("FrameImage", m_frameImage);
    f("MultiRewardDisplays", m_multiRewardDisplays)("RewardElementMonos", m_rewardElementMonos)("RewardStyle", m_rewardStyle);
    f("MinimumRewardsForChest", m_minimumRewardsForChest);
    f("ShouldScaleWithSlotCount", m_shouldScaleWithSlotCount)("ScalesBySlotCounts", m_scalesBySlotCounts);
    f("ShouldOffsetElementsWithSlotCount", m_shouldOffsetElementsWithSlotCount);
    f("RewardElementManualOffsetsBySlotCounts", m_rewardElementManualOffsetsBySlotCounts);
}

engine::List<int> RewardTierDisplayItem::ShareOut(int items, int slots, int minimumForChest) {
    engine::List<int> shares;
    for (int remaining = items; remaining > 0 && shares.Count() < slots; remaining -= shares.back()) {
        const bool takesRest = remaining == minimumForChest || shares.Count() == slots - 1;
        shares.Add(takesRest ? remaining : 1);
    }
    return shares;
}

void RewardTierDisplayItem::SetItemBases(const Items& items, const rewards::InventoryItemSpriteAtlas& atlas, int rank) {
    for (const auto& display : m_multiRewardDisplays) display->SetVisibility(false);
    const engine::List<int> shares = ShareOut(items.Count(), m_multiRewardDisplays.Count(), m_minimumRewardsForChest);
    m_numRewards = shares.Count();
    for (int slot = 0; slot < m_numRewards; ++slot) {
        m_multiRewardDisplays[slot]->SetRewardToDisplay(Items(items.begin() + slot, items.begin() + slot + shares[slot]), rank);
    }
    if (m_minimumRewardsForChest == 1 && m_numRewards > 0 && shares.back() == 1) SetItemBase(m_numRewards - 1, items.back(), atlas);
    FitSlots();
}

void RewardTierDisplayItem::SetItemBase(int slot, const inventory::ItemPtr& item, const rewards::InventoryItemSpriteAtlas& atlas) {
    rewards::RewardUIElementMono& element = *m_rewardElementMonos[slot];
    if (dynamic_cast<const inventory::ItemAmount*>(item.get())) element.SetStyleOverride(m_rewardStyle);
    if (dynamic_cast<const inventory::ItemDuration*>(item.get())) element.SetStyleOverride(rewards::RewardUIElementStyle::Infinite);
    ShowItemOn(element, item, atlas);
}

void RewardTierDisplayItem::FitSlots() {
    const bool scales = m_shouldScaleWithSlotCount && m_numRewards <= m_scalesBySlotCounts.Count();
    const bool moves = m_shouldOffsetElementsWithSlotCount && m_numRewards <= m_rewardElementManualOffsetsBySlotCounts.Count();
    for (int slot = 0; slot < m_numRewards; ++slot) {
        engine::SceneObject& display = m_multiRewardDisplays[slot]->Object();
        if (scales) display.SetLocalScale({glm::vec2(m_scalesBySlotCounts[m_numRewards - 1]), 1});
        if (!moves) continue;
        const glm::vec3 offset{m_rewardElementManualOffsetsBySlotCounts[m_numRewards - 1][slot], 0};
        for (engine::SceneObject* child : display.Children()) child->SetLocalPosition(child->LocalPosition() + offset);
    }
}

void RewardTierDisplayItem::SetTierNumber(const std::string& label) {
    if (m_tierNumberLabel) m_tierNumberLabel->SetText(label);
}

void RewardTierDisplayItem::SetBarVisibilities(bool isFirst, bool isLast) {
    if (m_downBar) m_downBar->SetActive(!isFirst);
    if (m_upBar) m_upBar->SetActive(!isLast);
}

void RewardTierDisplayItem::SetParticleEffectsVisibility(bool isVisible) {
    for (const auto& effect : m_particleEffects) effect->SetActive(isVisible);
}

void RewardTierDisplayItem::SetItemState(bool showPadlock, bool rewardClaimed) {
    m_locked = showPadlock;
    m_animationFsmMono->SkipToStateEnd(showPadlock ? "Locked" : rewardClaimed ? "Claimed" : "InProgress");
}

void RewardTierDisplayItem::Unlock(const char* state) {
    m_locked = false;
    GoToState(state);
}

void RewardTierDisplayItem::GoToState(const char* state) { m_animationFsmMono->GoToState(state); }

bool RewardTierDisplayItem::IsAnimationPlaying() const { return m_animationFsmMono->IsPlaying(); }

void RewardTierDisplayItem::SetBackingImage(std::shared_ptr<engine::Sprite> sprite) { m_backingImage->SetSprite(std::move(sprite)); }
void RewardTierDisplayItem::SetClaimedImage(std::shared_ptr<engine::Sprite> sprite) { m_claimedImage->SetSprite(std::move(sprite)); }
void RewardTierDisplayItem::SetUnclaimedImage(std::shared_ptr<engine::Sprite> sprite) { m_unclaimedImage->SetSprite(std::move(sprite)); }
void RewardTierDisplayItem::SetFrameImage(std::shared_ptr<engine::Sprite> sprite) { m_frameImage->SetSprite(std::move(sprite)); }

void RewardTiersDisplay::Describe(engine::Fields& f) {
    f("RewardTierDisplayItemTemplate", m_rewardTierDisplayItemTemplate)("RewardItemRoot", m_rewardItemRoot)("ScrollRect", m_scrollRect);
}

void RewardTiersDisplay::DisplayRewards(const engine::List<RewardPtr>& rewards, const rewards::InventoryItemSpriteAtlas& atlas,
                                        int nextGoalIndex, const OnRowCreated& onCreated, const TierLabel& label) {
    engine::List<Tier> tiers;
    for (const RewardPtr& reward : rewards) {
        tiers.Add(
            {RewardToItemBaseConverter::ToItemBaseArray(*reward), reward->IsClaimed() && !m_indicesBeingClaimed.Contains(tiers.Count())});
    }
    // Without a next goal all rewards are claimed, and none is locked.
    BuildRows(tiers, atlas, nextGoalIndex < 0 ? tiers.Count() : nextGoalIndex, onCreated, label);
}

void RewardTiersDisplay::DisplayRewards(const engine::List<RewardTierDisplayItem::Items>& itemsOfTiers,
                                        const rewards::InventoryItemSpriteAtlas& atlas, int nextGoalIndex) {
    engine::List<Tier> tiers;
    for (const auto& items : itemsOfTiers) tiers.Add({items, tiers.Count() < nextGoalIndex});
    BuildRows(tiers, atlas, nextGoalIndex, {}, {});
}

void RewardTiersDisplay::BuildRows(const engine::List<Tier>& tiers, const rewards::InventoryItemSpriteAtlas& atlas, int nextGoalIndex,
                                   const OnRowCreated& onCreated, const TierLabel& label) {
    for (engine::SceneObject* old : engine::List(m_rewardItemRoot->Children())) old->DestroyNow();
    m_displayItems.clear();
    for (int i = 0; i < tiers.Count(); ++i) {
        auto& row = *Object().GetStage().Create(*m_rewardTierDisplayItemTemplate, m_rewardItemRoot.Get()).Find<RewardTierDisplayItem>();
        if (onCreated) onCreated(row, i);
        row.SetItemBases(tiers[i].items, atlas, GetRank(tiers.Count(), i));
        row.SetTierNumber(label ? label(i + 1) : std::to_string(i + 1));
        row.SetBarVisibilities(i == 0, i == tiers.Count() - 1);
        row.SetItemState(i > nextGoalIndex && !tiers[i].isClaimed, tiers[i].isClaimed);
        m_displayItems.Add(row);
    }
    m_builtInFrame = GetEngine().Time().Frame();
    PostDisplaySetup();
}

void RewardTiersDisplay::PostDisplaySetup() {
    if (!m_displayItems.empty()) m_displayItems.back()->SetParticleEffectsVisibility(true);
}

engine::List<framework::FIButton*> RewardTiersDisplay::DisplayItemButtons() const {
    engine::List<framework::FIButton*> buttons;
    for (const auto& row : m_displayItems) {
        if (row->FIButton) buttons.Add(row->FIButton.Get());
    }
    return buttons;
}

void RewardTiersDisplay::MarkRewardAtIndexClaimed(int index) {
    if (HasRow(index)) m_displayItems[index]->AnimateToClaimedState();
}

void RewardTiersDisplay::MarkRewardAtIndexUnlocked(int index) {
    if (HasRow(index)) m_displayItems[index]->AnimateToUnlockedState();
}

void RewardTiersDisplay::OnUpdate() {
    if (!m_scheduledScroll || GetEngine().Time().Frame() == m_builtInFrame) return;
    const int index = *std::exchange(m_scheduledScroll, std::nullopt);
    if (HasRow(index)) presentation::UIUtils::ScrollToIndex(*m_scrollRect, index);
}

}  // namespace events
