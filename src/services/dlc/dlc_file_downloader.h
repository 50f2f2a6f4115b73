#pragma once

#include <memory>

#include "services/backend/transport/back_off.h"
#include "services/backend/transport/file_download.h"
#include "services/dlc/dlc_file.h"

namespace engine {
class IDeviceClock;
}

namespace dlc {

class IDLCFileCatalog;

// One running download. It may take any time, but is given up when not a byte has come for so many seconds; never with 0.
// While the phone has put the game aside, it may have stopped the download as well: an absence counts as one long frame.
class WebRequestWithDownloadTimeout {
public:
    WebRequestWithDownloadTimeout(const DLCFile& file, const DLCEnvironment& environment, std::uint32_t timeoutLengthInSeconds);

    engine::Task<backend::HttpResponse> Send() { return m_webRequest.Send(); }
    void Update();
    void TryAbortRequest();
    float GetDownloadProgress() const { return m_webRequest.Progress(); }

private:
    backend::FileDownload m_webRequest;
    const engine::IDeviceClock& m_clock;
    const std::uint32_t m_timeoutLengthInSeconds;
    std::int64_t m_lastLook;  // when the download's progress was last checked, in monotonic ticks
    std::int64_t m_silentTicks = 0;
    std::uint64_t m_downloadedBytes = 0;
};

// Fetches a few files at a time. A download that fails waits a while and is tried again, a few times.
class DLCFileDownloader : public engine::Living {
public:
    DLCFileDownloader(const IDLCFileCatalog& catalog, const DLCEnvironment& environment);

    void SetDownloadSlots(std::uint32_t count) { m_downloadSlotsCount = std::clamp(count, 1u, 10u); }
    // Limits the downloads that run at a time, however many slots there are.
    void SetMaxConcurrentDownloads(std::uint32_t count) { m_maxConcurrentDownloads = count; }
    void SetMaxDownloadAttempts(std::uint32_t count) { m_maxDownloadAttempts = std::clamp(count, 1u, 10u); }
    void SetDownloadRequestTimeoutInSeconds(std::uint32_t seconds) { m_downloadRequestTimeoutInSeconds = seconds; }

    bool HasFreeDownloadSlot() const { return m_activeDownloads.size() < std::min(m_downloadSlotsCount, m_maxConcurrentDownloads); }
    const backend::BackOffTracker& BackOffTracker() const { return m_backOffTracker; }

    // Downloads a file; the task ends when the file has been told how it went.
    engine::Task<> DownloadFileAsync(std::string id);
    // Gives up downloads that have stalled.
    void Update();
    std::optional<float> TryGetDownloadProgressForFile(const std::string& id) const;

private:
    DLCFile::DownloadResult HandleResponse(const DLCFile& file, const backend::HttpResponse& response);
    DLCFile::DownloadResult HandleFailedRequest(const DLCFile& file, const std::string& reason);

    const IDLCFileCatalog& m_catalog;
    const DLCEnvironment& m_environment;
    backend::BackOffTracker m_backOffTracker;
    engine::OrderedMap<std::string, std::shared_ptr<WebRequestWithDownloadTimeout>> m_activeDownloads;
    std::uint32_t m_downloadSlotsCount = 3, m_maxConcurrentDownloads = 10;
    std::uint32_t m_maxDownloadAttempts = 3;
    std::uint32_t m_downloadRequestTimeoutInSeconds = 5;
};

// Installs a few files at a time.
class DLCFileInstaller : public engine::Living {
public:
    explicit DLCFileInstaller(const IDLCFileCatalog& catalog) : m_catalog(catalog) {}

    void SetInstallSlots(std::uint32_t count) { m_installSlotsCount = std::clamp(count, 1u, 5u); }
    bool HasFreeInstallSlot() const { return m_activeInstalls.size() < m_installSlotsCount; }
    void InstallFile(const std::string& id);

private:
    void OnInstallationComplete(const std::string& id);

    const IDLCFileCatalog& m_catalog;
    engine::OrderedSet<std::string> m_activeInstalls;
    std::uint32_t m_installSlotsCount = 1;
};

// Chooses the file that is downloaded or installed next: the one with the highest priority; among equals, the first of the list.
struct DLCFilePrioritiser {
    // Considers only files that are wanted and needn't wait after a failure.
    static engine::Maybe<DLCFile> GetNextFileToDownload(const std::vector<DLCFile*>& files, const backend::BackOffTracker& backOffTracker,
                                                        engine::DateTime now);
    static engine::Maybe<DLCFile> GetNextFileToInstall(const std::vector<DLCFile*>& files);
};

}  // namespace dlc
