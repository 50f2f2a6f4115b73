/*
 * Checks how content packs are laid over each other in one virtual tree, read through it and taken
 * away again. Most tests build a pack folder on disk with MakePack, mount it through Populate or
 * packs, read it through cas and compare both the value and the error lines caught in log. Where
 * packs supply the same path, the record with the higher priority is seen and the others wait
 * behind it. The tree, the bundles and the log belong to the fixture and last for a whole test, so
 * loops take their pack out before the next round mounts another.
 */
#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "kit/content/catalog/catalog_utils.h"
#include "kit/content/content_fixture.h"
#include "kit/content/packs/app_pack.h"
#include "kit/content/packs/content_patch_manager.h"
#include "kit/content/packs/zip_utils.h"
#include "kit/content/tree/cask.h"
#include "kit/foundation/codecs/base64.h"
#include "kit/foundation/json.h"

namespace content {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

// Where a test uses both names, it gives the files of the weak pack priority 1 and those of the
// strong one priority 2.
const std::string k_weak = "V1_ALL_ANY_UNI_WEAK", k_strong = "V1_ALL_ANY_UNI_STRONG";

// A record of settings, {"Type": "TestTune", "Data": {"Notes": …}}.
class TestTune : public engine::Asset {
public:
    std::string notes;
    // The elements are whole numbers, so a text among them makes a file unreadable as a TestTune,
    // which one of the cases below relies on.
    engine::List<int> rests;
    void Describe(engine::Fields& f) override { f("Notes", notes)("Rests", rests); }
};
const engine::Registered<TestTune> s_tune;

// The notes are pasted in without escaping, so a quote or a backslash in them would break the
// JSON.
std::string Tune(const std::string& notes) { return R"({"Type": "TestTune", "Data": {"Notes": ")" + notes + "\"}}"; }

using PacksTest = ContentFixture;

// Both packs supply the same two paths, once as plain data and once from a bundle, so the removal
// has to uncover the weaker record for both kinds.
TEST_F(PacksTest, TakingTheStrongerPackAwayRevealsTheWeakersFile) {
    MakePack(k_weak).Data("DATA/Shop.json", "weak", 1).Asset("Audio/Hum.json", Tune("do"), 1, "weak").Done();
    // Done() returns the folder of the pack, which is kept because the pack is removed by its path
    // and not by its name.
    const std::string strong =
        MakePack(k_strong).Data("DATA/Shop.json", "strong", 2).Asset("Audio/Hum.json", Tune("re"), 2, "strong").Done();
    Populate({k_weak, k_strong});

    EXPECT_EQ(cas.LoadAllText("DATA/Shop.json"), "strong");
    const auto held = cas.LoadAsset<TestTune>("Audio/Hum.json");
    EXPECT_EQ(held->notes, "re");
    // The engine loads its assets through the same content tree.
    EXPECT_EQ(engine.GetAssets().Load<TestTune>("Audio/Hum"), held);

    // `held` still keeps the stronger pack's tune alive here. The loads below must give "do" all
    // the same, so neither cas nor the engine may answer with an object from a pack that has gone.
    packs.RemovePackWithPath(strong, true);
    EXPECT_EQ(cas.LoadAllText("DATA/Shop.json"), "weak");
    EXPECT_EQ(cas.LoadAsset<TestTune>("Audio/Hum.json")->notes, "do");
    EXPECT_EQ(engine.GetAssets().Load<TestTune>("Audio/Hum")->notes, "do");
    EXPECT_THAT(log.errors, IsEmpty());
}

