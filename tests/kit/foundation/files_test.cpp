/*
 * Tests the plain, staged and encrypted file systems against real temporary folders, and the
 * helpers that make a change of many files whole or undone. Files are mostly written through one
 * object and checked through its listing or through a second object on the same folder. The
 * encryption tests use this to look at the stored bytes: an UnencryptedFileSystem reads or damages
 * what an EncryptedFileSystem writes or loads. Time comes from a FakeClock and waiting from a
 * MainLoop that the test drives itself.
 */
#include <gmock/gmock.h>
#include <sstream>

#include "engine/base/main_loop.h"
#include "fake_clock.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/files/one_step_change.h"
#include "kit/foundation/files/staged_file_system.h"
#include "log_lines.h"
#include "temp_folder.h"

namespace foundation {
namespace {

using testing::ElementsAre;

// The two samples below can be read only with this phrase, so changing it means making them anew.
const std::string k_passPhrase = "a-pass-phrase-of-41-characters-for-tests!";

// Takes two digits for each byte, so "0100" gives the bytes 1 and 0. The number of digits has to
// be even, since a single last digit would become a byte of its own.
std::string FromHex(std::string_view digits) {
    std::string bytes;
    for (std::size_t i = 0; i < digits.size(); i += 2) bytes += static_cast<char>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));
    return bytes;
}

// {"Coins":100} in both versions of the format, made with other tools.
const std::string k_version1 = FromHex("0100000015cd0eae9ea1da08ccefd73e750dbf0a3c172b2f6559f5daae8983f1f864cd1648917490c36477ce");
const std::string k_version2 = FromHex("0200000015cd0eae9ea1da08ccefd73e750dbf0a3c172b2f6559f5dae8fae54d346016f649b58591062ddbf6");

TEST(Files, PathsStayBelowTheRoot) {
    // GetPath only joins and turns backslashes round; it lets an absolute path through without the
    // root. The refusal of paths outside comes when a file is accessed, as FileExists shows below.
    const UnencryptedFileSystem files("/data/game");
    const struct {
        const char *relative, *path;
    } k_paths[] = {
        {"Datastores\\A.ds", "/data/game/Datastores/A.ds"},
        {"", "/data/game"},
        {"/elsewhere\\B", "/elsewhere/B"},
    };
    for (const auto& [relative, path] : k_paths) EXPECT_EQ(files.GetPath(relative), path);
    EXPECT_EQ(files.ConvertToRelativePath("/data/game/a/b.txt"), "a/b.txt");
    // A path that isn't below the root comes back unchanged, with no error.
    EXPECT_EQ(files.ConvertToRelativePath("/data/other/b.txt"), "/data/other/b.txt");

    // "../game2/x" leads to /data/game2/x, which begins with the same letters as the root, so
    // comparing the beginning of the text alone would let it pass.
    for (const char* outside : {"../other", "a/../../b", "/etc/passwd", "..\\other", "../game2/x"}) {
        EXPECT_THROW(files.FileExists(outside), engine::Error) << outside;
    }
    // Going up is allowed as long as the path stays below the root; here the file is merely
    // absent.
    EXPECT_FALSE(files.FileExists("a/../b"));
}

TEST(Files, SaveMoveCopyAndDelete) {
    const TempFolder folder;
    UnencryptedFileSystem files(folder.Path());

    files.SaveFile("a/b/one.txt", "a longer text");
    // Shorter than the text before it, so that a rest of the old contents would show.
    files.SaveFile("a/b/one.txt", "text");
    EXPECT_EQ(files.LoadFile("a/b/one.txt"), "text");
    files.SaveFile("a/empty", "");
    EXPECT_EQ(files.LoadFile("a/empty"), "");
    EXPECT_EQ(files.CalculateFileChecksum("a/empty"), "d41d8cd98f00b204e9800998ecf8427e");

    // Moving refuses to replace a file, whereas CopyFileAndOverwrite further down does replace it.
    EXPECT_THROW(files.MoveFile("a/b/one.txt", "a/empty"), std::exception);
    files.MoveFile("a/b/one.txt", "a/two.txt");
    std::istringstream stream("skipped rest");
    // Skips the eight characters of "skipped ", because the copy has to begin where the stream
    // stands and not at its start.
    stream.ignore(8);
    files.CopyStreamToPath(stream, files.GetPath("a/two.txt"));
    EXPECT_EQ(files.LoadFile("a/two.txt"), "rest");
    files.CopyFileAndOverwrite("a/two.txt", "a/empty");
    // The folder a/b is empty by now and isn't listed, as only files count.
    EXPECT_THAT(files.GetAllFilesRecursively(folder.Path()), ElementsAre(files.GetPath("a/empty"), files.GetPath("a/two.txt")));

    // A missing file in an existing folder counts as deleted already, but a missing folder is an
    // error.
    files.DeleteFile("a/missing");
    EXPECT_THROW(files.DeleteFile("missing/file"), std::exception);
    EXPECT_THROW(files.LoadFile("a/missing"), std::exception);
    EXPECT_THROW(files.LoadFile("a"), std::exception);
    EXPECT_THROW(files.CalculateFileChecksum("a/missing"), std::exception);
    EXPECT_THROW(files.MoveFile("a/missing", "a/new"), std::exception);
    files.DeleteDirectory("a");
    EXPECT_FALSE(files.DirectoryExists("a"));
}

