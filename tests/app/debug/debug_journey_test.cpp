#include <filesystem>

#include "board_journey.h"
#include "engine/app/folders.h"
#include "engine/app/preferences.h"
#include "engine/draw/canvas.h"
#include "engine/input/input.h"
#include "engine/ui/slider.h"
#include "kit/debug/debug_menu_page.h"
#include "services/debug/debug_menu.h"
#include "services/debug/debug_menu_storage.h"
#include "services/settings/remote_settings_service.h"

namespace debug {
namespace {

class DebugJourney : public BoardJourney {
protected:
    static constexpr const char* k_access = "DebugMenuAccessButton";

    void OfferMenu(const std::string& access) {
        server.Content().Put("settings/DebugMenu.json",
                             R"({"type": "vq.debugmenu-settings-model.v1", "payload": {"Priority": 1, )" + access + "}}");
    }
    DebugMenu& Menu() { return *Game().Engine().GetStage().Find<DebugMenu>(); }
    bool IsOpen() { return Menu().Object().IsActive(); }

    void Drag(engine::Slider& slider, float share) {
        const engine::SceneObject& object = slider.Object();
        const engine::Rect rect = object.LocalRect();
        const glm::vec3 place(glm::mix(rect.min.x, rect.max.x, share), rect.Centre().y, 0);
        TapAt(object.FindInParents<engine::Canvas>()->WorldToScreen(object.ToWorld(place)));
    }

    // Every page, as a tester would see it, and what its buttons do; but those that are named as dangerous.
    void OpenAllPages(const std::string& scene) {
        Menu().Show();
        std::vector<std::string> ids;
        for (const engine::SceneObject* page : Menu().Object().FindChild("Safe/Pages")->Children())
            ids.push_back(page->Find<DebugMenuPage>()->GetID());
        for (const std::string& id : ids) {
            SCOPED_TRACE(id + " in " + scene);
            Menu().OpenPage(id);
            Wait(0.2f);
            SavePicture(scene + " " + id);
            const std::size_t errors = log.errors.size();
            PressButtons(id);
            LeaveSheets();
            EXPECT_EQ(log.errors.size(), errors);
        }
        Menu().Close();
    }
    void PressButtons(const std::string& id) {
        engine::List<engine::Ref<engine::Button>> buttons;
        for (engine::Button* button : Menu().GetPageForButton(id)->Object().FindAllInChildren<engine::Button>()) buttons.Add(*button);
        for (const auto& button : buttons) {
            if (!button || button->Object().Name().starts_with("Danger") || button->Object().Find<DebugMenuPageButton>()) continue;
            button->Click();
            Game().RunFrame();
            if (IsOpen()) continue;
            Menu().Show();
            Menu().OpenPage(id);
        }
    }
    // What the phone's stand-ins have been asked to show.
    void LeaveSheets() {
        const auto findSheet = [this] {
            const auto& roots = Game().Engine().GetStage().Roots();
            const auto sheet = std::ranges::find_if(roots, [](const engine::SceneObject* root) { return root->Name() == "TestSheet"; });
            return sheet == roots.end() ? nullptr : *sheet;
        };
        while (const engine::SceneObject* sheet = findSheet()) {
            sheet->FindAllInChildren<engine::Button>().back()->Click();
            Wait(0.2f);
        }
    }
};

TEST_F(DebugJourney, ATesterFindsAPageAndChangesTheGame) {
    OfferMenu(R"("enabled": true, "password": "Sesame")");
    StartOnBoard();
    ASSERT_TRUE(Tap(k_access));
    ASSERT_TRUE(Write("Field", "Open"));
    ASSERT_TRUE(Tap("Submit"));
    EXPECT_FALSE(IsOpen());
    ASSERT_TRUE(Tap(k_access));
    SavePicture("MenuPassword");
    ASSERT_TRUE(Write("Field", "Sesame"));
    ASSERT_TRUE(Tap("Submit"));
    ASSERT_TRUE(Sees("Debug Menu"));
    SavePicture("MenuTopics");

    ASSERT_TRUE(Write("Search", "Slow motion"));
    EXPECT_FALSE(CanTap("Backend"));
    ASSERT_TRUE(Tap("Device"));
    ASSERT_TRUE(Tap("Time scale"));
    engine::FrameTime& time = Game().Engine().Time();
    Drag(*Menu().GetPageForButton("Time scale")->Object().FindInChildren<engine::Slider>(), 0.15f);
    EXPECT_LT(time.Scale(), 0.8f);
    EXPECT_GT(time.Scale(), 0.2f);
    ASSERT_TRUE(Tap("Reset"));
    EXPECT_EQ(time.Scale(), 1);

    ASSERT_TRUE(Tap("Back"));
    ASSERT_TRUE(Tap("Screenshots"));
    ASSERT_TRUE(Tap("Scale2"));
    EXPECT_FALSE(IsOpen());
    const std::filesystem::path data = Game().Engine().GetFolders().PersistentData();
    const auto findPicture = [&] {
        for (const auto& file : std::filesystem::directory_iterator(data.parent_path())) {
            if (file.path().string().starts_with(data.string() + "_Screenshot_")) return true;
        }
        return false;
    };
    EXPECT_TRUE(Until(findPicture, 120));

    ASSERT_TRUE(Tap("LevelEntryButtonPressed"));
    ASSERT_TRUE(Tap("EnterLevel"));
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(Tap(k_access));
    EXPECT_TRUE(Sees("Password")) << "a picture locks the menu";

    server.Content().Put("settings/DebugMenu.json", R"({"type": "vq.debugmenu-settings-model.v1", "payload": {"Priority": 1}})");
    Service<settings::RemoteSettingsService>().RefreshSettingsFromContentEngine();
}

TEST_F(DebugJourney, OpensEveryPage) {
    OfferMenu(R"("enabled": true, "passwordRequired": false)");
    StartOnBoard();
    OpenAllPages("Board");
    ASSERT_TRUE(Tap("LevelEntryButtonPressed"));
    ASSERT_TRUE(Tap("EnterLevel"));
    ASSERT_TRUE(Game().WaitForLevel());
    OpenAllPages("Level");
}

}  // namespace
}  // namespace debug
