#pragma once

namespace dlc {

// One downloadable file, named by its source address.
class DLCFile {
public:
    enum class FSMState {
        None = -1,
        Initialise,
        ReadyToDownload,
        Downloading,
        ReadyToInstall,
        Installing,
        Installed,
        Uninstalling,
        ReadyToPurge,
        CriticalError
    };
    enum class ErrorType { None = -1, MissingFiles, VerificationFailure, DownloadFailure, InstallationFailure };
    enum class DownloadResult { Success, FailureToRetry, CriticalFailure, Cancelled };
};

}  // namespace dlc
