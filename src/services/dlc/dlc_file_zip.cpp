/*
 * Keeps a package as an unpacked folder with a manifest of its files, which serves as the proof
 * that the installation was completed. Installing unpacks the archive, records the files in the
 * manifest and then deletes the archive. When the object is created the manifest is loaded, and on
 * initialising it decides whether the unpacked files are checked or the package has to be
 * installed or downloaded first.
 */
#include "services/dlc/dlc_file_zip.h"

#include "engine/data/fields.h"
#include "kit/content/packs/zip_utils.h"
#include "kit/foundation/json.h"
#include "services/dlc/dlc_environment.h"

namespace dlc {

using engine::Task;
using foundation::FileSystem;
using foundation::IFileSystem;

void DLCFileZipManifest::FileDataModel::Describe(engine::Fields& f) { f("filePath", filePath)("sha512Checksum", sha512Checksum); }
void DLCFileZipManifest::DataModel::Describe(engine::Fields& f) { f("files", files); }

std::string DLCFileZipManifest::RelativePath(const IFileSystem& fileSystem, const std::string& file) const {
    return fileSystem.ConvertToRelativePath(m_installFolderPath + "/" + file);
}

void DLCFileZipManifest::TryLoadManifest(IFileSystem& fileSystem) {
    m_data = {};
    const std::string path = RelativePath(fileSystem);
    if (!fileSystem.FileExists(path)) return;
    std::string text;
    engine::Guarded(path, [&] { text = fileSystem.LoadFile(path); });
    try {
        if (auto data = foundation::Json::DeserializeOrNone<DataModel>(text)) {
            m_data = std::move(*data);
            return;
        }
    } catch (const engine::DataError& error) {
        LogMalformed(error, text);
    }
    DLCLog().ErrorFormat(
        "[DLCService] Impossible to load the zip manifest '{}', the file is corrupted or it has been tempered, deleting it...", path);
    // With the file deleted and the list empty, Populated gives false, so the package is installed
    // again, from its archive if there is one.
    fileSystem.DeleteFile(path);
}

bool DLCFileZipManifest::Populated(const IFileSystem& fileSystem) const {
    // The file is looked for again, because the folder may have been deleted since the manifest
    // was loaded.
    return !m_data.files.empty() && fileSystem.FileExists(RelativePath(fileSystem));
}

DLCFile::ErrorType DLCFileZipManifest::CheckIntegrity(const IFileSystem& fileSystem) const {
    const auto report = [&](std::string_view problem, const std::string& file) {
        DLCLog().ErrorFormat("[DLCService] Integrity check of the zip manifest '{}' failed. {} '{}'", RelativePath(fileSystem), problem,
                             file);
    };
    for (const auto& [file, checksum] : m_data.files) {
        if (!fileSystem.FileExists(RelativePath(fileSystem, file))) {
            report("Missing file", file);
            return DLCFile::ErrorType::MissingFiles;
        }
        // The dummy checksum marks files recorded while checksums were off; for them presence is
        // enough, even if checksums are on now.
        if (m_useChecksum && checksum != k_dummyChecksum &&
            DLCFile::CalculateFileChecksum(fileSystem, m_installFolderPath + "/" + file) != checksum) {
            report("Failed checksum verification for file", file);
            return DLCFile::ErrorType::VerificationFailure;
        }
    }
    return DLCFile::ErrorType::None;
}

void DLCFileZipManifest::Populate(IFileSystem& fileSystem) {
    m_data = {};
    fileSystem.CreateDirectory(fileSystem.ConvertToRelativePath(m_installFolderPath));
    for (const std::string& file : fileSystem.GetAllFilesRecursively(m_installFolderPath)) {
        const std::string checksum = m_useChecksum ? DLCFile::CalculateFileChecksum(fileSystem, file) : k_dummyChecksum;
        // With the folder "dlc/pack", 8 characters long, "dlc/pack/maps/a.bin" loses its first 9
        // and becomes "maps/a.bin", to which RelativePath adds the folder again.
        m_data.files.push_back({file.substr(m_installFolderPath.size() + 1), checksum});
    }
    // Saved last, so an installation that is broken off before this point leaves no manifest
    // behind.
    fileSystem.SaveFile(RelativePath(fileSystem), foundation::Json::Serialize(m_data));
}

DLCFileZip::DLCFileZip(const Description& description, const DLCEnvironment& environment)
    : DLCFile(description, environment),
      m_installPath(GetInstallPath(DestinationFilePath())),
      m_zipManifest(m_installPath, description.useChecksum) {
    m_zipManifest.TryLoadManifest(environment.fileSystem);
}

// "dlc/pack.zip" gives "dlc/pack". The catalog uses the same rule to find out whether the folder
// is contested.
std::string DLCFileZip::GetInstallPath(const std::string& zipFilePath) {
    return FileSystem::CombinePath(FileSystem::GetDirectoryName(zipFilePath), FileSystem::GetFileNameWithoutExtension(zipFilePath));
}

Task<DLCFile::Next> DLCFileZip::OnEnterInitialiseStateAsync() {
    const IFileSystem& fileSystem = m_environment.fileSystem;
    const bool hasArchive = fileSystem.FileExists(fileSystem.ConvertToRelativePath(DestinationFilePath()));
    if (!m_zipManifest.Populated(fileSystem)) {
        // An archive without a manifest still has to be unpacked, perhaps for the second time
        // after an interruption. Without an archive the resources are tried, and the download
        // comes last.
        co_return {hasArchive || co_await TryToCopyFromResourcesAsync() ? FSMState::ReadyToInstall : FSMState::ReadyToDownload};
    }
    const ErrorType error = co_await CheckIntegrityAsync();
    if (error != ErrorType::None) co_return {FSMState::CriticalError, error};
    // The archive can be left over if an installation stopped right after the manifest was saved.
    // The base method is named outright, since the override would delete the unpacked files as
    // well.
    if (hasArchive) co_await DLCFile::DeleteAllFiles();
    co_return {FSMState::Installed};
}

Task<DLCFile::Next> DLCFileZip::OnEnterInstallStateAsync() {
    if (!co_await ExtractZipAsync()) co_return {FSMState::CriticalError, ErrorType::InstallationFailure};
    co_await PopulateAsync();
    // The archive goes last: if the steps before are interrupted, it is still there to start from
    // again.
    co_await DLCFile::DeleteAllFiles();
    co_return {FSMState::Installed};
}

Task<DLCFile::ErrorType> DLCFileZip::CheckIntegrityAsync() const {
    return m_environment.Run([list = m_zipManifest](IFileSystem& files) { return list.CheckIntegrity(files); });
}

Task<> DLCFileZip::PopulateAsync() {
    m_zipManifest = co_await m_environment.Run([empty = m_zipManifest](IFileSystem& files) {
        DLCFileZipManifest list = empty;
        list.Populate(files);
        return list;
    });
}

Task<bool> DLCFileZip::ExtractZipAsync() {
    // Populate lists whatever lies in the folder, so the remains of an earlier attempt would be
    // recorded as part of the package.
    co_await DeleteInstalledFiles();
    co_return co_await engine::OnWorker([archive = DestinationFilePath(), folder = m_installPath] {
        try {
            // A manifest within the archive is left out: with it, the package could pass for installed while it is half unpacked.
            for (const std::string& entry : content::ZipUtils::UnpackWhatStaysInside(archive, folder, DLCFileZipManifest::k_fileName)) {
                // An entry that is left out is logged, but doesn't make the installation fail.
                DLCLog().WarnFormat("[DLCService] The entry '{}' of '{}' is not unpacked", entry, archive);
            }
            return true;
        } catch (const std::exception& error) {
            DLCLog().ErrorFormat("[DLCService] Encountered problems when unzipping '{}' - Error: {}", archive, error.what());
            return false;
        }
    });
}

Task<> DLCFileZip::DeleteAllFiles() {
    co_await DeleteInstalledFiles();
    co_await DLCFile::DeleteAllFiles();
}

}  // namespace dlc
