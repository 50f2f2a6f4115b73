/*
 * Builds the parts that rank and fetch content packs, and passes the remote settings on to the
 * download service. Create must run first, then Initialize, which applies the settings and starts
 * the download service with the flags of the client's platform, language and quality. When that
 * service reports that it is initialised, the background prioritizer applies its priority. Later
 * settings updates go through the same handler as the first ones.
 */
#include "services/content/content_dlc_service.h"

#include "kit/content/build_info_provider.h"
#include "kit/content/content_service.h"
#include "services/dlc/settings_models.h"
#include "services/settings/iremote_settings_service.h"

namespace content {

namespace {

// The remote settings of that type, or the built-in defaults while there are none.
template <class Model>
Model SettingsOf(const settings::IRemoteSettingsService& service) {
    // Callers get a copy of their own, so a later update can't change the values under them. Model
    // needs a default constructor, which runs on each call.
    return service.TryGetDataModelCopy<Model>().value_or(Model());
}

}  // namespace

// Only binds references and makes the dependency priorities. The other parts are null until Create
// has run, so the accessors that dereference them must not be used before.
BaseContentDLCService::BaseContentDLCService(IContentService& contentService, dlc::IDLCService& dlcService,
                                             BuildInfoProvider& buildInfoProvider, settings::IRemoteSettingsService& remoteSettingsService)
    : m_contentService(contentService),
      m_dlcService(dlcService),
      m_remoteSettingsService(remoteSettingsService),
      m_postBuildInfo(buildInfoProvider.GetPostBuildInfo()),
      m_dependencyPriorityManager(contentService.PackPriorityManager()) {}

void BaseContentDLCService::Create() {
    m_remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &BaseContentDLCService::OnRemoteSettingsUpdated);
    PackPriorityManager& packPriorities = m_contentService.PackPriorityManager();
    // The order from here on follows from what each part takes by reference: the slot manager and
    // the availability manager need the downloader, the navigation service needs the map. Moving
    // one of them up would dereference a null pointer.
    m_contentNavigationMapProvider = CreateContentNavigationMapProvider();
    m_contentDownloader = CreateContentDownloader();
    m_downloadSlotManager = std::make_unique<DownloadSlotManager>(*m_contentDownloader, packPriorities);
    m_availabilityManager = std::make_unique<ContentAvailabilityManager>(m_contentService.CatalogManager(), *m_contentDownloader);
    m_contentNavigationService =
        std::make_unique<ContentNavigationService>(*m_contentNavigationMapProvider, nullptr, m_dependencyPriorityManager);
    m_contentPriorityProcessor = CreatePriorityProcessor();
    m_backgroundContentPrioritizer = CreateBackgroundContentPrioritizer();
    m_backgroundContentPrioritizer->OnCreated();
    // Subscribed last, as the handler dereferences the background prioritizer.
    m_dlcService.OnInitialised.Add(this, &BaseContentDLCService::OnDLCServiceInitialised);
}

std::unique_ptr<IContentDownloader> BaseContentDLCService::CreateContentDownloader() {
    return std::make_unique<IContentDownloader>(m_contentService.CatalogManager(), m_dlcService, m_contentService.PackPriorityManager(),
                                                k_downloadThresholdPriority);
}

// Dereferences the navigation service, the downloader and the slot manager, so Create calls it
// after all three are made.
std::unique_ptr<BuiltInContentPriorityProcessor> BaseContentDLCService::CreatePriorityProcessor() {
    return std::make_unique<BuiltInContentPriorityProcessor>(*m_contentNavigationService, m_dependencyPriorityManager,
                                                             m_contentService.PackPriorityManager(), m_contentService.CatalogManager(),
                                                             *m_contentDownloader, *m_downloadSlotManager);
}

void BaseContentDLCService::OnRemoteSettingsUpdated() {
    const auto service = SettingsOf<dlc::DLCServiceSettingsModel>(m_remoteSettingsService);
    m_dlcService.SetDownloadSlots(service.DownloadSlotsCount);
    m_dlcService.SetInstallSlots(service.InstallSlotsCount);
    m_dlcService.SetMaxDownloadAttempts(service.MaxDownloadAttempts);
    m_dlcService.SetDownloadRequestTimeoutInSeconds(service.DownloadRequestTimeoutInSeconds);

    const auto manifest = SettingsOf<dlc::GameContentManifestSettingsModel>(m_remoteSettingsService);
    m_dlcService.SetGameContentMinSecondsRefresh(manifest.MinSecondsRefresh);
    m_dlcService.SetGameContentMaxSecondsRefresh(manifest.MaxSecondsRefresh);
    m_dlcService.SetGameContentVersion(DownloadUtils::GetGameContentManifestVersion(m_postBuildInfo, manifest));
}

engine::Task<> BaseContentDLCService::Initialize() {
    // Comes before the start, so that the download service has its slots, attempts and timeout
    // even when no remote settings have arrived; it then gets the defaults of the models.
    OnRemoteSettingsUpdated();
    co_await InitializeDLCService();
}

engine::Task<> BaseContentDLCService::InitializeDLCService() {
    const PermutationSet& client = m_contentService.PermutationSetManager().ActivePermutations();
    const auto manifest = SettingsOf<dlc::GameContentManifestSettingsModel>(m_remoteSettingsService);
    // A permutation name that the tables don't know becomes the flag None. The version follows the
    // same rule as in OnRemoteSettingsUpdated.
    co_await m_dlcService.Initialise(dlc::ManifestProviderStartupPolicy::LocalOverRemote, dlc::ManifestProviderReloadPolicy::NextSession,
                                     DownloadUtils::PlatformPermutationsToDLCPlatformFlags(client.Platform().Name()),
                                     DownloadUtils::LanguagePermutationsToDLCLanguageFlags(client.Locale().Name()),
                                     DownloadUtils::QualityPermutationsToDLCQualityFlags(client.Quality().Name()),
                                     DownloadUtils::GetGameContentManifestVersion(m_postBuildInfo, manifest));
}

}  // namespace content
