#include "engine/ui/dropdown.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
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
    f("Options", m_options)("Value", m_value)("Caption", m_caption)("List", m_list)("Items", m_items)("ItemTemplate", m_itemTemplate);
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
    if (!m_list || !m_items || !m_itemTemplate) throw Error("The dropdown " + Object().Name() + " has no list to unfold");
    m_list->SetActive(true);
    for (int option = 0; option < m_options.Count(); ++option) {
        SceneObject& row = Object().GetStage().Create(*m_itemTemplate, m_items.Get());
        row.Find<DropdownItem>()->Show(*this, option);
    }
    PlaceList();
}

void Dropdown::PlaceList() {
    const auto canvas = Object().FindInParents<Canvas>();
    const auto layout = m_items->Find<LayoutGroup>();
    if (!canvas || !layout) return;
    const float height = layout->Wish(Axis::Vertical).preferred;
    const Rect widget = Object().LocalRect();
    const auto pixel = [&](float y) { return canvas->WorldToScreen(Object().ToWorld({0, y, 0})).y; };
    const bool fitsBelow = pixel(widget.min.y - height) >= 0;
    const bool fitsAbove = pixel(widget.max.y + height) <= static_cast<float>(GetEngine().GetScreen().Size().y);
    const float edge = !fitsBelow && fitsAbove ? 1 : 0;

    RectPlacement list = m_list->Placement(), items = m_items->Placement();
    list.anchorMin.y = list.anchorMax.y = edge;
    items.pivot.y = 1 - edge;
    m_list->SetPlacement(list);
    m_items->SetPlacement(items);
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
