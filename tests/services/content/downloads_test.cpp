#include "engine/app/folders.h"
#include "engine/assets/assets.h"
#include "engine/base/life.h"
#include "kit/content/catalog/embedded_content_initializer.h"
#include "kit/content/content_fixture.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/flow/flow_view_presentations.h"
#include "services/content/content_dlc_service.h"
#include "services/content/gates/content_gater.h"
#include "services/content/gates/content_gating_system.h"
#include "services/content/gates/fs_content_gate_wait.h"
#include "services/settings/iremote_settings_service.h"
#include "stand_ins/downloads/folder_dlc_service.h"

namespace content {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

const std::string k_core = "V1_ALL_ANY_UNI_CORE", k_map = "V1_ALL_ANY_UNI_MAP";

class CatalogTest : public ContentFixture {
protected:
    // A pack with one file, called by its name.
    void Make(const std::string& name) { MakePack(name).Data(name, "", 1).Done(); }
    bool IsMounted(const std::string& name) const { return packs.HasPack(name); }
    // The third field is the folder in which Make has put the pack. Tests leave it empty to tell
    // the catalog that a pack is gone.
    ContentCatalogPack Arrived(const std::string& name) const { return {name, "", folder.Path() + "/" + name}; }
};

TEST_F(CatalogTest, TakesThePacksThatFitTheClient) {
    const std::string high = "V1_ANDROID_HI_EN_CORE", own = "V1_ANDROID_ME_EN_CORE";
    for (const std::string& name : {k_core, high, own}) Make(name);
    catalog.SetVirtualWhitelist({"MAP"});
    Populate({k_core, high, own});
    // The high pack is left out, because the whitelist names only MAP. The loop at the end shows
    // that an entry which covers the pack lets it in.
    EXPECT_THAT(catalog.GetAllPackNames(), ElementsAre(k_core, own));
    EXPECT_THAT(catalog.GetPackNamesForPackRequest("CORE"), ElementsAre(k_core, own));
    // The pattern says ANDROID, yet the pack with ALL in that place answers too, so this is more
    // than a comparison of text with wildcards.
    EXPECT_THAT(catalog.GetPackNamesForPackRequest("@V1_ANDROID_*_*_CORE"), ElementsAre(k_core, own));
    // Being on the whitelist doesn't put a pack into the catalog: no MAP pack was among those that
    // arrived.
    EXPECT_THAT(catalog.GetPackNamesForPackRequest("MAP"), IsEmpty());
    EXPECT_TRUE(catalog.IsPackAvailable(own));

    // The catalog can be filled only once in a run.
    EXPECT_FALSE(catalog.PopulateFromContentCatalogPackList({Arrived(k_map)}).Result());
    EXPECT_FALSE(catalog.DoesPackExist(k_map));
    EXPECT_THAT(log.warnings, ElementsAre(HasSubstr("Attempt to repopulate catalog denied")));

    for (const char* entry : {"CORE", "@V1_ANDROID_*_EN_CORE"}) {
        // Each entry gets a service of its own. The first catalog is already filled, and one entry
        // must not help the other.
        BaseContentService other(engine, std::make_unique<Quality>());
        other.CatalogManager().SetVirtualWhitelist({entry});
        other.CatalogManager().RegisterPackInCatalog(Arrived(high));
        EXPECT_TRUE(other.CatalogManager().DoesPackExist(high)) << entry;
    }
}

TEST_F(CatalogTest, BatchIsMountedWholly) {
    Make(k_core);
    // The batch ties the two packs together, so neither may be mounted while the other is missing.
    catalog.SetVirtualPackBatches({{"Start", {"CORE", "MAP"}}});
    Populate({k_core, k_map});
    // The folder is made only after the catalog was filled, so the batch lacked one of its packs
    // at that time.
    Make(k_map);
    // The catalog has taken both folders' paths without checking that they exist. A pack whose folder was missing is added once the
    // folder is there.
    catalog.UpdateContentForPack({k_map, "", ""});
    EXPECT_FALSE(IsMounted(k_map));
    // Reporting the missing pack is enough for the whole batch. CORE needs no call of its own to
    // be mounted.
    catalog.UpdateContentForPack(Arrived(k_map));
    EXPECT_TRUE(IsMounted(k_core) && IsMounted(k_map));
    // It works the other way too: only CORE loses its path, but MAP is unmounted with it.
    catalog.UpdateContentForPack({k_core, "", ""});
    EXPECT_FALSE(IsMounted(k_core) || IsMounted(k_map));
}

TEST_F(CatalogTest, BufferHoldsPacksBack) {
    Make(k_core);
    Make(k_map);
    auto parts = PackUtils::GetPermutationsAndDesignationsFromPackName("CORE", {.localOnly = true});
    // The entry has no permutation, only the designations taken from "CORE", and that is enough to
    // hold V1_ALL_ANY_UNI_CORE. The buffer must be there before Populate, which mounts what
    // nothing holds back.
    catalog.AddBuffer("Match", {{std::nullopt, parts->Designations}});
    Populate({k_core, k_map});
    EXPECT_FALSE(IsMounted(k_core));
    EXPECT_TRUE(IsMounted(k_map));
    // The pack that was held is mounted by this call, without filling the catalog again.
    catalog.RemoveBuffer("Match");
    EXPECT_TRUE(IsMounted(k_core));
}

TEST_F(CatalogTest, DependencyTakesTheHighestWish) {
    VirtualContentDependency wishes("START");
    EXPECT_TRUE(wishes.AddRequest(VirtualPackDependency("CORE", 0.25f)));
    // A second wish with the same request is refused, even though its priority is higher. The 0.9
    // is therefore lost, and CORE keeps 0.25 from its first wish.
    EXPECT_FALSE(wishes.AddRequest(VirtualPackDependency("CORE", 0.9f)));
    EXPECT_TRUE(wishes.AddRequest(VirtualPackDependency("*", 0.5f)));
    // The wish is accepted although no pack fits it. Its 7 doesn't show up in the report below.
    EXPECT_TRUE(wishes.AddRequest(VirtualPackDependency("NONE", 7)));
    // An empty catalog has no packs to give, so the wishes can't be resolved until it is filled.
    EXPECT_FALSE(wishes.TryResolve(catalog));
    Populate({k_core, k_map});
    // CORE is wanted with 0.25 by its name and with 0.5 by "*", and the higher one counts. MAP is
    // reached only by "*", so it has 0.5 as well.
    EXPECT_EQ(wishes.TryResolve(catalog)->CreateReportString(), "START packs:" + k_core + ": Priority 0.5, " + k_map + ": Priority 0.5");
}

// The packs that the app ships with, one of them damaged.
TEST_F(CatalogTest, EmbeddedPacksAreUnpackedOnce) {
    const std::string app = folder.Path() + "/app";
    std::filesystem::create_directories(app + "/PrePackedContent");
    std::filesystem::create_directories(app + "/BuildInfo");
    // The list names the archives with an ending after the pack's name, such as _7F3A. The
    // initializer is asked by this longer name, too.
    engine::WriteFile(app + "/BuildInfo/PostBuildInfo.json", R"({"PrePackedZips": ["V1_ALL_ANY_UNI_CORE_7F3A", "V1_ALL_ANY_UNI_BAD_01"]})");
    engine::WriteFile(app + "/PrePackedContent/V1_ALL_ANY_UNI_BAD_01.zip", "no archive");
    // This pack is made for its Info.json, which goes into the archive below.
    Make(k_core);
    WriteZip(app + "/PrePackedContent/V1_ALL_ANY_UNI_CORE_7F3A.zip",
             {{"Info.json", *engine::ReadFile(folder.Path() + "/" + k_core + "/Info.json")}, {"Data/" + k_core, "text"}});

    // The second round stands for the next start of the app. It has a new service and initializer
    // but the same data folder, so the folder unpacked in the first round is found before the
    // first Update.
    for (int run = 1; run <= 2; ++run) {
        BaseContentService content(engine, std::make_unique<Quality>());
        EmbeddedContentInitializer initializer(content.CatalogManager(), engine.GetAssets(), engine.GetFolders(), engine.Clock());
        EXPECT_EQ(initializer.GetStateForPack("V1_ALL_ANY_UNI_CORE_7F3A"),
                  run == 1 ? EmbeddedContentInitializer::PackInstallationState::DoesNotExist
                           : EmbeddedContentInitializer::PackInstallationState::FolderPresent);
        // Unpacking may take several updates. The limit of ten makes a stuck initializer fail the
        // test instead of hanging it, and the damaged archive must not keep it from getting ready.
        for (int frame = 0; frame < 10 && !initializer.Ready(); ++frame) initializer.Update();
        EXPECT_TRUE(initializer.Ready());
        EXPECT_EQ(content.CAS().LoadAllText(k_core), "text");
    }
}

// Tests of the whole way from a waiting player to an open gate, with packs that are served from a folder.
class DownloadsTest : public ContentFixture {
protected:
    class Settings : public settings::IRemoteSettingsService {
        // No model is found for any type, so these tests run without remote settings.
        engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return nullptr; }
    };

