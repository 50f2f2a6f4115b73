/*
 * Checks the virtual tree on its own, with no pack mounted, and then the helpers for paths, write
 * times, hashes, manifests and sizes. The tree tests make one-file sources with Source, merge and
 * remove them, and read the resulting order back with Chain. A source is kept after its merge,
 * because Remove is given the same root again. The helpers are mostly checked against tables of
 * inputs and expected results, some of them on real files in a temporary folder.
 */
#include <filesystem>
#include <gmock/gmock.h>

#include "engine/app/device_clock.h"
#include "engine/platform/files.h"
#include "kit/content/packs/content_utils.h"
#include "kit/content/packs/data_quantity.h"
#include "kit/content/packs/hash_utils.h"
#include "kit/content/packs/pack_manifest.h"
#include "kit/content/tree/virtual_utils.h"
#include "log_lines.h"
#include "temp_folder.h"

namespace content {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

// A source that supplies DATA/Shop.json.
VirtualPathInfo Source(const std::string& pack, int priority) {
    // The skeleton holds the folder DATA and one record below it. The tree is given the root,
    // while pack and priority are set on the record.
    VirtualPathInfo path = VirtualUtils::CreateSkeletonVirtualResourcePathFromString("DATA/Shop.json", true);
    path.VirtualResource()->Pack = pack;
    path.VirtualResource()->Priority = priority;
    return path;
}

// The packs that supply the file, the visible one first.
std::vector<std::string> Chain(VirtualFolderInfo& tree) {
    std::vector<std::string> packs;
    // Each record holds the next weaker one in Hides, and the weakest has none, which ends the
    // walk.
    for (auto* each = BaseUtils::GetResource(tree, {"DATA", "Shop.json"}).Get(); each; each = each->Hides.get())
        packs.push_back(each->Pack);
    return packs;
}

TEST(VirtualTree, StrongestSourceIsSeenInWhateverOrderTheyComeAndGo) {
    const std::vector<std::string> all{"weak", "middle", "strong"};
    // next_permutation stops once it is back at sorted order, so starting sorted is what makes the
    // loop run through all six orders.
    std::vector<int> order{0, 1, 2};
    do {
        std::vector<VirtualPathInfo> sources;
        // The index doubles as the priority: weak gets 0, middle 1 and strong 2.
        for (int i = 0; i < 3; ++i) sources.push_back(Source(all[i], i));
        VirtualFolderInfo tree;
        for (const int i : order) EXPECT_TRUE(tree.Merge(sources[i].VirtualRoot(), VirtualConflictMode::FailOnEqualPriority, false));
        EXPECT_THAT(Chain(tree), ElementsAre("strong", "middle", "weak"));

        // Each source is taken out and brought back, one after the other.
        for (const int i : order) {
            // Depending on the order, this takes a record from the top, the middle or the bottom
            // of the chain, and the other two must stay linked.
            tree.Remove(sources[i].VirtualRoot(), false);
            EXPECT_THAT(Chain(tree), SizeIs(2));
            tree.Merge(sources[i].VirtualRoot(), VirtualConflictMode::FailOnEqualPriority, false);
            EXPECT_THAT(Chain(tree), ElementsAre("strong", "middle", "weak"));
        }
        for (const int i : order) tree.Remove(sources[i].VirtualRoot(), false);
        // The folder DATA has to go with its last file, or the tree wouldn't be empty.
        EXPECT_TRUE(tree.Empty());

        // When all sources have gone and one comes back, nothing of what it once hid comes with it.
        tree.Merge(sources[2].VirtualRoot(), VirtualConflictMode::FailOnEqualPriority, false);
        EXPECT_THAT(Chain(tree), ElementsAre("strong"));
    } while (std::next_permutation(order.begin(), order.end()));
}

TEST(VirtualTree, EqualPrioritiesFollowTheMode) {
    struct Case {
        VirtualConflictMode mode;
        int priority;
        std::vector<std::string> chain;  // the sources of the file in their order; empty when the new one is refused with an error
    };
    // The new source meets "top" at 5 and "low" at 3. With priority 3, PrioritizeIncoming puts it
    // before "low" and PrioritizeExisting after it, both times behind "top". FailOnEqualPriority
    // lets 4 in between them but refuses 3 as well as 5, so a tie with a hidden source counts too.
    // FailOnExisting refuses even 9, which is above both.
    const Case cases[] = {
        {VirtualConflictMode::PrioritizeIncoming, 5, {"new", "top", "low"}},
        {VirtualConflictMode::PrioritizeIncoming, 3, {"top", "new", "low"}},
        {VirtualConflictMode::PrioritizeExisting, 5, {"new", "top", "low"}},
        {VirtualConflictMode::PrioritizeExisting, 3, {"top", "low", "new"}},
        {VirtualConflictMode::FailOnEqualPriority, 4, {"top", "new", "low"}},
        {VirtualConflictMode::FailOnEqualPriority, 5, {}},
        {VirtualConflictMode::FailOnEqualPriority, 3, {}},
        {VirtualConflictMode::FailOnExisting, 9, {}},
    };
    for (const Case& each : cases) {
        LogLines log;
        VirtualFolderInfo tree;
        const VirtualPathInfo top = Source("top", 5), low = Source("low", 3), newcomer = Source("new", each.priority);
        tree.Merge(low.VirtualRoot(), VirtualConflictMode::FailOnEqualPriority, false);
        tree.Merge(top.VirtualRoot(), VirtualConflictMode::FailOnEqualPriority, false);
        // Stays false if the merge throws, since the assignment is then never reached.
        bool isWhole = false;
        engine::Guarded("merge", [&] { isWhole = tree.TestAndMerge(newcomer.VirtualRoot(), each.mode); });
        EXPECT_EQ(isWhole, !each.chain.empty());
        EXPECT_EQ(log.errors.empty(), !each.chain.empty());
        // A refused merge must leave the tree as it was, with "top" before "low".
        EXPECT_EQ(Chain(tree), each.chain.empty() ? std::vector<std::string>({"top", "low"}) : each.chain);
    }
}

TEST(VirtualTree, RemovingWhatIsNotThereIsReported) {
    LogLines log;
    VirtualFolderInfo tree;
    // Path and priority are the same, so only the pack's name tells the two sources apart.
    const VirtualPathInfo present = Source("present", 1), other = Source("other", 1);
    tree.Merge(present.VirtualRoot(), VirtualConflictMode::FailOnEqualPriority, false);
    // With true, a source that isn't there gives false and no error line; with false, the same
    // call throws and is logged.
    EXPECT_FALSE(tree.Remove(other.VirtualRoot(), true));
    EXPECT_THAT(log.errors, SizeIs(0));
    EXPECT_THROW(tree.Remove(other.VirtualRoot(), false), engine::Error);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("originated from pack present whereas")));
    EXPECT_THAT(Chain(tree), ElementsAre("present"));
}

