/*
 * Loads the crash test page from the assets folder and expects a click on any of its four buttons
 * to end the process.
 */
#include <gtest/gtest.h>

#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "test_engine.h"

TEST(CrashTestPage, EachButtonEndsTheProcess) {
    TestEngine engine;
    engine->GetAssets().AddSource(std::make_unique<engine::FolderSource>("assets"));
    const auto page = engine->GetAssets().Load<engine::Template>("Debug/Pages/CrashTest");
    const auto buttons = engine->GetStage().Create(*page).FindAllInChildren<engine::Button>();
    ASSERT_EQ(buttons.size(), 4u);
    // Each click runs in a child process, so the test survives it and goes on to the next button.
    for (engine::Button* button : buttons) EXPECT_DEATH(button->Click(), "") << button->Object().Name();
}
