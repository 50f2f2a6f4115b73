#include <cstring>
#include <fmt/core.h>

#include "kit/content/content_fixture.h"
#include "kit/foundation/files/digest.h"
#include "services/dlc/download_fixture.h"
#include "services/dlc/file_loader.h"
#include "services/dlc/manifests/content_manifests.h"
#include "stand_ins/server/hosts.h"

namespace dlc {
namespace {

using State = DLCFile::FSMState;
using Problem = DLCFile::ErrorType;
using stand_ins::Trouble;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

class Downloads : public DownloadFixture, public engine::Living {
protected:
    DLCService& Service() { return client->downloads; }

    void Begin(bool useChecksums = false, ManifestProviderStartupPolicy startup = ManifestProviderStartupPolicy::LocalOverRemote,
               ManifestProviderReloadPolicy reload = ManifestProviderReloadPolicy::NextSession) {
        Start(useChecksums);
        Service().OnDLCFileStateChange.Add(this, &Downloads::OnStateChanged);
        Await(Service().Initialise(startup, reload, DLCPlatform::Android, DLCLanguage::English, DLCQualityLevel::High, "1"));
        Until([&] { return Service().GetAllDLCFileIdsForState(State::Initialise).empty(); });
    }
    void FetchCatalog() {
        Await(client->content.SwitchUser());
        client->content.UpdateData();
    }

    // Puts a file onto the server and returns its id.
    std::string Offer(const std::string& name, const std::string& bytes) {
        server.Content().Put("dlc/1/" + name, bytes);
        return server.Content().Publish("dlc/1/" + name).link;
    }
    std::string OfferArchive(const std::string& name, const std::vector<std::pair<std::string, std::string>>& files) {
        WriteZip(serverFolder.Path() + "/made.zip", files);
        return Offer(name, *engine::ReadFile(serverFolder.Path() + "/made.zip"));
    }

    bool Reaches(const std::string& id, State state) {
        return Until([&] { return Service().GetDLCFileState(id) == state; });
    }
    State Download(const std::string& id) {
        Service().SetDLCFileDownloadPriority(id, 1);
        Until([&] { return Service().GetDLCFileState(id) == State::Installed || Service().GetDLCFileState(id) == State::CriticalError; });
        return Service().GetDLCFileState(id);
    }
    std::string Read(const std::string& id, const std::string& inside = {}) {
        return engine::ReadFile(Service().GetDLCFileInstallationPath(id) + inside).value_or("(missing)");
    }
    // The names in a folder of the phone, without the manifest.
    std::vector<std::string> Stored(const std::string& folder = "DLC") {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::directory_iterator(phone.Path() + "/" + folder)) {
            if (entry.path().string().find("Manifest.json") == std::string::npos) names.push_back(entry.path().filename());
        }
        return names;
    }
    void BringAlong(const std::string& path, const std::string& bytes) {
        foundation::UnencryptedFileSystem(resources.Path()).SaveFile(path, bytes);
    }
    int Fetches() { return server.CountCalls("GET", "/files/"); }

    void OnStateChanged(const std::string& id, State state, ManifestType) {
        if (state == State::Downloading) started.push_back(id);
        if (state == uninstallAt) Service().RequestDLCFileUninstall(id);
    }

