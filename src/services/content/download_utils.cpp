/*
 * Converts names, states and results of the download service into those of the content system, and
 * permutation names into the service's flags. The functions are static and keep no state; what has
 * no counterpart becomes None or an empty result. The manifest version is picked from the build
 * and the remote settings.
 */
#include "services/content/download_utils.h"

#include "kit/content/build_info_provider.h"
#include "kit/foundation/files/file_system.h"
#include "kit/foundation/log_utils.h"
#include "services/dlc/settings_models.h"

namespace content {

using dlc::DLCFile;
using dlc::DLCLanguage;
using dlc::DLCPlatform;
using dlc::DLCQualityLevel;

namespace {

// Keys are compared exactly, so spelling and case must match the permutation names. UNI is no
// single language and maps to All; ALL and ANY do the same for the platforms and qualities below.
constexpr std::pair<std::string_view, DLCLanguage> k_languages[] = {{"EN", DLCLanguage::English},
                                                                    {"FR", DLCLanguage::French},
                                                                    {"IT", DLCLanguage::Italian},
                                                                    {"DE", DLCLanguage::German},
                                                                    {"ES", DLCLanguage::Spanish},
                                                                    {"ES419", DLCLanguage::SpanishLatinAmerican},
                                                                    {"PTBR", DLCLanguage::PortugueseBrazilian},
                                                                    {"RU", DLCLanguage::Russian},
                                                                    {"KO", DLCLanguage::Korean},
                                                                    {"JA", DLCLanguage::Japanese},
                                                                    {"ZHHANS", DLCLanguage::ChineseSimplified},
                                                                    {"ZHHANT", DLCLanguage::ChineseTraditional},
                                                                    {"UNI", DLCLanguage::All}};
constexpr std::pair<std::string_view, DLCPlatform> k_platforms[] = {{"IOS", DLCPlatform::IOS},         {"ANDROID", DLCPlatform::Android},
                                                                    {"WINDOWS", DLCPlatform::Windows}, {"OSX", DLCPlatform::MacOSX},
                                                                    {"WEBGL", DLCPlatform::WebGL},     {"ALL", DLCPlatform::All}};
constexpr std::pair<std::string_view, DLCQualityLevel> k_qualities[] = {
    {"LO", DLCQualityLevel::Low}, {"ME", DLCQualityLevel::Medium}, {"HI", DLCQualityLevel::High}, {"ANY", DLCQualityLevel::All}};

// Compares whole names, so ES419 is not taken for ES. The table is passed by reference to keep its
// length, which the compiler deduces as Count; a name without an entry ends in None.
template <class Flags, std::size_t Count>
Flags FlagsOf(std::string_view name, const std::pair<std::string_view, Flags> (&table)[Count]) {
    for (const auto& [known, flags] : table) {
        if (known == name) return flags;
    }
    return Flags::None;
}

}  // namespace

std::optional<DownloadUtils::FileNameParts> DownloadUtils::GetPartsFromDLCFileName(std::string_view fileName, bool logErrors) {
    const std::string name = foundation::FileSystem::GetFileNameWithoutExtension(fileName);
    // The pack name contains underscores itself, so only the last one separates the hash. In
    // V1_ALL_ANY_UNI_CORE_7F3A it is at index 19, which leaves 19 characters for the pack and
    // starts the hash at 20.
    const std::size_t spacer = name.rfind('_');
    // Both parts must have at least one character: _7F3A and CORE_ are refused, as is a name
    // without an underscore.
    if (spacer != name.npos && spacer > 0 && spacer + 1 < name.size())
        return FileNameParts{name.substr(0, spacer), name.substr(spacer + 1)};
    if (logErrors) foundation::LogUtils::WarningLog(fmt::format("can't break filename {} into pack and hash", name));
    return std::nullopt;
}

// Queued is never returned, as no case maps to it. States not listed become None, which the slot
// manager doesn't treat as waiting.
ContentDownloadState DownloadUtils::GetContentDownloadStateForDLCFileFSMState(DLCFile::FSMState state) {
    switch (state) {
        case DLCFile::FSMState::Initialise: return ContentDownloadState::Initialise;
        case DLCFile::FSMState::ReadyToDownload: return ContentDownloadState::ReadyToDownload;
        case DLCFile::FSMState::Downloading: return ContentDownloadState::Downloading;
        case DLCFile::FSMState::ReadyToInstall: return ContentDownloadState::ReadyToInstall;
        case DLCFile::FSMState::Installing: return ContentDownloadState::Installing;
        case DLCFile::FSMState::Installed: return ContentDownloadState::Installed;
        case DLCFile::FSMState::CriticalError: return ContentDownloadState::CriticalError;
        default: return ContentDownloadState::None;
    }
}

// A new error type needs a case here, or it is reported as None.
ContentDownloadErrorType DownloadUtils::GetContentDownloadErrorTypeForDLCFileErrorType(DLCFile::ErrorType error) {
    switch (error) {
        case DLCFile::ErrorType::MissingFiles: return ContentDownloadErrorType::MissingFiles;
        case DLCFile::ErrorType::VerificationFailure: return ContentDownloadErrorType::VerificationFailure;
        case DLCFile::ErrorType::DownloadFailure: return ContentDownloadErrorType::DownloadFailure;
        case DLCFile::ErrorType::InstallationFailure: return ContentDownloadErrorType::InstallationFailure;
        default: return ContentDownloadErrorType::None;
    }
}

// None is 0 in ContentDownloadResult but -1 in ContentDownloadState and ContentDownloadErrorType,
// so a value must be mapped by name and not by a cast.
ContentDownloadResult DownloadUtils::GetContentDownloadResultForDLCFileDownloadResult(DLCFile::DownloadResult result) {
    switch (result) {
        case DLCFile::DownloadResult::Success: return ContentDownloadResult::Success;
        case DLCFile::DownloadResult::FailureToRetry: return ContentDownloadResult::Retry;
        case DLCFile::DownloadResult::CriticalFailure: return ContentDownloadResult::Failure;
        default: return ContentDownloadResult::None;
    }
}

DLCLanguage DownloadUtils::LanguagePermutationsToDLCLanguageFlags(std::string_view permutation) {
    return FlagsOf(permutation, k_languages);
}
DLCPlatform DownloadUtils::PlatformPermutationsToDLCPlatformFlags(std::string_view permutation) {
    return FlagsOf(permutation, k_platforms);
}
DLCQualityLevel DownloadUtils::QualityPermutationsToDLCQualityFlags(std::string_view permutation) {
    return FlagsOf(permutation, k_qualities);
}

// With the manifest name A in the build and the version B in the settings the result is A, or B
// when UseAsFallbackSetting is set. If the settings then have no version, A is used after all.
std::string DownloadUtils::GetGameContentManifestVersion(const PostBuildInfo& postBuildInfo,
                                                         const dlc::GameContentManifestSettingsModel& gameContentManifestSettings) {
    std::string version;
    if (!postBuildInfo.UseAsFallbackSetting) version = postBuildInfo.ManifestName;
    if (version.empty()) version = gameContentManifestSettings.ManifestVersion;
    // Only matters when UseAsFallbackSetting is set; otherwise this name was tried first and is
    // known to be empty.
    if (version.empty()) version = postBuildInfo.ManifestName;
    // The warning doesn't stop the caller, who gets the empty string.
    if (version.empty()) foundation::LogUtils::WarningLog("Cannot determine a viable Game Content Manifest version to use...");
    return version;
}

}  // namespace content
