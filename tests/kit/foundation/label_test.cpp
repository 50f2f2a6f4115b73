/*
 * Tests labels that take their text, direction, alignment and font from the current language, and
 * the manager that picks the fonts. The fixture builds the localisation and font managers over the
 * engine's assets and registers both with ServiceManager, which is how labels made by MakeLabel
 * come by them. A test calls StartTexts first, makes labels and runs a frame before it looks at
 * them; SetLanguage then changes all of them at once. One test leaves out StartTexts to see what a
 * label does alone.
 */
#include "engine/assets/assets.h"
#include "engine/data/members.h"
#include "engine/draw/text/font.h"
#include "engine/picture_test.h"
#include "fake_clock.h"
#include "kit/foundation/files/file_system.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/texts/localisation_manager.h"
#include "kit/foundation/texts/localised_text_font_group.h"
#include "kit/foundation/texts/localised_text_font_manager.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "log_lines.h"
#include "temp_folder.h"
#include "test_files.h"

namespace foundation {
namespace {

using testing::ElementsAre;

class LabelTest : public engine::PictureTest {
protected:
    // Runs once for all tests. The base class goes first, because the source is added to the
    // engine that s_engine points to.
    static void SetUpTestSuite() {
        PictureTest::SetUpTestSuite();
        // English and Arabic come whole with the game; these lie over their texts.
        s_engine->GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{
            {"Database/mtf_en.json", R"({"Button[Play]": "Play", "Header[LevelNum]": "Level {0}"})"},
            {"Database/mtf_ar.json", R"({"Button[Play]": "العب", "Header[LevelNum]": "المستوى {0}"})"},
        }));
    }
    // The body of a destructor runs before the members are destroyed, so the services are taken
    // out while the managers still exist.
    ~LabelTest() override { ServiceManager::Reset(); }

    void StartTexts() {
        texts = std::make_unique<LocalisationManager>(std::make_unique<BuiltInLanguagesProvider>(resources), DummyDeviceLocaleProvider(),
                                                      files, files, clock);
        const auto library = engine.GetAssets().Load<LocalisedTextFontGroupLibrary>("Fonts/FontGroupLibrary");
        fonts = std::make_unique<LocalisedTextFontManager>(*library, std::make_unique<ResourcesCachingFontProvider>(engine.GetAssets()));
        ServiceManager::Add(*texts);
        ServiceManager::Add(*fonts);
    }
    // The fonts go first, so that those of the new language are already chosen when the texts
    // change.
    void SetLanguage(const char* code) {
        fonts->OnLocaleChanged(code);
        texts->SetCurrentLanguage(texts->GetLanguageWithCode(code));
    }
    // The members are read from JSON by their field names. Font and alignment are set afterwards,
    // so every label starts out with "Main" and Left, and any difference in Look comes from
    // localisation.
    LocalisedTextLabel& MakeLabel(const char* fields) {
        auto& label = AddWidget<LocalisedTextLabel>(MakeCanvas(), {{0, 0}, {100, 100}});
        engine::DataReader reader;
        engine::ReadMembers(label, engine::ParseJson(fields), reader);
        label.SetFont(engine.GetAssets().Load<engine::Font>("Fonts/Main"));
        label.SetAlignment(engine::HorizontalAlignment::Left, engine::VerticalAlignment::Top);
        return label;
    }
    // The label's text, direction, alignment and font, as one text.
    static std::string Look(const LocalisedTextLabel& label) {
        return label.Text() + (label.IsRightToLeft() ? " <- " : " -> ") + engine::EnumName(label.Horizontal()) + " " +
               label.GetFont()->Name();
    }

    // The order matters: the file system needs the folder's path when it is made. The managers
    // stand last and are therefore destroyed before the files, clock and resources that they were
    // given.
    TempFolder folder;
    FakeClock clock;
    UnencryptedFileSystem files{folder.Path()};
    EngineResourceLoader resources{engine.GetAssets()};
    std::unique_ptr<LocalisationManager> texts;
    std::unique_ptr<LocalisedTextFontManager> fonts;
};

