#pragma once

#include "engine/data/value.h"
#include "kit/content/packs/pack_info.h"

namespace content {

// Reads and writes a pack's "Info.json". Members that it does not know are skipped whole. A path or a bundle's name that
// would lead out of the pack's folder is an error, as is text that does not parse.
class PackInfoJsonReader {
public:
    static constexpr std::string_view k_namePropertyName = "Name";
    static constexpr std::string_view k_fileSystemPathPropertyName = "FileSystemPath";
    static constexpr std::string_view k_typePropertyName = "Type";
    static constexpr std::string_view k_packPropertyName = "Pack";
    static constexpr std::string_view k_priorityPropertyName = "Priority";
    static constexpr std::string_view k_assetBundlePropertyName = "AssetBundle";
    static constexpr std::string_view k_virtualMapPropertyName = "VirtualMap";
    static constexpr std::string_view k_virtualResourcesPropertyName = "VirtualResources";
    static constexpr std::string_view k_virtualSubFoldersPropertyName = "VirtualSubFolders";
    static constexpr std::string_view k_assetBundlesDictPropertyName = "AssetBundles";
    static constexpr std::string_view k_unobfuscatedNamePropertyName = "UnobfuscatedName";
    static constexpr std::string_view k_retentionModePropertyName = "RetentionMode";
    static constexpr std::string_view k_dependenciesPropertyName = "Dependencies";

    static std::shared_ptr<PackInfo> Read(std::string_view text);
    static std::string Write(const PackInfo& info);

private:
    using Value = engine::Value;

    static void ReadProperty(const Value::Member& member, PackInfo& info);
    static void ReadVirtualFolderInfo(const Value& from, VirtualFolderInfo& folder);
    static void ReadVirtualSubFoldersDictionary(const Value& from, VirtualFolderInfo& folder);
    static void ReadVirtualResourcesDictionary(const Value& from, VirtualFolderInfo& folder);
    static void ReadVirtualResourceInfo(const Value& from, VirtualResourceInfo& resource);
    static void ReadAssetBundleDictionary(const Value& from, PackInfo& info);
    static void ReadAssetBundleInfoProperties(const Value& from, AssetBundleInfo& bundle);

    static Value WriteFolder(const VirtualFolderInfo& folder);
    static Value WriteResource(const VirtualResourceInfo& resource);
    static Value WriteBundle(const AssetBundleInfo& bundle);
};

}  // namespace content
