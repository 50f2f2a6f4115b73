#pragma once

#include <cmath>
#include <string>
#include <string_view>

#include "engine/base/listeners.h"
#include "engine/ui/selectable.h"

namespace engine {

class Label;
struct Rect;

// A line of text that the player writes. It takes keys while it is selected.
class TextField : public Selectable, public IDragHandler, public IKeyHandler, public IUpdated {
public:
    const std::string& Text() const { return m_text; }
    void SetText(std::string text);
    // Sets the text without telling the listeners.
    void SetTextSilently(std::string text);
    Listeners<const std::string&>& Changed() { return m_changed; }
    // Raised when the player presses Return or turns to something else.
    Listeners<const std::string&>& EditEnded() { return m_editEnded; }

    // How many characters the text may have; 0 for any number.
    int CharacterLimit() const { return m_characterLimit; }
    void SetCharacterLimit(int limit) { m_characterLimit = limit; }

    // Whether the field shows a star for each character, and lets nobody copy them.
    void SetMasked(bool masked);

    // Sets the label that shows the text; it moves within its parent where that is too narrow for it.
    void SetLabel(Label* label);

    bool IsEditing() const { return m_isEditing; }
    // The text's byte before which the caret stands, and where the selection began; equal when nothing is selected.
    int Caret() const { return m_caret; }
    int Anchor() const { return m_anchor; }
    void SelectAll();

    void Describe(Fields& f) override;

    void OnPointerDown(const PointerEvent& event) override;
    // The field takes a drag along its line; any other is for the page that it stands on.
    bool TakesDrag(glm::vec2 direction) const override { return std::abs(direction.x) >= std::abs(direction.y); }
    void OnDrag(const PointerEvent& event) override;
    void OnSelected() override;
    void OnDeselected() override;
    void OnKey(const InputEvent& event) override;
    void OnText(std::string_view text) override;
    void OnUpdate() override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void MoveCaret(int place, bool keepsAnchor);
    void Replace(int from, int to, std::string_view with);
    void ReplaceSelection(std::string_view with);
    void Copy() const;
    int Next(int place) const;
    int Previous(int place) const;
    int PlaceAt(const PointerEvent& event) const;
    // The place in the label's text that corresponds to a place in the field's text; they differ where stars are shown.
    int ShownPlace(int place) const;
    void OpenKeyboard();
    void EndEdit();
    void ShowText();
    void ShowCaret();
    void KeepInView(const Rect& caret);

    std::string m_text;
    int m_characterLimit = 0;
    bool m_isMasked = false;
    Ref<Label> m_label;
    Ref<SceneObject> m_hint;       // shown while the text is empty
    Ref<SceneObject> m_caretMark;  // blinks while the player types and has selected nothing
    Ref<SceneObject> m_selectionMark;

    bool m_isEditing = false;
    int m_caret = 0;
    int m_anchor = 0;
    double m_blinkStart = 0;
    Listeners<const std::string&> m_changed;
    Listeners<const std::string&> m_editEnded;
};

}  // namespace engine
