#include "game/world/debug/board_only_page.h"

#include "engine/data/fields.h"
#include "game/world/flow/world_idle.h"
#include "game/world/world_scene_mono.h"
#include "services/debug/debug_menu_service.h"

namespace world {

void BoardOnlyPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("Content", m_content)("UnavailableMessageLabel", m_unavailableMessageLabel);
}

void BoardOnlyPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    const auto scene = WorldSceneMono::Instance();
    m_content->SetActive(static_cast<bool>(scene));
    m_unavailableMessageLabel->SetActive(!scene);
    if (scene) ShowBoard(scene->Services());
}

engine::Maybe<WorldSceneServices> IdleBoard() {
    const auto scene = WorldSceneMono::Instance();
    if (!scene || !scene->GetFlowStack().ReadyForRequest()) return {};
    const auto top = scene->GetFlowStack().Top();
    const bool isIdle = top && top->CurrentState() == framework::FlowState::State::Active && dynamic_cast<FSWaitForWorldSceneInput*>(&*top);
    return isIdle ? &scene->Services() : nullptr;
}

void ShowOnBoard(engine::Maybe<framework::FlowState> screen) {
    if (screen) WorldSceneMono::Instance()->GetFlowStack().Push(*screen);
    foundation::ServiceManager::Get<debug::DebugMenuService>()->CloseDebugMenu();
}

}  // namespace world