// The strong pack is spoiled either in its file or in its info, and each load must still give a
// tune and log an error. Sync, async and engine loads have to agree on the result.
TEST_F(PacksTest, AFileThatCantBeHadLeavesTheOneThatItHides) {
    const struct {
        std::string file;
        std::string what, by;  // in the pack's info, `what` is replaced by `by`
        // "do" means that the load fell back to the weak pack, "re" that the strong pack's file
        // was still used. An info without its "AssetBundles" member and a file with an unknown
        // field both cost an error line but not the file.
        const char* heard;
    } k_cases[] = {
        {"{", "", "", "do"},
        {Tune("re"), R"("Type":1)", R"("Type":0)", "do"},
        {Tune("re"), R"("FileSystemPath":"Audio)", R"("FileSystemPath":"Video)", "do"},
        {Tune("re"), R"("AssetBundles")", R"("Bundles")", "re"},
        {R"({"Type": "Template", "Data": {}})", "", "", "do"},
        {R"({"Type": "TestTune", "Data": {"Notes": "re", "Rests": [1, "two", 3]}})", "", "", "do"},
        {R"({"Type": "TestTune", "Data": {"Notes": "re", "OfALaterVersion": 1}})", "", "", "re"},
    };
    MakePack(k_weak).Asset("Audio/Hum.json", Tune("do"), 1, "weak").Done();
    Populate({k_weak});
    int number = 0;
    for (const auto& [file, what, by, heard] : k_cases) {
        SCOPED_TRACE(file + what);
        // The number makes the names end in STRONG1 to STRONG7, so no round meets a folder or a
        // bundle name of an earlier one.
        const std::string name = k_strong + std::to_string(++number);
        const std::string path = MakePack(name).Asset("Audio/Hum.json", file, 2, name).Done();
        std::string info = *engine::ReadFile(path + "/Info.json");
        // An empty `what` is found at 0 and replaced by nothing, which leaves the info as it was.
        // For the others this check stops a case whose text isn't in the info, as replace() would
        // throw for npos.
        ASSERT_NE(info.find(what), info.npos);
        // The info is changed before the pack is mounted, so that mounting reads the spoiled
        // version.
        engine::WriteFile(path + "/Info.json", info.replace(info.find(what), what.size(), by));
        packs.AddPackWithPath(path);
        // Errors from mounting are dropped, so the check for errors below can only be met by the
        // loads.
        log.errors.clear();

        std::shared_ptr<TestTune> tune;
        // The callback writes into `tune` by reference, and the routine gets no further unless it
        // is stepped. If it ended without a result, `tune` would still be null and the assertion
        // below would stop the test.
        engine::Routine loading = cas.LoadAssetAsync<TestTune>("Audio/Hum.json", [&](auto loaded) { tune = loaded; }, 0);
        while (loading.Step()) std::this_thread::yield();
        ASSERT_TRUE(tune);
        EXPECT_EQ(tune->notes, heard);
        EXPECT_EQ(cas.LoadAsset<TestTune>("Audio/Hum.json")->notes, heard);
        EXPECT_EQ(engine.GetAssets().Load<TestTune>("Audio/Hum")->notes, heard);
        EXPECT_THAT(log.errors, testing::Not(IsEmpty()));
        packs.RemovePackWithPath(path, true);
    }
}

// ReadText hands over the strongest file first. When the reader throws, it goes on to the next
// weaker one, so a reader can be called more than once for one request.
TEST_F(PacksTest, AReaderOfDataIsOfferedTheNextFileWhenOneDoesntFit) {
    MakePack(k_weak).Data("DATA/Count.json", "5", 1).Done();
    Populate({k_weak});
    // None of the three texts is a whole number: one is cut off, one is empty and one is a string.
    // Each makes Deserialize<int> throw, and the weak pack's "5" is read instead.
    for (const char* count : {"{", "", "\"seven\""}) {
        const std::string path = MakePack(k_strong).Data("DATA/Count.json", count, 2).Done();
        packs.AddPackWithPath(path);
        // Starting from 0 shows that the 5 was set by the reader in this round and isn't left from
        // the last one.
        int found = 0;
        EXPECT_TRUE(cas.ReadText("DATA/Count.json", [&](const std::string& text) { found = foundation::Json::Deserialize<int>(text); }));
        EXPECT_EQ(found, 5) << count;
        packs.RemovePackWithPath(path, true);
    }
    // A path without a record gives false and no exception.
    EXPECT_FALSE(cas.ReadText("DATA/None.json", [](const std::string&) {}));

    // Nothing stands behind this file, so the reader's own exception must reach the caller, with
    // the path put in front of its message.
    packs.AddPackWithPath(MakePack(k_strong).Data("DATA/Alone.json", "{", 2).Done());
    const auto readAlone = [&] {
        cas.ReadText("DATA/Alone.json", [](const std::string& text) { foundation::Json::Deserialize<int>(text); });
    };
    EXPECT_THAT(readAlone, testing::ThrowsMessage<engine::SyntaxError>(testing::HasSubstr("Alone.json: parse error")));
}

