/*
 * Loads asset bundles from mounted packs, reads assets and text out of them, and unloads a bundle
 * when nothing holds it any longer. The pack callbacks fill the table of bundle records; a load
 * takes its record from there, sees to the dependencies first and then registers the bundle as
 * loaded. Blocking and asynchronous reads end in the same step, AfterLoad, which applies the
 * bundle's retention mode. A bundle left without dependants, counted assets and signal scope calls
 * back into UnloadAssetBundle, which may free its dependencies in turn.
 */
#include "kit/content/bundles/asset_bundle_manager.h"

#include <filesystem>

#include "engine/base/enum_names.h"
#include "engine/platform/files.h"
#include "kit/content/packs/pack_utils.h"
#include "kit/foundation/log_utils.h"

namespace content {

using engine::Asset;
using foundation::LogUtils;

namespace {

std::string NameAndReadable(const std::string& name, const AssetBundleInfo& info) {
    return fmt::format("{} ({})", name, info.UnobfuscatedName);
}

}  // namespace

AssetBundleManager::AssetBundleManager(ContentPackManager& packManager, engine::Assets& assets)
    : m_packManager(packManager), m_assets(assets) {
    // Bundle records come in through these callbacks; the constructor itself doesn't go through
    // packs that are already mounted.
    m_packManager.OnPackAdded.Add(this, &AssetBundleManager::OnPackAdded);
    m_packManager.OnPackRemoved.Add(this, &AssetBundleManager::OnPackRemoved);
}

void AssetBundleManager::OnPackAdded(Pack& pack) {
    if (!pack.AssetBundles()) return;
    // Either all of the pack's bundles are added or none.
    for (const auto& [name, info] : *pack.AssetBundles()) {
        const AssetBundleInfo* const known = m_assetBundleInfo.Find(name);
        if (!known) continue;
        LogUtils::ErrorLog(fmt::format("Can't add AssetBundleInfo for {} in pack {} because {} has already been supplied by {}",
                                       NameAndReadable(name, info), pack.Name(), name, known->Pack->Name()));
    }
    for (const auto& [name, info] : *pack.AssetBundles()) {
        // The pack's own list stays as it is. The manager's copy gets the link to the pack, which
        // FolderOf needs, and a definite retention mode in place of Unspecified, so that later
        // comparisons needn't deal with that case.
        AssetBundleInfo own = info;
        own.Pack = pack;
        if (own.RetentionMode == AssetBundleRetentionMode::Unspecified)
            own.RetentionMode = AssetBundleUtils::k_defaultAssetBundleRetentionMode;
        m_assetBundleInfo.Set(name, std::move(own));
    }
}

void AssetBundleManager::OnPackRemoved(Pack& pack) {
    if (!pack.AssetBundles()) return;
    for (const auto& [name, info] : *pack.AssetBundles()) {
        const AssetBundleInfo* const known = m_assetBundleInfo.Find(name);
        const auto report = [&](const std::string& reason) {
            LogUtils::ErrorLog(
                fmt::format("Can't remove AssetBundleInfo for {} in pack {} because {}", NameAndReadable(name, info), pack.Name(), reason));
        };
        if (!known) report("it isn't tracked by the manager");
        if (known->Pack != &pack) report("it was supplied by another pack " + known->Pack->Name());
        // Only the record goes. A bundle that is already loaded stays in m_loadedAssetBundles and
        // works on with its own copy of the info.
        m_assetBundleInfo.Remove(name);
    }
}

bool AssetBundleManager::IsVirtualResourceProcessableBySystem(engine::Maybe<const VirtualResourceInfo> resource, bool logError) const {
    // With logError off the method is a silent test. The null check has to come first, since the
    // opening of the later messages reads the resource's name.
    const auto refuse = [logError](const std::string& reason) {
        if (logError) LogUtils::ErrorLog(reason);
        return false;
    };
    if (!resource) return refuse("Can't process null VirtualResourceInfo");
    const std::string opening = fmt::format("Can't process asset from VirtualResourceInfo {} because its ", resource->Name());
    if (resource->Type != VirtualResourceType::AssetBundleResource) {
        return refuse(fmt::format("{}type {} isn't AssetBundleResource", opening, engine::EnumName(resource->Type)));
    }
    if (!resource->AssetBundle) return refuse(opening + "AssetBundle field is null");
    if (resource->AssetBundle->Name.empty()) return refuse(opening + "AssetBundle.Name is null or empty");
    return true;
}

std::shared_ptr<LoadedAssetBundle> AssetBundleManager::TryGetLoadedAssetBundle(std::string_view name) const {
    const auto* const bundle = m_loadedAssetBundles.Find(name);
    return bundle ? *bundle : nullptr;
}

std::shared_ptr<LoadedAssetBundle> AssetBundleManager::GetOrLoadAssetBundle(const std::string& name) {
    const auto loaded = TryGetLoadedAssetBundle(name);
    return loaded ? loaded : LoadAssetBundle(name);
}

// The reference points into m_assetBundleInfo and holds only as long as the entry does, which is
// why both loaders copy the record.
const AssetBundleInfo& AssetBundleManager::InfoFor(const std::string& name, std::string_view operation) const {
    const AssetBundleInfo* const info = m_assetBundleInfo.Find(name);
    if (!info) LogUtils::ErrorLog(fmt::format("Can't {} AssetBundle {} because the manager has no AssetBundleInfo", operation, name));
    return *info;
}

// Bundles that depend on each other in a circle could never be loaded.
void AssetBundleManager::CheckDependencies(const std::string& name, std::vector<std::string> dependants) const {
    // The list holds the path from the first bundle down to this one. If A needs B and B needs A,
    // the second visit to A finds the list {A, B} and reports the circle.
    if (std::find(dependants.begin(), dependants.end(), name) != dependants.end()) {
        LogUtils::ErrorLog(fmt::format("Can't load AssetBundle {} because it depends on itself", name));
    }
    dependants.push_back(name);
    const AssetBundleInfo* const info = m_assetBundleInfo.Find(name);
    // An unknown dependency ends the walk quietly here; InfoFor reports it when its turn to load
    // comes.
    if (!info) return;
    // The list is passed by value, so each branch has its own path. If A needs B and C and both
    // need D, D is visited with {A, B} and then with {A, C}, and isn't mistaken for a circle.
    for (const std::string& dependency : info->Dependencies) CheckDependencies(dependency, dependants);
}

std::string AssetBundleManager::FolderOf(const std::string& name, const AssetBundleInfo& info) {
    return info.Pack->GetFullPathForPackRelativePath(PackUtils::GetAssetBundleFileRelativePathInPack(name));
}

std::shared_ptr<LoadedAssetBundle> AssetBundleManager::Register(const std::string& name, const std::string& folder,
                                                                const AssetBundleInfo& info) {
    auto bundle = std::make_shared<LoadedAssetBundle>(name, folder, info, m_assets);
    // This subscription is what turns a count of zero inside the bundle into an unload by the
    // manager.
    bundle->OnZeroReferenceCount.Add(this, &AssetBundleManager::OnLoadedAssetBundleZeroReferenceCount);
    m_loadedAssetBundles.Set(name, bundle);
    return bundle;
}

std::shared_ptr<LoadedAssetBundle> AssetBundleManager::LoadAssetBundle(const std::string& name) {
    const AssetBundleInfo info = InfoFor(name, "load");
    const std::string folder = FolderOf(name, info);
    if (!std::filesystem::is_directory(folder)) {
        LogUtils::ErrorLog(fmt::format("Can't load AssetBundle {} because the file {} doesn't exist", name, folder));
    }
    // Must come before the loop below, which would otherwise recurse without end on a circle.
    CheckDependencies(name);
    // Depth first: if A needs B and B needs C, they are registered in the order C, B, A. Naming
    // this bundle as a dependant keeps the dependency loaded until this one is unloaded.
    for (const std::string& dependency : info.Dependencies) GetOrLoadAssetBundle(dependency)->AddDependantAssetBundle(name);
    return Register(name, folder, info);
}

engine::Routine AssetBundleManager::LoadAssetBundleAsync(std::string name, BundleLoaded onAssetLoaded, int priority) {
    // A copy, because the pack can be removed while the routine waits, and its record with it.
    const AssetBundleInfo info = InfoFor(name, "async load");
    const std::string folder = FolderOf(name, info);
    if (!std::filesystem::is_directory(folder)) {
        LogUtils::ErrorLog(
            fmt::format("Can't async load AssetBundle {} because the file {} doesn't exist", NameAndReadable(name, info), folder));
    }
    CheckDependencies(name);
    for (const std::string& dependencyName : info.Dependencies) {
        auto dependency = TryGetLoadedAssetBundle(dependencyName);
        if (!dependency) {
            // The callback writes to a local of this routine, which outlives the call because the
            // routine is suspended here meanwhile.
            co_yield LoadAssetBundleAsync(dependencyName, [&](auto loaded) { dependency = loaded; }, 0);
        }
        if (!dependency) {
            LogUtils::ErrorLog(
                fmt::format("Failed to async load dependency {} for AssetBundle {}", dependencyName, NameAndReadable(name, info)));
        }
        dependency->AddDependantAssetBundle(name);
    }

    // Loads of the same bundle that overlap share one request: the first starts the job, later
    // ones find a valid future and wait for the same result.
    std::shared_future<void>& request = m_asyncLoadingAssetBundles[name];
    if (!request.valid()) request = m_worker.Start([folder] { std::filesystem::directory_iterator opened(folder); }, priority);
    // The wait needs its own copy. Other routines can add or remove entries between frames, and
    // the reference into the map may not survive that.
    const std::shared_future<void> joined = request;
    while (!engine::IsReady(joined)) co_yield engine::k_nextFrame;
    m_asyncLoadingAssetBundles.Remove(name);
    try {
        // Rethrows what the job threw, for instance when the folder can't be opened; every routine
        // that shares the future gets the same error.
        joined.get();
    } catch (const std::exception& error) {
        LogUtils::ErrorLog(
            fmt::format("Failed to async load AssetBundle {} from file {}: {}", NameAndReadable(name, info), folder, error.what()));
    }
    // Another routine waiting on the same request, or a blocking load, may have registered the
    // bundle in the meantime. There is no yield between this lookup and Register, so two waiting
    // routines end up with one bundle object.
    const auto loaded = TryGetLoadedAssetBundle(name);
    onAssetLoaded(loaded ? loaded : Register(name, folder, info));
}

std::shared_ptr<Asset> AssetBundleManager::LoadFrom(const std::shared_ptr<LoadedAssetBundle>& bundle, const VirtualResourceInfo& resource,
                                                    const std::string& path, engine::Assets::Fits fits, std::optional<std::string> bytes) {
    auto asset = bundle->LoadAsset(path, fits, std::move(bytes));
    if (!asset) {
        LogUtils::ErrorLog(fmt::format("Failed to load asset {} from AssetBundle {}", resource.FileSystemPath(), bundle->LogName()));
    }
    AfterLoad(bundle, asset);
    return asset;
}

void AssetBundleManager::AfterLoad(const std::shared_ptr<LoadedAssetBundle>& bundle, const std::shared_ptr<Asset>& asset) {
    // With ImmediateRelease the bundle goes right after the read, unless another loaded bundle
    // depends on it. The caller's shared pointer keeps the asset itself alive.
    if (bundle->Info.RetentionMode == AssetBundleRetentionMode::ImmediateRelease) bundle->CheckForZeroReferenceCount();
    // With ReferenceCount each successful load adds one to the asset's count. Text comes in with a
    // null asset and is not counted.
    if (bundle->Info.RetentionMode == AssetBundleRetentionMode::ReferenceCount && asset) AddCountedAssetToLoadedAssetBundle(asset, bundle);
}

std::shared_ptr<Asset> AssetBundleManager::LoadAsset(const VirtualResourceInfo& resource, const std::string& path,
                                                     engine::Assets::Fits fits) {
    IsVirtualResourceProcessableBySystem(resource, true);
    return LoadFrom(GetOrLoadAssetBundle(resource.AssetBundle->Name), resource, path, fits);
}

engine::Routine AssetBundleManager::ReadFileAsync(VirtualResourceInfo resource, int somePriority, FileRead onFileRead) {
    IsVirtualResourceProcessableBySystem(resource, true);
    const std::string bundleName = resource.AssetBundle->Name;
    auto bundle = TryGetLoadedAssetBundle(bundleName);
    if (!bundle) {
        co_yield LoadAssetBundleAsync(bundleName, [&](auto loaded) { bundle = loaded; }, somePriority);
    }
    if (!bundle) LogUtils::ErrorLog("Failed to load AssetBundle " + bundleName);

    const std::string file = bundle->Folder + "/" + resource.FileSystemPath();
    // Owned by both the job and the routine, so the job still has a place to write to if the
    // routine is destroyed first.
    const auto bytes = std::make_shared<std::optional<std::string>>();
    const auto request = m_worker.Start([file, bytes] { *bytes = engine::ReadFile(file); }, somePriority);
    while (!engine::IsReady(request)) co_yield engine::k_nextFrame;
    onFileRead(bundle, std::move(*bytes));
}

engine::Routine AssetBundleManager::LoadAssetAsync(VirtualResourceInfo resource, std::string path, int somePriority,
                                                   AssetLoaded onAssetLoaded, engine::Assets::Fits fits) {
    // The file is read on the worker, while the asset is made in this callback. Capturing by
    // reference works because resource and path live in this routine's frame, which waits here
    // until the read is over.
    co_yield ReadFileAsync(resource, somePriority, [&](const auto& bundle, std::optional<std::string> bytes) {
        onAssetLoaded(LoadFrom(bundle, resource, path, fits, std::move(bytes)));
    });
}

std::optional<std::string> AssetBundleManager::LoadAllText(const VirtualResourceInfo& resource) {
    IsVirtualResourceProcessableBySystem(resource, true);
    const auto bundle = GetOrLoadAssetBundle(resource.AssetBundle->Name);
    auto text = engine::ReadFile(bundle->Folder + "/" + resource.FileSystemPath());
    AfterLoad(bundle, nullptr);
    return text;
}

engine::Routine AssetBundleManager::LoadAllTextAsync(VirtualResourceInfo resource, TextLoaded onTextLoaded) {
    co_yield ReadFileAsync(resource, 0, [&](const auto& bundle, std::optional<std::string> text) {
        AfterLoad(bundle, nullptr);
        onTextLoaded(std::move(text));
    });
}

bool AssetBundleManager::AddCountedAssetToLoadedAssetBundle(const std::shared_ptr<Asset>& asset,
                                                            const std::shared_ptr<LoadedAssetBundle>& bundle) {
    // The map needs one entry per asset, whereas the bundle counts the loads: an asset loaded
    // twice has one entry and a count of 2, and takes two releases to let go.
    m_countedAssetsForAssetBundles.TryAdd(asset.get(), {asset, bundle});
    bundle->AddCountedAsset(*asset);
    return true;
}

bool AssetBundleManager::RemoveCountedAssetFromLoadedAssetBundle(const std::shared_ptr<Asset>& asset, bool logError) {
    const CountedAsset* const counted = m_countedAssetsForAssetBundles.Find(asset.get());
    if (!counted) {
        if (logError) LogUtils::ErrorLog(fmt::format("Asset {} not tracked in a LoadedAssetBundle", asset ? asset->Name() : ""));
        return false;
    }
    // Keeps the bundle alive through the steps below, which can remove both the counted entry and
    // the manager's own reference to it.
    const std::shared_ptr<LoadedAssetBundle> bundle = counted->bundle;
    // The trial call changes nothing and tells whether this is the last use. The entry must go
    // before the real call, since that one may unload the bundle. With a count of 2 the entry
    // stays and the count falls to 1.
    if (bundle->RemoveCountedAsset(*asset, true)) m_countedAssetsForAssetBundles.Remove(asset.get());
    bundle->RemoveCountedAsset(*asset, false);
    return true;
}

void AssetBundleManager::InvokeReleaseSignal() {
    // Clearing the scope can unload bundles and so change m_loadedAssetBundles, hence the separate
    // list. If A needs B and both wait for the signal, B cleared first stays because of A, and
    // goes when A is unloaded.
    std::vector<std::shared_ptr<LoadedAssetBundle>> kept;
    for (const auto& [name, bundle] : m_loadedAssetBundles) {
        if (bundle->IsSignalScope()) kept.push_back(bundle);
    }
    for (const auto& bundle : kept) bundle->ClearSignalScope();
}

bool AssetBundleManager::UnloadAssetBundle(std::string_view name) {
    const auto bundle = TryGetLoadedAssetBundle(name);
    if (!bundle) LogUtils::ErrorLog(fmt::format("Can't unload AssetBundle {} because the AssetBundle isn't loaded", name));
    return UnloadAssetBundle(*bundle);
}

bool AssetBundleManager::UnloadAssetBundle(LoadedAssetBundle& unloaded) {
    const auto bundle = TryGetLoadedAssetBundle(unloaded.Name);
    // Pointers are compared rather than names: a late zero count from an old bundle must not
    // unload a newer one loaded under the same name.
    if (bundle.get() != &unloaded) return true;  // the bundle was unloaded already
    for (const std::string& name : bundle->Info.Dependencies) {
        if (const auto dependency = TryGetLoadedAssetBundle(name)) {
            // May unload the dependency at once, and through it its own dependencies, if this
            // bundle was the last thing holding it.
            dependency->RemoveDependantAssetBundle(bundle->Name);
            continue;
        }
        // A dependency that somebody has unloaded by hand is reported, and the bundle is unloaded nevertheless.
        LogUtils::ErrorLog(
            fmt::format("Failed to decrement dependency for {} on {} because the dependency isn't loaded", bundle->LogName(), name), true);
    }
    bundle->ReleaseAssets(AssetBundleUtils::ShouldKillAssetsOnAssetBundleReleaseInRetentionMode(bundle->Info.RetentionMode));
    m_loadedAssetBundles.Remove(bundle->Name);
    return true;
}

}  // namespace content
