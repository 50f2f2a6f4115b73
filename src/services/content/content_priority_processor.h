#pragma once

#include "services/content/gates/content_gate.h"

namespace content {

class ContentCatalogManager;
class ContentNavigationService;
class DependencyPriorityManager;
class DownloadSlotManager;
class IContentDownloader;
class PackPriorityManager;

// Turns what happens to the player into priorities: content that a gate waits for comes first, content of the places
// that can be reached next comes second.
class BuiltInContentPriorityProcessor : public engine::Living, public IContentGateBumpResponder {
public:
    BuiltInContentPriorityProcessor(ContentNavigationService& navigationService, DependencyPriorityManager& dependencyPriorityManager,
                                    PackPriorityManager& packPriorityManager, ContentCatalogManager& catalogManager,
                                    IContentDownloader& downloader, DownloadSlotManager& downloadSlotManager);

    void RegisterWithSystems();
    void UnregisterFromSystems();

    void OnGateBumped(const std::shared_ptr<ContentGate>& gate) override;
    // Starts the gate's packs again whose download failed.
    void OnGateRetryRequested(const std::shared_ptr<ContentGate>& gate);
    // Starts all failed packs again, wherever they are needed. Call it when the device is online again.
    void RetryFailedPacks();

    void OnGateDependencyResolved(ContentGate& gate);
    void OnSuccessfulMove(const std::string& nodePath);

private:
    void Prioritize(const ContentGate& gate);

    ContentNavigationService& m_navigationService;
    DependencyPriorityManager& m_dependencyPriorityManager;
    PackPriorityManager& m_packPriorityManager;
    ContentCatalogManager& m_catalogManager;
    IContentDownloader& m_downloader;
    DownloadSlotManager& m_downloadSlotManager;
};

}  // namespace content