// Each case is one broken pack beside a good one.
TEST_F(PacksTest, ABrokenPackCostsItselfOnly) {
    // One pack that mustn't mount. The name serves both as its folder and as its entry in the
    // catalog's list.
    struct Case {
        std::string name;
        // Writes the pack into the given folder, or writes nothing where the name alone is enough
        // to have it refused.
        std::function<void(const std::string& folder)> make;
        std::string error;
    };
    // The returned function keeps its own copy of the text, because the argument is gone by the
    // time the case is run.
    const auto write = [](const std::string& info) {
        return [info](const std::string& path) {
            std::filesystem::create_directories(path);
            engine::WriteFile(path + "/Info.json", info);
        };
    };
    // Gives an info with a single record, New.json, whose file is at the given path.
    const auto withPath = [&](const std::string& path) {
        return write(R"({"Name": "V1_ALL_ANY_UNI_BAD", "VirtualMap": {"VirtualResources": {"New.json": {"FileSystemPath": ")" + path +
                     "\"}}}}");
    };
    // In the EQUAL case New.json could be merged, but Good.json then meets the good pack's file at
    // the same priority 5, so the record already taken in has to go again. The BUNDLE case claims
    // a bundle name that the good pack already supplies. The DEEP case opens a million brackets,
    // which a parser without a limit on depth would follow until the stack ran out. The OTHER case
    // calls itself by the name of the pack that comes after it, which must still mount.
    const Case cases[] = {
        {"V1_ALL_ANY_UNI_TRUNCATED", write(R"({"Name": "V1_ALL_ANY_UNI_TRUNC)"), "failed to deserialize"},
        {"V1_ALL_ANY_UNI_HALF", [](const std::string& path) { std::filesystem::create_directories(path + "/Data"); },
         "Couldn't find PackInfo"},
        {"V1_ALL_ANY_UNI_EQUAL",
         [&](const std::string&) { MakePack("V1_ALL_ANY_UNI_EQUAL").Data("New.json", "", 1).Data("Good.json", "bad", 5).Done(); },
         "equal priority 5"},
        {"V1_ALL_ANY_UNI_UP", withPath("../../player/secret"), "leads out"},
        {"V1_ALL_ANY_UNI_ABSOLUTE", withPath("/etc/passwd"), "leads out"},
        {"V1_ALL_ANY_UNI_BUNDLEUP",
         write(R"({"Name": "V1_ALL_ANY_UNI_BUNDLEUP", "VirtualMap": {"VirtualResources": {"S.txt": {"AssetBundle": {"Name": "../.."}}}}})"),
         "leads out"},
        {"V1_ALL_ANY_UNI_TYPE",
         write(R"({"Name": "V1_ALL_ANY_UNI_TYPE", "VirtualMap": {"VirtualResources": {"New.json": {"Type": null}}}})"),
         "expected a whole number"},
        {"V1_ALL_ANY_UNI_BUNDLE",
         [&](const std::string&) { MakePack("V1_ALL_ANY_UNI_BUNDLE").Data("New.json", "", 1).Asset("B.json", "", 1, "good").Done(); },
         "already been supplied"},
        {"V1_ALL_ANY_UNI_DEEP", write(std::string(1000000, '[')), "nested too deeply"},
        {"V1_ALL_ANY_UNI_OTHER", write(R"({"Name": "V1_ALL_ANY_UNI_LAST"})"), "calls itself V1_ALL_ANY_UNI_LAST"},
        {"board", [](const std::string&) {}, "could not be parsed"},
        {"V1_ALL_ANY_UNI_../../x", [](const std::string&) {}, "could not be parsed"},
    };
    const std::string good = "V1_ALL_ANY_UNI_GOOD", last = "V1_ALL_ANY_UNI_LAST";
    MakePack(good).Data("Good.json", "good", 5).Asset("Hum.json", Tune("do"), 1, "good").Done();
    MakePack(last).Data("Last.json", "last", 5).Done();
    for (const Case& each : cases) {
        // Each case has its own log and its own content service, so neither errors nor mounted
        // packs carry over to the next.
        LogLines lines;
        BaseContentService own(engine, std::make_unique<Quality>());
        each.make(folder.Path() + "/" + each.name);
        std::vector<ContentCatalogPack> list;
        // The broken pack stands in the middle, so one pack mounted before it and one mounted
        // after it both have to survive.
        for (const std::string& name : {good, each.name, last}) list.emplace_back(name, "", folder.Path() + "/" + name);
        own.CatalogManager().PopulateFromContentCatalogPackList(list);

        // The catalog becomes ready even though one of its packs was refused.
        EXPECT_TRUE(own.CatalogManager().Ready()) << each.name;
        EXPECT_THAT(lines.errors, Contains(HasSubstr(each.error))) << each.name;
        // In the EQUAL case this would be "bad" if the refused pack had kept its record.
        EXPECT_EQ(own.CAS().LoadAllText("Good.json"), "good") << each.name;
        EXPECT_EQ(own.CAS().LoadAllText("Last.json"), "last") << each.name;
        EXPECT_EQ(own.CAS().LoadAsset<TestTune>("Hum.json")->notes, "do") << each.name;
        // Cases that supply New.json show here that a refused pack leaves no single record behind.
        EXPECT_FALSE(own.CAS().GetVirtualResourceInfo("New.json")) << each.name;
        EXPECT_FALSE(own.CatalogManager().IsPackAvailable(each.name)) << each.name;
    }
}

