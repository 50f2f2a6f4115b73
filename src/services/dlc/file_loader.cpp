#include "services/dlc/file_loader.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include "engine/base/enum_names.h"
#include "kit/foundation/files/digest.h"
#include "services/dlc/dlc_environment.h"
#include "services/dlc/dlc_file_zip.h"
#include "services/dlc/manifests/content_manifests.h"

namespace dlc {

namespace {

constexpr std::size_t k_longestFileName = 240;  // bytes, with room for ".temp"

bool HasOnlyPlainCharacters(const std::string& name) {
    const auto size = static_cast<std::int32_t>(name.size());
    for (std::int32_t at = 0; at < size;) {
        UChar32 character;
        U8_NEXT(name.data(), at, size, character);
        if (character < 0 || !(u_isalnum(character) || character == '-' || character == '.' || character == '_')) return false;
    }
    return true;
}

// A package's folder has the name's stem, and is deleted before it is unpacked.
bool IsCleanFileName(const std::string& name, DLCFile::Type type) {
    const std::string stem = name.substr(0, name.rfind('.'));
    const auto manifests = ManifestFileNames();
    if (stem.find_first_not_of('.') == std::string::npos || manifests.Contains(name) || name.ends_with(".temp")) return false;
    if (type == DLCFile::Type::Zip && (stem == name || manifests.Contains(stem) || stem.ends_with(".temp"))) return false;
    return name.size() <= k_longestFileName && HasOnlyPlainCharacters(name);
}

}  // namespace

std::string FileLoader::GetDestinationFilepath(const std::string& dlcFilesDirectory, const std::string& sourceURL, DLCFile::Type type) {
    const std::string name = sourceURL.substr(sourceURL.find_last_of("/\\") + 1);
    if (!IsCleanFileName(name, type)) return GetUniqueFilepath(dlcFilesDirectory, sourceURL, type);
    return foundation::FileSystem::CombinePath(dlcFilesDirectory, name);
}

std::string FileLoader::GetUniqueFilepath(const std::string& dlcFilesDirectory, const std::string& sourceURL, DLCFile::Type type) {
    const std::string name = foundation::HexText(foundation::Md5::Of(sourceURL)) + (type == DLCFile::Type::Zip ? ".zip" : "");
    return foundation::FileSystem::CombinePath(dlcFilesDirectory, name);
}

std::shared_ptr<DLCFile> FileLoader::CreateDLCFile(const IDLCFileManifestInterface& entry, const std::string& destinationFilePath) const {
    const DLCFile::Type type = entry.GetDLCFileType();
    const DLCFile::Description description{.sourceURL = entry.GetSourceURL(),
                                           .fileName = entry.GetAssetId(),
                                           .destinationFilePath = destinationFilePath,
                                           .checksum = entry.GetChecksumKey(),
                                           .useChecksum = useChecksum,
                                           .downloadSize = entry.GetDownloadSize(),
                                           .builtInResourcesFolder = builtInDlcFilesDirectory,
                                           .onStateChange = onStateChange};
    std::shared_ptr<DLCFile> file;
    if (type == DLCFile::Type::Asset) file = std::make_shared<DLCFile>(description, environment);
    if (type == DLCFile::Type::Zip) file = std::make_shared<DLCFileZip>(description, environment);
    if (!file) DLCLog().ErrorFormat("[DLCService] Invalid DLCFile Type: {}!", engine::EnumName(type));
    return file && file->IsValid() ? file : nullptr;
}

}  // namespace dlc
