#include "game/match_scene/popups/level_popup_base.h"

#include "engine/data/fields.h"

namespace match_scene {

void FMLevelPopupBase::Describe(engine::Fields& f) {
    FMMatchBase::Describe(f);
    f("ObjectivesUIMono", m_objectivesUIMono)("LevelEntryRewardPanelMono", m_levelEntryRewardPanelMono);
    f("Footer", m_footer)("WinStreakStatusPanelMono", m_winStreakStatusPanelMono);
    f("PreGameBoostButtonMonos", m_preGameBoostButtonMonos);
}

void FMLevelPopupBase::BindPreGameBoosts(const PreGameBoosts& boosts, const presentation::GameLocalisationService& texts) {
    for (const auto& button : m_preGameBoostButtonMonos) {
        if (const auto* const boost = boosts.Find(button->PreGameBoostType())) button->SetPreGameBoost(**boost, texts);
    }
}

void AddCoinsOfFinale(engine::List<inventory::ItemPtr>& rewards, const account::HeroModeService& finale, LevelDifficultyEnum difficulty) {
    const account::HeroModeSettings& settings = finale.Settings();
    const int coins = settings.GetScoreValueOfDifficulty(difficulty);
    if (!finale.IsActive() || settings.RewardType != account::InventoryTypeEnum::Money || coins <= 0) return;
    for (inventory::ItemPtr& reward : rewards) {
        const auto* const item = dynamic_cast<const account::InventoryItem*>(reward.get());
        if (!item || item->InventoryType() != account::InventoryTypeEnum::Money) continue;
        reward = std::make_shared<account::InventoryItem>(account::InventoryTypeEnum::Money, item->Amount() + coins);
        return;
    }
    rewards.Add(std::make_shared<account::InventoryItem>(account::InventoryTypeEnum::Money, coins));
}

}  // namespace match_scene