// The unknown members hold names that the reader knows, such as "Name" and "VirtualMap". A reader
// that stepped into them would overwrite "P" with "wrong".
TEST_F(PacksTest, UnknownMembersOfTheInfoAreSkippedWhole) {
    const auto info = PackInfoJsonReader::Read(R"({"Name": "P", "Extra": {"Name": "wrong", "VirtualMap": null}, "Nothing": null,
        "VirtualMap": {"VirtualResources": {"A.png": {"Name": "A.png", "Type": 1, "Extra": {"Name": "wrong"}, "AssetBundle": {"Name": "b"}}}},
        "AssetBundles": {"b": {"Dependencies": ["c", {"d": {}}, 7]}}})");
    EXPECT_EQ(info->Name, "P");
    const VirtualResourceInfo& resource = *info->VirtualMap->VirtualResources.At("A.png");
    EXPECT_EQ(resource.Name(), "A.png");
    EXPECT_EQ(resource.AssetBundle->Name, "b");
    // A dependency may be a plain string or an object whose key is the name, so "c" and {"d": {}}
    // both count, while the 7 is passed over.
    EXPECT_THAT(info->AssetBundles.At("b").Dependencies, ElementsAre("c", "d"));
}

// A missing file and a file of the wrong kind are told apart: the first gives an empty result and
// no error line, the second throws and is logged.
TEST_F(PacksTest, LoadsOnlyWhatFitsTheRequest) {
    // Populate takes names, while Done() returns the whole path, so the folder and the slash after
    // it are cut off.
    Populate({MakePack(k_weak)
                  .Data("A.json", "\xEF\xBB\xBFtext", 1)
                  .Asset("B.png", "", 1, "b")
                  .Asset("C.json", "data", 1, "b")
                  .Done()
                  .substr(folder.Path().size() + 1)});
    // The file starts with the three bytes of a UTF-8 byte order mark, which must not be part of
    // the text.
    EXPECT_EQ(cas.LoadAllText("A.json"), "text");
    EXPECT_EQ(cas.LoadAllText("C.json"), "data");
    EXPECT_EQ(cas.LoadAllText("None.json"), std::nullopt);
    EXPECT_EQ(cas.LoadAsset<TestTune>("None.json"), nullptr);
    EXPECT_THAT(log.errors, IsEmpty());
    // A.json exists but is plain data, and B.png is in a bundle but isn't text, so each request
    // asks for something that its record can't give.
    EXPECT_THROW(cas.LoadAsset<TestTune>("A.json"), engine::Error);
    EXPECT_THROW(cas.LoadAllText("B.png"), engine::Error);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("is not an engine asset"), HasSubstr("(type: AssetBundleResource  extension: png)")));

    std::optional<std::string> text;
    // Steps the load to its end before returning, so the references that the callback captured
    // stay valid throughout.
    const auto load = [&](const char* path) {
        engine::Routine loading = cas.LoadAllTextAsync(path, [&](auto loaded) { text = loaded; });
        while (loading.Step()) std::this_thread::yield();
    };
    load("A.json");
    EXPECT_EQ(text, "text");
    load("C.json");
    EXPECT_EQ(text, "data");
    // The records stay in the tree while their files are gone. C.json was loaded before, yet
    // asking again needs the disk, and the failure must come out of the async load as an
    // exception.
    std::filesystem::remove_all(folder.Path());
    EXPECT_THROW(load("C.json"), engine::Error);
    EXPECT_THAT(log.errors.back(), HasSubstr("failed to async load C.json as a TextAsset"));
}

