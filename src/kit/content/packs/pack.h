#pragma once

#include "kit/content/packs/pack_info.h"

namespace content {

// A mounted folder of the game's content.
class Pack : public engine::Living {
public:
    // Reads the pack's "Info.json"; one that is missing or broken is an error.
    explicit Pack(std::string fileSystemPath);
    Pack(std::string fileSystemPath, std::shared_ptr<const PackInfo> info)
        : m_fileSystemPath(std::move(fileSystemPath)), m_packInfo(std::move(info)) {}

    // The pack's folder, without a separator at the end.
    const std::string& FileSystemPath() const { return m_fileSystemPath; }
    bool IsValid() const { return m_packInfo != nullptr; }
    std::string Name() const;
    engine::Maybe<VirtualFolderInfo> VirtualMap() const { return m_packInfo ? m_packInfo->VirtualMap.get() : nullptr; }
    engine::Maybe<const engine::OrderedMap<std::string, AssetBundleInfo>> AssetBundles() const {
        return m_packInfo ? &m_packInfo->AssetBundles : nullptr;
    }
    bool NamesFilesInFull() const { return m_packInfo && m_packInfo->NamesFilesInFull; }
    std::string GetFullPathForPackRelativePath(std::string_view relativePath) const;

private:
    bool LoadPackInfo();

    std::string m_fileSystemPath;
    std::shared_ptr<const PackInfo> m_packInfo;
};

}  // namespace content
