#pragma once

#include "engine/assets/assets.h"
#include "engine/base/living.h"
#include "kit/content/tree/cas_external_provider.h"
#include "kit/content/tree/virtual_folder_info.h"

namespace engine {
class JobThread;
}  // namespace engine

namespace content {

class AssetBundleManager;
class ContentPackManager;

// The engine knows assets by their path without extension.
std::string AssetPath(std::string_view path);

// All content of the game as one tree of virtual folders, merged from the mounted packs and from what others put over
// them. Whoever needs a picture, a template or a data file asks for it here by its path, such as
// "DATA/BoostSettings.json"; where it lies is not the asker's business. A path that does not exist answers nothing. In place of a file
// that can't be had, or is another kind of thing than is asked for, serves the one that it hides.
class ContentAbstractionSystem : public engine::Living {
public:
    using TextLoaded = std::function<void(std::optional<std::string>)>;

    ContentAbstractionSystem(ContentPackManager& packManager, AssetBundleManager& assetBundleManager, engine::Assets& assets);
    ~ContentAbstractionSystem() override;

    // Sets the provider that loads what no pack holds. An empty provider removes the present one.
    void SetExternalProvider(engine::Maybe<ICASExternalProvider> provider) { m_externalProvider = provider; }

    void ResetVirtualMap();
    void MergeIntoVirtualMap(engine::Maybe<VirtualFolderInfo> map, VirtualConflictMode mode);
    // Merges the whole map or, when something in it clashes, reports that and merges nothing.
    void MergeWholeIntoVirtualMap(engine::Maybe<VirtualFolderInfo> map, VirtualConflictMode mode);
    void RemoveFromVirtualMap(engine::Maybe<VirtualFolderInfo> map);

    engine::Maybe<VirtualFolderInfo> GetVirtualFolderFromMap(std::string_view path) const;
    engine::Maybe<VirtualResourceInfo> GetVirtualResourceFromMap(std::string_view path) const;
    engine::Maybe<VirtualResourceInfo> GetVirtualResourceInfo(std::string_view path) const { return GetVirtualResourceFromMap(path); }
    bool CanLoadResourceAsAsset(std::string_view path) const;
    bool CanLoadResourceAsData(std::string_view path) const;
    std::string GetVirtualMapStructureString(bool showResources) const;
    std::string GetVirtualMapFolderString(std::string_view path, bool showResources, bool showSubFolders, bool recurse) const;

    struct Listing {
        bool full = false;  // the names with the path in front
        bool recursive = false;
        bool includeAssets = true;
        bool includeData = true;
    };
    // The names of a folder's files; none when there is no such folder.
    std::optional<std::vector<std::string>> GetResourceNamesAtPath(std::string_view path, const Listing& listing,
                                                                   std::vector<std::string> list = {}) const;

    // The asset at that path. A file of the wrong kind is an error.
    template <class T>
    std::shared_ptr<T> LoadAsset(std::string_view path) {
        return std::dynamic_pointer_cast<T>(LoadAnyAsset(path, &IsA<T>));
    }
    // Loads the asset and calls back, with nothing when there is no such asset.
    template <class T>
    engine::Routine LoadAssetAsync(std::string path, std::function<void(std::shared_ptr<T>)> onAssetLoaded, int somePriority) {
        return LoadAnyAssetAsync(
            std::move(path), [onAssetLoaded](std::shared_ptr<engine::Asset> asset) { onAssetLoaded(std::dynamic_pointer_cast<T>(asset)); },
            somePriority, &IsA<T>);
    }
    std::shared_ptr<engine::Asset> LoadAnyAsset(std::string_view path, engine::Assets::Fits fits = nullptr);
    engine::Routine LoadAnyAssetAsync(std::string path, ICASExternalProvider::AssetLoaded onAssetLoaded, int somePriority,
                                      engine::Assets::Fits fits = nullptr);
    std::optional<std::string> LoadAllBytes(std::string_view path);
    // A file's text, without a byte-order mark.
    std::optional<std::string> LoadAllText(std::string_view path);
    engine::Routine LoadAllTextAsync(std::string path, TextLoaded onTextLoaded);
    // Hands a data file's text to `read`. Where this throws, the file that it hides serves. False when there is no such file.
    bool ReadText(std::string_view path, const engine::Assets::TextReader& read) const { return m_assets.ReadText(AssetPath(path), read); }

    // Gives back an asset that was loaded here; false when nobody counts it.
    bool ReleaseAsset(const std::shared_ptr<engine::Asset>& asset);
    void InvokeReleaseSignal();

    // A number that grows with every change of the tree.
    int Revision() const { return m_revision; }

private:
    friend class VirtualFileSource;

    template <class T>
    static bool IsA(const engine::Described& asset) {
        return dynamic_cast<const T*>(&asset) != nullptr;
    }
    // Loads by the visible record or, where that gives nothing, by the next one that it hides.
    template <class Load>
    auto LoadByRecord(std::string_view path, Load load) const;
    std::shared_ptr<engine::Asset> LoadAssetBy(const VirtualResourceInfo& resource, std::string_view path, engine::Assets::Fits fits);
    engine::Routine LoadAssetByAsync(VirtualResourceInfo resource, std::string path, ICASExternalProvider::AssetLoaded onLoaded,
                                     int somePriority, engine::Assets::Fits fits);
    std::optional<std::string> LoadBytesBy(const VirtualResourceInfo& resource, std::string_view path);
    engine::Routine LoadTextByAsync(VirtualResourceInfo resource, std::string path, TextLoaded onTextLoaded);
    // The file on the device, for data files and for files in asset bundles; none when their pack is not mounted.
    std::optional<std::string> FileOf(const VirtualResourceInfo& resource) const;
    void CheckIsAsset(std::string_view path, const VirtualResourceInfo& resource) const;
    void CheckIsData(std::string_view path, const VirtualResourceInfo& resource) const;
    std::string DataFileOf(const VirtualResourceInfo& resource) const;

    ContentPackManager& m_packManager;
    AssetBundleManager& m_assetBundleManager;
    engine::Assets& m_assets;
    engine::Maybe<ICASExternalProvider> m_externalProvider;
    std::unique_ptr<VirtualFolderInfo> m_virtualMap = std::make_unique<VirtualFolderInfo>();
    std::unique_ptr<engine::JobThread> m_worker;  // waits for the device's storage, so that the main thread needn't
    int m_revision = 0;
};

}  // namespace content
