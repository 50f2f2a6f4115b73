#pragma once

#include <string>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/ui/selectable.h"

namespace engine {

class Label;

// One choice out of a list that unfolds when it is tapped.
class Dropdown : public Selectable {
public:
    const List<std::string>& Options() const { return m_options; }
    // The choice stays as far as there is such an option.
    void SetOptions(List<std::string> options);
    void AddOption(std::string option);
    void ClearOptions() { SetOptions({}); }

    // The chosen option's index.
    int Value() const { return m_value; }
    void SetValue(int value);
    // Without telling the listeners.
    void SetValueSilently(int value);
    Listeners<int>& Changed() { return m_changed; }
    // Shows the chosen option.
    Maybe<Label> Caption() const { return m_caption.Get(); }

    bool IsOpen() const { return static_cast<bool>(m_list); }
    void Open();
    void Close();

    void Describe(Fields& f) override;

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    class Choice;

    void ShowValue();

    List<std::string> m_options;
    int m_value = 0;
    Ref<Label> m_caption;
    Ref<SceneObject> m_listPattern;  // switched off; copied when the list unfolds
    Ref<SceneObject> m_itemPattern;  // a row within it, with a Label and a Button
    Ref<SceneObject> m_list;
    Listeners<int> m_changed;
};

}  // namespace engine
