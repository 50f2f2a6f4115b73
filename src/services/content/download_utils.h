#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "services/dlc/dlc_enums.h"
#include "services/dlc/dlc_file.h"

namespace dlc {
class GameContentManifestSettingsModel;
}

namespace content {

struct PostBuildInfo;

// How far a pack is on its way to the device.
enum class ContentDownloadState {
    None = -1,
    Initialise,
    ReadyToDownload,
    Queued,
    Downloading,
    ReadyToInstall,
    Installing,
    Installed,
    CriticalError
};
enum class ContentDownloadErrorType { None = -1, MissingFiles, VerificationFailure, DownloadFailure, InstallationFailure };
enum class ContentDownloadResult { None, Success, Retry, Failure };
enum class ContentPriorityState { Unprioritized, BelowDownloadThreshold, AboveDownloadThreshold };

// Translates between packs and the files of the download service.
struct DownloadUtils {
    struct FileNameParts {
        std::string packName, hash;
    };
    // "V1_ALL_ANY_UNI_CORE_7F3A.zip" is the pack V1_ALL_ANY_UNI_CORE with the hash 7F3A.
    static std::optional<FileNameParts> GetPartsFromDLCFileName(std::string_view fileName, bool logErrors);

    static ContentDownloadState GetContentDownloadStateForDLCFileFSMState(dlc::DLCFile::FSMState state);
    static ContentDownloadErrorType GetContentDownloadErrorTypeForDLCFileErrorType(dlc::DLCFile::ErrorType error);
    static ContentDownloadResult GetContentDownloadResultForDLCFileDownloadResult(dlc::DLCFile::DownloadResult result);

    // Turn the name of a language, platform or quality, as the client's permutation set has it, into the download service's flag;
    // None for an unknown name.
    static dlc::DLCLanguage LanguagePermutationsToDLCLanguageFlags(std::string_view permutation);
    static dlc::DLCPlatform PlatformPermutationsToDLCPlatformFlags(std::string_view permutation);
    static dlc::DLCQualityLevel QualityPermutationsToDLCQualityFlags(std::string_view permutation);

    // The version of the game's content: the build decides, or the remote settings when the build leaves it to them.
    static std::string GetGameContentManifestVersion(const PostBuildInfo& postBuildInfo,
                                                     const dlc::GameContentManifestSettingsModel& gameContentManifestSettings);
};

}  // namespace content
