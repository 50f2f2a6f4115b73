#pragma once

#include <string>

#include "engine/base/list.h"
#include "kit/presentation/hud_widgets/progress_bar_mono.h"
#include "kit/presentation/hud_widgets/progress_bar_view.h"
#include "services/inventory/items.h"

namespace board {
class BoardService;
class IBoardInfoService;
}  // namespace board

namespace events {
class MultiRewardDisplay;
}

namespace world_ui {

// A bar from this board to the next, with the prize at its end.
class BoardProgressBarMono : public presentation::ProgressBarMono {
public:
    void SetCurrentBoardNameKey(const std::string& key);
    void SetNextBoardName(const std::string& name);
    void SetNextBoardNameVisible(bool isVisible);
    void SetEndIconVisibility(bool isVisible);
    void SetFullBoardNamesVisibility(bool isVisible);
    void SetCompactBoardNameVisibility(bool isVisible);
    // Shows the prize: one reward as it is, several as the chest of that rank.
    void SetMaxRewards(const engine::List<inventory::ItemPtr>& rewards, int chestTypeRank);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_currentBoardLabel, m_currentCompactBoardLabel, m_nextBoardLabel;
    engine::Ref<engine::SceneObject> m_currentBoardTitleParent, m_currentCompactBoardTitleParent, m_nextBoardTitleParent;
    engine::Ref<engine::SceneObject> m_minProgressImageParent, m_maxProgressImageParent;
    engine::Ref<events::MultiRewardDisplay> m_maxProgressReward;
};

// Shows on the bar, in percent, how far the player has come.
class BoardProgressBarView : public presentation::ProgressBarView {
public:
    // The compact bar names only the present board.
    enum class VariantEnum { Compact, Full };

    BoardProgressBarView(VariantEnum variant, foundation::LocalisationManager& localisationManager, BoardProgressBarMono& mono,
                         int maxProgress, const board::BoardService& boardService, board::IBoardInfoService& boardInfoService);

    void SetProgress(int progress);
    engine::Routine AnimateProgressRoutine(int progress);
    engine::Routine ResetProgressRoutine() { return AnimateProgressRoutine(0); }

    void SetProgressText(int progress, int target) override;

private:
    const int m_maxProgress;
    int m_currentProgress = 0;
};

}  // namespace world_ui
