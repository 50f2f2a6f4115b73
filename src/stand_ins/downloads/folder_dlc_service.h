#pragma once

#include "engine/base/ordered.h"
#include "services/dlc/idlc_service.h"

namespace stand_ins {

// Serves files from folders of this device as if they were downloaded, for work on the game without a server: at a
// chosen speed, and failing a few times where it is told to.
class FolderDLCService : public engine::Living, public dlc::IDLCService {
public:
    struct Options {
        std::string sourceFolder;   // holds the archives, each called pack name_hash.zip
        std::string installFolder;  // the archives are unpacked into this folder
        // packs that lie unpacked inside the app; each folder is called by its pack's name
        std::vector<std::string> builtInFolders;
        double bytesPerSecond = 1e6;
        engine::OrderedMap<std::string, int> failures;  // how many times the download of a file fails, by the file's name
    };

    explicit FolderDLCService(Options options) : m_options(std::move(options)) {}

    // Called once a frame.
    void Update(float seconds);

    engine::Task<> Initialise(dlc::ManifestProviderStartupPolicy startupManifestPolicy,
                              dlc::ManifestProviderReloadPolicy reloadManifestPolicy, dlc::DLCPlatform platform, dlc::DLCLanguage language,
                              dlc::DLCQualityLevel dlcQualityLevel, std::string gameContentVersion) override;
    bool Initialised() const override { return m_isInitialised; }
    std::string GameContentVersion() const override { return m_gameContentVersion; }
    void SetGameContentVersion(std::string version) override { m_gameContentVersion = std::move(version); }
    dlc::RemoteRefreshResult LastGameContentManifestRemoteRefreshResult() const override { return {}; }

    std::vector<std::string> GetAllDLCFileIds() const override;
    std::vector<std::string> GetAllDLCFileIdsForState(dlc::DLCFile::FSMState state) const override;
    dlc::DLCFile::FSMState GetDLCFileState(const std::string& id) const override { return Find(id).state; }
    std::string GetDLCFileInstallationPath(const std::string& id) const override { return Find(id).installationPath; }
    dlc::DLCFile::ErrorType GetDLCFileError(const std::string& id) const override { return Find(id).error; }
    std::int64_t GetDLCFileDownloadSize(const std::string& id) const override { return Find(id).size; }
    float GetDLCFileDownloadPriority(const std::string& id) const override { return Find(id).priority; }
    void SetDLCFileDownloadPriority(const std::string& id, float priority) override;
    std::optional<float> TryGetDownloadProgressForFile(const std::string& id) const override;
    void ResetDLCFileErrorState(const std::string& id) override;

    void SetDownloadSlots(std::uint32_t count) override { m_downloadSlots = std::clamp(count, 1u, 10u); }
    void SetInstallSlots(std::uint32_t) override {}
    void SetMaxDownloadAttempts(std::uint32_t count) override { m_maxDownloadAttempts = std::clamp(count, 1u, 10u); }
    void SetDownloadRequestTimeoutInSeconds(std::uint32_t) override {}
    void SetGameContentMinSecondsRefresh(std::int64_t) override {}
    void SetGameContentMaxSecondsRefresh(std::int64_t) override {}

private:
    struct File {
        dlc::DLCFile::FSMState state = dlc::DLCFile::FSMState::None;
        dlc::DLCFile::ErrorType error = dlc::DLCFile::ErrorType::None;
        std::string installationPath;
        std::int64_t size = 0;
        float priority = 0;
        double received = 0;  // bytes
        std::uint32_t failedAttempts = 0;
    };

    void ListFiles();
    const File& Find(const std::string& id) const;
    void SetState(const std::string& id, dlc::DLCFile::FSMState state, dlc::DLCFile::ErrorType error = dlc::DLCFile::ErrorType::None);
    void Progress(const std::string& id, double seconds);
    void EndDownload(const std::string& id);
    void Install(const std::string& id);
    void StartMostUrgent();

    Options m_options;
    engine::OrderedMap<std::string, File> m_files;  // by the file's id, which for an archive is its path
    bool m_isInitialised = false;
    std::string m_gameContentVersion;
    std::uint32_t m_downloadSlots = 3;
    std::uint32_t m_maxDownloadAttempts = 3;
};

}  // namespace stand_ins