    std::vector<std::string> started;
    State uninstallAt = State::None;
};

TEST_F(Downloads, FetchesWhatIsWantedMostUrgentFirstAndOnlyOnce) {
    const std::string low = Offer("Low.txt", "low"), high = OfferArchive("High.zip", {{"a/b.txt", "high"}}),
                      never = Offer("Never.txt", "x");
    Begin(true);
    Service().AllowNewInstalls = false;
    Service().SetDLCFileDownloadPriority(low, 0.2f);
    Service().SetDLCFileDownloadPriority(high, 7);
    Service().SetDLCFileDownloadPriority(never, -0.2f);
    Wait(2);
    EXPECT_THAT(started, ElementsAre(high, low));
    EXPECT_TRUE(Service().HasPendingFileInstallations());
    Service().AllowNewInstalls = true;
    ASSERT_TRUE(Reaches(low, State::Installed) && Reaches(high, State::Installed));

    network.SetOnline(false);
    Begin(true);
    EXPECT_EQ(Service().GameContentManifestSource(), ManifestSource::RemoteCached);
    EXPECT_THAT(Service().GetAllDLCFileIdsForState(State::Installed), ElementsAre(high, low));
    EXPECT_EQ(Service().GetDownloadSizeOfDLCFilesForState(State::ReadyToDownload), 1);
    EXPECT_EQ(Read(low) + Read(high, "/a/b.txt"), "lowhigh");
    EXPECT_EQ(Stored().size(), 2);
    EXPECT_EQ(Fetches(), 2);
    EXPECT_THAT(log.errors, IsEmpty());
}

TEST_F(Downloads, ABadServerCostsThreeAttemptsAndTheNextTryHeals) {
    const std::string id = Offer("File.txt", "all of it");
    Begin();
    const stand_ins::Fault faults[] = {{.status = 500},
                                       {.delivery = {.trouble = Trouble::Stall}},
                                       {.delivery = {.trouble = Trouble::BreakOff}},
                                       {.delivery = {.trouble = Trouble::Silence}},
                                       {.change = [](stand_ins::Answer& answer) { answer.file = answer.body = ""; }}};
    for (stand_ins::Fault fault : faults) {
        fault.path = "/files/";
        fault.times = -1;
        server.AddFault(fault);
        const int before = Fetches();
        ASSERT_EQ(Download(id), State::CriticalError);
        EXPECT_EQ(Service().GetDLCFileError(id), Problem::DownloadFailure);
        EXPECT_EQ(Fetches() - before, 3);
        EXPECT_THAT(Stored(), IsEmpty());
        server.ClearFaults();
        Service().ResetDLCFileErrorState(id);
        ASSERT_TRUE(Reaches(id, State::ReadyToDownload));
    }
    EXPECT_EQ(Download(id), State::Installed);
    EXPECT_EQ(Read(id), "all of it");
}

TEST_F(Downloads, ADownloadThatTheBatteryCutOffComesAnewAlsoWithoutAChecksum) {
    const std::string id = Offer("Picture.png", "all of it");
    Begin();
    ASSERT_EQ(Download(id), State::Installed);
    std::filesystem::resize_file(Service().GetDLCFileInstallationPath(id), 0);
    Begin();
    EXPECT_EQ(Download(id), State::Installed);
    EXPECT_EQ(Read(id), "all of it");
}

TEST_F(Downloads, ADownloadThatFailedIsTriedAgainSoonThoughThePhonesClockIsPutBack) {
    const std::string id = Offer("File.txt", "all of it");
    Begin();
    server.AddFault({.path = "/files/", .status = 500});
    Service().SetDLCFileDownloadPriority(id, 1);
    ASSERT_TRUE(Until([&] { return Fetches() == 1 && Service().GetDLCFileState(id) == State::ReadyToDownload; }));
    // Sets the wall clock back; the clock of the time since the phone's start can't go back.
    clock.Sleep(engine::TimeSpan::Days(-1));
    Wait(130);
    EXPECT_EQ(Service().GetDLCFileState(id), State::Installed);
}

TEST_F(Downloads, ASlowDownloadOutlastsTheTimeOutAndANewCatalog) {
    server.Content().Put("packages/Music/song.txt", std::string(2000, 'x'));
    Begin();
    FetchCatalog();
    const std::string id = Service().GetAllDLCFileIdsForManifestType(ManifestType::OTAContent).at(0);
    server.AddFault({.path = "/files/", .delivery = {.bytesPerSecond = 100}});
    Service().SetDLCFileDownloadPriority(id, 1);
    Wait(10);
    EXPECT_THAT(Service().TryGetDownloadProgressForFile(id).value_or(0), testing::AllOf(testing::Gt(0.2f), testing::Lt(0.8f)));
    FetchCatalog();
    EXPECT_EQ(Download(id), State::Installed);
    EXPECT_EQ(Fetches(), 1);
}

TEST_F(Downloads, ADownloadThatWaitsForTheServerOutlastsThePlayersAbsence) {
    const std::string id = Offer("File.txt", "all of it");
    Begin();
    server.AddFault({.path = "/files/", .delivery = {.delaySeconds = 2}});
    Service().SetDLCFileDownloadPriority(id, 1);
    Wait(1);
    clock.Advance(engine::TimeSpan::Seconds(20));
    EXPECT_TRUE(Reaches(id, State::Installed));
    EXPECT_EQ(Fetches(), 1);
}

TEST_F(Downloads, AHostileOrBrokenArchiveTouchesNothingElse) {
    const std::string hostile = OfferArchive("Hostile.zip", {{"../../up.txt", "x"},
                                                             {"..\\side.txt", "x"},
                                                             {phone.Path() + "/root.txt", "x"},
                                                             {"./zip_manifest.data", "{}"},
                                                             {"good.txt", "good"}});
    const std::string broken = Offer("Broken.zip", "no archive");
    Begin();
    EXPECT_EQ(Download(broken), State::CriticalError);
    EXPECT_EQ(Service().GetDLCFileError(broken), Problem::InstallationFailure);
    EXPECT_EQ(Download(hostile), State::Installed);

    EXPECT_EQ(Read(hostile, "/zip_manifest.data"), R"({"files":[{"filePath":"good.txt","sha512Checksum":"dummy-checksum"}]})");
    EXPECT_TRUE(Until([&] { return Stored().size() == 1; }));
    for (const char* name : {"/up.txt", "/root.txt"}) EXPECT_FALSE(std::filesystem::exists(phone.Path() + name)) << name;
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Encountered problems when unzipping")));
}

TEST_F(Downloads, AnArchiveCannotFillTheDevice) {
    const auto stating = [&](const std::string& name, std::uint32_t size) {
        WriteZip(serverFolder.Path() + "/made.zip", {{"a.txt", std::string(200'000, 'a')}});
        std::string bytes = *engine::ReadFile(serverFolder.Path() + "/made.zip");
        // A zip archive states the unpacked size twice: before the entry and in its directory.
        for (const std::size_t place : {std::size_t{22}, bytes.rfind("PK\1\2") + 24}) std::memcpy(&bytes.at(place), &size, sizeof size);
        return Offer(name, bytes);
    };
    const std::string huge = stating("Huge.zip", 2'000'000'000), liar = stating("Liar.zip", 10);
    Begin();
    EXPECT_EQ(Download(huge), State::CriticalError);
    EXPECT_EQ(Download(liar), State::CriticalError);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("too large to be unpacked"), HasSubstr("larger than it says")));
    EXPECT_TRUE(Until([&] { return Stored().empty(); }));
}

TEST(DownloadNames, OnlyHarmlessOnesAreKept) {
    using Type = DLCFile::Type;
    const std::tuple<std::string, Type, bool> cases[] = {
        {"level_3.bundle", Type::Asset, true},
        {"größe-2.zip", Type::Zip, true},
        {"a.png?v=2", Type::Asset, false},
        {"a.zip?v=2", Type::Zip, false},
        {"", Type::Asset, false},
        {"..", Type::Asset, false},
        {"...zip", Type::Zip, false},
        {".zip", Type::Zip, false},
        {"archive", Type::Zip, false},
        {"a.zip.temp", Type::Asset, false},
        {"OTAContentManifest.json", Type::Asset, false},
        {"GameContentManifest.json.zip", Type::Zip, false},
        {std::string(300, 'a'), Type::Asset, false},
    };
    for (const auto& [name, type, isKept] : cases) {
        const std::string url = "https://host.invalid/x/" + name;
        const std::string hashed = foundation::HexText(foundation::Md5::Of(url)) + (type == Type::Zip ? ".zip" : "");
        EXPECT_EQ(FileLoader::GetDestinationFilepath("/data/DLC", url, type), "/data/DLC/" + (isKept ? name : hashed));
    }
}

TEST_F(Downloads, WhatAKilledRunOrATampererLeftIsHealed) {
    const std::string id = OfferArchive("Pack.zip", {{"a.txt", "whole"}});
    const auto heals = [&](Problem expected) {
        Begin(true);
        EXPECT_EQ(Service().GetDLCFileError(id), expected);
        Service().ResetDLCFileErrorState(id);
        Until([&] { return Service().GetDLCFileState(id) != State::Initialise; });
        EXPECT_EQ(Download(id), State::Installed);
        EXPECT_EQ(Read(id, "/a.txt"), "whole");
        EXPECT_EQ(Stored().size(), 1);
    };
    Begin();
    const std::string folder = Service().GetDLCFileInstallationPath(id);
    engine::WriteFile(folder + ".zip.temp", "half");
    heals(Problem::None);
    engine::WriteFile(folder + "/zip_manifest.data", R"({"files": [)");
    heals(Problem::None);
    std::filesystem::remove(folder + "/zip_manifest.data");
    // This system file has fewer bytes than its size says, so reading it fails as on a damaged device.
    std::filesystem::create_symlink("/sys/devices/system/cpu/online", folder + "/zip_manifest.data");
    heals(Problem::None);
    engine::WriteFile(folder + "/a.txt", "other");
    heals(Problem::VerificationFailure);
    std::filesystem::remove(folder + "/a.txt");
    heals(Problem::MissingFiles);
    engine::WriteFile(phone.Path() + "/DLC/GameContentManifest.json", "{");
    heals(Problem::None);
}

TEST_F(Downloads, WithChecksumsAForgedFileIsDeleted) {
    const std::string id = Offer("File.txt", "true");
    Begin(true);
    server.AddFault({.path = "/files/", .status = 200, .body = "fake"});
    EXPECT_EQ(Download(id), State::CriticalError);
    EXPECT_EQ(Service().GetDLCFileError(id), Problem::VerificationFailure);
    EXPECT_TRUE(Until([&] { return Stored().empty(); }));
}

TEST_F(Downloads, ABuiltInCopyTakesThePlaceOfADownloadAlsoAfterAnUninstall) {
    const std::string id = Offer("File.txt", "from afar");
    BringAlong("PrePackedContent/" + std::filesystem::path(id).stem().string() + ".bytes", "built in");
    Begin();
    EXPECT_EQ(Read(id), "built in");
    engine::WriteFile(Service().GetDLCFileInstallationPath(id), "spoilt");
    Service().RequestDLCFileUninstall(id);
    EXPECT_TRUE(Reaches(id, State::Installed));
    EXPECT_EQ(Read(id), "built in");
    EXPECT_EQ(Fetches(), 0);
}

TEST_F(Downloads, ABuiltInCopyThatBreaksOffDoesNotPassForInstalled) {
    const std::string id = Offer("File.txt", "from afar");
    BringAlong("PrePackedContent/" + std::filesystem::path(id).stem().string() + ".bytes", "built in");
    Begin();
    const std::string place = Service().GetDLCFileInstallationPath(id);
    std::filesystem::create_symlink("/dev/full", place + ".temp");
    Service().RequestDLCFileUninstall(id);
    ASSERT_TRUE(Reaches(id, State::CriticalError));
    EXPECT_FALSE(std::filesystem::exists(place));

    std::filesystem::remove(place + ".temp");
    engine::WriteFile(place + ".temp", "bui");
    Begin();
    EXPECT_EQ(Read(id), "built in");
    EXPECT_EQ(Stored().size(), 1);
}

TEST_F(Downloads, AListenerMayUninstallAtAnyStep) {
    const std::string id = OfferArchive("Pack.zip", {{"a.txt", "a"}});
    Begin();
    for (const State step : {State::Downloading, State::ReadyToInstall, State::Installing, State::Installed}) {
        uninstallAt = step;
        Service().SetDLCFileDownloadPriority(id, 1);
        ASSERT_TRUE(Until([&] { return Service().GetDLCFileDownloadPriority(id) == 0; }) && Reaches(id, State::ReadyToDownload));
        EXPECT_THAT(Stored(), IsEmpty()) << engine::EnumName(step);
    }
    uninstallAt = State::None;
    EXPECT_EQ(Download(id), State::Installed);
    EXPECT_THAT(log.errors, IsEmpty());
}

TEST_F(Downloads, ANewManifestWaitsUntilItIsProcessedAndThenForTheNextStart) {
    const std::string old = OfferArchive("Pack.zip", {{"a.txt", "old"}});
    Begin();
    Download(old);
    const std::string fresh = OfferArchive("Pack.zip", {{"a.txt", "fresh"}});
    server.SetSwitch("all-files-processed", false);
    Wait(601);
    EXPECT_THAT(Service().LastGameContentManifestRemoteRefreshResult().ErrorMessage, StartsWith("The server has not finished"));
    server.SetSwitch("all-files-processed", true);
    Wait(601);
    EXPECT_FALSE(Service().LastGameContentManifestRemoteRefreshResult().WasError);
    EXPECT_THAT(Service().GetAllDLCFileIds(), ElementsAre(old));

    network.SetOnline(false);
    Begin();
    EXPECT_THAT(Service().GetAllDLCFileIds(), ElementsAre(fresh));
    EXPECT_THAT(Stored(), IsEmpty());
}

TEST_F(Downloads, TheOtherPoliciesWaitForTheBackendAndReloadAtOnce) {
    BringAlong("GameContentManifest/GameContentManifest.json", R"({"version_name": "0"})");
    const std::string old = Offer("File.txt", "old");
    network.SetOnline(false);
    Begin(false, ManifestProviderStartupPolicy::RemoteOverLocal);
    EXPECT_EQ(Service().GameContentManifestSource(), ManifestSource::Embedded);
    network.SetOnline(true);
    Begin(false, ManifestProviderStartupPolicy::RemoteOverLocal, ManifestProviderReloadPolicy::Immediately);
    EXPECT_EQ(Download(old), State::Installed);

    const std::string fresh = Offer("File.txt", "fresh");
    EXPECT_TRUE(Until([&] { return Service().GetAllDLCFileIds() == std::vector{fresh}; }));
    EXPECT_THAT(Stored(), IsEmpty());

    BringAlong("GameContentManifest/GameContentManifest.json", R"({"version_name": "MOCK.MANIFEST.VERSION"})");
    const int asked = server.CountCalls("GET", "/dlc/");
    Begin(false, ManifestProviderStartupPolicy::RemoteOverLocal);
    EXPECT_EQ(Service().GameContentManifestSource(), ManifestSource::EmbeddedMock);
    EXPECT_EQ(server.CountCalls("GET", "/dlc/"), asked);
}

TEST_F(Downloads, AnEventsAssetsComeAndGoWithTheCatalogAndBelongToOnePlayer) {
    server.Content().Put("events/Race/Art/car.txt", "car");
    server.Content().Put("events/Race/Banner.txt", "banner");
    OfferEvent("Race", R"(, "assets": {"art": "Art", "banner": "Banner.txt"})");
    const auto install = [&] {
        FetchCatalog();
        Until([&] {
            return Service().GetAllDLCFileIdsForStateAndManifestType(State::ReadyToDownload, ManifestType::EventContent).size() == 2;
        });
        const auto ids = Service().GetAllDLCFileIdsForManifestType(ManifestType::EventContent);
        for (const std::string& id : ids) Download(id);
        EXPECT_EQ(Read(ids.at(0), "/car.txt") + Read(ids.at(1)), "carbanner");
        EXPECT_TRUE(std::filesystem::exists(phone.Path() + "/Events/EventsContentManifest.json.temp")) << "waited for the device";
    };
    Begin(true);
    install();
    Withdraw("events/Race");
    FetchCatalog();
    EXPECT_TRUE(Until([&] { return Service().GetAllDLCFileIds().empty(); }));
    EXPECT_THAT(Stored("Events"), IsEmpty());

    Withdraw("");
    install();
    client->content.DeleteContentDataStore();
    Begin();
    EXPECT_EQ(Service().GetAllDLCFileIdsForState(State::Installed).size(), 2) << "the stored manifest must keep the files";
    client->backend.gm.Reset();
    Begin();
    EXPECT_THAT(Stored("Events"), IsEmpty());
}

TEST_F(Downloads, EachEventHasItsOwnPictureThoughAllAreCalledTheSame) {
    std::shared_ptr<EventContentManifest> manifest;
    const auto list = [&](const std::string& event) {
        const std::string path = "/files/" + event + "/banner.png";
        server.AddFault({.path = path, .status = 200, .body = event});
        manifest = std::make_shared<EventContentManifest>();
        manifest->assets.emplace_back().assetModel = {.href = stand_ins::hosts::k_content + path, .type = "png", .rel = "banner"};
        manifest->userId = client->backend.gm.Id();
        manifest->SaveInPermanentStorage(Service().Environment().savedLists);
        return manifest->assets[0].assetModel.href;
    };
    Begin();
    const std::string race = list("Race");
    Begin();
    EXPECT_EQ(Download(race), State::Installed);
    const std::string dig = list("Dig");
    Begin();  // as if the app had ended before it deleted the old picture
    Download(dig);
    EXPECT_EQ(Read(dig), "Dig");

    const std::string gallery = list("Gallery");
    Await(Service().LoadDLCManifest(manifest));
    Download(gallery);
    network.SetOnline(false);
    Begin();
    EXPECT_EQ(Read(gallery), "Gallery") << "without a network";
    const std::filesystem::path picture = Service().GetDLCFileInstallationPath(gallery);
    // Former versions of the game kept an event's picture under its plain name.
    std::filesystem::rename(picture, picture.parent_path() / "banner.png");
    Begin();
    EXPECT_EQ(Read(gallery), "Gallery") << "after the update";
}

TEST_F(Downloads, NewerManifestsAreLookedForAlsoAfterAChangeOfPlayer) {
    const auto asksAgain = [this] {
        const int asked = server.CountCalls("GET", "/dlc/versions");
        clock.Advance(engine::TimeSpan::Minutes(10));
        Wait(1);
        return server.CountCalls("GET", "/dlc/versions") > asked;
    };
    Begin();
    server.AddFault({.path = "/dlc/versions", .delivery = {.delaySeconds = 4}});
    ASSERT_TRUE(asksAgain());
    client->backend.gm.Reset();
    Await(client->backend.gm.Connect());
    EXPECT_TRUE(asksAgain());
}

TEST_F(Downloads, AChangeOfPlayerDuringTheFirstRequestDoesNotEndTheStart) {
    Start();
    server.AddFault({.path = "/dlc/versions", .delivery = {.delaySeconds = 4}});
    const auto starting = Service().Initialise(ManifestProviderStartupPolicy::LocalOverRemote, ManifestProviderReloadPolicy::NextSession,
                                               DLCPlatform::Android, DLCLanguage::English, DLCQualityLevel::High, "1");
    Wait(1);
    ASSERT_FALSE(starting.IsCompleted());
    client->backend.gm.Reset();
    Await(client->backend.gm.Connect());
    EXPECT_TRUE(Until([&] { return Service().Initialised(); }));
}

TEST_F(Downloads, EachHasAPlaceOfItsOwnOnTheDeviceWhateverItIsCalled) {
    const auto entry = [](const char* url, int type) {
        return fmt::format(R"({{"asset_id": "x", "source_url": "https://{}", "checksum": "0", "size": 1, "type": {}}})", url, type);
    };
    BringAlong("GameContentManifest/GameContentManifest.json",
               fmt::format(R"({{"dlc_manifest_list": [{}, {}, {}, {}]}})", entry("a/x.zip", 1), entry("b/x.zip", 1), entry("c/x", 0),
                           entry("d/y", -1)));
    Begin();
    EXPECT_THAT(Service().GetAllDLCFileIds(), ElementsAre("https://a/x.zip", "https://b/x.zip", "https://c/x"));
    std::set<std::string> places;
    for (const std::string& id : Service().GetAllDLCFileIds()) places.insert(Service().GetDLCFileInstallationPath(id));
    EXPECT_EQ(places.size(), 3u);
}

TEST_F(Downloads, TheBuiltInManifestNamesThePacksThatTheServerHas) {
    const std::string content = stand_ins::ContentFiles::ProjectFolder();
    stand_ins::Server project({serverFolder.Path() + "/project", content}, clock);
    const auto builtIn = GameContentManifest::TryLoadFromResources(content + "/../assets");
    std::vector<std::string> listed, served;
    for (const auto& file : builtIn.dlc_manifest_list) listed.push_back(fmt::format("{} {} {}", file.source_url, file.checksum, file.size));
    for (const std::string& name : project.Content().List("dlc/" + builtIn.version_name)) {
        const auto file = project.Content().Publish("dlc/" + builtIn.version_name + "/" + name);
        served.push_back(fmt::format("{} {} {}", file.link, file.md5, file.size));
    }
    EXPECT_EQ(listed, served);
    EXPECT_THAT(listed, Contains(HasSubstr("FESTIVAL")));
}

}  // namespace
}  // namespace dlc