    class Map : public IContentNavigationMapProvider {
    public:
        ContentNavigationNode& GetRootNode() override { return m_root; }

    private:
        ContentNavigationNode m_root{"", nullptr, true, nullptr};
    };

    class Background : public BaseBackgroundContentPrioritizer {
        using BaseBackgroundContentPrioritizer::BaseBackgroundContentPrioritizer;
        // The dependency has a name but no requests, so it adds no wish for a pack to those that a
        // test makes.
        VirtualContentDependency CreateVirtualContentDependency() override { return VirtualContentDependency("BackgroundDownloading"); }
    };

    class ContentDLC : public BaseContentDLCService {
    public:
        ContentDLC(BaseContentService& content, dlc::IDLCService& dlcService, settings::IRemoteSettingsService& settings,
                   engine::Engine& engine)
            : BaseContentDLCService(content, dlcService, content.BuildInfoProvider(), settings), m_assets(engine.GetAssets()) {
            // At this point m_assets is set and virtual calls reach the overrides below. Neither
            // would be so in the constructor of the base class.
            OnCreated();
        }
        std::unique_ptr<IContentNavigationMapProvider> CreateContentNavigationMapProvider() override { return std::make_unique<Map>(); }
        std::unique_ptr<BaseBackgroundContentPrioritizer> CreateBackgroundContentPrioritizer() override {
            return std::make_unique<Background>(ContentService().CatalogManager(), Priorities(), m_assets);
        }

