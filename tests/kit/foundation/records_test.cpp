/*
 * Saves small records through DataStoreManager into a temporary folder and reads them back, to
 * show what is left after a crash, a damaged file or a merge. Save and Load build a manager of
 * their own at each call, so a loaded value comes from the files and not from memory.
 * BreakingFileSystem stands between the manager and the disk and ends a save at a chosen step.
 * Such saves run in a child process, and the test's own process then reads what remains. Device
 * records are written as a whole, while player records are kept as patches that carry the time of
 * a change.
 */
#include <gmock/gmock.h>

#include "engine/data/fields.h"
#include "engine/platform/new_file.h"
#include "fake_clock.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/files/staged_file_system.h"
#include "kit/foundation/records/data_store_manager.h"
#include "log_lines.h"
#include "own_process.h"
#include "temp_folder.h"

namespace foundation {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Purse : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Test.Purse";

    int Coins() const { return m_coins; }
    // The name handed to SetField has to match the one in Describe: patches are stored under it,
    // and a merge looks the member up by it.
    void SetCoins(int coins) { SetField(m_coins, coins, "Coins"); }
    const std::string& Owner() const { return m_owner; }
    void SetOwner(std::string owner) { SetField(m_owner, std::move(owner), "Owner"); }

    void Describe(engine::Fields& f) override { f("Coins", m_coins)("Owner", m_owner); }

private:
    int m_coins = 0;
    std::string m_owner;
};

class PlainPurse : public Purse, public UnencryptedDataStoreAttribute {
public:
    // Hides the name inherited from Purse. Files are named after it, so the two types would
    // otherwise write to the same file.
    static constexpr const char* k_typeName = "Test.PlainPurse";
};

// A file system that stops in the middle of its n-th step, with half of the bytes written.
template <class Files>
class BreakingFileSystem : public Files {
public:
    BreakingFileSystem(const std::string& root, int steps, void (*stop)()) : Files(root), m_left(steps), m_stop(stop) {}

    void SaveFile(std::string_view path, std::string_view bytes) override {
        Step();
        // Reached with 0 left only if the next Step is the one that stops. With steps = 1 the
        // first Step passes, half of the bytes are written and the second Step ends the save.
        if (m_left == 0) Files::SaveFile(path, bytes.substr(0, bytes.size() / 2));
        Step();
        Files::SaveFile(path, bytes);
    }
    void ReplaceFileLater(std::string_view source, std::string_view destination) override {
        // A step before and one after the call, so that a save can break off with the old file
        // still in place as well as right after the request to replace it.
        Step();
        Files::ReplaceFileLater(source, destination);
        Step();
    }
    void DeleteFile(std::string_view path) override {
        Step();
        Files::DeleteFile(path);
        Step();
    }

private:
    void Step() {
        // The count goes on below zero, so a stop that throws happens once and later file calls of
        // the same save go through.
        if (m_left-- == 0) m_stop();
    }

    int m_left;
    // A plain function pointer, so what is passed here can't capture anything.
    void (*const m_stop)();
};

class Records : public testing::Test {
protected:
    template <class T>
    static std::shared_ptr<T> Register(DataStoreManager& manager, DatastoreType kind, const engine::IDeviceClock& clock) {
        return kind == DatastoreType::Player ? manager.RegisterPlayerStorage<T>(clock) : manager.RegisterDeviceStorage<T>();
    }

    template <class T>
    bool Save(IFileSystem& stored, DatastoreType kind, int coins) {
        // Encryption is laid over the given file system, so a breaking or failing one also meets
        // the encrypted records.
        EncryptedFileSystem encrypted(stored, "pass phrase", clock);
        DataStoreManager manager(stored, encrypted);
        Register<T>(manager, kind, clock)->SetCoins(coins);
        return manager.Commit<T>();
    }

    template <class T>
    int Load(DatastoreType kind) {
        // Reads through the fixture's ordinary file systems, whatever kind of file system the
        // record was saved with.
        DataStoreManager manager(files, encrypted);
        return Register<T>(manager, kind, clock)->Coins();
    }

