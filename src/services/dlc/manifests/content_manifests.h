#pragma once

#include <memory>

#include "engine/base/date_time.h"
#include "services/dlc/content_engine/content_responses.h"
#include "services/dlc/dlc_enums.h"
#include "services/dlc/dlc_file.h"

// The three lists of downloadable files. Each is kept on the device, in the folder of its files.
namespace dlc {

struct AssetDataModel;
class ContentCatalogModel;
struct ManifestDataModel;

// The folder of a manifest's files, below the player's data.
std::string InstallDirectory(ManifestType type);
std::string ManifestFileName(ManifestType type);
// The names of all manifests' files, also of those that are still being written.
engine::List<std::string> ManifestFileNames();

class IDLCFileManifestInterface {
public:
    virtual ~IDLCFileManifestInterface() = default;

    virtual std::string GetAssetId() const = 0;
    virtual const std::string& GetSourceURL() const = 0;
    virtual std::string GetChecksumKey() const = 0;
    virtual std::int64_t GetDownloadSize() const = 0;
    virtual DLCFile::Type GetDLCFileType() const = 0;
    virtual bool IsValid() const = 0;
};

class IDLCManifestInterface : public engine::Described {
public:
    virtual dlc::ManifestType ManifestType() const = 0;
    // The manifest's own entries, the invalid ones too.
    virtual std::vector<const IDLCFileManifestInterface*> GetAssetList() const = 0;
    bool ContainsDLCFileManifest(const std::string& sourceURL) const;

    // Stores the manifest, without waiting for the device if the file system can. What goes wrong is logged, and leaves the earlier file.
    void SaveInPermanentStorage(foundation::IFileSystem& fileSystem) const;

    void Describe(engine::Fields& f) override;

protected:
    // Reads the stored manifest; false when there is no file. One that can't be read is logged and deleted.
    bool TryReadStored(foundation::IFileSystem& fileSystem);

    template <class Entry>
    static std::vector<const IDLCFileManifestInterface*> ListOf(const std::vector<Entry>& entries) {
        std::vector<const IDLCFileManifestInterface*> list;
        for (const Entry& entry : entries) list.push_back(&entry);
        return list;
    }

private:
    dlc::ManifestType m_writtenType{};
};

class GameContentFileManifest : public IDLCFileManifestInterface {
public:
    std::string asset_id;
    std::string source_url;
    std::string checksum;
    std::int64_t size = 0;
    DLCFile::Type type = DLCFile::Type::None;

    GameContentFileManifest() = default;
    explicit GameContentFileManifest(const AssetDataModel& entry);

    std::string GetAssetId() const override { return asset_id; }
    const std::string& GetSourceURL() const override { return source_url; }
    std::string GetChecksumKey() const override { return checksum; }
    std::int64_t GetDownloadSize() const override { return size; }
    DLCFile::Type GetDLCFileType() const override { return type; }
    bool IsValid() const override;
    void Describe(engine::Fields& f);
};

// The files of one content version of the game.
class GameContentManifest : public IDLCManifestInterface {
public:
    using Source = ManifestSource;

    // When the built-in manifest has this version, no other is used, and the backend is never asked.
    static constexpr const char* k_mockManifestVersion = "MOCK.MANIFEST.VERSION";

    std::vector<GameContentFileManifest> dlc_manifest_list;
    std::string version_name;
    engine::DateTime updated_at;
    Source source = Source::None;

    GameContentManifest() = default;
    explicit GameContentManifest(const ManifestDataModel& remote);

    // The manifest that the app brings along; an empty one when there is none.
    static GameContentManifest TryLoadFromResources(const std::string& resourcesFolder);
    // The manifest to begin with: the mock, else the stored one, else the built-in one.
    static GameContentManifest TryLoadFromDisk(const std::string& resourcesFolder, foundation::IFileSystem& fileSystem);

    dlc::ManifestType ManifestType() const override { return dlc::ManifestType::GameContent; }
    std::vector<const IDLCFileManifestInterface*> GetAssetList() const override { return ListOf(dlc_manifest_list); }
    void Describe(engine::Fields& f) override;
};

class OTAContentFileManifest : public IDLCFileManifestInterface {
public:
    static constexpr ManifestType k_manifestType = ManifestType::OTAContent;

    ZipPayloadContentModel otaPayload;

    static std::vector<OTAContentFileManifest> AllOf(const ContentCatalogModel& contentData);

    std::string GetAssetId() const override { return otaPayload.name; }
    const std::string& GetSourceURL() const override { return otaPayload.link; }
    std::string GetChecksumKey() const override { return otaPayload.md5; }
    std::int64_t GetDownloadSize() const override { return otaPayload.size; }
    DLCFile::Type GetDLCFileType() const override { return DLCFile::Type::Zip; }
    bool IsValid() const override;
    void Describe(engine::Fields& f);
};

class EventContentFileManifest : public IDLCFileManifestInterface {
public:
    static constexpr ManifestType k_manifestType = ManifestType::EventContent;

    AssetsModel assetModel;

    static std::vector<EventContentFileManifest> AllOf(const ContentCatalogModel& contentData);

    std::string GetAssetId() const override { return assetModel.rel; }
    const std::string& GetSourceURL() const override { return assetModel.href; }
    std::string GetChecksumKey() const override { return {}; }
    std::int64_t GetDownloadSize() const override { return 0; }
    DLCFile::Type GetDLCFileType() const override { return assetModel.type == "zip" ? DLCFile::Type::Zip : DLCFile::Type::Asset; }
    bool IsValid() const override { return !assetModel.rel.empty() && !assetModel.href.empty(); }
    void Describe(engine::Fields& f);
};

// A manifest that is made on the device, from one player's catalog of the content engine.
template <class Entry>
class CatalogContentManifest : public IDLCManifestInterface {
public:
    std::vector<Entry> assets;
    std::string userId;

    static CatalogContentManifest LoadFromRemoteContent(const ContentCatalogModel& contentData);
    static std::optional<CatalogContentManifest> TryLoadFromDisk(foundation::IFileSystem& fileSystem);

    dlc::ManifestType ManifestType() const override { return Entry::k_manifestType; }
    std::vector<const IDLCFileManifestInterface*> GetAssetList() const override { return ListOf(assets); }
    void Describe(engine::Fields& f) override;
};

using OTAContentManifest = CatalogContentManifest<OTAContentFileManifest>;
using EventContentManifest = CatalogContentManifest<EventContentFileManifest>;
extern template class CatalogContentManifest<OTAContentFileManifest>;
extern template class CatalogContentManifest<EventContentFileManifest>;

}  // namespace dlc