// A disabled record that wins by priority hides the path altogether; the lookup doesn't go on to
// the enabled file behind it.
TEST_F(PacksTest, DisabledRecordHidesTheFile) {
    MakePack(k_weak).Asset("DATA/Hum.json", Tune("do"), 1, "b").Done();
    Populate({k_weak});
    VirtualPathInfo hiding = VirtualUtils::CreateSkeletonVirtualResourcePathFromString("DATA/Hum.json", true);
    // This must be above the file's 1: an equal priority would be refused by FailOnEqualPriority,
    // and a lower one would lie hidden behind the file.
    hiding.VirtualResource()->Priority = 2;
    hiding.VirtualResource()->Disabled = true;
    cas.MergeIntoVirtualMap(hiding.VirtualRoot(), VirtualConflictMode::FailOnEqualPriority);
    EXPECT_FALSE(cas.GetVirtualResourceInfo("DATA/Hum.json"));
    EXPECT_FALSE(engine.GetAssets().Load<TestTune>("DATA/Hum"));
    // The folder is still there and lists nothing, in contrast to a folder that doesn't exist,
    // which gives no list at all, as the last line shows.
    EXPECT_THAT(*cas.GetResourceNamesAtPath("DATA", {}), IsEmpty());
    // The same root that was merged is used to take the record out, so `hiding` has to be kept
    // until then.
    cas.RemoveFromVirtualMap(hiding.VirtualRoot());
    EXPECT_THAT(*cas.GetResourceNamesAtPath("DATA", {.full = true}), ElementsAre("DATA/Hum.json"));
    EXPECT_FALSE(cas.GetResourceNamesAtPath("DATA/None", {}));
}

// Follows one bundle through a load, the release of the cask and the release signal, once for each
// mode.
TEST_F(PacksTest, BundlesStayAsLongAsTheirModeSays) {
    struct Case {
        AssetBundleRetentionMode mode;
        // Whether "hums" is still loaded after each of the three steps.
        bool afterLoad, afterRelease, afterSignal;
    };
    // ImmediateRelease drops the bundle as soon as the load is over, ReferenceCount when the cask
    // gives its assets back, and Unspecified and ReleaseOnSignal at the signal. ManualRelease
    // outlasts all three.
    const Case cases[] = {
        {AssetBundleRetentionMode::Unspecified, true, true, false},     {AssetBundleRetentionMode::ImmediateRelease, false, false, false},
        {AssetBundleRetentionMode::ReleaseOnSignal, true, true, false}, {AssetBundleRetentionMode::ReferenceCount, true, false, false},
        {AssetBundleRetentionMode::ManualRelease, true, true, true},
    };
    for (const Case& each : cases) {
        PackMaker pack = MakePack(k_weak);
        pack.Asset("Hum.json", Tune("do"), 1, "hums").Asset("Base.json", Tune("re"), 1, "base");
        // The mode and the dependency are set before Done(), which finishes the pack.
        pack.Bundle("hums").RetentionMode = each.mode;
        pack.Bundle("hums").Dependencies = {"base"};
        const std::string path = pack.Done();
        packs.AddPackWithPath(path);
        AssetBundleManager& bundles = service.AssetBundleManager();
        const auto isLoaded = [&] { return bundles.TryGetLoadedAssetBundle("hums") != nullptr; };

        CASK cask(cas);
        const auto tune = cask.LoadAsset<TestTune>("Hum.json");
        // The second load must return the same object in every mode, even with ImmediateRelease,
        // where the bundle is no longer loaded.
        EXPECT_EQ(cask.LoadAsset<TestTune>("Hum.json"), tune);
        EXPECT_EQ(isLoaded(), each.afterLoad);
        EXPECT_TRUE(bundles.TryGetLoadedAssetBundle("base"));
        cask.ReleaseAssets();
        EXPECT_EQ(isLoaded(), each.afterRelease);
        cas.InvokeReleaseSignal();
        EXPECT_EQ(isLoaded(), each.afterSignal);
        // The bundle that this one needs is unloaded when nothing depends on it any more.
        EXPECT_EQ(bundles.TryGetLoadedAssetBundle("base") != nullptr, each.afterSignal);
        // The tune stays usable after its bundle has been unloaded, because the test still holds
        // it.
        EXPECT_EQ(tune->notes, "do");
        // No step above unloads a ManualRelease bundle, so the test does it before the pack goes.
        if (each.afterSignal) bundles.UnloadAssetBundle("hums");
        packs.RemovePackWithPath(path, true);
    }
    EXPECT_THAT(log.errors, IsEmpty());
}

