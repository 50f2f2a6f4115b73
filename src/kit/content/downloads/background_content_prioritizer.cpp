/*
 * Keeps one background dependency registered with the priority manager. Each time the catalog
 * becomes ready, the old dependency is removed, a derived class describes the new one, and it is
 * resolved against the catalog and given the Eventual level. A derived class can add the requests
 * that the build lists in a resource.
 */
#include "kit/content/downloads/background_content_prioritizer.h"

#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "kit/content/catalog/content_catalog_manager.h"
#include "kit/content/downloads/dependency_priority_manager.h"
#include "kit/content/downloads/priority_utils.h"
#include "kit/foundation/json_utils.h"

namespace content {

void BackgroundContentPriorityModel::Dependency::Describe(engine::Fields& f) { f("Key", Key)("Value", Value); }
void BackgroundContentPriorityModel::Describe(engine::Fields& f) { f("Dependencies", Dependencies); }

BaseBackgroundContentPrioritizer::BaseBackgroundContentPrioritizer(ContentCatalogManager& catalogManager,
                                                                   DependencyPriorityManager& dependencyPriorityManager,
                                                                   const engine::Assets& resources)
    : m_catalogManager(catalogManager), m_dependencyPriorityManager(dependencyPriorityManager) {
    const auto text = resources.ReadText(k_contentPriorityListResourcesPath);
    // Without the resource the model stays empty, and the build adds no requests.
    if (text) m_model = foundation::JsonUtils::Deserialise<BackgroundContentPriorityModel>(*text);
}

void BaseBackgroundContentPrioritizer::OnCreated() {
    // The catalog may have become ready before this object listened, so that case is handled by
    // hand; the listener covers later changes.
    if (m_catalogManager.Ready()) RequestUpdate();
    m_catalogManager.OnCatalogReady.Add(this, &BaseBackgroundContentPrioritizer::OnCatalogReady);
}

void BaseBackgroundContentPrioritizer::OnCatalogReady(bool) {
    // The exchange clears the member, and the first time it passes null, which RemoveDependency
    // ignores. Sorting and applying are suppressed because setting the new dependency below does
    // both.
    m_dependencyPriorityManager.RemoveDependency(std::exchange(m_backgroundContentDependency, nullptr), true, true);
    auto dependency = CreateVirtualContentDependency().TryResolve(m_catalogManager);
    if (!dependency) foundation::LogUtils::ErrorLog("Failed to resolve background downloading dependency in OnCatalogReady");
    m_backgroundContentDependency = std::make_shared<const ContentDependency>(std::move(*dependency));
    TryApplyPriorityToBackgroundDependency();
}

void BaseBackgroundContentPrioritizer::TryApplyPriorityToBackgroundDependency() {
    if (!m_backgroundContentDependency) return;
    m_dependencyPriorityManager.SetDependencyPriority(m_backgroundContentDependency,
                                                      PriorityUtils::GetTemporalPriorityLevelValue(TemporalPriorityLevel::Eventual));
}

void BaseBackgroundContentPrioritizer::AddVirtualDependenciesFromContentPriorityList(VirtualContentDependency& dependency,
                                                                                     float maxPriority, float minPriority) const {
    if (!m_model) return;
    for (const auto& [request, priority] : m_model->Dependencies) {
        // With bounds of 0.25 and 0.75, a listed priority of 0.9 becomes 0.75. The minimum must
        // not exceed the maximum, as std::clamp requires.
        dependency.AddRequest(VirtualPackDependency(request, std::clamp(priority, minPriority, maxPriority)));
    }
}

}  // namespace content
