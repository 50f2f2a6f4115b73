/*
 * Stores a priority for each pack and ranks packs from the highest to the lowest. The map by name
 * owns the entries, and the rank list points into it. Setting a priority doesn't move a pack in
 * the list until a sort runs, so callers that change many packs can suppress sorting and sort once
 * afterwards.
 */
#include "kit/content/downloads/pack_priority_manager.h"

#include <fmt/core.h>

namespace content {

std::string PrioritizedPack::CreateReportString() const { return fmt::format("{}: priority {}", Name, Priority); }

bool PackPriorityManager::SetPackPriority(std::string_view name, float priority, bool increaseOnly, bool suppressSort) {
    std::unique_ptr<PrioritizedPack>& pack = m_prioritizedPacksByName[name];
    const bool isNew = !pack;
    if (isNew) {
        pack = std::make_unique<PrioritizedPack>(PrioritizedPack{std::string(name)});
        m_prioritizedPacksByPriorityOrder.push_back(pack.get());
    }
    // With increaseOnly, a pack at 0.5 ignores 0.3. The entry was made above, so a pack that is
    // new stays listed even when its value is refused here.
    if (increaseOnly && priority < pack->Priority) return false;
    // A new pack passes even if the value equals its initial one, so listeners hear of it.
    if (!isNew && priority == pack->Priority) return false;

    pack->Priority = priority;
    OnPackPriorityChanged(*pack);
    if (AutoSort && !suppressSort) SortPackPriorityList();
    return true;
}

std::optional<float> PackPriorityManager::TryGetPackPriority(std::string_view name) const {
    const auto* const pack = m_prioritizedPacksByName.Find(name);
    return pack ? std::optional((*pack)->Priority) : std::nullopt;
}

std::vector<std::string> PackPriorityManager::GetPrioritizedPackList() const {
    std::vector<std::string> names;
    // Names come in the map's order, not by rank.
    for (const auto& [name, pack] : m_prioritizedPacksByName) names.push_back(name);
    return names;
}

engine::Maybe<const PrioritizedPack> PackPriorityManager::GetPrioritizedPackWithPriorityRank(int rank) const {
    if (rank < 0 || rank >= PrioritizedPackCount()) return nullptr;
    return m_prioritizedPacksByPriorityOrder[static_cast<std::size_t>(rank)];
}

std::optional<std::string> PackPriorityManager::GetPackNameWithPriorityRank(int rank) const {
    const auto pack = GetPrioritizedPackWithPriorityRank(rank);
    return pack ? std::optional(pack->Name) : std::nullopt;
}

void PackPriorityManager::SortPackPriorityList() {
    std::sort(m_prioritizedPacksByPriorityOrder.begin(), m_prioritizedPacksByPriorityOrder.end(),
              [](const PrioritizedPack* a, const PrioritizedPack* b) { return a->Priority > b->Priority; });
    OnPackPriorityListReordered();
}

std::string PackPriorityManager::CreateReportString() const {
    std::string report = "PackPriorityManager report\n";
    for (const PrioritizedPack* pack : m_prioritizedPacksByPriorityOrder) report += pack->CreateReportString() + "\n";
    return report;
}

}  // namespace content