// Two files of one bundle are asked for at once, so the second load can come upon a bundle that
// the first is still loading.
TEST_F(PacksTest, TwoAsyncLoadsShareOneBundle) {
    packs.AddPackWithPath(MakePack(k_weak).Asset("A.json", Tune("do"), 1, "b").Asset("B.json", Tune("re"), 1, "b").Done());
    std::vector<std::string> notes;
    const std::function<void(std::shared_ptr<TestTune>)> take = [&](auto tune) { notes.push_back(tune->notes); };
    engine::Routine first = cas.LoadAssetAsync<TestTune>("A.json", take, 0), second = cas.LoadAssetAsync<TestTune>("B.json", take, 0);
    // The routines are stepped in turn, not one after the other. One may finish sooner, and Step()
    // is then still called on it until both are done.
    while (!first.IsFinished() || !second.IsFinished()) {
        first.Step();
        second.Step();
        std::this_thread::yield();
    }
    // Either load may finish first, so the order isn't checked.
    EXPECT_THAT(notes, testing::UnorderedElementsAre("do", "re"));
}

TEST_F(PacksTest, MissingAndCircularBundlesAreErrors) {
    PackMaker pack = MakePack(k_weak);
    pack.Asset("A.json", Tune("do"), 1, "a").Asset("B.json", Tune("re"), 1, "b").Asset("C.json", Tune("mi"), 1, "c");
    // Loading "a" needs "b", which needs "a" again. This has to end in an error and not in endless
    // recursion.
    pack.Bundle("a").Dependencies = {"b"};
    pack.Bundle("b").Dependencies = {"a"};
    const std::string path = pack.Done();
    // Only the bundle's files go. The info still lists "c", so the lack shows when it is loaded.
    std::filesystem::remove_all(path + "/AssetBundles/c");
    packs.AddPackWithPath(path);
    EXPECT_THROW(cas.LoadAsset<TestTune>("A.json"), engine::Error);
    EXPECT_THROW(cas.LoadAsset<TestTune>("C.json"), engine::Error);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("depends on itself"), HasSubstr("doesn't exist")));
}

TEST_F(PacksTest, HandleGivesItsAssetsBackWithTheObject) {
    PackMaker pack = MakePack(k_weak);
    pack.Asset("A.json", Tune("do"), 1, "a");
    // With this mode the bundle goes when its last asset is given back, which makes the release
    // visible below.
    pack.Bundle("a").RetentionMode = AssetBundleRetentionMode::ReferenceCount;
    packs.AddPackWithPath(pack.Done());
    engine::SceneObject& object = engine.GetStage().Create("Popup");
    const auto handle = CASKSelfDestruct::UniqueSelfDestructingCASK(object, cas);
    // Asking again for the same object and cas returns the handle that is already there.
    EXPECT_EQ(CASKSelfDestruct::UniqueSelfDestructingCASK(object, cas), handle);
    handle->CASK()->LoadAsset<TestTune>("A.json");
    EXPECT_TRUE(service.AssetBundleManager().TryGetLoadedAssetBundle("a"));
    // The test still holds `handle`, so it is the end of the object that releases the assets, not
    // the end of the last pointer.
    object.DestroyNow();
    EXPECT_FALSE(service.AssetBundleManager().TryGetLoadedAssetBundle("a"));
    EXPECT_FALSE(CASKSelfDestruct::CreateSelfDestructingCASK(nullptr, cas));
}

