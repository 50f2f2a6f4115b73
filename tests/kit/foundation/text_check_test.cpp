#include "kit/foundation/texts/text_check.h"

#include <gmock/gmock.h>

#include "test_files.h"

namespace foundation {
namespace {

using testing::HasSubstr;

TEST(CheckTexts, TheGameHasItsWordsInEveryLanguage) {
    EXPECT_THAT(CheckTexts(engine::FolderSource("assets"), engine::FolderSource("src")), testing::IsEmpty());
}

TEST(CheckTexts, TellsWhatALanguageLacks) {
    const TestFiles assets({
        {"Database/mtf_en.json", R"({"Button[Play]": "Play", "Info[Moves]": "{0} moves", "Info[Own]": "Mine"})"},
        {"Database/mtf_ar.json", R"({"Button[Play]": "العب", "Info[Moves]": "حركات", "Info[Template]": "نص"})"},
        {"Popup.json", R"({"LocalisedKey": "Info[Template]"})"},
    });
    const TestFiles program({{"popup.cpp", "Show(\"Info[Code]\");  // not \"Info[Comment]\""}});
    EXPECT_THAT(CheckTexts(assets, program),
                testing::UnorderedElementsAre(AllOf(HasSubstr("mtf_ar.json"), HasSubstr("Info[Own]")),
                                              AllOf(HasSubstr("mtf_ar.json"), HasSubstr("Info[Moves]"), HasSubstr("placeholders")),
                                              AllOf(HasSubstr("mtf_en.json"), HasSubstr("Info[Template]")),
                                              AllOf(HasSubstr("mtf_en.json"), HasSubstr("Info[Code]"), HasSubstr("popup.cpp")),
                                              AllOf(HasSubstr("mtf_ar.json"), HasSubstr("Info[Code]"))));
}

TEST(CheckTexts, KnowsLanguagesWithARegionAndCategoriesOfTwoWords) {
    const TestFiles assets({{"Database/mtf_en.json", R"({"Local Notif[Lives]": "Lives are back"})"},
                            {"Database/mtf_pt_BR.json", "{}"},
                            {"Database/mtf_es-419.json", "{}"}});
    const TestFiles program({{"notice.cpp", "Send(\"Local Notif[Prize]\");"}});
    EXPECT_THAT(CheckTexts(assets, program), testing::IsSupersetOf({AllOf(HasSubstr("mtf_pt_BR.json lacks"), HasSubstr("Notif[Lives]")),
                                                                    AllOf(HasSubstr("mtf_es-419.json lacks"), HasSubstr("Notif[Lives]")),
                                                                    AllOf(HasSubstr("mtf_en.json lacks"), HasSubstr("Notif[Prize]"))}));
}

}  // namespace
}  // namespace foundation
