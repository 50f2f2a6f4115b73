#include "engine/ui/dropdown.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/draw/mask.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/layout_group.h"

namespace engine {

static const Registered<Dropdown> s_dropdown;
static const Registered<DropdownItem> s_item;

void Dropdown::Describe(Fields& f) {
    Selectable::Describe(f);
    f("Options", m_options)("Value", m_value)("Caption", m_caption)("List", m_list)("Panel", m_panel)("Items", m_items)("ItemTemplate",
                                                                                                                        m_itemTemplate);
    f("Open", &Dropdown::Open)("Close", &Dropdown::Close);
}

Maybe<Label> Dropdown::Caption() const { return m_caption.Get(); }

void Dropdown::SetOptions(List<std::string> options) {
    m_options = std::move(options);
    SetValueSilently(m_value);
}

void Dropdown::AddOption(std::string option) {
    m_options.Add(std::move(option));
    ShowValue();
}

void Dropdown::SetValue(int value) {
    const int before = m_value;
    SetValueSilently(value);
    if (m_value != before) m_changed.RaiseEach("A dropdown's listener", m_value);
}

void Dropdown::SetValueSilently(int value) {
    m_value = std::max(0, std::min(value, m_options.Count() - 1));
    ShowValue();
}

void Dropdown::ShowValue() {
    if (m_caption) m_caption->SetText(m_options.empty() ? "" : m_options[static_cast<std::size_t>(m_value)]);
}

bool Dropdown::IsOpen() const { return m_list && m_list->IsActive(); }

void Dropdown::Open() {
    if (IsOpen() || !CanBeUsed()) return;
    if (!m_list || !m_panel || !m_items || !m_itemTemplate) throw Error("The dropdown " + Object().Name() + " has no list to unfold");
    m_list->SetActive(true);
    LiftList();
    for (int option = 0; option < m_options.Count(); ++option) {
        SceneObject& row = Object().GetStage().Create(*m_itemTemplate, m_items.Get());
        row.Find<DropdownItem>()->Show(*this, option);
    }
    PlaceList();
}

// A list in a canvas of its own has to cover the sheet that the widget lies on, however high that is.
void Dropdown::LiftList() {
    constexpr int k_ordersAbove = 100;  // far enough to cover the sheet's rows too, which may lift their own parts a little
    const auto list = m_list->Find<Canvas>();
    auto sheet = Object().FindInParents<Canvas>();
    while (sheet && !sheet->IsRoot() && !sheet->OverridesSorting()) sheet = sheet->Object().Parent()->FindInParents<Canvas>();
    if (!list || !sheet) return;
    list->SetSortingLayer(sheet->SortingLayer());
    list->SetSortOrder(sheet->SortOrder() + k_ordersAbove);
}

void Dropdown::PlaceList() {
    const auto canvas = Object().FindInParents<Canvas>();
    const auto layout = m_items->Find<LayoutGroup>();
    if (!canvas || !layout) return;
    Rect seen{{0, 0}, glm::vec2(GetEngine().GetScreen().Size())};
    for (Maybe<SceneObject> object = Object().Parent(); object; object = object->Parent()) {
        const auto mask = object->Find<Mask>();
        if (!mask || mask->UsesShape()) continue;
        const Rect window = canvas->OnScreen(*object, mask->Window());
        seen = {glm::max(seen.min, window.min), glm::min(seen.max, window.max)};
    }
    const Rect widget = canvas->OnScreen(Object(), Object().LocalRect());
    const float pixelsPerUnit = widget.Size().y / Object().LocalRect().Size().y;
    const float roomBelow = (widget.min.y - seen.min.y) / pixelsPerUnit, roomAbove = (seen.max.y - widget.max.y) / pixelsPerUnit;

    const float rims = m_panel->LocalRect().Size().y - m_items->Parent()->LocalRect().Size().y;
    const float height = layout->Wish(Axis::Vertical).preferred + rims;
    const bool goesDown = height <= roomBelow || roomBelow >= roomAbove;

    RectPlacement list = m_list->Placement(), panel = m_panel->Placement();
    list.anchorMin.y = list.anchorMax.y = goesDown ? 0 : 1;
    panel.pivot.y = goesDown ? 1 : 0;
    panel.sizeDelta.y = std::min(height, goesDown ? roomBelow : roomAbove);
    m_list->SetPlacement(list);
    m_panel->SetPlacement(panel);
}

void Dropdown::Close() {
    if (!IsOpen()) return;
    m_list->SetActive(false);
    const List<SceneObject*> rows = m_items->Children();
    for (SceneObject* row : rows) row->Destroy();
}

void Dropdown::OnPointerClick(const PointerEvent&) { IsOpen() ? Close() : Open(); }

void Dropdown::OnEnabled() {
    Selectable::OnEnabled();
    SetValueSilently(m_value);
}

void Dropdown::OnDisabled() {
    Selectable::OnDisabled();
    Close();
}

void DropdownItem::Describe(Fields& f) {
    Selectable::Describe(f);
    f("Label", m_label)("Mark", m_mark);
}

void DropdownItem::Show(Dropdown& owner, int option) {
    m_owner = owner;
    m_option = option;
    Object().SetName(owner.Options()[static_cast<std::size_t>(option)]);
    if (m_label) m_label->SetText(Object().Name());
    if (m_mark) m_mark->SetActive(option == owner.Value());
}

void DropdownItem::OnPointerClick(const PointerEvent&) {
    if (!m_owner || !CanBeUsed()) return;
    m_owner->Close();
    m_owner->SetValue(m_option);
}

}  // namespace engine
