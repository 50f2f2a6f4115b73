#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/base/task.h"

namespace foundation {
class IFileSystem;
}

namespace dlc {

struct DLCEnvironment;
class WebRequestWithDownloadTimeout;

// One downloadable file, named by its source address, on its way from a manifest's entry to the device and off it again.
class DLCFile : public engine::Living {
public:
    enum class Type { None = -1, Asset, Zip, Count };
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

    struct Description {
        std::string sourceURL;
        std::string fileName;
        std::string destinationFilePath;
        std::string checksum;
        bool useChecksum = false;
        std::int64_t downloadSize = 0;
        std::string builtInResourcesFolder;
        engine::Callback<const std::string&, FSMState> onStateChange;
    };

    DLCFile(Description description, const DLCEnvironment& environment);

    const std::string& Id() const { return m_description.sourceURL; }
    const std::string& SourceURL() const { return m_description.sourceURL; }
    // The file's name in its manifest.
    const std::string& FileName() const { return m_description.fileName; }
    const std::string& DestinationFilePath() const { return m_description.destinationFilePath; }
    // The path at which the file is written until it is complete.
    std::string TemporaryFilePath() const { return DestinationFilePath() + ".temp"; }
    virtual const std::string& InstallationFilePath() const { return DestinationFilePath(); }
    std::int64_t DownloadSize() const { return m_description.downloadSize; }
    bool IsValid() const;

    FSMState State() const { return m_state; }
    ErrorType Error() const { return m_error; }
    // How urgent the download is. The file is downloaded only above 0. Never more than 1; anything below 0 becomes -1.
    float DownloadPriority() const { return m_downloadPriority; }
    void SetDownloadPriority(float priority);

    void Initialise() { NextState(FSMState::Initialise); }
    void OnDownloadStarted(engine::Maybe<WebRequestWithDownloadTimeout> request);
    void OnDownloadCompleted(DownloadResult result);
    // The callback hears once of the install's end, however it went, before the state moves on.
    void OnInstallStarted(engine::Callback<const std::string&> onCompleted);

    // Takes the file off the device, to be downloaded again when somebody asks for it.
    void RequestUninstall() { RequestUninstallAction(false); }
    // Takes the file off the device and out of its catalog.
    void RequestPurge() { RequestUninstallAction(true); }
    bool UninstallRequested() const { return m_uninstallRequested; }
    bool PurgeRequested() const { return m_purgeRequested; }
    void ResetErrorState();

    // The file's MD5 in small letters; empty, and logged, when it can't be had.
    static std::string CalculateFileChecksum(const foundation::IFileSystem& fileSystem, const std::string& filePath);

protected:
    struct Next {
        FSMState state;
        ErrorType error = ErrorType::None;
    };

    virtual engine::Task<Next> OnEnterInitialiseStateAsync();
    virtual engine::Task<Next> OnEnterInstallStateAsync();
    // Deletes the file and all that belongs to it. What goes wrong is logged.
    virtual engine::Task<> DeleteAllFiles();

    // Copies the file from those that the app ships with; false when that isn't possible.
    engine::Task<bool> TryToCopyFromResourcesAsync() const;
    // Deletes a file, or a folder with all that is in it.
    engine::Task<> Delete(std::string path) const;

    const DLCEnvironment& m_environment;

private:
    void NextState(FSMState next, ErrorType error = ErrorType::None);
    engine::Task<> EnterInitialise();
    engine::Task<> EnterInstalling();
    engine::Task<> EnterUninstalling();
    engine::Task<ErrorType> VerifyDestinationFileAsync();
    void RequestUninstallAction(bool purge);
    bool IsIn(FSMState expected, std::string_view call, std::string_view otherwise) const;
    FSMState StateAfterRemoval() const { return m_purgeRequested ? FSMState::ReadyToPurge : FSMState::Initialise; }

    Description m_description;
    FSMState m_state = FSMState::None;
    ErrorType m_error = ErrorType::None;
    std::uint32_t m_transitions = 0;
    float m_downloadPriority = 0;
    bool m_uninstallRequested = false;
    bool m_purgeRequested = false;
    engine::Maybe<WebRequestWithDownloadTimeout> m_webDownloadRequest;  // while it is downloading
    engine::Callback<const std::string&> m_onInstallationCompleted;
    std::optional<engine::Task<>> m_errorCleanUp;
};

}  // namespace dlc
