/*
 * Tests the debug menu's pages, two helpers for grid layouts, the mail report and the sorting of
 * names by what comes out of them: raised callbacks, cell sizes, logged errors and texts. The page
 * and grid tests build their objects on the stage of a test engine, from templates that the
 * fixture holds as JSON. The mail test uses only that engine's screen, and the sorting test needs
 * no engine.
 */
#include <gmock/gmock.h>

#include "engine/app/screen.h"
#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "kit/debug/alphabetical_order.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/grid_layouts.h"
#include "kit/debug/mail_report.h"
#include "kit/foundation/codecs/url.h"
#include "log_lines.h"
#include "test_engine.h"

namespace debug {
namespace {

using testing::ElementsAre;

class DebugPageTest : public testing::Test {
protected:
    // The fields are the inside of a JSON object without its braces, since the wrapping text
    // supplies them.
    static std::string Page(const std::string& fields) {
        return R"({"Type": "Template", "Data": {"Components": [{"Type": "DebugMenuPage", "Data": {)" + fields + "}}]}}";
    }
    std::shared_ptr<engine::Template> Load(const char* name) { return engine->GetAssets().Load<engine::Template>(name); }
    engine::SceneObject& Make(const char* name) { return engine->GetStage().Create(*Load(name)); }

    TestEngine engine{{
        {"Parent.json", Page(R"("ID": "Parent", "SubPagesButtonRoot": "", "SubPagesTemplates": ["Child"])")},
        {"Rootless.json", Page(R"("ID": "Rootless", "SubPagesTemplates": ["Child"])")},
        {"Child.json", Page(R"("ID": "The child")")},
        {"Button.json", R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "Label"}, {"Type": "Button"},
            {"Type": "DebugMenuPageButton", "Data": {"Button": ":Button", "Text": ":Label"}}]}})"},
        {"Grids.json", R"({"Type": "Template", "Data": {"Rect": {"SizeDelta": [340, 100]}, "Children": [
            {"Name": "Adjusted", "Rect": {}, "Components": [{"Type": "GridLayout", "Data": {"ConstraintCount": 3, "Spacing": [20, 0]}},
                {"Type": "AdjustGridLayoutCellSize", "Data": {"UseParentDimensions": true, "RatioMode": "Fixed", "CellRatio": 2}}]},
            {"Name": "Advanced", "Rect": "Fill", "Components": [
                {"Type": "AdvancedGridLayoutGroup", "Data": {"Padding": {"Left": 20}, "AspectRatio": 0.5}}]}]}})"},
    }};
};

TEST_F(DebugPageTest, SubPageButtonsAreBuiltOnceAndOpenTheirPages) {
    DebugMenuPage& page = *Make("Parent").Find<DebugMenuPage>();
    std::vector<std::string> opened;
    // The callback notes each ID it receives, so opened tells both which page was asked for and
    // how often.
    page.Initialise(Load("Button"), [&](const std::string& id) { opened.push_back(id); });
    // The page is opened twice on purpose. If the second opening built its buttons again, the loop
    // would click two of them and the ID would be noted twice.
    page.OnPageOpened();
    page.OnPageOpened();
    for (engine::Button* button : page.Object().FindAllInChildren<engine::Button>()) button->Click();
    EXPECT_THAT(opened, ElementsAre("The child"));

    LogLines log;
    // This page names a subpage but has no SubPagesButtonRoot, and opening it reports that as an
    // error instead of throwing.
    Make("Rootless").Find<DebugMenuPage>()->OnPageOpened();
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("Subpages defined for Rootless")));
}

TEST_F(DebugPageTest, GridsFitTheirCellsToTheWidth) {
    engine::SceneObject& grids = Make("Grids");
    engine->RunFrame(0);
    // Three columns have two gaps of 20, so a cell is (340 - 2 * 20) / 3 = 100 wide. The ratio is
    // height to width, hence 100 * 2 = 200.
    EXPECT_EQ(grids.FindChild("Adjusted")->Find<engine::GridLayout>()->CellSize(), glm::vec2(100, 200));
    // The left padding leaves 320 of the 340, and a cell takes a quarter of that. Its height is 80
    // * 0.5 = 40.
    EXPECT_EQ(grids.FindChild("Advanced")->Find<engine::GridLayout>()->CellSize(), glm::vec2(80, 40));
}

TEST_F(DebugPageTest, AMailHasTheEndOfWhatIsTooLongForIt) {
    std::string log;
    // Makes about 229,000 bytes, which is over the 131,072 checked below even before percent
    // encoding lengthens the text.
    for (int line = 1; line <= 5000; ++line) log += "\nLine " + std::to_string(line) + " tells something, and more, and more";
    ASSERT_TRUE(OpenMailReport(engine->GetScreen(), "Log", log));
    const std::string mail = engine->GetScreen().OpenedMail();
    EXPECT_LT(mail.size(), 128u * 1024);
    EXPECT_THAT(mail, testing::StartsWith("mailto:?subject=Log&body=This%20is%20only%20the%20end"));
    // The cut has to fall at the front, because the newest lines come last. Decoding first lets
    // the check use the plain line.
    EXPECT_THAT(foundation::PercentDecode(mail), testing::EndsWith("\nLine 5000 tells something, and more, and more"));
}

TEST(AlphabeticalOrder, GoesByLettersNotByCodes) {
    std::vector<std::string> names{"Zebra", "apple", "Äpfel", "Banana"};
    // Sorted by bytes, the result would be Banana, Zebra, apple, Äpfel. Here Ä counts as an a and
    // case does not matter, so f before p puts Äpfel ahead of apple.
    std::sort(names.begin(), names.end(), AlphabeticalOrder());
    EXPECT_THAT(names, ElementsAre("Äpfel", "apple", "Banana", "Zebra"));
}

}  // namespace
}  // namespace debug
