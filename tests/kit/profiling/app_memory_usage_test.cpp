/*
 * Drives a memory readout through its button alone. A panel built from an inline template carries
 * the button and an inactive child label, the first press must show and fill the label, and the
 * second must hide it.
 */
#include "kit/profiling/app_memory_usage.h"

#include <gmock/gmock.h>

#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "match3/views/pieces/small_views.h"
#include "test_engine.h"

TEST(AppMemoryUsageTest, TheMemoryButtonShowsWhatTheGameTakesAndHidesItAgain) {
    TestEngine engine({{"Panel.json", R"({"Type": "Template", "Data": {"Name": "Panel",
        "Components": [{"Type": "SettingMemoryWidgetButton", "Data": {"Widget": "Text:Label"}}],
        "Children": [{"Name": "Text", "Active": false, "Rect": {}, "Components": [{"Type": "Label"}]}]}})"}});
    auto& panel = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Panel"));
    auto& button = *panel.Find<match3::SettingMemoryWidgetButton>();
    auto& label = *panel.FindInChildren<engine::Label>();

    button.OnButtonPressed();
    EXPECT_TRUE(label.Object().IsActive());
    // A digit from 1 to 9 and at least six more: a million bytes or more.
    EXPECT_THAT(label.Text(), testing::ContainsRegex("AndroidTotalPssBytes: [1-9][0-9]{6,}\n"));
    button.OnButtonPressed();
    EXPECT_FALSE(label.Object().IsActive());
}
