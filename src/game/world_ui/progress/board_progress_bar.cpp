/*
 * Fills a bar that leads from the current board to the next and keeps its progress. The component
 * only passes values on to labels and scene objects, while the view decides what they show. The
 * view's constructor sets the names and icons once; after that only the progress changes. The view
 * remembers the last progress set, because the next animation starts from there.
 */
#include "game/world_ui/progress/board_progress_bar.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/events/ui/multi_reward_display.h"
#include "kit/foundation/texts/localisation_manager.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/board/data/board_records.h"
#include "rules/board/runtime/board_service.h"

namespace world_ui {

static const engine::Registered<BoardProgressBarMono> s_boardProgressBar;

void BoardProgressBarMono::Describe(engine::Fields& f) {
    ProgressBarMono::Describe(f);
    f("CurrentBoardLabel", m_currentBoardLabel)("CurrentCompactBoardLabel", m_currentCompactBoardLabel)("NextBoardLabel", m_nextBoardLabel);
    f("CurrentBoardTitleParent", m_currentBoardTitleParent)("CurrentCompactBoardTitleParent", m_currentCompactBoardTitleParent);
    f("NextBoardTitleParent", m_nextBoardTitleParent)("MinProgressImageParent", m_minProgressImageParent);
    f("MaxProgressImageParent", m_maxProgressImageParent)("MaxProgressReward", m_maxProgressReward);
}

// Both labels get the name, so the choice between full and compact only has to switch their
// parents.
void BoardProgressBarMono::SetCurrentBoardNameKey(const std::string& key) {
    m_currentBoardLabel->LocaliseWithKey(key);
    m_currentCompactBoardLabel->LocaliseWithKey(key);
}

// Takes a name that is already localised and puts it into the label's own text as an argument,
// unlike the current board's name, which is passed as a key.
void BoardProgressBarMono::SetNextBoardName(const std::string& name) { m_nextBoardLabel->Localise({name}); }

void BoardProgressBarMono::SetNextBoardNameVisible(bool isVisible) { m_nextBoardTitleParent->SetActive(isVisible); }

void BoardProgressBarMono::SetEndIconVisibility(bool isVisible) {
    m_minProgressImageParent->SetActive(isVisible);
    m_maxProgressImageParent->SetActive(isVisible);
}

// Switches the next board's title too, the same object that SetNextBoardNameVisible switches, so
// the later of the two calls decides.
void BoardProgressBarMono::SetFullBoardNamesVisibility(bool isVisible) {
    m_currentBoardTitleParent->SetActive(isVisible);
    m_nextBoardTitleParent->SetActive(isVisible);
}

void BoardProgressBarMono::SetCompactBoardNameVisibility(bool isVisible) { m_currentCompactBoardTitleParent->SetActive(isVisible); }

void BoardProgressBarMono::SetMaxRewards(const engine::List<inventory::ItemPtr>& rewards, int chestTypeRank) {
    m_maxProgressReward->SetRewardToDisplay(rewards, chestTypeRank);
    // Without rewards the whole display is hidden.
    m_maxProgressReward->SetVisibility(!rewards.empty());
}

BoardProgressBarView::BoardProgressBarView(VariantEnum variant, foundation::LocalisationManager& localisationManager,
                                           BoardProgressBarMono& mono, int maxProgress, const board::BoardService& boardService,
                                           board::IBoardInfoService& boardInfoService)
    : ProgressBarView(localisationManager, mono), m_maxProgress(maxProgress) {
    const bool isFull = variant == VariantEnum::Full;
    mono.SetCurrentBoardNameKey(boardService.CurrentBoardInfo()->CityCollectionInfo().NameLocKey);
    mono.SetEndIconVisibility(true);
    mono.SetFullBoardNamesVisibility(isFull);
    mono.SetCompactBoardNameVisibility(!isFull);

    // There may be no next board to load, so the result is checked before its name is read.
    const auto next = boardInfoService.LoadBoardInfo(boardService.CurrentBoardInfoProvider().NextBoardIndex());
    if (next) mono.SetNextBoardName(localisationManager.TextLocalisationManager().LookupString(next->CityCollectionInfo().NameLocKey));
    // Has to follow SetFullBoardNamesVisibility, which would otherwise turn the title on even
    // without a next board. The compact bar never shows it.
    mono.SetNextBoardNameVisible(next && isFull);
}

void BoardProgressBarView::SetProgress(int progress) {
    m_currentProgress = progress;
    Set(progress, m_maxProgress);
}

// Runs from the remembered progress to the new one, for example from 30 to 50, and stores 50 only
// once the sequence is done. If the routine is dropped midway, the remembered value is still 30.
engine::Routine BoardProgressBarView::AnimateProgressRoutine(int progress) {
    co_yield AnimateProgressSequence(m_currentProgress, progress, m_maxProgress);
    SetProgress(progress);
}

// Multiplies before dividing, since integer division of a partial progress would give 0: 3 of 8
// becomes 300 / 8, shown as 37. A target of 0 or less shows 0, and a bar without a label is left
// alone.
void BoardProgressBarView::SetProgressText(int progress, int target) {
    if (const auto label = Mono().SliderLabel()) label->Localise({GetLocalisedNumber(target > 0 ? progress * 100 / target : 0)});
}

}  // namespace world_ui
