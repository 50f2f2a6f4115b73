#pragma once

#include "engine/base/listeners.h"
#include "kit/content/packs/pack.h"

namespace content {

// Keeps the mounted packs. Whoever listens brings a pack's files into the tree and takes them out again; a listener's
// error refuses the pack.
class ContentPackManager {
public:
    // Listeners hear of a pack in the order in which they were added.
    engine::Listeners<Pack&> OnPackAdded;
    engine::Listeners<Pack&> OnPackRemoved;
    engine::Listeners<Pack&, bool> OnPackChanged;  // true when it was added

    // Mounts a pack. One that calls itself otherwise than expected is refused, so that none can take another's place.
    bool AddPackWithPath(const std::string& path, std::string_view expectedName = {});
    bool AddPackWithPathAndInfo(const std::string& path, std::shared_ptr<const PackInfo> info);
    // Takes a pack out; false when none is mounted from there.
    bool RemovePackWithPath(const std::string& path, bool logError);

    engine::Maybe<Pack> GetPack(std::string_view name) const;
    bool HasPack(std::string_view name) const { return m_packs.Contains(name); }

private:
    bool Add(std::unique_ptr<Pack> pack);

    engine::OrderedMap<std::string, std::unique_ptr<Pack>> m_packs;
    engine::OrderedMap<std::string, std::string> m_packNamesByPath;
};

}  // namespace content