TEST_F(LabelTest, AllLabelsFollowTheLanguage) {
    StartTexts();
    const auto& play = MakeLabel(R"({"LocalisedKey": "Button[Play]"})");
    // The text has the placeholder {0}, so the label shows nothing of it before Localise({12})
    // supplies the value.
    auto& level = MakeLabel(R"({"LocalisedKey": "Header[LevelNum]", "Dynamic": true, "RealignRTLFromLeftToRight": true, "Text": "?"})");
    // Tied to Arabic whatever the game's language is, and without a key: its text is set by hand,
    // and only direction and font come from the locale.
    auto& name = MakeLabel(R"({"LocaleKey": "ar"})");
    name.SetText("زها");
    engine.RunFrame(0);
    EXPECT_EQ(level.Text(), "?") << "nothing is shown until the placeholders are filled";
    level.Localise({12});

    const auto look = [&] { return std::vector{Look(play), Look(level), Look(name)}; };
    const auto english = ElementsAre("Play -> Left Main", "Level 12 -> Left Main", "زها <- Left MainArabic");
    EXPECT_THAT(look(), english);
    SetLanguage("ar");
    // Only the level label asked to be realigned, so it alone moves to the right. It also still
    // knows the 12, without another call of Localise.
    EXPECT_THAT(look(), ElementsAre("العب <- Left MainArabic", "المستوى 12 <- Right MainArabic", "زها <- Left MainArabic"));
    // A weak pointer, because a shared one would itself keep the font alive and spoil the check at
    // the end.
    const std::weak_ptr<engine::Font> arabicFont = play.GetFont();
    SetLanguage("en");
    EXPECT_THAT(look(), english);

    // In English this is the last label that uses the Arabic font. Once it is gone, no cache may
    // hold on to the font either.
    name.Object().DestroyNow();
    engine.RunFrame(0);
    EXPECT_TRUE(arabicFont.expired()) << "nobody uses it any more";
}

TEST_F(LabelTest, StaysAsMadeWithoutTexts) {
    const LogLines log;
    // The label falls back on the text it was made with, and the missing manager is logged as an
    // error without an exception.
    auto& label = MakeLabel(R"({"LocalisedKey": "Button[Play]", "Text": "Made"})");
    engine.RunFrame(0);
    EXPECT_EQ(label.Text(), "Made");
    EXPECT_THAT(log.errors, ElementsAre("No localisation manager set"));
    label.SetLocalisedKey("");
    label.Localise();
    EXPECT_EQ(log.errors.back(), "Attempted to Localise component with no key");
}

TEST_F(LabelTest, ALanguageWithoutAFontOfItsOwnTakesTheCommonOne) {
    LocalisedTextFontGroupLibrary library;
    for (const char* key : {"Plain", "Fancy"}) {
        const auto group = std::make_shared<LocalisedTextFontGroup>();
        group->fontKey = key;
        group->referenceFont.AssetPath = "Fonts/Main";
        // The comparison needs a std::string, since two plain pointers would be compared by
        // address. Only "Fancy" gets a font for Arabic, so "Plain" in Arabic and "Fancy" in
        // Japanese both fall back on the reference font. An unknown group gives null.
        if (key == std::string("Fancy")) group->fontOverrides = {{"ar", "Fonts/MainArabic"}};
        library.fontGroups.Add(group);
    }
    LocalisedTextFontManager manager(library, std::make_unique<ResourcesCachingFontProvider>(engine.GetAssets()));
    EXPECT_EQ(manager.TryGetFont("ar", "Fancy")->Name(), "MainArabic");
    EXPECT_EQ(manager.TryGetFont("ar", "Plain")->Name(), "Main");
    EXPECT_EQ(manager.TryGetFont("ja", "Fancy")->Name(), "Main");
    EXPECT_EQ(manager.TryGetFont("ar", "Unknown"), nullptr);
}

}  // namespace
}  // namespace foundation
