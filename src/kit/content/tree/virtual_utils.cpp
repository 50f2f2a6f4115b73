/*
 * Traces paths through the virtual tree, tells which ways of loading fit a record, and can turn
 * overridden records back to the files of the app's own pack. A VirtualPathInfo is built from its
 * lowest folder by following the parent links upwards, so the folders must be linked before it is
 * made. ReturnToOwnFiles changes records in place, all through the tree, and afterwards has the
 * content system take note.
 */
#include "kit/content/tree/virtual_utils.h"

#include "engine/base/log.h"
#include "kit/content/packs/app_pack.h"
#include "kit/content/packs/content_utils.h"
#include "kit/content/packs/pack_utils.h"
#include "kit/content/tree/content_abstraction_system.h"

namespace content {

using engine::Maybe;

namespace {

// Lets the game's own files serve wherever packs have put others over them. The packs' records stay, as their packs will remove
// them, but lead to the own files. Pictures and sounds are left alone: nothing fails by what they show.
void ReturnToOwnFilesIn(const VirtualFolderInfo& folder, std::string& replaced) {
    // The keys are views into the records' names, which do not change while the map is in use.
    // They leave out the extension, so an own Sword.asset also stands in for a pack's Sword.json.
    std::unordered_map<std::string_view, const VirtualResourceInfo*> ownByName;
    // Goes down each chain of hidden records too, since an own record may lie beneath a pack's.
    const auto forEach = [&](auto call) {
        for (const auto& [name, visible] : folder.VirtualResources) {
            for (VirtualResourceInfo* record = visible.get(); record; record = record->Hides.get()) call(*record);
        }
    };
    // The own records must be known before others are changed, because a chain reaches a pack's
    // record before the own one that it hides.
    forEach([&](const VirtualResourceInfo& record) {
        const std::string_view extension = record.Extension();
        const bool isRead = extension == "json" || extension == "asset" || extension == "prefab";
        if (isRead && record.Pack == AppPack::k_name) ownByName[record.NameWithoutExtension()] = &record;
    });
    forEach([&](VirtualResourceInfo& record) {
        const auto own = ownByName.find(record.NameWithoutExtension());
        if (own == ownByName.end()) return;
        // Type and path together tell whether a record leads to the own file already. A disabled
        // one is still taken on, so that it counts as present again.
        const bool isOwn = record.Type == own->second->Type && record.FileSystemPath() == own->second->FileSystemPath();
        if (isOwn && !record.Disabled) return;
        // The text needs the record's old path, so it is made before the record is changed.
        const std::string file =
            record.AssetBundle ? PackUtils::GetAssetBundleFileRelativePathInPack(record.AssetBundle->Name + "/" + record.FileSystemPath())
                               : PackUtils::GetDataFileRelativePathInPack(record.FileSystemPath());
        replaced += fmt::format("\n    {}/{}", record.Pack, file);
        record.Type = own->second->Type;
        record.SetFileSystemPath(own->second->FileSystemPath());
        record.Disabled = false;
    });
    for (const auto& [name, subFolder] : folder.VirtualSubFolders) ReturnToOwnFilesIn(*subFolder, replaced);
}

}  // namespace

VirtualPathInfo::VirtualPathInfo(Maybe<VirtualFolderInfo> tip) {
    // Each parent goes in at the front, so the root ends up first and the tip last. Without a tip
    // the path has no folders.
    for (; tip; tip = tip->VirtualParent()) m_virtualFolders.insert(m_virtualFolders.begin(), tip);
}

VirtualPathInfo::VirtualPathInfo(VirtualResourceInfo& resource) : VirtualPathInfo(resource.VirtualFolder()) {
    m_virtualResource = resource;
}

Maybe<VirtualFolderInfo> VirtualPathInfo::GetIndexedFolder(int index) const {
    if (index < 0 || index >= IndexedFolderCount()) return nullptr;
    return m_virtualFolders[static_cast<std::size_t>(index)];
}

Maybe<VirtualFolderInfo> VirtualPathInfo::VirtualRoot() const { return m_virtualFolders.empty() ? nullptr : m_virtualFolders.front(); }

BaseUtils::Parts VirtualUtils::SplitVirtualPath(std::string_view path) {
    BaseUtils::Parts parts;
    parts.reserve(8);
    // Each turn cuts one part off the front, and what follows the last separator is added
    // afterwards, even if empty. So a//b gives a, an empty part and b, and an empty path gives one
    // empty part.
    for (std::size_t end; (end = path.find('/')) != path.npos; path.remove_prefix(end + 1)) parts.push_back(path.substr(0, end));
    parts.push_back(path);
    return parts;
}

bool VirtualUtils::CanLoadVirtualResourceTypeAsAsset(const VirtualResourceInfo& resource) {
    switch (resource.Type) {
        case VirtualResourceType::AssetBundleResource:
        case VirtualResourceType::Resources: return true;
        // External records need a fitting extension to load as assets but always load as data. For
        // bundle and built-in records it is the other way round.
        case VirtualResourceType::External: return CanLoadExtensionAsTextAsset(resource.Extension());
        default: return false;
    }
}

bool VirtualUtils::CanLoadVirtualResourceTypeAsData(const VirtualResourceInfo& resource) {
    switch (resource.Type) {
        case VirtualResourceType::ConventionalData:
        case VirtualResourceType::External: return true;
        case VirtualResourceType::AssetBundleResource:
        case VirtualResourceType::Resources: return CanLoadExtensionAsTextAsset(resource.Extension());
        default: return false;
    }
}

bool VirtualUtils::CanLoadExtensionAsTextAsset(std::string_view extension) {
    const auto& extensions = ContentUtils::k_dataAssetExtensions;
    return std::find(std::begin(extensions), std::end(extensions), extension) != std::end(extensions);
}

std::string_view VirtualUtils::GetSymbolForVirtualResourceType(VirtualResourceType type) {
    switch (type) {
        case VirtualResourceType::ConventionalData: return "D";
        case VirtualResourceType::AssetBundleResource: return "A";
        case VirtualResourceType::Resources: return "R";
        default: return "?";
    }
}

bool VirtualUtils::ReturnToOwnFiles(ContentAbstractionSystem& files) {
    std::string replaced;
    if (const auto root = files.GetVirtualFolderFromMap("")) ReturnToOwnFilesIn(*root, replaced);
    // Replaced records lead to the own files from then on, so a second call on an unchanged tree
    // finds nothing and answers false.
    if (replaced.empty()) return false;
    engine::WriteLog(engine::LogLevel::Error,
                     "The game's own files serve again in place of these, one of which may be damaged:" + replaced);
    // merges nothing, and only tells that the tree has changed
    files.MergeIntoVirtualMap({}, VirtualConflictMode::PrioritizeExisting);
    return true;
}

VirtualPathInfo VirtualUtils::CreateSkeletonVirtualResourcePathFromString(std::string_view path, bool isResource) {
    const BaseUtils::Parts parts = SplitVirtualPath(path);
    const auto root = std::make_shared<VirtualFolderInfo>();
    VirtualFolderInfo* tip = root.get();
    // For a resource the last part is its name and makes no folder: A/B/Icon.png gives the folders
    // A and B, but three folders when no resource is meant.
    for (std::size_t i = 0; i + (isResource ? 1 : 0) < parts.size(); ++i) tip = &tip->AddSubFolder(parts[i]);

    VirtualPathInfo info(tip);
    if (isResource) {
        const auto resource = std::make_shared<VirtualResourceInfo>();
        resource->SetName(std::string(parts.back()));
        resource->SetVirtualFolder(tip);
        // The folder's map shares ownership of the resource, which keeps it alive once the local
        // pointer is gone.
        tip->VirtualResources.Set(parts.back(), resource);
        info.m_virtualResource = *resource;
    }
    // The path's other members only refer to the folders, so it must hold the root as well, or the
    // new tree would be gone on return.
    info.m_ownRoot = root;
    return info;
}

}  // namespace content
