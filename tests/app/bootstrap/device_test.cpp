#include <filesystem>
#include <gtest/gtest.h>

#include "app/bootstrap/data_deletion/device_wipe.h"
#include "app/bootstrap/game_client_quality_resolver.h"
#include "app/bootstrap/remote_settings_data_models.h"
#include "engine/app/preferences.h"
#include "engine/platform/files.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/json.h"
#include "log_lines.h"
#include "rules/config/version_number.h"
#include "rules/inventory/play_on_settings.h"
#include "rules/shop/sales_settings_model.h"
#include "rules/shop/shop_settings_model.h"
#include "services/adverts/ad_placement.h"
#include "services/settings/remote_settings_service.h"
#include "stand_ins/server/content_files.h"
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

// The service skips what it can't read and what it doesn't know, so a slip in the file would go unnoticed.
TEST(BuiltInSettings, AreReadToTheLastMember) {
    const TempFolder folder;
    engine::Engine engine({.dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true});
    const engine::Value file = engine::ParseJson(*engine.GetAssets().ReadText("Settings/GameSettings"));
    for (const settings::DataModelClass& modelClass : RemoteSettingsDataModels::DataModels()) {
        const engine::Value* json = file.Find("DataModels")->Find(modelClass.name);
        ASSERT_TRUE(json) << modelClass.name;
        const auto model = modelClass.create();
        EXPECT_NO_THROW(foundation::Json::Populate(*json, *model, {.failOnUnknownMembers = true})) << modelClass.name;
        EXPECT_TRUE(model->IsValid()) << modelClass.name;
    }
}

// A build for another store would sell and show nothing, and nobody would hear why.
TEST(BuiltInSettings, NameWhatIsSoldAndShownAsEveryStoreKnowsIt) {
    using enum foundation::StoreVendor;
    const TempFolder folder;
    engine::Engine engine({.dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true});
    settings::RemoteSettingsService settings({}, RemoteSettingsDataModels::DataModels(),
                                             foundation::EngineResourceLoader(engine.GetAssets()), "Settings/GameSettings");
    engine::List<shop::ShopItemPtr> items = settings.GetDataModelCopy<shop::ShopSettingsModel>()->GetAllShopItems();
    const auto sales = settings.GetDataModelCopy<shop::SalesSettingsModel>();
    for (const shop::SaleBundle* sale : sales->GetAllSaleBundles()) items.Add(std::make_shared<shop::SaleBundle>(*sale));
    const auto playOn = engine.GetAssets().Load<inventory::PlayOnServiceSettingsSO>("Settings/PlayOn");
    for (const inventory::PlayOnItem& item : playOn->PlayOnItems) items.Add(std::make_shared<inventory::PlayOnBundle>(item.PlayOnBundle));
    const engine::Value catalogue =
        engine::ParseJson(*engine::ReadFile(stand_ins::ContentFiles::ProjectFolder() + "/store/catalogue.json"));
    for (const shop::ShopItemPtr& item : items) {
        for (const auto vendor : {Apple, GooglePlay, Amazon, BrowserZENDRY})
            EXPECT_TRUE(catalogue.Find("prices")->Find(item->ProductID(vendor))) << item->packID << " at " << engine::EnumName(vendor);
    }
    const auto adverts = settings.GetDataModelCopy<adverts::AdServiceSettingsDataModel>();
    for (const auto& [id, placement] : adverts->data.placements) {
        for (const auto vendor : {Apple, GooglePlay, Amazon})
            EXPECT_NE(adverts::TypedAdPlacement::For(placement, vendor).adId, "") << id << " at " << engine::EnumName(vendor);
    }
}

}  // namespace
}  // namespace bootstrap
