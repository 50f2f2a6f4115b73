/*
 * Checks that the display of build information fills its labels, in a real offscreen engine that
 * reads the assets folder relative to the working directory.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/data/members.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "kit/foundation/build/build_manager_debug.h"

namespace foundation {
namespace {

TEST(BuildManagerDebugTest, ShowsTheBuildRecord) {
    engine::Engine game({.assetFolder = "assets", .dataFolder = testing::TempDir() + "build_test", .isOffscreen = true});
    engine::SceneObject& root = game.GetStage().Create("Debug");
    auto& display = root.Add<BuildManagerDebug>();
    // Creates a child label for each member, named after it, and points the member to it. This
    // needs every listed member to be a reference to a label, since the result of As is
    // dereferenced unchecked.
    for (const engine::FoundMember& member : engine::MembersOf(display)) {
        auto& label = game.GetStage().Create(std::string(member.name), &root).Add<engine::Label>();
        *member.As<engine::Ref<engine::Label>>() = label;
    }
    game.RunFrame(0.02f);
    game.RunFrame(0.02f);
    const auto text = [&](const char* name) { return root.FindChild(name)->Find<engine::Label>()->Text(); };
    EXPECT_EQ(text("gmEnvironmentText"), "Development");
    EXPECT_EQ(text("buildPlatformText"), "Android");
    EXPECT_EQ(text("customDefineText"), "Disabled");
    // Children exist only for listed members, so this shows that the display has none of this
    // name.
    EXPECT_FALSE(root.FindChild("stagingOnlyText"));
}

}  // namespace
}  // namespace foundation
