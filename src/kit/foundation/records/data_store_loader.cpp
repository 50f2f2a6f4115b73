/*
 * Stores records as JSON text in up to three files per type: the whole or synchronised record, a
 * player's latest record, and the patches since the last synchronisation. Loading goes through
 * ReadNewest, which picks the staging or production file and parses it, then ReadWhatFits, which
 * fills the object and gathers what doesn't fit. Saving goes through WriteFile, which writes the
 * staging file before it touches the old one. Both sides share m_unreadable: loading puts path
 * names in, and the next write takes them out and sets the old file aside.
 */
#include "kit/foundation/records/data_store_loader.h"

#include "engine/data/members.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/foundation/records/lenient_reader.h"

namespace foundation {

namespace {

const std::string k_production = ".ds";
const std::string k_staging = ".staging.ds";

// A type named Game.Score has the path names Datastores/Game.Score, Datastores/Game.Score-latest
// and Datastores/Game.Score-patches; the endings .ds and .staging.ds are added where a file is
// used.
std::string PathNameOf(const RecordType& type) { return std::string(DataStoreLoader::k_folder) + "/" + type.name; }
std::string LatestOf(const RecordType& type) { return PathNameOf(type) + "-latest"; }
std::string PatchesOf(const RecordType& type) { return PathNameOf(type) + "-patches"; }

const auto s_loaderDebug = DebugManager::GetDebug<DataStoreManager>();

std::optional<engine::Value> TryParse(const std::string& text, const std::string& path) {
    try {
        if (!text.empty()) return engine::ParseJson(text);
        s_loaderDebug.Error("The record file " + path + " is empty, damaged or was written with another pass phrase");
    } catch (const std::exception& error) {
        s_loaderDebug.Error("The record file " + path + " can't be read: " + error.what());
    }
    return std::nullopt;
}

}  // namespace

std::optional<std::string> DataStoreLoader::GetFileBytes(const RecordType& type, const std::string& path) const {
    return (type.isEncrypted ? m_encryptedFileSystem : m_fileSystem).TryLoadFile(path);
}

void DataStoreLoader::DeleteStagingFile(const std::string& pathName) { m_fileSystem.DeleteFile(pathName + k_staging); }

// Moving and deleting go through the plain file system even for encrypted records, so both file
// systems have to find the same file under the same path.
void DataStoreLoader::CopyStagingFileToProductionFile(const std::string& pathName) {
    m_fileSystem.ReplaceFileLater(pathName + k_staging, pathName + k_production);
}

bool DataStoreLoader::WriteToStagingFile(const RecordType& type, const std::string& text, const std::string& pathName) {
    (type.isEncrypted ? m_encryptedFileSystem : m_fileSystem).SaveFile(pathName + k_staging, text);
    return true;
}

std::optional<engine::Value> DataStoreLoader::ReadNewest(const RecordType& type, const std::string& pathName) {
    // A file that exists but can't be opened may be sound, so the error is passed on: it ends the load, and no fresh record
    // replaces the file.
    if (const auto text = GetFileBytes(type, pathName + k_staging)) {
        // A staging file means that a save was cut off, or is still on its way. It counts if the whole record was written.
        if (auto json = TryParse(*text, pathName + k_staging)) {
            CopyStagingFileToProductionFile(pathName);
            return json;
        }
        DeleteStagingFile(pathName);
    }
    const auto text = GetFileBytes(type, pathName + k_production);
    if (!text) return std::nullopt;
    auto json = TryParse(*text, pathName + k_production);
    // A missing file has returned above without a mark. Only one that is there and fails to parse
    // is marked, so that WriteFile keeps it.
    if (!json) m_unreadable.insert(pathName);
    return json;
}

template <class Read>
void DataStoreLoader::ReadWhatFits(const std::string& pathName, Read read) {
    LenientReader reader;
    try {
        read(reader);
    } catch (const engine::DataError& error) {
        reader.problems += error.what();
    }
    if (reader.problems.empty()) return;
    s_loaderDebug.Error("The record file " + pathName + k_production + " doesn't fit in full: " + reader.problems);
    m_unreadable.insert(pathName);
}

// Returns null only when nothing could be parsed. A record that fits in part is still returned,
// with the values from create() in the members that weren't read.
std::shared_ptr<DataStoreBase> DataStoreLoader::LoadStorageDirect(const RecordType& type, const std::string& pathName) {
    const auto json = ReadNewest(type, pathName);
    if (!json) return nullptr;
    auto record = type.create();
    ReadWhatFits(pathName, [&](engine::DataReader& reader) { engine::ReadMembers(*record, *json, reader); });
    return record;
}

std::shared_ptr<DataStoreBase> DataStoreLoader::LoadStorage(const RecordType& type, DatastoreType kind) {
    if (kind == DatastoreType::Player) {
        if (auto latest = LoadStorageDirect(type, LatestOf(type))) return latest;
    }
    return LoadLastSynchronised(type);
}

std::shared_ptr<DataStoreBase> DataStoreLoader::LoadLastSynchronised(const RecordType& type) {
    auto record = LoadStorageDirect(type, PathNameOf(type));
    return record ? record : type.create();
}

engine::List<DataStorePatch> DataStoreLoader::LoadPatches(const RecordType& type) {
    engine::List<DataStorePatch> patches;
    if (const auto json = ReadNewest(type, PatchesOf(type))) {
        ReadWhatFits(PatchesOf(type),
                     [&](engine::DataReader& reader) { engine::TypeOf<decltype(patches)>().Read(&patches, *json, reader); });
    }
    return patches;
}

bool DataStoreLoader::IsUnreadable(const RecordType& type) const { return m_unreadable.contains(PathNameOf(type)); }

void DataStoreLoader::MarkUnreadable(const RecordType& type) { m_unreadable.insert(PathNameOf(type)); }

void DataStoreLoader::KeepUnreadableFile(const std::string& pathName) {
    int number = 1;
    // Computed anew at each call, so the loop tries the next number: with .unreadable-1.ds taken,
    // the file becomes .unreadable-2.ds.
    const auto name = [&] { return pathName + ".unreadable-" + std::to_string(number) + k_production; };
    while (FileExists(name())) ++number;
    m_fileSystem.MoveFile(pathName + k_production, name());
    s_loaderDebug.Error("The record file " + pathName + k_production + " is kept as " + name());
}

void DataStoreLoader::WriteFile(const RecordType& type, const std::string& text, const std::string& pathName) {
    if (!WriteToStagingFile(type, text, pathName)) return;
    // The staging file is written by now, so if the program ends after the old file is moved away,
    // ReadNewest still finds the new record. The erase clears the mark, so later saves replace the
    // file as usual.
    if (m_unreadable.erase(pathName) > 0 && FileExists(pathName + k_production)) KeepUnreadableFile(pathName);
    CopyStagingFileToProductionFile(pathName);
}

void DataStoreLoader::SaveStorage(const RecordType& type, const DataStoreBase& record) {
    WriteFile(type, engine::WriteJson(engine::WriteMembers(record)), PathNameOf(type));
}

void DataStoreLoader::SaveStoragePlayer(const RecordType& type, const DataStoreBase& record, const DataStorePatch& patch) {
    engine::List<DataStorePatch> patches;
    // Stored patches count only beside a latest record. Without one the list starts empty, even if
    // an old patch file is still there.
    if (FileExists(LatestOf(type) + k_production)) patches = LoadPatches(type);
    patches.Add(patch);
    // The patches go first: if the program ends between the two writes, the list may hold a change
    // that the latest record lacks, but not the reverse, which would hide that change from the
    // next synchronisation.
    WriteFile(type, engine::WriteJson(engine::TypeOf<decltype(patches)>().Write(&patches, {}), true), PatchesOf(type));
    WriteFile(type, engine::WriteJson(engine::WriteMembers(record), true), LatestOf(type));
}

void DataStoreLoader::SaveStoragePlayerSynchronised(const RecordType& type, const DataStoreBase& record) {
    // Writes the synchronised record before it deletes the local one: as long as the local one is there, it is the one that is
    // read.
    WriteFile(type, engine::WriteJson(engine::WriteMembers(record), true), PathNameOf(type));
    if (!FileExists(LatestOf(type) + k_production)) return;
    // The latest record goes first: if the patches outlive it, SaveStoragePlayer starts a new list
    // instead of adding to them.
    m_fileSystem.DeleteFile(LatestOf(type) + k_production);
    m_fileSystem.DeleteFile(PatchesOf(type) + k_production);
}

void DataStoreLoader::DeleteStorage(const RecordType& type) {
    // Covers up to six files, three path names with two endings each. Files that
    // KeepUnreadableFile renamed are not among them and stay.
    for (const std::string& pathName : {PathNameOf(type), LatestOf(type), PatchesOf(type)}) {
        // Deletes the staging file first: if the program ends here, the production file still holds a whole record.
        for (const std::string& ending : {k_staging, k_production}) {
            if (FileExists(pathName + ending)) m_fileSystem.DeleteFile(pathName + ending);
        }
    }
}

}  // namespace foundation
