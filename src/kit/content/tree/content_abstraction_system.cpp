/*
 * Resolves a virtual path to a record in the merged tree and loads the content from wherever the
 * record's type says: an asset bundle, the engine's built-in assets, a data file of a mounted
 * pack, or the external provider. The synchronous loads go through LoadByRecord, which moves on to
 * hidden records when the visible one fails. The asynchronous loads try only the visible record
 * without blocking and then fall back to the synchronous way. Changes to the tree raise the
 * revision, and assets go back through ReleaseAsset to the bundle manager or the provider.
 */
#include "kit/content/tree/content_abstraction_system.h"

#include "engine/assets/assets.h"
#include "engine/base/enum_names.h"
#include "engine/base/job_thread.h"
#include "engine/platform/files.h"
#include "kit/content/bundles/asset_bundle_manager.h"
#include "kit/content/packs/content_pack_manager.h"
#include "kit/content/packs/content_utils.h"
#include "kit/content/packs/pack_utils.h"
#include "kit/content/tree/virtual_utils.h"
#include "kit/foundation/log_utils.h"

namespace content {

using engine::Asset;
using engine::Maybe;
using engine::Routine;
using foundation::LogUtils;

namespace {

constexpr std::string_view k_byteOrderMark = "\xEF\xBB\xBF";
constexpr std::string_view k_textAssetName = "TextAsset";

std::string AsText(std::string bytes) {
    if (bytes.starts_with(k_byteOrderMark)) bytes.erase(0, k_byteOrderMark.size());
    return bytes;
}

// Throws instead of answering nothing, so that LoadByRecord logs the reason before it turns to a
// hidden record.
std::string ReadDataFile(const std::string& file) {
    auto bytes = engine::ReadFile(file);
    if (!bytes) throw engine::Error("Can't read " + file);
    return std::move(*bytes);
}

std::string FailedAsText(std::string_view how, std::string_view path) {
    return fmt::format("failed to {}load {} as a {} for simulation", how, path, k_textAssetName);
}

// `base` grows with each level, so names from subfolders carry their path even when the listing
// isn't full. For DATA with a file a.json in its subfolder sub, the list gets "sub/a.json", or
// "DATA/sub/a.json" when the listing is full.
void AddNames(const VirtualFolderInfo& folder, const std::string& base, const ContentAbstractionSystem::Listing& listing,
              std::vector<std::string>& list) {
    for (const auto& [name, resource] : folder.VirtualResources) {
        if (resource->Disabled) continue;
        const bool isWanted = (listing.includeAssets && resource->CanLoadAsAsset()) || (listing.includeData && resource->CanLoadAsData());
        if (isWanted) list.push_back(base + name);
    }
    if (!listing.recursive) return;
    for (const auto& [name, subFolder] : folder.VirtualSubFolders) AddNames(*subFolder, base + name + "/", listing, list);
}

}  // namespace

std::string AssetPath(std::string_view path) {
    // Without a slash, rfind answers npos, and adding 1 wraps it round to 0, so the name starts at
    // the beginning.
    const std::size_t name = path.rfind('/') + 1;
    const std::size_t point = path.rfind('.');
    // A point counts only within the last name. "DATA/BoostSettings.json" becomes
    // "DATA/BoostSettings", but in "a.b/file" the point is at 1 and the name starts at 4, so the
    // path stays whole.
    return std::string(path.substr(0, point != path.npos && point >= name ? point : path.npos));
}

ContentAbstractionSystem::ContentAbstractionSystem(ContentPackManager& packManager, AssetBundleManager& assetBundleManager,
                                                   engine::Assets& assets)
    : m_packManager(packManager),
      m_assetBundleManager(assetBundleManager),
      m_assets(assets),
      m_worker(std::make_unique<engine::JobThread>()) {}

// Defined here because the header only declares JobThread, and the unique_ptr needs the whole type
// to delete it.
ContentAbstractionSystem::~ContentAbstractionSystem() = default;

void ContentAbstractionSystem::ResetVirtualMap() {
    m_virtualMap = std::make_unique<VirtualFolderInfo>();
    ++m_revision;
}

void ContentAbstractionSystem::MergeIntoVirtualMap(Maybe<VirtualFolderInfo> map, VirtualConflictMode mode) {
    ++m_revision;
    m_virtualMap->Merge(map, mode, false);
}

void ContentAbstractionSystem::MergeWholeIntoVirtualMap(Maybe<VirtualFolderInfo> map, VirtualConflictMode mode) {
    // Rises before the outcome is known, so a merge that is turned down also counts as a new
    // revision.
    ++m_revision;
    if (!m_virtualMap->TestAndMerge(map, mode)) LogUtils::ErrorLog("Files clash with those of another source");
}

void ContentAbstractionSystem::RemoveFromVirtualMap(Maybe<VirtualFolderInfo> map) {
    ++m_revision;
    m_virtualMap->Remove(map, false);
}

Maybe<VirtualFolderInfo> ContentAbstractionSystem::GetVirtualFolderFromMap(std::string_view path) const {
    return BaseUtils::GetFolder(*m_virtualMap, VirtualUtils::SplitVirtualPath(path));
}

Maybe<VirtualResourceInfo> ContentAbstractionSystem::GetVirtualResourceFromMap(std::string_view path) const {
    const Maybe<VirtualResourceInfo> resource = BaseUtils::GetResource(*m_virtualMap, VirtualUtils::SplitVirtualPath(path));
    // A disabled record makes the path count as absent; the record that it hides doesn't take its
    // place.
    return resource && !resource->Disabled ? resource : nullptr;
}

bool ContentAbstractionSystem::CanLoadResourceAsAsset(std::string_view path) const {
    const auto resource = GetVirtualResourceFromMap(path);
    return resource && resource->CanLoadAsAsset();
}

bool ContentAbstractionSystem::CanLoadResourceAsData(std::string_view path) const {
    const auto resource = GetVirtualResourceFromMap(path);
    return resource && resource->CanLoadAsData();
}

std::string ContentAbstractionSystem::GetVirtualMapStructureString(bool showResources) const {
    return m_virtualMap->GetStructureString({}, showResources, true, true);
}

std::string ContentAbstractionSystem::GetVirtualMapFolderString(std::string_view path, bool showResources, bool showSubFolders,
                                                                bool recurse) const {
    const auto folder = GetVirtualFolderFromMap(path);
    return folder ? folder->GetStructureString({}, showResources, showSubFolders, recurse) : std::string();
}

std::optional<std::vector<std::string>> ContentAbstractionSystem::GetResourceNamesAtPath(std::string_view path, const Listing& listing,
                                                                                         std::vector<std::string> list) const {
    const auto folder = GetVirtualFolderFromMap(path);
    // A missing folder gives nullopt, and the names passed in `list` are dropped with it; a folder
    // without fitting files gives `list` back as it came.
    if (!folder) return std::nullopt;
    // The root's empty path gets no slash, or full names would start with one.
    AddNames(*folder, listing.full && !path.empty() ? std::string(path) + "/" : std::string(), listing, list);
    return list;
}

void ContentAbstractionSystem::CheckIsAsset(std::string_view path, const VirtualResourceInfo& resource) const {
    if (resource.CanLoadAsAsset()) return;
    LogUtils::ErrorLog(fmt::format("resource {} is not an engine asset (type: {})", path, engine::EnumName(resource.Type)));
}

void ContentAbstractionSystem::CheckIsData(std::string_view path, const VirtualResourceInfo& resource) const {
    if (resource.CanLoadAsData()) return;
    LogUtils::ErrorLog(
        fmt::format("resource {} is not Conventional Data and cannot be simulated as Conventional Data (type: {}  extension: {})", path,
                    engine::EnumName(resource.Type), resource.Extension()));
}

// Takes the records from the visible one down. If A hides B and B hides C, an error in A is
// logged, an empty answer from B is passed over, and C's answer or error goes to the caller. A
// disabled record on the way ends the search with nothing, even when it hides another.
template <class Load>
auto ContentAbstractionSystem::LoadByRecord(std::string_view path, Load load) const {
    Maybe<VirtualResourceInfo> resource = GetVirtualResourceFromMap(path);
    // Starts out empty. `load` must return a type whose empty value tests as false, such as a
    // shared_ptr or an optional, because the loop takes that as a sign to go on.
    decltype(load(*resource)) loaded{};
    for (; resource && !resource->Disabled && !loaded; resource = resource->Hides.get()) {
        // no other record can stand in for the last one, so the caller gets its error
        if (!resource->Hides) return load(*resource);
        engine::Guarded(path, [&] { loaded = load(*resource); });
    }
    return loaded;
}

std::shared_ptr<Asset> ContentAbstractionSystem::LoadAnyAsset(std::string_view path, engine::Assets::Fits fits) {
    return LoadByRecord(path, [&](const VirtualResourceInfo& resource) {
        auto asset = LoadAssetBy(resource, path, fits);
        // The external provider isn't told what fits, so the kind is tested again here. An asset
        // of the wrong kind is given back at once, and the empty answer sends LoadByRecord to the
        // next record.
        const bool isWanted = !asset || !fits || fits(*asset);
        if (!isWanted) ReleaseAsset(asset);
        return isWanted ? asset : nullptr;
    });
}

// Bundles and built-in assets are asked by the path without its extension; the provider gets the
// whole record. Without a provider the answer is empty, and a hidden record gets its turn.
std::shared_ptr<Asset> ContentAbstractionSystem::LoadAssetBy(const VirtualResourceInfo& resource, std::string_view path,
                                                             engine::Assets::Fits fits) {
    CheckIsAsset(path, resource);
    switch (resource.Type) {
        case VirtualResourceType::AssetBundleResource: return m_assetBundleManager.LoadAsset(resource, AssetPath(path), fits);
        case VirtualResourceType::Resources: return m_assets.LoadAny(AssetPath(path), {}, fits);
        default: return m_externalProvider ? m_externalProvider->LoadAsset(resource) : nullptr;
    }
}

// Waits for the visible record only. When that fails or doesn't fit and it hides another, the rest
// is done synchronously within one step.
Routine ContentAbstractionSystem::LoadAnyAssetAsync(std::string path, ICASExternalProvider::AssetLoaded onAssetLoaded, int somePriority,
                                                    engine::Assets::Fits fits) {
    const auto resource = GetVirtualResourceFromMap(path);
    if (!resource) {
        onAssetLoaded(nullptr);
        co_return;
    }
    // Noted before the wait, because the tree can change while the routine is suspended. For the
    // same reason LoadAssetByAsync gets its own copy of the record.
    const bool hasStandIn = resource->Hides != nullptr;
    std::shared_ptr<Asset> asset;
    try {
        co_yield LoadAssetByAsync(*resource, path, [&asset](auto loaded) { asset = std::move(loaded); }, somePriority, fits);
    } catch (...) {
        // With nothing to stand in, the error belongs to the caller, and the callback isn't
        // called. Otherwise it is logged, and `asset` stays empty for the fallback below.
        if (!hasStandIn) throw;
        engine::LogCurrentError(path);
    }
    const bool isWanted = asset && (!fits || fits(*asset));
    if (asset && !isWanted) ReleaseAsset(asset);
    // Starts again from the top by the path, so the visible record is tried a second time before
    // the hidden ones. The misfit has been given back by then.
    if (!isWanted) asset = hasStandIn ? LoadAnyAsset(path, fits) : nullptr;
    onAssetLoaded(std::move(asset));
}

// Takes its arguments by value, because references could dangle once the routine is suspended.
Routine ContentAbstractionSystem::LoadAssetByAsync(VirtualResourceInfo resource, std::string path,
                                                   ICASExternalProvider::AssetLoaded onLoaded, int somePriority,
                                                   engine::Assets::Fits fits) {
    CheckIsAsset(path, resource);
    if (resource.Type == VirtualResourceType::AssetBundleResource) {
        co_yield m_assetBundleManager.LoadAssetAsync(resource, AssetPath(path), somePriority, std::move(onLoaded), fits);
    } else if (resource.Type == VirtualResourceType::Resources) {
        // Shared with the job, so the worker still has a place to write to if the routine is gone
        // before the read is done.
        const auto bytes = std::make_shared<std::optional<std::string>>();
        // The reader is made here, and only the reading itself runs on the worker. The job
        // captures no reference to this object or to the tree.
        const auto job =
            m_worker->Start([bytes, read = m_assets.BuiltInReader(resource.FileSystemPath())] { *bytes = read(); }, somePriority);
        // Waits at least one frame, even if the job is done at once. `bytes` belongs to the worker
        // until the job is ready and must not be touched before.
        do co_yield engine::k_nextFrame;
        while (!engine::IsReady(job));
        onLoaded(m_assets.LoadAny(AssetPath(path), std::move(*bytes), fits));
    } else if (m_externalProvider) {
        co_yield m_externalProvider->LoadAssetAsync(resource, std::move(onLoaded), somePriority);
    }
}

std::optional<std::string> ContentAbstractionSystem::FileOf(const VirtualResourceInfo& resource) const {
    const auto pack = m_packManager.GetPack(resource.Pack);
    if (!pack) return std::nullopt;
    // A path that leads out of the pack's folder is accepted only from a pack that names its files
    // in full, and is then used as it is. From other packs it gives no file.
    if (!ContentUtils::StaysInFolder(resource.FileSystemPath())) {
        return pack->NamesFilesInFull() ? std::optional(resource.FileSystemPath()) : std::nullopt;
    }
    // Files in a bundle lie under the bundle's name: bundle "ui" and path "a.json" are looked up
    // as "ui/a.json". A bundle record without its bundle is treated like a data file.
    const bool isInBundle = resource.Type == VirtualResourceType::AssetBundleResource && resource.AssetBundle;
    return pack->GetFullPathForPackRelativePath(
        isInBundle ? PackUtils::GetAssetBundleFileRelativePathInPack(resource.AssetBundle->Name + "/" + resource.FileSystemPath())
                   : PackUtils::GetDataFileRelativePathInPack(resource.FileSystemPath()));
}

std::string ContentAbstractionSystem::DataFileOf(const VirtualResourceInfo& resource) const {
    const auto file = FileOf(resource);
    if (!file) LogUtils::ErrorLog(fmt::format("The pack {} of {} is not mounted", resource.Pack, resource.Name()));
    return *file;
}

std::optional<std::string> ContentAbstractionSystem::LoadAllBytes(std::string_view path) {
    return LoadByRecord(path, [&](const VirtualResourceInfo& resource) { return LoadBytesBy(resource, path); });
}

std::optional<std::string> ContentAbstractionSystem::LoadBytesBy(const VirtualResourceInfo& resource, std::string_view path) {
    CheckIsData(path, resource);
    // Used only by the bundle and built-in cases, which share the check below. An empty answer
    // from the provider is returned without a report, so LoadByRecord quietly goes on to a hidden
    // record.
    std::optional<std::string> bytes;
    switch (resource.Type) {
        case VirtualResourceType::ConventionalData: return ReadDataFile(DataFileOf(resource));
        case VirtualResourceType::External: return m_externalProvider ? m_externalProvider->LoadAllBytes(resource) : std::nullopt;
        case VirtualResourceType::AssetBundleResource: bytes = m_assetBundleManager.LoadAllText(resource); break;
        default: bytes = m_assets.BuiltInReader(resource.FileSystemPath())();
    }
    if (!bytes) LogUtils::ErrorLog(FailedAsText("", path));
    return bytes;
}

std::optional<std::string> ContentAbstractionSystem::LoadAllText(std::string_view path) {
    const auto resource = GetVirtualResourceFromMap(path);
    // The provider is asked for text first. If it has none, LoadAllBytes asks it for the same
    // record's bytes and then tries the hidden records.
    if (m_externalProvider && resource && resource->Type == VirtualResourceType::External) {
        if (auto text = m_externalProvider->LoadAllText(*resource)) return text;
    }
    auto bytes = LoadAllBytes(path);
    return bytes ? std::optional(AsText(std::move(*bytes))) : std::nullopt;
}

Routine ContentAbstractionSystem::LoadAllTextAsync(std::string path, TextLoaded onTextLoaded) {
    const auto resource = GetVirtualResourceFromMap(path);
    // The provider's interface has no asynchronous way to load text, so its files are read
    // synchronously. A missing path takes the same way and calls back with nothing.
    if (!resource || resource->Type == VirtualResourceType::External) co_return onTextLoaded(LoadAllText(path));
    const bool hasStandIn = resource->Hides != nullptr;
    std::optional<std::string> text;
    try {
        co_yield LoadTextByAsync(*resource, path, [&text](auto loaded) { text = std::move(loaded); });
    } catch (...) {
        if (!hasStandIn) throw;
        engine::LogCurrentError(path);
    }
    // An empty file still gives a text, so it doesn't set off the fallback. Only a failed load
    // does, and LoadAllText then begins with the visible record again.
    onTextLoaded(text ? std::move(text) : LoadAllText(path));
}

// Expects no external record, since these are served by LoadAllTextAsync itself; here one would be
// looked up as a data file of its pack.
Routine ContentAbstractionSystem::LoadTextByAsync(VirtualResourceInfo resource, std::string path, TextLoaded onTextLoaded) {
    CheckIsData(path, resource);
    std::optional<std::string> bytes;
    if (resource.Type == VirtualResourceType::AssetBundleResource) {
        co_yield m_assetBundleManager.LoadAllTextAsync(resource, [&bytes](auto read) { bytes = std::move(read); });
    } else {
        std::function<std::optional<std::string>()> read;
        if (resource.Type == VirtualResourceType::Resources) {
            read = m_assets.BuiltInReader(resource.FileSystemPath());
        } else {
            // The file's place is worked out now, while the packs can be asked on this side; the
            // worker gets nothing but the finished path.
            read = [file = DataFileOf(resource)] { return ReadDataFile(file); };
        }
        const auto job = m_worker->Start(std::move(read));
        while (!engine::IsReady(job)) co_yield engine::k_nextFrame;
        // Taken only once the job is ready, so that get() doesn't hold up the frame.
        bytes = job.get();
    }
    if (!bytes) LogUtils::ErrorLog(FailedAsText("async ", path));
    onTextLoaded(AsText(std::move(*bytes)));
}

bool ContentAbstractionSystem::ReleaseAsset(const std::shared_ptr<Asset>& asset) {
    // The bundle manager is asked first, and the provider only about assets that the manager
    // doesn't take back.
    if (m_assetBundleManager.RemoveCountedAssetFromLoadedAssetBundle(asset, false)) return true;
    return m_externalProvider && m_externalProvider->ReleaseAsset(asset);
}

void ContentAbstractionSystem::InvokeReleaseSignal() { m_assetBundleManager.InvokeReleaseSignal(); }

}  // namespace content
