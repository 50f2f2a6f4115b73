/*
 * Drives the debug menu as a tester would, on the board and in a level, and checks that its
 * switches do something, that using its pages logs no errors and that the game can be played on.
 * Tests of the menu call OfferMenu before they start the game, so the settings already lie on the
 * server. VisitAllPages is the common loop and takes what is to be done on a page as a function.
 * TapAllSwitches works on one page, a switch at a time, and compares AllSigns before and after
 * each tap. Widgets can vanish under these methods, so they are held by Ref or searched for again.
 */
#include <filesystem>
#include <ranges>

#include "engine/app/folders.h"
#include "engine/app/screen.h"
#include "engine/draw/canvas.h"
#include "engine/draw/graphic.h"
#include "engine/input/input.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "event_journey.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/secret_input/secret_code_listener.h"
#include "kit/debug/secret_input/secret_input_service.h"
#include "services/debug/debug_menu.h"
#include "services/settings/remote_settings_service.h"

namespace debug {
namespace {

class DebugJourney : public EventJourney {
protected:
    static constexpr const char* k_access = "DebugMenuAccessButton";

    // The argument is a piece of JSON without braces that goes into the payload after the
    // priority: "enabled": false gives {"Priority": 1, "enabled": false}. A later call puts its
    // settings under the same path, and a running game has to refresh before it knows them.
    void OfferMenu(const std::string& access) {
        server.Content().Put("settings/DebugMenu.json",
                             R"({"type": "vq.debugmenu-settings-model.v1", "payload": {"Priority": 1, )" + access + "}}");
    }
    // Searched for at each call and not kept, because the tests change scenes and start the game
    // anew. A menu has to be on the stage, as the result is dereferenced at once.
    DebugMenu& Menu() { return *Game().Engine().GetStage().Find<DebugMenu>(); }
    bool IsOpen() { return Menu().Object().IsActive(); }

