#include <filesystem>
#include <gtest/gtest.h>

#include "app/bootstrap/data_deletion/device_wipe.h"
#include "app/bootstrap/game_client_quality_resolver.h"
#include "engine/app/preferences.h"
#include "engine/platform/files.h"
#include "log_lines.h"
#include "rules/config/version_number.h"
#include "test_engine.h"

namespace bootstrap {
namespace {

TEST(DeviceWipe, KeepsTheFolderAndWhatLinksPointTo) {
    const TempFolder home;
    const std::string game = home.Path() + "/game";
    std::filesystem::create_directories(game + "/a/b");
    engine::WriteFile(game + "/a/b/save", "level 7");
    engine::WriteFile(home.Path() + "/letter", "not the game's");
    std::filesystem::create_directory_symlink(home.Path(), game + "/a/link");

    EXPECT_TRUE(DeleteDirectory(game));
    EXPECT_TRUE(std::filesystem::is_empty(game));
    EXPECT_TRUE(std::filesystem::exists(home.Path() + "/letter"));
    EXPECT_TRUE(DeleteDirectory(home.Path() + "/missing"));
    EXPECT_FALSE(DeleteDirectory(home.Path() + "/letter")) << "what can't be listed isn't reported as gone";
}

TEST(ClientQuality, GoesByTheFirstEntryThatFitsUnlessOneIsChosen) {
    using enum content::ContentQuality;
    const TempFolder folder;
    engine::Engine engine({.dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true});
    const LogLines log;
    struct Case {
        int memory, graphicsMemory;
        const char* chosen;
        content::ContentQuality quality;
    };
    for (const Case& c :
         {Case{1024, 8192, "", Low}, {4096, 8192, "", High}, {4096, 0, "", Medium}, {4096, 8192, "Low", Low}, {1024, 0, "Best", Low}}) {
        framework::PrerequisitePackage facts;
        facts.Set("DeviceMemorySize", c.memory);
        facts.Set("GraphicsMemorySize", c.graphicsMemory);
        engine.GetPreferences().Set("ContentQualityOverride", c.chosen);
        GameClientQualityResolver resolver(engine.GetAssets(), engine.GetPreferences(), facts);
        resolver.InitForPlatform(content::ContentPlatform::Android);
        EXPECT_EQ(resolver.GetClientQuality(), c.quality) << c.memory << " " << c.graphicsMemory << " " << c.chosen;
    }
}

TEST(VersionNumber, NeedsTwoNumbersAndComparesThree) {
    using config::VersionNumber;
    for (const auto& [text, shown, isValid] : std::vector<std::tuple<const char*, const char*, bool>>{{"2.5", "2.5.0", true},
                                                                                                      {"1.4.2.9", "1.4.2", true},
                                                                                                      {"1.4.x", "1.4.0", true},
                                                                                                      {"2", "2.0.0", false},
                                                                                                      {"x.1", "0.0.0", false}}) {
        EXPECT_EQ(VersionNumber(text).ToString(), shown);
        EXPECT_EQ(VersionNumber(text).Valid, isValid) << text;
    }
    EXPECT_LT(VersionNumber("1.9.9"), VersionNumber("1.10"));
    EXPECT_EQ(VersionNumber("1.4"), VersionNumber("1.4.0"));
}

}  // namespace
}  // namespace bootstrap