    private:
        engine::Assets& m_assets;
    };

    // An archive of a pack with one file, called by the pack's name.
    void Serve(const std::string& name) {
        const std::string path = MakePack(name).Data(name, "", 1).Done();
        std::filesystem::create_directories(folder.Path() + "/server");
        // The archive's name is the pack's name with _01 behind it. The entry for failures in the
        // server's options has to use the same name.
        WriteZip(folder.Path() + "/server/" + name + "_01.zip",
                 {{"Info.json", *engine::ReadFile(path + "/Info.json")}, {"Data/" + name, std::string(10000, 'x')}});
    }

    // The wish has priority 1, and the request is a designation such as "MAP", not the full name
    // of a pack.
    static VirtualContentDependency Needs(const std::string& request) {
        VirtualContentDependency needs("");
        needs.AddRequest(VirtualPackDependency(request, 1));
        return needs;
    }

    // How many frames of a tenth of a second it takes until the gate opens; -1 when it doesn't.
    int FramesUntilOpen(ContentGater& gater) {
        for (int frame = 0; frame < 100; ++frame) {
            // The gate is checked before time moves on, so one that is already open gives 0. The
            // hundred frames make up ten seconds.
            if (gater.Resolved()) return frame;
            // The server goes first, so that the gate can see in the same frame what has just
            // arrived.
            server.Update(0.1f);
            gater.UpdateGate();
        }
        return -1;
    }

    Settings settings;
    // At 500 bytes a second, a frame of 0.1 seconds brings 50 bytes, so a download is spread over
    // frames and can be watched. The failures are set for CORE's archive alone, which is why tests
    // that need a smooth delivery serve MAP.
    stand_ins::FolderDLCService server{{.sourceFolder = folder.Path() + "/server",
                                        .installFolder = folder.Path() + "/installed",
                                        .bytesPerSecond = 500,
                                        .failures = {{k_core + "_01.zip", 5}}}};
};

