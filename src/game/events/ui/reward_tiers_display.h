#pragma once

#include <functional>

#include "game/events/ui/multi_reward_display.h"
#include "game/rewards/elements/reward_ui_element_mono.h"

namespace engine {
class ScrollView;
}

namespace framework {
class FIButton;
}

namespace events {

// One row of a list of rewards: its number, its items, and whether it is locked, the next one, or claimed.
class RewardTierDisplayItem : public engine::Component {
public:
    using Items = engine::List<inventory::ItemPtr>;

    engine::Ref<framework::FIButton> FIButton;

    // Puts an item into each slot, as far as they go; the rest share a chest of that rank.
    void SetItemBases(const Items& items, const rewards::InventoryItemSpriteAtlas& atlas, int rank);
    // How many items each slot takes.
    static engine::List<int> ShareOut(int items, int slots, int minimumForChest);
    int NumRewards() const { return m_numRewards; }
    const engine::List<engine::Ref<MultiRewardDisplay>>& RewardDisplays() const { return m_multiRewardDisplays; }

    void SetTierNumber(const std::string& label);
    void SetBarVisibilities(bool isFirst, bool isLast);
    void SetParticleEffectsVisibility(bool isVisible);

    void SetItemState(bool showPadlock, bool rewardClaimed);
    void AnimateToClaimedState() { Unlock("InProgressToClaimed"); }
    void AnimateToUnlockedState() { Unlock("LockedToInProgress"); }
    bool Locked() const { return m_locked; }
    bool IsAnimationPlaying() const;
    // The next two are overridden by rows that have more to show than the picture of a tier.
    virtual void ShowIsLockedCeremony() {}
    virtual void Present() {}

    // Set the row's pictures, which an event's theme may replace.
    void SetBackingImage(std::shared_ptr<engine::Sprite> sprite);
    void SetClaimedImage(std::shared_ptr<engine::Sprite> sprite);
    void SetUnclaimedImage(std::shared_ptr<engine::Sprite> sprite);
    void SetFrameImage(std::shared_ptr<engine::Sprite> sprite);

    void Describe(engine::Fields& f) override;

protected:
    void GoToState(const char* state);

private:
    void SetItemBase(int slot, const inventory::ItemPtr& item, const rewards::InventoryItemSpriteAtlas& atlas);
    void FitSlots();
    void Unlock(const char* state);

    engine::Ref<engine::SceneObject> m_upBar, m_downBar;
    engine::Ref<engine::Label> m_tierNumberLabel;
    engine::Ref<presentation::AnimationFSMMono> m_animationFsmMono;
    engine::List<engine::Ref<engine::SceneObject>> m_particleEffects;
    engine::Ref<engine::Image> m_backingImage, m_unclaimedImage, m_claimedImage, m_frameImage;

    // The icons of the slots; each list has one entry for each slot.
    engine::List<engine::Ref<MultiRewardDisplay>> m_multiRewardDisplays;
    engine::List<engine::Ref<rewards::RewardUIElementMono>> m_rewardElementMonos;
    rewards::RewardUIElementStyle m_rewardStyle{};
    int m_minimumRewardsForChest = 4;
    // The rewards may be scaled and moved by how many slots are in use. Each list begins with the entry for one slot.
    bool m_shouldScaleWithSlotCount = false;
    engine::List<float> m_scalesBySlotCounts;
    bool m_shouldOffsetElementsWithSlotCount = false;
    engine::List<engine::List<glm::vec2>> m_rewardElementManualOffsetsBySlotCounts;

    int m_numRewards = 0;
    bool m_locked = false;
};

// The rewards of a track as a list that scrolls.
class RewardTiersDisplay : public engine::Component, public engine::IUpdated {
public:
    using OnRowCreated = std::function<void(RewardTierDisplayItem&, int index)>;
    using TierLabel = std::function<std::string(int tierNumber)>;

    // Names rewards that are claimed already, but are shown as open until they are marked. Call it before DisplayRewards.
    void SetIndicesAboutToBeClaimed(engine::OrderedSet<int> indices) { m_indicesBeingClaimed = std::move(indices); }
    // Shows a track's rewards; the rows behind the next goal are locked.
    void DisplayRewards(const engine::List<std::shared_ptr<Reward>>& rewards, const rewards::InventoryItemSpriteAtlas& atlas,
                        int nextGoalIndex, const OnRowCreated& onCreated = {}, const TierLabel& label = {});
    // Shows plain items; the rows before the next goal are claimed.
    void DisplayRewards(const engine::List<RewardTierDisplayItem::Items>& tiers, const rewards::InventoryItemSpriteAtlas& atlas,
                        int nextGoalIndex);

    const engine::List<engine::Ref<RewardTierDisplayItem>>& DisplayItems() const { return m_displayItems; }
    engine::List<framework::FIButton*> DisplayItemButtons() const;

    // Marks a row's reward; does nothing for an index outside the rows.
    void MarkRewardAtIndexClaimed(int index);
    void MarkRewardAtIndexUnlocked(int index);
    // Scrolls to that row in the next frame, when the rows have their places.
    void SetScrollToIndex(int goalIndex) { m_scheduledScroll = goalIndex; }

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    // The rank that chooses a row's chest.
    virtual int GetRank(int rewardsCount, int rewardIndex) const { return rewardIndex + 1 == rewardsCount ? 1 : 2; }
    virtual void PostDisplaySetup();

private:
    struct Tier {
        RewardTierDisplayItem::Items items;
        bool isClaimed;
    };

    void BuildRows(const engine::List<Tier>& tiers, const rewards::InventoryItemSpriteAtlas& atlas, int nextGoalIndex,
                   const OnRowCreated& onCreated, const TierLabel& label);
    bool HasRow(int index) const { return index >= 0 && index < m_displayItems.Count(); }

    engine::Shared<engine::Template> m_rewardTierDisplayItemTemplate;
    engine::Ref<engine::SceneObject> m_rewardItemRoot;
    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::List<engine::Ref<RewardTierDisplayItem>> m_displayItems;
    engine::OrderedSet<int> m_indicesBeingClaimed;
    std::optional<int> m_scheduledScroll;
    std::int64_t m_builtInFrame = -1;
};

}  // namespace events