// A folder can be named after the player, and the error's text goes to the log.
TEST(Files, AFolderThatCannotBeMadeIsNotNamedInTheError) {
    const TempFolder folder;
    UnencryptedFileSystem plain(folder.Path());
    StagedFileSystem staged(folder.Path());
    plain.SaveFile("Anna", "a file in the folder's place");
    for (IFileSystem* files : std::initializer_list<IFileSystem*>{&plain, &staged}) {
        EXPECT_THAT([&] { files->SaveFile("Anna/items.data", ""); },
                    testing::ThrowsMessage<engine::Error>("Can't write items.data: Not a directory"));
    }
}

class Janitor : public engine::Living {
public:
    // Counts the call before it gives way to the loop, so the counter tells how often the deletion
    // asked for a rest.
    engine::Task<> Rest() {
        ++rests;
        co_await engine::Yield();
    }
    int rests = 0;
};

TEST(Files, FilteredDeletionsRestAfterEachEntry) {
    const TempFolder folder;
    UnencryptedFileSystem files(folder.Path());
    for (const char* path : {"c/1.old", "c/2.new", "c/3.old", "c/d/4.old", "c/e/5.new"}) files.SaveFile(path, "x");

    engine::MainLoop loop;
    Janitor janitor;
    const auto rest = [&] { return janitor.Rest(); };
    // Only files directly in "c" are looked at: 1.old, 2.new and 3.old. That makes three rests,
    // though 2.new is kept, and c/d/4.old survives despite its ending.
    const auto deletion =
        files.DeleteFilteredFilesInDirectory("c", [](const auto& name, const auto&) { return name.ends_with(".old"); }, rest);
    EXPECT_FALSE(deletion.IsCompleted());
    while (!deletion.IsCompleted()) loop.Pass();
    EXPECT_EQ(janitor.rests, 3);

    // With an empty rest function the task never waits for the loop, so its result can be taken at
    // once.
    files.DeleteFilteredDirectoriesInDirectory("c", [](const auto& path) { return path.ends_with("/e"); }, {}).Result();
    EXPECT_THAT(files.GetAllFilesRecursively(folder.Path()), ElementsAre(files.GetPath("c/2.new"), files.GetPath("c/d/4.old")));
}

TEST(Files, AChangeOfManyIsWholeOrUndone) {
    const TempFolder folder, cutOff;
    UnencryptedFileSystem files(folder.Path()), found(cutOff.Path());
    // The length is given because the text starts with a zero byte, where a plain literal would
    // end. The last byte is no valid UTF-8, and both have to survive a backup that is kept as
    // JSON.
    const std::string old("\0 old \xff", 7);
    for (const char* path : {"a/changed", "a/deleted", "elsewhere/file"}) files.SaveFile(path, old);
    // Covers the three kinds of change: a file rewritten, a file deleted, and a file made in a
    // folder that doesn't exist yet.
    const auto change = [&] {
        files.SaveFile("a/changed", "new");
        files.DeleteFile("a/deleted");
        files.SaveFile("b/made", "new");
    };
    const auto breakOff = [&] {
        change();
        throw engine::Error("No room");
    };
    // The exception reaches the caller, but only after the files are back as they were.
    EXPECT_THROW(TryChangeInOneStep(files, {"a", "b"}, breakOff), engine::Error);
    // A folder in the file's place, so that the file can't be written.
    std::filesystem::create_directory(files.GetPath("RoomForChange.json"));
    // Without room for the change the function returns false and the files stay untouched, so the
    // listing below has no b/made.
    EXPECT_FALSE(TryChangeInOneStep(files, {"a", "b"}, change));
    std::filesystem::remove(files.GetPath("RoomForChange.json"));
    EXPECT_THAT(files.GetAllFilesRecursively(folder.Path()),
                ElementsAre(files.GetPath("a/changed"), files.GetPath("a/deleted"), files.GetPath("elsewhere/file")));
    EXPECT_EQ(files.LoadFile("a/changed"), old);

    EXPECT_TRUE(TryChangeInOneStep(files, {"a", "b"}, [&] {
        change();
        files.SaveFile("elsewhere/file", "new");
        // Copies everything while the change is still running, backup included. The copy is what a
        // program that ended at this moment would find at its next start.
        std::filesystem::copy(folder.Path(), cutOff.Path(), std::filesystem::copy_options::recursive);
    }));
    // The change was completed, so there is nothing to undo and the new contents stay.
    UndoUnfinishedChange(files);
    EXPECT_EQ(files.LoadFile("a/changed"), "new");
    // Such a backup must neither be applied nor stay behind: the listing below no longer has it.
    files.SaveFile("BeforeChange.json", R"({"a": {"a/chan)");  // a backup that was cut off while it was written
    UndoUnfinishedChange(files);
    EXPECT_THAT(files.GetAllFilesRecursively(folder.Path()),
                ElementsAre(files.GetPath("a/changed"), files.GetPath("b/made"), files.GetPath("elsewhere/file")));

    // Here the backup is whole, so "a" and "b" go back to their old state and b/made disappears.
    // The file in "elsewhere" keeps its new text, because that folder wasn't named in the call.
    UndoUnfinishedChange(found);
    EXPECT_THAT(found.GetAllFilesRecursively(cutOff.Path()),
                ElementsAre(found.GetPath("a/changed"), found.GetPath("a/deleted"), found.GetPath("elsewhere/file")));
    for (const char* path : {"a/changed", "a/deleted"}) EXPECT_EQ(found.LoadFile(path), old);
    EXPECT_EQ(found.LoadFile("elsewhere/file"), "new");
}

