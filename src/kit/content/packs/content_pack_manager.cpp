/*
 * Registers packs under their name and their path, and tells listeners when one comes or goes.
 * Both ways of adding end in Add, which enters the pack in the two maps before it calls anyone, so
 * a listener can already look it up. The maps must change together, since removal goes from path
 * to name to pack.
 */
#include "kit/content/packs/content_pack_manager.h"

#include "engine/base/undo.h"
#include "kit/foundation/log_utils.h"

namespace content {

using foundation::LogUtils;

bool ContentPackManager::AddPackWithPath(const std::string& path, std::string_view expectedName) {
    auto pack = std::make_unique<Pack>(path);
    if (!pack->IsValid()) LogUtils::ErrorLog("Couldn't create a valid pack object from data at path " + path);
    if (!expectedName.empty() && pack->Name() != expectedName) {
        LogUtils::ErrorLog(fmt::format("The pack at {} calls itself {} instead of {}", path, pack->Name(), expectedName));
    }
    return Add(std::move(pack));
}

bool ContentPackManager::AddPackWithPathAndInfo(const std::string& path, std::shared_ptr<const PackInfo> info) {
    return Add(std::make_unique<Pack>(path, std::move(info)));
}

bool ContentPackManager::Add(std::unique_ptr<Pack> added) {
    Pack& pack = *added;
    const std::string name = pack.Name(), path = pack.FileSystemPath();
    if (m_packs.Contains(name))
        LogUtils::ErrorLog(fmt::format("Can't add pack {} from {} because a pack of this name is mounted", name, path));
    if (m_packNamesByPath.Contains(path)) LogUtils::ErrorLog(fmt::format("Can't add pack {} because {} is mounted", name, path));

    m_packs.Set(name, std::move(added));
    m_packNamesByPath.Set(path, name);
    // Takes both entries back if a listener of OnPackAdded throws. Once dismissed, an error from
    // OnPackChanged no longer undoes the mount.
    engine::Undo forget([&] {
        m_packNamesByPath.Remove(path);
        m_packs.Remove(name);
    });
    OnPackAdded(pack);
    forget.Dismiss();
    OnPackChanged(pack, true);
    return true;
}

bool ContentPackManager::RemovePackWithPath(const std::string& path, bool logError) {
    const std::string* const tracked = m_packNamesByPath.Find(path);
    if (!tracked) {
        if (logError) LogUtils::ErrorLog(fmt::format("Couldn't remove pack with path {} as it isn't tracked by the manager", path));
        return false;
    }
    // The name is copied because tracked points into the map that loses its entry below. The pack
    // is moved out so that it lives until both listeners have run, though lookups by name no
    // longer find it.
    const std::string name = *tracked;
    const std::unique_ptr<Pack> pack = std::move(m_packs.At(name));
    m_packs.Remove(name);
    m_packNamesByPath.Remove(path);
    OnPackRemoved(*pack);
    OnPackChanged(*pack, false);
    return true;
}

engine::Maybe<Pack> ContentPackManager::GetPack(std::string_view name) const {
    const auto* pack = m_packs.Find(name);
    return pack ? pack->get() : nullptr;
}

}  // namespace content