    // Opens every page as a tester would, and presses its buttons, except those that are named as dangerous.
    void OpenAllPages(const std::string& scene) {
        VisitAllPages(scene, [this](const std::string& id) {
            PressButtons(id);
            LeaveSheets();
        });
        if (scene.starts_with("Board")) EXPECT_TRUE(FinishTurn()) << "the player may have come to another board";
    }
    // Shows the menu and leaves it open. The ids are copies, so callers can go on with them while
    // pages open and close or the scene changes.
    std::vector<std::string> AllPages() {
        Menu().Show();
        std::vector<std::string> ids;
        for (const engine::SceneObject* page : Menu().Object().FindChild("Safe/Pages")->Children())
            ids.push_back(page->Find<DebugMenuPage>()->GetID());
        return ids;
    }
    void VisitAllPages(const std::string& scene, const std::function<void(const std::string& id)>& use) {
        for (const std::string& id : AllPages()) {
            SCOPED_TRACE(id + " in " + scene);
            Menu().OpenPage(id);
            Wait(0.2f);
            SavePicture(scene + " " + id);
            // Counted after the page has opened, so the comparison below is about what the given
            // function does.
            const std::size_t errors = log.errors.size();
            use(id);
            EXPECT_EQ(log.errors.size(), errors);
        }
        Menu().Close();
    }
    void OpenAllPagesInBothScenes(const std::string& remark) {
        OpenAllPages("Board" + remark);
        ASSERT_NO_FATAL_FAILURE(EnterLevel());
        OpenAllPages("Level" + remark);
    }
    void PressButtons(const std::string& id) {
        // Collected before the first press, since a press may rebuild the page. A Ref whose button
        // is gone tests as false and is skipped below.
        engine::List<engine::Ref<engine::Button>> buttons;
        for (engine::Button* button : Menu().GetPageForButton(id)->Object().FindAllInChildren<engine::Button>()) buttons.Add(*button);
        for (const auto& button : buttons) {
            // Buttons with a DebugMenuPageButton lead to other pages, which VisitAllPages opens
            // anyway.
            if (!button || button->Object().Name().starts_with("Danger") || button->Object().Find<DebugMenuPageButton>()) continue;
            button->Click();
            Game().RunFrame();
            // A press may close the menu. It is then opened on the same page, so that the next
            // button is pressed under the same conditions.
            if (IsOpen()) continue;
            Menu().Show();
            Menu().OpenPage(id);
        }
    }
    template <class Widget>
    void ForEach(const std::string& id, const std::function<void(Widget&)>& use) {
        // Holds Refs for the same reason as PressButtons: using one widget may remove those after
        // it. A frame runs after each, so that a change takes effect before the next widget is
        // looked at.
        engine::List<engine::Ref<Widget>> widgets;
        for (Widget* widget : Menu().GetPageForButton(id)->Object().FindAllInChildren<Widget>()) widgets.Add(*widget);
        for (const auto& widget : widgets) {
            if (widget && widget->Object().IsActiveInHierarchy()) use(*widget);
            Game().RunFrame();
        }
    }
    // Changes all widgets of the page but its buttons to unusual values, and back again.
    void SetWidgets(const std::string& id) {
        ForEach<engine::Toggle>(id, [](engine::Toggle& toggle) {
            toggle.SetOn(!toggle.IsOn());
            toggle.SetOn(!toggle.IsOn());
        });
        ForEach<engine::Dropdown>(id, [](engine::Dropdown& choice) {
            const int first = choice.Value();
            // With no options the loop does nothing, and only the old value is set again.
            for (int i = 0; i < choice.Options().Count(); ++i) choice.SetValue(i);
            choice.SetValue(first);
        });
        ForEach<engine::Slider>(id, [](engine::Slider& slider) {
            const float first = slider.Value();
            for (const float value : {slider.Lowest(), slider.Highest(), first}) slider.SetValue(value);
        });
        ForEach<engine::TextField>(id, [](engine::TextField& field) {
            // The list is built before the first SetText, so its last entry is still the text that
            // the field had at first, and that is what remains. 2147483647 is the largest 32-bit
            // int, for pages that read a number.
            for (const std::string& text : {std::string(), std::string("x"), std::string("-1"), std::string("2147483647"), field.Text()}) {
                field.SetText(text);
                // Raised by hand to stand for a tester who has finished typing, so that the page
                // takes over the text.
                field.EditEnded().Raise(text);
            }
        });
    }
    // All signs by which a tester could notice that a switch has done something, except sounds: the sheets over the game and their
    // places, the log, and what the device was handed.
    std::string AllSigns() {
        constexpr int k_lowestTool = 18000;  // the lowest sorting order of the menu, the log and the other tools
        engine::Engine& engine = Game().Engine();
        // The count of log entries is enough, since the log grows with each entry. Errors are not
        // among the signs.
        std::string signs = fmt::format("{} {} {} {}", Screen(), log.infos.size() + log.warnings.size(), engine.GetInput().Clipboard(),
                                        engine.GetScreen().OpenedMail());
        for (const engine::SceneObject* root : engine.GetStage().Roots()) {
            const auto sheet = root->Find<engine::Canvas>();
            if (!sheet || sheet->SortOrder() < k_lowestTool) continue;
            for (const engine::Graphic* graphic : root->FindAllInChildren<engine::Graphic>()) {
                // Hidden graphics are left out, so showing or hiding one changes the text just as
                // a new colour or label does.
                if (!graphic->Object().IsActiveInHierarchy() || !graphic->IsEnabled()) continue;
                const engine::Colour colour = graphic->GetColour();
                signs += fmt::format("\n{} {} {} {}", graphic->Object().Name(), colour.r, colour.g, colour.a);
                if (const auto* label = dynamic_cast<const engine::Label*>(graphic)) signs += label->Text();
            }
        }
        return signs;
    }
    // The next switch of the page that hasn't been tapped. Of a list's rows, which are alike, only two are tapped.
    engine::Maybe<engine::Selectable> NextSwitchOf(const std::string& id, std::set<std::string>& tapped) {
        // Counted anew in each call, while the set of tapped paths lasts for the whole page.
        std::map<std::string, int> alike;
        const auto widgets = Menu().GetPageForButton(id)->Object().FindAllInChildren<engine::Selectable>();
        // Goes through the widgets in reverse, because some switches unfold others below them.
        for (engine::Selectable* widget : widgets | std::views::reverse) {
            const engine::SceneObject& object = widget->Object();
            const bool isSwitch =
                dynamic_cast<engine::Button*>(widget) || dynamic_cast<engine::Toggle*>(widget) || dynamic_cast<engine::Dropdown*>(widget);
            // Looks at the whole path, so a switch inside an object named as dangerous is left
            // alone too.
            const bool leadsAway = object.PathText().find("/Danger") != std::string::npos || object.Find<DebugMenuPageButton>();
            if (!isSwitch || leadsAway || !object.IsActiveInHierarchy() || !widget->IsInteractable()) continue;
            // The count comes first: with five rows of one name, the last two are numbered 1 and 2
            // and get tapped in turn. The other three have numbers above 2 in every call and never
            // reach the set.
            if (++alike[object.Name()] <= 2 && tapped.insert(object.PathText()).second) return *widget;
        }
        return {};
    }
    void TapAllSwitches(const std::string& id) {
        SCOPED_TRACE(id);
        ASSERT_TRUE(OpenPage(id));
        std::set<std::string> tapped;
        // Searches again after each tap, because a tap may unfold, remove or rebuild switches. The
        // loop ends because every switch returned has added a new path to the set.
        while (const auto widget = NextSwitchOf(id, tapped)) {
            // All three are taken before the tap, as the widget may not outlive it.
            const std::string path = widget->Object().PathText(), name = widget->Object().Name(), before = AllSigns();
            SCOPED_TRACE(path);
            if (const auto* list = dynamic_cast<engine::Dropdown*>(widget.Get())) {
                // Choosing the last option is all that is asked of a dropdown; its signs aren't
                // compared. An empty one is passed over.
                if (!list->Options().empty()) ASSERT_TRUE(Choose(path, list->Options().back()));
                continue;
            }
            ASSERT_TRUE(Press(path));
            // The spaces on both sides make whole names match: " Less " isn't found in " Less10 ".
            // The list therefore needs a space before its first and after its last name.
            const bool isMute = k_muteSwitches.find(" " + name + " ") != std::string_view::npos;
            EXPECT_TRUE(isMute || Game().RunUntil([&] { return AllSigns() != before; }, 60)) << "without a sign";
            LeaveSheets();
            // The tap may have closed the menu or led to another page, where the next search would
            // find nothing active.
            if (!IsOpen() || !Menu().GetPageForButton(id)->Object().IsActiveInHierarchy()) ASSERT_TRUE(OpenPage(id));
        }
    }
    // Switches that may show no sign: they may have nothing to change, are only heard, or lead out of the game.
    static constexpr std::string_view k_muteSwitches =
        " ResetFilters More Less Less10 Minus Claim ClearOffset ClearMultiplier Reset Start SetShelfLife ListButton "
        "Play Stop "
        "StartAudio "
        "StopAudio OpenConsole EventsSeparator ExperimentSeparator ";

