#include "kit/content/packs/pack_info_json_reader.h"

#include <limits>

#include "kit/content/packs/content_utils.h"

namespace content {

using engine::DataError;
using engine::Value;

namespace {

std::string TextOf(const Value& value) { return value.IsText() ? value.AsText() : std::string(); }

int IntegerOf(const Value::Member& member) {
    const std::int64_t number = member.value.AsInteger();
    if (number < std::numeric_limits<int>::min() || number > std::numeric_limits<int>::max()) throw DataError(member.name, "out of range");
    return static_cast<int>(number);
}

void CheckStaysInPack(const std::string& path) {
    if (!ContentUtils::StaysInFolder(path)) throw DataError(path, "leads out of the pack");
}

// Writes the pack's name into all records of the folder, whatever the file says there: by this name they are found when the pack is
// taken out.
void SetPack(VirtualFolderInfo& folder, const std::string& pack) {
    for (const auto& [name, resource] : folder.VirtualResources) resource->Pack = pack;
    for (const auto& [name, subFolder] : folder.VirtualSubFolders) SetPack(*subFolder, pack);
}

}  // namespace

std::shared_ptr<PackInfo> PackInfoJsonReader::Read(std::string_view text) {
    const Value from = engine::ParseJson(text);
    auto info = std::make_shared<PackInfo>();
    for (const Value::Member& member : from.AsObject()) ReadProperty(member, *info);
    if (info->VirtualMap) SetPack(*info->VirtualMap, info->Name);
    return info;
}

void PackInfoJsonReader::ReadProperty(const Value::Member& member, PackInfo& info) {
    if (member.name == k_namePropertyName) {
        info.Name = TextOf(member.value);
    } else if (member.name == k_virtualMapPropertyName) {
        info.VirtualMap = std::make_unique<VirtualFolderInfo>();
        if (!member.value.IsNull()) ReadVirtualFolderInfo(member.value, *info.VirtualMap);
    } else if (member.name == k_assetBundlesDictPropertyName && !member.value.IsNull()) {
        ReadAssetBundleDictionary(member.value, info);
    }
}

void PackInfoJsonReader::ReadVirtualFolderInfo(const Value& from, VirtualFolderInfo& folder) {
    for (const auto& [name, value] : from.AsObject()) {
        if (name == k_namePropertyName) {
            folder.SetName(TextOf(value));
        } else if (name == k_fileSystemPathPropertyName) {
            folder.SetFileSystemPath(TextOf(value));
        } else if (name == k_virtualSubFoldersPropertyName && !value.IsNull()) {
            ReadVirtualSubFoldersDictionary(value, folder);
        } else if (name == k_virtualResourcesPropertyName && !value.IsNull()) {
            ReadVirtualResourcesDictionary(value, folder);
        }
    }
}

void PackInfoJsonReader::ReadVirtualSubFoldersDictionary(const Value& from, VirtualFolderInfo& folder) {
    for (const auto& [name, value] : from.AsObject()) {
        auto subFolder = std::make_unique<VirtualFolderInfo>();
        if (!value.IsNull()) ReadVirtualFolderInfo(value, *subFolder);
        folder.VirtualSubFolders.Set(name, std::move(subFolder));
    }
}

void PackInfoJsonReader::ReadVirtualResourcesDictionary(const Value& from, VirtualFolderInfo& folder) {
    for (const auto& [name, value] : from.AsObject()) {
        auto resource = std::make_shared<VirtualResourceInfo>();
        if (!value.IsNull()) ReadVirtualResourceInfo(value, *resource);
        folder.VirtualResources.Set(name, std::move(resource));
    }
}

void PackInfoJsonReader::ReadVirtualResourceInfo(const Value& from, VirtualResourceInfo& resource) {
    for (const Value::Member& member : from.AsObject()) {
        if (member.name == k_namePropertyName) {
            resource.SetName(TextOf(member.value));
        } else if (member.name == k_fileSystemPathPropertyName) {
            resource.SetFileSystemPath(TextOf(member.value));
            CheckStaysInPack(resource.FileSystemPath());
        } else if (member.name == k_typePropertyName) {
            resource.Type = static_cast<VirtualResourceType>(IntegerOf(member));
        } else if (member.name == k_priorityPropertyName) {
            resource.Priority = IntegerOf(member);
        } else if (member.name == k_assetBundlePropertyName) {
            const Value* const name = member.value.Find(k_namePropertyName);
            if (!name) continue;
            CheckStaysInPack(TextOf(*name));
            resource.AssetBundle = VirtualResourceInfo::AssetBundleInfo{TextOf(*name)};
        }
    }
}

void PackInfoJsonReader::ReadAssetBundleDictionary(const Value& from, PackInfo& info) {
    for (const auto& [name, value] : from.AsObject()) {
        CheckStaysInPack(name);
        AssetBundleInfo bundle;
        if (!value.IsNull()) ReadAssetBundleInfoProperties(value, bundle);
        info.AssetBundles.Set(name, std::move(bundle));
    }
}

void PackInfoJsonReader::ReadAssetBundleInfoProperties(const Value& from, AssetBundleInfo& bundle) {
    for (const Value::Member& member : from.AsObject()) {
        if (member.name == k_unobfuscatedNamePropertyName) {
            bundle.UnobfuscatedName = TextOf(member.value);
        } else if (member.name == k_retentionModePropertyName) {
            bundle.RetentionMode = static_cast<AssetBundleRetentionMode>(IntegerOf(member));
        } else if (member.name == k_dependenciesPropertyName) {
            // A dependency is a bundle's name, or an object whose last member has that name.
            for (const Value& item : member.value.AsArray()) {
                if (item.IsText()) bundle.Dependencies.push_back(item.AsText());
                if (item.IsObject() && !item.AsObject().empty()) bundle.Dependencies.push_back(item.AsObject().back().name);
            }
        }
    }
}

std::string PackInfoJsonReader::Write(const PackInfo& info) {
    Value to;
    to.Set(k_namePropertyName, info.Name);
    if (info.VirtualMap) to.Set(k_virtualMapPropertyName, WriteFolder(*info.VirtualMap));
    if (!info.AssetBundles.empty()) {
        Value bundles;
        for (const auto& [name, bundle] : info.AssetBundles) bundles.Set(name, WriteBundle(bundle));
        to.Set(k_assetBundlesDictPropertyName, std::move(bundles));
    }
    return engine::WriteJson(to);
}

Value PackInfoJsonReader::WriteFolder(const VirtualFolderInfo& folder) {
    Value to = Value::Object();
    if (!folder.Name().empty()) to.Set(k_namePropertyName, folder.Name());
    Value::Object subFolders, resources;
    for (const auto& [name, subFolder] : folder.VirtualSubFolders) subFolders.push_back({name, WriteFolder(*subFolder)});
    for (const auto& [name, resource] : folder.VirtualResources) resources.push_back({name, WriteResource(*resource)});
    if (!subFolders.empty()) to.Set(k_virtualSubFoldersPropertyName, std::move(subFolders));
    if (!resources.empty()) to.Set(k_virtualResourcesPropertyName, std::move(resources));
    return to;
}

Value PackInfoJsonReader::WriteResource(const VirtualResourceInfo& resource) {
    Value to;
    to.Set(k_namePropertyName, resource.Name());
    to.Set(k_fileSystemPathPropertyName, resource.FileSystemPath());
    to.Set(k_typePropertyName, static_cast<int>(resource.Type));
    to.Set(k_packPropertyName, resource.Pack);
    to.Set(k_priorityPropertyName, resource.Priority);
    if (resource.AssetBundle) {
        Value bundle;
        bundle.Set(k_namePropertyName, resource.AssetBundle->Name);
        to.Set(k_assetBundlePropertyName, std::move(bundle));
    }
    return to;
}

Value PackInfoJsonReader::WriteBundle(const AssetBundleInfo& bundle) {
    Value to;
    if (!bundle.UnobfuscatedName.empty()) to.Set(k_unobfuscatedNamePropertyName, bundle.UnobfuscatedName);
    to.Set(k_retentionModePropertyName, static_cast<int>(bundle.RetentionMode));
    Value::Array dependencies(bundle.Dependencies.begin(), bundle.Dependencies.end());
    if (!dependencies.empty()) to.Set(k_dependenciesPropertyName, std::move(dependencies));
    return to;
}

}  // namespace content
