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

    // Makes a file; none for an entry that makes no valid one.
    std::shared_ptr<DLCFile> CreateDLCFile(const IDLCFileManifestInterface& entry, const std::string& destinationFilePath) const;

    // Where a file is kept: in the folder, whatever the address says. Its name is the address's last segment where that is harmless, else
    // the address's MD5.
    static std::string GetDestinationFilepath(const std::string& dlcFilesDirectory, const std::string& sourceURL, DLCFile::Type type);
    // A place under the address's MD5, which no other file has.
    static std::string GetUniqueFilepath(const std::string& dlcFilesDirectory, const std::string& sourceURL, DLCFile::Type type);
};

}  // namespace dlc
