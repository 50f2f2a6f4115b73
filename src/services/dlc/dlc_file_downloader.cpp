/*
 * Takes files from ReadyToDownload through a web request to their final path, and starts the
 * installation of those in ReadyToInstall, a limited number at a time. DLCFilePrioritiser picks a
 * file; the downloader or installer gets its id, looks it up in the catalog and checks its state
 * again. Failures are counted per file in a back-off tracker, which the prioritiser consults.
 * Stalled downloads are noticed in Update, so it has to be called regularly.
 */
#include "services/dlc/dlc_file_downloader.h"

#include "engine/app/device_clock.h"
#include "engine/base/enum_names.h"
#include "services/dlc/dlc_environment.h"
#include "services/dlc/dlc_file_catalog.h"

namespace dlc {

namespace {

constexpr std::int64_t k_minSecondsForRetries = 5, k_maxSecondsForRetries = 120;
constexpr std::int64_t k_longestFrame = engine::TimeSpan::k_ticksPerSecond;
// the limit for files without a stated size, as the pictures of live events are
constexpr std::int64_t k_mostBytesOfUnknownSize = 16 << 20;

// The file of that id, if it is in that state; otherwise none, and an error in the log.
engine::Maybe<DLCFile> FileReadyFor(const IDLCFileCatalog& catalog, const std::string& id, DLCFile::FSMState state, std::string_view step) {
    const auto file = catalog.GetDLCFile(id);
    if (file && file->State() == state) return file;
    if (file) {
        DLCLog().ErrorFormat("[DLCService] The file is not ready for {}! Current State '{}'", step, engine::EnumName(file->State()));
    } else {
        DLCLog().ErrorFormat("[DLCService] Cannot find DLCFile with id: '{}'", id);
    }
    return nullptr;
}

}  // namespace

// A stated size is itself the limit in bytes; 0 or less gives 16 << 20, which is 16,777,216. The
// sign is tested before the cast, as a negative size would turn into a huge limit.
WebRequestWithDownloadTimeout::WebRequestWithDownloadTimeout(const DLCFile& file, const DLCEnvironment& environment,
                                                             std::uint32_t timeoutLengthInSeconds)
    : m_webRequest(environment.transport, file.SourceURL(), file.TemporaryFilePath(),
                   static_cast<std::uint64_t>(file.DownloadSize() > 0 ? file.DownloadSize() : k_mostBytesOfUnknownSize)),
      m_clock(environment.clock),
      m_timeoutLengthInSeconds(timeoutLengthInSeconds),
      m_lastLook(m_clock.MonotonicTicks()) {}

void WebRequestWithDownloadTimeout::Update() {
    if (m_timeoutLengthInSeconds == 0) return;
    const std::int64_t now = m_clock.MonotonicTicks();
    // After ten minutes in the background the difference is 600 seconds, but 1 is added. So a
    // timeout of 5 seconds takes at least six looks without a new byte: five add up to 5, and the
    // limit has to be exceeded.
    m_silentTicks += std::min(now - std::exchange(m_lastLook, now), k_longestFrame);
    const std::uint64_t received = m_webRequest.DownloadedBytes();
    if (received > std::exchange(m_downloadedBytes, received)) m_silentTicks = 0;
    if (m_silentTicks > engine::TimeSpan::Seconds(m_timeoutLengthInSeconds).ticks) TryAbortRequest();
}

void WebRequestWithDownloadTimeout::TryAbortRequest() {
    if (!m_webRequest.IsDone()) m_webRequest.Abort();
}

DLCFileDownloader::DLCFileDownloader(const IDLCFileCatalog& catalog, const DLCEnvironment& environment)
    : m_catalog(catalog),
      m_environment(environment),
      m_backOffTracker(
          backend::BackOffTracker::CreateBackOffTrackerFullJitter(k_minSecondsForRetries, k_maxSecondsForRetries, environment.random)) {}

// Downloads the file. The reference stays valid all the time: a file leaves its catalog only after its download has ended.
engine::Task<> DLCFileDownloader::DownloadFileAsync(std::string id) {
    // The id is a copy because the task goes on after the call, when the caller's string may be
    // gone. Nothing is awaited between this test and the taking of the slot, so the answer still
    // holds then.
    if (!HasFreeDownloadSlot()) co_return;
    const auto file = FileReadyFor(m_catalog, id, DLCFile::FSMState::ReadyToDownload, "download");
    if (!file) co_return;

    std::shared_ptr<WebRequestWithDownloadTimeout> request;
    try {
        request = std::make_shared<WebRequestWithDownloadTimeout>(*file, m_environment, m_downloadRequestTimeoutInSeconds);
    } catch (const std::exception& error) {
        DLCLog().ErrorFormat("[DLCService] Impossible to start the download! Error: {}", error.what());
        // The file is told of a start without a request, so that the failure reaches it in the
        // usual order. No back-off is recorded for it.
        file->OnDownloadStarted(nullptr);
        file->OnDownloadCompleted(DLCFile::DownloadResult::CriticalFailure);
        co_return;
    }
    m_activeDownloads.Set(id, request);
    file->OnDownloadStarted(*request);
    const backend::HttpResponse response = co_await request->Send();
    // The slot is freed before the file is told, so whoever reacts to the end can start the next
    // download at once. The local pointer still keeps the request alive.
    m_activeDownloads.Remove(id);
    file->OnDownloadCompleted(HandleResponse(*file, response));
}

DLCFile::DownloadResult DLCFileDownloader::HandleResponse(const DLCFile& file, const backend::HttpResponse& response) {
    if (!response.Success()) return HandleFailedRequest(file, response.ErrorResultString);
    foundation::IFileSystem& fileSystem = m_environment.fileSystem;
    try {
        // The content gets its final name here, after the request has succeeded. A move that fails
        // counts as a failed attempt, just like a failed request.
        fileSystem.MoveFileAndOverwrite(fileSystem.ConvertToRelativePath(file.TemporaryFilePath()),
                                        fileSystem.ConvertToRelativePath(file.DestinationFilePath()));
    } catch (const std::exception& error) {
        return HandleFailedRequest(file, error.what());
    }
    m_backOffTracker.TrackAttemptSuccessful(file.Id());
    return DLCFile::DownloadResult::Success;
}

DLCFile::DownloadResult DLCFileDownloader::HandleFailedRequest(const DLCFile& file, const std::string& reason) {
    m_backOffTracker.TrackAttemptFailed(file.Id(), {m_environment.clock.MonotonicTicks()});
    const std::uint32_t attempts = m_backOffTracker.GetAttemptsCount(file.Id());
    const bool isUnwanted = file.UninstallRequested() || file.PurgeRequested();
    const bool isLast = attempts >= m_maxDownloadAttempts;
    if (!isUnwanted) DLCLog().WarnFormat("[DLCService] Attempt {} to download '{}' failed: {}", attempts, file.FileName(), reason);
    // With 3 attempts allowed, counts of 1 and 2 lead to FailureToRetry and 3 to CriticalFailure.
    // A file that is to be uninstalled or purged ends as Cancelled sooner, but at the last attempt
    // CriticalFailure takes precedence.
    if (!isLast && !isUnwanted) return DLCFile::DownloadResult::FailureToRetry;
    m_backOffTracker.RemoveTracker(file.Id());
    return isLast ? DLCFile::DownloadResult::CriticalFailure : DLCFile::DownloadResult::Cancelled;
}

void DLCFileDownloader::Update() {
    for (const auto& [id, request] : m_activeDownloads) request->Update();
}

std::optional<float> DLCFileDownloader::TryGetDownloadProgressForFile(const std::string& id) const {
    const auto* request = m_activeDownloads.Find(id);
    return request ? std::optional((*request)->GetDownloadProgress()) : std::nullopt;
}

void DLCFileInstaller::InstallFile(const std::string& id) {
    if (!HasFreeInstallSlot()) return;
    const auto file = FileReadyFor(m_catalog, id, DLCFile::FSMState::ReadyToInstall, "install");
    if (!file) return;
    // Entered before the installation starts, because the file may report its end within
    // OnInstallStarted, and OnInstallationComplete expects to find the id.
    m_activeInstalls.Add(id);
    file->OnInstallStarted({this, &DLCFileInstaller::OnInstallationComplete});
}

void DLCFileInstaller::OnInstallationComplete(const std::string& id) {
    if (m_activeInstalls.Remove(id)) return;
    DLCLog().ErrorFormat("[DLCService] Install slot for DLCFile '{}' is not present among the active installs. Something bad has happened",
                         id);
}

engine::Maybe<DLCFile> DLCFilePrioritiser::GetNextFileToDownload(const std::vector<DLCFile*>& files,
                                                                 const backend::BackOffTracker& backOffTracker, engine::DateTime now) {
    DLCFile* next = nullptr;
    for (DLCFile* file : files) {
        // Starting from 0 leaves out files with priority 0 or less. With priorities 0, 2, 5 and 5
        // the first 5 is chosen, as the second isn't greater; if the first still has to wait, the
        // second is taken.
        if (file->DownloadPriority() > (next ? next->DownloadPriority() : 0) && backOffTracker.CanMakeAttempt(file->Id(), now)) next = file;
    }
    return next;
}

engine::Maybe<DLCFile> DLCFilePrioritiser::GetNextFileToInstall(const std::vector<DLCFile*>& files) {
    // Unlike for downloads, priority 0 is no bar here. An empty list has no largest element to
    // read, hence the test.
    return files.empty() ? nullptr : *std::ranges::max_element(files, {}, &DLCFile::DownloadPriority);
}

}  // namespace dlc