TEST_F(DownloadsTest, GateOpensWhenItsPacksHaveArrived) {
    Serve(k_map);
    // The name is not that of a pack. Such a file may lie among the archives without causing an
    // error, which the check of the log below covers.
    engine::WriteFile(folder.Path() + "/server/board_12.zip", "an event's file");
    ContentDLC downloads(service, server, settings, engine);
    ContentGater gater(downloads);
    gater.Init("Start", Needs("MAP"), true);
    EXPECT_FALSE(gater.Resolved());  // the gate waits, because the catalog is still empty
    EXPECT_EQ(downloads.Initialize().Status(), engine::TaskStatus::Done);

    std::vector<float> progress;
    for (int frame = 0; frame < 100 && !gater.Resolved(); ++frame) {
        server.Update(0.1f);
        gater.UpdateGate();
        progress.push_back(gater.ContentGate()->Progress());
    }
    EXPECT_TRUE(gater.Resolved());
    EXPECT_TRUE(cas.GetVirtualResourceInfo(k_map));
    // One value near the middle is enough to show that progress grows with the download and
    // doesn't jump from nothing to done.
    EXPECT_TRUE(std::any_of(progress.begin(), progress.end(), [](float each) { return each > 0.4f && each < 0.6f; }));
    EXPECT_THAT(log.errors, IsEmpty());

    // A pack on the device needs no waiting, in this run and the next.
    ContentGater second(downloads);
    second.Init("Again", Needs("MAP"), true);
    EXPECT_TRUE(second.Resolved());
    // With its pack already on the device, the gate is open right after Init and has no reason to
    // be bumped.
    EXPECT_FALSE(second.Bumped());
}

TEST_F(DownloadsTest, FailedPackIsFetchedAgainWhenTheDeviceIsOnline) {
    Serve(k_core);
    ContentDLC downloads(service, server, settings, engine);
    downloads.Initialize();
    ContentGater gater(downloads);
    gater.Init("Start", Needs("CORE"), true);
    // Ten seconds go by and the gate stays shut. The status then tells a pack that has given up
    // from one that is merely slow.
    EXPECT_EQ(FramesUntilOpen(gater), -1);
    const AvailabilityStatus status = downloads.AvailabilityManager().GetPackAvailability(k_core);
    EXPECT_EQ(status.State, AvailabilityState::NotProgressing);
    EXPECT_EQ(status.ErrorType, ContentDownloadErrorType::DownloadFailure);

    downloads.OnReconnected();
    // Both ends matter here: -1 would mean that nothing was fetched again, and 0 that the gate was
    // open before a frame had passed.
    EXPECT_GT(FramesUntilOpen(gater), 0);
}

TEST_F(DownloadsTest, MostUrgentPacksGetTheSlots) {
    for (const char* name : {"A", "B", "C", "D", "E"}) Serve(std::string("V1_ALL_ANY_UNI_") + name);
    ContentDLC downloads(service, server, settings, engine);
    downloads.Initialize();
    DownloadSlotManager slots(downloads.ContentDownloader(), service.PackPriorityManager());
    // Writes one character for each slot: the last letter of its pack's name, or a dash when the
    // slot is free. "D-C" means D in the first slot, none in the second and C in the third.
    const auto taken = [&] {
        std::string packs;
        for (int i = 0; i < slots.SlotCount(); ++i)
            packs += slots.GetIndexedSlotPackName(i).empty() ? '-' : slots.GetIndexedSlotPackName(i).back();
        return packs;
    };
    const auto want = [&](const std::string& pack, float priority) {
        service.PackPriorityManager().SetPackPriority("V1_ALL_ANY_UNI_" + pack, priority, false, false);
    };
    want("A", 0.5f);
    want("B", 0.5f);
    // Only the first three slots are compared. A priority of 0.5 is too low for them, even while
    // they are free.
    EXPECT_EQ(taken().substr(0, 3), "---");
    want("C", 0.7f);
    // With 0.7, C gets the third slot but not the first two, which stay free for something more
    // urgent.
    EXPECT_EQ(taken().substr(0, 3), "--C");
    want("D", 1);
    EXPECT_EQ(taken().substr(0, 3), "D-C");

    // Packs that the downloader has queued stay in the queue when more important ones come.
    want("D", 0.1f);
    want("E", 1);
    // D has fallen to 0.1 but keeps the first slot, so E takes the free second one and pushes
    // nobody out.
    EXPECT_EQ(taken().substr(0, 3), "DEC");
}

