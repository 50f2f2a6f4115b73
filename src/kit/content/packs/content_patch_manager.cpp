/*
 * Turns a plain folder into a pack and hands it to the ContentPackManager, keeping its own record
 * of each patch by pack name. That record holds the folder path, which RemovePatch needs because
 * the pack manager removes by path.
 */
#include "kit/content/packs/content_patch_manager.h"

#include "kit/content/packs/pack_utils.h"
#include "kit/foundation/log_utils.h"

namespace content {

using foundation::LogUtils;

bool ContentPatchManager::ApplyPatch(const PatchInfo& patch) {
    if (m_appliedPatches.Contains(patch.PackName)) {
        LogUtils::ErrorLog(fmt::format("Can't apply patch {} because a patch with the same pack name is already applied", patch.PackName));
    }
    if (m_contentPackManager.HasPack(patch.PackName)) {
        LogUtils::ErrorLog(
            fmt::format("Can't apply patch {} because the ContentPackManager already has a pack with this name", patch.PackName));
    }
    auto info = PackUtils::CreatePackInfoForRawDirectory(patch.FileSystemPath, patch.PackName, patch.VirtualMount, 0);
    info->NamesFilesInFull = true;
    m_contentPackManager.AddPackWithPathAndInfo(patch.FileSystemPath, std::move(info));
    // Recorded only after mounting, so a patch whose pack is refused by an exception leaves no
    // entry behind.
    m_appliedPatches.Set(patch.PackName, patch);
    return true;
}

bool ContentPatchManager::RemovePatch(const std::string& packName) {
    const PatchInfo* const patch = m_appliedPatches.Find(packName);
    if (!patch) {
        LogUtils::ErrorLog(fmt::format("Can't remove patch {} because no patch with that pack name is currently applied", packName));
    }
    if (!m_contentPackManager.RemovePackWithPath(patch->FileSystemPath, false)) {
        LogUtils::ErrorLog(
            fmt::format("Removing patch {} from ContentPatchManager but ContentPackManager does not recognize the pack", packName));
    }
    // Comes last because patch points into this map and its path is still needed for the removal
    // above.
    return m_appliedPatches.Remove(packName);
}

}  // namespace content
