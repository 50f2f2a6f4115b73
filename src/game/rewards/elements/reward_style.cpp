#include "game/rewards/elements/reward_style.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/rewards/elements/reward_ui_element_mono.h"

namespace rewards {

namespace {

const engine::Registered<RewardStyle> s_rewardStyle;
const engine::Registered<RewardStyleMap> s_rewardStyleMap;

}  // namespace

void RewardStyle::Describe(engine::Fields& f) {
    f("RedRibbonEnabled", m_redRibbonEnabled)("GreenRibbonEnabled", m_greenRibbonEnabled)("InfiniteEnabled", m_infiniteEnabled);
    f("InfiniteStyleCentred", m_infiniteStyleCentred)("ShowQuantity", m_showQuantity)("MaskedImageDisabled", m_maskedImageDisabled);
    f("HideQuantityForQuantityOne", m_hideQuantityForQuantityOne)("SpriteOffset", m_spriteOffset);
}

void RewardStyle::Apply(RewardUIElementMono& element, const account::IInventoryItem& item) const {
    element.SetMaskedImageVisibility(!m_maskedImageDisabled);
    element.SetGreenRibbonVisibility(m_greenRibbonEnabled);
    element.SetInfiniteStyleVisibility(m_infiniteEnabled, m_infiniteStyleCentred);
    element.SetRedRibbonVisibility(m_redRibbonEnabled);
    element.SetRegularStyleVisibility(!m_greenRibbonEnabled && !m_redRibbonEnabled && !m_infiniteEnabled);
    if (m_spriteOffset) element.SetImageIconOffset(*m_spriteOffset);
    if (!m_showQuantity || (m_hideQuantityForQuantityOne && item.Amount() == 1)) {
        element.SetQuantityLabelVisibility(false);
    } else {
        element.SetQuantityLabel(std::to_string(item.Amount()));
    }
}

void RewardStyleMap::RewardStyleEntry::Describe(engine::Fields& f) {
    f("InventoryType", inventoryType)("IsTimed", isTimed)("RewardStyle", style);
}

void RewardStyleMap::Describe(engine::Fields& f) { f("RewardStyleEntries", m_rewardStyleEntries)("FallbackStyle", m_fallbackStyle); }

std::shared_ptr<RewardStyle> RewardStyleMap::TryGetRewardStyle(const account::IInventoryItem& item) const {
    const bool isTimed = dynamic_cast<const account::TimedInventoryItem*>(&item) != nullptr;
    for (const RewardStyleEntry& entry : m_rewardStyleEntries) {
        if (entry.style && entry.inventoryType == item.InventoryType() && entry.isTimed == isTimed) return entry.style;
    }
    return m_fallbackStyle;
}

}  // namespace rewards
