/*
 * Links the download service, which knows files, with the catalog, which knows packs. When a
 * manifest arrives, the service's files are turned into packs and put into the catalog; after
 * that, each state change of a file updates the catalog and is passed on to listeners under the
 * pack's name. Questions and commands go the other way: FileOf looks up a pack's file id in the
 * catalog, and the service is asked about that file. The wish to download is expressed through
 * priorities, and the threshold decides whether a waiting pack counts as queued.
 */
#include "services/content/built_in_content_downloader.h"

#include "engine/base/enum_names.h"
#include "kit/content/downloads/pack_priority_manager.h"
#include "kit/content/downloads/priority_utils.h"
#include "kit/foundation/log_utils.h"

namespace content {

using dlc::DLCFile;
using foundation::LogUtils;

IContentDownloader::IContentDownloader(ContentCatalogManager& catalogManager, dlc::IDLCService& dlcService,
                                       PackPriorityManager& packPriorityManager, float downloadThresholdPriority)
    : m_catalogManager(catalogManager),
      m_dlcService(dlcService),
      m_packPriorityManager(packPriorityManager),
      m_downloadThresholdPriority(downloadThresholdPriority) {
    RegisterWithSystems();
}

// Registers the same two handlers that UnregisterFromSystems removes; keep both lists in step, or
// a handler stays attached.
void IContentDownloader::RegisterWithSystems() {
    m_dlcService.OnDLCFileStateChange.Add(this, &IContentDownloader::OnDLCFileStateChanged);
    m_dlcService.OnContentManifestUpdated.Add(this, &IContentDownloader::OnContentManifestUpdated);
}

void IContentDownloader::UnregisterFromSystems() {
    m_dlcService.OnDLCFileStateChange.Remove(this, &IContentDownloader::OnDLCFileStateChanged);
    m_dlcService.OnContentManifestUpdated.Remove(this, &IContentDownloader::OnContentManifestUpdated);
}

std::vector<ContentCatalogPack> IContentDownloader::GetPacks() const {
    std::vector<ContentCatalogPack> packs;
    for (const std::string& fileId : m_dlcService.GetAllDLCFileIds()) {
        const auto parts = DownloadUtils::GetPartsFromDLCFileName(fileId, true);
        const bool isInstalled = m_dlcService.GetDLCFileState(fileId) == DLCFile::FSMState::Installed;
        // Only an installed file has a path to give; for others it stays empty, and the pack is
        // still listed so that the catalog knows it can be downloaded.
        ContentCatalogPack pack(parts ? parts->packName : std::string(), fileId,
                                isInstalled ? m_dlcService.GetDLCFileInstallationPath(fileId) : std::string());
        // The service holds other files too, such as those of events.
        if (pack.Valid) {
            packs.push_back(std::move(pack));
        } else {
            LogUtils::WarningLog(fmt::format("skipping DLC file {} because a pack name couldn't be determined from the filename", fileId));
        }
    }
    return packs;
}

// The flag is set after the catalog has been filled, so IsServiceInitialized stays false while the
// first manifest is still being applied. Nothing sets it back, so it stays true during later
// updates.
engine::Task<> IContentDownloader::OnManifestUpdated() {
    co_await m_catalogManager.PopulateFromContentCatalogPackList(GetPacks());
    m_manifestApplied = true;
}

void IContentDownloader::OnDLCFileStateChanged(const std::string& fileId, DLCFile::FSMState state, dlc::ManifestType manifestType) {
    // The files of events and those that come over the air may have any name.
    const auto parts = DownloadUtils::GetPartsFromDLCFileName(fileId, manifestType == dlc::ManifestType::GameContent);
    if (!parts) return;
    if (state == DLCFile::FSMState::Installed) {
        const ContentCatalogPack pack(parts->packName, fileId, m_dlcService.GetDLCFileInstallationPath(fileId));
        // The catalog must know the installed path before OnPackDownloaded fires, so that a
        // listener who looks the pack up finds its new content.
        m_catalogManager.UpdateContentForPack(pack);
        OnPackDownloaded(pack);
    }
    OnPackStateChanged(parts->packName);
    using enum DLCFile::ErrorType;
    const DLCFile::ErrorType error = m_dlcService.GetDLCFileError(fileId);
    // Resets the error of a damaged file once, after the listeners have been told of the change.
    // Add succeeds only for an id not yet in the set: the first VerificationFailure of a file is
    // reset, and a second one stays as an error. Other errors don't reach Add, so they don't use
    // up the one attempt.
    if ((error == MissingFiles || error == VerificationFailure) && m_fetchedAnew.Add(fileId)) m_dlcService.ResetDLCFileErrorState(fileId);
}

std::string IContentDownloader::FileOf(const std::string& pack, std::string_view action) const {
    const auto key = m_catalogManager.TryGetRequestKeyForPack(pack);
    if (!key) {
        LogUtils::ErrorLog(
            fmt::format("Couldn't {} for {} because ContentCatalogManager didn't return a request key for that name", action, pack));
    }
    return *key;
}

// There is no separate command to start a download: the file's priority is raised to the value of
// the level Now, and the rest is left to the service.
bool IContentDownloader::TryDownloadPack(const std::string& pack) {
    return TrySetPackPriority(pack, PriorityUtils::GetTemporalPriorityLevelValue(TemporalPriorityLevel::Now));
}

bool IContentDownloader::TrySetPackPriority(const std::string& pack, float priority) {
    m_dlcService.SetDLCFileDownloadPriority(FileOf(pack, "set pack priority"), priority);
    return true;
}

// The file's state alone can't tell a pack that waits its turn from one that nobody wants, so the
// priority manager is asked as well. With a threshold of 0.5, a pack ready to download is Queued
// at priority 0.5, but stays ReadyToDownload at 0.4 or without a priority. Other states pass
// unchanged.
std::optional<ContentDownloadState> IContentDownloader::TryGetPackDownloadState(const std::string& pack) const {
    const auto state =
        DownloadUtils::GetContentDownloadStateForDLCFileFSMState(m_dlcService.GetDLCFileState(FileOf(pack, "get pack download state")));
    const auto priority = m_packPriorityManager.TryGetPackPriority(pack);
    const bool isWanted = priority && *priority >= m_downloadThresholdPriority;
    return state == ContentDownloadState::ReadyToDownload && isWanted ? ContentDownloadState::Queued : state;
}

// Measures the download only, so a file that still has to be installed already counts as 1. Failed
// files and those not begun give 0.
std::optional<float> IContentDownloader::TryGetPackDownloadProgress(const std::string& pack) const {
    const std::string file = FileOf(pack, "get pack download progress");
    switch (m_dlcService.GetDLCFileState(file)) {
        case DLCFile::FSMState::Downloading: return m_dlcService.TryGetDownloadProgressForFile(file);
        case DLCFile::FSMState::ReadyToInstall:
        case DLCFile::FSMState::Installing:
        case DLCFile::FSMState::Installed: return 1.f;
        default: return 0.f;
    }
}

std::optional<std::int64_t> IContentDownloader::TryGetPackSize(const std::string& pack) const {
    return m_dlcService.GetDLCFileDownloadSize(FileOf(pack, "get pack size"));
}

std::optional<ContentDownloadErrorType> IContentDownloader::TryGetPackDownloadErrorType(const std::string& pack) const {
    return DownloadUtils::GetContentDownloadErrorTypeForDLCFileErrorType(
        m_dlcService.GetDLCFileError(FileOf(pack, "get pack download error type")));
}

// Without an error the result is an empty text, not an empty optional; otherwise it is the pack's
// name, a colon and the name of the error type.
std::optional<std::string> IContentDownloader::TryGetPackDownloadErrorMessage(const std::string& pack) const {
    const auto error = TryGetPackDownloadErrorType(pack);
    return error == ContentDownloadErrorType::None ? std::string() : fmt::format("{}: {}", pack, engine::EnumName(*error));
}

std::optional<float> IContentDownloader::TryGetPackPriority(const std::string& pack) const {
    return m_dlcService.GetDLCFileDownloadPriority(FileOf(pack, "get pack priority state"));
}

bool IContentDownloader::TryClearPackError(const std::string& pack) {
    m_dlcService.ResetDLCFileErrorState(FileOf(pack, "try clear error"));
    return true;
}

// A filled catalog isn't enough: while even one file is in Initialise, its real state is unknown
// and sums over the packs would be wrong.
bool IContentDownloader::IsCatalogReady() const {
    return m_catalogManager.Ready() && m_dlcService.GetAllDLCFileIdsForState(DLCFile::FSMState::Initialise).empty();
}

// Adds up what is still to come. With a queued pack of 100 bytes and one of 200 that is a quarter
// done, the result is 100 + 150 = 250, or 100 if includePartial is false. Packs whose download is
// complete or has failed add nothing, and an empty list of names stands for all packs.
std::optional<std::int64_t> IContentDownloader::TryGetRemainingDownloadSize(bool includePartial,
                                                                            const std::vector<std::string>& packNames) const {
    if (!IsCatalogReady()) return std::nullopt;
    std::int64_t size = 0;
    for (const std::string& pack : packNames.empty() ? m_catalogManager.GetAllPackNames() : packNames) {
        switch (TryGetPackDownloadState(pack).value_or(ContentDownloadState::None)) {
            // One pack of unknown state makes the whole sum unknown, so no partial total is
            // returned.
            case ContentDownloadState::Initialise: return std::nullopt;
            case ContentDownloadState::ReadyToDownload:
            case ContentDownloadState::Queued: size += *TryGetPackSize(pack); break;
            case ContentDownloadState::Downloading: {
                const double missing = 1 - TryGetPackDownloadProgress(pack).value_or(0);
                if (includePartial) size += static_cast<std::int64_t>(missing * static_cast<double>(*TryGetPackSize(pack)));
                break;
            }
            default: break;
        }
    }
    return size;
}

// A priority equal to the threshold counts as above it, as in TryGetPackDownloadState; change both
// together.
ContentPriorityState IContentDownloader::GetContentPriorityStateForPriority(float priority) const {
    return priority < m_downloadThresholdPriority ? ContentPriorityState::Unprioritized : ContentPriorityState::AboveDownloadThreshold;
}

// Includes files that aren't packs; a state that no file is in has no entry.
engine::OrderedMap<DLCFile::FSMState, std::vector<std::string>> IContentDownloader::GetDLCFileIdsByState() const {
    engine::OrderedMap<DLCFile::FSMState, std::vector<std::string>> files;
    for (const std::string& fileId : m_dlcService.GetAllDLCFileIds()) files[m_dlcService.GetDLCFileState(fileId)].push_back(fileId);
    return files;
}

}  // namespace content