    // What the phone's stand-ins have been asked to show.
    void LeaveSheets() {
        const auto findSheet = [this] {
            const auto& roots = Game().Engine().GetStage().Roots();
            const auto sheet = std::ranges::find_if(roots, [](const engine::SceneObject* root) { return root->Name() == "TestSheet"; });
            return sheet == roots.end() ? nullptr : *sheet;
        };
        // Presses the last button of a sheet and looks again, since another sheet may be there.
        // Each sheet needs at least one button.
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
    // A wrong password closes the menu, so the tester has to tap the access button again.
    EXPECT_FALSE(IsOpen());
    ASSERT_TRUE(Tap(k_access));
    SavePicture("MenuPassword");
    ASSERT_TRUE(Write("Field", "Sesame"));
    ASSERT_TRUE(Tap("Submit"));
    ASSERT_TRUE(Sees("Debug Menu"));
    SavePicture("MenuTopics");

    // The search finds an entry by words that aren't in its title, here "Time scale", and leaves
    // only topics that contain a match.
    ASSERT_TRUE(Write("Search", "Slow motion"));
    EXPECT_FALSE(CanTap("Backend"));
    ASSERT_TRUE(Tap("Device"));
    ASSERT_TRUE(ScrollTo("Time scale"));
    ASSERT_TRUE(Tap("Time scale"));
    engine::FrameTime& time = Game().Engine().Time();
    ASSERT_TRUE(Slide("Slider", 0.15f));
    EXPECT_LT(time.Scale(), 0.8f);
    EXPECT_GT(time.Scale(), 0.2f);
    ASSERT_TRUE(Tap("Reset"));
    EXPECT_EQ(time.Scale(), 1);

    ASSERT_TRUE(Tap("Back"));
    ASSERT_TRUE(ScrollTo("Screenshots"));
    ASSERT_TRUE(Tap("Screenshots"));
    ASSERT_TRUE(Tap("Scale2"));
    EXPECT_FALSE(IsOpen());
    const std::filesystem::path data = Game().Engine().GetFolders().PersistentData();
    // The picture lies beside the data folder and not in it, as its name is the folder's path with
    // an ending: for /a/Data it starts with /a/Data_Screenshot_.
    const auto findPicture = [&] {
        for (const auto& file : std::filesystem::directory_iterator(data.parent_path())) {
            if (file.path().string().starts_with(data.string() + "_Screenshot_")) return true;
        }
        return false;
    };
    EXPECT_TRUE(Until(findPicture, 120));

    ASSERT_NO_FATAL_FAILURE(EnterLevel());
    ASSERT_TRUE(Tap(k_access));
    EXPECT_TRUE(Sees("Password")) << "a picture locks the menu";
    OfferMenu(R"("enabled": false)");
    ASSERT_TRUE(RefreshCatalog());
    // The refreshed catalogue alone isn't enough; the settings service has to read it before the
    // menu closes. The access button is checked one frame later.
    Service<settings::RemoteSettingsService>().RefreshSettingsFromContentEngine();
    EXPECT_FALSE(IsOpen());
    Game().RunFrame();
    EXPECT_FALSE(CanTap(k_access));
}

TEST_F(DebugJourney, ACodeOnTheKeypadOpensATool) {
    triesRims = false;
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    SecretCodeListener tool("Tool", "159");
    Service<SecretInputService>().AddSecretCodeListener(tool);
    const glm::vec2 corner = Game().Engine().GetScreen().Size();
    // Two fingers go down near opposite corners and stay there, then both go up. On a screen of
    // 540 x 960 they are at (27, 48) and (513, 912).
    for (const auto kind : {engine::InputKind::FingerDown, engine::InputKind::FingerUp}) {
        Game().Engine().GetInput().Send({.kind = kind, .number = 1, .position = 0.05f * corner});
        Game().Engine().GetInput().Send({.kind = kind, .number = 2, .position = 0.95f * corner});
        Wait(3);
    }
    SavePicture("Keypad");
    for (const char* key : {"1", "5", "9"}) ASSERT_TRUE(Tap(key));
    EXPECT_TRUE(tool.Activated());
    EXPECT_FALSE(CanTap("1"));
}

TEST_F(DebugJourney, EverySwitchGivesASignOverAPopup) {
    OfferMenu(R"("enabled": true, "passwordRequired": false)");
    StartOnBoard();
    // Opens a popup of the game first, so that the menu's switches are tried on top of it.
    ASSERT_TRUE(Tap("ProfileButtonPressed"));
    ASSERT_TRUE(Until([this] { return Screen() != k_idle; }));
    for (const std::string& id : AllPages()) TapAllSwitches(id);
}

TEST_F(DebugJourney, EverySwitchGivesASignInALevelToo) {
    OfferMenu(R"("enabled": true, "passwordRequired": false)");
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    for (const std::string& id : AllPages()) TapAllSwitches(id);
}

TEST_F(DebugJourney, OpensEveryPage) {
    OfferMenu(R"("enabled": true, "passwordRequired": false)");
    StartOnBoard();
    OpenAllPagesInBothScenes("");
}

TEST_F(DebugJourney, WhateverATesterSetsTheGameCanBePlayedOnAndStartedAgain) {
    OfferMenu(R"("enabled": true, "passwordRequired": false)");
    StartOnBoard();
    // SetWidgets puts the old values back, so the turn, the level and the new start below test
    // what the changes have left behind.
    const auto set = [this](const std::string& id) { SetWidgets(id); };
    VisitAllPages("Set on the board", set);
    EXPECT_TRUE(FinishTurn());
    ASSERT_NO_FATAL_FAILURE(EnterLevel());
    VisitAllPages("Set in a level", set);
    Start();
    EXPECT_TRUE(FinishTurn());
}

TEST_F(DebugJourney, OpensEveryPageWhileEventsRun) {
    OfferMenu(R"("enabled": true, "passwordRequired": false)");
    GoToNextMonday();
    // Five days after Monday is Saturday. The clock is moved before the calendar starts.
    clock.Advance(engine::TimeSpan::Days(5));
    server.StartCalendar();
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(40); });
    ASSERT_TRUE(WaitForEvents());
    // The popups that the events bring have to be gone, or they would lie over the board when the
    // pages are opened.
    ASSERT_TRUE(TapThrough({"Claim", "Close"}, [&] { return Screen() == k_idle && CanTap("Roll"); }));
    OpenAllPagesInBothScenes(" with events");
}

}  // namespace
}  // namespace debug
