#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/debug/alphabetical_order.h"

namespace engine {
class Label;
class Template;
class TextField;
}  // namespace engine

namespace debug {

// A row of a list, which does something when it is tapped.
class ClickableListMenuItem : public engine::Component {
public:
    using Action = std::function<void(const std::string& text)>;

    void Setup(const std::string& text, Action onPressed);
    void OnButtonPressed();
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_textComponent;
    Action m_onPressedAction;
};

// A list of names in alphabetical order. What the tester types leaves only those that contain it.
class FilteredListView : public engine::Component {
public:
    using Content = std::map<std::string, ClickableListMenuItem::Action, AlphabeticalOrder>;

    // Fills the list each time that it is set up.
    std::function<void(Content&)> OnSetupContent;

    void SetupContent();
    void ClearContent();
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;
    void OnDisabled() override { ClearContent(); }

private:
    void FilterChanged(const std::string& text);

    engine::Ref<engine::SceneObject> m_temporaryUIRoot;
    engine::Shared<engine::Template> m_buttonTemplate;
    engine::Ref<engine::TextField> m_filterInput;
    engine::List<engine::Ref<engine::SceneObject>> m_trackedUI;
};

}  // namespace debug
