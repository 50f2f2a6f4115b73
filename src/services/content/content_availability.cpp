/*
 * Answers how far content is from being usable, for the catalog, for one pack and for a set of
 * packs. ContentAvailabilityManager asks the catalog first and the downloader only for packs that
 * are not yet available, and turns the download state into a coarser availability state. For a
 * dependency it gathers one status per pack in an AggregateAvailabilityStatus, which works out the
 * worst state and the sums of bytes when asked. It stores no results itself, so a status is a
 * snapshot and must be fetched again to see progress.
 */
#include "services/content/content_availability.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/base/numbers.h"
#include "kit/content/catalog/content_catalog_manager.h"
#include "services/content/built_in_content_downloader.h"

namespace content {

// Derives the fraction from bytes: 50 of 200 gives 0.25. A total below 1 gives 0 and avoids
// dividing by zero.
void AvailabilityStatus::SetProgressAndSize(std::int64_t progressBytes, std::int64_t totalBytes) {
    ProgressBytes = progressBytes;
    TotalBytes = totalBytes;
    Progress = totalBytes < 1 ? 0 : static_cast<float>(static_cast<double>(progressBytes) / static_cast<double>(totalBytes));
}

// The reverse: 0.25 of 200 gives 50 bytes. Progress is kept as given even if the size is 0, so a
// pack can be complete with no bytes to count. The type of the first argument picks the overload,
// so write 1.f for a fraction.
void AvailabilityStatus::SetProgressAndSize(float progress, std::int64_t totalBytes) {
    Progress = progress;
    TotalBytes = totalBytes;
    ProgressBytes = totalBytes < 1 ? 0 : engine::ToInt<std::int64_t>(double{progress} * static_cast<double>(totalBytes));
}

// Progress is weighted by size: packs at 50 of 100 and 0 of 300 bytes give 50 of 400, or 0.125. If
// the total is 0, Progress is 0 even when the state is Available, so go by State to learn whether
// the packs are usable.
AvailabilityStatus AggregateAvailabilityStatus::GetAggregate() const {
    AvailabilityStatus aggregate;
    aggregate.State = GetMostPessimisticAvailabilityState();
    aggregate.SetProgressAndSize(GetTotalProgressInBytes(), GetTotalSizeInBytes());
    return aggregate;
}

// Starts from the best state and keeps the smaller one each time, so it relies on the enum being
// ordered from worst to best.
AvailabilityState AggregateAvailabilityStatus::GetMostPessimisticAvailabilityState() const {
    AvailabilityState worst = AvailabilityState::Available;
    for (const auto& [pack, status] : m_contentStatuses) worst = AvailabilityUtils::GetPessimisticCombinedState(worst, status.State);
    return worst;
}

std::int64_t AggregateAvailabilityStatus::GetTotalProgressInBytes() const {
    std::int64_t bytes = 0;
    for (const auto& [pack, status] : m_contentStatuses) bytes += status.ProgressBytes;
    return bytes;
}

std::int64_t AggregateAvailabilityStatus::GetTotalSizeInBytes() const {
    std::int64_t bytes = 0;
    for (const auto& [pack, status] : m_contentStatuses) bytes += status.TotalBytes;
    return bytes;
}

engine::OrderedMap<ContentDownloadErrorType, std::vector<std::string>> AggregateAvailabilityStatus::GetErrorInformation() const {
    engine::OrderedMap<ContentDownloadErrorType, std::vector<std::string>> failed;
    for (const auto& [pack, status] : m_contentStatuses) {
        // Goes by the download state, because NotProgressing alone wouldn't carry the reason for
        // the failure.
        if (status.DownloadState == ContentDownloadState::CriticalError) failed[status.ErrorType].push_back(pack);
    }
    return failed;
}

std::string AggregateAvailabilityStatus::GetReport() const {
    std::string report = "Availability Status of Packs:\n";
    for (const auto& [pack, status] : m_contentStatuses) {
        // Rounded down, so 99.9% shows as 99 and unfinished packs don't appear complete.
        report += fmt::format("   {}: {} {}%\n", pack, engine::EnumName(status.State), engine::ToInt(std::floor(status.Progress * 100)));
    }
    return report;
}

AvailabilityState AvailabilityUtils::GetAvailabilityStateForContentDownloadState(ContentDownloadState state) {
    switch (state) {
        case ContentDownloadState::Initialise: return AvailabilityState::GatheringInformation;
        case ContentDownloadState::ReadyToDownload: return AvailabilityState::NotRequested;
        case ContentDownloadState::Queued:
        case ContentDownloadState::Downloading:
        case ContentDownloadState::ReadyToInstall:
        case ContentDownloadState::Installing: return AvailabilityState::Progressing;
        case ContentDownloadState::Installed: return AvailabilityState::Available;
        case ContentDownloadState::CriticalError: return AvailabilityState::NotProgressing;
        default: return AvailabilityState::DoesNotExist;
    }
}

// A catalog that is ready counts as Available even if the latest refresh failed; the failure only
// separates Retrying from Requesting while there is none.
CatalogAvailabilityState ContentAvailabilityManager::GetCatalogAvailability() const {
    if (!m_downloader.IsServiceInitialized()) return CatalogAvailabilityState::Uninitialized;
    if (m_catalogManager.Ready()) return CatalogAvailabilityState::Available;
    return m_downloader.IsCatalogRetrievalFailing() ? CatalogAvailabilityState::Retrying : CatalogAvailabilityState::Requesting;
}

AvailabilityStatus ContentAvailabilityManager::GetPackAvailability(const std::string& packName) const {
    AvailabilityStatus status;
    // Until the catalog is ready, a missing pack can't be told from one not yet listed, so the
    // status stays at NoInformationAvailable.
    if (!m_catalogManager.Ready()) return status;
    if (!m_catalogManager.DoesPackExist(packName)) {
        status.State = AvailabilityState::DoesNotExist;
        return status;
    }
    if (m_catalogManager.IsPackAvailable(packName)) {
        status.State = AvailabilityState::Available;
        // Nothing is left to fetch, so the pack counts as complete and adds no bytes to the sums
        // of an aggregate.
        status.SetProgressAndSize(1.f, 0);
        return status;
    }

    const std::int64_t size = m_downloader.TryGetPackSize(packName).value_or(0);
    const auto downloadState = m_downloader.TryGetPackDownloadState(packName);
    float progress = 0;
    // Without a download state the pack keeps NoInformationAvailable and zero progress, but its
    // size is still filled in.
    if (downloadState) {
        status.DownloadState = *downloadState;
        status.State = AvailabilityUtils::GetAvailabilityStateForContentDownloadState(*downloadState);
        if (status.State == AvailabilityState::Available) {
            progress = 1;
        } else if (status.State == AvailabilityState::Progressing) {
            progress = m_downloader.TryGetPackDownloadProgress(packName).value_or(0);
        } else {
            status.ErrorType = m_downloader.TryGetPackDownloadErrorType(packName).value_or(ContentDownloadErrorType::None);
        }
    }
    status.SetProgressAndSize(progress, size);
    return status;
}

void ContentAvailabilityManager::PopulateAggregateAvailabilityStatus(AggregateAvailabilityStatus& aggregate,
                                                                     const ContentDependency* dependency) const {
    // AddStatus keeps the first status of a pack, so without the reset a reused aggregate would go
    // on showing old ones. A null dependency leaves just the catalog's state and key.
    aggregate.Reset();
    aggregate.SetCatalogAvailabilityState(GetCatalogAvailability());
    aggregate.SetCatalogManifestKey(m_downloader.GetCatalogManifestKey());
    for (int i = 0; dependency && i < dependency->PackCount(); ++i) {
        const std::string& pack = dependency->GetIndexedPackName(i);
        aggregate.AddStatus(pack, GetPackAvailability(pack));
    }
}

AggregateAvailabilityStatus ContentAvailabilityManager::CreateAggregateAvailabilityStatus(const ContentDependency& dependency) const {
    AggregateAvailabilityStatus aggregate;
    PopulateAggregateAvailabilityStatus(aggregate, &dependency);
    return aggregate;
}

}  // namespace content
