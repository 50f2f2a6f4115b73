#pragma once

#include <vector>

#include "services/dlc/dlc_file.h"

namespace engine {
class Fields;
}

namespace dlc {

// The list of a package's unpacked files, in their folder. It is written last, so it alone tells that the package is installed.
class DLCFileZipManifest {
public:
    static constexpr const char* k_fileName = "zip_manifest.data";
    static constexpr const char* k_dummyChecksum = "dummy-checksum";

    struct FileDataModel {
        std::string filePath;
        std::string sha512Checksum;  // despite its name it holds the MD5

        void Describe(engine::Fields& f);
    };
    struct DataModel {
        std::vector<FileDataModel> files;

        void Describe(engine::Fields& f);
    };

    DLCFileZipManifest(std::string installFolderPath, bool useChecksum)
        : m_installFolderPath(std::move(installFolderPath)), m_useChecksum(useChecksum) {}

    // Reads the list. One that can't be read is logged and deleted.
    void TryLoadManifest(foundation::IFileSystem& fileSystem);
    bool Populated(const foundation::IFileSystem& fileSystem) const;
    DLCFile::ErrorType CheckIntegrity(const foundation::IFileSystem& fileSystem) const;
    // Lists what lies in the folder, and saves that.
    void Populate(foundation::IFileSystem& fileSystem);

private:
    std::string RelativePath(const foundation::IFileSystem& fileSystem, const std::string& file = k_fileName) const;

    std::string m_installFolderPath;
    bool m_useChecksum;
    DataModel m_data;
};

// A package: its archive is unpacked into a folder of the same name beside it, and then deleted.
class DLCFileZip : public DLCFile {
public:
    DLCFileZip(const Description& description, const DLCEnvironment& environment);

    static std::string GetInstallPath(const std::string& zipFilePath);
    const std::string& InstallationFilePath() const override { return m_installPath; }

private:
    engine::Task<Next> OnEnterInitialiseStateAsync() override;
    engine::Task<Next> OnEnterInstallStateAsync() override;
    engine::Task<> DeleteAllFiles() override;
    engine::Task<> DeleteInstalledFiles() const { return Delete(m_installPath); }
    engine::Task<bool> ExtractZipAsync();
    engine::Task<> PopulateAsync();
    engine::Task<ErrorType> CheckIntegrityAsync() const;

    const std::string m_installPath;
    DLCFileZipManifest m_zipManifest;
};

}  // namespace dlc