    // Saves 200 over 100, and breaks off at each step in turn: the process is killed, or an error is thrown.
    template <class T, class Files>
    void BreakAtEachStep(DatastoreType kind) {
        // SIGKILL can't be caught and runs no destructors, whereas the error unwinds the stack and
        // gives the code a chance to tidy up. The plus signs turn both lambdas into function
        // pointers, as a list needs elements of one type.
        for (void (*stop)() : {+[] { raise(SIGKILL); }, +[] { throw engine::Error("No space left"); }}) {
            int steps = 0;
            for (bool isBroken = true; isBroken; ++steps) {
                // Brings the record back to 100 before each attempt, since the attempt before may
                // have got as far as 200.
                Save<T>(files, kind, 100);
                BreakingFileSystem<Files> breaking(folder.Path(), steps, stop);
                const pid_t process = fork();
                if (process == 0) {
                    try {
                        // The child leaves by _exit, which skips the destructors and exit handlers
                        // copied from the parent. The fixture's members, the folder among them,
                        // belong to the parent.
                        _exit(Save<T>(breaking, kind, 200) ? 0 : 1);
                    } catch (const engine::Error&) {
                        _exit(1);
                    }
                }
                int status = 0;
                waitpid(process, &status, 0);
                // Killed by a signal, an error or a commit that returned false all count as
                // broken. The first attempt that exits with 0 had more steps allowed than a save
                // takes, which ends the loop.
                isBroken = !WIFEXITED(status) || WEXITSTATUS(status) != 0;
                if (isBroken) {
                    // Either the old or the new value is fine. A 0 would mean that the record was
                    // lost.
                    EXPECT_THAT(Load<T>(kind), testing::AnyOf(100, 200)) << "step " << steps;
                } else {
                    EXPECT_EQ(Load<T>(kind), 200);
                }
            }
            // Steps now equals the number of attempts. Four or more means that at least three
            // different places were broken, so the wrapper really was in use.
            EXPECT_GE(steps, 4);
        }
    }

    // Members are initialised from top to bottom: the folder comes before the file systems that
    // take its path, and the clock before the encrypted one that uses it.
    TempFolder folder;
    FakeClock clock;
    LogLines log;
    UnencryptedFileSystem files{folder.Path()};
    EncryptedFileSystem encrypted{folder.Path(), "pass phrase", clock};
};

TEST_F(Records, SurviveAnEndAtEachStepOfASave) {
    BreakAtEachStep<Purse, UnencryptedFileSystem>(DatastoreType::Device);
    BreakAtEachStep<PlainPurse, UnencryptedFileSystem>(DatastoreType::Device);
    BreakAtEachStep<Purse, UnencryptedFileSystem>(DatastoreType::Player);
    BreakAtEachStep<Purse, StagedFileSystem>(DatastoreType::Device);
    BreakAtEachStep<Purse, StagedFileSystem>(DatastoreType::Player);
}