TEST_F(PacksTest, PatchMountsAPlainFolder) {
    const std::string path = folder.Path() + "/patch";
    std::filesystem::create_directories(path + "/a/b");
    engine::WriteFile(path + "/a/x.json", "x");
    engine::WriteFile(path + "/a/b/y.txt", "y");
    ContentPatchManager patches(packs);
    // Blank and empty steps in the mount path are dropped, so "DATA/ /PATCH/" becomes
    // "DATA/PATCH".
    patches.ApplyPatch({path, "DATA/ /PATCH/", "Mine"});
    EXPECT_EQ(cas.LoadAllText("DATA/PATCH/a/x.json"), "x");
    EXPECT_EQ(cas.LoadAllText("DATA/PATCH/a/b/y.txt"), "y");
    // The name is still in use, so a second patch called "Mine" is refused, even at another mount
    // path.
    EXPECT_THROW(patches.ApplyPatch({path, "", "Mine"}), engine::Error);
    EXPECT_TRUE(patches.RemovePatch("Mine"));
    EXPECT_EQ(cas.LoadAllText("DATA/PATCH/a/x.json"), std::nullopt);
    // Removing a patch that is no longer there throws; it doesn't return false.
    EXPECT_THROW(patches.RemovePatch("Mine"), engine::Error);
}

TEST_F(PacksTest, TheAppsOwnFilesAreAPack) {
    const std::string app = engine.Options().assetFolder;
    std::filesystem::create_directories(app + "/DATA/Music");
    engine::WriteFile(app + "/DATA/Shop.json", "{}");
    engine::WriteFile(app + "/DATA/Music/Hum.json", Tune("do"));
    // The line comment holds braces and the block comment runs over a line break. Both must be
    // skipped before the record is recognised.
    engine::WriteFile(app + "/DATA/Music/Told.json", "// A {tune}.\n/* Its notes\nfollow. */ " + Tune("re"));
    engine::WriteFile(app + "/DATA/Coin.svg", "");
    AppPack::Mount(packs, app);
    const ContentAbstractionSystem::Listing all{.full = true, .recursive = true};
    // Listed names can differ from those on disk: Coin.svg appears as .png, and the two tunes as
    // .asset, while the plain Shop.json keeps its ending. Files of the folder itself come before
    // those of its subfolders.
    EXPECT_THAT(*cas.GetResourceNamesAtPath("DATA", all),
                ElementsAre("DATA/Coin.png", "DATA/Shop.json", "DATA/Music/Hum.asset", "DATA/Music/Told.asset"));
    EXPECT_EQ(cas.LoadAllText("DATA/Shop.json"), "{}");
    EXPECT_EQ(cas.LoadAsset<TestTune>("DATA/Music/Hum.asset")->notes, "do");
    // The engine's path has no extension, yet both ways must lead to one and the same object.
    EXPECT_EQ(cas.LoadAsset<TestTune>("DATA/Music/Hum.asset").get(), engine.GetAssets().Load<TestTune>("DATA/Music/Hum").get());
    EXPECT_FALSE(std::filesystem::exists(app + "/PrePackedContent"));

    // A server lists a pack of the app's own name, which isn't on the device.
    catalog.PopulateFromContentCatalogPackList({{std::string(AppPack::k_name), "key", ""}});
    // The entry in the list has no folder, and it must not push out the mounted pack of that name.
    EXPECT_EQ(cas.LoadAllText("DATA/Shop.json"), "{}");
}

TEST_F(PacksTest, TheAppsOwnFilesServeAgainWherePacksHaveReplacedThem) {
    const std::string app = engine.Options().assetFolder;
    std::filesystem::create_directories(app);
    engine::WriteFile(app + "/Hum.json", Tune("do"));
    engine::WriteFile(app + "/Shop.json", "{}");
    AppPack::Mount(packs, app);
    // Nothing covers the app's files yet, so there is nothing to go back to and the result is
    // false.
    EXPECT_FALSE(VirtualUtils::ReturnToOwnFiles(cas));
    // Hum.json and Shop.json cover files of the app, while Other.json exists in this pack only.
    const std::string pack = MakePack("V1_ALL_ANY_UNI_NEW")
                                 .Asset("Hum.json", Tune("re"), 2, "a")
                                 .Asset("Other.json", Tune("mi"), 2, "a")
                                 .Data("Shop.json", "[]", 2)
                                 .Done();
    const auto read = [this] {
        return cas.LoadAsset<TestTune>("Hum.json")->notes + " " + cas.LoadAsset<TestTune>("Other.json")->notes + " " +
               cas.LoadAllText("Shop.json").value();
    };
    packs.AddPackWithPath(pack);
    EXPECT_EQ(read(), "re mi []");
    EXPECT_TRUE(VirtualUtils::ReturnToOwnFiles(cas));
    // Only the two covered files go back to the app's versions. "mi" stays, as the app has no
    // Other.json to put in its place.
    EXPECT_EQ(read(), "do mi {}");
    // One error line names both of the files that were given up.
    EXPECT_THAT(log.errors, ElementsAre(AllOf(HasSubstr("V1_ALL_ANY_UNI_NEW/AssetBundles/a/Hum.json"), HasSubstr("Data/Shop.json"))));
    EXPECT_FALSE(VirtualUtils::ReturnToOwnFiles(cas));
    // The pack must still come out cleanly after two of its records have been set aside, and it
    // must leave the app's files where they are.
    packs.RemovePackWithPath(pack, true);
    EXPECT_EQ(cas.LoadAllText("Shop.json"), "{}");
    EXPECT_FALSE(cas.LoadAnyAsset("Other.json"));
}

