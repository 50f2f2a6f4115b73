/*
 * Plays the part of a download service with archives from a local folder. Initialise lists the
 * files, and Update then moves each through its states: ReadyToDownload, Downloading,
 * ReadyToInstall, Installing, Installed, or CriticalError. Changes of state after the listing go
 * through SetState, which also tells the listeners. Nothing downloads until a file is given a
 * priority above 0.
 */
#include "stand_ins/downloads/folder_dlc_service.h"

#include <filesystem>

#include "kit/content/packs/zip_utils.h"

namespace stand_ins {

namespace fs = std::filesystem;
using State = dlc::DLCFile::FSMState;

engine::Task<> FolderDLCService::Initialise(dlc::ManifestProviderStartupPolicy, dlc::ManifestProviderReloadPolicy, dlc::DLCPlatform,
                                            dlc::DLCLanguage, dlc::DLCQualityLevel, std::string gameContentVersion) {
    m_gameContentVersion = std::move(gameContentVersion);
    ListFiles();
    std::vector<engine::Task<>> awaited;
    OnContentManifestUpdated(awaited);
    // Listeners of OnContentManifestUpdated may have added tasks; Initialised() turns true only
    // after all of them have ended.
    for (const engine::Task<>& task : awaited) co_await task;
    m_isInitialised = true;
    OnInitialised();
}

void FolderDLCService::ListFiles() {
    for (const std::string& folder : m_options.builtInFolders) {
        // The last part of the path makes the id: "packs/Race" becomes "Race_builtin". The path
        // must not end in a slash, since its filename would then be empty.
        m_files.Set(fs::path(folder).filename().string() + "_builtin", {.state = State::Installed, .installationPath = folder});
    }
    if (!fs::is_directory(m_options.sourceFolder)) return;
    std::vector<fs::directory_entry> archives;
    for (const fs::directory_entry& entry : fs::directory_iterator(m_options.sourceFolder)) {
        if (entry.path().extension() == ".zip") archives.push_back(entry);
    }
    // A directory is iterated in no defined order; sorting adds the files in the same order on
    // every run.
    std::sort(archives.begin(), archives.end());
    for (const fs::directory_entry& archive : archives) {
        const fs::path installed = fs::path(m_options.installFolder) / archive.path().stem();
        // The folder's existence alone decides: "Race_1a.zip" counts as installed when the install
        // folder holds "Race_1a".
        m_files.Set(archive.path().string(), {.state = fs::is_directory(installed) ? State::Installed : State::ReadyToDownload,
                                              .installationPath = installed,
                                              .size = static_cast<std::int64_t>(archive.file_size())});
    }
}

const FolderDLCService::File& FolderDLCService::Find(const std::string& id) const {
    // An unknown id reads as a default file with state None and priority 0. StartMostUrgent relies
    // on this too.
    static const File s_unknown;
    const File* const file = m_files.Find(id);
    return file ? *file : s_unknown;
}

std::vector<std::string> FolderDLCService::GetAllDLCFileIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, file] : m_files) ids.push_back(id);
    return ids;
}

std::vector<std::string> FolderDLCService::GetAllDLCFileIdsForState(State state) const {
    std::vector<std::string> ids;
    for (const auto& [id, file] : m_files) {
        if (file.state == state) ids.push_back(id);
    }
    return ids;
}

void FolderDLCService::SetDLCFileDownloadPriority(const std::string& id, float priority) {
    // Every negative priority becomes -1 and anything above 1 becomes 1, so -0.3 gives -1 and 2.5
    // gives 1.
    if (File* const file = m_files.Find(id)) file->priority = priority < 0 ? -1 : std::min(priority, 1.f);
}

std::optional<float> FolderDLCService::TryGetDownloadProgressForFile(const std::string& id) const {
    const File& file = Find(id);
    if (file.state != State::Downloading) return std::nullopt;
    return static_cast<float>(file.received / static_cast<double>(std::max<std::int64_t>(file.size, 1)));
}

void FolderDLCService::ResetDLCFileErrorState(const std::string& id) {
    File* const file = m_files.Find(id);
    if (!file || file->state != State::CriticalError) return;
    file->failedAttempts = 0;
    file->priority = 0;
    // The next Update turns this into ReadyToDownload, but with priority 0 the file waits until a
    // new priority is set.
    SetState(id, State::Initialise);
}

void FolderDLCService::SetState(const std::string& id, State state, dlc::DLCFile::ErrorType error) {
    File& file = m_files.At(id);
    file.state = state;
    file.error = error;
    OnDLCFileStateChange(id, state, dlc::ManifestType::GameContent);
}

void FolderDLCService::Update(float seconds) {
    // Finished downloads free their slots before StartMostUrgent looks for one, so a slot can be
    // filled again in the same frame.
    for (const std::string& id : GetAllDLCFileIds()) Progress(id, seconds);
    StartMostUrgent();
}

void FolderDLCService::Progress(const std::string& id, double seconds) {
    File& file = m_files.At(id);
    switch (file.state) {
        case State::Initialise: return SetState(id, State::ReadyToDownload);
        case State::Downloading:
            // Each file gets the full speed, however many are loading: at 1,000,000 bytes per
            // second, a frame of 0.02 seconds adds 20,000 bytes to each.
            file.received = std::min(file.received + seconds * m_options.bytesPerSecond, static_cast<double>(file.size));
            if (file.received >= static_cast<double>(file.size)) EndDownload(id);
            return;
        case State::ReadyToInstall: return Install(id);
        default: return;
    }
}

void FolderDLCService::EndDownload(const std::string& id) {
    File& file = m_files.At(id);
    int* const failures = m_options.failures.Find(fs::path(id).filename().string());
    if (!failures || *failures == 0) return SetState(id, State::ReadyToInstall);
    --*failures;
    // With 3 attempts allowed, 2 planned failures let the third download succeed, while 3 end in
    // CriticalError.
    if (++file.failedAttempts < m_maxDownloadAttempts) return SetState(id, State::ReadyToDownload);
    SetState(id, State::CriticalError, dlc::DLCFile::ErrorType::DownloadFailure);
}

void FolderDLCService::Install(const std::string& id) {
    SetState(id, State::Installing);
    // Unpacking happens within this call, so the frame lasts until it is done. An error thrown by
    // it ends as InstallationFailure.
    const bool isInstalled = engine::Guarded(id, [&] { content::ZipUtils::Unpack(id, Find(id).installationPath); });
    if (isInstalled) return SetState(id, State::Installed);
    SetState(id, State::CriticalError, dlc::DLCFile::ErrorType::InstallationFailure);
}

void FolderDLCService::StartMostUrgent() {
    if (GetAllDLCFileIdsForState(State::Downloading).size() >= m_downloadSlots) return;
    std::string next;
    for (const std::string& id : GetAllDLCFileIdsForState(State::ReadyToDownload)) {
        // At first next is empty and Find gives priority 0, so only files above 0 qualify. Among
        // equals the first one listed wins.
        if (Find(id).priority > Find(next).priority) next = id;
    }
    if (next.empty()) return;
    m_files.At(next).received = 0;
    SetState(next, State::Downloading);
}

}  // namespace stand_ins
