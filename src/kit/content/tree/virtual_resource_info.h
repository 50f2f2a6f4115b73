#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/ref.h"

namespace content {

class VirtualFolderInfo;

// How a resource is loaded, and so what its FileSystemPath holds.
enum class VirtualResourceType {
    ConventionalData,     // a plain file in its pack's data folder
    AssetBundleResource,  // an asset's name in one of its pack's asset bundles
    Resources,            // an asset in the app's built-in resources, without extension
    External              // a key of whoever provides it
};

// One file of the virtual tree, as one source supplies it. Several sources may supply the same path: the strongest
// one's record is seen, and hides the next one.
class VirtualResourceInfo {
public:
    struct AssetBundleInfo {
        std::string Name;
    };

    VirtualResourceType Type = VirtualResourceType::ConventionalData;
    std::string Pack;  // the name of the source that supplies it
    int Priority = 0;  // higher is stronger
    std::optional<AssetBundleInfo> AssetBundle;
    std::shared_ptr<VirtualResourceInfo> Hides;
    bool Disabled = false;  // the record hides the weaker ones of its path, but counts as absent itself

    VirtualResourceInfo() = default;
    // Copies what it hides, too, so that the copy shares nothing that a merge changes.
    VirtualResourceInfo(const VirtualResourceInfo& other);
    VirtualResourceInfo& operator=(const VirtualResourceInfo&) = delete;

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    const std::string& FileSystemPath() const { return m_fileSystemPath; }
    void SetFileSystemPath(std::string path) { m_fileSystemPath = std::move(path); }
    // The folder in the tree in which the record was made.
    engine::Maybe<VirtualFolderInfo> VirtualFolder() const { return m_virtualFolder; }
    void SetVirtualFolder(engine::Maybe<VirtualFolderInfo> folder) { m_virtualFolder = folder; }

    std::string_view NameWithoutExtension() const;
    // The file's extension, without its point.
    std::string_view Extension() const;
    bool CanLoadAsAsset() const;
    bool CanLoadAsData() const;

    // The file's name with what supplies it: "Icon.png (A)".
    std::string GetStructureString() const;

private:
    std::string m_name;  // with extension
    std::string m_fileSystemPath;
    engine::Maybe<VirtualFolderInfo> m_virtualFolder;
};

}  // namespace content
