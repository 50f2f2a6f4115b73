#pragma once

#include "kit/debug/debug_menu_page.h"

namespace framework {
class FlowState;
}

namespace world {

struct WorldSceneServices;

// Base of the debug menu's pages that work only on the board. Elsewhere they show that they are unavailable.
class BoardOnlyPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

protected:
    // Called each time that the page is opened on the board.
    virtual void ShowBoard(WorldSceneServices&) {}

    engine::Ref<engine::SceneObject> m_content;

private:
    engine::Ref<engine::SceneObject> m_unavailableMessageLabel;
};

// The board's scene while it is idle; none while the player or a screen is busy, or another scene runs: testers change the board between
// turns only, and are told so.
engine::Maybe<WorldSceneServices> IdleBoard();

// Brings up a screen on the idle board, if there is one, and puts the menu away, so that what has happened is seen.
void ShowOnBoard(engine::Maybe<framework::FlowState> screen);

}  // namespace world
