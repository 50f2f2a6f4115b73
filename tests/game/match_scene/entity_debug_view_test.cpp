// Developers look at a piece of the board.
#include "game/match_scene/entity_debug_view.h"

#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/draw/camera.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "temp_folder.h"

namespace match_scene {
namespace {

// Loads the board in an engine without a window and drives the debug view as a developer would,
// with mouse clicks, typed keys and clicked links. Input is only queued by a helper, which then
// runs frames before it reads the labels, so what a test sees is what the view shows after
// handling it.
class EntityDebugViewTest : public testing::Test {
protected:
    EntityDebugViewTest() {
        engine.GetStage().LoadScene("Board");
        // One second of game time, so that the scene is set up before its view is looked up.
        Run(60);
        view = engine.GetStage().FindAll<EntityUIDebugView>().at(0);
    }

    void Run(int frames) {
        while (frames-- > 0) engine.RunFrame(1.f / 60);
    }
    std::string Text(std::string_view label) { return view->Object().FindChild(label)->Find<engine::Label>()->Text(); }
    std::string Pick(glm::vec3 cell) {
        // Half a cell is added to hit the middle: cell (3,0) is clicked at (3.5,0.5).
        const glm::vec2 pixel(engine::Camera::Main(engine.GetStage())->WorldToScreen(cell + glm::vec3(0.5f, 0.5f, 0)));
        engine.GetInput().Send({.kind = engine::InputKind::MouseMove, .position = pixel});
        engine.GetInput().Send({.kind = engine::InputKind::MouseDown, .number = 1, .position = pixel});
        engine.GetInput().Send({.kind = engine::InputKind::MouseUp, .number = 1, .position = pixel});
        Run(2);
        return Text("ID");
    }
    std::string Type(int key) {
        engine.GetInput().Send({.kind = engine::InputKind::KeyDown, .number = key});
        Run(1);
        return Text("ID");
    }

    TempFolder folder;
    // Needs the folder's path, so the folder is declared first and outlives the engine.
    engine::Engine engine{{.dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true, .seed = 3}};
    EntityUIDebugView* view = nullptr;
};

TEST_F(EntityDebugViewTest, ThePieceUnderTheMouseAndThoseItTouches) {
    const std::string lower = Pick({3, 0, 0});
    EXPECT_EQ(Text("Dynamics/Table/Keys"), "\nFSM\nSupporting\nSupporters");
    // The last line belongs to the supporters: a piece in the bottom row rests on the edge of the
    // grid.
    EXPECT_TRUE(Text("Dynamics/Table/Values").ends_with("\nGridEdge"));
    const std::string upper = Pick({3, 1, 0});
    EXPECT_NE(lower, upper);
    EXPECT_EQ(Text("Position/Cell"), "(3,1)");
    // The upper piece names the one below as a link, with the same text that OnLinkClicked takes.
    EXPECT_NE(Text("Dynamics/Table/Values").find("<link=\"" + lower + "\">"), std::string::npos);

    view->OnLinkClicked(lower);
    Run(1);
    EXPECT_EQ(Text("Position/Cell"), "(3,0)");
    // No digits, no leading sign, nothing after the sign, and a number beyond 32 bits: each must
    // leave the selected piece as it was.
    for (const char* nothing : {"#one", "12", "#", "#99999999999"}) view->OnLinkClicked(nothing);
    Run(1);
    EXPECT_EQ(Text("ID"), lower);
}

TEST_F(EntityDebugViewTest, ItsNumberIsTyped) {
    constexpr int k_backspace = 8;
    EXPECT_EQ(Type('9'), "#9");
    EXPECT_EQ(Type('9'), "#99");
    // Makes 32 nines in all, more than a 64-bit number can hold, which must end as an unknown
    // piece.
    for (int i = 0; i < 30; ++i) Type('9');
    EXPECT_EQ(Text("Type"), "NOT FOUND");
    // More backspaces than there are digits, so the surplus ones must leave the leading sign
    // alone.
    for (int i = 0; i < 40; ++i) Type(k_backspace);
    EXPECT_EQ(Text("ID"), "#");
    EXPECT_EQ(Text("Type"), "");
}

}  // namespace
}  // namespace match_scene