// A.txt points to B and B.txt points back to A, so following the records never reaches a file. The
// load must give up with an error instead of going round.
TEST_F(PacksTest, RecordsOfBuiltInFilesThatNameEachOtherFindNothing) {
    const std::string path = folder.Path() + "/V1_ALL_ANY_UNI_CIRCLE";
    std::filesystem::create_directories(path);
    engine::WriteFile(path + "/Info.json", R"({"Name": "V1_ALL_ANY_UNI_CIRCLE", "VirtualMap": {"VirtualResources": {
        "A.txt": {"Name": "A.txt", "Type": 2, "FileSystemPath": "B"}, "B.txt": {"Name": "B.txt", "Type": 2, "FileSystemPath": "A"}}}})");
    packs.AddPackWithPath(path);
    EXPECT_THROW(cas.LoadAllText("A.txt"), engine::Error);
}

TEST_F(PacksTest, ArchivesUnpackHoweverTheyWerePacked) {
    const std::string zip = folder.Path() + "/pack.zip", target = folder.Path() + "/pack";
    // A packer that writes into a pipe can't go back to the entry's header, so the size and the checksum of "a.txt" stand behind
    // the file.
    const std::string piped = foundation::FromBase64(R"(UEsDBBQACAAAAAAAIVwAAAAAAAAAAAAAAAAFAAAAYS50eHRvbmVQSwcI8YZsegMAAAADAAAA
        UEsBAhQDFAAIAAAAAAAhXPGGbHoDAAAAAwAAAAUAAAAAAAAAAAAAAIABAAAAAGEudHh0UEsFBgAAAAABAAEAMwAAADYAAAAAAA==)")
                                  .value();
    // The second archive has one more byte after its end, so the closing record can't be assumed
    // to be the last thing in the file. It is also unpacked over the folder left by the first.
    for (const std::string& bytes : {piped, piped + "\n"}) {
        engine::WriteFile(zip, bytes);
        ZipUtils::Unpack(zip, target);
        EXPECT_EQ(engine::ReadFile(target + "/a.txt"), "one");
    }
}

TEST_F(PacksTest, ArchivesUnpackWhollyOrNotAtAll) {
    // The folder "in" doesn't exist yet, so unpacking has to create the parents of its target too.
    const std::string zip = folder.Path() + "/pack.zip", target = folder.Path() + "/in/pack";
    WriteZip(zip, {{"Info.json", "one"}, {"Data/a/b.txt", "two"}});
    ZipUtils::Unpack(zip, target);
    EXPECT_EQ(engine::ReadFile(target + "/Data/a/b.txt"), "two");

    // Seen from in/pack, two steps up lead to the test's own folder, which is where the file would
    // land. The good Info.json before it must not be installed either.
    WriteZip(zip, {{"Info.json", "new"}, {"../../escaped.txt", "bad"}});
    EXPECT_THROW(ZipUtils::Unpack(zip, target), engine::Error);
    EXPECT_FALSE(std::filesystem::exists(folder.Path() + "/escaped.txt"));
    const std::string whole = *engine::ReadFile(zip);
    // A zip keeps its directory at the end, so half of the file has lost it.
    engine::WriteFile(zip, whole.substr(0, whole.size() / 2));
    EXPECT_THROW(ZipUtils::Unpack(zip, target), engine::Error);
    // The pack that was installed before is still whole.
    EXPECT_EQ(engine::ReadFile(target + "/Info.json"), "one");
    // Only "pack" may be left in the parent folder; neither failed attempt leaves a partly
    // unpacked folder beside it.
    EXPECT_THAT(std::vector(std::filesystem::directory_iterator(folder.Path() + "/in"), {}), SizeIs(1));
}

}  // namespace
}  // namespace content
