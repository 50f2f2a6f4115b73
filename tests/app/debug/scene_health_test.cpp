/*
 * Puts objects with known flaws on the board and checks that the scene health page names them.
 * Sees tells what the tester has in view, while Lists searches all labels of the page, so the two
 * together show that entries exist under headers that are still closed.
 */
#include "board_journey.h"
#include "engine/draw/image.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/draw/text/label.h"
#include "engine/input/collider.h"
#include "kit/debug/debug_menu_page.h"
#include "services/debug/debug_menu.h"

namespace debug {
namespace {

class SceneHealth : public BoardJourney {
protected:
    SceneHealth() { server.SetSwitch("debug-menu", true); }

    // Whether the page lists the text, also under closed headers.
    bool Lists(const std::string& text) {
        const auto labels = Stage().Find<DebugMenu>()->GetPageForButton("Scene health")->Object().FindAllInChildren<engine::Label>();
        return std::ranges::any_of(labels, [&](const engine::Label* label) { return label->Text().find(text) != std::string::npos; });
    }
};

TEST_F(SceneHealth, FindsWhatCostsTimeOrTakesTouchesInVain) {
    StartOnBoard();
    Stage().Create("Suspect").Add<engine::BoxCollider>();
    // Switched off, to check that the page also searches inactive objects.
    engine::SceneObject& hidden = Stage().Create("Shady");
    hidden.SetActive(false);
    hidden.Add<engine::MeshRenderer>().SetShadow(engine::MeshShadow::AtFoot);
    // The ornament becomes a child of a panel that already holds an image, as part of the game's
    // own interface.
    engine::SceneObject& panel = *Stage().Find<engine::Image>()->Object().Parent();
    Stage().Create("Ornament", &panel).Add<engine::Image>();
    ASSERT_TRUE(OpenPage("Scene health"));
    EXPECT_FALSE(Sees("/Suspect"));

    ASSERT_TRUE(Tap("Materials"));
    Wait(0.2f);
    EXPECT_TRUE(Sees("Refs "));
    SavePicture("SceneHealthMaterials");
    ASSERT_TRUE(Tap("Materials"));
    ASSERT_TRUE(Tap("Colliders"));
    Wait(0.2f);
    SavePicture("SceneHealthColliders");
    EXPECT_TRUE(Lists("/Suspect"));
    EXPECT_TRUE(Lists("/Ornament"));
    EXPECT_TRUE(Lists("/Shady")) << "inactive objects count too";
    // The menu has to leave its own objects out of the list.
    EXPECT_FALSE(Lists("/DebugMenu/"));
}

}  // namespace
}  // namespace debug
