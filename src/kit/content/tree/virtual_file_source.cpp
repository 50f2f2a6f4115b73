/*
 * Walks the virtual tree and gives the engine a flat list of asset paths, each with a text that
 * says where its bytes are found. Read takes such a text back, so the prefixes that Locate writes
 * and Read cuts off must stay the same. Without a content system there is nothing to list and
 * nothing to read.
 */
#include "kit/content/tree/virtual_file_source.h"

#include <fmt/core.h>

#include "engine/platform/files.h"
#include "kit/content/tree/virtual_folder_info.h"

namespace content {

namespace {

// Prefixes that say where a file comes from. A name without one is the full path of a file on the device.
constexpr std::string_view k_builtIn = "built-in:";
constexpr std::string_view k_external = "external:";

}  // namespace

std::optional<std::string> VirtualFileSource::Read(const std::string& file) const {
    if (!m_cas) return std::nullopt;
    if (file.starts_with(k_builtIn)) return m_cas->m_assets.BuiltInReader(AssetPath(std::string_view(file).substr(k_builtIn.size())))();
    if (file.starts_with(k_external)) return m_cas->LoadAllBytes(std::string_view(file).substr(k_external.size()));
    return engine::ReadFile(file);
}

std::vector<engine::SourceFile> VirtualFileSource::List() const {
    std::vector<engine::SourceFile> files;
    if (m_cas) ListFolder(*m_cas->m_virtualMap, {}, files);
    return files;
}

void VirtualFileSource::ListFolder(const VirtualFolderInfo& folder, const std::string& path, std::vector<engine::SourceFile>& files) const {
    for (const auto& [name, resource] : folder.VirtualResources) ListResource(*resource, path + name, files);
    for (const auto& [name, subFolder] : folder.VirtualSubFolders) ListFolder(*subFolder, path + name + "/", files);
}

void VirtualFileSource::ListResource(const VirtualResourceInfo& resource, const std::string& path,
                                     std::vector<engine::SourceFile>& files) const {
    // What a record hides is listed first, so the weakest one comes earliest and the visible one
    // last, all under the same path.
    if (resource.Hides) ListResource(*resource.Hides, path, files);
    const std::string assetPath = AssetPath(path);
    if (resource.Disabled) {
        files.push_back({assetPath, {}});
    } else if (resource.Type != VirtualResourceType::Resources || resource.FileSystemPath() != assetPath) {
        files.push_back({assetPath, Locate(resource, path)});
    }
}

std::string VirtualFileSource::Locate(const VirtualResourceInfo& resource, const std::string& path) const {
    switch (resource.Type) {
        // The path of a built-in record has no extension, so the name lends its own: UI/Icon with
        // the name Icon.png becomes built-in:UI/Icon.png.
        case VirtualResourceType::Resources: return fmt::format("{}{}.{}", k_builtIn, resource.FileSystemPath(), resource.Extension());
        // The key is the place in the tree, not the record's FileSystemPath.
        case VirtualResourceType::External: return std::string(k_external) + path;
        default: return m_cas->FileOf(resource).value_or("");
    }
}

}  // namespace content
