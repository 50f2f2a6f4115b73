#pragma once

#include "engine/base/ordered.h"
#include "kit/content/catalog/content_dependency.h"
#include "services/content/download_utils.h"

namespace content {

class IContentDownloader;

// How far a pack is from being usable; the worst first.
enum class AvailabilityState {
    NoInformationAvailable,
    DoesNotExist,
    GatheringInformation,
    NotRequested,
    NotProgressing,
    Progressing,
    Available
};
enum class CatalogAvailabilityState { Uninitialized, Requesting, Retrying, Available };

struct AvailabilityStatus {
    AvailabilityState State = AvailabilityState::NoInformationAvailable;
    ContentDownloadState DownloadState = ContentDownloadState::None;
    ContentDownloadErrorType ErrorType = ContentDownloadErrorType::None;
    float Progress = 0;  // from 0 to 1
    std::int64_t ProgressBytes = 0;
    std::int64_t TotalBytes = 0;

    void SetProgressAndSize(std::int64_t progressBytes, std::int64_t totalBytes);
    void SetProgressAndSize(float progress, std::int64_t totalBytes);
};

// The statuses of all packs that something waits for, taken together: as bad as the worst, as large as all.
class AggregateAvailabilityStatus {
public:
    const std::string& CatalogManifestKey() const { return m_catalogManifestKey; }
    void SetCatalogManifestKey(std::string key) { m_catalogManifestKey = std::move(key); }
    CatalogAvailabilityState CatalogState() const { return m_catalogState; }
    void SetCatalogAvailabilityState(CatalogAvailabilityState state) { m_catalogState = state; }
    // Adds the status of a pack; the first one stays.
    void AddStatus(std::string_view packName, const AvailabilityStatus& status) { m_contentStatuses.TryAdd(packName, status); }
    void Reset() { *this = {}; }

    AvailabilityStatus GetAggregate() const;
    // The worst state of all packs; Available when there are none.
    AvailabilityState GetMostPessimisticAvailabilityState() const;
    std::int64_t GetTotalProgressInBytes() const;
    std::int64_t GetTotalSizeInBytes() const;
    // The packs whose download failed.
    engine::OrderedMap<ContentDownloadErrorType, std::vector<std::string>> GetErrorInformation() const;
    std::string GetReport() const;

private:
    engine::OrderedMap<std::string, AvailabilityStatus> m_contentStatuses;
    std::string m_catalogManifestKey;
    CatalogAvailabilityState m_catalogState = CatalogAvailabilityState::Uninitialized;
};

struct AvailabilityUtils {
    static AvailabilityState GetPessimisticCombinedState(AvailabilityState a, AvailabilityState b) { return a < b ? a : b; }
    static AvailabilityState GetAvailabilityStateForContentDownloadState(ContentDownloadState state);
};

// Tells how far the catalog and each pack are from being usable.
class ContentAvailabilityManager {
public:
    ContentAvailabilityManager(const ContentCatalogManager& catalogManager, const IContentDownloader& downloader)
        : m_catalogManager(catalogManager), m_downloader(downloader) {}

    CatalogAvailabilityState GetCatalogAvailability() const;
    AvailabilityStatus GetPackAvailability(const std::string& packName) const;
    void PopulateAggregateAvailabilityStatus(AggregateAvailabilityStatus& aggregate, const ContentDependency* dependency) const;
    AggregateAvailabilityStatus CreateAggregateAvailabilityStatus(const ContentDependency& dependency) const;

private:
    const ContentCatalogManager& m_catalogManager;
    const IContentDownloader& m_downloader;
};

}  // namespace content
