#pragma once

#include <string>
#include <vector>

#include "kit/content/packs/pack_manifest.h"

namespace content {

enum class IntegrityDepth { None, DirectoryExists, DirectoryAndFilesExist, DirectoryAndFilesMatchSize, DirectoryAndFilesMatchHash };
enum class IntegrityReportDetail { None, IssuesOnly, Full };
enum class IntegrityState { Missing, Corrupt, Intact };
enum class FileIntegrityIssue { Missing, Unexpected, WrongSize, WrongHash };
enum class DirectoryIntegrityIssue { Missing, Unexpected };

// What a look at a pack's folder found.
struct IntegrityReport {
    struct Directory {
        std::string Name;
        std::vector<DirectoryIntegrityIssue> Issues;
    };
    struct File {
        std::string Name;
        IntegrityState Integrity;
        std::vector<FileIntegrityIssue> Issues;
    };

    IntegrityDepth Depth = IntegrityDepth::None;
    std::vector<Directory> Directories;
    std::vector<File> Files;
    bool Passed = false;
};

struct IntegrityUtils {
    // Looks no deeper than whether the folder exists, which is all that mounting a pack needs.
    static IntegrityReport CreateIntegrityReport(engine::Maybe<const ManifestDirectory> manifest, const std::string& path,
                                                 IntegrityDepth depth, IntegrityReportDetail detail, bool stopOnFirstIssue);
};

}  // namespace content
