#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/assets/assets.h"
#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "kit/content/packs/pack_info.h"

namespace content {

// A loaded asset bundle. It keeps the assets that were loaded from it, so that they are at hand, until it is unloaded;
// an asset that somebody still uses lives on.
class LoadedAssetBundle {
public:
    const std::string Name;
    const std::string Folder;  // on the device
    const AssetBundleInfo Info;

    engine::Listeners<LoadedAssetBundle&> OnZeroReferenceCount;

    LoadedAssetBundle(std::string name, std::string folder, const AssetBundleInfo& info, engine::Assets& assets);

    // The name, with the readable one behind it when there is one.
    std::string LogName() const;

    // The asset at that path of the virtual tree, which the caller knows to be in this bundle.
    std::shared_ptr<engine::Asset> LoadAsset(const std::string& path, engine::Assets::Fits fits, std::optional<std::string> bytes = {});
    // Assets that are killed are made anew by the next load, even when somebody still uses the old ones.
    void ReleaseAssets(bool killAssets);

    void AddDependantAssetBundle(std::string_view name) { m_dependants.Add(name); }
    void RemoveDependantAssetBundle(std::string_view name);
    bool IsSignalScope() const { return m_signalScope; }
    void ClearSignalScope();
    void AddCountedAsset(const engine::Asset& asset) { ++m_countedAssets[&asset]; }
    // Lowers the asset's count by one, unless `test` is set. True when the count was one.
    bool RemoveCountedAsset(const engine::Asset& asset, bool test);

    bool IsDependedUpon() const { return m_signalScope || !m_dependants.empty() || !m_countedAssets.empty(); }
    void CheckForZeroReferenceCount();

private:
    engine::Assets& m_assets;
    engine::OrderedMap<std::string, std::shared_ptr<engine::Asset>> m_loadedAssets;
    engine::OrderedSet<std::string> m_dependants;
    engine::OrderedMap<const engine::Asset*, int> m_countedAssets;
    bool m_signalScope;
};

}  // namespace content
