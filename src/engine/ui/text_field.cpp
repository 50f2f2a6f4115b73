#include "engine/ui/text_field.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/widget_events.h"

namespace engine {
namespace {

const Registered<TextField> s_textField;

constexpr double k_blinkSeconds = 0.5;
constexpr float k_caretRoom = 4;

// UTF-8: whether the byte goes on with a character that began before.
bool IsInside(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; }

int CountCharacters(std::string_view text) {
    return static_cast<int>(std::count_if(text.begin(), text.end(), [](char byte) { return !IsInside(byte); }));
}

}  // namespace

void TextField::Describe(Fields& f) {
    Selectable::Describe(f);
    f("Text", m_text)("CharacterLimit", m_characterLimit)("Masked", m_isMasked)("Label", m_label)("Hint", m_hint);
    f("CaretMark", m_caretMark)("SelectionMark", m_selectionMark)("SetText", &TextField::SetText);
}

void TextField::SetText(std::string text) {
    const std::string before = m_text;
    SetTextSilently(std::move(text));
    if (m_text != before) m_changed.RaiseEach("A text field's listener", m_text);
}

void TextField::SetTextSilently(std::string text) {
    m_text = std::move(text);
    m_caret = m_anchor = static_cast<int>(m_text.size());
    ShowText();
}

void TextField::SetMasked(bool masked) {
    m_isMasked = masked;
    ShowText();
}

void TextField::SetLabel(Label* label) {
    m_label = label;
    ShowText();
}

void TextField::SelectAll() {
    m_anchor = 0;
    MoveCaret(static_cast<int>(m_text.size()), true);
}

void TextField::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!m_isEditing) return;
    OpenKeyboard();  // opens the keyboard again: the phone's back key may have closed it without the field hearing of it
    MoveCaret(PlaceAt(event), false);
}

void TextField::OnDrag(const PointerEvent& event) {
    if (m_isEditing) MoveCaret(PlaceAt(event), true);
}

void TextField::OnSelected() {
    Selectable::OnSelected();
    if (!CanBeUsed()) return;
    m_isEditing = true;
    OpenKeyboard();
    MoveCaret(static_cast<int>(m_text.size()), false);
}

void TextField::OpenKeyboard() {
    const auto canvas = Object().FindInParents<Canvas>();
    GetEngine().GetInput().StartText(canvas ? canvas->OnScreen(Object(), Object().LocalRect()) : Rect());
}

void TextField::OnDeselected() {
    Selectable::OnDeselected();
    EndEdit();
}

void TextField::EndEdit() {
    if (!m_isEditing) return;
    m_isEditing = false;
    GetEngine().GetInput().StopText();
    ShowCaret();
    m_editEnded.RaiseEach("A text field's listener", m_text);
}

void TextField::OnText(std::string_view text) {
    if (m_isEditing) ReplaceSelection(text);
}

void TextField::OnKey(const InputEvent& event) {
    if (!m_isEditing) return;
    const int from = std::min(m_caret, m_anchor);
    const int to = std::max(m_caret, m_anchor);
    const bool hasSelection = from != to;
    switch (static_cast<Key>(event.number)) {
        case Key::Left: MoveCaret(hasSelection && !event.isShift ? from : Previous(m_caret), event.isShift); return;
        case Key::Right: MoveCaret(hasSelection && !event.isShift ? to : Next(m_caret), event.isShift); return;
        case Key::Home: MoveCaret(0, event.isShift); return;
        case Key::End: MoveCaret(static_cast<int>(m_text.size()), event.isShift); return;
        case Key::Backspace: Replace(hasSelection ? from : Previous(from), to, {}); return;
        case Key::Delete: Replace(from, hasSelection ? to : Next(to), {}); return;
        case Key::Return: GetEngine().GetWidgetEvents().Select(nullptr); return;
        default: break;
    }
    if (!event.isCommand) return;
    switch (event.number) {
        case 'a': SelectAll(); break;
        case 'c': Copy(); break;
        case 'x':
            Copy();
            ReplaceSelection({});
            break;
        case 'v': ReplaceSelection(GetEngine().GetInput().Clipboard()); break;
        default: break;
    }
}

void TextField::Copy() const {
    if (m_caret == m_anchor || m_isMasked) return;
    const auto from = static_cast<std::size_t>(std::min(m_caret, m_anchor));
    const auto to = static_cast<std::size_t>(std::max(m_caret, m_anchor));
    GetEngine().GetInput().SetClipboard(m_text.substr(from, to - from));
}

void TextField::ReplaceSelection(std::string_view with) { Replace(std::min(m_caret, m_anchor), std::max(m_caret, m_anchor), with); }

