#include "kit/content/packs/app_pack.h"

#include <filesystem>
#include <fmt/core.h>
#include <fstream>

#include "kit/content/catalog/catalog_utils.h"
#include "kit/content/packs/content_pack_manager.h"
#include "kit/content/packs/folder_listing.h"

namespace content {

namespace fs = std::filesystem;

namespace {

// What stands behind `"Type":` at the start of an asset; empty for plain data.
std::string TypeOf(const fs::path& jsonFile) {
    std::ifstream stream(jsonFile);
    char open = 0, quote = 0;
    std::string word;
    if (!(stream >> open >> quote) || open != '{' || quote != '"' || !std::getline(stream, word, '"') || word != "Type") return {};
    std::getline(stream, word, '"');  // the colon
    std::getline(stream, word, '"');
    return word;
}

std::string VirtualExtension(const fs::path& file) {
    const std::string extension = file.extension();
    if (extension == ".svg") return ".png";
    if (extension != ".json") return extension;
    const std::string type = TypeOf(file);
    if (type.empty()) return extension;
    return type == "Template" ? ".prefab" : ".asset";
}

void Describe(const fs::path& path, const fs::path& root, VirtualFolderInfo& folder) {
    const FolderListing listing(path);
    for (const fs::path& subFolder : listing.folders) {
        if (path != root || subFolder.filename() != CatalogUtils::PrePackedContentResourcesPath) {
            Describe(subFolder, root, folder.AddSubFolder(subFolder.filename().string()));
        }
    }
    for (const fs::path& file : listing.files) {
        auto resource = std::make_shared<VirtualResourceInfo>();
        resource->SetName(file.stem().string() + VirtualExtension(file));
        resource->SetFileSystemPath(file.lexically_relative(root).replace_extension().generic_string());
        resource->Type = VirtualResourceType::Resources;
        resource->Pack = AppPack::k_name;
        resource->Priority = AppPack::k_priority;
        folder.VirtualResources.Set(resource->Name(), resource);
    }
}

}  // namespace

std::shared_ptr<PackInfo> AppPack::Describe(const std::string& assetFolder) {
    auto info = std::make_shared<PackInfo>();
    info->Name = k_name;
    info->VirtualMap = std::make_unique<VirtualFolderInfo>();
    content::Describe(assetFolder, assetFolder, *info->VirtualMap);
    return info;
}

void AppPack::Mount(ContentPackManager& packs, const std::string& assetFolder) {
    packs.AddPackWithPathAndInfo(fmt::format("{}/{}/{}", assetFolder, CatalogUtils::PrePackedContentResourcesPath, k_name),
                                 Describe(assetFolder));
}

}  // namespace content
