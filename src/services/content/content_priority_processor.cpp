/*
 * Sets the priorities of content dependencies on two occasions: when a gate is bumped, and when a
 * move on the navigation map has succeeded. The priorities go to the dependency priority manager,
 * from which packs get their order. Retries take another path: they clear the errors in the
 * downloader and then have the download slots planned anew.
 */
#include "services/content/content_priority_processor.h"

#include "kit/content/downloads/dependency_priority_manager.h"
#include "kit/content/downloads/priority_utils.h"
#include "services/content/built_in_content_downloader.h"
#include "services/content/download_slot_manager.h"
#include "services/content/gates/content_navigation.h"

namespace content {

BuiltInContentPriorityProcessor::BuiltInContentPriorityProcessor(ContentNavigationService& navigationService,
                                                                 DependencyPriorityManager& dependencyPriorityManager,
                                                                 PackPriorityManager& packPriorityManager,
                                                                 ContentCatalogManager& catalogManager, IContentDownloader& downloader,
                                                                 DownloadSlotManager& downloadSlotManager)
    : m_navigationService(navigationService),
      m_dependencyPriorityManager(dependencyPriorityManager),
      m_packPriorityManager(packPriorityManager),
      m_catalogManager(catalogManager),
      m_downloader(downloader),
      m_downloadSlotManager(downloadSlotManager) {
    // Subscribes at once, so whoever builds the processor need not call RegisterWithSystems.
    RegisterWithSystems();
}

void BuiltInContentPriorityProcessor::RegisterWithSystems() {
    m_navigationService.OnSuccessfulMove.Add(this, &BuiltInContentPriorityProcessor::OnSuccessfulMove);
}

void BuiltInContentPriorityProcessor::UnregisterFromSystems() {
    m_navigationService.OnSuccessfulMove.Remove(this, &BuiltInContentPriorityProcessor::OnSuccessfulMove);
}

void BuiltInContentPriorityProcessor::OnGateBumped(const std::shared_ptr<ContentGate>& gate) {
    // A gate may be bumped before its content is known. Then there is nothing to prioritize yet,
    // and the work is put off until the gate reports its dependency.
    if (gate->HasResolvedContentDependency()) return Prioritize(*gate);
    gate->OnDependencyResolved.Add(this, &BuiltInContentPriorityProcessor::OnGateDependencyResolved);
}

void BuiltInContentPriorityProcessor::OnGateDependencyResolved(ContentGate& gate) {
    // One report is enough: the subscription lasts only from the bump until the dependency is
    // resolved.
    gate.OnDependencyResolved.Remove(this, &BuiltInContentPriorityProcessor::OnGateDependencyResolved);
    Prioritize(gate);
}

void BuiltInContentPriorityProcessor::Prioritize(const ContentGate& gate) {
    m_dependencyPriorityManager.SetDependencyPriority(gate.ResolvedContentDependency(),
                                                      PriorityUtils::GetSpatialPriorityLevelValue(SpatialPriorityLevel::Local));
}

void BuiltInContentPriorityProcessor::OnGateRetryRequested(const std::shared_ptr<ContentGate>& gate) {
    const auto dependency = gate->ResolvedContentDependency();
    if (!dependency) return;
    for (int i = 0; i < dependency->PackCount(); ++i) m_downloader.TryClearPackError(dependency->GetIndexedPackName(i));
    // Asked for after the loop, so that the slots are planned with the errors of all the gate's
    // packs cleared.
    m_downloadSlotManager.UpdateSlots();
}

void BuiltInContentPriorityProcessor::RetryFailedPacks() {
    for (const std::string& pack : m_packPriorityManager.GetPrioritizedPackList()) {
        // The state is optional; a pack without one compares unequal to CriticalError and is
        // skipped. Packs that are not in the priority list are not looked at.
        if (m_downloader.TryGetPackDownloadState(pack) == ContentDownloadState::CriticalError) m_downloader.TryClearPackError(pack);
    }
    m_downloadSlotManager.UpdateSlots();
}

void BuiltInContentPriorityProcessor::OnSuccessfulMove(const std::string&) {
    const auto node = m_navigationService.CurrentNode();
    // The node is tested in the loop condition, so without a current node there is no pass.
    for (int i = 0; node && i < node->RouteCount(); ++i) {
        auto dependency = node->GetIndexedRoute(i)->GetEntryDependencies(nullptr).TryResolve(m_catalogManager);
        // A route whose content can't be resolved is passed over, and the remaining routes still
        // get their priority.
        if (!dependency) continue;
        m_dependencyPriorityManager.SetDependencyPriority(std::make_shared<const ContentDependency>(std::move(*dependency)),
                                                          PriorityUtils::GetSpatialPriorityLevelValue(SpatialPriorityLevel::Neighbouring));
    }
}

}  // namespace content
