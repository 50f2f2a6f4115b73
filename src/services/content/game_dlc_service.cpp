/*
 * Supplies the parts that the base service leaves open: a map with one place and the background
 * prioritizer, both made while the base runs Create. The two dependency builders request packs by
 * name, each with a priority.
 */
#include "services/content/game_dlc_service.h"

#include "kit/content/content_service.h"
#include "kit/content/downloads/priority_utils.h"

namespace content {

void GameRootVirtualDependencyGenerator::AddVirtualDependencyRequests(VirtualContentDependency& dependency,
                                                                      const IDependencyGeneratorParameters*) {
    // The parameters are ignored, so the request is the same for each caller.
    dependency.AddRequest(
        VirtualPackDependency("CONSOLIDATEDRESOURCES", PriorityUtils::GetTemporalPriorityLevelValue(TemporalPriorityLevel::Always)));
}

VirtualContentDependency GameBackgroundContentPrioritizer::CreateVirtualContentDependency() {
    VirtualContentDependency dependency("BackgroundDownloading");
    AddVirtualDependenciesFromContentPriorityList(dependency, 1.f, 0.1f);
    dependency.AddRequest(VirtualPackDependency("DELIBERATELY_DOESNT_EXIST", 1.f));
    return dependency;
}

std::unique_ptr<IContentNavigationMapProvider> GameDLCService::CreateContentNavigationMapProvider() {
    return std::make_unique<GameContentNavigationMapProvider>();
}

// Called from Create and not from the base constructor, so m_resources is already bound.
std::unique_ptr<BaseBackgroundContentPrioritizer> GameDLCService::CreateBackgroundContentPrioritizer() {
    return std::make_unique<GameBackgroundContentPrioritizer>(ContentService().CatalogManager(), Priorities(), m_resources);
}

}  // namespace content