TEST(EncryptedFiles, ReadWhatOtherToolsWrote) {
    const TempFolder folder;
    const FakeClock clock;
    UnencryptedFileSystem stored(folder.Path());
    const EncryptedFileSystem files(folder.Path(), k_passPhrase, clock);
    for (const std::string& bytes : {k_version1, k_version2}) {
        stored.SaveFile("account", bytes);
        EXPECT_EQ(files.LoadFile("account"), R"({"Coins":100})");
    }
}

TEST(EncryptedFiles, EachSaveHasItsOwnKey) {
    const TempFolder folder;
    FakeClock clock;
    const UnencryptedFileSystem stored(folder.Path());
    EncryptedFileSystem files(folder.Path(), k_passPhrase, clock);

    files.SaveFile("empty", "");
    // Even an empty text takes 44 bytes, as many as each of the samples above.
    EXPECT_EQ(stored.LoadFile("empty").size(), 44u);
    EXPECT_EQ(files.LoadFile("empty"), "");

    const std::string contents(100'000, 'x');
    files.SaveFile("a", contents);
    clock.Advance(engine::TimeSpan{1});
    files.SaveFile("b", contents);
    // Contents and pass phrase are the same for both files, yet what is stored after the first 28
    // bytes must differ.
    EXPECT_NE(stored.LoadFile("a").substr(28), stored.LoadFile("b").substr(28));
    EXPECT_EQ(files.LoadFile("a"), contents);
    EXPECT_EQ(files.LoadFile("b"), contents);
    files.SaveFileV1("a", "old format");
    // The first byte holds the version of the format, and LoadFile reads either version without
    // being told which.
    EXPECT_EQ(stored.LoadFile("a")[0], 1);
    EXPECT_EQ(files.LoadFile("a"), "old format");
}

TEST(EncryptedFiles, ReadAsEmptyWhenDamaged) {
    const TempFolder folder;
    const FakeClock clock;
    const LogLines log;
    UnencryptedFileSystem stored(folder.Path());
    const EncryptedFileSystem files(folder.Path(), k_passPhrase, clock);

    // Flips one bit at a time. Steps of seven are shorter than a byte, so each of the 44 bytes is
    // hit at least once, and in the course of the loop each of the eight bit positions too.
    for (std::size_t bit = 0; bit < 8 * k_version2.size(); bit += 7) {
        std::string bytes = k_version2;
        bytes[bit / 8] = static_cast<char>(bytes[bit / 8] ^ (1 << bit % 8));
        stored.SaveFile("account", bytes);
        EXPECT_EQ(files.LoadFile("account"), "") << "bit " << bit;
    }
    for (const std::size_t size : {0, 27, 28, 43}) {
        stored.SaveFile("account", k_version2.substr(0, size));
        EXPECT_EQ(files.LoadFile("account"), "") << size << " bytes";
    }
    stored.SaveFile("account", k_version2);
    // A wrong pass phrase looks like damage to the caller: an empty text, no exception.
    EXPECT_EQ(EncryptedFileSystem(folder.Path(), "another", clock).LoadFile("account"), "");
}

}  // namespace
}  // namespace foundation
