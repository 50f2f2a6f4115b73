#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/ui/selectable.h"

namespace engine {

class Label;
class Template;

// One choice out of a list that unfolds when it is tapped. The list is a part of the widget's template, switched off, and
// may lie in a canvas of its own, so that it covers what comes after it.
class Dropdown : public Selectable {
public:
    const List<std::string>& Options() const { return m_options; }
    // Sets the options. The choice stays as far as there is such an option.
    void SetOptions(List<std::string> options);
    void AddOption(std::string option);
    void ClearOptions() { SetOptions({}); }

    // The chosen option's index; 0 without any.
    int Value() const { return m_value; }
    void SetValue(int value);
    // Sets the choice without telling the listeners.
    void SetValueSilently(int value);
    Listeners<int>& Changed() { return m_changed; }
    // The label that shows the chosen option.
    Maybe<Label> Caption() const;

    bool IsOpen() const;
    void Open();
    void Close();

    void Describe(Fields& f) override;

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowValue();
    void LiftList();
    // Places the list below the widget, or above it where there is more room. What is longer than that scrolls.
    void PlaceList();

    List<std::string> m_options;
    int m_value = 0;
    Ref<Label> m_caption;
    Ref<SceneObject> m_list;   // shown while the player chooses
    Ref<SceneObject> m_panel;  // the list's visible part, which scrolls
    Ref<SceneObject> m_items;  // the parent of the list's rows
    Shared<Template> m_itemTemplate;
    Listeners<int> m_changed;
};

// A row of an unfolded list.
class DropdownItem : public Selectable {
public:
    void Show(Dropdown& owner, int option);

    void Describe(Fields& f) override;

    void OnPointerClick(const PointerEvent& event) override;

private:
    Ref<Label> m_label;
    Ref<SceneObject> m_mark;  // shown in the row of the chosen option
    Ref<Dropdown> m_owner;
    int m_option = 0;
};

}  // namespace engine
