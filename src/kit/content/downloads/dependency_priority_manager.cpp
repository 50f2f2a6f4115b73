/*
 * Keeps dependencies by name and by rank, and translates their priorities into priorities of
 * packs. The map by name owns the entries; the rank list holds bare pointers to them, so both must
 * change together. A change to a dependency normally sorts the list and then spreads its
 * priorities over the packs, unless the flags or the caller hold that back. Both ways of
 * prioritizing share one spreading routine and differ in the band of values that they give each
 * rank.
 */
#include "kit/content/downloads/dependency_priority_manager.h"

#include <fmt/core.h>

namespace content {

std::string PrioritizedDependency::CreateReportString(bool deep) const {
    std::string report = fmt::format("{}: priority {}", Name, Priority);
    if (deep && Dependency) report += "\n" + Dependency->CreateReportString();
    return report;
}

bool DependencyPriorityManager::SetDependencyPriority(const std::shared_ptr<const ContentDependency>& dependency, float priority,
                                                      bool suppressSort, bool suppressApply) {
    // Looking up an unknown name makes an empty slot, and that null pointer is how a new
    // dependency is recognised.
    std::unique_ptr<PrioritizedDependency>& entry = m_prioritizedDependenciesByName[dependency->Name];
    const bool isNew = !entry;
    if (isNew) {
        entry = std::make_unique<PrioritizedDependency>(PrioritizedDependency{dependency->Name, 0, dependency});
        m_prioritizedDependenciesByPriorityOrder.push_back(entry.get());
    }
    const bool isReplaced = entry->Dependency != dependency;
    const bool isChanged = entry->Priority != priority;
    entry->Dependency = dependency;
    entry->Priority = priority;
    if (isNew || isChanged) OnDependencyPriorityChanged(*entry);
    // Another object under the same name may hold other packs, so it is applied again even at an
    // equal priority. Listeners for priority changes aren't told in that case.
    if (isChanged || isReplaced) SortAndApply(suppressSort, suppressApply);
    return true;
}

void DependencyPriorityManager::RemoveDependency(const std::shared_ptr<const ContentDependency>& dependency, bool suppressSort,
                                                 bool suppressApply) {
    const auto* const entry = dependency ? m_prioritizedDependenciesByName.Find(dependency->Name) : nullptr;
    if (!entry) return;
    // The pointer must leave the rank list first, since removing the map entry destroys what it
    // points to. The match is by name, so another dependency object with that name removes the
    // entry too.
    std::erase(m_prioritizedDependenciesByPriorityOrder, entry->get());
    m_prioritizedDependenciesByName.Remove(dependency->Name);
    SortAndApply(suppressSort, suppressApply);
}

float DependencyPriorityManager::GetDependencyPriority(std::string_view name) const {
    const auto* const entry = m_prioritizedDependenciesByName.Find(name);
    return entry ? (*entry)->Priority : 0;
}

engine::Maybe<const PrioritizedDependency> DependencyPriorityManager::GetWithRank(int rank) const {
    if (rank < 0 || rank >= PrioritizedDependencyCount()) return nullptr;
    return m_prioritizedDependenciesByPriorityOrder[static_cast<std::size_t>(rank)];
}

std::optional<std::string> DependencyPriorityManager::GetDependencyNameWithPriorityRank(int rank) const {
    const auto entry = GetWithRank(rank);
    return entry ? std::optional(entry->Name) : std::nullopt;
}

std::shared_ptr<const ContentDependency> DependencyPriorityManager::GetCachedDependencyWithPriorityRank(int rank) const {
    const auto entry = GetWithRank(rank);
    return entry ? entry->Dependency : nullptr;
}

void DependencyPriorityManager::SortAndApply(bool suppressSort, bool suppressApply) {
    // Each step needs both the manager's flag and the caller's consent. Sorting goes first so that
    // the ranks are up to date when priorities are applied.
    if (AutoSort && !suppressSort) SortDependencyPriorityList();
    if (AutoApply && !suppressApply) ApplyPrioritiesToPacks();
}

void DependencyPriorityManager::SortDependencyPriorityList() {
    // Highest priority first. std::sort isn't stable, so dependencies of equal priority have no
    // fixed order among themselves.
    std::sort(m_prioritizedDependenciesByPriorityOrder.begin(), m_prioritizedDependenciesByPriorityOrder.end(),
              [](const PrioritizedDependency* a, const PrioritizedDependency* b) { return a->Priority > b->Priority; });
    OnDependencyPriorityListReordered();
}

void DependencyPriorityManager::PrioritizePacks(float dependencySpan, bool prioritizeNonDependencies, float nonDependencyPriority) {
    const float span = std::max(dependencySpan, 0.f);
    SpreadOntoPacks(prioritizeNonDependencies, nonDependencyPriority, [&](int rank) {
        // A weight of 0 gives the span itself and a weight of 1 the dependency's priority. With a
        // span of 0.25, a priority of 0.75 and a weight of 0.5, the pack gets 0.5.
        return Band{span, m_prioritizedDependenciesByPriorityOrder[static_cast<std::size_t>(rank)]->Priority};
    });
}

void DependencyPriorityManager::PrioritizePacksFromDependencyPriority(float highestPriorityValue, float lowestPriorityValue,
                                                                      float dependencySpan, bool prioritizeNonDependencies,
                                                                      float nonDependencyPriority) {
    const float highestBottom = highestPriorityValue - dependencySpan;
    // At least 1, so that a single dependency doesn't divide by zero; it gets place 0 and with it
    // the highest band.
    const auto last = static_cast<float>(std::max(PrioritizedDependencyCount() - 1, 1));
    SpreadOntoPacks(prioritizeNonDependencies, nonDependencyPriority, [&](int rank) {
        const float place = std::clamp(static_cast<float>(rank) / last, 0.f, 1.f);
        // The band slides down evenly with the rank and keeps its width. For values from 1 to 0.5,
        // a span of 0.25 and three dependencies, the bands are 0.75 to 1, 0.625 to 0.875 and 0.5
        // to 0.75.
        return Band{highestBottom + (lowestPriorityValue - highestBottom) * place,
                    highestPriorityValue + (lowestPriorityValue + dependencySpan - highestPriorityValue) * place};
    });
}

template <class BandOf>
void DependencyPriorityManager::SpreadOntoPacks(bool prioritizeNonDependencies, float nonDependencyPriority, BandOf bandOf) {
    engine::OrderedSet<std::string> others;
    if (prioritizeNonDependencies) {
        for (const std::string& pack : m_packPriorityManager.GetPrioritizedPackList()) others.Add(pack);
    }
    engine::OrderedSet<std::string> dependedUpon;
    bool isChanged = false;
    for (int rank = 0; rank < PrioritizedDependencyCount(); ++rank) {
        const auto dependency = GetCachedDependencyWithPriorityRank(rank);
        const Band band = bandOf(rank);
        for (int i = 0; i < dependency->PackCount(); ++i) {
            const std::string& pack = dependency->GetIndexedPackName(i);
            const float priority = band.bottom + (band.top - band.bottom) * dependency->GetIndexedPackPriority(i);
            // The first true means that a value may only rise, so a pack shared by several
            // dependencies ends with the highest of their values. The second holds back sorting,
            // which is done once at the end. The call stands on the right of the assignment, so it
            // runs even when a change was already noted.
            isChanged |= m_packPriorityManager.SetPackPriority(pack, priority, true, true);
            dependedUpon.Add(pack);
        }
    }
    for (const std::string& pack : others) {
        // These packs also only rise: one that stands at 0.7 from earlier isn't lowered to 0.1
        // when nothing depends on it any longer.
        if (!dependedUpon.Contains(pack)) isChanged |= m_packPriorityManager.SetPackPriority(pack, nonDependencyPriority, true, true);
    }
    if (isChanged) m_packPriorityManager.SortPackPriorityList();
}

std::string DependencyPriorityManager::CreateReportString() const {
    std::string report = "DependencyPriorityManager report\n";
    for (const PrioritizedDependency* entry : m_prioritizedDependenciesByPriorityOrder) report += entry->CreateReportString(true) + "\n";
    return report;
}

}  // namespace content
