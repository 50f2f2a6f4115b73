#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "kit/content/tree/virtual_folder_info.h"

namespace content {

class Pack;

// When a loaded asset bundle is unloaded again. It always stays while another loaded one depends on it.
enum class AssetBundleRetentionMode {
    Unspecified,                      // as ReleaseOnSignal
    ImmediateRelease,                 // after each load from it
    ReleaseOnSignal,                  // at the next release signal
    ReleaseAndOnSignalAndKillAssets,  // as ReleaseOnSignal, and the bundle's assets go with it
    ReferenceCount,                   // with the last counted asset loaded from it
    ManualRelease,                    // when somebody asks for it
    ManualReleaseAndKillAssets
};

// One asset bundle of a pack: a folder of assets that are loaded and unloaded together.
struct AssetBundleInfo {
    engine::Ref<const content::Pack> Pack;  // the pack that supplies the bundle
    std::string UnobfuscatedName;           // the readable name, for messages
    AssetBundleRetentionMode RetentionMode = AssetBundleRetentionMode::Unspecified;
    std::vector<std::string> Dependencies;  // the bundles that must be loaded before this one
};

struct AssetBundleUtils {
    static constexpr AssetBundleRetentionMode k_defaultAssetBundleRetentionMode = AssetBundleRetentionMode::ReleaseOnSignal;
    static constexpr bool ShouldKillAssetsOnAssetBundleReleaseInRetentionMode(AssetBundleRetentionMode mode) {
        return mode == AssetBundleRetentionMode::ReleaseAndOnSignalAndKillAssets || mode == AssetBundleRetentionMode::ReferenceCount ||
               mode == AssetBundleRetentionMode::ManualReleaseAndKillAssets;
    }
};

// What a pack's "Info.json" tells: its name, the files that it adds to the virtual tree, and its asset bundles.
struct PackInfo {
    std::string Name;
    std::unique_ptr<VirtualFolderInfo> VirtualMap;
    engine::OrderedMap<std::string, AssetBundleInfo> AssetBundles;
    bool NamesFilesInFull = false;  // allows full paths on the device; set for patches only, never by a pack's file
};

}  // namespace content
