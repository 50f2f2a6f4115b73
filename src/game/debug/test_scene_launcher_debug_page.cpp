#include "game/debug/test_scene_launcher_debug_page.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/framework/game_transition_service.h"
#include "kit/debug/filtered_list_view.h"
#include "kit/framework/roots/app_mono.h"
#include "services/debug/debug_menu_service.h"

namespace debug {

static const engine::Registered<TestSceneLauncherDebugPage> s_testSceneLauncherDebugPage;

void TestSceneLauncherDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("SceneNames", m_sceneNames)("ButtonTemplate", m_buttonTemplate)("Layout", m_layout);
}

void TestSceneLauncherDebugPage::OnPageOpened() {
    m_activeButtons.Clear();
    for (const std::string& name : m_sceneNames) {
        const engine::SceneObject& button = m_activeButtons.Create(*m_buttonTemplate, *m_layout);
        button.Find<ClickableListMenuItem>()->Setup(name, [this](const std::string& sceneName) { LoadScene(sceneName); });
    }
}

void TestSceneLauncherDebugPage::OnPageClosed() {
    DebugMenuPage::OnPageClosed();
    m_activeButtons.Clear();
}

void TestSceneLauncherDebugPage::LoadScene(const std::string& sceneName) const {
    auto& transitions = *framework::AppMono::Service<framework::GameTransitionService>();
    if (transitions.IsLoading()) return;
    transitions.LoadScene(sceneName == "WorldScene" ? framework::SceneNames::k_world : sceneName);
    // Test scenes never report that they are ready, and there is no cover that waits for it.
    transitions.TryTearOffTransitionLock();
    foundation::ServiceManager::Get<DebugMenuService>()->CloseDebugMenu();
}

}  // namespace debug