// Replaces a part of the text. Line breaks and other control characters are left out, as is what goes beyond the limit.
void TextField::Replace(int from, int to, std::string_view with) {
    std::string inserted(with);
    std::erase_if(inserted, [](char byte) { return static_cast<unsigned char>(byte) < ' ' || byte == '\x7F'; });
    std::string text = m_text;
    text.erase(static_cast<std::size_t>(from), static_cast<std::size_t>(to - from));
    while (m_characterLimit > 0 && !inserted.empty() && CountCharacters(text) + CountCharacters(inserted) > m_characterLimit) {
        while (IsInside(inserted.back())) inserted.pop_back();
        inserted.pop_back();
    }
    text.insert(static_cast<std::size_t>(from), inserted);
    const bool isChanged = text != m_text;
    m_text = std::move(text);
    ShowText();
    MoveCaret(from + static_cast<int>(inserted.size()), false);
    if (isChanged) m_changed.RaiseEach("A text field's listener", m_text);
}

int TextField::Next(int place) const {
    const int end = static_cast<int>(m_text.size());
    if (place >= end) return end;
    ++place;
    while (place < end && IsInside(m_text[static_cast<std::size_t>(place)])) ++place;
    return place;
}

int TextField::Previous(int place) const {
    if (place <= 0) return 0;
    --place;
    while (place > 0 && IsInside(m_text[static_cast<std::size_t>(place)])) --place;
    return place;
}

int TextField::PlaceAt(const PointerEvent& event) const {
    if (!m_label) return static_cast<int>(m_text.size());
    const int shown = m_label->ByteAt(ToLocalPoint(m_label->Object(), event.position));
    if (!m_isMasked) return shown;
    int place = 0;
    while (ShownPlace(place) < shown) place = Next(place);
    return place;
}

int TextField::ShownPlace(int place) const {
    return m_isMasked ? CountCharacters(std::string_view(m_text).substr(0, static_cast<std::size_t>(place))) : place;
}

void TextField::MoveCaret(int place, bool keepsAnchor) {
    m_caret = place;
    if (!keepsAnchor) m_anchor = place;
    m_blinkStart = GetEngine().Time().UnscaledNow();
    ShowCaret();
}

void TextField::OnEnabled() {
    Selectable::OnEnabled();
    ShowText();
    ShowCaret();
}

void TextField::OnDisabled() {
    Selectable::OnDisabled();
    EndEdit();
}

void TextField::OnUpdate() {
    if (m_isEditing) ShowCaret();
}

void TextField::ShowText() {
    if (m_label) m_label->SetText(m_isMasked ? std::string(static_cast<std::size_t>(CountCharacters(m_text)), '*') : m_text);
    if (m_hint) m_hint->SetActive(m_text.empty());
}

void TextField::KeepInView(const Rect& caret) {
    SceneObject& text = m_label->Object();
    const auto area = text.Parent();
    if (!area || !area->HasRect()) return;
    RectPlacement placement = text.Placement();
    const Rect view = area->LocalRect();
    const float atRest = text.LocalPosition().x - placement.anchoredPosition.x + caret.min.x;
    float& shift = placement.anchoredPosition.x;
    if (m_label->PreferredSize().x <= view.Size().x) {
        shift = 0;
    } else {
        shift = glm::clamp(shift, view.min.x - atRest, view.max.x - atRest - k_caretRoom);
    }
    if (placement != text.Placement()) text.SetPlacement(placement);
}

// Both marks are children of the label, placed from its lower left corner.
void TextField::ShowCaret() {
    const bool hasSelection = m_isEditing && m_caret != m_anchor;
    const bool isLit = std::fmod(GetEngine().Time().UnscaledNow() - m_blinkStart, 2 * k_blinkSeconds) < k_blinkSeconds;
    if (m_caretMark) m_caretMark->SetActive(m_isEditing && !hasSelection && isLit);
    if (m_selectionMark) m_selectionMark->SetActive(hasSelection);
    if (!m_label || !m_isEditing) return;

    const Rect caret = m_label->CaretAt(ShownPlace(m_caret));
    const Rect anchor = m_label->CaretAt(ShownPlace(m_anchor));
    KeepInView(caret);
    const glm::vec2 corner = m_label->Object().LocalRect().min;
    const auto place = [corner](SceneObject& mark, const Rect& rect, float width) {
        RectPlacement placement = mark.Placement();
        placement.anchorMin = placement.anchorMax = placement.pivot = glm::vec2(0);
        placement.anchoredPosition = rect.min - corner;
        placement.sizeDelta = {width, rect.Size().y};
        mark.SetPlacement(placement);
    };
    if (m_caretMark) place(*m_caretMark, caret, m_caretMark->Placement().sizeDelta.x);
    if (m_selectionMark) place(*m_selectionMark, {glm::min(caret.min, anchor.min), caret.max}, std::abs(caret.min.x - anchor.min.x));
}

}  // namespace engine
