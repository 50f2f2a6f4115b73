/*
 * Reads the two build records from the app's resources on first demand, and writes them out as
 * JSON under a given data folder. Both records share the Load and Save templates, and Describe
 * names their fields. A record that was set or loaded earlier is served from its member, so the
 * getters read the resource only while that member is empty.
 */
#include "kit/content/build_info_provider.h"

#include <filesystem>

#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/platform/files.h"
#include "kit/content/packs/content_utils.h"
#include "kit/foundation/json_utils.h"

namespace content {

namespace {

template <class Info>
bool Load(const engine::Assets& resources, const char* path, std::optional<Info>& info) {
    // With no text to read, info is left as it was, so a record held from before still makes the
    // result true.
    if (const auto text = resources.ReadText(path)) info = foundation::JsonUtils::Deserialise<Info>(*text);
    return info.has_value();
}

template <class Info>
void Save(const Info& info, const std::string& path) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    engine::WriteFile(path, foundation::JsonUtils::ConvertToString(info));
}

std::string FilePath(const std::string& applicationDataFolder, std::string_view name) {
    // With "/" as separator and "data" as folder, PreBuildInfo gives
    // "data/Resources/BuildInfo/PreBuildInfo.json"; the part from BuildInfo on, less the
    // extension, is the path that Load asks for.
    return fmt::format("{0}{1}Resources{1}BuildInfo{1}{2}.json", applicationDataFolder, ContentUtils::SystemDirectorySeparator, name);
}

}  // namespace

void PreBuildInfo::Describe(engine::Fields& f) {
    f("PrepackFilters", PrepackFilters)("MinimizePNGs", MinimizePNGs)("DeleteFiles", DeleteFiles);
}

void PostBuildInfo::Describe(engine::Fields& f) {
    f("ManifestName", ManifestName)("UseAsFallbackSetting", UseAsFallbackSetting)("PrePackedLocalPackNames", PrePackedLocalPackNames)(
        "PrePackedZips", PrePackedZips);
}

const std::optional<PreBuildInfo>& BuildInfoProvider::GetPreBuildInfo() {
    // A missing record stays empty, so the next call looks for it again.
    if (!m_preBuildInfo) LoadPreBuildInfo();
    return m_preBuildInfo;
}

const PostBuildInfo& BuildInfoProvider::GetPostBuildInfo() {
    // Here a missing record is replaced by an empty one, which makes the dereference below valid
    // and spares later calls the read.
    if (!m_postBuildInfo && !LoadPostBuildInfo()) m_postBuildInfo.emplace();
    return *m_postBuildInfo;
}

bool BuildInfoProvider::LoadPreBuildInfo() { return Load(m_resources, k_preBuildInfoResourcesPath, m_preBuildInfo); }
bool BuildInfoProvider::LoadPostBuildInfo() { return Load(m_resources, k_postBuildInfoResourcesPath, m_postBuildInfo); }

void BuildInfoProvider::SavePreBuildInfo(const std::string& applicationDataFolder) {
    // Without a record a default one is written, so the file comes into being either way.
    Save(GetPreBuildInfo().value_or(PreBuildInfo()), PreBuildInfoFilePath(applicationDataFolder));
}

void BuildInfoProvider::SavePostBuildInfo(const std::string& applicationDataFolder) {
    Save(GetPostBuildInfo(), PostBuildInfoFilePath(applicationDataFolder));
}

std::string BuildInfoProvider::PreBuildInfoFilePath(const std::string& applicationDataFolder) {
    return FilePath(applicationDataFolder, "PreBuildInfo");
}

std::string BuildInfoProvider::PostBuildInfoFilePath(const std::string& applicationDataFolder) {
    return FilePath(applicationDataFolder, "PostBuildInfo");
}

}  // namespace content
