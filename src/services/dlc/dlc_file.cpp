/*
 * Runs one file through its states, from the first look at the device to download, install and
 * removal. Changes of state go through NextState, which tells the listener and then starts the
 * work of the new state; that work ends by calling NextState again. ReadyToDownload, Downloading
 * and ReadyToInstall have no work of their own and wait for a call from outside, such as
 * OnDownloadStarted. Slow file work runs on a worker through DLCEnvironment::Run. Uninstall and
 * purge requests are kept as flags when the present state can't act on them at once.
 */
#include "services/dlc/dlc_file.h"

#include <filesystem>
#include <fstream>

#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "services/dlc/dlc_environment.h"
#include "services/dlc/dlc_file_downloader.h"

namespace dlc {

using engine::EnumName;
using engine::Task;
using foundation::IFileSystem;

DLCFile::DLCFile(Description description, const DLCEnvironment& environment)
    : m_environment(environment), m_description(std::move(description)) {
    // Checksums are compared letter by letter with ones in small letters, so "AB12" from a
    // manifest has to become "ab12".
    m_description.checksum = engine::ToLower(m_description.checksum);
}

bool DLCFile::IsValid() const {
    return !Id().empty() && !DestinationFilePath().empty() && !(m_description.useChecksum && m_description.checksum.empty());
}

// Brings the value into range: 0.5 stays, 3 becomes 1, and -0.2 becomes -1.
void DLCFile::SetDownloadPriority(float priority) { m_downloadPriority = priority >= 0 ? std::min(priority, 1.f) : -1; }

void DLCFile::NextState(FSMState next, ErrorType error) {
    // Going to the present state does nothing: the listener isn't told, and the state's work
    // doesn't start a second time.
    if (next == m_state) return;
    m_state = next;
    m_error = next == FSMState::CriticalError ? error : ErrorType::None;
    // A fresh start forgets the priority and any removal request.
    if (next == FSMState::Initialise) {
        m_downloadPriority = 0;
        m_uninstallRequested = m_purgeRequested = false;
    }
    // Begins before the listener is told, so that a listener that resets the file at once finds
    // the task here. EnterInitialise waits for it; otherwise the deletion could still remove a
    // file that the new round has just put in place.
    if (next == FSMState::CriticalError) m_errorCleanUp = DeleteAllFiles();

    // If this is change 5 and the listener causes change 6, the inner call has already started the
    // work of its state. Back here 5 no longer equals 6, so the work for 5 is left out.
    const std::uint32_t transition = ++m_transitions;
    engine::Guarded("OnDLCFileStateChange", [&] { m_description.onStateChange(Id(), next); });
    if (transition != m_transitions) return;  // a listener has changed the state again, so this change is out of date
    if (next == FSMState::Initialise) EnterInitialise();
    if (next == FSMState::Installing) EnterInstalling();
    if (next == FSMState::Uninstalling) EnterUninstalling();
    // Acts on a request that came while the file was being checked or installed, when it could
    // only be noted.
    if (next == FSMState::Installed && m_uninstallRequested) NextState(FSMState::Uninstalling);
}

Task<> DLCFile::EnterInitialise() {
    if (const auto cleanUp = std::exchange(m_errorCleanUp, std::nullopt)) co_await *cleanUp;
    // The outcome if the look below throws.
    Next next{FSMState::CriticalError, ErrorType::VerificationFailure};
    try {
        next = co_await OnEnterInitialiseStateAsync();
    } catch (const std::exception& error) {
        DLCLog().ErrorFormat("[DLCService] The file '{}' can't be looked at: {}", DestinationFilePath(), error.what());
    }
    // A file that isn't on the device and is to be removed can go at once.
    if (next.state == FSMState::ReadyToDownload && m_purgeRequested) next.state = FSMState::ReadyToPurge;
    // The file is already off the device, so the request is met. If the flag stayed, the file
    // would be removed right after its next install.
    if (next.state == FSMState::ReadyToDownload) m_uninstallRequested = false;
    NextState(next.state, next.error);
}

// A sound file counts as installed. A damaged one is a critical error, which also deletes it, so
// that after ResetErrorState the next look finds it missing. Only a missing file is sought among
// the shipped ones, and downloaded if it isn't there.
Task<DLCFile::Next> DLCFile::OnEnterInitialiseStateAsync() {
    const ErrorType error = co_await VerifyDestinationFileAsync();
    if (error == ErrorType::None) co_return {FSMState::Installed};
    if (error != ErrorType::MissingFiles) co_return {FSMState::CriticalError, error};
    co_return {co_await TryToCopyFromResourcesAsync() ? FSMState::Installed : FSMState::ReadyToDownload};
}

Task<DLCFile::ErrorType> DLCFile::VerifyDestinationFileAsync() {
    const IFileSystem& fileSystem = m_environment.fileSystem;
    if (!fileSystem.FileExists(fileSystem.ConvertToRelativePath(DestinationFilePath()))) co_return ErrorType::MissingFiles;
    // After a power failure during a download, the file may exist but be empty.
    if (!m_description.useChecksum) co_return std::filesystem::is_empty(DestinationFilePath()) ? ErrorType::MissingFiles : ErrorType::None;
    // Hashing reads the file's whole content, so it is done on a worker, with a copy of the path.
    const std::string checksum =
        co_await m_environment.Run([path = DestinationFilePath()](IFileSystem& files) { return CalculateFileChecksum(files, path); });
    // A checksum that couldn't be calculated is empty. It differs from the one that IsValid
    // demands, and so counts as a failed check.
    co_return checksum == m_description.checksum ? ErrorType::None : ErrorType::VerificationFailure;
}

std::string DLCFile::CalculateFileChecksum(const IFileSystem& fileSystem, const std::string& filePath) {
    try {
        const std::string path = fileSystem.ConvertToRelativePath(filePath);
        if (fileSystem.FileExists(path)) return fileSystem.CalculateFileChecksum(path);
        DLCLog().ErrorFormat("[DLCService] The file '{}' doesn't exist", filePath);
    } catch (const std::exception& error) {
        DLCLog().ErrorFormat("[DLCService] CalculateChecksum: problems while calculating the checksum: '{}'", error.what());
    }
    return {};
}

// Copies the file from those that the app ships with. The copy is written beside its place and then moved there, as a file in that
// place counts as installed.
Task<bool> DLCFile::TryToCopyFromResourcesAsync() const {
    namespace fs = std::filesystem;
    const fs::path folder = fs::path(m_environment.resourcesFolder) / m_description.builtInResourcesFolder;
    // With an error code, a folder that can't be opened gives a loop without rounds instead of an
    // exception.
    std::error_code noFolder;
    for (const fs::directory_entry& copy : fs::directory_iterator(folder, noFolder)) {
        // Compares names without their last extension, so a shipped "map.bytes" serves for a
        // destination "map.zip". The first match is taken.
        if (!copy.is_regular_file() || copy.path().stem() != fs::path(DestinationFilePath()).stem()) continue;
        return m_environment.Run([from = copy.path(), beside = TemporaryFilePath(), to = DestinationFilePath()](IFileSystem& files) {
            std::ifstream stream(from, std::ios::binary);
            if (!stream) return false;
            // The temporary file lies in the same folder as the final one, so the folder must
            // exist before the copy.
            files.CreateDirectory(files.ConvertToRelativePath(foundation::FileSystem::GetDirectoryName(to)));
            files.CopyStreamToPath(stream, beside);
            files.MoveFileAndOverwrite(files.ConvertToRelativePath(beside), files.ConvertToRelativePath(to));
            return true;
        });
    }
    return engine::CompletedTask(false);
}

bool DLCFile::IsIn(FSMState expected, std::string_view call, std::string_view otherwise) const {
    if (m_state == expected) return true;
    DLCLog().ErrorFormat("[DLCService] DLCFile::{}: The file '{}' is {}. Current state {}", call, Id(), otherwise, EnumName(m_state));
    return false;
}

void DLCFile::OnDownloadStarted(engine::Maybe<WebRequestWithDownloadTimeout> request) {
    if (!IsIn(FSMState::ReadyToDownload, "OnDownloadStarted", "not ready for download")) return;
    // Kept before the state changes, so that a listener that asks for an uninstall during the
    // change can already abort the request.
    m_webDownloadRequest = request;
    NextState(FSMState::Downloading);
}

// The request is let go first, as it is kept only during the download. An abort that comes too
// late still ends in Success; the file then goes on to its install, and NextState removes it
// afterwards.
void DLCFile::OnDownloadCompleted(DownloadResult result) {
    if (!IsIn(FSMState::Downloading, "OnDownloadCompleted", "not downloading")) return;
    m_webDownloadRequest = nullptr;
    switch (result) {
        case DownloadResult::Success: return NextState(FSMState::ReadyToInstall);
        case DownloadResult::FailureToRetry: return NextState(FSMState::ReadyToDownload);
        case DownloadResult::CriticalFailure: return NextState(FSMState::CriticalError, ErrorType::DownloadFailure);
        case DownloadResult::Cancelled: return NextState(StateAfterRemoval());
    }
}

void DLCFile::OnInstallStarted(engine::Callback<const std::string&> onCompleted) {
    if (!IsIn(FSMState::ReadyToInstall, "OnInstallStarted", "not ready for install")) return;
    // Must be set before NextState, which starts the install within the same call.
    m_onInstallationCompleted = onCompleted;
    NextState(FSMState::Installing);
}

Task<> DLCFile::EnterInstalling() {
    Next next{FSMState::CriticalError, ErrorType::InstallationFailure};
    try {
        // Checks what the download has left at the destination before anything is done with it.
        if (const ErrorType error = co_await VerifyDestinationFileAsync(); error != ErrorType::None) {
            DLCLog().ErrorFormat("[DLCService] Integrity check of the file '{}' failed, error: '{}'", DestinationFilePath(),
                                 EnumName(error));
            next.error = error;
        } else {
            next = co_await OnEnterInstallStateAsync();
        }
    } catch (const std::exception& error) {
        DLCLog().ErrorFormat("[DLCService] The file '{}' can't be installed: {}", DestinationFilePath(), error.what());
    }
    // Taken out of the member before it is called, so a later install can't call it again.
    std::exchange(m_onInstallationCompleted, {})(Id());
    NextState(next.state, next.error);
}

// A plain file is ready for use where it lies. A derived class can override this to do more.
Task<DLCFile::Next> DLCFile::OnEnterInstallStateAsync() { co_return {FSMState::Installed}; }

void DLCFile::RequestUninstallAction(bool purge) {
    m_purgeRequested = purge;
    // In ReadyToDownload there is nothing to take off the device, so only a purge has an effect
    // there.
    m_uninstallRequested = m_state != FSMState::ReadyToDownload;
    if (m_state == FSMState::ReadyToDownload && purge) return NextState(FSMState::ReadyToPurge);
    if (m_state == FSMState::ReadyToInstall || m_state == FSMState::Installed) return NextState(FSMState::Uninstalling);
    // There is a request only while downloading. In Initialise or Installing the flags alone are
    // set, and are looked at when that work ends.
    if (m_webDownloadRequest) m_webDownloadRequest->TryAbortRequest();
}

Task<> DLCFile::EnterUninstalling() {
    co_await DeleteAllFiles();
    // The purge flag is read after the deletion, so a purge asked for in the meantime still
    // counts.
    NextState(StateAfterRemoval());
}

void DLCFile::ResetErrorState() {
    if (m_state == FSMState::CriticalError) NextState(FSMState::Initialise);
}

Task<> DLCFile::DeleteAllFiles() { return Delete(DestinationFilePath()); }

// Takes the path by value, as the work may outlive the caller. A path that doesn't exist is no
// error. Exceptions are caught inside the work, because EnterUninstalling awaits it without a
// handler and would otherwise never reach its next state.
Task<> DLCFile::Delete(std::string path) const {
    return m_environment.Run([path](IFileSystem& files) {
        try {
            const std::string relative = files.ConvertToRelativePath(path);
            if (files.DirectoryExists(relative)) files.DeleteDirectory(relative);
            if (files.FileExists(relative)) files.DeleteFile(relative);
        } catch (const std::exception& error) {
            DLCLog().ErrorFormat("[DLCService] Encountered problems deleting the installed files in '{}' - Error: {}", path, error.what());
        }
    });
}

}  // namespace dlc
