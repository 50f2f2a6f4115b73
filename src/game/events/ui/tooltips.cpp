/*
 * Shows a tip on request and takes it away at the player's next release or drag; a second kind of
 * tip fills itself with rows of rewards. ShowTooltip notes the frame and the pointer position,
 * OnUpdate compares later input with them and marks the tip, and the update after that hides it.
 * For rewards, Setup turns credits into items and DisplayRewards replaces the old rows with new
 * ones, whose lengths come from DetermineRewardsPerRow.
 */
#include "game/events/ui/tooltips.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/events/ui/reward_icons.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/events/reward_items.h"
#include "rules/inventory/transaction_settings.h"
#include "services/events/progress/reward.h"

namespace events {

static const engine::Registered<BaseTooltipView> s_baseTooltipView;
static const engine::Registered<RewardTooltipPreview> s_rewardTooltipPreview;

// Compared with a squared distance, so the pointer must move more than about 0.032 between two
// updates to count as dragged.
static constexpr float k_movementEpsilon = 0.001f;
static constexpr std::string_view k_adRewardName = "AdReward";

void BaseTooltipView::Describe(engine::Fields& f) {
    f("AnimationMono", m_animationMono)("Label", m_label)("AllowHide", AllowHide);
    f("ShowTooltip", &BaseTooltipView::ShowTooltip)("HideTooltip", &BaseTooltipView::HideTooltip);
}

void BaseTooltipView::ShowTooltip() {
    // Set before the object is activated: if OnCreated runs only then, it finds the flag and
    // leaves the tip visible instead of switching it off.
    m_blockAwake = true;
    m_hidePending = false;
    m_shownInFrame = GetEngine().Time().Frame();
    m_lastPointerPosition = GetEngine().GetInput().PrimaryPosition();
    Object().SetActive(true);
    m_animationMono->GoToState("Enter");
}

void BaseTooltipView::HideTooltip() {
    m_hidePending = false;
    m_animationMono->GoToState("Exit");
    Object().SetActive(false);
}

void BaseTooltipView::SetLabel(const std::string& key, int amount) {
    if (m_label) m_label->LocaliseWithKey(key, {std::to_string(amount)});
}

void BaseTooltipView::OnCreated() {
    if (!std::exchange(m_blockAwake, false)) Object().SetActive(false);
}

void BaseTooltipView::OnDisabled() {
    m_hidePending = false;
    // Switches off the tip's own object too, so that it does not come back by itself when a parent
    // that was switched off is shown again.
    if (AllowHide) Object().SetActive(false);
}

void BaseTooltipView::OnUpdate() {
    // The hide marked in the last update is carried out here, so the tip stays active for the rest
    // of the frame in which the player let go.
    if (m_hidePending) {
        HideTooltip();
        return;
    }
    const engine::Input& input = GetEngine().GetInput();
    const glm::vec2 moved = input.PrimaryPosition() - std::exchange(m_lastPointerPosition, input.PrimaryPosition());
    // The frame of the press is left out, because a new touch can begin far from the last known
    // position and would look like a drag.
    const bool isDragged = input.IsPrimaryHeld() && !input.DidPrimaryGoDown() && moved.x * moved.x + moved.y * moved.y > k_movementEpsilon;
    m_hidePending = AllowHide && GetEngine().Time().Frame() != m_shownInFrame && (input.DidPrimaryGoUp() || isDragged);
}

void RewardTooltipPreview::Describe(engine::Fields& f) {
    BaseTooltipView::Describe(f);
    f("RewardElementTemplate", m_rewardElementTemplate)("ExtraMovesElementTemplate", m_extraMovesElementTemplate);
    f("RewardRowObject", m_rewardRowObject)("RewardContentRoot", m_rewardContentRoot)("RewardDimensions", m_rewardDimensions);
    f("MaxRewardsPerRow", m_maxRewardsPerRow)("MaxSupportedRewards", m_maxSupportedRewards);
}

void RewardTooltipPreview::Setup(const Reward& reward, const rewards::InventoryItemSpriteAtlas& atlas) {
    engine::List<inventory::ItemPtr> items;
    for (const CreditsModel& credit : reward.Credits) {
        // Left out before the rows are worked out, as are credits that give no item, so neither
        // leaves a gap.
        if (credit.creditType == k_adRewardName) continue;
        if (auto item = RewardToItemBaseConverter::ToItemBase(credit)) items.Add(std::move(item));
    }
    DisplayRewards(items, atlas);
}

void RewardTooltipPreview::DisplayRewards(const engine::List<inventory::ItemPtr>& items, const rewards::InventoryItemSpriteAtlas& atlas) {
    DestroyCurrentRows();
    int next = 0;
    // The row lengths add up to the capped number of items, which keeps next within the list. With
    // a cap of 12, a chest of 15 items shows its first 12.
    for (const int length : DetermineRewardsPerRow(std::min(items.Count(), m_maxSupportedRewards), m_maxRewardsPerRow)) {
        engine::SceneObject& row = Object().GetStage().Create(*m_rewardRowObject, m_rewardContentRoot.Get());
        row.SetName("RewardRow_" + std::to_string(m_rewardRows.size()));
        m_rewardRows.Add(row);
        for (int i = 0; i < length; ++i) CreateRewardElement(row, items[next++], atlas);
    }
}

void RewardTooltipPreview::CreateRewardElement(engine::SceneObject& row, const inventory::ItemPtr& item,
                                               const rewards::InventoryItemSpriteAtlas& atlas) {
    // Without a template of their own, extra moves are shown with the general one.
    const bool isExtraMoves = m_extraMovesElementTemplate && dynamic_cast<const inventory::ExtraMovesItem*>(item.get());
    engine::SceneObject& element = Object().GetStage().Create(isExtraMoves ? *m_extraMovesElementTemplate : *m_rewardElementTemplate, &row);
    engine::RectPlacement placement = element.Placement();
    placement.sizeDelta = m_rewardDimensions;
    element.SetPlacement(placement);
    ShowItemOn(*element.FindInChildren<rewards::RewardUIElementMono>(), item, atlas);
}

void RewardTooltipPreview::DestroyCurrentRows() {
    // The elements are created beneath their row, so only the rows are kept here. A row whose
    // object is already gone is skipped.
    for (const auto& row : std::exchange(m_rewardRows, {})) {
        if (row) row->DestroyNow();
    }
}

engine::List<int> RewardTooltipPreview::DetermineRewardsPerRow(int count, int maxPerRow) {
    const int widest = std::max(maxPerRow, 1);
    int perRow = widest;
    while (perRow >= 2 && count % perRow != 0) --perRow;
    // An even split is used only if it gives no more rows than rewards per row. With at most 3 per
    // row, 4 rewards become 2 and 2, but 8 would need four rows of 2 and so go back to 3.
    if (perRow < 2 || perRow < count / perRow) perRow = widest;

    engine::List<int> rows(std::max(count, 0) / perRow, perRow);
    const int remainder = count % perRow;
    if (remainder <= 0) return rows;
    // Shares the last full row and the rest between two rows: 7 rewards at 3 per row leave 1 over,
    // so 3, 3, 1 becomes 3, 2, 2. With no full row, the rest stands alone.
    const int last = rows.empty() ? remainder : (perRow + remainder) / 2;
    if (!rows.empty()) rows.back() -= last - remainder;
    rows.Add(last);
    return rows;
}

}  // namespace events
