#include "game/world_ui/menus/cities/city_scroll_view.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "game/world_ui/menus/cities/city_view.h"
#include "game/world_ui/menus/cities/deed_card_collection_progress_bar.h"
#include "game/world_ui/menus/list_snap.h"
#include "rules/account/game_account.h"
#include "rules/board/data/board_records.h"

namespace world_ui {

static const engine::Registered<CityScrollViewMono> s_cityScrollView;

void CityScrollViewMono::Describe(engine::Fields& f) {
    f("ScrollRect", m_scrollRect)("VerticalLayout", m_verticalLayout)("CityViewTemplate", m_cityViewTemplate);
    f("TopButton", m_topButton)("BottomButton", m_bottomButton);
    f("SnapForce", m_snapForce)("PlayerInactivityTime", m_playerInactivityTime)("ComingSoonLocKey", m_comingSoonLocKey);
    f("StartTimer", &CityScrollViewMono::StartTimer)("ResetTimer", &CityScrollViewMono::ResetTimer);
}

void CityScrollViewMono::Init(account::GameAccount& account, board::IBoardInfoService& boards,
                              foundation::LocalisationManager& localisation, bool disableProgressBar) {
    using enum CityViewMono::State;
    Release();
    const int count = boards.BoardCount();
    int current = account.Board().GetBoardIndex();
    // after the last city the account keeps the last board's index
    if (current == count - 1 && account.Board().GetBoardsCompleted()) ++current;
    m_currentCityIndex = std::max(count - current, 0);

    const auto announce = [&](int index) {
        AddCityView().Init(index + 1, {.NameLocKey = m_comingSoonLocKey}, ComingSoon, disableProgressBar);
    };
    announce(count);
    for (int index = count - 1; index >= 0; --index) {
        const auto found = boards.LoadBoardInfo(index);
        if (!found) {  // the board's pack has yet to arrive
            announce(index);
            continue;
        }
        const board::IBoardInfo& board = *found;
        CityViewMono& card = AddCityView();
        card.Init(index + 1, board.CityCollectionInfo(),
                  index > current    ? Locked
                  : index == current ? Active
                                     : Completed,
                  disableProgressBar);
        if (index != current) continue;
        presentation::DeedCardCollectionProgressBarView bar(localisation, card.DeedProgressBar(), board.TargetPropertyLevel());
        bar.Init();
        bar.Set(account.PropertyPortfolio().GetTotalNumberOfPropertiesOwnedForAllLevels(board),
                board.GetTotalPropertiesCountForAllLevels());
    }
    engine::RebuildLayout(m_verticalLayout->Object());
    m_scrollRect->StopMovement();
    ScrollTowards(m_verticalLayout->Object(), GetScrollTargetY(ScrollPosition::Current), 0);
    ShowButtons(false);
}

CityViewMono& CityScrollViewMono::AddCityView() {
    CityViewMono& card = *Object().GetStage().Create(*m_cityViewTemplate, &m_verticalLayout->Object()).Find<CityViewMono>();
    m_cityViews.Add(card);
    return card;
}

void CityScrollViewMono::Release() {
    for (const auto& card : m_cityViews) card->Object().DestroyNow();
    m_cityViews.clear();
    m_scrollTarget.reset();
    m_idleTime.reset();
}

float CityScrollViewMono::GetScrollTargetY(ScrollPosition position) const {
    const float height = m_cityViewTemplate->Original()->Placement().sizeDelta.y;
    const float pitch = height + m_verticalLayout->Spacing();
    if (position == ScrollPosition::Current) return pitch * m_currentCityIndex - height / 3;
    return position == ScrollPosition::Top ? 0 : pitch * (m_cityViews.Count() - 1) - height * 1.61f / 3;
}

void CityScrollViewMono::ScrollToTop() {
    const bool isBelowCurrent = ScrolledDistance(m_verticalLayout->Object()) > GetScrollTargetY(ScrollPosition::Current);
    PrepareForSnap(isBelowCurrent ? ScrollPosition::Current : ScrollPosition::Top);
}

void CityScrollViewMono::ScrollToBottom() {
    const bool isAboveCurrent = ScrolledDistance(m_verticalLayout->Object()) < GetScrollTargetY(ScrollPosition::Current);
    PrepareForSnap(isAboveCurrent ? ScrollPosition::Current : ScrollPosition::Bottom);
}

void CityScrollViewMono::PrepareForSnap(ScrollPosition target) {
    m_scrollTarget = target;
    m_snapSpeed = 0;
}

void CityScrollViewMono::Update() {
    if (!m_scrollTarget) return;
    ResetTimer(/*stop*/ false);
    m_scrollRect->StopMovement();
    m_snapSpeed += m_snapForce * GetEngine().Time().Delta();
    const float target = GetScrollTargetY(*m_scrollTarget);
    ScrollTowards(m_verticalLayout->Object(), target, m_snapSpeed);
    if (ScrolledDistance(m_verticalLayout->Object()) == target) m_scrollTarget.reset();
}

void CityScrollViewMono::OnUpdate() {
    Update();
    if (!m_idleTime || (*m_idleTime += GetEngine().Time().Delta()) < m_playerInactivityTime) return;
    ShowButtons(false);
    m_idleTime.reset();
}

void CityScrollViewMono::OnDragBegin(const engine::PointerEvent&) {
    ShowButtons(true);
    m_idleTime.reset();
    m_scrollTarget.reset();
}

void CityScrollViewMono::ResetTimer(bool stop) {
    if (m_idleTime) m_idleTime = stop ? std::nullopt : std::optional(0.f);
}

void CityScrollViewMono::ShowButtons(bool areShown) {
    m_topButton->SetActive(areShown);
    m_bottomButton->SetActive(areShown);
}

}  // namespace world_ui
