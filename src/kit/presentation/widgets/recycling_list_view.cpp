#include "kit/presentation/widgets/recycling_list_view.h"

#include <algorithm>
#include <cmath>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "kit/foundation/scene/transform_utils.h"

namespace presentation {

namespace {

const engine::Registered<RecyclingListViewItem> s_recyclingListViewItem;
const engine::Registered<RecyclingListView> s_recyclingListView;

constexpr int k_rowsAboveBelow = 1;  // kept ready beyond the visible ones

}  // namespace

void RecyclingListView::Describe(engine::Fields& f) {
    f("ChildTemplate", m_childTemplate)("RowPadding", m_rowPadding)("PreAllocHeight", m_preAllocHeight)("ScrollRect", m_scrollRect);
}

void RecyclingListView::OnCreated() {
    if (!m_scrollRect) m_scrollRect = Object().Find<engine::ScrollView>().Get();
}

void RecyclingListView::AddItem() {
    engine::SceneObject& content = *m_scrollRect->Content();
    RecyclingListViewItem& item = *content.GetStage().Create(*m_childTemplate, &content).Find<RecyclingListViewItem>();
    item.m_parentList = this;
    item.Object().SetActive(false);
    m_childItems.Add(item);
}

glm::vec2 RecyclingListView::ItemSize() {
    if (m_childItems.empty()) AddItem();
    return m_childItems[0]->Object().LocalRect().Size();
}

float RecyclingListView::HiddenHeight() const {
    return std::max(m_scrollRect->Content()->LocalRect().Size().y - m_scrollRect->Viewport().LocalRect().Size().y, 0.f);
}

int RecyclingListView::FirstRow() {
    const float scrolled = (1 - m_scrollRect->NormalisedPosition().y) * HiddenHeight();
    return static_cast<int>(std::floor(scrolled / RowHeight())) - k_rowsAboveBelow;
}

bool RecyclingListView::MakeItems() {
    const float height = std::max(m_scrollRect->Viewport().LocalRect().Size().y, m_preAllocHeight);
    const int needed = static_cast<int>(std::ceil(height / RowHeight())) + 1 + 2 * k_rowsAboveBelow;
    const bool isShort = m_childItems.Count() < needed;
    while (m_childItems.Count() < needed) AddItem();
    return isShort;
}

void RecyclingListView::SetRowCount(int count) {
    if (count == m_rowCount) return;
    m_rowCount = count;
    const float height = RowHeight() * static_cast<float>(count) - m_rowPadding;
    foundation::TransformUtils::SetHeight(*m_scrollRect->Content(), std::max(height, 0.f));
    Refresh();
}

void RecyclingListView::Refresh() {
    if (!ItemCallback) engine::WriteLog(engine::LogLevel::Error, "RecyclingListView is missing an ItemCallback, cannot function");
    m_scrollRect->StopMovement();
    m_scrollRect->SetVerticalPosition(1);
    MakeItems();
    m_sourceDataRowStart = FirstRow();
    Refresh(m_sourceDataRowStart, m_childItems.Count());
}

void RecyclingListView::Refresh(int rowStart, int count) {
    const int end = std::min(rowStart + count, m_sourceDataRowStart + m_childItems.Count());
    for (int row = std::max(rowStart, m_sourceDataRowStart); row < end; ++row) Bind(row);
}

void RecyclingListView::OnLateUpdate() {
    if (m_rowCount == 0) return;
    const int before = m_sourceDataRowStart;
    const int countBefore = m_childItems.Count();
    const bool areAllNew = MakeItems();
    m_sourceDataRowStart = FirstRow();
    for (int row = m_sourceDataRowStart; row < m_sourceDataRowStart + m_childItems.Count(); ++row) {
        if (areAllNew || row < before || row >= before + countBefore) Bind(row);
    }
}

void RecyclingListView::Bind(int row) {
    if (!ItemCallback) return;
    const int count = m_childItems.Count();
    RecyclingListViewItem& item = *m_childItems[static_cast<std::size_t>((row % count + count) % count)];
    const bool isShown = row >= 0 && row < m_rowCount;
    if (isShown) {
        const glm::vec2 size = ItemSize();
        engine::RectPlacement placement = item.Object().Placement();
        placement.anchoredPosition = {size.x * placement.pivot.x,
                                      -RowHeight() * static_cast<float>(row) - size.y * (1 - placement.pivot.y)};
        item.Object().SetPlacement(placement);
        item.m_currentRow = row;
        ItemCallback(item, row);
    }
    item.Object().SetActive(isShown);
}

void RecyclingListView::ScrollToRow(int row) {
    const float hidden = HiddenHeight();
    const float middle = (static_cast<float>(row) + 0.5f) * RowHeight();
    const float top = middle - m_scrollRect->Viewport().LocalRect().Size().y / 2;
    m_scrollRect->SetVerticalPosition(hidden > 0 ? std::clamp(1 - top / hidden, 0.f, 1.f) : 0);
}

}  // namespace presentation
