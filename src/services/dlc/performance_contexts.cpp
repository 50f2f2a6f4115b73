/*
 * Switches the download service to another performance context by remembering the context and
 * copying its permissions and download limit into the service.
 */
#include "services/dlc/performance_contexts.h"

#include "services/dlc/dlc_service.h"

namespace dlc {

void GamePerformanceContextService::SetContext(const PerformanceContext& context) {
    // Compares addresses, not members. The contexts passed in are static constants, so the same
    // address means that its values are already set.
    if (m_activeContext.Get() == &context) return;
    m_activeContext = context;
    m_dlcService.AllowMasterUpdate = context.AllowDLCUpdate;
    m_dlcService.AllowCatalogUpdate = context.AllowDLCCatalogUpdate;
    m_dlcService.AllowDownloaderUpdate = context.AllowDLCDownloaderUpdate;
    m_dlcService.AllowNewDownloads = context.AllowDLCNewDownloads;
    m_dlcService.AllowNewInstalls = context.AllowDLCNewInstalls;
    m_dlcService.SetMaxConcurrentDownloads(context.MaxConcurrentDownloads);
}

}  // namespace dlc
