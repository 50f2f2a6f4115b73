#pragma once

#include <optional>
#include <string>

#include "engine/base/ordered.h"
#include "kit/content/packs/pack_manifest.h"

namespace engine {
class Assets;
class Folders;
}  // namespace engine

namespace content {

struct CatalogManifestPack {
    std::int64_t Size = 0;  // bytes
    std::string Hash;
    PackManifest Manifest;

    void Describe(engine::Fields& f);
};

// The content of "Catalog.json": packs by the names of their files.
struct CatalogManifest {
    std::optional<engine::OrderedMap<std::string, CatalogManifestPack>> Packs;

    void Describe(engine::Fields& f);
};

// The folder on the device where downloaded and unpacked packs lie.
class CatalogUtils {
public:
    static constexpr std::string_view k_catalogPersistentDataPath = "DLC";

    // Where the packs that the app ships with stand among its built-in resources.
    static constexpr std::string_view PrePackedContentResourcesPath = "PrePackedContent";
    static constexpr std::string_view PrePackedCatalogZipFileResourcesPath = "PrePackedContent/PrePackedContent";

    explicit CatalogUtils(const engine::Folders& folders) : m_folders(folders) {}

    std::string CatalogPersistentDataPath() const;
    std::string CatalogManifestPersistentDataPath() const;
    std::string GetPathInPersistentDataCatalog(std::string_view relativePath) const;
    bool PersistentDataCatalogExists() const;
    void DeletePersistentDataCatalog() const;
    void CreateEmptyPersistentDataCatalog() const;
    // The catalog that lies in the folder; none when there is no such file.
    std::optional<CatalogManifest> TryLoadCatalogManifestFromCatalogPath() const;

    // Makes the whole folder out of one archive that the app ships with. Unless forced, an existing folder stays. False
    // when there is no such archive; the folder is then as it was.
    bool EnsurePrePackedCatalogIsCreated(const engine::Assets& resources, bool force) const;
    std::string PrePackedCatalogPersistentDataZipFilePath() const;
    bool CopyPrePackedCatalogZipFromResourcesToPersistentData(const engine::Assets& resources) const;
    void UnzipPrePackedCatalogZipInPersistentData() const;
    void DeletePrePackedCatalogZipFromPersistentData() const;

private:
    const engine::Folders& m_folders;
};

}  // namespace content
