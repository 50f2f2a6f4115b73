#include "services/dlc/download_fixture.h"
#include "services/events/content/event_catalogs.h"

namespace events {
namespace {

class EventAssets : public DownloadFixture {
protected:
    void Begin() {
        Start();
        assets.emplace(client->downloads);
    }
    void BeginDownloads() {
        Await(client->downloads.Initialise(dlc::ManifestProviderStartupPolicy::LocalOverRemote,
                                           dlc::ManifestProviderReloadPolicy::NextSession, dlc::DLCPlatform::Android,
                                           dlc::DLCLanguage::English, dlc::DLCQualityLevel::High, "1"));
    }
    void Refresh() {
        Await(client->content.SwitchUser());
        client->content.UpdateData();
    }
    // As the event service asks, again and again.
    bool IsReady() {
        const EventCatalog& catalog = client->content.GetEventCatalog();
        assets->Update(catalog);
        return assets->AllAssetsInstalledForEvent(catalog.begin()->first);
    }

    std::optional<AssetsManager> assets;
};

TEST_F(EventAssets, AnEventWaitsOnlyForTheFilesThatItStillHas) {
    server.Content().Put("events/Race/Banner.txt", "banner");
    server.Content().Put("events/Race/Music.txt", "music");
    server.AddFault({.path = "/files/", .times = -1, .delivery = {.delaySeconds = 30}});
    OfferEvent("Race", R"(, "assets": {"banner": "Banner.txt", "music": "Music.txt"})");
    Begin();
    BeginDownloads();
    Refresh();
    Wait(1);
    ASSERT_FALSE(IsReady());

    OfferEvent("Race", R"(, "assets": {"banner": "Banner.txt"})");
    Refresh();
    Wait(1);
    EXPECT_FALSE(IsReady()) << "the banner is on its way";
    server.ClearFaults();
    EXPECT_TRUE(Until([&] { return IsReady(); }));
}

TEST_F(EventAssets, FilesThatAreListedBeforeTheDownloadsBeginAreFetchedNevertheless) {
    server.Content().Put("events/Race/Banner.txt", "banner");
    OfferEvent("Race", R"(, "assets": {"banner": "Banner.txt"})");
    Begin();
    Refresh();
    ASSERT_FALSE(IsReady());
    BeginDownloads();
    const std::string event = client->content.GetEventCatalog().begin()->first;
    EXPECT_TRUE(Until([&] { return assets->AllAssetsInstalledForEvent(event); }));
}

// They wait for the end of a level, and a phone that runs out of room may clear them away before it.
TEST_F(EventAssets, AFileThatIsLostBeforeItsInstallationIsFetchedAnew) {
    server.Content().Put("events/Race/Banner.txt", "banner");
    OfferEvent("Race", R"(, "assets": {"banner": "Banner.txt"})");
    Begin();
    BeginDownloads();
    client->downloads.AllowNewInstalls = false;
    Refresh();
    ASSERT_FALSE(IsReady());
    ASSERT_TRUE(Until([&] { return client->downloads.HasPendingFileInstallations(); }));
    const std::string event = client->content.GetEventCatalog().begin()->first;
    ASSERT_TRUE(std::filesystem::remove(assets->GetAssetPath(event, "banner")));
    client->downloads.AllowNewInstalls = true;
    EXPECT_TRUE(Until([&] { return IsReady(); }));
}

}  // namespace
}  // namespace events
