/*
 * Brings the file objects and a folder on the device into line with a manifest. A load asks for
 * the purge of files no longer listed, creates objects for new entries, sweeps away what belongs
 * to no object and then initialises the new files. Two maps share the objects: the one by id owns
 * them, the other finds them by path. A purged file leaves both in Update, after its report has
 * set a latch. TypeFilteredFileCatalog passes calls on to catalogs registered by type.
 */
#include "services/dlc/dlc_file_catalog.h"

#include <map>
#include <set>

#include "engine/base/enum_names.h"
#include "kit/foundation/utils/yield_alarm_clock.h"
#include "services/dlc/dlc_environment.h"
#include "services/dlc/dlc_file_zip.h"
#include "services/dlc/file_loader.h"
#include "services/dlc/manifests/content_manifests.h"

namespace dlc {

using engine::Maybe;
using engine::Task;
using foundation::YieldAlarmClock;

namespace {

constexpr std::int64_t k_catalogSliceMS = 200;

// The paths that an entry needs on the device: the file's and, for a package, that of the folder into which it is unpacked.
std::vector<std::string> PlacesOf(const IDLCFileManifestInterface& entry, const std::string& folder) {
    const std::string file = FileLoader::GetDestinationFilepath(folder, entry.GetSourceURL(), entry.GetDLCFileType());
    return entry.GetDLCFileType() == DLCFile::Type::Zip ? std::vector{file, DLCFileZip::GetInstallPath(file)} : std::vector{file};
}

// Former versions kept events' files under their plain names. Fetched anew, they would be installed only after the next level, and their
// events would be gone until then.
void TakeOver(foundation::IFileSystem& files, const std::string& formerPath, const std::string& path) {
    const std::string former = files.ConvertToRelativePath(formerPath), next = files.ConvertToRelativePath(path);
    if (files.FileExists(former) && !files.FileExists(next)) files.MoveFileAndOverwrite(former, next);
}

}  // namespace

std::vector<std::string> IDLCFileCatalog::GetDLCFileIdsForFilter(const DLCFileFilterDelegate& filter) const {
    std::vector<DLCFile*> files;
    GetDLCFilesForFilter(filter, files);
    std::vector<std::string> ids;
    for (const DLCFile* file : files) ids.push_back(file->Id());
    return ids;
}

std::int64_t IDLCFileCatalog::GetDownloadSizeForFilter(const DLCFileFilterDelegate& filter) const {
    std::vector<DLCFile*> files;
    GetDLCFilesForFilter(filter, files);
    std::int64_t size = 0;
    for (const DLCFile* file : files) size += file->DownloadSize();
    return size;
}

DLCFileFilterDelegate IDLCFileCatalog::InState(DLCFile::FSMState state) {
    // The state is captured by value, so the filter can be kept after this call has returned.
    return [state](const DLCFile& file) { return file.State() == state; };
}

DLCFileCatalog::DLCFileCatalog(ManifestType manifestType, std::string builtInDlcFilesDirectory, const DLCEnvironment& environment)
    : m_manifestType(manifestType), m_builtInDlcFilesDirectory(std::move(builtInDlcFilesDirectory)), m_environment(environment) {}

Task<> DLCFileCatalog::LoadDLCManifest(std::shared_ptr<const IDLCManifestInterface> manifest, bool useChecksum) {
    // Held until the coroutine ends, listeners' tasks included. A listener's task that waited for
    // another load of this catalog would wait for this lock, and neither would end.
    const auto held = co_await m_loadLock.Take();
    YieldAlarmClock clock(m_environment.clock, k_catalogSliceMS, true, "DLCFileCatalog.LoadDLCManifest");
    co_await clock.IterateThroughYieldableCollection(Files(), [&](const auto& file) {
        // A file that can't go at once stays in the maps, and its paths stay taken, until it
        // reports ReadyToPurge.
        if (!manifest->ContainsDLCFileManifest(file->Id())) file->RequestPurge();
    });
    Update();  // drops files that are gone already, so that their names can be used again

    const bool hasChecksums = m_manifestType != ManifestType::EventContent;
    const FileLoader loader{m_environment,
                            m_environment.fileSystem.GetPath(InstallDirectory(m_manifestType)),
                            m_builtInDlcFilesDirectory,
                            useChecksum && hasChecksums,
                            {this, &DLCFileCatalog::NotifyDlcFileError}};
    // for each path on the device, the addresses of the entries that ask for it
    std::map<std::string, std::set<std::string>> addresses;
    // Counted before the new files are created, so that the first of two rivals gets a unique name
    // as well as the second. If two addresses lead to "pack.zip", its set holds two and both are
    // contested; one address listed twice leaves one.
    for (const IDLCFileManifestInterface* entry : manifest->GetAssetList()) {
        for (const std::string& place : PlacesOf(*entry, loader.installBaseFolderPath)) addresses[place].insert(entry->GetSourceURL());
    }
    co_await clock.IterateThroughYieldableCollection(manifest->GetAssetList(), [&](const IDLCFileManifestInterface* entry) {
        // Ids are compared with source addresses. A file known from an earlier load keeps its
        // object and its state, and a repeated entry finds the one created just before.
        if (!entry->IsValid() || m_dlcFilesMapById.Contains(entry->GetSourceURL())) return;
        // A file keeps its plain name only if no other entry asks for the same one; otherwise each gets a name made of its address.
        // So the next start finds the same file under it, in whatever order they are listed. Files without a checksum always get
        // such a name: whatever lies under a plain name would pass for them.
        const auto places = PlacesOf(*entry, loader.installBaseFolderPath);
        const bool isContested = std::ranges::any_of(
            places, [&](const std::string& place) { return addresses[place].size() > 1 || m_dlcFilesMapByDestination.contains(place); });
        const std::string unique =
            FileLoader::GetUniqueFilepath(loader.installBaseFolderPath, entry->GetSourceURL(), entry->GetDLCFileType());
        engine::Guarded(entry->GetSourceURL(), [&] {
            // Has to happen before DeleteUnreferencedFiles, which would remove the plain name as
            // unknown. A contested name is left alone, because it doesn't tell whose content it
            // holds.
            if (!hasChecksums && !isContested && places.size() == 1) TakeOver(m_environment.fileSystem, places.front(), unique);
            if (auto file = loader.CreateDLCFile(*entry, hasChecksums && !isContested ? places.front() : unique))
                ManageValidFile(std::move(file));
        });
    });

    // The sweep judges by the path map, so it waits until the new files are registered; sooner, it
    // would delete content that the manifest lists.
    co_await DeleteUnreferencedFiles();
    co_await clock.YieldIfDue();
    co_await clock.IterateThroughYieldableCollection(Files(), [](const auto& file) {
        // A file in None has not been started yet; the others keep the state they have reached.
        if (file->State() == DLCFile::FSMState::None) file->Initialise();
    });
    clock.Finish();

    std::vector<Task<>> listeners;
    OnManifestUpdated(listeners, m_manifestType);
    co_await engine::WhenAll(listeners);
}

// Copies the shared pointers, so a loop that yields keeps its files alive and its list unchanged
// when an Update removes some from the maps meanwhile.
std::vector<std::shared_ptr<DLCFile>> DLCFileCatalog::Files() const {
    std::vector<std::shared_ptr<DLCFile>> files;
    for (const auto& [id, file] : m_dlcFilesMapById) files.push_back(file);
    return files;
}

void DLCFileCatalog::ManageValidFile(std::shared_ptr<DLCFile> file) {
    m_dlcFilesMapByDestination[file->DestinationFilePath()] = m_dlcFilesMapByDestination[file->InstallationFilePath()] = file.get();
    m_dlcFilesMapById.Set(file->Id(), file);
}

Task<> DLCFileCatalog::DeleteUnreferencedFiles() {
    foundation::IFileSystem& fileSystem = m_environment.fileSystem;
    const std::string folder = InstallDirectory(m_manifestType);
    if (!fileSystem.DirectoryExists(folder)) co_return;
    YieldAlarmClock clock(m_environment.clock, k_catalogSliceMS, true, "DLCFileCatalog.DeleteUnreferencedFiles");
    const auto yield = [&] { return clock.YieldIfDue(); };
    co_await fileSystem.DeleteFilteredFilesInDirectory(folder, std::bind_front(&DLCFileCatalog::IsUnreferenced, this), yield);
    co_await fileSystem.DeleteFilteredDirectoriesInDirectory(
        folder, [this](const std::string& path) { return !m_dlcFilesMapByDestination.contains(path); }, yield);
    clock.Finish();
}

bool DLCFileCatalog::IsUnreferenced(const std::string& fileName, const std::string& filePath) const {
    if (fileName.starts_with('.') || ManifestFileNames().Contains(fileName) || m_dlcFilesMapByDestination.contains(filePath)) return false;
    // A temporary file is recognised by its name without the last extension: "pack.zip.part" leads
    // to "pack.zip", and then has to be exactly that file's temporary path. A path without a dot
    // is looked up whole, isn't found and counts as unreferenced.
    const auto owner = m_dlcFilesMapByDestination.find(filePath.substr(0, filePath.rfind('.')));
    if (owner == m_dlcFilesMapByDestination.end() || owner->second->TemporaryFilePath() != filePath) return true;
    // Files created by the running load are still in None here, so what a broken-off download left
    // under their temporary names is deleted.
    const DLCFile::FSMState state = owner->second->State();
    // in these states the file is still being written
    return state != DLCFile::FSMState::Downloading && state != DLCFile::FSMState::Initialise;
}

void DLCFileCatalog::Update() {
    // Unless a file has reported ReadyToPurge since the last call, neither map is searched.
    if (!std::exchange(m_purgeLatch, false)) return;
    const auto isPurged = InState(DLCFile::FSMState::ReadyToPurge);
    // Goes first because its pointers don't own the files: once the map by id has let go of them,
    // reading their state here could reach destroyed objects.
    std::erase_if(m_dlcFilesMapByDestination, [&](const auto& entry) { return isPurged(*entry.second); });
    m_dlcFilesMapById.RemoveIf([&](const auto& entry) { return isPurged(*entry.second); });
}

Maybe<DLCFile> DLCFileCatalog::GetDLCFile(std::string_view id) const {
    const auto* file = m_dlcFilesMapById.Find(id);
    return file ? file->get() : nullptr;
}

void DLCFileCatalog::GetDLCFilesForFilter(const DLCFileFilterDelegate& filter, std::vector<DLCFile*>& list) const {
    for (const auto& [id, file] : m_dlcFilesMapById) {
        if (filter(*file)) list.push_back(file.get());
    }
}

void DLCFileCatalog::NotifyDlcFileError(const std::string& id, DLCFile::FSMState newState) {
    OnDLCFileStateChange.RaiseEach("OnDLCFileStateChange", id, newState, m_manifestType);
    // The removal waits for Update, since the file may still be in the middle of its change of
    // state, and dropping it here could destroy it.
    if (newState == DLCFile::FSMState::ReadyToPurge) m_purgeLatch = true;
}

Maybe<IDLCFileCatalog> TypeFilteredFileCatalog::GetSubCatalogForType(ManifestType type) const {
    const auto* catalog = m_catalogs.Find(type);
    return catalog ? catalog->get() : nullptr;
}

Task<> TypeFilteredFileCatalog::LoadDLCManifest(std::shared_ptr<const IDLCManifestInterface> manifest, bool useChecksum) {
    if (const auto catalog = GetSubCatalogForType(manifest->ManifestType())) return catalog->LoadDLCManifest(manifest, useChecksum);
    // For the caller this is no failure: the task ends at once and no catalog changes.
    DLCLog().ErrorFormat("Manifest of unregistered type received: {}. Skipping!", engine::EnumName(manifest->ManifestType()));
    return engine::CompletedTask();
}

void TypeFilteredFileCatalog::Update() {
    for (const auto& [type, catalog] : m_catalogs) catalog->Update();
}

Maybe<DLCFile> TypeFilteredFileCatalog::GetDLCFile(std::string_view id) const {
    // If several catalogs know the id, the first in the map's order answers.
    for (const auto& [type, catalog] : m_catalogs) {
        if (const auto file = catalog->GetDLCFile(id)) return file;
    }
    return nullptr;
}

void TypeFilteredFileCatalog::GetDLCFilesForFilter(const DLCFileFilterDelegate& filter, std::vector<DLCFile*>& list) const {
    for (const auto& [type, catalog] : m_catalogs) catalog->GetDLCFilesForFilter(filter, list);
}

}  // namespace dlc
