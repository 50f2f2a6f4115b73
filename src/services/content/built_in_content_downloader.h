#pragma once

#include "kit/content/catalog/content_catalog_manager.h"
#include "services/content/download_utils.h"
#include "services/dlc/idlc_service.h"

namespace content {

class PackPriorityManager;

// Brings packs to the device. Questions about a pack that can't be answered answer nothing.
class IContentDownloader {
public:
    virtual ~IContentDownloader() = default;

    engine::Listeners<const ContentCatalogPack&> OnPackDownloaded;
    engine::Listeners<const std::string&> OnPackStateChanged;  // the pack's name

    virtual bool IsServiceInitialized() const = 0;
    virtual std::vector<ContentCatalogPack> GetPacks() const = 0;
    virtual bool TryDownloadPack(const std::string& pack) = 0;
    virtual bool TrySetPackPriority(const std::string& pack, float priority) = 0;
    virtual std::optional<ContentDownloadState> TryGetPackDownloadState(const std::string& pack) const = 0;
    virtual std::optional<float> TryGetPackDownloadProgress(const std::string& pack) const = 0;
    virtual std::optional<std::int64_t> TryGetPackSize(const std::string& pack) const = 0;
    virtual std::optional<ContentDownloadErrorType> TryGetPackDownloadErrorType(const std::string& pack) const = 0;
    virtual std::optional<std::string> TryGetPackDownloadErrorMessage(const std::string& pack) const = 0;
    virtual std::optional<float> TryGetPackPriority(const std::string& pack) const = 0;
    virtual bool TryClearPackError(const std::string& pack) = 0;

    virtual bool IsCatalogReady() const = 0;
    virtual bool IsCatalogRetrievalFailing() const = 0;
    virtual std::string GetCatalogManifestKey() const = 0;
    // Of the packs named, or of all; none while it can't be told.
    virtual std::optional<std::int64_t> TryGetRemainingDownloadSize(bool includePartial,
                                                                    const std::vector<std::string>& packNames = {}) const = 0;
    virtual ContentPriorityState GetContentPriorityStateForPriority(float priority) const = 0;
    virtual float DownloadThresholdPriority() const = 0;
};

// The content system's view of the download service: every file whose name holds a pack's name and a hash is a pack.
class BuiltInContentDownloader : public engine::Living, public IContentDownloader {
public:
    BuiltInContentDownloader(ContentCatalogManager& catalogManager, dlc::IDLCService& dlcService, PackPriorityManager& packPriorityManager,
                             float downloadThresholdPriority);

    void RegisterWithSystems();
    void UnregisterFromSystems();

    bool IsServiceInitialized() const override { return m_dlcService.Initialised() && m_manifestApplied; }
    std::vector<ContentCatalogPack> GetPacks() const override;
    bool TryDownloadPack(const std::string& pack) override;
    bool TrySetPackPriority(const std::string& pack, float priority) override;
    std::optional<ContentDownloadState> TryGetPackDownloadState(const std::string& pack) const override;
    std::optional<float> TryGetPackDownloadProgress(const std::string& pack) const override;
    std::optional<std::int64_t> TryGetPackSize(const std::string& pack) const override;
    std::optional<ContentDownloadErrorType> TryGetPackDownloadErrorType(const std::string& pack) const override;
    std::optional<std::string> TryGetPackDownloadErrorMessage(const std::string& pack) const override;
    std::optional<float> TryGetPackPriority(const std::string& pack) const override;
    bool TryClearPackError(const std::string& pack) override;

    bool IsCatalogReady() const override;
    bool IsCatalogRetrievalFailing() const override { return m_dlcService.LastGameContentManifestRemoteRefreshResult().WasError; }
    std::string GetCatalogManifestKey() const override { return m_dlcService.GameContentVersion(); }
    std::optional<std::int64_t> TryGetRemainingDownloadSize(bool includePartial, const std::vector<std::string>& packNames) const override;
    ContentPriorityState GetContentPriorityStateForPriority(float priority) const override;
    float DownloadThresholdPriority() const override { return m_downloadThresholdPriority; }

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
    engine::OrderedSet<std::string> m_fetchedAnew;  // files that were damaged; once in a run, for the fault may be the server's
    bool m_manifestApplied = false;
};

}  // namespace content