// Downloads in the background share one slot.
TEST_F(DownloadsTest, PackThatCannotBeDeliveredDoesNotKeepTheNextOneAway) {
    Serve(k_core);
    Serve(k_map);
    ContentDLC downloads(service, server, settings, engine);
    downloads.Initialize();
    // CORE is wanted more than MAP, so the pack that fails has its turn first. MAP can arrive only
    // if CORE gives way in the end.
    service.PackPriorityManager().SetPackPriority(k_core, 0.5f, false, false);
    service.PackPriorityManager().SetPackPriority(k_map, 0.4f, false, false);
    // There is no gate in this test. The priorities start the downloads, and updating the server
    // is enough to carry them on.
    for (int frame = 0; frame < 100; ++frame) server.Update(0.1f);
    EXPECT_EQ(downloads.ContentDownloader().TryGetPackDownloadState(k_core), ContentDownloadState::CriticalError);
    EXPECT_TRUE(catalog.IsPackAvailable(k_map));
}

TEST_F(DownloadsTest, PrioritiesOfPacksOnlyRise) {
    PackPriorityManager packPriorities;
    DependencyPriorityManager dependencies(packPriorities);
    const auto scene =
        std::make_shared<const ContentDependency>("Scene", std::vector<PackDependency>{{"full", 1}, {"half", 0.5f}, {"none", 0}});
    const auto priorities = [&] {
        std::vector<float> all;
        for (const char* pack : {"full", "half", "none"}) all.push_back(*packPriorities.TryGetPackPriority(pack));
        return all;
    };
    dependencies.SetDependencyPriority(scene, 0.4f);
    // A pack's own value places it between 0.25 and the priority of the dependency. For 0.4,
    // "half" gets 0.25 + 0.5 * 0.15 = 0.325, while "none" stays at 0.25.
    EXPECT_THAT(priorities(), testing::Pointwise(testing::FloatEq(), {0.4f, 0.325f, 0.25f}));
    dependencies.SetDependencyPriority(scene, 1);
    // For 1, "half" gets 0.25 + 0.5 * 0.75 = 0.625. "none" is at the lower end and doesn't move.
    EXPECT_THAT(priorities(), testing::Pointwise(testing::FloatEq(), {1.f, 0.625f, 0.25f}));
    dependencies.SetDependencyPriority(scene, 0.4f);
    dependencies.RemoveDependency(scene);
    // Neither the lower priority nor the removal of the dependency takes anything back from the
    // packs.
    EXPECT_THAT(priorities(), testing::Pointwise(testing::FloatEq(), {1.f, 0.625f, 0.25f}));
    EXPECT_EQ(*packPriorities.GetPackNameWithPriorityRank(0), "full");
    // Ranks count from 0 for the highest priority, so three packs end at rank 2, and rank 3 has no
    // name.
    EXPECT_FALSE(packPriorities.GetPackNameWithPriorityRank(3));
}

