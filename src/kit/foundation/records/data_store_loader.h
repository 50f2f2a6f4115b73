#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/base/list.h"
#include "kit/foundation/files/file_system.h"
#include "kit/foundation/records/data_store_patch.h"
#include "kit/foundation/records/record_type.h"

namespace foundation {

// Cache and device records are saved whole; player records also keep their changes until the next synchronisation.
enum class DatastoreType { Cache, Device, Player };

// The files of records. Each is written to a staging file and then moved over the old one, so whenever the program ends,
// the old record or the new one is read back. What can't be read never ends the game and is never lost: it is logged, a
// fresh record takes its place, and the next save keeps the old file under another name.
class DataStoreLoader {
public:
    static constexpr const char* k_folder = "Datastores";

    DataStoreLoader(IFileSystem& fileSystem, IFileSystem& encryptedFileSystem)
        : m_fileSystem(fileSystem), m_encryptedFileSystem(encryptedFileSystem) {}
    virtual ~DataStoreLoader() = default;

    std::shared_ptr<DataStoreBase> LoadStorage(const RecordType& type, DatastoreType kind);
    // The record as it was when it was last saved whole or synchronised.
    std::shared_ptr<DataStoreBase> LoadLastSynchronised(const RecordType& type);
    void SaveStorage(const RecordType& type, const DataStoreBase& record);
    void DeleteStorage(const RecordType& type);

    // Whether there is a file that was not read, or not in full, and has not been replaced since.
    bool IsUnreadable(const RecordType& type) const;
    // Takes the record's file for unreadable, for whoever finds that what it holds makes no sense.
    void MarkUnreadable(const RecordType& type);

    // The changes since the last synchronisation.
    engine::List<DataStorePatch> LoadPatches(const RecordType& type);
    // Saves the current record, and one more patch that led to it.
    void SaveStoragePlayer(const RecordType& type, const DataStoreBase& record, const DataStorePatch& patch);
    void SaveStoragePlayerSynchronised(const RecordType& type, const DataStoreBase& record);

protected:
    // Whether a record has a file of that name. Path names lack the ending: ".ds", or ".staging.ds" while a save is under way.
    virtual bool FileExists(const std::string& path) const { return m_fileSystem.FileExists(path); }
    // The bytes of a record's file; none when there is no such file. This doesn't wait for the device, so the staging file is asked
    // for first.
    virtual std::optional<std::string> GetFileBytes(const RecordType& type, const std::string& path) const;
    virtual void DeleteStagingFile(const std::string& pathName);
    virtual void CopyStagingFileToProductionFile(const std::string& pathName);
    // Writes a record's new version to its staging file. When this returns false, the record's file stays as it is.
    virtual bool WriteToStagingFile(const RecordType& type, const std::string& text, const std::string& pathName);

private:
    std::optional<engine::Value> ReadNewest(const RecordType& type, const std::string& pathName);
    std::shared_ptr<DataStoreBase> LoadStorageDirect(const RecordType& type, const std::string& pathName);
    // Runs the reading; members that don't fit keep their value.
    template <class Read>
    void ReadWhatFits(const std::string& pathName, Read read);

    void WriteFile(const RecordType& type, const std::string& text, const std::string& pathName);
    void KeepUnreadableFile(const std::string& pathName);

    IFileSystem& m_fileSystem;
    IFileSystem& m_encryptedFileSystem;
    std::set<std::string> m_unreadable;  // path names of files that were not read, or not in full
};

}  // namespace foundation
