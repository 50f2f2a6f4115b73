#include <gmock/gmock.h>

#include "engine/base/text.h"
#include "kit/content/packs/pack_utils.h"
#include "kit/content/variants/client_permutation_set_manager.h"
#include "kit/content/variants/request_utils.h"
#include "log_lines.h"

namespace content {
namespace {

using testing::ElementsAre;

DesignationList Designations(std::string_view name) {
    DesignationList list;
    for (const std::string& part : engine::Split(name, '_')) list.AddDesignation(part, part);
    return list;
}

PermutationSet Client() {
    PermutationSet set;
    set.Platform().SetName("NATIVE");
    set.Quality().SetName("ME");
    set.Locale().SetName("EN");
    return set;
}

TEST(Designations, MatchWithWildcardsAndNumbers) {
    struct Case {
        const char *a, *b;
        bool fits;
    };
    const Case cases[] = {
        {"CORE_UI", "CORE_UI", true},      {"CORE_UI", "CORE", false},          {"CORE_UI", "UI_CORE", false},
        {"CORE_*", "CORE_UI", true},       {"CORE_*", "CORE", false},           {"CORE_**", "CORE_UI_MAP", true},
        {"CORE_**", "CORE_UI", true},      {"CORE_**", "CORE", false},          {"CORE_**", "EVENTS_**", false},
        {"CORE_**", "CORE_X_**", true},    {"LEVEL12", "LEVEL#10TO20", true},   {"LEVEL12", "LEVEL#12", true},
        {"LEVEL25", "LEVEL#10-20", false}, {"LEVEL", "LEVEL#1-5", false},       {"LEVEL12_A", "LEVEL#10TO20_B", true},
        {"LEVEL#1-5", "LEVEL#1-5", true},  {"LEVEL#1-5", "LEVEL#3-8", false},   {"*", "LEVEL#1-5", false},
        {"LEVEL1-5", "LEVEL#4-8", true},   {"LEVELSTORE", "LEVEL#1TO5", false}, {"A", "A#", false},
    };
    LogLines log;
    for (const auto& [a, b, fits] : cases) {
        EXPECT_EQ(Designations(a).CompatibleWith(Designations(b)), fits) << a << " " << b;
        EXPECT_EQ(Designations(b).CompatibleWith(Designations(a)), fits) << b << " " << a;
    }
    EXPECT_THAT(log.errors, ElementsAre());
}

TEST(Designations, ComeFromFolderNames) {
    struct Case {
        const char *folder, *designation, *solid;
        ContentFolderType type;
    };
    const Case cases[] = {
        {"_Core", "CORE", "Core", ContentFolderType::SolidDesignation},
        {"_Core_", "CORE", "Core", ContentFolderType::GhostDesignation},
        {"_Core_Menus_Top", "CORE", "Menus_Top", ContentFolderType::SolidDesignation},
        {"Core", nullptr, nullptr, ContentFolderType::Normal},
        {"__Core", nullptr, nullptr, ContentFolderType::FormatError},
    };
    LogLines log;
    for (const Case& each : cases) {
        ContentFolderType type;
        const auto designation = Designation::TryParseDesignationFromFolderName(each.folder, type);
        EXPECT_EQ(type, each.type) << each.folder;
        ASSERT_EQ(designation.has_value(), each.designation != nullptr) << each.folder;
        if (!designation) continue;
        EXPECT_EQ(designation->DesignationName, each.designation);
        EXPECT_EQ(designation->SolidName, each.solid);
    }
}

TEST(PackNames, SayWhomAPackIsFor) {
    struct Case {
        const char* name;
        bool isName, fits;
    };
    const Case cases[] = {
        {"V1_ALL_ANY_UNI_X", true, true},
        {"v1_android_me_en_core_ui", true, true},
        {"V1_NATIVE_ME_EN_CORE", true, true},
        {"V1_ANDROID_HI_EN_X", true, false},
        {"V1_IOS_ME_EN_X", true, false},
        {"V01_ALL_ANY_UNI_X", true, false},
        {"V2_ALL_ANY_UNI_X", false, false},
        {"V0_ALL_ANY_UNI_X", false, false},
        {"VX_ALL_ANY_UNI_X", false, false},
        {"V1_ANDROID_HI_EN", false, false},
        {"board", false, false},
        {"V1_*_ANY_UNI_X", false, false},
        {"V1_ALL_ANY_UNI_../X", false, false},
        {"", false, false},
        {"V1_ALL_ANY_UNI_A\\B", false, false},
    };
    for (const auto& [name, isName, fits] : cases) {
        const auto parts = PackUtils::GetPermutationsAndDesignationsFromPackName(name);
        EXPECT_EQ(parts.has_value(), isName) << name;
        if (parts) EXPECT_EQ(Client().CompatibleWith(parts->Permutations), fits) << name;
    }
}

TEST(PackNames, AllThatAClientCanUse) {
    EXPECT_THAT(PackUtils::GetAllCompatiblePackPrefixes(Client()),
                ElementsAre("V1_ANDROID_ME_EN", "V1_ALL_ME_EN", "V1_ANDROID_ANY_EN", "V1_ALL_ANY_EN", "V1_ANDROID_ME_UNI", "V1_ALL_ME_UNI",
                            "V1_ANDROID_ANY_UNI", "V1_ALL_ANY_UNI"));
}

TEST(PackNames, FoldersOfAVariant) {
    for (const char* name : {"P_ANDROID", "Q_ANY", "L_FR-CA"}) EXPECT_TRUE(PermutationSet::TryParsePermutationFromFolderName(name)) << name;
    for (const char* name : {"P_NATIVE", "q_HI", "P_ANDROID_X", "PANDROID"}) {
        EXPECT_FALSE(PermutationSet::TryParsePermutationFromFolderName(name)) << name;
    }
}

TEST(Requests, NameDesignationsOrFullPacks) {
    LogLines log;
    const auto local = RequestUtils::ParseContentRequest("core_ui?");
    EXPECT_TRUE(local->IsSpeculative);
    EXPECT_EQ(local->Designations.FullName(), "CORE_UI");
    const auto full = RequestUtils::ParseContentRequest("@V1_ANDROID_*_EN_CORE");
    EXPECT_FALSE(full->IsSpeculative);
    EXPECT_TRUE(full->Permutations.CompatibleWith(Client()));
    EXPECT_EQ(full->Designations.FullName(), "CORE");
    EXPECT_THROW(RequestUtils::ParseContentRequest("@V1_TOASTER_ANY_UNI_CORE"), engine::Error);
}

TEST(Requests, TemplateLinesAreWrittenOut) {
    EXPECT_THAT(RequestUtils::GetAllTokenPermutations("LEVEL_{N},CORE", {{"N", {"1", "2"}}}),
                ElementsAre("LEVEL_1", "CORE", "LEVEL_2", "CORE"));
    EXPECT_THAT(RequestUtils::GetAllTokenPermutations("{A}{B}", {{"A", {"1", "2"}}, {"B", {"x", "y"}}}),
                ElementsAre("1x", "2x", "1y", "2y"));
    EXPECT_THAT(RequestUtils::GetAllTokenPermutations("A,B", {{"N", {"1"}}}), ElementsAre("A", "B"));
    EXPECT_THAT(RequestUtils::GetAllTokenPermutations("LEVEL_{N}", {{"N", {}}}), ElementsAre());
}

}  // namespace
}  // namespace content