// The bytes may reach the device's storage only later; what was saved is there all the same.
TEST_F(Records, AreThereWhenTheProcessEndsRightAfterASave) {
    for (int saves = 1; saves <= 12; ++saves) {
        RunInOwnProcess([&] {
            StagedFileSystem staged(folder.Path());
            for (int coins = 1; coins <= saves; ++coins) Save<Purse>(staged, DatastoreType::Device, coins);
            // The kill keeps the destructor of the staged file system from running, so nothing can
            // be finished there.
            raise(SIGKILL);
        });
        // The child counts up from 1 again, so a lost last save would show as a smaller number,
        // such as 4 instead of 5.
        EXPECT_EQ(Load<Purse>(DatastoreType::Device), saves);
    }
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

// A purchase changes two records. What is spent in one is saved before what was bought in the other.
TEST_F(Records, ThatBelongTogetherStayTogetherWhereverTheProcessEnds) {
    // A commit takes four steps here, two in SaveFile and two in ReplaceFileLater. With steps = 2
    // the first record's new bytes are written in full, and the process ends before they are asked
    // to replace the old file.
    for (int steps = 2; steps < 32; ++steps) {
        if (steps % 4 == 1) continue;  // here a file would be half written, which only a dead battery can cause
        RunInOwnProcess([&] {
            BreakingFileSystem<StagedFileSystem> breaking(folder.Path(), steps, [] { raise(SIGKILL); });
            EncryptedFileSystem breakingEncrypted(breaking, "pass phrase", clock);
            DataStoreManager manager(breaking, breakingEncrypted);
            const auto spent = manager.RegisterDeviceStorage<Purse>();
            const auto bought = manager.RegisterDeviceStorage<PlainPurse>();
            // Has no end of its own; the kill in the breaking file system ends it.
            for (int coins = 1;; ++coins) {
                spent->SetCoins(coins);
                manager.Commit<Purse>();
                bought->SetCoins(coins);
                manager.Commit<PlainPurse>();
            }
        });
        const int bought = Load<PlainPurse>(DatastoreType::Device);
        // Between the two commits the spent record is one ahead, otherwise they are equal. A
        // bought record that is ahead would be a purchase without payment.
        EXPECT_THAT(Load<Purse>(DatastoreType::Device), testing::AnyOf(bought, bought + 1)) << "step " << steps;
        // The next round starts counting at 1 again and must not find the records of this one.
        files.DeleteDirectory("Datastores");
    }
}

TEST_F(Records, AreNotReadFromAFileThatIsOlder) {
    Save<Purse>(files, DatastoreType::Device, 100);
    DataStoreManager manager(files, encrypted);
    manager.RegisterDeviceStorage<Purse>()->SetCoins(200);
    files.CreateDirectory("Datastores/Test.Purse.staging.ds");  // a folder in the file's place, so that the record can't be saved
    EXPECT_FALSE(manager.Commit<Purse>());
    // The file still says 100. Registering again has to keep the unsaved 200 in memory rather than
    // load the file over it.
    EXPECT_EQ(manager.RegisterDeviceStorage<Purse>()->Coins(), 200);

    files.DeleteDirectory("Datastores/Test.Purse.staging.ds");
    // No commit follows the failed one, yet the Load below finds 200: registering again has also
    // written the change that was still waiting.
    EXPECT_EQ(manager.RegisterDeviceStorage<Purse>()->Coins(), 200);
    EXPECT_EQ(Load<Purse>(DatastoreType::Device), 200);
}

TEST_F(Records, LeaveOneFile) {
    EXPECT_EQ(Load<PlainPurse>(DatastoreType::Device), 0);
    // Loading a record that doesn't exist gives the defaults and creates nothing on disk.
    EXPECT_FALSE(files.DirectoryExists("Datastores"));
    Save<PlainPurse>(files, DatastoreType::Device, 7);
    EXPECT_THAT(files.GetAllFilesRecursively(folder.Path()), ElementsAre(files.GetPath("Datastores/Test.PlainPurse.ds")));
    EXPECT_EQ(files.LoadFile("Datastores/Test.PlainPurse.ds"), R"({"Coins":7,"Owner":""})");
}

TEST_F(Records, KeepUnreadableFilesBeforeSavingOverThem) {
    // The first argument only tells the lambda its type T. The last one is the number of coins
    // expected from the spoilt file.
    const auto check = [&]<class T>(const T&, const char* what, void (*spoil)(std::string& bytes), int coins) {
        SCOPED_TRACE(what);
        const std::string name = std::string("Datastores/") + T::k_typeName;
        // Clears copies kept by the case before, so that the numbering of unreadable files starts
        // at 1 again.
        if (files.DirectoryExists("Datastores")) files.DeleteDirectory("Datastores");
        Save<T>(files, DatastoreType::Device, 100);
        std::string bytes = files.LoadFile(name + ".ds");
        spoil(bytes);
        files.SaveFile(name + ".ds", bytes);

        log.errors.clear();
        EXPECT_EQ(Load<T>(DatastoreType::Device), coins);
        EXPECT_FALSE(log.errors.empty());
        // Loading alone leaves the spoilt file untouched; it is set aside when a save is about to
        // replace it.
        EXPECT_EQ(files.LoadFile(name + ".ds"), bytes);
        // The first save moves the spoilt file away and the second finds a good one, so there is
        // no second copy.
        for (const int saved : {1, 2}) Save<T>(files, DatastoreType::Device, saved);
        EXPECT_EQ(files.LoadFile(name + ".unreadable-1.ds"), bytes);
        EXPECT_FALSE(files.FileExists(name + ".unreadable-2.ds"));
        EXPECT_EQ(Load<T>(DatastoreType::Device), 2);
    };
    // Of the plain record, 20 bytes leave {"Coins":100,"Owner" with the coins still legible. The
    // record is given up as a whole all the same, hence 0.
    const auto cutOff = [](std::string& bytes) { bytes.resize(20); };
    // A single changed bit must lead to the defaults, not to a record with wrong numbers.
    check(Purse(), "flipped bit", [](std::string& bytes) { bytes[40] ^= 1; }, 0);
    check(Purse(), "cut off", cutOff, 0);
    check(PlainPurse(), "cut off", cutOff, 0);
    check(PlainPurse(), "no record", [](std::string& bytes) { bytes = "null"; }, 0);
    // Only the member that doesn't fit is skipped: Coins comes after it and is still read as 5.
    // The error is logged and the file kept even so.
    check(PlainPurse(), "a member of another type", [](std::string& bytes) { bytes = R"({"Owner":{"Name":"Ann"},"Coins":5})"; }, 5);
}

TEST_F(Records, AFileThatCannotBeOpenedIsNotTakenForDamaged) {
    struct LockedFiles : UnencryptedFileSystem {
        using UnencryptedFileSystem::UnencryptedFileSystem;
        std::string LoadFile(std::string_view) const override { throw engine::Error("Permission denied"); }
    } locked(folder.Path());
    Save<PlainPurse>(files, DatastoreType::Device, 7);
    // The save must fail here. Starting from defaults would replace a good record with 0 coins
    // just because it couldn't be read at this moment.
    EXPECT_THROW(Save<PlainPurse>(locked, DatastoreType::Device, 0), engine::Error);
    EXPECT_THAT(files.GetAllFilesRecursively(folder.Path()), testing::SizeIs(1));
    EXPECT_EQ(Load<PlainPurse>(DatastoreType::Device), 7);
}

// The device never gives these bytes back, so the game must go on without the record.
TEST_F(Records, AFileWhoseBytesTheDeviceHasLostIsTakenForDamaged) {
    struct WornOutFiles : UnencryptedFileSystem {
        using UnencryptedFileSystem::UnencryptedFileSystem;
        std::string LoadFile(std::string_view path) const override {
            // EIO is what sets this failure apart from the locked file above: here the save goes
            // ahead with a new record, there it throws.
            errno = EIO;
            engine::FailOnFile(std::string(path), "read");
        }
    } wornOut(folder.Path());
    for (const DatastoreType kind : {DatastoreType::Device, DatastoreType::Player}) {
        Save<Purse>(files, kind, 7);
        EXPECT_TRUE(Save<Purse>(wornOut, kind, 8));
        EXPECT_EQ(Load<Purse>(kind), 8);
    }
    EXPECT_TRUE(files.FileExists("Datastores/Test.Purse.unreadable-1.ds"));
}

TEST_F(Records, OnlyTheRegisteredInstanceIsSaved) {
    DataStoreManager manager(files, encrypted);
    EXPECT_THROW(manager.Get<Purse>(), engine::Error);
    EXPECT_THROW(manager.Commit<Purse>(), engine::Error);
    const auto purse = manager.RegisterDeviceStorage<Purse>();
    EXPECT_EQ(manager.Get<Purse>(), purse);
    // A second instance is refused with a logged error rather than an exception, and no file
    // appears.
    manager.Commit(Purse());
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Provided instance is not the active storage for Test.Purse, won't save")));
    EXPECT_FALSE(files.FileExists("Datastores/Test.Purse.ds"));
    manager.Commit(*purse);
    manager.Delete<Purse>();
    EXPECT_FALSE(files.FileExists("Datastores/Test.Purse.ds"));
    EXPECT_FALSE(manager.Exists<Purse>());
}

TEST_F(Records, PlayerRecordsMergeByTheTimeOfEachChange) {
    DataStoreManager manager(files, encrypted);
    auto purse = manager.RegisterPlayerStorage<Purse>(clock);
    manager.Commit<Purse>();
    EXPECT_FALSE(files.DirectoryExists("Datastores")) << "nothing changed, so nothing is written";

    purse->SetCoins(1);
    purse->SetCoins(2);
    manager.Commit<Purse>();
    clock.Advance(engine::TimeSpan::Hours(2));
    purse->SetOwner("Ann");
    manager.Commit<Purse>();
    DataStoreLoader loader(files, encrypted);
    const auto patches = loader.LoadPatches(RecordType::Of<Purse>());
    ASSERT_EQ(patches.Count(), 2);
    // Both changes of Coins fell into one commit, so a single patch holds the last value, 2. Owner
    // went into the second patch, two hours later.
    EXPECT_EQ(patches[0].Patches, (engine::OrderedMap<std::string, engine::Value>{{"Coins", 2}}));

    // Lies between the two saved patches: an hour after Coins became 2 and an hour before Owner
    // became Ann.
    DataStorePatch older(clock.now - engine::TimeSpan::Hours(1));
    older.Set("Coins", "3");
    older.Set("Owner", "Bob");
    older.Set("Unknown", 1);
    DataStorePatch sameTime(clock.now);
    sameTime.Set("Coins", 4.5);
    // The newer patch is passed first to show that times decide, not the order in the list. Coins
    // goes from 2 to "3" to 4.5, which an int holds as 4, and Bob loses to the later Ann.
    manager.Synchronise<Purse>({sameTime, older});
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Property Unknown was not found on type")));
    purse = manager.Get<Purse>();
    EXPECT_EQ(purse->Coins(), 4);
    EXPECT_EQ(purse->Owner(), "Ann");
    EXPECT_THAT(files.GetAllFilesRecursively(folder.Path()), ElementsAre(files.GetPath("Datastores/Test.Purse.ds")));
    EXPECT_EQ(Load<Purse>(DatastoreType::Player), 4);
}

}  // namespace
}  // namespace foundation