TEST(AuthoredFolders, GiveVirtualPaths) {
    // Folders such as P_ANDROID, Q_HI, _EVENTS_ and Resources drop out of the path, wherever they
    // stand. In "_EVENTS_board" only the tag goes and "board" stays, and MY_FOLDER is kept, so an
    // underscore alone doesn't make a tag.
    const std::pair<const char*, const char*> cases[] = {
        {"P_ANDROID/DATA/_EVENTS_/Resources/Events.json", "DATA/Events.json"},
        {"Resources/UI/Icon.png", "UI/Icon.png"},
        {"Q_HI/Textures/Icon.png", "Textures/Icon.png"},
        {"_EVENTS_board/Info.json", "board/Info.json"},
        {"MY_FOLDER/Icon.png", "MY_FOLDER/Icon.png"},
    };
    for (const auto& [authored, path] : cases) EXPECT_EQ(ContentUtils::ReformatPathAsVirtual(authored), path);
}

TEST(AuthoredFolders, PathsThatLeaveAreKnown) {
    // Two dots lead upwards only when they are a whole step, so "a..b" and "..a" are ordinary
    // names.
    for (const char* path : {"a/b.txt", "a..b/c", "..a", ""}) EXPECT_TRUE(ContentUtils::StaysInFolder(path)) << path;
    // "a/../../b" goes down one step and up two, which ends outside. Backslashes and drive letters
    // are refused on every platform, not just where they separate paths.
    for (const char* path : {"/etc/passwd", "../a", "a/../../b", "a\\..\\b", "\\a", "C:\\a", "C:a", ".."}) {
        EXPECT_FALSE(ContentUtils::StaysInFolder(path)) << path;
    }
}

TEST(AuthoredFolders, ResolveAVirtualPathForAClient) {
    const TempFolder folder;
    // Both coins have the virtual path Icons/Coin.png and differ only in quality, while the gem
    // exists once and isn't below a Resources folder.
    for (const char* file : {"Q_HI/Icons/Resources/Coin.png", "Q_LO/Icons/Resources/Coin.png", "_EVENTS_/Icons/Gem.png"}) {
        std::filesystem::create_directories(std::filesystem::path(folder.Path() + "/" + file).parent_path());
        engine::WriteFile(folder.Path() + "/" + file, "");
    }
    PermutationSet client;
    client.Quality().SetName("LO");
    using Utils = ContentUtils;
    // A resource path starts below Resources and has no extension, which leaves just "Coin".
    EXPECT_EQ(Utils::TryResolveSingleResourcePathFromVirtualPath("Icons/Coin.png", folder.Path(), client, true), "Coin");
    EXPECT_EQ(Utils::TryResolveSingleFilePathFromVirtualPath("Icons/Coin.png", folder.Path(), {client}, true),
              folder.Path() + "/Q_LO/Icons/Resources/Coin.png");
    EXPECT_EQ(Utils::TryResolveSingleFilePathFromVirtualPath("Icons/Gem.png", folder.Path(), {}, true),
              folder.Path() + "/_EVENTS_/Icons/Gem.png");
    // The gem's file can be found, but it has no resource path. With false as the last argument
    // that gives an empty result, not an exception.
    EXPECT_EQ(Utils::TryResolveSingleResourcePathFromVirtualPath("Icons/Gem.png", folder.Path(), nullptr, false), std::nullopt);
    LogLines log;
    // Without a client nothing chooses between HI and LO. The error has to name both files, so
    // that the clash can be found.
    EXPECT_THROW(Utils::TryResolveSingleFilePathFromVirtualPath("Icons/Coin.png", folder.Path(), {}, true), engine::Error);
    EXPECT_THAT(log.errors, ElementsAre(testing::AllOf(HasSubstr("because 2 resources matched"), HasSubstr("Q_HI/"), HasSubstr("Q_LO/"))));
}

