#pragma once

#include <memory>
#include <string>

#include "kit/debug/created_rows.h"
#include "kit/debug/debug_menu_page.h"

namespace debug {

// Goes to any scene of the game, and back.
class TestSceneLauncherDebugPage : public DebugMenuPage {
public:
    void OnPageOpened() override;
    void OnPageClosed() override;

    // Loads a scene by its name; "WorldScene" is the board's.
    void LoadScene(const std::string& sceneName) const;

    void Describe(engine::Fields& f) override;

private:
    engine::List<std::string> m_sceneNames;
    engine::Shared<engine::Template> m_buttonTemplate;
    engine::Ref<engine::SceneObject> m_layout;
    CreatedRows m_activeButtons;
};

}  // namespace debug
