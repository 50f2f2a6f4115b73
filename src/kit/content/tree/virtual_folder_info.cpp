/*
 * Merges trees of folders into one another and takes records out again by the pack that supplied
 * them. A name in a folder leads to its visible record, from which the weaker ones of that name
 * hang as a chain through Hides, strongest first. Merge walks the incoming tree and has
 * MergeResource put a record on top or MergeBehind put it further down; Remove walks in the same
 * way and unlinks. The test flag makes a trial walk that links and unlinks nothing, and
 * TestAndMerge relies on it to decide before it changes the tree.
 */
#include "kit/content/tree/virtual_folder_info.h"

#include "kit/foundation/log_utils.h"

namespace content {

using engine::Maybe;
using foundation::LogUtils;

namespace {

template <class Map>
auto* ValueAt(const Map& map, int index) {
    // The count bounds the index before the iterator moves, so a bad index gives null. The pointer
    // handed out owns nothing.
    return index >= 0 && index < map.Count() ? (map.begin() + index)->second.get() : nullptr;
}

template <class Map>
std::vector<std::string> NamesOf(const Map& map) {
    std::vector<std::string> names;
    names.reserve(map.size());
    // The names are copied, so a caller may change the folder while going through them.
    for (const auto& [name, value] : map) names.push_back(name);
    return names;
}

template <class Map>
auto* ValueOf(const Map& map, std::string_view name) {
    // Find answers the place of the smart pointer in the map, not the value, hence the two steps.
    const auto* value = map.Find(name);
    return value ? value->get() : nullptr;
}

}  // namespace

Maybe<VirtualResourceInfo> VirtualFolderInfo::GetIndexedResource(int index) const { return ValueAt(VirtualResources, index); }
std::vector<std::string> VirtualFolderInfo::GetResourceNames() const { return NamesOf(VirtualResources); }
Maybe<VirtualResourceInfo> VirtualFolderInfo::GetResource(std::string_view name) const { return ValueOf(VirtualResources, name); }
Maybe<VirtualFolderInfo> VirtualFolderInfo::GetIndexedSubFolder(int index) const { return ValueAt(VirtualSubFolders, index); }
std::vector<std::string> VirtualFolderInfo::GetSubFolderNames() const { return NamesOf(VirtualSubFolders); }
Maybe<VirtualFolderInfo> VirtualFolderInfo::GetSubFolder(std::string_view name) const { return ValueOf(VirtualSubFolders, name); }

VirtualFolderInfo& VirtualFolderInfo::AddSubFolder(std::string_view name) {
    // A new name gets an empty entry here, and the empty pointer is what tells it from a folder
    // that exists. The parent link set below is what lets a path be traced from a folder back to
    // its root.
    std::unique_ptr<VirtualFolderInfo>& folder = VirtualSubFolders[name];
    if (!folder) {
        folder = std::make_unique<VirtualFolderInfo>();
        folder->m_name = name;
        folder->m_virtualParent = this;
    }
    return *folder;
}

bool VirtualFolderInfo::Merge(Maybe<VirtualFolderInfo> mergeIn, VirtualConflictMode mode, bool test) {
    if (!mergeIn) return true;
    bool isWhole = true;
    for (const auto& [name, incoming] : mergeIn->VirtualResources) {
        // The &= does not stop at the first false, so the records after a refused one are still
        // handled. A false can only come from MergeBehind.
        isWhole &= MergeResource(name, incoming, mode, test);
        // Merging a record that is already in the chain can link it to itself: if it is the
        // visible one, it is told to hide the visible one. The link is cut at once, since a walk
        // along Hides would circle on it.
        if (incoming->Hides != incoming) continue;
        incoming->Hides = nullptr;
        LogUtils::ErrorLog(fmt::format("Hides infinite loop detected on resource {}", name));
    }
    for (const auto& [name, incoming] : mergeIn->VirtualSubFolders) {
        // A test must not make folders, and a sub-folder that is missing here holds no names to
        // clash with, so it is passed over.
        if (!test) {
            isWhole &= AddSubFolder(name).Merge(incoming.get(), mode, false);
        } else if (auto* const existing = ValueOf(VirtualSubFolders, name)) {
            isWhole &= existing->Merge(incoming.get(), mode, true);
        }
    }
    return isWhole;
}

bool VirtualFolderInfo::MergeResource(const std::string& name, const std::shared_ptr<VirtualResourceInfo>& incoming,
                                      VirtualConflictMode mode, bool test) {
    std::shared_ptr<VirtualResourceInfo>* const existing = VirtualResources.Find(name);
    if (!existing) {
        if (test) return true;
        // A new name gets a copy, and the incoming tree keeps its own record. For a name that
        // exists, the incoming record itself is linked in and its Hides is overwritten, so both
        // trees then share it.
        auto copy = std::make_shared<VirtualResourceInfo>(*incoming);
        copy->Hides = nullptr;  // the copy starts without the records that the original hid in an earlier merge
        copy->SetVirtualFolder(*this);
        VirtualResources.Set(name, std::move(copy));
        return true;
    }

    std::shared_ptr<VirtualResourceInfo>& visible = *existing;
    if (mode == VirtualConflictMode::FailOnExisting) {
        LogUtils::ErrorLog(
            fmt::format("Failed to merge {} into {} because of existing resource {}", incoming->Name(), m_name, incoming->Name()));
    }
    // Only a strictly weaker record goes behind the visible one. An equal one falls through and
    // becomes visible, in PrioritizeExisting too.
    if (incoming->Priority < visible->Priority) return MergeBehind(*visible, incoming, mode, test);
    if (incoming->Priority == visible->Priority && mode == VirtualConflictMode::FailOnEqualPriority) {
        LogUtils::ErrorLog(fmt::format("Failed to merge {} into {} because of existing resource {} having equal priority {}",
                                       incoming->Name(), m_name, visible->Name(), incoming->Priority));
    }
    if (test) return true;
    // The old visible record must be taken into Hides before its place is overwritten, or the
    // chain below it would be lost.
    incoming->Hides = visible;
    visible = incoming;
    return true;
}

bool VirtualFolderInfo::MergeBehind(VirtualResourceInfo& visible, const std::shared_ptr<VirtualResourceInfo>& incoming,
                                    VirtualConflictMode mode, bool test) {
    // Records of at least this priority stay in front of the newcomer. With a chain of 9, 5, 3 and
    // an incoming 5, PrioritizeIncoming makes this 6: the walk stops at 9 and the newcomer stands
    // before the old 5. The other modes use 5, so the walk stops at the old 5 and the newcomer
    // would stand after it.
    const int firstPassed = mode == VirtualConflictMode::PrioritizeIncoming ? incoming->Priority + 1 : incoming->Priority;
    VirtualResourceInfo* before = &visible;
    while (before->Hides && before->Hides->Priority >= firstPassed) before = before->Hides.get();

    // In this mode the walk has passed the equals, so if there is one, it is the record at which
    // the walk stopped.
    if (mode == VirtualConflictMode::FailOnEqualPriority && before->Priority == incoming->Priority) {
        LogUtils::ErrorLog(fmt::format("Failed to merge {} into {} because of existing resource {} with equal priority {}",
                                       incoming->Name(), m_name, visible.Name(), incoming->Priority),
                           true);
        return false;
    }
    if (test) return true;
    incoming->Hides = before->Hides;
    before->Hides = incoming;
    return true;
}

bool VirtualFolderInfo::TestAndMerge(Maybe<VirtualFolderInfo> mergeIn, VirtualConflictMode mode) {
    // The trial goes through the whole tree before the first record is linked, so a refusal found
    // late leaves nothing half merged.
    if (!Merge(mergeIn, mode, true)) return false;
    if (!Merge(mergeIn, mode, false)) LogUtils::ErrorLog("Test merge succeeded but real merge failed");
    return true;
}

bool VirtualFolderInfo::Remove(Maybe<VirtualFolderInfo> removeIn, bool test) {
    if (!removeIn) return true;
    bool isWhole = true;
    // Only the pack is compared, not the record itself, so a copy that a merge made is found as
    // well.
    for (const auto& [name, removed] : removeIn->VirtualResources) isWhole &= RemoveResource(name, removed->Pack, test);
    for (const auto& [name, removed] : removeIn->VirtualSubFolders) isWhole &= RemoveSubFolder(name, *removed, test);
    return isWhole;
}

bool VirtualFolderInfo::RemoveResource(const std::string& name, const std::string& pack, bool test) {
    // A trial run (`test`) answers whether the record could be removed, and reports nothing.
    const auto fail = [test](const std::string& problem) {
        if (!test) LogUtils::ErrorLog(problem);
        return false;
    };

    if (VirtualResources.empty()) {
        return fail(fmt::format("Failed to remove resource {} because no resources exist in the folder {}.", name, m_name));
    }
    // The link is the place that holds a record: first the map's entry, then the Hides of the
    // record before. Overwriting that place takes a record out in the same way at the top, in the
    // middle and at the end: with A hiding B and B hiding C, taking out B makes A hide C.
    std::shared_ptr<VirtualResourceInfo>* link = VirtualResources.Find(name);
    if (!link) return fail(fmt::format("Failed to remove resource {} because no such resource exists in folder {}", name, m_name));

    const VirtualResourceInfo& visible = **link;
    int examined = 0;
    while (*link && (*link)->Pack != pack) {
        // Each record of another pack counts once, so the hundredth ends the search.
        if (++examined == k_hidingInfiniteLoopBreakerThreshold) {
            return fail(fmt::format("Detected probable infinite loop ({} iterations) trying to add/hide resource {}", examined, name));
        }
        link = &(*link)->Hides;
    }
    if (*link) {
        if (test) return true;
        // The removed record may live on in its pack's own tree, so it lets go of the one that it hid here.
        const std::shared_ptr<VirtualResourceInfo> removed = *link;
        *link = std::exchange(removed->Hides, nullptr);
        // An empty entry means that the removed record was visible and hid nothing. The name must
        // go then, since other methods follow an entry's pointer unchecked and Empty counts the
        // entries.
        if (!*VirtualResources.Find(name)) VirtualResources.Remove(name);
        return true;
    }
    // One record examined means that the visible one stood alone, so its pack can be named.
    // Otherwise all but the first were hidden ones.
    if (examined == 1) {
        return fail(fmt::format(
            "Failed to remove resource {} because the existing resource in folder {} originated from pack {} whereas the resource "
            "to be removed originated from pack {}",
            name, m_name, visible.Pack, pack));
    }
    return fail(
        fmt::format("Failed to remove resource {} because neither visible resource in folder nor {} hidden resources with the same "
                    "name matched the pack of the resource to be removed ({}).",
                    name, examined - 1, pack));
}

bool VirtualFolderInfo::RemoveSubFolder(const std::string& name, VirtualFolderInfo& removed, bool test) {
    VirtualFolderInfo* const folder = ValueOf(VirtualSubFolders, name);
    if (!folder) {
        if (!test) {
            LogUtils::ErrorLog(fmt::format("Failed to remove contents of folder {} because no such sub-folder exists in folder {}",
                                           removed.m_name, m_name));
        }
        return false;
    }
    const bool isWhole = folder->Remove(&removed, test);
    // The folders below have been through this already, so emptied ones vanish from the bottom up:
    // if A held nothing but B, and B loses its last record, B goes first and then A.
    if (!test && folder->Empty()) VirtualSubFolders.Remove(name);
    return isWhole;
}

std::string VirtualFolderInfo::GetStructureString(const std::string& tab, bool resources, bool folders, bool recurse) const {
    std::string text = fmt::format("{}[{}]\n", tab, m_name);
    if (resources) {
        for (const auto& [name, resource] : VirtualResources) text += fmt::format("{} - {}\n", tab, resource->GetStructureString());
    }
    if (folders) {
        for (const auto& [name, folder] : VirtualSubFolders) {
            // Without recurse both flags turn false, so the sub-folders appear by name alone.
            text += folder->GetStructureString(tab + "   ", resources && recurse, recurse, recurse);
        }
    }
    return text;
}

}  // namespace content