TEST(RealFolders, TellWhetherSomethingWasWrittenSince) {
    const TempFolder folder;
    std::filesystem::create_directories(folder.Path() + "/a/b");
    engine::WriteFile(folder.Path() + "/a/b/new.json", "");
    const engine::DateTime now = engine::DeviceClock().UtcNow();
    const engine::TimeSpan hour = engine::TimeSpan::Hours(1);
    EXPECT_FALSE(BaseUtils::IsRecursiveFolderWriteTimeAfter(folder.Path(), now + hour, "*.json"));
    EXPECT_TRUE(BaseUtils::IsRecursiveFolderWriteTimeAfter(folder.Path(), now - hour, "*.json"));
    // The folders are older than the time, and only the file is newer.
    for (const char* path : {"/a/b", "/a"}) {
        // Only /a/b and /a are set back. The top folder keeps its fresh time, and the "*.txt"
        // check below still expects false, so that time doesn't count.
        std::filesystem::last_write_time(folder.Path() + path, std::filesystem::file_time_type::clock::now() - std::chrono::hours(3));
    }
    EXPECT_TRUE(BaseUtils::IsRecursiveFolderWriteTimeAfter(folder.Path(), now - hour, "*.json"));
    // The one new file is a .json, so the pattern leaves nothing that is newer.
    EXPECT_FALSE(BaseUtils::IsRecursiveFolderWriteTimeAfter(folder.Path(), now - hour, "*.txt"));
}

TEST(HashUtils, GiveTheSameOnEveryDevice) {
    // The é is spelled out as its two UTF-8 bytes, so the hash doesn't depend on how a compiler
    // reads the source file.
    EXPECT_EQ(HashUtils::GetMD5HashStringForString("caf\xC3\xA9"), "333027B148FC48B3494F9B895F9C857A");
    // A missing file gives an empty string, not an exception.
    EXPECT_EQ(HashUtils::GetMD5HashStringForFileAtPath("/none"), "");
    // The seed is fixed to a number. The result of std::hash may differ between libraries, so it
    // couldn't take the place of this function.
    EXPECT_EQ(HashUtils::CreateIntSeedFromString("board-12"), 155644501);
}

TEST(PackManifest, FindsFilesAndAddsUpSizes) {
    PackManifest manifest;
    // A manifest without a root counts as empty.
    EXPECT_EQ(manifest.TotalSize(), 0);
    EXPECT_FALSE(manifest.GetFileManifest("a.txt"));
    // Two files of 10 and 20 at the top and one of 5 in "sub" make 35 in three files.
    manifest.Root = ManifestDirectory{"", {{"a.txt", "", 10}, {"b.txt", "", 20}}, {{"sub", {{"c.txt", "", 5}}, {}}}};
    EXPECT_EQ(manifest.TotalSize(), 35);
    EXPECT_EQ(manifest.TotalFiles(), 3);
    EXPECT_EQ(manifest.GetFileManifest("a.txt")->Size, 10);
    EXPECT_EQ(manifest.GetFileManifest("sub/c.txt")->Size, 5);
    // A path must lead from the root to a file, step by step: a leading slash, a bare "c.txt" from
    // the subfolder and the folder "sub" itself all find nothing.
    for (const char* path : {"", "/a.txt", "c.txt", "sub/a.txt", "none/c.txt", "sub"}) EXPECT_FALSE(manifest.GetFileManifest(path)) << path;
}

TEST(DataQuantity, ReadsAsPeopleSayIt) {
    // A unit holds 1024 of the one below it, and the rest is cut off, not rounded: 1536 bytes are
    // 1.5 KB and read "1 KB".
    const std::pair<std::int64_t, const char*> cases[] = {{1023, "1023 bytes"}, {1536, "1 KB"}, {1048576, "1 MB"}, {-2048, "2 KB"}};
    for (const auto& [bytes, text] : cases) EXPECT_EQ(DataQuantity(bytes).AsIntegerString(), text);
    EXPECT_EQ(DataQuantity(1536).AsFloatString(2), "1.50 KB");
}

}  // namespace
}  // namespace content
