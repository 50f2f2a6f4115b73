/*
 * Builds the description of one pack from a folder of loose files and mounts it. Describe lists
 * the folder, rebuilds its directory structure as virtual folders and puts a resource for each
 * file into them. The virtual extension can depend on the JSON's content, so listing may read the
 * start of a file; the answers are kept in a map for the life of the process.
 */
#include "kit/content/packs/app_pack.h"

#include <fcntl.h>
#include <filesystem>
#include <fmt/core.h>
#include <re2/re2.h>
#include <unistd.h>

#include "engine/assets/assets.h"
#include "engine/base/text.h"
#include "kit/content/catalog/catalog_utils.h"
#include "kit/content/packs/content_pack_manager.h"

namespace content {

namespace fs = std::filesystem;

namespace {

// What stands behind `"Type":` at the start of an asset, which may begin with comments; empty for plain data. Asked of some thousand files,
// so it reads no more than that.
std::string ReadType(const fs::path& jsonFile) {
    // One read of at most 4096 bytes has to reach the type: if it stands further back, or another
    // key comes first, the result is empty. A file that can't be opened or read counts as size 0
    // and ends the same way.
    char start[4096];
    const int file = open(jsonFile.c_str(), O_RDONLY | O_CLOEXEC);
    const ssize_t size = file < 0 ? 0 : read(file, start, sizeof start);
    if (file >= 0) close(file);
    // Skips whitespace and comments in any mixture. Only the block comment gets the s flag, so it
    // may span lines while a // comment ends with its line.
    static const std::string s_gap = R"re((?:\s|//.*|/\*(?s:.*?)\*/)*)re";
    static const RE2 s_asset(s_gap + R"re(\{)re" + s_gap + R"re("Type"\s*:\s*"([^"]*)")re");
    re2::StringPiece text(start, static_cast<std::size_t>(std::max<ssize_t>(size, 0)));
    std::string type;
    RE2::Consume(&text, s_asset, &type);
    return type;
}

// The game's own files stay as they are while its process lives, though the game may be started in it again.
const std::string& TypeOf(const fs::path& jsonFile) {
    static std::unordered_map<std::string, std::string> s_known;
    // An empty type is remembered too, so plain data is read just once.
    const auto [known, isNew] = s_known.try_emplace(jsonFile);
    if (isNew) known->second = ReadType(jsonFile);
    return known->second;
}

std::string VirtualExtension(const fs::path& file) {
    const std::string extension = file.extension();
    if (extension == ".svg") return ".png";
    if (extension != ".json") return extension;
    const std::string& type = TypeOf(file);
    if (type.empty()) return extension;
    return type == "Template" ? ".prefab" : ".asset";
}

}  // namespace

std::shared_ptr<PackInfo> AppPack::Describe(const std::string& assetFolder) {
    auto info = std::make_shared<PackInfo>();
    info->Name = k_name;
    info->VirtualMap = std::make_unique<VirtualFolderInfo>();
    for (engine::SourceFile& file : engine::FolderSource(assetFolder).List()) {
        std::vector<std::string> names = engine::Split(file.path, '/');
        // Mount gives the pack a path inside this top folder, and what lies there stays out of the
        // description.
        if (names.front() == CatalogUtils::PrePackedContentResourcesPath) continue;
        auto resource = std::make_shared<VirtualResourceInfo>();
        resource->SetName(names.back() + VirtualExtension(assetFolder + "/" + file.file));
        resource->SetFileSystemPath(std::move(file.path));
        resource->Type = VirtualResourceType::Resources;
        resource->Pack = k_name;
        resource->Priority = k_priority;
        // Only the folders remain after this: "a/b/c" walks from the root to a and then b, where
        // the resource is stored.
        names.pop_back();
        VirtualFolderInfo* folder = info->VirtualMap.get();
        for (const std::string& name : names) folder = &folder->AddSubFolder(name);
        folder->VirtualResources.Set(resource->Name(), resource);
    }
    return info;
}

void AppPack::Mount(ContentPackManager& packs, const std::string& assetFolder) {
    packs.AddPackWithPathAndInfo(fmt::format("{}/{}/{}", assetFolder, CatalogUtils::PrePackedContentResourcesPath, k_name),
                                 Describe(assetFolder));
}

}  // namespace content
