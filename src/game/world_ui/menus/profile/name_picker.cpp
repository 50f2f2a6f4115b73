#include "game/world_ui/menus/profile/name_picker.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/base/numbers.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "game/world_ui/menus/list_snap.h"

namespace world_ui {

static const engine::Registered<FINamePickerCell> s_namePickerCellInput;
static const engine::Registered<NamePickerCellMono> s_namePickerCell;
static const engine::Registered<NamePickerMono> s_namePicker;

void FINamePickerCell::OnPressed() { SendMessage(std::make_shared<FINamePickerCellMessage>(*this)); }

void NamePickerCellMono::Describe(engine::Fields& f) {
    f("NameText", m_nameText)("NormalColor", m_normalColor)("SelectedColor", m_selectedColor)("FINamePickerCell", m_FINamePickerCell);
}

void NamePickerCellMono::Init(const std::string& name, int index, NamePickerEnum namePicker) {
    Object().SetName(name);
    m_nameText->SetText(name);
    m_FINamePickerCell->Index = index;
    m_FINamePickerCell->NamePicker = namePicker;
}

void NamePickerMono::Describe(engine::Fields& f) {
    f("ScrollRect", m_scrollRect)("VerticalLayout", m_verticalLayout)("CellTemplate", m_cellTemplate);
    f("ScrollVelocitySnapThreshold", m_scrollVelocitySnapThreshold)("SnapForce", m_snapForce);
}

void NamePickerMono::Init(const std::vector<std::string>& names, int selectedCellIndex, NamePickerEnum namePicker) {
    Release();
    // The account keeps the index of the chosen word, perhaps from a former list that was longer.
    m_selectedCellIndex = std::max(std::min(selectedCellIndex, static_cast<int>(names.size()) - 1), 0);
    engine::SceneObject& content = m_verticalLayout->Object();
    for (const std::string& name : names) {
        NamePickerCellMono& cell = *content.GetStage().Create(*m_cellTemplate, &content).Find<NamePickerCellMono>();
        cell.SetIsSelected(m_cells.Count() == m_selectedCellIndex);
        cell.Init(name, m_cells.Count(), namePicker);
        m_cells.Add(cell);
    }
    engine::RebuildLayout(content);
    ScrollToSelectedCell(0);
}

void NamePickerMono::Release() {
    for (const auto& cell : m_cells) cell->Object().DestroyNow();
    m_cells.clear();
    m_shouldUpdateSelected = m_shouldSnap = false;
}

void NamePickerMono::SelectCell(int cellIndex) {
    if (cellIndex < 0 || cellIndex >= m_cells.Count()) return;
    StartSnapping();
    m_selectedCellIndex = cellIndex;
    m_shouldUpdateSelected = false;
}

void NamePickerMono::StartSnapping() {
    m_cells[m_selectedCellIndex]->SetIsSelected(false);
    m_shouldSnap = true;
    m_snapSpeed = 0;
}

int NamePickerMono::SelectedCellIndex() const {
    return m_scrollRect->IsDragging() || m_shouldUpdateSelected ? NearestCellIndex() : m_selectedCellIndex;
}

void NamePickerMono::OnDragBegin(const engine::PointerEvent&) { StartSnapping(); }

void NamePickerMono::OnDragEnd(const engine::PointerEvent&) { m_shouldUpdateSelected = true; }

void NamePickerMono::OnWheel(const engine::PointerEvent& event, glm::vec2) {
    OnDragBegin(event);
    OnDragEnd(event);
}

void NamePickerMono::Snap() {
    if (!m_shouldSnap || m_scrollRect->IsDragging() || glm::length(m_scrollRect->Velocity()) >= m_scrollVelocitySnapThreshold) return;
    if (std::exchange(m_shouldUpdateSelected, false)) m_selectedCellIndex = NearestCellIndex();
    m_scrollRect->StopMovement();
    m_snapSpeed += m_snapForce * GetEngine().Time().Delta();
    ScrollToSelectedCell(m_snapSpeed);
    if (ScrolledDistance(m_verticalLayout->Object()) != Pitch() * m_selectedCellIndex) return;
    m_shouldSnap = false;
    m_cells[m_selectedCellIndex]->SetIsSelected(true);
}

float NamePickerMono::Pitch() const { return m_cellTemplate->Original()->Placement().sizeDelta.y + m_verticalLayout->Spacing(); }

int NamePickerMono::NearestCellIndex() const {
    const int nearest = engine::ToInt(engine::RoundHalfEven(ScrolledDistance(m_verticalLayout->Object()) / Pitch()));
    return std::max(std::min(nearest, m_cells.Count() - 1), 0);
}

void NamePickerMono::ScrollToSelectedCell(float snapSpeed) {
    ScrollTowards(m_verticalLayout->Object(), Pitch() * m_selectedCellIndex, snapSpeed);
}

}  // namespace world_ui
