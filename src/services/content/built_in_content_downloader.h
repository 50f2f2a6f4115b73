#pragma once

#include "kit/content/catalog/content_catalog_manager.h"
#include "services/content/download_utils.h"
#include "services/dlc/idlc_service.h"

namespace content {

class PackPriorityManager;

// Brings content packs to the device by the download service: each of that service's files whose name holds a pack's name and a
// hash is a pack. A question about a pack returns nothing when it can't be answered.
class IContentDownloader : public engine::Living {
public:
    IContentDownloader(ContentCatalogManager& catalogManager, dlc::IDLCService& dlcService, PackPriorityManager& packPriorityManager,
                       float downloadThresholdPriority);

    engine::Listeners<const ContentCatalogPack&> OnPackDownloaded;
    engine::Listeners<const std::string&> OnPackStateChanged;  // the pack's name

    bool IsServiceInitialized() const { return m_dlcService.Initialised() && m_manifestApplied; }
    std::vector<ContentCatalogPack> GetPacks() const;
    bool TryDownloadPack(const std::string& pack);
    bool TrySetPackPriority(const std::string& pack, float priority);
    std::optional<ContentDownloadState> TryGetPackDownloadState(const std::string& pack) const;
    std::optional<float> TryGetPackDownloadProgress(const std::string& pack) const;
    std::optional<std::int64_t> TryGetPackSize(const std::string& pack) const;
    std::optional<ContentDownloadErrorType> TryGetPackDownloadErrorType(const std::string& pack) const;
    std::optional<std::string> TryGetPackDownloadErrorMessage(const std::string& pack) const;
    std::optional<float> TryGetPackPriority(const std::string& pack) const;
    bool TryClearPackError(const std::string& pack);

    bool IsCatalogReady() const;
    bool IsCatalogRetrievalFailing() const { return m_dlcService.LastGameContentManifestRemoteRefreshResult().WasError; }
    std::string GetCatalogManifestKey() const { return m_dlcService.GameContentVersion(); }
    // How much is still to be downloaded of the packs named, or of all; none while it can't be told.
    std::optional<std::int64_t> TryGetRemainingDownloadSize(bool includePartial, const std::vector<std::string>& packNames = {}) const;
    ContentPriorityState GetContentPriorityStateForPriority(float priority) const;
    float DownloadThresholdPriority() const { return m_downloadThresholdPriority; }

    void RegisterWithSystems();
    void UnregisterFromSystems();

    engine::OrderedMap<dlc::DLCFile::FSMState, std::vector<std::string>> GetDLCFileIdsByState() const;

private:
    void OnContentManifestUpdated(std::vector<engine::Task<>>& awaited) { awaited.push_back(OnManifestUpdated()); }
    engine::Task<> OnManifestUpdated();
    void OnDLCFileStateChanged(const std::string& fileId, dlc::DLCFile::FSMState state, dlc::ManifestType manifestType);

    // The file's id in the download service; a pack without one is an error.
    std::string FileOf(const std::string& pack, std::string_view action) const;

    ContentCatalogManager& m_catalogManager;
    dlc::IDLCService& m_dlcService;
    PackPriorityManager& m_packPriorityManager;
    const float m_downloadThresholdPriority;
    // damaged files that were fetched again; each is only once in a run, for the fault may be the server's
    engine::OrderedSet<std::string> m_fetchedAnew;
    bool m_manifestApplied = false;
};

}  // namespace content
