#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/dlc/dlc_enums.h"
#include "services/dlc/dlc_file.h"

namespace dlc {

struct RemoteRefreshResult {
    bool WasError = false;
    int StatusCode = 0;
    std::string ErrorMessage;
};

// What the content system needs of a download service. A file is downloaded and installed once somebody gives it a
// priority above 0, highest first. Questions about an unknown file get neutral answers.
class IDLCService {
public:
    virtual ~IDLCService() = default;

    // Listeners hear a file's id, its new state and the manifest that lists it.
    engine::Listeners<const std::string&, DLCFile::FSMState, ManifestType> OnDLCFileStateChange;
    engine::Listeners<> OnInitialised;
    // Listeners add the tasks that the service awaits before it goes on.
    engine::Listeners<std::vector<engine::Task<>>&> OnContentManifestUpdated, OnEventManifestUpdated;

    virtual engine::Task<> Initialise(ManifestProviderStartupPolicy startupManifestPolicy,
                                      ManifestProviderReloadPolicy reloadManifestPolicy, DLCPlatform platform, DLCLanguage language,
                                      DLCQualityLevel dlcQualityLevel, std::string gameContentVersion) = 0;
    virtual bool Initialised() const = 0;
    virtual std::string GameContentVersion() const = 0;
    virtual void SetGameContentVersion(std::string version) = 0;
    virtual RemoteRefreshResult LastGameContentManifestRemoteRefreshResult() const = 0;

    virtual std::vector<std::string> GetAllDLCFileIds() const = 0;
    virtual std::vector<std::string> GetAllDLCFileIdsForState(DLCFile::FSMState state) const = 0;
    virtual DLCFile::FSMState GetDLCFileState(const std::string& id) const = 0;
    virtual std::string GetDLCFileInstallationPath(const std::string& id) const = 0;
    virtual DLCFile::ErrorType GetDLCFileError(const std::string& id) const = 0;
    virtual std::int64_t GetDLCFileDownloadSize(const std::string& id) const = 0;
    virtual float GetDLCFileDownloadPriority(const std::string& id) const = 0;
    virtual void SetDLCFileDownloadPriority(const std::string& id, float priority) = 0;
    // How much has come, from 0 to 1; none when the file is not being downloaded.
    virtual std::optional<float> TryGetDownloadProgressForFile(const std::string& id) const = 0;
    virtual void ResetDLCFileErrorState(const std::string& id) = 0;

    virtual void SetDownloadSlots(std::uint32_t count) = 0;
    virtual void SetInstallSlots(std::uint32_t count) = 0;
    virtual void SetMaxDownloadAttempts(std::uint32_t count) = 0;
    virtual void SetDownloadRequestTimeoutInSeconds(std::uint32_t seconds) = 0;
    virtual void SetGameContentMinSecondsRefresh(std::int64_t seconds) = 0;
    virtual void SetGameContentMaxSecondsRefresh(std::int64_t seconds) = 0;
};

}  // namespace dlc
