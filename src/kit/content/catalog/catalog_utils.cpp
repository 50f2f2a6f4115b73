/*
 * Builds the paths of the pack folder under the persistent data directory, wipes or creates that
 * folder, reads its manifest, and fills it from an archive that ships with the app. For the last
 * of these, EnsurePrePackedCatalogIsCreated copies the asset out as a zip, unpacks it into the
 * folder and deletes the zip. Paths are computed and the disk is asked anew on each call; the only
 * state is a reference to the Folders object, which has to outlive this one.
 */
#include "kit/content/catalog/catalog_utils.h"

#include <filesystem>

#include "engine/app/folders.h"
#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/platform/files.h"
#include "kit/content/packs/content_utils.h"
#include "kit/content/packs/pack_utils.h"
#include "kit/content/packs/zip_utils.h"
#include "kit/foundation/json_utils.h"

namespace content {

namespace {

std::string Join(std::string_view folder, std::string_view path) {
    // Plain text joining: the separator goes in even when the folder already ends with one, and an
    // absolute path does not replace the folder as it would with std::filesystem::path.
    return fmt::format("{}{}{}", folder, ContentUtils::SystemDirectorySeparator, path);
}

}  // namespace

void CatalogManifestPack::Describe(engine::Fields& f) { f("Size", Size)("Hash", Hash)("Manifest", Manifest); }
void CatalogManifest::Describe(engine::Fields& f) { f("Packs", Packs); }

std::string CatalogUtils::CatalogPersistentDataPath() const { return Join(m_folders.PersistentData(), k_catalogPersistentDataPath); }

std::string CatalogUtils::CatalogManifestPersistentDataPath() const {
    return GetPathInPersistentDataCatalog(PackUtils::k_catalogManifestFileName);
}

std::string CatalogUtils::GetPathInPersistentDataCatalog(std::string_view relativePath) const {
    return Join(CatalogPersistentDataPath(), relativePath);
}

bool CatalogUtils::PersistentDataCatalogExists() const { return std::filesystem::is_directory(CatalogPersistentDataPath()); }

void CatalogUtils::DeletePersistentDataCatalog() const { std::filesystem::remove_all(CatalogPersistentDataPath()); }

void CatalogUtils::CreateEmptyPersistentDataCatalog() const {
    // Needed because create_directories leaves an existing folder and its content alone.
    DeletePersistentDataCatalog();
    std::filesystem::create_directories(CatalogPersistentDataPath());
}

std::optional<CatalogManifest> CatalogUtils::TryLoadCatalogManifestFromCatalogPath() const {
    const std::optional<std::string> text = engine::ReadFile(CatalogManifestPersistentDataPath());
    return text ? std::optional(foundation::JsonUtils::Deserialise<CatalogManifest>(*text)) : std::nullopt;
}

bool CatalogUtils::EnsurePrePackedCatalogIsCreated(const engine::Assets& resources, bool force) const {
    // Only the folder's existence counts, not its content, so an empty folder also ends the work
    // here.
    if (!force && PersistentDataCatalogExists()) return true;
    // Comes first so that a missing asset is noticed before the folder is touched.
    if (!CopyPrePackedCatalogZipFromResourcesToPersistentData(resources)) return false;
    UnzipPrePackedCatalogZipInPersistentData();
    DeletePrePackedCatalogZipFromPersistentData();
    return true;
}

std::string CatalogUtils::PrePackedCatalogPersistentDataZipFilePath() const {
    // Lies beside the pack folder, not inside it, so wiping that folder leaves the archive alone.
    return Join(m_folders.PersistentData(), "PrePackedContent.zip");
}

bool CatalogUtils::CopyPrePackedCatalogZipFromResourcesToPersistentData(const engine::Assets& resources) const {
    const auto bytes = resources.ReadText(PrePackedCatalogZipFileResourcesPath);
    if (!bytes) {
        foundation::LogUtils::WarningLog(fmt::format("Failed to load pre-packed catalog asset {}", PrePackedCatalogZipFileResourcesPath));
        return false;
    }
    engine::WriteFile(PrePackedCatalogPersistentDataZipFilePath(), *bytes);
    return true;
}

void CatalogUtils::UnzipPrePackedCatalogZipInPersistentData() const {
    ZipUtils::Unpack(PrePackedCatalogPersistentDataZipFilePath(), CatalogPersistentDataPath());
}

void CatalogUtils::DeletePrePackedCatalogZipFromPersistentData() const {
    std::filesystem::remove(PrePackedCatalogPersistentDataZipFilePath());
}

}  // namespace content
