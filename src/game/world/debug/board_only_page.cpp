/*
 * Decides whether debug pages may touch the board. An opened page shows either its content or the
 * unavailable message, depending on whether a world scene exists. For changes, callers first ask
 * IdleBoard for the services, build a flow state from them and hand it to ShowOnBoard, which
 * pushes it and closes the menu.
 */
#include "game/world/debug/board_only_page.h"

#include "engine/data/fields.h"
#include "game/world/flow/world_idle.h"
#include "game/world/world_scene_mono.h"
#include "kit/debug/menu_note.h"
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
    if (!scene) return {};
    const auto top = scene->GetFlowStack().Top();
    // The order matters: top is tested before it is used. A screen lying over the board fails the
    // cast, as the top is then another state.
    const bool isIdle = scene->GetFlowStack().ReadyForRequest() && top && top->CurrentState() == framework::FlowState::State::Active &&
                        dynamic_cast<FSWaitForWorldSceneInput*>(&*top);
    if (isIdle) return scene->Services();
    debug::MenuNote::Show(scene->Object().GetStage(), "Not now: the board has to wait for a roll, with nothing open over it.");
    return {};
}

void ShowOnBoard(engine::Maybe<framework::FlowState> screen) {
    // Without a screen the scene is not touched and only the menu closes. With one, a world scene
    // must exist, which a successful IdleBoard call just before ensures.
    if (screen) WorldSceneMono::Instance()->GetFlowStack().Push(*screen);
    foundation::ServiceManager::Get<debug::DebugMenuService>()->CloseDebugMenu();
}

}  // namespace world
