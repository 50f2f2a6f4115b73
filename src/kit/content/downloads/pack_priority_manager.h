#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"

namespace content {

// A pack and how urgently it is needed, from 0 to 1.
struct PrioritizedPack {
    std::string Name;
    float Priority = 0;

    std::string CreateReportString() const;
};

// Keeps the packs in the order in which they are to be downloaded.
class PackPriorityManager {
public:
    bool AutoSort = true;
    engine::Listeners<const PrioritizedPack&> OnPackPriorityChanged;
    engine::Listeners<> OnPackPriorityListReordered;

    // Sets a pack's priority; true when that changed.
    bool SetPackPriority(std::string_view pack, float priority, bool increaseOnly, bool suppressSort);
    std::optional<float> TryGetPackPriority(std::string_view pack) const;
    // The packs in the order in which they became known.
    std::vector<std::string> GetPrioritizedPackList() const;

    // The packs by rank: 0 is the most urgent one, and a rank out of range gives none.
    int PrioritizedPackCount() const { return static_cast<int>(m_prioritizedPacksByPriorityOrder.size()); }
    engine::Maybe<const PrioritizedPack> GetPrioritizedPackWithPriorityRank(int rank) const;
    std::optional<std::string> GetPackNameWithPriorityRank(int rank) const;

    void SortPackPriorityList();
    std::string CreateReportString() const;

private:
    engine::OrderedMap<std::string, std::unique_ptr<PrioritizedPack>> m_prioritizedPacksByName;
    std::vector<PrioritizedPack*> m_prioritizedPacksByPriorityOrder;
};

}  // namespace content
