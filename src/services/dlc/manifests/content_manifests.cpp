#include "services/dlc/manifests/content_manifests.h"

#include "engine/data/fields.h"
#include "engine/data/members.h"
#include "engine/platform/files.h"
#include "kit/foundation/json.h"
#include "services/dlc/content_engine/catalog_models.h"
#include "services/dlc/dlc_environment.h"
#include "services/dlc/manifests/manifest_responses.h"

namespace dlc {

using foundation::IFileSystem;

namespace {

struct ManifestPlace {
    const char* directory;
    const char* fileName;
    const char* wordsInLog;
};

// The folder, file and name in logs of each manifest, in the order of ManifestType.
constexpr std::array<ManifestPlace, 3> k_manifestPlaces = {{{"DLC", "GameContentManifest.json", "game content asset"},
                                                            {"OTA", "OTAContentManifest.json", "OTA"},
                                                            {"Events", "EventsContentManifest.json", "event"}}};

constexpr const char* k_unfinished = ".temp";  // ending of a manifest that is being written, before it replaces the stored one

const ManifestPlace& PlaceOf(ManifestType type) { return k_manifestPlaces.at(static_cast<std::size_t>(type)); }
std::string StoredPathOf(ManifestType type) { return InstallDirectory(type) + "/" + ManifestFileName(type); }

}  // namespace

std::string InstallDirectory(ManifestType type) { return PlaceOf(type).directory; }
std::string ManifestFileName(ManifestType type) { return PlaceOf(type).fileName; }

engine::List<std::string> ManifestFileNames() {
    engine::List<std::string> names;
    for (const ManifestPlace& place : k_manifestPlaces) {
        names.Add(place.fileName);
        names.Add(std::string(place.fileName) + k_unfinished);
    }
    return names;
}

bool IDLCManifestInterface::ContainsDLCFileManifest(const std::string& sourceURL) const {
    return std::ranges::any_of(GetAssetList(), [&](const auto* entry) { return entry->GetSourceURL() == sourceURL; });
}

void IDLCManifestInterface::SaveInPermanentStorage(IFileSystem& fileSystem) const {
    const std::string path = StoredPathOf(ManifestType());
    try {
        const std::string text = engine::WriteJson(engine::WriteMembers(*this));
        if (fileSystem.FileExists(path) && fileSystem.LoadFile(path) == text) return;
        fileSystem.SaveFile(path + k_unfinished, text);
        fileSystem.ReplaceFileLater(path + k_unfinished, path);
    } catch (const std::exception& error) {
        DLCLog().ErrorFormat("[DLCService] Could not save the {} manifest! Error: '{}'", PlaceOf(ManifestType()).wordsInLog, error.what());
    }
}

bool IDLCManifestInterface::TryReadStored(IFileSystem& fileSystem) {
    const std::string path = StoredPathOf(ManifestType());
    if (!fileSystem.FileExists(path)) return false;
    std::string text;
    engine::Guarded(path, [&] { text = fileSystem.LoadFile(path); });
    const auto report = [&](std::string_view failure, const std::exception& error) {
        DLCLog().ErrorFormat("[DLCService] {} failed! Malformed data! Deleting the file... Error: '{}', Data: '{}", failure, error.what(),
                             text);
    };
    try {
        if (!text.empty()) {
            engine::DataReader reader;
            engine::ReadMembers(*this, engine::ParseJson(text), reader);
            return true;
        }
        DLCLog().ErrorFormat(
            "[DLCService] Impossible to load the {} manifest '{}', the file is corrupted or it has been tempered, deleting it...",
            PlaceOf(ManifestType()).wordsInLog, path);
    } catch (const engine::SyntaxError& error) {
        report("Deserialisation", error);
    } catch (const engine::DataError& error) {
        report("Data validation", error);
    }
    fileSystem.DeleteFile(path);
    return false;
}

void IDLCManifestInterface::Describe(engine::Fields& f) {
    m_writtenType = ManifestType();
    f("ManifestType", m_writtenType);
}

GameContentFileManifest::GameContentFileManifest(const AssetDataModel& entry)
    : asset_id(entry.fileName),
      source_url(entry.link),
      checksum(entry.md5),
      size(entry.size),
      type(entry.fileName.ends_with(".zip") ? DLCFile::Type::Zip : DLCFile::Type::Asset) {}

bool GameContentFileManifest::IsValid() const {
    return !asset_id.empty() && !source_url.empty() && !checksum.empty() && size > 0 && type != DLCFile::Type::None &&
           type != DLCFile::Type::Count;
}

void GameContentFileManifest::Describe(engine::Fields& f) {
    f("asset_id", asset_id)("source_url", source_url)("checksum", checksum)("size", size)("type", type);
}

GameContentManifest::GameContentManifest(const ManifestDataModel& remote)
    : dlc_manifest_list(remote.dlcList.begin(), remote.dlcList.end()),
      version_name(remote.versionName),
      updated_at(remote.updatedAt),
      source(Source::Remote) {
    std::erase_if(dlc_manifest_list, [](const auto& entry) { return !entry.IsValid(); });
}

GameContentManifest GameContentManifest::TryLoadFromResources(const std::string& resourcesFolder) {
    const auto text = engine::ReadFile(resourcesFolder + "/GameContentManifest/GameContentManifest.json");
    if (!text) return {};
    try {
        auto manifest = foundation::Json::Deserialize<GameContentManifest>(*text);
        manifest.source = manifest.version_name == k_mockManifestVersion ? Source::EmbeddedMock : Source::Embedded;
        return manifest;
    } catch (const engine::DataError& error) {
        LogMalformed(error, *text);
        return {};
    }
}

GameContentManifest GameContentManifest::TryLoadFromDisk(const std::string& resourcesFolder, IFileSystem& fileSystem) {
    GameContentManifest builtIn = TryLoadFromResources(resourcesFolder);
    GameContentManifest stored;
    if (builtIn.source == Source::EmbeddedMock || !stored.TryReadStored(fileSystem)) return builtIn;
    stored.source = Source::RemoteCached;
    return stored;
}

void GameContentManifest::Describe(engine::Fields& f) {
    f("dlc_manifest_list", dlc_manifest_list)("version_name", version_name)("updated_at", updated_at);
    IDLCManifestInterface::Describe(f);
}

std::vector<OTAContentFileManifest> OTAContentFileManifest::AllOf(const ContentCatalogModel& contentData) {
    std::vector<OTAContentFileManifest> entries;
    for (const auto& [id, item] : contentData.OtaCatalog.Catalog) {
        if (item.Type == OTAContentResponse::k_otaZipTypeKey) entries.emplace_back().otaPayload = item.ZipData;
    }
    return entries;
}

bool OTAContentFileManifest::IsValid() const {
    return !otaPayload.name.empty() && !otaPayload.link.empty() && !otaPayload.md5.empty() && otaPayload.size > 0;
}

void OTAContentFileManifest::Describe(engine::Fields& f) { f("otaPayload", otaPayload); }

std::vector<EventContentFileManifest> EventContentFileManifest::AllOf(const ContentCatalogModel& contentData) {
    std::vector<EventContentFileManifest> entries;
    for (const auto& [id, event] : contentData.EventCatalog.Catalog) {
        for (const AssetsModel& asset : event.Assets) entries.emplace_back().assetModel = asset;
    }
    return entries;
}

void EventContentFileManifest::Describe(engine::Fields& f) { f("assetModel", assetModel); }

template <class Entry>
CatalogContentManifest<Entry> CatalogContentManifest<Entry>::LoadFromRemoteContent(const ContentCatalogModel& contentData) {
    CatalogContentManifest manifest;
    manifest.assets = Entry::AllOf(contentData);
    std::erase_if(manifest.assets, [](const Entry& entry) { return !entry.IsValid(); });
    manifest.userId = contentData.UserId;
    return manifest;
}

template <class Entry>
std::optional<CatalogContentManifest<Entry>> CatalogContentManifest<Entry>::TryLoadFromDisk(IFileSystem& fileSystem) {
    CatalogContentManifest manifest;
    return manifest.TryReadStored(fileSystem) ? std::optional(manifest) : std::nullopt;
}

template <class Entry>
void CatalogContentManifest<Entry>::Describe(engine::Fields& f) {
    f("assets", assets)("userId", userId);
    IDLCManifestInterface::Describe(f);
}

template class CatalogContentManifest<OTAContentFileManifest>;
template class CatalogContentManifest<EventContentFileManifest>;

}  // namespace dlc
