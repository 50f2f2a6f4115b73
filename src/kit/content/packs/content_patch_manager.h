#pragma once

#include "kit/content/packs/content_pack_manager.h"

namespace content {

// A plain folder of files to be added to the virtual tree.
struct PatchInfo {
    std::string FileSystemPath;
    std::string VirtualMount;  // the virtual folder for the files; empty for the root
    std::string PackName;      // of the pack that the patch becomes
};

// Mounts plain folders as if they were packs, while the game runs.
class ContentPatchManager {
public:
    explicit ContentPatchManager(ContentPackManager& contentPackManager) : m_contentPackManager(contentPackManager) {}

    bool ApplyPatch(const PatchInfo& patch);
    bool RemovePatch(const std::string& packName);

private:
    engine::OrderedMap<std::string, PatchInfo> m_appliedPatches;
    ContentPackManager& m_contentPackManager;
};

}  // namespace content
