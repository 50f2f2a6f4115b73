#pragma once

#include <functional>
#include <memory>

#include "engine/base/ordered.h"
#include "engine/base/waits.h"
#include "services/dlc/dlc_enums.h"
#include "services/dlc/dlc_file.h"

namespace dlc {

class IDLCManifestInterface;

using DLCFileFilterDelegate = std::function<bool(const DLCFile&)>;

// Downloadable files, in the order in which their manifests named them.
class IDLCFileCatalog {
public:
    virtual ~IDLCFileCatalog() = default;

    // Makes the catalog, and its folder on the device, hold what the manifest lists. Loads take turns.
    virtual engine::Task<> LoadDLCManifest(std::shared_ptr<const IDLCManifestInterface> manifest, bool useChecksum) = 0;
    // Drops the files whose purge has ended.
    virtual void Update() = 0;

    virtual engine::Maybe<DLCFile> GetDLCFile(std::string_view id) const = 0;
    // Adds the files that pass the filter to the list. They are good until the next Update.
    virtual void GetDLCFilesForFilter(const DLCFileFilterDelegate& filter, std::vector<DLCFile*>& list) const = 0;

    std::vector<std::string> GetDLCFileIdsForFilter(const DLCFileFilterDelegate& filter) const;
    bool HasDLCFilesForFilter(const DLCFileFilterDelegate& filter) const { return !GetDLCFileIdsForFilter(filter).empty(); }
    std::int64_t GetDownloadSizeForFilter(const DLCFileFilterDelegate& filter) const;

    static bool All(const DLCFile&) { return true; }
    static DLCFileFilterDelegate InState(DLCFile::FSMState state);
};

// The files of one kind of manifest, in a folder that nobody else writes to.
class DLCFileCatalog : public IDLCFileCatalog, public engine::Living {
public:
    engine::Listeners<const std::string&, DLCFile::FSMState, ManifestType> OnDLCFileStateChange;
    // Listeners add the tasks that the load awaits. None of them may wait for another load of this catalog.
    engine::Listeners<std::vector<engine::Task<>>&, ManifestType> OnManifestUpdated;

    DLCFileCatalog(ManifestType manifestType, std::string builtInDlcFilesDirectory, const DLCEnvironment& environment);

    engine::Task<> LoadDLCManifest(std::shared_ptr<const IDLCManifestInterface> manifest, bool useChecksum) override;
    void Update() override;
    engine::Maybe<DLCFile> GetDLCFile(std::string_view id) const override;
    void GetDLCFilesForFilter(const DLCFileFilterDelegate& filter, std::vector<DLCFile*>& list) const override;

private:
    std::vector<std::shared_ptr<DLCFile>> Files() const;
    void ManageValidFile(std::shared_ptr<DLCFile> file);
    engine::Task<> DeleteUnreferencedFiles();
    bool IsUnreferenced(const std::string& fileName, const std::string& filePath) const;
    // Tells of every change of state, not only of errors.
    void NotifyDlcFileError(const std::string& id, DLCFile::FSMState newState);

    const ManifestType m_manifestType;
    const std::string m_builtInDlcFilesDirectory;
    const DLCEnvironment& m_environment;
    engine::OrderedMap<std::string, std::shared_ptr<DLCFile>> m_dlcFilesMapById;
    // files by their paths on the device; a package is listed under its folder, too
    std::unordered_map<std::string, const DLCFile*> m_dlcFilesMapByDestination;
    bool m_purgeLatch = false;
    engine::TaskLock m_loadLock;
};

// Several catalogs as one: a manifest goes to the catalog of its type.
class TypeFilteredFileCatalog : public IDLCFileCatalog {
public:
    void RegisterCatalog(ManifestType type, std::shared_ptr<IDLCFileCatalog> catalog) { m_catalogs.Set(type, std::move(catalog)); }
    void UnregisterCatalog(ManifestType type) { m_catalogs.Remove(type); }
    engine::Maybe<IDLCFileCatalog> GetSubCatalogForType(ManifestType type) const;

    engine::Task<> LoadDLCManifest(std::shared_ptr<const IDLCManifestInterface> manifest, bool useChecksum) override;
    void Update() override;
    engine::Maybe<DLCFile> GetDLCFile(std::string_view id) const override;
    void GetDLCFilesForFilter(const DLCFileFilterDelegate& filter, std::vector<DLCFile*>& list) const override;

private:
    engine::OrderedMap<ManifestType, std::shared_ptr<IDLCFileCatalog>> m_catalogs;
};

}  // namespace dlc
