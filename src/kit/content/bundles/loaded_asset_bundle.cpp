/*
 * Holds the assets loaded from one bundle and tracks what keeps that bundle in memory: dependent
 * bundles, counted assets and the signal scope. Whenever one of these falls away, the zero check
 * runs and tells the listeners if none is left. Adding a reference triggers no check.
 */
#include "kit/content/bundles/loaded_asset_bundle.h"

#include <fmt/core.h>

namespace content {

LoadedAssetBundle::LoadedAssetBundle(std::string name, std::string folder, const AssetBundleInfo& info, engine::Assets& assets)
    : Name(std::move(name)),
      Folder(std::move(folder)),
      Info(info),
      m_assets(assets),
      m_signalScope(info.RetentionMode == AssetBundleRetentionMode::ReleaseOnSignal ||
                    info.RetentionMode == AssetBundleRetentionMode::ReleaseAndOnSignalAndKillAssets) {}

std::string LoadedAssetBundle::LogName() const {
    return Info.UnobfuscatedName.empty() ? Name : fmt::format("{} ({})", Name, Info.UnobfuscatedName);
}

std::shared_ptr<engine::Asset> LoadedAssetBundle::LoadAsset(const std::string& path, engine::Assets::Fits fits,
                                                            std::optional<std::string> bytes) {
    auto asset = m_assets.LoadAny(path, std::move(bytes), fits);
    if (asset) m_loadedAssets.Set(path, asset);
    return asset;
}

void LoadedAssetBundle::ReleaseAssets(bool killAssets) {
    if (killAssets) {
        // The paths to forget come from m_loadedAssets, so this has to run before the map is
        // cleared.
        for (const auto& [path, asset] : m_loadedAssets) m_assets.Forget(path);
    }
    m_loadedAssets.Clear();
}

void LoadedAssetBundle::RemoveDependantAssetBundle(std::string_view name) {
    m_dependants.Remove(name);
    CheckForZeroReferenceCount();
}

void LoadedAssetBundle::ClearSignalScope() {
    m_signalScope = false;
    CheckForZeroReferenceCount();
}

bool LoadedAssetBundle::RemoveCountedAsset(const engine::Asset& asset, bool test) {
    int* const count = m_countedAssets.Find(&asset);
    if (!count) return false;
    const bool isLast = *count == 1;
    if (test) return isLast;
    --*count;
    if (isLast) {
        // An entry with a count of zero would still count as a use in IsDependedUpon, so it goes
        // before the check.
        m_countedAssets.Remove(&asset);
        CheckForZeroReferenceCount();
    }
    return isLast;
}

void LoadedAssetBundle::CheckForZeroReferenceCount() {
    // A listener may drop its reference to this bundle, so callers should hold one of their own
    // across the call.
    if (!IsDependedUpon()) OnZeroReferenceCount(*this);
}

}  // namespace content
