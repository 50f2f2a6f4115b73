#pragma once

#include <string>

#include "kit/debug/debug_menu_page.h"

namespace engine {
class Label;
}

namespace debug {

// Shows every group of every experiment, the player's in green, and puts the player into the one that is pressed. All other
// experiments are drawn anew then.
class ExperimentsDebugPage : public DebugMenuPage {
public:
    void OnPageOpened() override;
    void OnPageClosed() override;

    void ForceGroup(const std::string& experimentName, const std::string& groupName);

    void Describe(engine::Fields& f) override;

private:
    void Refresh();
    void CreateButton(const std::string& experimentName, const std::string& groupName, bool isSaved);
    void CleanUp();

    engine::Ref<engine::Label> m_experimentsLabel;
    engine::Ref<engine::SceneObject> m_rows;
    engine::Shared<engine::Template> m_buttonTemplate;
    engine::List<engine::Ref<engine::SceneObject>> m_groupButtons;
};

}  // namespace debug