TEST_F(DownloadsTest, MovesGoThroughGates) {
    Serve(k_map);
    class NeedsMap : public IVirtualDependencyGenerator {
        void AddVirtualDependencyRequests(VirtualContentDependency& dependency, const IDependencyGeneratorParameters*) override {
            dependency.AddRequest(VirtualPackDependency("MAP", 1));
        }
    } needsMap;
    class Places : public IContentNavigationMapProvider {
    public:
        ContentNavigationNode root{"", nullptr, true, nullptr};
        ContentNavigationNode& GetRootNode() override { return root; }
    } places;
    const auto board = std::make_shared<ContentNavigationNode>("Board", places.root, false, needsMap);
    const auto event = std::make_shared<ContentNavigationNode>("Event", *board, false, nullptr);
    places.root.AddSubNode(board);
    // The moves to Board don't bypass routes, so they rely on this one. No route leads on to
    // Event, and that move sets bypassRoutes.
    places.root.AddRoute(*board);
    board->AddSubNode(event);
    EXPECT_EQ(event->Path(), "Board/Event");
    EXPECT_EQ(NavigationUtils::GetNodeWithPath(*event, "Board/Event").Get(), event.get());
    // A path with a slash in front starts at the given node. The one before has none and is found
    // from the root, although the search was handed Event.
    EXPECT_EQ(NavigationUtils::GetNodeWithPath(*board, "/Event").Get(), event.get());
    EXPECT_EQ(event->GetEntryDependencies(nullptr).Name, "Event_Entry");
    // Event has no generator of its own, so the one request is that of Board, the node above it.
    EXPECT_EQ(event->GetEntryDependencies(nullptr).RequestCount(), 1);

    ContentDLC downloads(service, server, settings, engine);
    downloads.Initialize();
    ContentGatingSystem gates(downloads);
    ContentNavigationService navigation(places, gates, downloads.Priorities());
    std::vector<std::string> moves;
    const auto arrive = [&](const std::string& path) { moves.push_back(path); };
    const auto fail = [&](const std::string& path) { moves.push_back("not " + path); };
    // An error, because there is no present node to come from.
    EXPECT_THROW(navigation.AttemptMoveToNode("Board", {}), engine::Error);
    EXPECT_TRUE(navigation.AttemptMoveToNode("", {.bypassRoutes = true, .bypassGating = true, .onSuccess = arrive}));

    // True means only that the move has begun. Whether it ends well is told through the callbacks,
    // once the gate opens or is cancelled.
    EXPECT_TRUE(navigation.AttemptMoveToNode("Board", {.onSuccess = arrive, .onFailure = fail}));
    EXPECT_THROW(navigation.AttemptMoveToNode("Board", {}), engine::Error);  // an error, because another gate is waited for
    gates.CancelGate();
    // A cancelled gate leaves the player where they were, at the root, whose path is empty.
    EXPECT_EQ(navigation.CurrentNodePath(), "");

    EXPECT_TRUE(navigation.AttemptMoveToNode("Board", {.onSuccess = arrive, .onFailure = fail}));
    downloads.ContentPriorityProcessor().OnGateBumped(gates.ActiveGate());
    for (int frame = 0; frame < 100 && gates.GateIsActive(); ++frame) {
        server.Update(0.1f);
        gates.UpdateActiveGate();
    }
    EXPECT_THAT(moves, ElementsAre("", "not Board", "Board"));
    // The wish for Board's content stays at 1 after arriving there, and falls to 0 when the player
    // moves on to Event.
    EXPECT_EQ(downloads.Priorities().GetDependencyPriority("Board_Entry"), 1);
    navigation.AttemptMoveToNode("Board/Event", {.bypassRoutes = true, .bypassGating = true});
    EXPECT_EQ(downloads.Priorities().GetDependencyPriority("Board_Entry"), 0);
}

TEST_F(DownloadsTest, FlowWaitsForItsContent) {
    Serve(k_map);
    ContentDLC downloads(service, server, settings, engine);
    downloads.Initialize();
    framework::FlowStack stack;
    engine::Life life;
    auto& next = life.New<framework::FSBase>();
    auto& popup = life.New<framework::FSBase>();
    // The state that follows is given as a function, so it is asked for when it is needed and not
    // when the wait is built.
    auto& wait = life.New<FSContentGateWait>(downloads, Needs("MAP"), [&]() -> framework::FlowState& { return next; }, "Wait");
    stack.Push(wait);
    const auto run = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            server.Update(0.1f);
            stack.Update();
        }
    };
    run(2);
    EXPECT_EQ(stack.Top().Get(), &wait);
    // A popup over the waiting state doesn't end the wait.
    stack.Push(popup);
    // The server is updated while the popup is on top as well, so the download goes on beneath it.
    run(2);
    stack.Pop();
    run(2);
    EXPECT_EQ(stack.Top().Get(), &wait);
    // Six seconds are ample for the rest of the archive. The six frames before were too few.
    run(60);
    EXPECT_EQ(stack.Top().Get(), &next);

    struct WaitWithScreen : FSContentGateWait {
        using FSContentGateWait::FSContentGateWait;
        framework::FlowViewBasicPresentation screen;
        void OnWillAttach() override { m_view = screen; }
    };
    auto& last = life.New<framework::FSBase>();
    // MAP is there since the first wait, so this state has to give way to the last one within
    // three frames, although it brings a view.
    stack.Push(life.New<WaitWithScreen>(downloads, Needs("MAP"), [&]() -> framework::FlowState& { return last; }, "NoWait"));
    run(3);
    EXPECT_EQ(stack.Top().Get(), &last) << "what is there already needs no screen";
    EXPECT_THAT(log.errors, IsEmpty());
}

}  // namespace
}  // namespace content
