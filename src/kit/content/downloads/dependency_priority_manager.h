#pragma once

#include <memory>

#include "kit/content/catalog/content_dependency.h"
#include "kit/content/downloads/pack_priority_manager.h"

namespace content {

// A piece of content and how urgently its packs are needed.
struct PrioritizedDependency {
    std::string Name;
    float Priority = 0;
    std::shared_ptr<const ContentDependency> Dependency;

    std::string CreateReportString(bool deep) const;
};

// Turns what the game waits for into priorities of packs. Through it a pack's priority only rises.
class DependencyPriorityManager {
public:
    static constexpr float k_maxPackPriority = 1.0f;
    static constexpr float k_minPackPriority = 0.5f;
    static constexpr float k_unprioritizedPackPriority = 0.1f;
    static constexpr float k_packPrioritySpan = 0.25f;

    bool AutoSort = true;
    bool AutoApply = true;
    engine::Listeners<const PrioritizedDependency&> OnDependencyPriorityChanged;
    engine::Listeners<> OnDependencyPriorityListReordered;

    explicit DependencyPriorityManager(PackPriorityManager& packPriorityManager) : m_packPriorityManager(packPriorityManager) {}

    // Sets how urgent a dependency is; it replaces an earlier one of the same name.
    bool SetDependencyPriority(const std::shared_ptr<const ContentDependency>& dependency, float priority, bool suppressSort = false,
                               bool suppressApply = false);
    void RemoveDependency(const std::shared_ptr<const ContentDependency>& dependency, bool suppressSort = false,
                          bool suppressApply = false);
    // The dependency's priority; 0 for an unknown one.
    float GetDependencyPriority(std::string_view name) const;

    int PrioritizedDependencyCount() const { return static_cast<int>(m_prioritizedDependenciesByPriorityOrder.size()); }
    std::optional<std::string> GetDependencyNameWithPriorityRank(int rank) const;
    std::shared_ptr<const ContentDependency> GetCachedDependencyWithPriorityRank(int rank) const;

    void SortDependencyPriorityList();
    void ApplyPrioritiesToPacks() { PrioritizePacks(k_packPrioritySpan, true, k_unprioritizedPackPriority); }
    // A pack's priority lies between the span and the priority of its dependency; its weight in the dependency says where.
    void PrioritizePacks(float dependencySpan, bool prioritizeNonDependencies, float nonDependencyPriority);
    // The dependency's rank alone decides: the first one's packs get the highest values, the last one's the lowest.
    void PrioritizePacksFromDependencyPriority(float highestPriorityValue, float lowestPriorityValue, float dependencySpan,
                                               bool prioritizeNonDependencies, float nonDependencyPriority);
    std::string CreateReportString() const;

private:
    struct Band {
        float bottom, top;
    };

    template <class BandOf>
    void SpreadOntoPacks(bool prioritizeNonDependencies, float nonDependencyPriority, BandOf bandOf);
    void SortAndApply(bool suppressSort, bool suppressApply);
    engine::Maybe<const PrioritizedDependency> GetWithRank(int rank) const;

    engine::OrderedMap<std::string, std::unique_ptr<PrioritizedDependency>> m_prioritizedDependenciesByName;
    std::vector<PrioritizedDependency*> m_prioritizedDependenciesByPriorityOrder;
    PackPriorityManager& m_packPriorityManager;
};

}  // namespace content
