#include "game/match_scene/popups/level_popup_base.h"

#include "engine/data/fields.h"

namespace match_scene {

void FMLevelPopupBase::Describe(engine::Fields& f) {
    FMMatchBase::Describe(f);
    f("ObjectivesUIMono", m_objectivesUIMono)("LevelEntryRewardPanelMono", m_levelEntryRewardPanelMono);
    f("Footer", m_footer)("WinStreakStatusPanelMono", m_winStreakStatusPanelMono);
    f("PreGameBoostButtonMonos", m_preGameBoostButtonMonos);
}

void FMLevelPopupBase::BindPreGameBoosts(const PreGameBoosts& boosts) {
    for (const auto& button : m_preGameBoostButtonMonos) {
        if (const auto* const boost = boosts.Find(button->PreGameBoostType())) button->SetPreGameBoost(**boost);
    }
}

}  // namespace match_scene
