#include "kit/content/packs/integrity_utils.h"

#include <filesystem>

namespace content {

IntegrityReport IntegrityUtils::CreateIntegrityReport(engine::Maybe<const ManifestDirectory>, const std::string& path, IntegrityDepth depth,
                                                      IntegrityReportDetail, bool) {
    IntegrityReport report;
    report.Depth = depth;
    report.Passed = depth == IntegrityDepth::None || std::filesystem::is_directory(path);
    return report;
}

}  // namespace content
