#include "kit/content/packs/pack.h"

#include "engine/platform/files.h"
#include "kit/content/packs/content_utils.h"
#include "kit/content/packs/pack_info_json_reader.h"
#include "kit/content/packs/pack_utils.h"
#include "kit/foundation/log_utils.h"

namespace content {

Pack::Pack(std::string fileSystemPath) : m_fileSystemPath(std::move(fileSystemPath)) { LoadPackInfo(); }

std::string Pack::Name() const { return m_packInfo ? m_packInfo->Name : std::string(PackUtils::k_invalidPackName); }

std::string Pack::GetFullPathForPackRelativePath(std::string_view relativePath) const {
    return fmt::format("{}{}{}", m_fileSystemPath, ContentUtils::SystemDirectorySeparator, relativePath);
}

bool Pack::LoadPackInfo() {
    const std::string path = GetFullPathForPackRelativePath(PackUtils::k_packInfoFileName);
    const std::optional<std::string> text = engine::ReadFile(path);
    if (!text) foundation::LogUtils::ErrorLog("Couldn't find PackInfo file at " + path);
    try {
        m_packInfo = PackInfoJsonReader::Read(*text);
    } catch (const engine::Error& error) {
        foundation::LogUtils::ErrorLog(fmt::format("PackInfo file at {} failed to deserialize: {}", path, error.what()));
    }
    return true;
}

}  // namespace content
