#pragma once

#include <functional>

#include "engine/base/job_thread.h"
#include "engine/base/routine.h"
#include "kit/content/bundles/loaded_asset_bundle.h"
#include "kit/content/packs/content_pack_manager.h"

namespace content {

// Loads the asset bundles of the mounted packs and what is in them, and decides when a bundle is unloaded again. A
// bundle is a folder of its pack; it is loaded together with those that it depends on. Errors are reported and end the
// load; an asynchronous one then never calls back.
class AssetBundleManager : public engine::Living {
public:
    using AssetLoaded = std::function<void(std::shared_ptr<engine::Asset>)>;
    using TextLoaded = std::function<void(std::optional<std::string>)>;
    using BundleLoaded = std::function<void(std::shared_ptr<LoadedAssetBundle>)>;

    AssetBundleManager(ContentPackManager& packManager, engine::Assets& assets);

    // A resource is named by its record and by where it stands in the virtual tree, without extension. `fits` tells whether an asset is of
    // the kind that is asked for.
    std::shared_ptr<engine::Asset> LoadAsset(const VirtualResourceInfo& resource, const std::string& path,
                                             engine::Assets::Fits fits = nullptr);
    engine::Routine LoadAssetAsync(VirtualResourceInfo resource, std::string path, int somePriority, AssetLoaded onAssetLoaded,
                                   engine::Assets::Fits fits = nullptr);
    // The file's text; none when it can't be read.
    std::optional<std::string> LoadAllText(const VirtualResourceInfo& resource);
    engine::Routine LoadAllTextAsync(VirtualResourceInfo resource, TextLoaded onTextLoaded);
    // Gives an asset back; false for one that is not counted.
    bool ReleaseAsset(const std::shared_ptr<engine::Asset>& asset) { return RemoveCountedAssetFromLoadedAssetBundle(asset, false); }
    bool RemoveCountedAssetFromLoadedAssetBundle(const std::shared_ptr<engine::Asset>& asset, bool logError);
    // Gives the release signal: unloads the bundles that are kept until then.
    void InvokeReleaseSignal();

    std::shared_ptr<LoadedAssetBundle> TryGetLoadedAssetBundle(std::string_view name) const;
    std::shared_ptr<LoadedAssetBundle> GetOrLoadAssetBundle(const std::string& name);
    std::shared_ptr<LoadedAssetBundle> LoadAssetBundle(const std::string& name);
    engine::Routine LoadAssetBundleAsync(std::string name, BundleLoaded onAssetLoaded, int priority);
    // Unloads a bundle, even when others depend on it.
    bool UnloadAssetBundle(std::string_view name);
    bool UnloadAssetBundle(LoadedAssetBundle& bundle);

    bool IsVirtualResourceProcessableBySystem(engine::Maybe<const VirtualResourceInfo> resource, bool logError) const;
    bool AddCountedAssetToLoadedAssetBundle(const std::shared_ptr<engine::Asset>& asset, const std::shared_ptr<LoadedAssetBundle>& bundle);

    void OnPackAdded(Pack& pack);
    void OnPackRemoved(Pack& pack);
    void OnLoadedAssetBundleZeroReferenceCount(LoadedAssetBundle& bundle) { UnloadAssetBundle(bundle); }

private:
    struct CountedAsset {
        std::shared_ptr<engine::Asset> asset;
        std::shared_ptr<LoadedAssetBundle> bundle;
    };
    using FileRead = std::function<void(const std::shared_ptr<LoadedAssetBundle>& bundle, std::optional<std::string> bytes)>;

    const AssetBundleInfo& InfoFor(const std::string& name, std::string_view operation) const;
    void CheckDependencies(const std::string& name, std::vector<std::string> dependants = {}) const;
    // Loads the bundle first, if it isn't there.
    engine::Routine ReadFileAsync(VirtualResourceInfo resource, int somePriority, FileRead onFileRead);
    static std::string FolderOf(const std::string& name, const AssetBundleInfo& info);
    std::shared_ptr<LoadedAssetBundle> Register(const std::string& name, const std::string& folder, const AssetBundleInfo& info);
    std::shared_ptr<engine::Asset> LoadFrom(const std::shared_ptr<LoadedAssetBundle>& bundle, const VirtualResourceInfo& resource,
                                            const std::string& path, engine::Assets::Fits fits, std::optional<std::string> bytes = {});
    void AfterLoad(const std::shared_ptr<LoadedAssetBundle>& bundle, const std::shared_ptr<engine::Asset>& asset);

    ContentPackManager& m_packManager;
    engine::Assets& m_assets;
    engine::JobThread m_worker;  // waits for the device's storage, so that the main thread needn't
    engine::OrderedMap<std::string, AssetBundleInfo> m_assetBundleInfo;
    engine::OrderedMap<std::string, std::shared_future<void>> m_asyncLoadingAssetBundles;
    engine::OrderedMap<std::string, std::shared_ptr<LoadedAssetBundle>> m_loadedAssetBundles;
    engine::OrderedMap<const engine::Asset*, CountedAsset> m_countedAssetsForAssetBundles;
};

}  // namespace content
