/*
 * Tests the general debug pages: the text for byte sizes, the performance overlay, the list of
 * stored files and the log console. Apart from the size texts, each test creates its page from a
 * template in the fixture's engine and then drives it by the calls that buttons or the engine
 * would make. Results are read back from the scene, as label texts, colours and whether an object
 * is active. The file test also writes real files to the engine's folder for persistent data
 * before it opens the page.
 */
#include <filesystem>
#include <gmock/gmock.h>

#include "engine/app/folders.h"
#include "engine/assets/assets.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/platform/files.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/debug/general/label_pages.h"
#include "kit/debug/general/log_console.h"
#include "kit/debug/general/performance_debug_page.h"
#include "kit/debug/general/performance_overlay.h"
#include "kit/debug/general/persistent_storage_page.h"
#include "log_lines.h"
#include "test_engine.h"

namespace debug {
namespace {

TEST(ResourcePage, SizesHaveTheFirstUnitThatIsLargeEnough) {
    // A unit is kept up to and including 1024 and left only above it. So 1024 stays in bytes,
    // while 1,049,600 is 1025 KB and becomes 1 MB. TB is the last unit, which is why 2^60 bytes
    // give 2^20 = 1048576 TB.
    const std::pair<std::int64_t, const char*> cases[] = {
        {0, "0 B"}, {1024, "1024 B"}, {1025, "1 KB"}, {1'049'600, "1 MB"}, {std::int64_t{1} << 60, "1048576 TB"}};
    for (const auto& [bytes, text] : cases) EXPECT_EQ(ResourcePage::SizeText(bytes), text);
}

class GeneralPagesTest : public testing::Test {
protected:
    // T must sit on the template's root object, because the result of Find is dereferenced
    // unchecked and children are not searched.
    template <class T>
    T& Make(const char* name) {
        return *engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>(name)).template Find<T>();
    }

    // The names in the component data refer to objects and templates declared here, such as
    // Overlay in Performance.json, so renaming one means changing both places.
    TestEngine engine{{
        {"Overlay.json", R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "Image", "Data": {"Colour": "#123456BF"}},
            {"Type": "PerformanceOverlay", "Data": {"FrameRate": "A", "Memory": "B", "Background": ""}}], "Children": [
              {"Name": "A", "Rect": {}, "Components": [{"Type": "Label"}]}, {"Name": "B", "Rect": {}, "Components": [{"Type": "Label"}]}]}})"},
        {"Performance.json", R"({"Type": "Template", "Data": {"Components": [
            {"Type": "PerformanceDebugPage", "Data": {"PerformanceOverlayTemplate": "Overlay"}}]}})"},
        {"File.json",
         R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "Label"}, {"Type": "PersistentFileView", "Data": {
            "FileTitle": "", "FileContentLabel": "Content", "FileContentRoot": "Content", "ToggleContentButtonLabel": "Content"}}],
            "Children": [{"Name": "Content", "Rect": {}, "Components": [{"Type": "Label"}]}]}})"},
        {"Storage.json", R"({"Type": "Template", "Data": {"Components": [
            {"Type": "PersistentStoragePage", "Data": {"FileViewTemplate": "File", "ContentRoot": "Files"}}], "Children": [{"Name": "Files"}]}})"},
        {"Console.json", R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "Label"},
            {"Type": "LogConsole", "Data": {"Text": ""}}]}})"},
    }};
};

TEST_F(GeneralPagesTest, TheOverlayGoesThroughItsColoursAndShades) {
    auto& page = Make<PerformanceDebugPage>("Performance");
    // The first toggle is what creates the overlay, so it has to come before the search on the
    // stage.
    page.OnToggleBackgroundColor();
    const PerformanceOverlay& overlay = *engine->GetStage().Find<PerformanceOverlay>();
    EXPECT_FALSE(overlay.Object().IsActive()) << "nothing is shown yet";
    // Changing the colour keeps the alpha, so the expected green takes over whatever alpha the
    // overlay has.
    const engine::Colour green{0, 1, 0, overlay.Background().a};
    EXPECT_EQ(overlay.Background(), green) << "after the overlay's own colour the list of colours begins";
    // Ten more steps arrive at green again, so the number of colours in the cycle has to divide
    // ten. Keep that in mind when the list changes.
    for (int i = 0; i < 10; ++i) page.OnToggleBackgroundColor();
    EXPECT_EQ(overlay.Background(), green);

    std::vector<float> alphas;
    // The alpha BF is 191 / 255, about 0.749, and not exactly a step of the cycle. It has to be
    // taken as 0.75, from which the next steps are 1, then 0, then 0.25.
    for (int i = 0; i < 3; ++i) {
        page.OnToggleBackgroundAlpha();
        alphas.push_back(overlay.Background().a);
    }
    EXPECT_THAT(alphas, testing::ElementsAre(1, 0, 0.25f)) << "BF counts as three quarters";

    page.OnToggleFPSModule();
    EXPECT_TRUE(overlay.Object().IsActive());
    page.OnToggleFPSModule();
    EXPECT_FALSE(overlay.Object().IsActive());
}

TEST_F(GeneralPagesTest, ListsTheFilesOfThePlayersFolderThatHoldSomething) {
    const std::string folder = engine->GetFolders().PersistentData();
    engine::WriteFile(folder + "/Notes.txt", "hello");
    engine::WriteFile(folder + "/Empty.txt", "");
    std::filesystem::create_directories(folder + "/Deeper");
    engine::WriteFile(folder + "/Deeper/Hidden.txt", "hidden");
    auto& page = Make<PersistentStoragePage>("Storage");
    // Opening twice shows that the list is not doubled, which the check for exactly one Notes.txt
    // relies on.
    for (int i = 0; i < 2; ++i) page.OnPageOpened();
    std::vector<std::string> titles;
    for (const engine::SceneObject* file : page.Object().FindChild("Files")->Children())
        titles.push_back(file->Find<engine::Label>()->Text());
    // Checks for single names and not for the whole list, so other files in the folder do no harm.
    // Empty files and those in subfolders are left out.
    EXPECT_THAT(titles, testing::Contains("Notes.txt").Times(1));
    EXPECT_THAT(titles, testing::Not(testing::Contains(testing::AnyOf("Empty.txt", "Hidden.txt"))));

    auto& file = *page.Object().FindInChildren<PersistentFileView>();
    // Takes whichever view comes first and points it at Notes.txt, so the order of the listed
    // files does not matter.
    file.Init(folder + "/Notes.txt");
    file.ViewContent();
    EXPECT_EQ(file.Object().FindChild("Content")->Find<engine::Label>()->Text(), "hello");
}

TEST_F(GeneralPagesTest, TheConsoleHearsTheLogWhileItIsHiddenAndAppearsOnAnError) {
    const LogLines log;
    auto& console = Make<LogConsole>("Console");
    // Hidden before Initialise, so that the console has to hear the log without ever having been
    // active.
    console.Object().SetActive(false);
    console.Initialise({.appearsOnError = true});
    engine::WriteLog(engine::LogLevel::Info, "quiet");
    engine->RunFrame(0);
    EXPECT_FALSE(console.Object().IsActive());
    engine::WriteLog(engine::LogLevel::Error, "an error that belongs to the test");
    // The console is looked at only after a frame has run, for the quiet message as well as for
    // the error.
    engine->RunFrame(0);
    EXPECT_TRUE(console.Object().IsActive());
    // The earlier message is there too, so the console collected it while it was hidden.
    EXPECT_THAT(console.Log(), testing::AllOf(testing::HasSubstr("quiet"), testing::HasSubstr("belongs to the test")));
}

}  // namespace
}  // namespace debug
