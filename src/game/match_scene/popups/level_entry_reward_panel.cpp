#include "game/match_scene/popups/level_entry_reward_panel.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/image.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/facets/game_account_inventory.h"

namespace match_scene {

static const engine::Registered<LevelEntryRewardPanelEntryMono> s_entry;
static const engine::Registered<LevelEntryRewardMessagePopupMono> s_message;
static const engine::Registered<LevelEntryRewardPanelMono> s_panel;

void LevelEntryRewardPanelEntryMono::Describe(engine::Fields& f) {
    f("FullPanel", m_fullPanel)("NormalPanel", m_normalPanel)("IconImages", m_iconImages)("Label", m_label);
}

void LevelEntryRewardPanelEntryMono::Show(const std::shared_ptr<engine::Sprite>& sprite, const std::string& text, bool isFull) {
    for (const auto& icon : m_iconImages) icon->SetSprite(sprite);
    m_fullPanel->SetActive(isFull);
    m_normalPanel->SetActive(!isFull);
    if (!isFull) m_label->SetText(text);
    Object().SetActive(true);
}

void LevelEntryRewardPanelEntryMono::Hide() { Object().SetActive(false); }

void LevelEntryRewardMessagePopupMono::Describe(engine::Fields& f) {
    f("MessagesPopupAnimation", m_messagesPopupAnimation)("MessagesPopupCanvasGroup", m_messagesPopupCanvasGroup);
    f("ShowMessagePopup", &LevelEntryRewardMessagePopupMono::ShowMessagePopup);
}
void LevelEntryRewardMessagePopupMono::ShowMessagePopup() { m_messagesPopupAnimation->Play(); }
void LevelEntryRewardMessagePopupMono::HideMessagePopup() {
    m_messagesPopupAnimation->Stop();
    m_messagesPopupCanvasGroup->SetAlpha(0);
}

void LevelEntryRewardPanelMono::Describe(engine::Fields& f) {
    f("EntryMonos", m_entryMonos)("RewardMessagePopupMono", m_rewardMessagePopupMono)("InventoryAtlas", m_inventoryAtlas);
}

void LevelEntryRewardPanelMono::RefreshRewards(const engine::List<inventory::ItemPtr>& rewards,
                                               const account::GameAccountInventory& inventory) {
    if (m_rewardMessagePopupMono) m_rewardMessagePopupMono->HideMessagePopup();
    std::size_t filled = 0;
    for (std::size_t i = 0; i < std::min(rewards.size(), m_entryMonos.size()); ++i) {
        const inventory::ItemBase& reward = *rewards[i];
        const auto sprite = m_inventoryAtlas->TryGetSpriteForItem(reward);
        if (!sprite) continue;
        const auto* const item = dynamic_cast<const account::IInventoryItem*>(&reward);
        const auto* const amount = dynamic_cast<const inventory::ItemAmount*>(&reward);
        std::string text;
        if (amount)
            text = reward.ItemName() == "Money" ? std::to_string(amount->Amount())
                                                : presentation::GameLocalisationService::LocaliseWithAmountPrefix(amount->Amount());
        m_entryMonos[filled++]->Show(sprite, text, item && inventory.IsFull(item->InventoryType()));
    }
    for (std::size_t i = filled; i < m_entryMonos.size(); ++i) m_entryMonos[i]->Hide();
    engine::RebuildLayout(Object());
}

}  // namespace match_scene
