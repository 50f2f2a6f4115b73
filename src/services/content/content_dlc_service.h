#pragma once

#include "kit/content/downloads/background_content_prioritizer.h"
#include "kit/content/downloads/dependency_priority_manager.h"
#include "services/content/built_in_content_downloader.h"
#include "services/content/content_priority_processor.h"
#include "services/content/download_slot_manager.h"
#include "services/content/gates/content_navigation.h"

namespace settings {
class IRemoteSettingsService;
}

namespace content {

class BuildInfoProvider;
struct PostBuildInfo;

// Brings content that is not inside the app to the device: it decides what the download service fetches first, and lets
// others wait for it. Lives for the whole run.
class BaseContentDLCService : public engine::Living, public IContentDLCService {
public:
    static constexpr float k_downloadThresholdPriority = 0.00001f;

    BaseContentDLCService(IContentService& contentService, dlc::IDLCService& dlcService, BuildInfoProvider& buildInfoProvider,
                          settings::IRemoteSettingsService& remoteSettingsService);

    // Builds the parts of the service. Not done by the constructor, as the derived class chooses some of them.
    void OnCreated() { Create(); }
    // Starts the download service for this kind of client.
    engine::Task<> Initialize();
    void OnRemoteSettingsUpdated();
    // Starts downloads again that failed.
    void OnReconnected() { m_contentPriorityProcessor->RetryFailedPacks(); }

    ContentAvailabilityManager& AvailabilityManager() override { return *m_availabilityManager; }
    IContentService& ContentService() override { return m_contentService; }
    IContentGateBumpResponder& ContentPriorityProcessor() override { return *m_contentPriorityProcessor; }
    IContentDownloader& ContentDownloader() { return *m_contentDownloader; }
    DependencyPriorityManager& Priorities() { return m_dependencyPriorityManager; }

protected:
    virtual std::unique_ptr<IContentDownloader> CreateContentDownloader();
    virtual std::unique_ptr<BuiltInContentPriorityProcessor> CreatePriorityProcessor();
    virtual std::unique_ptr<IContentNavigationMapProvider> CreateContentNavigationMapProvider() = 0;
    virtual std::unique_ptr<BaseBackgroundContentPrioritizer> CreateBackgroundContentPrioritizer() = 0;

private:
    void Create();
    engine::Task<> InitializeDLCService();
    void OnDLCServiceInitialised() { m_backgroundContentPrioritizer->TryApplyPriorityToBackgroundDependency(); }

    IContentService& m_contentService;
    dlc::IDLCService& m_dlcService;
    settings::IRemoteSettingsService& m_remoteSettingsService;
    const PostBuildInfo& m_postBuildInfo;
    DependencyPriorityManager m_dependencyPriorityManager;
    std::unique_ptr<IContentNavigationMapProvider> m_contentNavigationMapProvider;
    std::unique_ptr<IContentDownloader> m_contentDownloader;
    std::unique_ptr<DownloadSlotManager> m_downloadSlotManager;
    std::unique_ptr<ContentAvailabilityManager> m_availabilityManager;
    std::unique_ptr<ContentNavigationService> m_contentNavigationService;
    std::unique_ptr<BuiltInContentPriorityProcessor> m_contentPriorityProcessor;
    std::unique_ptr<BaseBackgroundContentPrioritizer> m_backgroundContentPrioritizer;
};

}  // namespace content
