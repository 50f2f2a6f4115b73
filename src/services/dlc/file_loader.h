#pragma once

#include <memory>

#include "services/dlc/dlc_file.h"

namespace dlc {

class IDLCFileManifestInterface;

// Makes the files of one manifest's entries.
struct FileLoader {
    const DLCEnvironment& environment;
    std::string installBaseFolderPath;
    std::string builtInDlcFilesDirectory;
    bool useChecksum = false;
    engine::Callback<const std::string&, DLCFile::FSMState> onStateChange;

    // None for an entry that makes no valid file.
    std::shared_ptr<DLCFile> CreateDLCFile(const IDLCFileManifestInterface& entry, const std::string& destinationFilePath) const;

    // In the folder, whatever the address says: under the address's last segment where that is a harmless name, else
    // under the address's MD5.
    static std::string GetDestinationFilepath(const std::string& dlcFilesDirectory, const std::string& sourceURL, DLCFile::Type type);
    // The latter, which no other file has.
    static std::string GetUniqueFilepath(const std::string& dlcFilesDirectory, const std::string& sourceURL, DLCFile::Type type);
};

}  // namespace dlc
