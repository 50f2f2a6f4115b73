#include <filesystem>

#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "kit/content/packs/content_utils.h"
#include "kit/content/packs/pack_info.h"
#include "kit/content/packs/pack_utils.h"
#include "kit/foundation/log_utils.h"

namespace content {

namespace fs = std::filesystem;

namespace {

std::string InFolder(std::string_view folder, std::string_view path) {
    return fmt::format("{}{}{}", folder, ContentUtils::SystemDirectorySeparator, ContentUtils::ConvertToSystemDirectorySeparators(path));
}

void FillFromFolder(VirtualFolderInfo& folder, const fs::path& path, const std::string& packName, int priority) {
    const engine::FolderListing listing(path);
    for (const std::string& name : listing.files) {
        auto resource = std::make_shared<VirtualResourceInfo>();
        resource->SetName(name);
        resource->SetFileSystemPath(fs::absolute(path / name).string());
        resource->SetVirtualFolder(folder);
        resource->Pack = packName;
        resource->Priority = priority;
        folder.VirtualResources.Set(resource->Name(), resource);
    }
    for (const std::string& name : listing.folders) FillFromFolder(folder.AddSubFolder(name), path / name, packName, priority);
}

}  // namespace

std::string PackUtils::GetAssetBundleFileRelativePathInPack(std::string_view assetBundleName) {
    return InFolder("AssetBundles", assetBundleName);
}

std::string PackUtils::GetDataFileRelativePathInPack(std::string_view dataPath) { return InFolder("Data", dataPath); }

std::string PackUtils::GetResourceRelativePathInRetainedResources(std::string_view path) { return InFolder("RetainedResources", path); }

std::shared_ptr<PackInfo> PackUtils::CreatePackInfoForRawDirectory(const std::string& path, const std::string& packName,
                                                                   std::string_view virtualMount, int priority) {
    if (!fs::is_directory(path)) foundation::LogUtils::ErrorLog(fmt::format("Couldn't find directory at {} to create pack info", path));

    auto info = std::make_shared<PackInfo>();
    info->Name = packName;
    info->VirtualMap = std::make_unique<VirtualFolderInfo>();
    VirtualFolderInfo* mount = info->VirtualMap.get();
    for (const std::string& part : engine::Split(virtualMount, ContentUtils::k_virtualFolderSeparator)) {
        if (part.find_first_not_of(" \t\r\n") != part.npos) mount = &mount->AddSubFolder(part);
    }
    FillFromFolder(*mount, path, packName, priority);
    return info;
}

}  // namespace content
